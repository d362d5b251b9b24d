import TimeYYPlotArea from '../components/plotareas/TimeYYPlotArea.ts';
import XYYChartView from './XYYChartView.ts';

const DATA_ITEMS = ['valueAxis', 'valueAxis2', 'timeAxis', 'color', 'color2', 'series'];

/** The view of charts with a time axis and two value axes. */
export class TimeYYChartView extends XYYChartView {
  override _getDataItems(): readonly string[] {
    return DATA_ITEMS;
  }

  override _createPlotContainer() {
    const options = { renderType: this._renderType, rawData: this._rawData };
    return { key: 'main', module: new TimeYYPlotArea(this._runtime, options) } as const;
  }
}

export default TimeYYChartView;
