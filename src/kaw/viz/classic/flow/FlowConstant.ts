import SharedConstant from '../../framework/flow/FlowConstant.ts';

/** The names of flow types, places and elements. */
const FlowConstant = {
  ...SharedConstant,
  CONST_TOOLTIP_NAME: 'kaw.viz.chart.elements.Tooltip',
  CONST_DATA_FILTER: SharedConstant.CONST_DATA_FILTER_NAME,
} as const;

export default FlowConstant;
