/** What lists of aggregated data and hierarchies share: functions without state, from the files in aggregation/. */
import type { Aggregation } from './aggregation/Aggregation.ts';
import aggregationFilters from './aggregation/aggregationFilters.ts';
import dataQueries, { type RangeAliases } from './aggregation/dataQueries.ts';
import hierarchyQueries from './aggregation/hierarchyQueries.ts';
import nodes from './aggregation/nodes.ts';
import validation from './aggregation/validation.ts';
import type { QueryOptions } from './queryOptions.ts';

/**
 * The copies are made once, at load, in this order: a name found in two of the files would come
 * from the later one, and `buildApply` below wins over all.
 */
const _AggregationHelper = {
  ...aggregationFilters,
  ...dataQueries,
  ...hierarchyQueries,
  ...nodes,
  ...validation,

  // With a `hierarchyQualifier`, `level`, `isFollowUp` and `rangeAliases` have no effect: the
  // level 1 that `_ConcatHelper` passes reaches only `buildApplyForData`. An empty qualifier
  // counts as none.
  buildApply(
    aggregation: Aggregation,
    queryOptions?: QueryOptions,
    level?: number,
    isFollowUp?: boolean,
    rangeAliases?: RangeAliases,
  ): QueryOptions {
    return aggregation.hierarchyQualifier
      ? hierarchyQueries.buildApply4Hierarchy(aggregation, queryOptions)
      : dataQueries.buildApplyForData(aggregation, queryOptions, level, isFollowUp, rangeAliases);
  },
};
export default _AggregationHelper;
