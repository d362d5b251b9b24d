/*
 * Writes a root with two children, one for the fixed controls and one for the flexible control, in
 * the order that fixFirst asks for. The direction of the layout decides both the root's class and
 * whether the sizes apply to height or width.
 */
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import type { FixFlex } from './FixFlex.ts';

const CSS_CLASS = 'kawUiFixFlex';

const FixFlexRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, layout: FixFlex): void {
    rm.openStart('div', layout).class(CSS_CLASS);
    rm.class(layout.getMinFlexSize() ? `${CSS_CLASS}InnerScrolling` : '');
    rm.class(layout.getVertical() ? '' : `${CSS_CLASS}Row`).openEnd();
    if (layout.getFixFirst()) {
      this.renderFixChild(rm, layout);
      this.renderFlexChild(rm, layout);
    } else {
      this.renderFlexChild(rm, layout);
      this.renderFixChild(rm, layout);
    }
    rm.close('div');
  },

  renderFixChild(rm: RendererInterface, layout: FixFlex): void {
    const size = layout.getFixContentSize();
    rm.openStart('div', layout.getId('Fixed')).class(`${CSS_CLASS}Fixed`);
    // 'auto' writes no size, so the style sheet and the content decide.
    rm.style(dimensionOf(layout), size === 'auto' ? '' : size).openEnd();
    for (const control of layout.getFixContent()) {
      rm.renderControl(control);
    }
    rm.close('div');
  },

  // The flexible control sits in a second, inner element, which carries the minimum size. A
  // minFlexSize of 200 gives it a min-height of 200px in a vertical layout, and a min-width in a
  // row.
  renderFlexChild(rm: RendererInterface, layout: FixFlex): void {
    const least = layout.getMinFlexSize();
    rm.openStart('div', layout.getId('Flexible')).class(`${CSS_CLASS}Flexible`).openEnd();
    rm.openStart('div', layout.getId('FlexibleContainer')).class(`${CSS_CLASS}FlexibleContainer`);
    rm.style(`min-${dimensionOf(layout)}`, least && `${least}px`).openEnd();
    rm.renderControl(layout.getFlexContent()).close('div').close('div');
  },
};

export default FixFlexRenderer;

function dimensionOf(layout: FixFlex): string {
  return layout.getVertical() ? 'height' : 'width';
}
