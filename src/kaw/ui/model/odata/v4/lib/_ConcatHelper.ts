/**
 * Lets a list of aggregated data bring rows of its own along with its first page: totals, the number of rows or
 * the range of its measures.
 */
import _AggregationHelper from './_AggregationHelper.ts';
import type { Aggregation } from './aggregation/Aggregation.ts';
import type { RangeAliases } from './aggregation/dataQueries.ts';
import type { CollectionCache } from './cache/CollectionCache.ts';
import type { Entity } from './cache/types.ts';

/** A row that comes before the data. */
export interface ExtraRow {
  /** By what it has, as a service may leave it out. */
  accepts(row: Entity): boolean;
  /** Nothing where the service has none. */
  take(row: Entity | undefined): void;
}

const _ConcatHelper = {
  /**
   * The rows come in this order. Until a page has brought them, each request asks for them, so that they are not lost
   * with a request that fails.
   */
  enhanceCache(
    cache: CollectionCache,
    aggregation: Aggregation,
    extraRows: ExtraRow[],
    rangeAliases?: RangeAliases,
  ): void {
    const askedBy = new Set<string>();
    let areKnown = false;

    cache.getResourcePathWithQuery = (start, end) => {
      const options = _AggregationHelper.buildApply(
        aggregation,
        {
          ...cache.mQueryOptions,
          $skip: cache.getSkip(start),
          ...(end < Number.POSITIVE_INFINITY && { $top: end - start }),
        },
        1,
        areKnown,
        rangeAliases,
      );
      const url = cache.sResourcePath + cache.buildQueryString(options, true);
      if (!areKnown) {
        askedBy.add(url);
      }
      return url;
    };

    cache.takeExtraRows = (url, page) => {
      if (!askedBy.has(url)) {
        return;
      }
      for (const { accepts, take } of extraRows) {
        const [first] = page.value;
        const row = first && accepts(first) ? page.value.shift() : undefined;
        if (row && 'ZT5__count' in row) {
          page['@odata.count'] = row.ZT5__count;
        }
        if (!areKnown) {
          take(row);
        }
      }
      areKnown = true;
    };
  },
};
export default _ConcatHelper;
