/*
 * Fits the base chart view to charts drawn along axes. The render type steers it: it goes to the
 * plot area, picks the legend by a word it contains, and tells whether the chart is horizontal.
 * Paddings come from the base class and are then adjusted in place.
 */
import type PropertyManager from '../../framework/property/PropertyManager.ts';
import type { Paddings } from '../components/container/UIContainer.ts';
import CombinationLegend from '../components/legend/CombinationLegend.ts';
import LineLegend from '../components/legend/LineLegend.ts';
import XYPlotArea from '../components/plotareas/XYPlotArea.ts';
import ChartTypeOptions from '../metadata/ChartTypeOptions.ts';
import ChartView, { type LegendDefinition } from './ChartView.ts';

const DATA_ITEMS = [
  'valueAxis',
  'categoryAxis',
  'color',
  'dataFrame',
  'series',
  'trellisRow',
  'trellisColumn',
  'seriesContext',
];

/** By a word of the render type. */
const LEGENDS = [
  ['combination', CombinationLegend],
  ['line', LineLegend],
] as const;

/** The view of charts with categories and one value axis: columns, bars, their stacks, and lines. */
export class XYChartView extends ChartView {
  override _supportLazyRender = true;

  _getDataItems(): readonly string[] {
    return DATA_ITEMS;
  }

  _createPlotContainer() {
    return {
      key: 'main',
      module: new XYPlotArea(this._runtime, { renderType: this._renderType }),
    } as const;
  }

  override _getLegendDefinitions(): LegendDefinition[] {
    // Entries are tried in order, so a render type with both words, such as 'line_combination',
    // gets CombinationLegend. One with neither leaves Legend undefined, and the inherited
    // definitions apply.
    const Legend = LEGENDS.find(([word]) => this._renderType.includes(word))?.[1];
    return Legend
      ? [{ key: 'legend', create: (runtime, name) => new Legend(runtime, { name }) }]
      : super._getLegendDefinitions();
  }

  override calculatePaddingInPX(
    properties: PropertyManager,
    width: number,
    height: number,
  ): Paddings {
    const paddings = super.calculatePaddingInPX(properties, width, height);
    const isUpright = !ChartTypeOptions.getOptions(this._renderType)?.isHorizontal;

    // A render type without options counts as upright. The hook's return value is not used: an
    // override has to change the paddings object itself.
    if (isUpright && !properties.get('title.visible') && properties.get('valueAxis.visible')) {
      this.changePaddingTop(properties, paddings);
    }
    return paddings;
  }
}

export default XYChartView;
