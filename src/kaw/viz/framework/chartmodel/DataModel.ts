import DataUtils from '../common/util/DataUtils.ts';
import ContextBuilder from './ContextBuilder.ts';
import type { ChartDataset, PaginationOptions } from './datasetTypes.ts';
import filterSeries, { type ValueWindow } from './filterSeries.ts';
import type ModelDataPoint from './ModelDataPoint.ts';
import type {
  BindingResults,
  ContextResult,
  DataContext,
  DataPoints,
  DimensionResult,
  DimensionValue,
  FeedResult,
  FieldMetadata,
  MeasureResult,
  SeriesList,
  SeriesType,
} from './types.ts';

/** A negative number or null stands for any index. */
type AddressPattern = readonly (number | null | undefined)[];

/**
 * What a chart knows of its data once that is bound: the result of each feed, the series, and their
 * data points. Each member of the binding results is an own accessor of that name and a field with an
 * underscore; all else is on the prototype, since the scales are made by calling every own function.
 */
export class DataModel {
  declare categoryAxis?: () => DimensionResult;
  declare categoryAxis2?: () => DimensionResult;
  declare timeAxis?: () => DimensionResult;
  declare color?: () => DimensionResult;
  declare color2?: () => DimensionResult;
  declare shape?: () => DimensionResult;
  declare dataFrame?: () => DimensionResult;
  declare waterfallType?: () => DimensionResult;
  declare valueAxis?: () => MeasureResult;
  declare valueAxis2?: () => MeasureResult;
  declare size?: () => MeasureResult;
  declare bubbleWidth?: () => MeasureResult;
  declare actualValues?: () => MeasureResult;
  declare context?: () => ContextResult;
  /** The series that are drawn. A tree map has `TreeNodes` here, a trellis `TrellisSeries`. */
  declare series: <Shape = SeriesList>() => Shape;
  declare seriesContext?: () => (DataContext | null)[];
  declare allSeries?: () => SeriesList[];
  declare seriesType?: () => SeriesType;
  declare chartType: () => string;

  declare _timeAxis?: DimensionResult;
  declare _valueAxis?: MeasureResult;
  declare _valueAxis2?: MeasureResult;
  declare _series: SeriesList;
  declare _seriesType?: SeriesType;
  declare _chartType: string;

  _bindingResults: BindingResults;
  _bindingFeeds: readonly string[] | undefined;
  _rawData: ChartDataset;
  _initSeries: SeriesList;
  _dataPoints: DataPoints = {};
  /** The positions that `getRange` last found to hold items. */
  _rangeIndex: number[] = [];
  private _filteredSeries: SeriesList | null = null;
  private _freshScale = true;
  private _rebuildAddr = false;

  constructor(results: BindingResults, dataset: ChartDataset, bindingFeeds?: readonly string[]) {
    this._bindingResults = results;
    this._rawData = dataset;
    this._bindingFeeds = bindingFeeds;

    const members = this as Record<string, unknown>;
    for (const [key, value] of Object.entries(results)) {
      // an extension may give a feed any name; it must not hide an operation
      if (!(key in this) && !(`_${key}` in this)) {
        members[`_${key}`] = value;
        members[key] = () => members[`_${key}`];
      }
    }
    this._initSeries = this._series;
  }

  /** The result of any feed, or undefined where it is not bound. */
  feed<Result = FeedResult>(id: string): Result | undefined {
    return Object.hasOwn(this._bindingResults, id)
      ? (this._bindingResults[id] as Result)
      : undefined;
  }

  /** All series with all their items, whatever is filtered or marked as empty. */
  getInitSeries(): SeriesList {
    return this._initSeries;
  }

  /** The fields of each bound feed. */
  getBindingMetaData(): Record<string, FieldMetadata[]> {
    const feeds = Object.keys(this._bindingResults)
      .filter((id) => id === 'color2' || (this._bindingFeeds?.includes(id) ?? true))
      .map((id) => [id, this.feed(id)?.metaData ?? []] as const);

    return Object.fromEntries(feeds.filter(([, fields]) => fields.length > 0));
  }

  getPaginationOptions(): PaginationOptions | undefined {
    return this._rawData._FlatTableD?._dataset?.metadata.options?.pagination;
  }

  /** Drops the series that are marked as empty, and gives the items of the others their data points. */
  buildContext(): void {
    const shown = this._filteredSeries ?? this._initSeries;
    let readdress = this._rebuildAddr;

    if (Array.isArray(shown)) {
      const kept = shown.filter((series, index) => {
        series.rIndex = index;
        return this._initSeries[index].isEmpty !== true;
      });
      readdress ||= kept.length < shown.length;
      this._show(kept);
    }
    this._rebuildAddr = false;
    this._dataPoints = ContextBuilder.build(this._bindingResults, readdress);
  }

