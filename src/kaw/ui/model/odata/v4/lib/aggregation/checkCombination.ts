/*
 * Throws an error for the first option or setting that cannot go with the aggregation, and simply
 * returns when the combination is accepted. The checks run in stages: first min/max, then totals,
 * group levels and hierarchies, then what is left. Either of the first two stages ends the
 * function, so the last check is reached only where neither applies.
 */
import type { QueryOptions } from '../queryOptions.ts';
import type { Aggregation } from './Aggregation.ts';
import dataQueries from './dataQueries.ts';

/** Refuses what a list with the aggregation cannot be combined with; the first of several is named. */
function checkCombination(
  options: QueryOptions,
  aggregation?: Aggregation,
  isShared?: boolean,
  isGrouped?: boolean,
): void {
  const refuse = (isUnsupported: unknown, what: string) => {
    if (isUnsupported) {
      throw new Error(`Unsupported ${what}`);
    }
  };
  const refuseOptions = (...names: string[]) => {
    for (const name of names) {
      // Presence is enough here: an option that is set to undefined is refused too.
      refuse(name in options, `system query option: ${name}`);
    }
  };
  const { aggregate, groupLevels = [], hierarchyQualifier } = aggregation ?? {};
  const hasGrandTotal = dataQueries.hasGrandTotal(aggregate);
  const hasLevels = groupLevels.length > 0;

  if (dataQueries.hasMinOrMax(aggregate)) {
    refuse(hasGrandTotal, 'grand totals together with min/max');
    refuse(hasLevels, 'group levels together with min/max');
    refuse(hierarchyQualifier, 'recursive hierarchy together with min/max');
    refuse(isShared, '$$sharedRequest together with min/max');
    refuseOptions('$expand', '$select');
    return;
  }
  // A hierarchy alone may have a $filter, and so may a grand total that is added up from the rows.
  if (hasLevels || (hasGrandTotal && !aggregation!['grandTotal like 1.84'])) {
    refuse(options.$filter, 'system query option: $filter');
  }
  if (hasGrandTotal || hasLevels || hierarchyQualifier) {
    refuseOptions('$search', ...(hierarchyQualifier ? [] : ['$expand', '$select']));
    refuse(isGrouped, 'grouping via sorter');
    refuse(isShared, '$$sharedRequest');
    return;
  }
  refuse(options.$$filterOnAggregate, '$$filterOnAggregate');
}

export default checkCombination;
