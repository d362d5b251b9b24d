import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type { DataContext, SeriesItem } from '../../../framework/chartmodel/types.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import DataUtils from '../../../framework/common/util/DataUtils.ts';
import TypeUtils from '../../../framework/common/util/TypeUtils.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { Point } from '../contracts.ts';
import type { TrendLineSetting, TrendLineSettings } from './types.ts';

export interface ChosenSeries {
  setting: TrendLineSetting;
  seriesId: number;
  /** By category, with gaps. */
  items: (SeriesItem | undefined)[];
}

/** Finds the series that trend lines are asked for, and reads their points. */
const TrendSeries = {
  /** One entry for each setting: null where it names no series. */
  choose(settings: TrendLineSettings | null | undefined, data: ChartData): (ChosenSeries | null)[] {
    const lines = settings?.lines;
    const { series = [], seriesContext: contexts } = data;

    if (!contexts?.some(Boolean)) {
      return lines === 'all' && series[0] ? [{ setting: {}, seriesId: 0, items: series[0] }] : [];
    }
    const chosen = (setting: TrendLineSetting, ids: number[]) =>
      ids.length > 0
        ? { setting, seriesId: ids[0], items: ids.flatMap((id) => [...(series[id] ?? [])]) }
        : null;

    if (lines === 'all') {
      return groupsOf(contexts, data).map((ids) =>
        chosen({ seriesContext: contexts[ids[0]] }, ids),
      );
    }
    return (Array.isArray(lines) ? lines : []).map((line: unknown) => {
      const setting: TrendLineSetting = isPlainObject(line) ? line : {};
      const ids = [...contexts.keys()].filter((id) =>
        TrendSeries.isSameContext(setting.seriesContext, contexts[id]),
      );
      return chosen(setting, data._seriesType === 'yy' ? ids : ids.slice(0, 1));
    });
  },

  /** Display texts do not count, and a member may be given with its text or as its bare value. */
  isSameContext(a: DataContext | null | undefined, b: DataContext | null | undefined): boolean {
    if (!a || !b) {
      return false;
    }
    return Object.keys({ ...a, ...b })
      .filter((key) => !key.endsWith(Constants.DIMENSION_DISPLAYNAME_SUFFIX))
      .every((key) => bare(a[key]) === bare(b[key]));
  },

  seriesAxisId(series: readonly (SeriesItem | undefined)[]): 'valueAxis' | 'valueAxis2' {
    return series.some((item) => item && 'valueAxis2' in item) ? 'valueAxis2' : 'valueAxis';
  },

  seriesAxisHasTime(series: readonly (SeriesItem | undefined)[]): boolean {
    return series.some((item) => item?.timeAxis);
  },

  /** By rising x and without repeats. A time without a value counts as 0 where lines connect it. */
  rawPoints({ items }: ChosenSeries, data: ChartData, invalidity?: string): Point[] {
    const hasTwoValues = data._seriesType === 'yy';
    const hasTime = TrendSeries.seriesAxisHasTime(items);
    const axis = hasTwoValues && hasTime ? 'valueAxis' : TrendSeries.seriesAxisId(items);
    const missing = hasTwoValues && hasTime && invalidity === 'connect' ? 0 : null;
    const xOf = (item: SeriesItem, index: number) =>
      hasTime
        ? DataUtils.getDimensionParsedValue(item.timeAxis?.[0])
        : hasTwoValues
          ? item.valueAxis
          : index + 1;

    return items
      .flatMap((item, index) => {
        const [x, y] = item ? [xOf(item, index), item[axis] ?? missing] : [];
        return TypeUtils.isNumeric(x) && TypeUtils.isNumeric(y)
          ? { x: Number(x), y: Number(y) }
          : [];
      })
      .sort((a, b) => a.x - b.x)
      .filter(({ x, y }, index, all) => x !== all[index - 1]?.x || y !== all[index - 1].y);
  },
};

/** The series of a plot of two values may share a context, and then share a line. */
function groupsOf(contexts: readonly (DataContext | null)[], data: ChartData): number[][] {
  const groups = new Map<string | number, number[]>();

  for (const [id, context] of contexts.entries()) {
    const key = data._seriesType === 'yy' ? JSON.stringify(context) : id;
    groups.set(key, [...(groups.get(key) ?? []), id]);
  }
  return [...groups.values()];
}

function bare(member: unknown): unknown {
  return isPlainObject(member) ? member.v : member;
}

export default TrendSeries;
