/** The classes by which graph, nodes and lines keep their state in the document. */
const markerClasses = {
  /** On a selected node or line. */
  SELECT_CLASS: 'kawSuiteUiCommonsNetworkElementSelected',
  /** On a node that was pressed and is not selected. */
  HIGHLIGHT_CLASS: 'kawSuiteUiCommonsNetworkElementHighlighted',
  VISIBLE_ACTIONS_BUTTONS_CLASS: 'kawSuiteUiCommonsNetworkElementWithButtons',
};

export default markerClasses;
