/*
 * Keeps the markers in two sorted lists, one by horizontal and one by vertical value, and moves to
 * the neighbour in the list that fits the arrow key. `init` builds the lists and `destroy` empties
 * them, so a move needs `init` first.
 */
import ChartConstants from '../util/ChartConstants.ts';
import DataPointNavigator from './DataPointNavigator.ts';
import directions from './directions.ts';
import type { Direction, NavigableItem, Stop } from './types.ts';

/** Moves through all markers in the order of their horizontal, or of their vertical values. */
export class ScatterDataPointNavigator extends DataPointNavigator {
  private _horizontal: Stop[] = [];
  private _vertical: Stop[] = [];

  override init(): void {
    const isOverTime = this._options.renderType === ChartConstants.TIMESCATTER;
    // Reads `_stops` only when called, which is after `super.init()`. It sorts a copy, so
    // `_firstStop` still sees the original order.
    const by = (read: (stop: Stop) => unknown) =>
      this._stops.toSorted((a, b) => Number(read(a)) - Number(read(b)));

    super.init();
    this._horizontal = by(({ item, category }) => (isOverTime ? category : item.valueAxis));
    this._vertical = by(({ item }) => (isOverTime ? item.valueAxis : item.valueAxis2));
  }

  override destroy(): void {
    super.destroy();
    this._horizontal = this._vertical = [];
  }

  /** One that lies off the axes, where there is such a marker. */
  protected override _firstStop(): Stop | undefined {
    return this._stops.find(({ item }) => isOffTheAxes(item)) ?? this._stops[0];
  }

  protected override _follow(from: Stop, direction: Direction): Stop | undefined {
    const order = directions.isHorizontal(direction) ? this._horizontal : this._vertical;
    return this._neighbour(order, from, directions.valueStep(direction));
  }
}

function isOffTheAxes({ valueAxis, valueAxis2, timeAxis }: NavigableItem): boolean {
  // A missing value counts like 0: with `valueAxis` 3 and `valueAxis2` 0 a marker is off the axes
  // only if it has a `timeAxis`.
  return Boolean(Number(valueAxis) && (Number(valueAxis2) || timeAxis));
}

export default ScatterDataPointNavigator;
