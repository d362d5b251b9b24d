/** Writes filters as the query option `$filter` of OData V4, with each value as a literal of its property's type. */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import { Filter } from '../../../Filter.ts';
import FilterProcessor from '../../../FilterProcessor.ts';
import _Helper from '../lib/_Helper.ts';
import type { Aggregation } from '../lib/aggregation/Aggregation.ts';
import aggregationFilters from '../lib/aggregation/aggregationFilters.ts';
import type { ODataMetaModel } from '../ODataMetaModel.ts';

/** For `$filter`; lists of aggregated data have parts that apply before adding up, and to the sums. */
export type FilterParts = (string | undefined)[];

/**
 * A list binding itself fits this shape: `listOptions.fetch` passes one. Nothing in it is changed
 * here.
 */
export interface ListFilters {
  aFilters: Filter[];
  aApplicationFilters: Filter[];
  mParameters?: { $$aggregation?: Aggregation };
}

/** Names in lambda expressions, with the meta paths of what they run through. */
type Variables = Record<string, string>;

/**
 * Handed down through the recursion and never modified. `writeLambda` passes a copy with one more
 * variable to its condition, so filters beside the lambda expression do not see that name.
 */
interface Scope {
  metaModel: ODataMetaModel;
  /** Of the list. */
  metaPath: string;
  variables: Variables;
  $$aggregation?: Aggregation;
}

/**
 * `value2` matters to the ranges BT and NB only; `writeOne` passes an empty string for the other
 * operators.
 */
type Write = (path: string, value1: string, value2: string) => string;

const COMPARISONS = ['EQ', 'NE', 'GT', 'GE', 'LT', 'LE'].map((operator): [string, Write] => [
  operator,
  (path, value) => `${path} ${operator.toLowerCase()} ${value}`,
]);
/**
 * Each operator yields two writers: Contains gives `contains(Name,'a')`, and NotContains gives
 * `not contains(Name,'a')`.
 */
const CALLS = ['Contains', 'EndsWith', 'StartsWith'].flatMap((operator): [string, Write][] => {
  const call: Write = (path, value) => `${operator.toLowerCase()}(${path},${value})`;
  return [
    [operator, call],
    [`Not${operator}`, (...args) => `not ${call(...args)}`],
  ];
});
const WRITERS: Record<string, Write> = {
  ...Object.fromEntries([...COMPARISONS, ...CALLS]),
  // The ranges are written without parentheses of their own. `writeOne` reports their inner `and`
  // or `or` as `join`, so that `within` can add them where needed.
  BT: (path, from, to) => `${path} ge ${from} and ${path} le ${to}`,
  NB: (path, from, to) => `${path} lt ${from} or ${path} gt ${to}`,
};

/** What joins the parts of an expression, if it has several. */
type Join = 'and' | 'or' | undefined;

/**
 * `join` names the operator that stands outside parentheses in `text`. It must be set whenever
 * there is one, or `within` leaves out parentheses and the meaning changes.
 */
interface Expression {
  text: string;
  join?: Join;
}

/** The filters of the control and of the application, and the one that stands in the parameters. */
function fetchFilter(
  { aFilters, aApplicationFilters, mParameters }: ListFilters,
  metaModel: ODataMetaModel,
  metaPath: string,
  staticFilter?: string,
): SyncPromise<FilterParts> {
  const filter = FilterProcessor.combineFilters(aFilters, aApplicationFilters);
  if (!filter) {
    return SyncPromise.resolve([staticFilter]);
  }
  // Compared by identity. No row can match, so the static filter need not be added.
  if (filter === Filter.NONE) {
    return SyncPromise.resolve(['false']);
  }
  const scope: Scope = { metaModel, metaPath, variables: {}, ...mParameters };
  // The first part filters on its own, and at most two more are passed on. A part that is
  // undefined stays undefined in its place, because callers tell the parts apart by position.
  const [whole, ...others] = aggregationFilters.splitFilter(filter, mParameters?.$$aggregation);
  const parts = [whole, ...others.slice(0, 2)] as (Filter | undefined)[];
  // The static filter joins the first part only. Its text is not parsed, so it gets parentheses in
  // any case: `a eq 1 or b eq 2` with the static `c eq 3` becomes `(a eq 1 or b eq 2) and (c eq
  // 3)`.
  return SyncPromise.all(parts.map((part) => part && write(part, scope))).then(
    ([expression, ...sums]: (Expression | undefined)[]) => [
      expression && staticFilter
        ? `${within('and', expression)} and (${staticFilter})`
        : (expression?.text ?? staticFilter),
      ...sums.map((sum) => sum?.text),
    ],
  );
}

export default fetchFilter;

