import type ModelDataPoint from '../../../framework/chartmodel/ModelDataPoint.ts';
import DataUtils from '../../../framework/common/util/DataUtils.ts';
import ChartComponentNavigator from './ChartComponentNavigator.ts';
import directions from './directions.ts';
import type { Direction, ElementId, NavigableItem, Step, Stop } from './types.ts';

/**
 * Moves through the data points of a plot. The keys of the category axis move along a series, those of
 * the value axis within a category, and the series moves to the nearest point of the next series, so
 * that series which share no category are reached too. It serves columns and bullets as it is.
 */
export class DataPointNavigator extends ChartComponentNavigator<ModelDataPoint> {
  /** By series, then by item; what is not meaningful is in none of the lists. */
  protected _stops: Stop[] = [];
  private _byId = new Map<string, Stop>();
  private _bySeries = new Map<number, Stop[]>();
  private _byCategory = new Map<number, Stop[]>();
  /** Made for a category when a move first starts there. */
  private readonly _orders = new Map<number, Stop[]>();

  override init(): void {
    const { series: all = [], isTimeseries } = this._options;
    const candidates = all.flatMap((items, series) =>
      (items ?? []).flatMap((item, index) =>
        item?.dp && this._isMeaningful(item)
          ? { item, point: item.dp, series, category: isTimeseries ? timeOf(item) : index }
          : [],
      ),
    );

    this._index(this._withoutHidden(candidates));
  }

  override getFirstStartPoint(): ModelDataPoint | null {
    return this._firstStop()?.point ?? null;
  }

  /** The stops of a category, in the order of their series. */
  getColumn(category: number): readonly Stop[] {
    return this._byCategory.get(category) ?? [];
  }

  /** The stops of a category, in the order in which the key towards larger values visits them. */
  getOrderInCategory(category: number): readonly Stop[] {
    if (!this._orders.has(category)) {
      this._orders.set(category, this._orderColumn(this.getColumn(category)));
    }
    return this._orders.get(category)!;
  }

  override destroy(): void {
    this._index([]);
  }

  protected override _move(id: ElementId, direction: Direction): ModelDataPoint | null {
    const from = this._byId.get(String(id));
    return (from && this._follow(from, direction)?.point) ?? null;
  }

  protected override _changeSeries(id: ElementId, direction: Direction): ModelDataPoint | null {
    const from = this._byId.get(String(id));
    if (!from) {
      return null;
    }
    const step = directions.valueStep(direction);
    const all = [...this._bySeries.values()];
    const next = all[all.indexOf(this._bySeries.get(from.series)!) + step];
    const distance = ({ category }: Stop) => Math.abs(category - from.category);

    return next?.reduce((a, b) => (distance(b) < distance(a) ? b : a)).point ?? null;
  }

  protected _isMeaningful(item: NavigableItem): boolean {
    return !item.dp?.ignore;
  }

  /** Leaves out what the plot does not draw because of the other values. */
  protected _withoutHidden(stops: Stop[]): Stop[] {
    return stops;
  }

  /** Of the first category, the first series. */
  protected _firstStop(): Stop | undefined {
    return this._stops.reduce<Stop | undefined>(
      (first, stop) => (first && first.category <= stop.category ? first : stop),
      undefined,
    );
  }

  protected _follow(from: Stop, direction: Direction): Stop | undefined {
    return this._isAlongSeries(direction)
      ? this._alongSeries(from, directions.readingStep(direction))
      : this._withinCategory(from, directions.valueStep(direction));
  }

  protected _isAlongSeries(direction: Direction): boolean {
    return directions.isHorizontal(direction) === (this._options.isVerticalRender ?? true);
  }

  protected _alongSeries(from: Stop, step: Step): Stop | undefined {
    return this._neighbour(this._seriesOf(from), from, step);
  }

  protected _withinCategory(from: Stop, step: Step): Stop | undefined {
    return this._neighbour(this.getOrderInCategory(from.category), from, step);
  }

  protected _orderColumn(column: readonly Stop[]): Stop[] {
    return [...column];
  }

  protected _seriesOf({ series }: Stop): readonly Stop[] {
    return this._bySeries.get(series) ?? [];
  }

  protected _stopOf(point: ModelDataPoint | null | undefined): Stop | undefined {
    return point ? this._byId.get(String(point.id)) : undefined;
  }

  protected _neighbour(list: readonly Stop[], from: Stop, step: Step): Stop | undefined {
    const index = list.indexOf(from);
    return index < 0 ? undefined : list[index + step];
  }

  private _index(stops: Stop[]): void {
    this._stops = stops;
    this._byId = new Map(stops.map((stop) => [String(stop.point.id), stop]));
    this._bySeries = groupBy(stops, 'series');
    this._byCategory = groupBy(stops, 'category');
    this._orders.clear();
  }
}

function timeOf({ timeAxis }: NavigableItem): number {
  return Number(DataUtils.getDimensionParsedValue(timeAxis?.[0] ?? null));
}

function groupBy(stops: readonly Stop[], key: 'series' | 'category'): Map<number, Stop[]> {
  const groups = new Map<number, Stop[]>();

  for (const stop of stops) {
    const group = groups.get(stop[key]) ?? [];
    group.push(stop);
    groups.set(stop[key], group);
  }
  return groups;
}

export default DataPointNavigator;
