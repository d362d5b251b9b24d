/** The names of flow types, places and built-in elements. */
const FlowConstant = {
  CONST_DEFAULT_TYPE: 'DIV',
  CONST_DEFAULT_ELEMENT_PATH: 'root.modules.main.modules.plot',
  CONST_SVG_TYPE: 'SVG',
  CONST_POSITION_LEFT: 'left',
  CONST_POSITION_RIGHT: 'right',
  CONST_POSITION_TOP: 'top',
  CONST_POSITION_BOTTOM: 'bottom',
  CONST_POSITION_CENTER: 'center',
  CONST_TITLE_NAME: 'kaw.viz.modules.title',
  CONST_LEGEND_NAME: 'kaw.viz.modules.legend.common',
  CONST_LEGENDS_NAME: 'kaw.viz.modules.legend',
  CONST_LEGENDS_MODULE_KEY: 'legends',
  CONST_INTERACTION_NAME: 'kaw.viz.modules.controller.interaction',
  CONST_DATA_FILTER_NAME: 'kaw.viz.modules.dataFilter',
} as const;

export default FlowConstant;