function write(filter: Filter, scope: Scope): SyncPromise<Expression> {
  if (filter.aFilters) {
    return writeMany(filter.aFilters, filter.isAnd() ? 'and' : 'or', scope);
  }
  const { sPath: path, sOperator: operator = '' } = filter;
  if (filter.getTest() || path === undefined) {
    throw new Error(`An OData service cannot apply a filter with a test function: ${path}`);
  }
  if (operator === 'Any' || operator === 'All') {
    return writeLambda(filter, path, operator, scope);
  }
  // An own-property check, so that inherited names such as `toString` do not pass as operators. A
  // missing operator has become an empty string and fails here too.
  if (!Object.hasOwn(WRITERS, operator)) {
    throw new Error(`Unsupported operator: ${operator}`);
  }
  return writeOne(filter, path, WRITERS[operator]!, scope);
}

function writeMany(filters: Filter[], join: Join, scope: Scope): SyncPromise<Expression> {
  // The neutral element of the join: an empty `and` is `true`, an empty `or` is `false`.
  if (filters.length === 0) {
    return SyncPromise.resolve({ text: String(join === 'and') });
  }
  // A single expression goes up unchanged with its own `join`, so the level above decides on
  // parentheses. Several are joined: `a eq 1` and an inner `or` become `a eq 1 and (b eq 2 or c eq
  // 3)`.
  return SyncPromise.all(filters.map((filter) => write(filter, scope))).then((expressions) =>
    expressions.length === 1
      ? expressions[0]!
      : { text: expressions.map((each) => within(join, each)).join(` ${join} `), join },
  );
}

/** In parentheses where the text would fall apart among others. */
function within(join: Join, expression: Expression): string {
  const isSafe = !expression.join || expression.join === join;
  return isSafe ? expression.text : `(${expression.text})`;
}

function writeLambda(
  filter: Filter,
  path: string,
  operator: 'Any' | 'All',
  scope: Scope,
): SyncPromise<Expression> {
  const condition = filter.getCondition();
  const variable = filter.getVariable();
  // The result has no `join`, since the parentheses of the call already hold the condition
  // together.
  const call = (text: string) => ({ text: `${path}/${operator.toLowerCase()}(${text})` });
  if (!condition || !variable) {
    return SyncPromise.resolve(call(''));
  }
  // For a list at `/Orders`, path `Items` and variable `item`, this adds `item` with
  // `/Orders/Items`; `item/Price` in the condition then leads to `/Orders/Items/Price`. An inner
  // variable hides an outer one of the same name.
  const variables = { ...scope.variables, [variable]: metaPathOf(path, scope) };
  return write(condition, { ...scope, variables }).then(({ text }) => call(`${variable}:${text}`));
}

function writeOne(
  filter: Filter,
  path: string,
  writer: Write,
  scope: Scope,
): SyncPromise<Expression> {
  const { metaModel } = scope;
  const metaPath = metaPathOf(path, scope);
  const { oValue1, oValue2, sOperator } = filter;
  const isRange = sOperator === 'BT' || sOperator === 'NB';

  const fetchMetadata = (each: string) => metaModel.fetchObject(each);
  return fetchMetadata(metaPath)
    .then((found) => {
      // A navigation property or an unknown path has no literal format, so the promise is
      // rejected.
      if (found?.$kind !== 'Property') {
        throw new Error(`Invalid filter path: ${path}`);
      }
      return _Helper.fetchValueType(found, fetchMetadata);
    })
    .then((property) => {
      // Only an explicit `false` ignores case; an undefined setting compares exactly.
      const ignoresCase = property.$Type === 'Edm.String' && filter.isCaseSensitive() === false;
      // Applied to path and values alike, or the two sides would not match: `tolower(Name) eq
      // tolower('Ab')`. The literal `null` stays bare.
      const ignoreCase = (text: string) =>
        ignoresCase && text !== 'null' ? `tolower(${text})` : text;
      // A `Date` is first turned into the model's format by the property's type; other values go
      // to `formatLiteral` as they are.
      const toLiteral = (value: unknown) =>
        (value instanceof Date
          ? metaModel.fetchZT5Type(metaPath).then((type) => type.parseValue(value, 'object'))
          : SyncPromise.resolve(value)
        ).then((modelValue) => ignoreCase(_Helper.formatLiteral(modelValue, property.$Type!)));

      return SyncPromise.all([toLiteral(oValue1), isRange ? toLiteral(oValue2) : '']).then(
        ([value1, value2]) => ({
          text: writer(ignoreCase(path), value1, value2),
          join: { BT: 'and', NB: 'or' }[sOperator as string] as Join,
        }),
      );
    });
}

/** A path can begin with the variable of a lambda expression. */
function metaPathOf(path: string, { $$aggregation, metaPath, variables }: Scope): string {
  // The alias of an aggregate has no metadata of its own, so the property it is made from is
  // looked up: alias `Total` with name `Price` leads to `Price`. The filter text keeps the alias.
  const measure = $$aggregation?.aggregate?.[path]?.name;
  if (measure) {
    return `${metaPath}/${measure}`;
  }
  const [first = '', ...rest] = path.split('/');
  return Object.hasOwn(variables, first)
    ? [variables[first], ...rest].join('/')
    : `${metaPath}/${path}`;
}
