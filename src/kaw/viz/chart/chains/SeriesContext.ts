/*
 * Maps the finished series to one context object each, at the same index, taking the first present
 * item to stand for its series. With no feeds the context can only come from the measures, so the
 * series list is not consulted.
 */
import type {
  BindingResults,
  DataContext,
  DimensionResult,
  MeasureResult,
  Series,
  Tuple,
} from '../../framework/chartmodel/types.ts';
import DataUtils from '../../framework/common/util/DataUtils.ts';
import setMember from '../../framework/common/util/setMember.ts';

/** For each series its members of the feeds that tell series apart; null for one without items. */
function SeriesContext(
  seriesList: readonly Series[],
  feeds: readonly string[],
  results: BindingResults,
): (DataContext | null)[] {
  // Just a single measure feed yields an entry, from its first measure; none or several give an
  // empty list.
  if (feeds.length === 0) {
    const [feed, ...others] = results.measures ?? [];
    return feed && others.length === 0
      ? [{ measureNames: (results[feed] as MeasureResult).metaData[0].id }]
      : [];
  }

  return seriesList.map((series) => {
    const item = series.find(Boolean);
    if (!item) {
      return null;
    }
    const context: DataContext = {};

    for (const feed of feeds) {
      for (const [index, { id }] of (results[feed] as DimensionResult).metaData.entries()) {
        setMember(context, id, DataUtils.getDimensionValue((item[feed] as Tuple)[index]) ?? null);
      }
    }
    return context;
  });
}

export default SeriesContext;
