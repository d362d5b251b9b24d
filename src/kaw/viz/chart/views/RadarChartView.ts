/*
 * Supplies a chart view with a radar plot area, its data items and a color legend created with
 * `noFillSupport`. The plot area is built anew on each request, from the current render type.
 */
import type { Edge } from '../components/contracts.ts';
import ColorLegend from '../components/legend/ColorLegend.ts';
import RadarPlotArea from '../components/plotareas/RadarPlotArea.ts';
import ChartView, { type LegendDefinition } from './ChartView.ts';

// biome-ignore format: a list of names
const DATA_ITEMS = [
  'valueAxis', 'categoryAxis', 'color', 'dataFrame', 'series', 'trellisRow', 'trellisColumn',
];

/** The view of radar charts. */
export class RadarChartView extends ChartView {
  override _supportLazyRender = true;

  /** A radar is as wide as it is high. */
  override _automaticLegendEdge(): Edge {
    // The legend takes space from the longer side, which leaves the plot closer to a square: 600
    // by 400 gives 'right', while 400 by 400 is a tie and gives 'bottom'.
    return this.width() > this.height() ? 'right' : 'bottom';
  }

  _getDataItems(): readonly string[] {
    return DATA_ITEMS;
  }

  _createPlotContainer() {
    const module = new RadarPlotArea(this._runtime, { renderType: this._renderType });
    return { key: 'main', module } as const;
  }

  override _getLegendDefinitions(): LegendDefinition[] {
    const options = { noFillSupport: true };
    return [
      { key: 'legend', create: (runtime, name) => new ColorLegend(runtime, { name, options }) },
    ];
  }
}

export default RadarChartView;
