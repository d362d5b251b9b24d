/** What the service is asked for where a list shows sums by group: `$apply` for each level, and for totals. */
import type { QueryOptions } from '../queryOptions.ts';
import type { Aggregate, Aggregation, Group } from './Aggregation.ts';

/** Which measure and method a value belongs to. */
export type RangeAliases = Record<string, { measure: string; method: 'min' | 'max' }>;

/** The leading path of an item of `$orderby`. */
const ORDER_PATH = /^\s*([\w/.]+)(?:\s|$)/;
/**
 * Methods whose total does not follow from the values of the rows: one leaf of 10 and three of 20
 * average 17.5, but the averages 10 and 20 of their two groups would give 15.
 */
const UNKNOWN_TOTALS = ['average', 'countdistinct'];

const LIKE_1_84 = 'grandTotal like 1.84';

const dataQueries = {
  hasGrandTotal(aggregates: Record<string, Aggregate> = {}): boolean {
    return Object.values(aggregates).some(({ grandTotal }) => grandTotal);
  },

  hasMinOrMax(aggregates: Record<string, Aggregate> = {}): boolean {
    return Object.values(aggregates).some(({ min, max }) => min || max);
  },

  // Levels start at 1. With two group levels, 1 and 2 are groups and 3 is the leaf level; without
  // group levels, 1 is the leaf level already.
  isLeafLevel({ groupLevels = [] }: Aggregation, level: number): boolean {
    return level > groupLevels.length;
  },

  /** What the rows of a level differ in. */
  getGroupBy(aggregation: Aggregation, level: number): string[] {
    const { group = {}, groupLevels = [] } = aggregation;
    // Group levels keep their order and the other groups are sorted, so the order of keys in the
    // group object does not matter: levels [B] and groups C, A, B give B, A, C.
    return dataQueries.isLeafLevel(aggregation, level)
      ? [...new Set([...groupLevels, ...Object.keys(group).sort()])]
      : groupLevels.slice(0, level);
  },

  /**
   * The rows of a level. Those of the first level come behind rows of their own for what is asked for besides, in
   * this order: the number of leaves, the totals, and the number of rows or the range of measures. A page that
   * `isFollowUp` has no such rows.
   */
  buildApplyForData(
    aggregation: Aggregation,
    queryOptions: QueryOptions = {},
    level = 1,
    isFollowUp = false,
    rangeAliases?: RangeAliases,
  ): QueryOptions {
    // The options with $$ are taken out here, since they only serve to build $apply and must not
    // remain in the result.
    const { $$filterBeforeAggregate, $$filterOnAggregate, $$leaves, ...result } = queryOptions;
    // This comes after the grouping, as it refers to aggregated values, while the filter and
    // search in the input reduce the data before it is grouped.
    const condition = $$filterOnAggregate && `filter(${$$filterOnAggregate})`;
    const rows = sequence(groupRows(aggregation, level), condition);
    const { search } = aggregation;
    const input = sequence(
      $$filterBeforeAggregate && `filter(${$$filterBeforeAggregate})`,
      search && `search(${search})`,
    );

    const extra = isFollowUp
      ? []
      : [
          $$leaves ? countLeaves(aggregation, condition) : '',
          rangeAliases || !dataQueries.hasGrandTotal(aggregation.aggregate)
            ? ''
            : buildGrandTotal(aggregation, result.$filter),
        ].filter(Boolean);
    // Without additional rows, $filter, $orderby, $skip, $top and $count can stay ordinary
    // options. A follow-up page goes this way even with range aliases, which then remain unfilled.
    if (extra.length === 0 && (isFollowUp || !rangeAliases)) {
      result.$apply = sequence(input, rows);
      return result;
    }

    // what belongs to the data must not touch the other rows
    const { $count, $filter, $orderby, $skip, $top, ...others } = result;
    // Sorting has to precede skipping and cutting off. A $skip of 0 and an infinite $top are left
    // out, but a $top of 0 is kept as top(0).
    const page = sequence(
      $orderby && `orderby(${$orderby})`,
      $skip ? `skip(${$skip})` : '',
      $top !== undefined && $top < Number.POSITIVE_INFINITY && `top(${$top})`,
    );
    // As an option, $count would include the additional rows, so it becomes a value in the summary
    // row instead.
    const summary = [
      ...buildRange(aggregation, rangeAliases),
      ...($count ? ['$count as ZT5__count'] : []),
    ];
    // The summary sees the filtered rows before paging, so a $top of 10 does not limit the count:
    // concat(aggregate($count as ZT5__count),top(10)). Without any paging, identity passes on all
    // rows, as concat needs a second part.
    const data = sequence(
      rows,
      $filter && `filter(${$filter})`,
      summary.length > 0 ? `concat(aggregate(${summary.join(',')}),${page || 'identity'})` : page,
    );
    others.$apply = sequence(
      input,
      extra.length > 0 ? `concat(${[...extra, data].join(',')})` : data,
    );
    return others;
  },

  /** Only what the rows of the level have. */
  getFilteredOrderby(
    orderby: string | undefined,
    aggregation: Aggregation,
    level?: number,
  ): string | undefined {
    const { aggregate = {}, group = {}, groupLevels = [] } = aggregation;
    const isGroup = level !== undefined && !dataQueries.isLeafLevel(aggregation, level);
    // A group row only has measures with subtotals, so sorting by another one is dropped there.
    const aggregates = Object.entries(aggregate).filter(
      ([, { subtotals }]) => !isGroup || subtotals,
    );
    // Siblings on a group level differ in that level's group only. On the leaf level the group
    // levels are left out, as they are the same for all rows below one group. Without a level,
    // each group counts.
    const groups = isGroup
      ? [groupLevels[level - 1]!]
      : Object.keys(group).filter((name) => level === undefined || !groupLevels.includes(name));
    const known = new Set([
      ...aggregates.flatMap(([alias, { unit }]) => [alias, unit]),
      ...groups.flatMap((name) => [name, ...(group[name]?.additionally ?? [])]),
    ]);

    return orderby
      ?.split(',')
      .filter((item) => {
        // An item that does not start with a plain path, such as a function call, yields no path
        // and is kept. Pieces of a call that was split at its commas are thus joined again
        // unchanged.
        const path = ORDER_PATH.exec(item)?.[1];
        return !path || known.has(path);
      })
      .join(',');
  },

  filterOrderby(
    queryOptions: QueryOptions,
    aggregation: Aggregation,
    level?: number,
  ): QueryOptions {
    const { $orderby, ...result } = queryOptions;
    const order = dataQueries.getFilteredOrderby($orderby, aggregation, level);
    // When no item is left, $orderby is missing from the result rather than empty.
    return order ? { ...result, $orderby: order } : result;
  },

  /** All that a row can have; paths into structures as their segments. */
  getAllProperties({ aggregate = {}, group = {} }: Aggregation): (string | string[])[] {
    return [
      ...Object.keys(aggregate),
      ...Object.keys(group),
      ...Object.values(aggregate).flatMap(({ unit }) => (unit ? [unit] : [])),
      ...Object.values(group).flatMap(({ additionally = [] }: Group) =>
        additionally.map((path) => (path.includes('/') ? path.split('/') : path)),
      ),
    ];
  },
};
export default dataQueries;

