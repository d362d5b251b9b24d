/*
 * Holds the English texts for the frame, filter bar, context menu, chart title and annotations,
 * and registers them as soon as the module is loaded. An import for its side effect alone is
 * therefore enough. Some keys are put together at run time: the filter menu turns its entry name
 * 'exclude' into VIZ_FRAME_FILTERMENU_EXCLUDE, so a search for the whole key does not find that
 * use.
 */
import EngineTexts from '../../framework/common/lang/LangManager.ts';

/** The English texts of the frame and of what works on its chart. */
const texts = {
  VIZ_CUSTOMBUTTON_MAXIMIZE: 'Full Screen',
  VIZ_CUSTOMBUTTON_RESTORE_DOWN: 'Exit Full Screen',
  VIZ_CUSTOMBUTTON_SETTINGS: 'Settings',
  VIZ_FRAME_CHART_EDITOR: 'Chart Editor',
  VIZ_FRAME_FILTERMENU_FILTER: 'Filter',
  VIZ_FRAME_FILTERMENU_EXCLUDE: 'Exclude',

  VIZ_FILTERBAR_ADD_FILTERS: 'Add a filter',
  VIZ_FILTERBAR_CLEAR_FILTERS: 'Remove all filters',
  VIZ_FILTERBAR_ADD: 'Add Filter',
  VIZ_FILTERBAR_REMOVE: 'Remove Filter',
  VIZ_FILTERBAR_DESCRIPTION: 'Drag a dimension here to filter by it',
  VIZ_FILTERBAR_GLOBAL_FILTER: 'Filter of the whole story',
  VIZ_FILTERBAR_ITEMS_EXCLUDED: 'excluded',
  VIZ_FILTERBAR_ITEMS_INCLUDED: 'included',

  VIZ_CONTEXTMENU_NO_MENU_ITEMS: 'There is nothing to change here',
  VIZ_CONTEXTMENU_TO_VERTICAL: 'Show Vertically',
  VIZ_CONTEXTMENU_TO_HORIZONTAL: 'Show Horizontally',
  VIZ_CONTEXTMENU_TO_FULL: 'Show as Percentage',
  VIZ_CONTEXTMENU_TO_NORMAL: 'Show as Values',
  VIZ_CONTEXTMENU_TITLE: 'Title',
  VIZ_CONTEXTMENU_LEGEND: 'Legend',
  VIZ_CONTEXTMENU_LEGEND_COLORS: 'Legend Colors…',
  VIZ_CONTEXTMENU_DATALABELS: 'Data Labels',
  VIZ_CONTEXTMENU_NEGATIVE: 'Negative Values',
  VIZ_CONTEXTMENU_MND: 'Measures as a Dimension',
  VIZ_CONTEXTMENU_MND_TOOLTIP: 'Offers the names of the measures as a dimension',
  VIZ_CONTEXTMENU_AXIS_SCALE: 'Axis Scale…',
  VIZ_CONTEXTMENU_COMMENT: 'Add Comment…',

  VIZ_CHART_TITLE_CONTEXT_MENU_EDIT: 'Edit Title',
  VIZ_CHART_TITLE_CONTEXT_MENU_RESTORE: 'Restore Title',

  VIZ_ANNOTATION_COMMENT: 'Comment',
  VIZ_ANNOTATION_REMOVE_QUESTION: 'Remove this comment?',
};

// Runs once, on first import; texts looked up before that can't come from this table.
EngineTexts.registerEnglish(texts);

export default texts;
