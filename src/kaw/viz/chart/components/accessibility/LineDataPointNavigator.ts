import ChartConstants from '../util/ChartConstants.ts';
import DataPointNavigator from './DataPointNavigator.ts';
import type { Step, Stop } from './types.ts';

/** Moves along lines, around the lines of a radar, and by value within a category. */
export class LineDataPointNavigator extends DataPointNavigator {
  protected override _alongSeries(from: Stop, step: Step): Stop | undefined {
    if (this._options.renderType !== ChartConstants.RADAR) {
      return super._alongSeries(from, step);
    }
    const [first, ...others] = this._seriesOf(from);
    // a radar's categories run counter-clockwise, and a lap begins at the top where a point is there
    const clockwise =
      first.category === 0 ? [first, ...others.reverse()] : [...others.reverse(), first];

    return this._neighbour(clockwise, from, step);
  }

  /** A zero of a dual chart has no place in the order, and leads up to the first axis. */
  protected override _withinCategory(from: Stop, step: Step): Stop | undefined {
    const order = this.getOrderInCategory(from.category);

    if (order.includes(from)) {
      return this._neighbour(order, from, step);
    }
    return step > 0 ? order.find(({ item }) => Number(item.valueAxis)) : undefined;
  }

  /** Of a dual chart the points of the second axis, then those of the first. */
  protected override _orderColumn(column: readonly Stop[]): Stop[] {
    const { isDual, propertyManager } = this._options;

    if (isDual) {
      const first = column.filter(({ item }) => Number(item.valueAxis));
      const second = column.filter(
        ({ item }) => !Number(item.valueAxis) && Number(item.valueAxis2),
      );
      return [...sorted(second, 'valueAxis2', 1), ...sorted(first, 'valueAxis', 1)];
    }
    const isTopDown = propertyManager?.get('valueAxis.layout.direction') === 'topDown';
    return sorted(column, 'valueAxis', isTopDown ? -1 : 1);
  }
}

function sorted(stops: readonly Stop[], axis: 'valueAxis' | 'valueAxis2', sign: Step): Stop[] {
  return stops.toSorted((a, b) => sign * (Number(a.item[axis]) - Number(b.item[axis])));
}

export default LineDataPointNavigator;
