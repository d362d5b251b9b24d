/*
 * Draws the note taker as one box that holds a toolbar of filters and, below it in the markup, the
 * notes with the feeder before the carousel. The child controls are read from the taker's private
 * fields, so the taker must have made them before it is rendered. Both panels are written at each
 * rendering, open or closed, and the open flags of the filter bar go only to the sliding panel
 * helper.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { NoteTaker } from './NoteTaker.ts';
import slidingPanel from './notetaker/slidingPanel.ts';
import getText from './util/getText.ts';

const CLASS = 'kawSuiteUiCommonsNoteTaker';

const NoteTakerRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, taker: NoteTaker): void {
    rm.openStart('div', taker).class(CLASS).openEnd();
    renderFilters(rm, taker);
    rm.openStart('div').class(`${CLASS}Notes`).openEnd();
    rm.renderControl(taker._feeder).renderControl(taker._carousel).close('div').close('div');
  },
};

export default NoteTakerRenderer;

/** The panel of the tags stands below its button, and that of the search beside it. */
function renderFilters(rm: RendererInterface, taker: NoteTaker): void {
  const bar = taker._filterBar;
  rm.openStart('div').class(`${CLASS}Filters`).attr('role', 'toolbar');
  rm.attr('aria-label', getText('NOTETAKER_FILTERS')).openEnd();
  rm.renderControl(bar.homeButton);

  rm.openStart('div').class(`${CLASS}Filter`).openEnd().renderControl(bar.tagButton);
  rm.openStart('div', taker.getId('filterTag-panel')).class(`${CLASS}FilterPanel`);
  // The helper writes into the tag that is still open, so it has to stand between openStart and
  // openEnd.
  slidingPanel.write(rm, bar.isTagPanelOpen).openEnd();
  rm.renderControl(bar.tagList);
  rm.openStart('div').class(`${CLASS}PanelButtons`).openEnd();
  rm.renderControl(bar.applyButton).renderControl(bar.cancelButton).close('div');
  rm.close('div').close('div');

  rm.renderControl(bar.thumbs.up).renderControl(bar.thumbs.down);
  rm.renderControl(bar.allButton);

  rm.openStart('div').class(`${CLASS}Search`).openEnd().renderControl(bar.searchButton);
  rm.openStart('div', taker.getId('search-panel'));
  slidingPanel.write(rm, bar.isSearchPanelOpen).openEnd();
  // Closes the search panel, then the box around the search, and last the toolbar.
  rm.renderControl(bar.searchField).close('div').close('div').close('div');
}