/** Transformations one after the other. */
function sequence(...steps: (string | false | undefined)[]): string {
  // Empty steps are dropped, so no stray slash appears; if all are empty, the result is an empty
  // string.
  return steps.filter(Boolean).join('/');
}

function groupRows(aggregation: Aggregation, level: number): string {
  const { aggregate = {}, group = {}, groupLevels = [] } = aggregation;
  const isLeaf = dataQueries.isLeafLevel(aggregation, level);
  const groupBy = dataQueries.getGroupBy(aggregation, level);
  // the groups above bring their texts along
  const own = isLeaf
    ? groupBy.filter((name) => !groupLevels.includes(name))
    : [groupLevels[level - 1]!];
  // The set is needed because an additional property may be a group itself, and would then be
  // listed twice.
  const properties = [
    ...new Set([...groupBy, ...own.flatMap((name) => group[name]?.additionally ?? [])]),
  ];
  const aliases = Object.keys(aggregate).filter((alias) => isLeaf || aggregate[alias]!.subtotals);
  const expressions = buildExpressions(aggregation, aliases, properties);
  const aggregates = expressions.length > 0 ? `aggregate(${expressions.join(',')})` : '';

  // With group level Region and subtotals for Amount, level 1 becomes
  // groupby((Region),aggregate(Amount)). Without properties only the aggregate remains, which may
  // be empty.
  return properties.length > 0
    ? `groupby((${properties.join(',')})${aggregates && `,${aggregates}`})`
    : aggregates;
}

