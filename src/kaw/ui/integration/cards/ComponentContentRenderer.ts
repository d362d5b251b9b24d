/*
 * Renders component cards as the base renderer does, except that the section's own `minHeight`
 * replaces the default minimum height where it is given.
 */
import type { ContentSection } from '../manifest.ts';
import BaseContentRenderer from './BaseContentRenderer.ts';

export interface ComponentSection extends ContentSection {
  /** As "20rem". "5rem" by default. */
  minHeight?: string;
}

const ComponentContentRenderer = {
  ...BaseContentRenderer,

  getMinHeight({ minHeight }: ComponentSection): string {
    return this.toSize(minHeight, this.DEFAULT_MIN_HEIGHT);
  },
};

export default ComponentContentRenderer;
