/**
 * Lets a list of aggregated data bring rows of its own along with its first page: totals, the number of rows or
 * the range of its measures.
 */
import _AggregationHelper from './_AggregationHelper.ts';
import type { Aggregation } from './aggregation/Aggregation.ts';
import type { RangeAliases } from './aggregation/dataQueries.ts';
import type { CollectionCache } from './cache/CollectionCache.ts';
import type { Entity } from './cache/types.ts';

const _ConcatHelper = {
  /**
   * There is one callback for each row that comes before the data; null where none comes. Until a page has brought
   * them, each request asks for these rows, so that they are not lost with a request that fails.
   */
  enhanceCache(
    cache: CollectionCache,
    aggregation: Aggregation,
    callbacks: (((row: Entity) => void) | null)[],
    rangeAliases?: RangeAliases,
  ): void {
    const askedBy = new Set<string>();
    let areKnown = false;

    cache.getResourcePathWithQuery = (start, end) => {
      const options = _AggregationHelper.buildApply(
        aggregation,
        {
          ...cache.mQueryOptions,
          $skip: start,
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
      for (const callback of callbacks) {
        const row = callback && page.value.shift();
        if (!row) {
          continue;
        }
        if ('ZT5__count' in row) {
          page['@odata.count'] = row.ZT5__count;
        }
        if (!areKnown) {
          callback(row);
        }
      }
      areKnown = true;
    };
  },
};
export default _ConcatHelper;
