/*
 * Draws the panel as PanelRenderer does, but puts a table view, an accounts view and an overlay in
 * place of the plain children. If there is a table, both views are written and _isTableShown
 * decides which one is displayed.
 */
import type { Panel } from '../../../../m/Panel.ts';
import PanelRenderer from '../../../../m/PanelRenderer.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import type { TAccountPanel } from './TAccountPanel.ts';

const CLASS = 'kawSuiteUiCommonsAccountPanel';

const TAccountPanelRenderer = {
  ...PanelRenderer,
  apiVersion: 2,

  renderContent(rm: RendererInterface, panel: Panel): void {
    const renderer = {
      ...PanelRenderer,
      // The copy is made for each call because the replacement needs this very rm and panel.
      // Calling renderContent on the copy lets the inherited code find it.
      renderChildren: () => renderViews(rm, panel as TAccountPanel),
    };
    renderer.renderContent(rm, panel);
  },
};

export default TAccountPanelRenderer;

/** One of the two shows: the table, or the accounts. */
function renderViews(rm: RendererInterface, panel: TAccountPanel): void {
  // A table of the application goes before the panel's own.
  const table = panel.getTable() ?? panel.getAggregation('_postings');
  const open = (id: string, name: string, isShown: boolean) => {
    rm.openStart('div', panel.getId(id)).class(CLASS + name);
    rm.style('display', isShown ? '' : 'none').openEnd();
  };
  if (table) {
    open('table', 'Table', panel._isTableShown);
    rm.renderControl(table).close('div');
  }
  open('datacontent', 'Content', !panel._isTableShown);
  for (const control of panel.getContent()) {
    rm.renderControl(control);
  }
  rm.close('div');
  rm.openStart('div', panel.getId('overlay')).class(`${CLASS}Overlay`);
  if (panel.getShowOverlay()) {
    rm.class(`${CLASS}OverlayVisible`);
  }
  rm.openEnd().close('div');
}
