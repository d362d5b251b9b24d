import classicPalettes from '../../resources/classicPalettes.ts';

const { KAWColorSingleAxis, KAWColorDualAxis1, KAWColorDualAxis2 } = classicPalettes;

/** The names by which modules, their manifests and their behaviours know each other. */
const GlobalConstants = {
  /** What a module is for. Only a container gets all properties of the chart. */
  Type: {
    Chart: 'CHART',
    Container: 'CONTAINER',
    Supplementary: 'SUPPLEMENTARY',
    Behavior: 'BEHAVIOR',
    Controller: 'CONTROLLER',
    Scientific: { Layout: 'Represents a layout algorithm' },
    Presentation: { Tooltip: 'Represents a tooltip' },
    ThirdParty: 'THIRDPARTY',
  },

  /** The element that a module is drawn into. */
  RenderTo: { SVG: 'SVG', DIV: 'DIV', NONE: 'NONE' },

  /** What sets a behaviour off, and whether its target must be hit or missed for that. */
  TRIGGER: {
    KEY: {
      API: {
        GET_SELECTION: 'Trigger_key_api_get_selection',
        SET_SELECTION: 'Trigger_key_api_set_selection',
      },
      CLICK_ON_DATAPOINT: 'click_on_datapoint',
      CLICK_ON_NON_DATAPOINT: 'click_on_non_datapoint',
      HOVER_ON_DATAPOINT: 'hover_on_datapoint',
      HOVER_ON_NON_DATAPOINT: 'hover_on_non_datapoint',
      HOVER_ON_LEGEND: 'hover_on_legend',
      HOVER_ON_NON_LEGEND: 'hover_on_non_legend',
      CLICK_ON_LEGEND: 'click_on_legend',
      MOUSEUP_ON_LEGEND: 'mouseup_on_legend',
      HOVER_ON_AXIS_LABEL: 'hover_on_axis_label',
      HOVER_ON_NON_AXIS_LABEL: 'hover_on_non_axis_label',
      CLICK_ON_AXIS_LABEL: 'click_on_axis_label',
      MOUSEUP_ON_AXIS_LABEL: 'mouseup_on_axis_label',
      LASSO_START_ON_EVENTLAYER: 'lasso_start_on_eventLayer',
      LASSO_MOVE_ON_EVENTLAYER: 'lasso_move_on_eventLayer',
      LASSO_END_ON_EVENTLAYER: 'lasso_end_on_eventLayer',
      PAN_START_ON_EVENTLAYER: 'pan_start_on_eventLayer',
      PAN_MOVE_ON_EVENTLAYER: 'pan_move_on_eventLayer',
      PAN_END_ON_EVENTLAYER: 'pan_end_on_eventLayer',
      PINCH_START_ON_EVENTLAYER: 'pinch_start_on_eventLayer',
      PINCH_MOVE_ON_EVENTLAYER: 'pinch_move_on_eventLayer',
      PINCH_END_ON_EVENTLAYER: 'pinch_end_on_eventLayer',
      MOUSEUP_ON_PLOT: 'mouseup_on_plot',
      MOUSEUP_ON_AXIS: 'mouseup_on_axis',
      CONTEXTMENU_ON_AXIS_LABEL: 'contextmenu_on_axis_label',
    },
    CSS: { MATCHMODE: { NEGATIVE: 'negative', POSITIVE: 'positive' } },
  },

  /** The palettes of charts for which nobody names one. */
  COLOR: {
    KAWColorSingleAxis,
    KAWColorDualAxis1,
    KAWColorDualAxis2,
    KAWColorBulletReference: ['#CCCCCC', '#ACA8A8', '#838282'],
  },

  /** How manifests describe the events of their modules. */
  Event: {
    Initialized: { desc: 'Raised when the module has been drawn.' },
    SelectData: { desc: 'Raised when data points are selected.' },
    DeSelectData: { desc: 'Raised when data points are no longer selected.' },
    TooltipShow: { desc: 'Raised when the details of a data point are to be shown.' },
    TooltipHide: { desc: 'Raised when the details of a data point are to be hidden.' },
  },

  /** What the link to an example of a property consists of; there are no pages to link to. */
  DocExample: { SnippetUrl: '', TryThisValue: 'Try this value' },
};

export default GlobalConstants;
