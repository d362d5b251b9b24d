/*
 * Writes a bar as three containers, left, middle and right, around the shared render method of
 * BarRenderingMixin. All three are written even when empty, because Bar places its parts after
 * rendering and gives up if one is not in the DOM. It finds them by the id suffixes BarLeft, BarPH
 * and BarRight, which must stay the same in both.
 */
import type { Control } from '../ui/core/Control.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { Bar } from './Bar.ts';
import BarRenderingMixin from './BarRenderingMixin.ts';

const BarRenderer = {
  apiVersion: 2,
  render: BarRenderingMixin.render<Bar>,

  decorateRootElement(rm: RendererInterface, bar: Bar): void {
    const design = bar.getDesign();
    rm.class('kawMBar').class(`kawMBarTitleAlign${bar.getTitleAlignment()}`);
    rm.class(design === 'Auto' ? '' : `kawM${design}-CTX`);
    // The role is toolbar unless one was set on the bar before this rendering.
    rm.accessibilityState(bar, bar.assignAccessibilityState({}));
  },

  renderBarContent(rm: RendererInterface, bar: Bar): void {
    renderPart(rm, bar, 'BarLeft', bar.getContentLeft());
    // An extra wrapper around BarPH, the element that Bar moves and measures as its middle part.
    rm.openStart('div', bar.getId('BarMiddle')).class('kawMBarMiddle').openEnd();
    renderPart(rm, bar, 'BarPH', bar.getContentMiddle());
    rm.close('div');
    renderPart(rm, bar, 'BarRight', bar.getContentRight());
  },

  shouldAddIBarContext(): boolean {
    return true;
  },
};

function renderPart(rm: RendererInterface, bar: Bar, suffix: string, content: Control[]): void {
  rm.openStart('div', bar.getId(suffix)).class(`kawM${suffix}`).class('kawMBarContainer');
  // With the flexible box, empty parts are not marked, and only the middle one gets the box
  // classes.
  if (!bar.getEnableFlexBox()) {
    rm.class(content.length === 0 ? 'kawMBarEmpty' : '');
  } else if (suffix === 'BarPH') {
    rm.class('kawMFlexBox').class('kawMHBox').class('kawMFlexBoxAlignItemsCenter');
  }
  rm.openEnd();
  for (const control of content) {
    // Comes before the control is rendered, so that the class is part of its first output.
    BarRenderingMixin.addChildClassTo(control);
    rm.renderControl(control);
  }
  rm.close('div');
}

export default BarRenderer;
