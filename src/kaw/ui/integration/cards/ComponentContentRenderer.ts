import type { ContentSection } from '../manifest.ts';
import BaseContentRenderer from './BaseContentRenderer.ts';

export interface ComponentSection extends ContentSection {
  minHeight?: string;
}

const ComponentContentRenderer = {
  ...BaseContentRenderer,

  getMinHeight({ minHeight }: ComponentSection): string {
    return minHeight || BaseContentRenderer.DEFAULT_MIN_HEIGHT;
  },
};

export default ComponentContentRenderer;