  getDataPoint(id: number | string | null | undefined): ModelDataPoint | undefined {
    return Object.hasOwn(this._dataPoints, id ?? '') ? this._dataPoints[Number(id)] : undefined;
  }

  /** The data points whose address fits the pattern, or that pass the test, by ascending id. */
  getDataPoints(pattern: AddressPattern | ((point: ModelDataPoint) => unknown)): ModelDataPoint[];
  getDataPoints(...pattern: AddressPattern): ModelDataPoint[];
  getDataPoints(...args: readonly unknown[]): ModelDataPoint[] {
    const [first] = args;
    const pattern = Array.isArray(first) ? first : args;

    return Object.values(this._dataPoints).filter((point) =>
      typeof first === 'function'
        ? first(point)
        : pattern.every(
            (index, position) =>
              typeof index !== 'number' || !(index >= 0) || point.address(position) === index,
          ),
    );
  }

  /** Shows another data frame. The scales stay, so that frames can be compared. */
  updateSeriesIndex(frame: number): void {
    const { allSeries, allCategorySum, allCategorySum2, allTotalSum, valueAxis, valueAxis2, size } =
      this._bindingResults;
    if (!allSeries?.[frame]) {
      return;
    }
    if (valueAxis && allCategorySum) {
      valueAxis.categorySum = allCategorySum[frame];
    }
    if (valueAxis2 && allCategorySum2) {
      valueAxis2.categorySum = allCategorySum2[frame];
    }
    if (size && allTotalSum) {
      size.totalSum = allTotalSum[frame];
    }
    this._initSeries = allSeries[frame];
    this._show(this._initSeries);
    this._dataPoints = ContextBuilder.build(this._bindingResults, true);
    this._freshScale = false;
  }

  /** Shows only the items whose value of the feed lies in the window; all without one or an empty one. */
  filter(feed: string, window: ValueWindow | null): void {
    const wasFiltered = this._filteredSeries !== null;

    this._filteredSeries = window && filterSeries(this._initSeries, feed, window, toNumber);
    if (this._filteredSeries || wasFiltered) {
      this._show(this._filteredSeries ?? this._initSeries);
    }
  }

  /**
   * The smallest and largest value of a feed in the drawn series, unless an end is given; null where
   * that is not finite. With `needCategoryNum` it gathers the items' positions in `_rangeIndex` instead.
   */
  getRange(
    feed: string,
    options: { needCategoryNum?: boolean; min?: unknown; max?: unknown } = {},
  ): [number, number] | null {
    const positions = new Set<number>();
    let min = Infinity;
    let max = -Infinity;

    for (const series of this._series) {
      for (const [position, item] of series.entries()) {
        if (item && !Object.hasOwn(item, feed)) {
          break;
        }
        const value = toNumber(item?.[feed]);
        if (item && options.needCategoryNum) {
          positions.add(position);
        } else if (!Number.isNaN(value)) {
          min = Math.min(min, value);
          max = Math.max(max, value);
        }
      }
    }
    this._rangeIndex = [...positions];
    min = typeof options.min === 'number' ? options.min : min;
    max = typeof options.max === 'number' ? options.max : max;
    return Number.isFinite(min) && Number.isFinite(max) ? [min, max] : null;
  }

  isNeedRefreshScale(): boolean {
    return this._freshScale;
  }

  setNeedRefreshScale(isNeeded: boolean): void {
    this._freshScale = isNeeded;
  }

  /** Has the next `buildContext` bring the addresses of existing data points up to date. */
  setRebuildAddr(rebuild: boolean): void {
    this._rebuildAddr = rebuild;
  }

  destroy(): void {
    const members = this as Record<string, unknown>;
    for (const key of Object.keys(this._bindingResults)) {
      if (Object.hasOwn(this, key)) {
        delete members[key];
        delete members[`_${key}`];
      }
    }
    this._bindingResults = {};
    this._dataPoints = {};
    this._rawData = {};
    this._initSeries = [];
    this._rangeIndex = [];
    this._filteredSeries = null;
    this._bindingFeeds = undefined;
    this._freshScale = false;
  }

  private _show(series: SeriesList): void {
    this._series = this._bindingResults.series = series;
  }
}

/** A tuple counts by its first member, a time by its parsed value; what is missing is no number. */
function toNumber(value: unknown): number {
  const member = (Array.isArray(value) ? value[0] : value) as DimensionValue;
  return Number(DataUtils.getDimensionParsedValue(member) ?? Number.NaN);
}

export default DataModel;
