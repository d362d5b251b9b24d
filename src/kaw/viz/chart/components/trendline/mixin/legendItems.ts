/*
 * Turns the looks of a plot's trend lines into legend items that share their stroke and context.
 * Looks that are null are dropped, so the result can be shorter than the list of settings. A line
 * without a display name borrows the label of the matching series item.
 */
import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import LangManager from '../../../../framework/common/lang/LangManager.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import type { LegendItem } from '../../../../framework/scale/legend/types.ts';
import type { ChartData } from '../../../views/ChartData.ts';
import type BaseComponent from '../../BaseComponent.ts';
import type { ItemValue } from '../../legend/types.ts';
import Trendline from '../Trendline.ts';

/** The items by which a legend explains trend lines. */
const legendItems = {
  build(legend: BaseComponent<ChartData>, items: readonly LegendItem[]): LegendItem[] {
    // The settings belong to the plot area, so the legend reads them through the origin of its own
    // properties.
    const plotArea = legend._properties.origin.proxy('plotArea');
    const settings = Trendline.settingsOf(plotArea);
    if (!legend._data || !settings) {
      return [];
    }
    const effects = legend._runtime.effectManager();

    return Trendline.Parser.color(settings, legend._data, plotArea.get('seriesStyle'), effects)
      .filter((look) => look !== null)
      .map(({ text, style, seriesContext }) => ({
        data: text || namedAfterSeries(seriesContext ?? {}, items),
        color: style.stroke,
        context: seriesContext ?? {},
        cls: { [Constants.CSS.CLASS.LEGENDITEM]: false, 'v-trendline-legend-item': true },
        shape: { type: 'line', style: { ...style, fill: 'none' } },
      }));
  },
};

function namedAfterSeries(series: DataContext, items: readonly LegendItem[]): ItemValue {
  const data =
    items.find(({ context }) =>
      Object.entries(series).every(([key, value]) => {
        // Object() turns a missing context into an empty object, as Reflect.get throws on anything
        // else.
        const read = (name: string): unknown => Reflect.get(Object(context), name);
        return (read(key + Constants.DIMENSION_VALUE_SUFFIX) || read(key)) === value;
      }),
    )?.data ?? [];
  const kind = LangManager.get('IDS_TRENDLINE_LINEAR');

  // The callback is attached to a copy, which leaves the series item's own array unchanged.
  return Object.assign(typeof data === 'string' ? [data] : [...data], {
    callback: (label: string) => (label ? `${kind}: ${label}` : kind),
  });
}

export default legendItems;
