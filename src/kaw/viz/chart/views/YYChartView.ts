/*
 * Extends the base chart view for plots that feed two value axes and, optionally, a bubble width.
 * The render type goes to the plot area and decides whether a size legend joins the inherited
 * ones. Bubble sizes are attached to the chart data as it arrives.
 */
import type PropertyManager from '../../framework/property/PropertyManager.ts';
import type { Paddings } from '../components/container/UIContainer.ts';
import SizeLegend from '../components/legend/SizeLegend.ts';
import YYPlotArea from '../components/plotareas/YYPlotArea.ts';
import BubbleSizes from '../scales/BubbleSizes.ts';
import type { ChartData } from './ChartData.ts';
import ChartView, { type LegendDefinition } from './ChartView.ts';

// biome-ignore format: a list of names
const DATA_ITEMS = [
  'valueAxis', 'valueAxis2', 'timeAxis', 'bubbleWidth', 'color', 'shape',
  'dataFrame', 'series', 'trellisRow', 'trellisColumn', 'seriesContext',
];

/** The view of scatter and bubble charts, also of those over time. */
export class YYChartView extends ChartView {
  override _supportLazyRender = true;

  override calculatePaddingInPX(
    properties: PropertyManager,
    width: number,
    height: number,
  ): Paddings {
    const paddings = super.calculatePaddingInPX(properties, width, height);

    // Only the title counts here; unlike in XYChartView, neither the orientation nor the
    // visibility of an axis is asked.
    if (!properties.get('title.visible')) {
      this.changePaddingTop(properties, paddings);
    }
    return paddings;
  }

  _getDataItems(): readonly string[] {
    return DATA_ITEMS;
  }

  _createPlotContainer() {
    const module = new YYPlotArea(this._runtime, { renderType: this._renderType });
    return { key: 'main', module } as const;
  }

  override _getLegendDefinitions(): LegendDefinition[] {
    const legends = super._getLegendDefinitions();

    if (this._renderType.includes('bubble')) {
      legends.push({
        key: 'sizeLegend',
        create: (runtime, name) => new SizeLegend(runtime, { name }),
      });
    }
    return legends;
  }

  override _extendData(data: ChartData): void {
    // Without a bubble width, bubbleSizes takes over that falsy value. The size is handed over as
    // a function, so BubbleSizes reads the view's size when it calls, not the one at the time of
    // the data.
    data.bubbleSizes = data.bubbleWidth && new BubbleSizes(data.bubbleWidth, () => this._size);
  }
}

export default YYChartView;
