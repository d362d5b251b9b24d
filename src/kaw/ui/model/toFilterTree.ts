/** The expression tree of a filter, for those who write it in another language. */
import type { Filter } from './Filter.ts';
import FilterOperator from './FilterOperator.ts';

/**
 * A tree node, told apart by `type`. `origin` is there only when the caller of toFilterTree asks
 * for it, and only on the node that stands for a whole filter, not on the references, literals and
 * halves of a range made along the way.
 */
export type FilterNode = { origin?: Filter } & (
  | { type: 'Logical'; op: '&&' | '||'; left: FilterNode; right: FilterNode }
  | { type: 'Binary'; op: string; left: FilterNode; right: FilterNode }
  | { type: 'Unary'; op: '!'; arg: FilterNode }
  | { type: 'Call'; name: 'contains' | 'startswith' | 'endswith'; args: FilterNode[] }
  | {
      type: 'Lambda';
      op: 'any' | 'all';
      ref: FilterNode;
      variable?: FilterNode;
      condition?: FilterNode;
    }
  | { type: 'Reference'; path: string }
  | { type: 'Literal'; value: unknown }
  | { type: 'Variable'; name: string }
  /** Text of another language, or a test function. */
  | { type: 'Custom'; expression: unknown; syntax: string }
);

/**
 * Operators that become one comparison of the path with the first value; the second value plays no
 * part.
 */
const BINARY: Partial<Record<FilterOperator, string>> = {
  EQ: '==',
  NE: '!=',
  LT: '<',
  LE: '<=',
  GT: '>',
  GE: '>=',
};

const CALLS: Partial<Record<FilterOperator, 'contains' | 'startswith' | 'endswith'>> = {
  Contains: 'contains',
  StartsWith: 'startswith',
  EndsWith: 'endswith',
};

/**
 * Nested filters come back through here, so each gets its own `origin`. A group with a single part
 * yields that part's node, and the copy then names the group as origin in place of the part.
 */
function toFilterTree(filter: Filter, includeOrigin?: boolean): FilterNode {
  const node = toNode(filter, (part) => toFilterTree(part, includeOrigin));
  return includeOrigin ? { ...node, origin: filter } : node;
}

export default toFilterTree;

function toNode(filter: Filter, toTree: (part: Filter) => FilterNode): FilterNode {
  const filters = filter.getFilters();
  if (filters) {
    // Parts join from the left: a, b, c become (a && b) && c. An empty group has nothing to reduce
    // and becomes a literal: true for "and", false for "or".
    return filters.length
      ? filters
          .map(toTree)
          .reduce((left, right) => logical(filter.isAnd() ? '&&' : '||', left, right))
      : literal(filter.isAnd());
  }

  const test = filter.getTest();
  if (test) {
    return { type: 'Custom', expression: test, syntax: 'function' };
  }

  const reference: FilterNode = { type: 'Reference', path: filter.getPath()! };
  const operator = filter.getOperator()!;
  const value1 = literal(filter.getValue1());
  const value2 = literal(filter.getValue2());

  // Both ends belong to the range: BT with 3 and 7 gives path >= 3 && path <= 7, and NB is its
  // exact opposite, path < 3 || path > 7. The two halves share one reference node.
  switch (operator) {
    case FilterOperator.BT:
      return logical('&&', binary('>=', reference, value1), binary('<=', reference, value2));
    case FilterOperator.NB:
      return logical('||', binary('<', reference, value1), binary('>', reference, value2));
    case FilterOperator.Any:
    case FilterOperator.All: {
      const condition = filter.getCondition();
      return {
        type: 'Lambda',
        op: operator === FilterOperator.Any ? 'any' : 'all',
        ref: reference,
        ...(condition && {
          variable: { type: 'Variable', name: filter.getVariable()! },
          condition: toTree(condition),
        }),
      };
    }
  }

  if (BINARY[operator]) {
    return binary(BINARY[operator], reference, value1);
  }
  // "NotContains" is looked up as "Contains" and its call wrapped in "!". The error below still
  // names the operator in full.
  const negated = operator.startsWith('Not');
  const name = CALLS[(negated ? operator.slice(3) : operator) as FilterOperator];
  if (!name) {
    throw new Error(`Filter.getAST: unknown filter operator "${operator}"`);
  }
  const call: FilterNode = { type: 'Call', name, args: [reference, value1] };
  return negated ? { type: 'Unary', op: '!', arg: call } : call;
}

function literal(value: unknown): FilterNode {
  return { type: 'Literal', value };
}

function binary(op: string, left: FilterNode, right: FilterNode): FilterNode {
  return { type: 'Binary', op, left, right };
}

function logical(op: '&&' | '||', left: FilterNode, right: FilterNode): FilterNode {
  return { type: 'Logical', op, left, right };
}
