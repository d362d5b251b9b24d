/*
 * Writes the root element, then the holder with the view switcher and the search field, and
 * finally either an external control or the parts of the inherited renderer. ViewRepeater measures
 * the holder by its class name to place the body below it, so the two must agree.
 */
import writeTooltip from '../../../m/shared/writeTooltip.ts';
import RowRepeaterRenderer from '../../../ui/commons/RowRepeaterRenderer.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { ViewRepeater } from './ViewRepeater.ts';

const CLASS = 'suiteUiVr';

const ViewRepeaterRenderer = RowRepeaterRenderer.extend(
  'kaw.suite.ui.commons.ViewRepeaterRenderer',
  {
    render(rm: RendererInterface, repeater: ViewRepeater): void {
      rm.openStart('div', repeater).class(`kawUiRrDesign${repeater.getDesign()}`);
      // Only here does the number of rows depend on the height, so only here is the height
      // written.
      if (repeater._fillsHeight()) {
        rm.class(`${CLASS}Resp`).style('height', repeater.getHeight());
      }
      writeTooltip(rm, repeater);
      rm.openEnd();

      if (repeater.getDesign() !== 'BareShell') {
        renderViewSwitcher(rm, repeater);
      }
      if (repeater.getExternal()) {
        // The setting is an id, looked up anew at each rendering.
        rm.renderControl(Control.getElementById<Control>(repeater.getExternalRepresentation()));
      } else {
        this.renderParts(rm, repeater);
      }
      rm.close('div');
    },
  },
);

export default ViewRepeaterRenderer;

function renderViewSwitcher(rm: RendererInterface, repeater: ViewRepeater): void {
  const [hasViews, hasSearch] = [repeater.getShowViews(), repeater.getShowSearchField()];
  if (hasViews || hasSearch) {
    rm.openStart('div').class(`${CLASS}ViewSwHolder`).openEnd();
    if (hasViews) {
      rm.openStart('div').class(`${CLASS}ViewSw`).openEnd();
      rm.renderControl(repeater._viewSwitcher).close('div');
    }
    if (hasSearch) {
      rm.openStart('div').class(`${CLASS}SearchFld`).openEnd();
      rm.renderControl(repeater._searchField).close('div');
    }
    rm.close('div');
  }
  // Written even without a holder, so that whatever follows starts below any floating elements.
  rm.openStart('div').style('clear', 'both').openEnd().close('div');
}
