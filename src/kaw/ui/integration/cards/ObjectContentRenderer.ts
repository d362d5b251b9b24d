import BaseContentRenderer from './BaseContentRenderer.ts';

const ObjectContentRenderer = {
  ...BaseContentRenderer,

  MIN_OBJECT_CONTENT_HEIGHT: '3rem',

  getMinHeight(): string {
    return this.MIN_OBJECT_CONTENT_HEIGHT;
  },
};

export default ObjectContentRenderer;
