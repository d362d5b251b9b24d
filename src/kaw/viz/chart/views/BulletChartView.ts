/*
 * Sets up an XY chart for bullets by answering what the base view asks: which data items to read,
 * which plot container to make and which legend to show.
 */
import Constants from '../../framework/common/util/Constants.ts';
import BulletLegend from '../components/legend/BulletLegend.ts';
import XYPlotArea from '../components/plotareas/XYPlotArea.ts';
import type { LegendDefinition } from './ChartView.ts';
import XYChartView from './XYChartView.ts';

/** The view of bullet charts. */
export class BulletChartView extends XYChartView {
  override _getDataItems(): readonly string[] {
    return [
      'actualValues',
      'additionalValues',
      'color',
      'categoryAxis',
      'targetValues',
      'forecastValues',
      'series',
    ];
  }

  override _createPlotContainer() {
    const options = { renderType: this._renderType, valueAxisIndex: 'actualValues' } as const;
    return { key: 'main', module: new XYPlotArea(this._runtime, options) } as const;
  }

  /**
   * Runs inside the base constructor, so it may use `_renderType`, which is set by then, but no
   * field declared in this class.
   */
  override _getLegendDefinitions(): LegendDefinition[] {
    const { HORIZONTAL, VERTICAL } = Constants.DIRECTION;
    // The target line lies across the bar: "vertical_bullet" gives a horizontal line, plain
    // "bullet" a vertical one.
    const targetLineDirection = /vertical_bullet|timeseries_bullet/.test(this._renderType)
      ? HORIZONTAL
      : VERTICAL;
    const options = { noFillSupport: true, targetLineDirection };
    return [
      { key: 'legend', create: (runtime, name) => new BulletLegend(runtime, { name, options }) },
    ];
  }
}

export default BulletChartView;
