import TimeYPlotArea from '../components/plotareas/TimeYPlotArea.ts';
import XYChartView from './XYChartView.ts';

const DATA_ITEMS = ['valueAxis', 'timeAxis', 'color', 'series', 'seriesContext'];

/** The view of charts with a time axis and one value axis. */
export class TimeYChartView extends XYChartView {
  override _getDataItems(): readonly string[] {
    return DATA_ITEMS;
  }

  override _createPlotContainer() {
    const options = { renderType: this._renderType, rawData: this._rawData };
    return { key: 'main', module: new TimeYPlotArea(this._runtime, options) } as const;
  }
}

export default TimeYChartView;