function buildExpressions(
  { aggregate = {} }: Aggregation,
  aliases: string[],
  groupBy: string[],
  isTotalOfRows = false,
): string[] {
  const expressions: string[] = [];

  aliases.forEach((alias, index) => {
    const { name, unit, with: method } = aggregate[alias]!;
    if (isTotalOfRows && method && UNKNOWN_TOTALS.includes(method)) {
      throw new Error(`Cannot aggregate totals with '${method}'`);
    }
    // A total of rows reads the alias that the rows have already, not the property behind it. For
    // alias Total with name Amount and method sum, rows get "Amount with sum as Total", and their
    // total "Total with sum as ZT5grand__Total".
    const result = isTotalOfRows ? `ZT5grand__${alias}` : alias;
    const operation = method ? ` with ${method}` : '';
    const naming = method || name ? ` as ${result}` : '';
    expressions.push(`${isTotalOfRows ? alias : (name ?? alias)}${operation}${naming}`);

    // The unit is requested along with its measure, but not again if it is listed already, follows
    // as a measure of its own, or is grouped by.
    const isKnown =
      !unit ||
      expressions.includes(unit) ||
      aliases.includes(unit, index + 1) ||
      groupBy.includes(unit);
    if (!isKnown) {
      expressions.push(unit);
    }
  });
  return expressions;
}

/** Their sums are only needed where there is a condition on them. */
function countLeaves(aggregation: Aggregation, condition: string | undefined): string {
  // Infinity lies beyond any number of group levels, so this is always the leaf level.
  const groupBy = dataQueries.getGroupBy(aggregation, Number.POSITIVE_INFINITY);
  return sequence(
    condition
      ? groupRows(aggregation, Number.POSITIVE_INFINITY)
      : `groupby((${groupBy.join(',')}))`,
    condition,
    'aggregate($count as ZT5__leaves)',
  );
}

function buildGrandTotal(aggregation: Aggregation, filter: string | undefined): string {
  const { aggregate = {} } = aggregation;
  const isTotalOfRows = !!aggregation[LIKE_1_84];
  const aliases = Object.keys(aggregate).filter((alias) => aggregate[alias]!.grandTotal);
  // There is no grouping for a total, so units have to be requested with their measures.
  const total = `aggregate(${buildExpressions(aggregation, aliases, [], isTotalOfRows).join(',')})`;
  // Totals of rows are added up after grouping and after $filter; the others come straight from
  // the input, and $filter has no effect on them.
  return isTotalOfRows
    ? sequence(
        groupRows(aggregation, Number.POSITIVE_INFINITY),
        filter && `filter(${filter})`,
        total,
      )
    : total;
}

function buildRange({ aggregate = {} }: Aggregation, aliases: RangeAliases | undefined): string[] {
  return Object.entries(aliases ? aggregate : {}).flatMap(([measure, record]) =>
    (['min', 'max'] as const)
      .filter((method) => record[method])
      .map((method) => {
        const alias = `ZT5${method}__${measure}`;
        // The caller's object is filled as a side effect, so that a value in the response can be
        // traced back: ZT5min__Amount belongs to measure Amount and method min.
        aliases![alias] = { measure, method };
        return `${measure} with ${method} as ${alias}`;
      }),
  );
}
