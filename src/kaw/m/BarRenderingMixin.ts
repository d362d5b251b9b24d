/** What the renderers of bars and toolbars share: the root element, and the class of the children. */
import type { Control } from '../ui/core/Control.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { BarBase } from './BarBase.ts';
import writeTooltip from './shared/writeTooltip.ts';

/** What the renderer of a kind of bar adds. */
export interface BarRendererHooks<Bar extends BarBase> {
  /** The start tag of the root element is open. */
  decorateRootElement(rm: RendererInterface, bar: Bar): void;
  renderBarContent(rm: RendererInterface, bar: Bar): void;
  /** Whether the children take the look of controls in a bar. */
  shouldAddIBarContext(bar: Bar): boolean;
}

const BarRenderingMixin = {
  render<Bar extends BarBase>(this: BarRendererHooks<Bar>, rm: RendererInterface, bar: Bar): void {
    rm.openStart('div', bar).class('kawMIBar');
    if (this.shouldAddIBarContext(bar)) {
      rm.class('kawMIBar-CTX');
    }
    writeTooltip(rm, bar);
    this.decorateRootElement(rm, bar);
    rm.openEnd();
    this.renderBarContent(rm, bar);
    rm.close('div');
  },

  addChildClassTo(child: Control): void {
    child.addStyleClass('kawMBarChild');
  },
};

export default BarRenderingMixin;
