import isPlainObject from '../../../base/util/isPlainObject.ts';
import DataUtils from '../common/util/DataUtils.ts';
import type { DataContext } from './types.ts';

/** The conditions that a selector can put on one field. */

export type ContextPredicate = (context: DataContext, addition?: DataContext | null) => boolean;

interface Condition {
  /** In lower case. */
  key: string;
  test(source: DataContext | undefined, field: string, operand: unknown): boolean;
  /** The later conditions that still count beside it. */
  compatible?: readonly string[];
}

const UPPER_BOUNDS = ['max', 'openmax'];

/** By priority. */
const CONDITIONS: readonly Condition[] = [
  { key: 'equal', test: equals },
  { key: 'in', test: equals },
  {
    key: 'notequal',
    test: (...args) => !equals(...args),
    compatible: ['min', 'openmin', ...UPPER_BOUNDS],
  },
  { key: 'min', test: bound((value, min) => value >= min), compatible: UPPER_BOUNDS },
  { key: 'openmin', test: bound((value, min) => value > min), compatible: UPPER_BOUNDS },
  { key: 'max', test: bound((value, max) => value <= max) },
  { key: 'openmax', test: bound((value, max) => value < max) },
];

/** The predicates that must all hold for a field. Anything but a record is a value to be equal to. */
function conditions(field: string, condition: unknown): ContextPredicate[] {
  const entries = isPlainObject(condition)
    ? Object.entries(condition)
    : [['equal', condition] as const];
  const operands = new Map(entries.map(([key, operand]) => [key.toLowerCase(), operand]));
  const predicates: ContextPredicate[] = [];
  let listed = CONDITIONS.filter(({ key }) => operands.has(key));

  while (listed.length > 0) {
    const { key, test, compatible } = listed[0];
    const operand = operands.get(key);

    predicates.push((context, addition) =>
      test(holderOf(field, context) ?? holderOf(field, addition), field, operand),
    );
    listed = listed.filter((other) => compatible?.includes(other.key));
  }
  return predicates;
}

function holderOf(field: string, context: DataContext | null | undefined): DataContext | undefined {
  return context && Object.hasOwn(context, field) ? context : undefined;
}

/** A number equals its text, "*" any value of a field that is held, and a list any of its values. */
function equals(source: DataContext | undefined, field: string, operand: unknown): boolean {
  if (Array.isArray(operand)) {
    return operand.some((option) => equals(source, field, option));
  }
  if (!source || operand === '*') {
    return source !== undefined || operand === undefined;
  }
  const value = source[field] ?? null;
  return value === null || (operand ?? null) === null
    ? value === (operand ?? null)
    : String(value) === String(operand);
}

/** A missing value is within no bound. A time is compared as parsed, when the bound is a number. */
function bound(holds: (value: number, limit: number) => boolean): Condition['test'] {
  return (source, field, limit) => {
    const parsed =
      typeof limit === 'number'
        ? source?.[field + DataUtils.DIMENSION_PARSED_VALUE_SUFFIX]
        : undefined;
    const value = parsed ?? source?.[field] ?? null;
    return value !== null && holds(value as number, limit as number);
  };
}

export default conditions;
