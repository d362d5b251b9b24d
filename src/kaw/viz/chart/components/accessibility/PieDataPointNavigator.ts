import DataPointNavigator from './DataPointNavigator.ts';
import directions from './directions.ts';
import type { Direction, Stop } from './types.ts';

/** Moves from slice to slice: clockwise with the keys to the right and down. */
export class PieDataPointNavigator extends DataPointNavigator {
  /** Negative values have slices only where no value is positive. */
  protected override _withoutHidden(stops: Stop[]): Stop[] {
    const slices = stops.filter(({ category }) => category === 0);

    return slices.some(({ item }) => Number(item.size) > 0)
      ? slices.filter(({ item }) => Number(item.size) >= 0)
      : slices;
  }

  protected override _follow(from: Stop, direction: Direction): Stop | undefined {
    return this._neighbour(this._stops, from, directions.readingStep(direction));
  }
}

export default PieDataPointNavigator;
