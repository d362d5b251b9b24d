import type { Series, SeriesList } from './types.ts';

/** An end that is no number is open. */
export interface ValueWindow {
  start?: unknown;
  end?: unknown;
  /** A window of one value is not empty. */
  allowEqual?: boolean;
  /** Items keep their positions, and the others leave gaps. */
  needCategoryNum?: boolean;
}

/** Copies of the series with the items whose value of the feed is in the window; null if that is empty. */
function filterSeries(
  seriesList: SeriesList,
  feed: string,
  window: ValueWindow,
  toNumber: (value: unknown) => number,
): SeriesList | null {
  const start = typeof window.start === 'number' ? window.start : -Infinity;
  const end = typeof window.end === 'number' ? window.end : Infinity;
  if (start > end || (start === end && !window.allowEqual)) {
    return null;
  }

  return seriesList.map((series) => {
    const { measureMeta, seriesMeta, spec } = series;
    const kept: Series = Object.defineProperty(
      Object.assign([], { measureMeta, seriesMeta }),
      'spec',
      { value: spec },
    );

    series.forEach((item, position) => {
      const value = toNumber(item?.[feed]);
      if (value >= start && value <= end) {
        kept[window.needCategoryNum ? position : kept.length] = item;
      }
    });
    return kept;
  });
}

export default filterSeries;
