/*
 * Writes a panel as a labelled region with an optional header and the content. It reads the state
 * that `Panel` has prepared in `onBeforeRendering`, including the expand control, and writes IDs
 * by which `Panel` later finds the header and the content to animate, measure and toggle them.
 */
import type { Control } from '../ui/core/Control.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { Panel } from './Panel.ts';
import writeTooltip from './shared/writeTooltip.ts';

const PanelRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, panel: Panel): void {
    const labelledby =
      panel.getHeaderToolbar()?.getTitleId() ?? (panel.getHeaderText() && panel.getId('title'));
    rm.openStart('div', panel).class('kawMPanel');
    rm.style('width', panel.getWidth()).style('height', panel.getHeight());
    writeTooltip(rm, panel);
    rm.accessibilityState(panel, { role: 'region', labelledby }).openEnd();
    // The header has to come directly before the content, because `Panel` measures the previous
    // sibling of the content to work out the remaining height.
    this.renderHeader(rm, panel);
    this.renderContent(rm, panel);
    rm.close('div');
  },

  renderHeader(rm: RendererInterface, panel: Panel): void {
    const toolbar = panel.getHeaderToolbar();
    const isExpandable = panel.getExpandable();
    // An expandable panel gets a header even without text, since the user needs something to
    // unfold it with.
    if (!toolbar && !isExpandable && !panel.getHeaderText()) {
      return;
    }
    rm.openStart('div', panel.getId('header')).class(
      toolbar ? 'kawMPanelHeaderTB' : 'kawMPanelWrappingDiv',
    );
    // Without a toolbar the header itself is the button that takes the focus. With one, the expand
    // button has this role, and a focusable header around it would be a second stop for the same
    // action.
    if (isExpandable && !toolbar) {
      const state = {
        role: 'button',
        expanded: panel.getExpanded(),
        controls: panel.getId('content'),
      };
      rm.attr('tabindex', 0).accessibilityState(state);
    }
    // `Panel` keeps its expand control when `expandable` is turned off, so the property decides
    // here and not whether the control exists.
    rm.openEnd().renderControl(isExpandable ? panel._oExpandButton : null);
    if (toolbar) {
      rm.renderControl(toolbar);
    } else {
      rm.openStart('span', panel.getId('title')).class('kawMPanelHdr').openEnd();
      rm.text(panel.getHeaderText()).close('span');
    }
    rm.close('div');
  },

  renderContent(rm: RendererInterface, panel: Panel): void {
    const height = panel.getHeight();
    rm.openStart('div', panel.getId('content')).class('kawMPanelContent');
    // A height of '0px' is left out, while '200px' and 'auto' are written as they are;
    // `parseFloat('auto')` is NaN, which is not equal to 0.
    rm.style('height', Number.parseFloat(height) === 0 ? '' : height);
    if (panel.getExpandable()) {
      // `expanded` is looked at only for an expandable panel; otherwise the content shows whatever
      // its value.
      rm.class('kawMPanelExpandablePart').style('display', panel.getExpanded() ? '' : 'none');
    }
    rm.openEnd();
    this.renderChildren(rm, panel.getContent());
    rm.close('div');
  },

  renderChildren(rm: RendererInterface, children: Control[]): void {
    for (const child of children) {
      rm.renderControl(child);
    }
  },
};

export default PanelRenderer;
