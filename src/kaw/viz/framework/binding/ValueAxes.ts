import type { BindingResults, Series, SeriesList, TrellisSeries } from '../chartmodel/types.ts';
import ArrayUtils from '../common/util/ArrayUtils.ts';
import Bindings from './Bindings.ts';
import type { ChartBinding } from './types.ts';

/** The feeds of each pass of a variance chart; all others take part in every pass. */
const VARIANCE_GROUPS = [
  ['pattern', 'valueAxis'],
  ['pattern2', 'valueAxis2'],
  ['pattern', 'pattern2', 'variance1'],
  ['pattern', 'pattern2', 'variance2'],
];

/** A chart with several value axes is bound once for each of them, and the results are joined. */
const ValueAxes = {
  /** The bindings of each pass: those that all share, and those of one axis. */
  split(bindings: readonly ChartBinding[], family: string): ChartBinding[][] {
    const groups = family.includes('talmeer')
      ? VARIANCE_GROUPS
      : (Bindings.spannedFeeds(bindings) ?? []).map((feed) => [feed]);
    const common = bindings.filter(({ feed }) => !groups.flat().includes(feed));
    const passes = groups
      .map((feeds) =>
        bindings.filter(({ feed, source }) => feeds.includes(feed) && source?.length > 0),
      )
      .filter((own) => own.length > 0)
      .map((own) => [...common, ...own]);

    return passes.length > 0 ? passes : [common];
  },

  /** The colours of the second axis have a scale of their own, so they go by the name "color2". */
  renameColor(results: BindingResults): BindingResults {
    if (!results.valueAxis2 || !results.color) {
      return results;
    }
    moveColor(results);
    results.dimensions = results.dimensions?.map((feed) => (feed === 'color' ? 'color2' : feed));

    const lists =
      results.allSeries ??
      (isTrellis(results)
        ? (results.series as TrellisSeries).flat()
        : [results.series as SeriesList]);
    for (const series of lists.flat()) {
      moveColor(series.seriesMeta);
      series.forEach(moveColor);
    }
    return results;
  },

  /** The series of the second pass follow those of the first; of all else the second's stands. */
  join(first: BindingResults, second: BindingResults): BindingResults {
    const joined: BindingResults = {
      ...first,
      ...second,
      measures: ArrayUtils.union(first.measures ?? [], second.measures ?? []),
      dimensions: ArrayUtils.union(first.dimensions ?? [], second.dimensions ?? []),
    };

    if (isTrellis(first)) {
      joined.series = (first.series as TrellisSeries).map((cells, row) =>
        joinEach(cells, (second.series as TrellisSeries)[row]),
      );
      return joined;
    }
    joined.seriesContext = [...(first.seriesContext ?? []), ...(second.seriesContext ?? [])];
    joined.series = [...(first.series as Series[]), ...(second.series as Series[])];
    if (first.allSeries && second.allSeries) {
      joined.allSeries = joinEach(first.allSeries, second.allSeries);
    }
    return joined;
  },
};

function isTrellis({ trellisRow, trellisColumn }: BindingResults): boolean {
  return Boolean(trellisRow?.rowArray.length || trellisColumn?.rowArray.length);
}

function moveColor(holder: { color?: unknown; color2?: unknown } | undefined): void {
  if (holder?.color) {
    holder.color2 = holder.color;
    delete holder.color;
  }
}

function joinEach(first: SeriesList[], second: SeriesList[] = []): SeriesList[] {
  return first.map((list, index) => [...list, ...(second[index] ?? [])]);
}

export default ValueAxes;
