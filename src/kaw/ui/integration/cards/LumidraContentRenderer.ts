/*
 * Adds a minimum height to the base renderer: the one that the section names, with 14rem as the
 * fallback.
 */
import BaseContentRenderer from './BaseContentRenderer.ts';
import type { LumidraSection } from './LumidraContent.ts';

const LumidraContentRenderer = {
  ...BaseContentRenderer,

  MIN_LUMIDRA_CONTENT_HEIGHT: '14rem',

  getMinHeight({ minHeight }: LumidraSection): string {
    return this.toSize(minHeight, this.MIN_LUMIDRA_CONTENT_HEIGHT);
  },
};

export default LumidraContentRenderer;
