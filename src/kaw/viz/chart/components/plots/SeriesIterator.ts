/** The order in which a plot visits its series. */

export interface SeriesWalk {
  hasNext(): boolean;
  /** Goes on, and answers the index of the series to visit. */
  next(): number;
  /** The slot in which the present visit is filed. */
  index(): number;
}

/** Both begin with the last series; "reverse_with_series" also files it first. */
export type WalkKind = 'reverse' | 'reverse_with_series';

const SeriesIterator = {
  create(count: number, kind?: WalkKind): SeriesWalk {
    const isReversed = kind === 'reverse' || kind === 'reverse_with_series';
    let step = -1;
    const visited = () => (isReversed ? count - 1 - step : step);

    return {
      hasNext: () => step < count - 1,
      next() {
        step++;
        return visited();
      },
      index: () => (kind === 'reverse' ? visited() : step),
    };
  },
};

export default SeriesIterator;
