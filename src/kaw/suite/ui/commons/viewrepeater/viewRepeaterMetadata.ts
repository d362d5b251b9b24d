/** The settings and events of a view repeater. */
const flag = { type: 'boolean', defaultValue: false };
const hidden = { multiple: false, visibility: 'hidden' } as const;

const viewRepeaterMetadata = {
  deprecated: true,
  library: 'kaw.suite.ui.commons',
  properties: {
    /** Of the view that is selected first. */
    defaultViewIndex: { type: 'int', defaultValue: 0 },
    showViews: { type: 'boolean', defaultValue: true },
    showSearchField: { type: 'boolean', defaultValue: true },
    /** Several items stand beside each other, and a page has as many as there is room for. */
    responsive: flag,
    /** In pixels. */
    itemMinWidth: { type: 'int', defaultValue: 300 },
    itemHeight: { type: 'int', defaultValue: 80 },
    /** Of a responsive repeater that has pages. */
    height: { type: 'kaw.ui.core.CSSSize', defaultValue: '400px' },
    /** The external representation takes the place of the rows. */
    external: flag,
  },
  aggregations: {
    views: { type: 'kaw.suite.ui.commons.RepeaterViewConfiguration', singularName: 'view' },
    _viewSwitcher: { type: 'kaw.ui.commons.SegmentedButton', ...hidden },
    _searchField: { type: 'kaw.m.SearchField', ...hidden },
  },
  associations: { externalRepresentation: { type: 'kaw.ui.core.Control', multiple: false } },
  events: {
    search: { parameters: { query: 'string' } },
    /** There is no former view when the first one is selected. */
    changeView: {
      parameters: {
        newViewIndex: 'int',
        oldViewIndex: 'int',
        filterId: 'string',
        sorterId: 'string',
        page: 'int',
      },
    },
  },
};

export default viewRepeaterMetadata;
