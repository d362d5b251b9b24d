/** A list of aggregated data that also tells between which values its measures lie. */
import _ConcatHelper from './_ConcatHelper.ts';
import type { Aggregation } from './aggregation/Aggregation.ts';
import type { RangeAliases } from './aggregation/dataQueries.ts';
import { CollectionCache } from './cache/CollectionCache.ts';
import type { Entity, Requestor } from './cache/types.ts';
import type { QueryOptions } from './queryOptions.ts';

/**
 * Keyed by measure, not by the alias in the row; a bound is undefined where the row lacks its
 * alias.
 */
export type MeasureRange = Record<string, { min?: unknown; max?: unknown }>;

export type RangeCache = CollectionCache & {
  /** Settles with the first page. */
  getMeasureRangePromise(): Promise<MeasureRange>;
};

const _MinMaxHelper = {
  createCache(
    requestor: Requestor,
    resourcePath: string,
    aggregation: Aggregation,
    queryOptions?: QueryOptions,
  ): RangeCache {
    const cache = CollectionCache.create(requestor, resourcePath, queryOptions, true);
    const aliases: RangeAliases = {};
    const range = new Promise<MeasureRange>((resolve) => {
      const accepts = (row: Entity) => Object.keys(aliases).some((alias) => alias in row);
      const take = (row: Entity = {}) => {
        const measures: MeasureRange = {};
        for (const [alias, { measure, method }] of Object.entries(aliases)) {
          measures[measure] = { ...measures[measure], [method]: row[alias] };
        }
        // Aliases a and b for the min and max of Price and a row { a: 3, b: 9 } give { Price: {
        // min: 3, max: 9 } }. Later calls change nothing, as a promise settles once.
        resolve(measures);
      };
      // Both callbacks read the aliases only when called, so this must stay the same object. The
      // executor runs synchronously, so the cache is enhanced before it is returned.
      _ConcatHelper.enhanceCache(cache, aggregation, [{ accepts, take }], aliases);
    });
    return Object.assign(cache, { getMeasureRangePromise: () => range });
  },
};
export default _MinMaxHelper;
