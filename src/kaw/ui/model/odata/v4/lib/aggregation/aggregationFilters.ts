/** Which part of a filter the service applies before it adds up, and which to the sums. */
import { Filter } from '../../../../Filter.ts';
import _Helper from '../_Helper.ts';
import type { Aggregation } from './Aggregation.ts';
import dataQueries from './dataQueries.ts';

type Part = Filter | undefined;

const aggregationFilters = {
  /** The filter for `$filter`, before and on aggregated values, and the conditions on units. */
  splitFilter(filter: Filter, aggregation?: Aggregation): (Part | Filter[])[] {
    if (!aggregation?.aggregate) {
      return [filter];
    }
    if (!aggregation.$leafLevelAggregated) {
      return [undefined, filter];
    }

    const { aggregate, groupLevels = [] } = aggregation;
    const units = Object.values(aggregate).map(({ unit }) => unit);
    const before: Filter[] = [];
    const after: Filter[] = [];
    const onUnits: Filter[] = [];
    for (const part of takeApart(filter)) {
      if (part.sPath !== undefined && units.includes(part.sPath)) {
        before.push(part);
        after.push(part);
        onUnits.push(part);
      } else if (leavesOf(part).some((leaf) => Object.hasOwn(aggregate, leaf.sPath ?? ''))) {
        after.push(part);
      } else {
        before.push(part);
      }
    }

    const hasOwnTotals =
      dataQueries.hasGrandTotal(aggregate) && !aggregation['grandTotal like 1.84'];
    return groupLevels.length > 0 || hasOwnTotals
      ? [undefined, join(before), join(after), onUnits]
      : [join(after), join(before)];
  },

  /** Whether a change at one of the paths can change a sum, a group or what is let through. */
  isAffected(aggregation: Aggregation, filters: Filter[], sideEffects: string[]): boolean {
    const { aggregate = {}, group = {} } = aggregation;
    const read = [
      ...filters.flatMap(leavesOf).map(({ sPath }) => sPath),
      ...Object.entries(aggregate).flatMap(([alias, { name, unit }]) => [name ?? alias, unit]),
      ...Object.entries(group).flatMap(([name, { additionally = [] }]) => [name, ...additionally]),
    ].filter((path) => path !== undefined);

    return sideEffects.some(
      (changed) =>
        changed === '' ||
        changed === '*' ||
        read.some(
          (path) =>
            _Helper.hasPathPrefix(path, changed.replace(/\/\*$/, '')) ||
            _Helper.hasPathPrefix(changed, path),
        ),
    );
  },
};
export default aggregationFilters;

/** What all holds at once. */
function takeApart(filter: Filter): Filter[] {
  return filter.aFilters && filter.isAnd() ? filter.aFilters.flatMap(takeApart) : [filter];
}

function leavesOf(filter: Filter): Filter[] {
  return filter.aFilters ? filter.aFilters.flatMap(leavesOf) : [filter];
}

function join(filters: Filter[]): Part {
  return filters.length > 1 ? new Filter({ filters, and: true }) : filters[0];
}
