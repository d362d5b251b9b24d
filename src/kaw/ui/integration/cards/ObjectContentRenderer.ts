import BaseContentRenderer from './BaseContentRenderer.ts';
import type { ObjectContent } from './ObjectContent.ts';
import type { ObjectSection } from './object/sections.ts';

const ObjectContentRenderer = {
  ...BaseContentRenderer,

  MIN_OBJECT_CONTENT_HEIGHT: '3rem',

  getMinHeight(_section: ObjectSection, { _measuredMinHeight }: ObjectContent): string {
    return _measuredMinHeight ? `${_measuredMinHeight}px` : this.MIN_OBJECT_CONTENT_HEIGHT;
  },
};

export default ObjectContentRenderer;
