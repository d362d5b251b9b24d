/*
 * Extends the base content renderer with a minimum height that the loading placeholder also uses.
 */
import type { AnalyticalSection } from './analytical/AnalyticalSection.ts';
import BaseContentRenderer from './BaseContentRenderer.ts';

const AnalyticalContentRenderer = {
  ...BaseContentRenderer,

  MIN_ANALYTICAL_CONTENT_HEIGHT: '14rem',

  getMinHeight({ minHeight }: AnalyticalSection): string {
    // Both members are read through this, so a detached call would fail.
    return this.toSize(minHeight, this.MIN_ANALYTICAL_CONTENT_HEIGHT);
  },
};

export default AnalyticalContentRenderer;
