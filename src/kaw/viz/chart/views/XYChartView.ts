import type PropertyManager from '../../framework/property/PropertyManager.ts';
import type { Paddings } from '../components/container/UIContainer.ts';
import XYPlotArea from '../components/plotareas/XYPlotArea.ts';
import ChartTypeOptions from '../metadata/ChartTypeOptions.ts';
import ChartView from './ChartView.ts';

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

  override calculatePaddingInPX(
    properties: PropertyManager,
    width: number,
    height: number,
  ): Paddings {
    const paddings = super.calculatePaddingInPX(properties, width, height);
    const isUpright = !ChartTypeOptions.getOptions(this._renderType)?.isHorizontal;

    if (isUpright && !properties.get('title.visible') && properties.get('valueAxis.visible')) {
      this.changePaddingTop(properties, paddings);
    }
    return paddings;
  }
}

export default XYChartView;
