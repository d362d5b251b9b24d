/*
 * Builds the collection cache that reads the rows of one level, with query options derived from
 * those of the whole list. A group restricts the input by its filter and puts the cache one level
 * below its own; without a group it is level 1. The functions set on the cache afterwards give its
 * rows their key predicates, and differ between a recursive hierarchy and grouped data.
 */
import type { _AggregationCache } from '../_AggregationCache.ts';
import _AggregationHelper from '../_AggregationHelper.ts';
import _Helper from '../_Helper.ts';
import { CollectionCache } from '../cache/CollectionCache.ts';
import type { Entity } from '../cache/types.ts';
import clientAnnotations from '../clientAnnotations.ts';
import keyPredicates from './keyPredicates.ts';

const { LEVEL } = clientAnnotations;

/** The cache for one level of the flat list: the top, or what lies below a group or a node. */
function createLevel(
  flat: _AggregationCache,
  group?: Entity,
  hasExtraRows = false,
): CollectionCache {
  const { mQueryOptions, oAggregation: aggregation, oRequestor, sResourcePath } = flat;
  const isHierarchy = !!aggregation.hierarchyQualifier;
  const level: number = group ? group[LEVEL] + 1 : 1;
  // A copy, since options are deleted and replaced below and the originals belong to the whole
  // list.
  let options = _Helper.clone(mQueryOptions);
  if (isHierarchy) {
    flat.addLateQueryOptions(options);
    // all nodes are asked for what only the service knows of their place
    options.$select ??= [];
  } else {
    options = _AggregationHelper.filterOrderby(options, aggregation, level);
  }
  const parentFilter =
    group && (_Helper.getPrivateAnnotation(group, 'filter') ?? flat.getKeyFilter(group));

  if (parentFilter) {
    const { $$filterBeforeAggregate: filter } = options;
    // The parentheses keep an "or" in the list's own filter from escaping the group's condition,
    // as in "A eq 1 and (B eq 2 or B eq 3)".
    options.$$filterBeforeAggregate = filter ? `${parentFilter} and (${filter})` : parentFilter;
  }
  if (!hasExtraRows) {
    // $count is left out while $apply is built, and is set as an option of its own afterwards.
    delete options.$count;
    options = _AggregationHelper.buildApply(aggregation, options, level, true);
  }
  options.$count = true;

  const cache = CollectionCache.create(oRequestor, sResourcePath, options, true);
  cache.$parentFilter = parentFilter;
  if (isHierarchy) {
    cache.calculateKeyPredicate = (row, types, metaPath) =>
      keyPredicates.calculateKeyPredicateRH(group, aggregation, row, types, metaPath);
    cache.onRepetition = (predicate) => flat.refuseRepetition(predicate);
    return cache;
  }

  const isLeaf = _AggregationHelper.isLeafLevel(aggregation, level);
  const dataLevel = {
    group,
    groupBy: _AggregationHelper.getGroupBy(aggregation, level),
    properties: _AggregationHelper.getAllProperties(aggregation),
    isLeaf,
    hasSubtotals:
      !isLeaf && Object.values(aggregation.aggregate ?? {}).some(({ subtotals }) => subtotals),
  };
  cache.calculateKeyPredicate = (row, types, metaPath) =>
    keyPredicates.calculateKeyPredicate(dataLevel, row, types, metaPath);
  // A hierarchy has returned by now: it refuses a repeated predicate, where grouped data may get
  // another one.
  cache.fixDuplicatePredicate = (row, predicate) =>
    keyPredicates.fixDuplicatePredicate(cache, row, predicate);
  return cache;
}

export default createLevel;
