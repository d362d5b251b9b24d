import FlowConstant from './FlowConstant.ts';

const { CONST_LEGEND_NAME, CONST_LEGENDS_NAME, CONST_TITLE_NAME } = FlowConstant;

/** From the element ids that authors use to the modules that draw them. Any other id is a module's. */
const ElementMapping: Readonly<Record<string, string>> = {
  'kaw.viz.chart.elements.Title': CONST_TITLE_NAME,
  'kaw.viz.chart.elements.ColorLegend': CONST_LEGEND_NAME,
  'kaw.viz.chart.elements.BubbleColorLegend': CONST_LEGEND_NAME,
  'kaw.viz.chart.elements.SizeColorLegend': CONST_LEGEND_NAME,
  'kaw.viz.chart.elements.MeasureBasedColoringLegend': CONST_LEGEND_NAME,
  'kaw.viz.viz.modules.legend': CONST_LEGENDS_NAME,
};

export default ElementMapping;
