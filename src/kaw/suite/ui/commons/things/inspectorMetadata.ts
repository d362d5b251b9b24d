/** The settings and events of a thing inspector. */
import '../library.ts';

const text = { type: 'string', defaultValue: '' };
const flag = { type: 'boolean', defaultValue: false };
const hidden = { multiple: false, visibility: 'hidden' } as const;
const ofButton = { allowPreventDefault: true, parameters: { caller: { type: 'kaw.m.Button' } } };

const forwardTo = (getter: string, aggregation: string) => ({
  getter,
  aggregation,
  forwardBinding: true,
});

const inspectorMetadata = {
  deprecated: true,
  library: 'kaw.suite.ui.commons',
  properties: {
    /** Of the first page: what kind of thing it is. */
    title: text,
    name: text,
    description: text,
    icon: { type: 'kaw.ui.core.URI', defaultValue: null },
    height: { type: 'kaw.ui.core.CSSSize', defaultValue: '100%' },
    /** Pages of the application are destroyed when the user comes back from them. */
    destroyPageOnBack: flag,
    /** Whether both pages have a button for settings, actions and transactions. */
    configurationVisible: flag,
    actionsVisible: { type: 'boolean', defaultValue: true },
    transactionsVisible: { type: 'boolean', defaultValue: true },
  },
  defaultAggregation: 'facets',
  aggregations: {
    facets: {
      type: 'kaw.ui.core.Control',
      multiple: true,
      singularName: 'facet',
      forwarding: forwardTo('_getFacets', 'content'),
    },
    kpis: {
      type: 'kaw.ui.core.Control',
      multiple: true,
      singularName: 'kpi',
      forwarding: forwardTo('_getKpis', 'content'),
    },
    /** What the detail page shows. */
    facetContent: {
      type: 'kaw.ui.core.Control',
      multiple: true,
      singularName: 'facetContent',
      forwarding: forwardTo('_getDetailPage', 'content'),
    },
    actions: {
      type: 'kaw.m.Button',
      multiple: true,
      singularName: 'action',
      forwarding: forwardTo('_getActionSheet', 'buttons'),
    },
    /** Buttons and links. */
    transactions: {
      type: 'kaw.ui.core.Control',
      multiple: true,
      singularName: 'transaction',
      forwarding: forwardTo('_getTransactionSheet', 'items'),
    },
    _navContainer: { type: 'kaw.m.NavContainer', ...hidden },
    _actionSheet: { type: 'kaw.m.ActionSheet', ...hidden },
    _transactionSheet: { type: 'kaw.suite.ui.commons.LinkActionSheet', ...hidden },
  },
  events: {
    /** `getParameters` answers the event of the inner container. */
    afterNavigate: {},
    /** Preventing the default of these two keeps their sheet closed. */
    actionsButtonPress: ofButton,
    transactionsButtonPress: ofButton,
    configurationButtonPress: { parameters: { caller: { type: 'kaw.m.Button' } } },
  },
};

export default inspectorMetadata;
