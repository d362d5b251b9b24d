import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import type { EffectManager } from '../../../../framework/common/effect/EffectManager.ts';
import LangManager from '../../../../framework/common/lang/LangManager.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import type { LegendItem } from '../../../../framework/scale/legend/types.ts';
import type { ChartData } from '../../../views/ChartData.ts';
import type BaseComponent from '../../BaseComponent.ts';
import type { ItemValue } from '../../legend/types.ts';

export interface TrendLineLook {
  /** Its display name. */
  text?: string | null;
  /** SVG attributes of its stroke. */
  style: { stroke: string } & Record<string, string | number>;
  seriesContext: DataContext;
}

/** Answers one entry for each configured line: null where it cannot be drawn. */
export type TrendLineColorParser = (
  settings: unknown,
  data: ChartData,
  seriesStyle: unknown,
  effects: EffectManager,
) => (TrendLineLook | null)[] | null | undefined;

/** The items by which a legend explains trend lines. */
const legendItems = {
  /** Set by whoever draws trend lines; without it there are none to list. */
  parser: null as TrendLineColorParser | null,

  build(legend: BaseComponent<ChartData>, items: readonly LegendItem[]): LegendItem[] {
    const setting = (name: string) => legend._properties.origin.get(`plotArea.${name}`);
    if (
      !legend._data ||
      (setting('dataPointStyle') && setting('dataPointStyleMode') === 'override')
    ) {
      return [];
    }
    const effects = legend._runtime.effectManager();
    const looks = this.parser?.(
      setting('trendLine'),
      legend._data,
      setting('seriesStyle'),
      effects,
    );

    return (looks ?? [])
      .filter((look) => look !== null)
      .map(({ text, style, seriesContext }) => ({
        data: text || namedAfterSeries(seriesContext, items),
        color: style.stroke,
        context: seriesContext,
        cls: { [Constants.CSS.CLASS.LEGENDITEM]: false, 'v-trendline-legend-item': true },
        shape: { type: 'line', style: { ...style, fill: 'none' } },
      }));
  },
};

function namedAfterSeries(series: DataContext, items: readonly LegendItem[]): ItemValue {
  const data =
    items.find(({ context }) =>
      Object.entries(series).every(([key, value]) => {
        const read = (name: string): unknown => Reflect.get(Object(context), name);
        return (read(key + Constants.DIMENSION_VALUE_SUFFIX) || read(key)) === value;
      }),
    )?.data ?? [];
  const kind = LangManager.get('IDS_TRENDLINE_LINEAR');

  return Object.assign(typeof data === 'string' ? [data] : [...data], {
    callback: (label: string) => (label ? `${kind}: ${label}` : kind),
  });
}

export default legendItems;
