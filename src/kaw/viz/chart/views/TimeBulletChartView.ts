/*
 * Adapts the bullet view to a time axis by replacing its data items and its plot area, which also
 * receives the view's raw data; the rest is inherited.
 */
import TimeBulletPlotArea from '../components/plotareas/TimeBulletPlotArea.ts';
import BulletChartView from './BulletChartView.ts';

/** The view of bullets over time. */
export class TimeBulletChartView extends BulletChartView {
  override _getDataItems(): readonly string[] {
    return ['actualValues', 'additionalValues', 'color', 'series', 'timeAxis', 'targetValues'];
  }

  override _createPlotContainer() {
    const options = { renderType: this._renderType, rawData: this._rawData };
    return { key: 'main', module: new TimeBulletPlotArea(this._runtime, options) } as const;
  }
}

export default TimeBulletChartView;
