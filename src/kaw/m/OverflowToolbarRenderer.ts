/*
 * Writes the content of a toolbar that has an overflow area: first the children that remain in the
 * bar, then the overflow button and its clone, each under its own condition. Everything else is
 * taken over from `ToolbarRenderer` by the spread.
 */
import type { Control } from '../ui/core/Control.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import BarRenderingMixin from './BarRenderingMixin.ts';
import type { OverflowToolbar } from './OverflowToolbar.ts';
import ToolbarRenderer from './ToolbarRenderer.ts';

const OverflowToolbarRenderer = {
  ...ToolbarRenderer,

  /** Children that are not in the toolbar leave nothing in it, not even a placeholder. */
  renderBarContent(rm: RendererInterface, toolbar: OverflowToolbar): void {
    ToolbarRenderer.renderChildren(rm, toolbar, toolbar._getVisibleAndNonOverflowContent());
    if (toolbar._getOverflowButtonNeeded()) {
      this.renderOverflowButton(rm, toolbar);
    }
    // This asks about all the children, including those in the overflow area, so the clone is
    // written even when no overflow button is needed. It is left out only when no child is
    // visible.
    if (toolbar.getContent().some((child) => child.getVisible())) {
      this.renderOverflowButtonClone(rm, toolbar);
    }
  },

  renderOverflowButton(rm: RendererInterface, toolbar: OverflowToolbar): void {
    renderAsChild(rm, toolbar._getOverflowButton());
  },

  renderOverflowButtonClone(rm: RendererInterface, toolbar: OverflowToolbar): void {
    renderAsChild(rm, toolbar._getOverflowButtonClone());
  },
};

function renderAsChild(rm: RendererInterface, button: Control): void {
  BarRenderingMixin.addChildClassTo(button);
  rm.renderControl(button);
}

export default OverflowToolbarRenderer;
