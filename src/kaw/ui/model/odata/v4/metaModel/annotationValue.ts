/** Computes what the value of an annotation says: a constant, a path, or something made from both. */

import decimalText from '../../../../core/format/number/decimalText.ts';
import type { ModelData } from '../../../Model.ts';
import type { MetadataValue } from '../lib/queryOptions.ts';
import type { Overload } from './operations.ts';

type Compute = (operands: unknown[]) => unknown;

const CONSTANTS = [
  '$Binary',
  '$Date',
  '$DateTimeOffset',
  '$Decimal',
  '$Duration',
  '$EnumMember',
  '$Float',
  '$Guid',
  '$Int',
  '$TimeOfDay',
];
const PATHS = ['$NavigationPropertyPath', '$Path', '$PropertyPath'];

const FUNCTIONS: Record<string, Compute> = {
  $And: (operands) => operands.every(Boolean),
  $Eq: ([a, b]) => compare(a, b) === 0,
  $Ge: ([a, b]) => compare(a, b) >= 0,
  $Gt: ([a, b]) => compare(a, b) > 0,
  $If: ([condition, then, otherwise]) => (condition ? then : otherwise),
  $Le: ([a, b]) => compare(a, b) <= 0,
  $Lt: ([a, b]) => compare(a, b) < 0,
  $Ne: ([a, b]) => compare(a, b) !== 0,
  $Not: ([operand]) => !operand,
  $Or: (operands) => operands.some(Boolean),
};

const annotationValue = {
  /**
   * Reads the values at the paths and computes the whole. Within a bound operation, paths begin with the name of
   * the first parameter, below whose value they are read. Rejects for expressions that it does not know.
   */
  async request(
    value: unknown,
    readValue: (path: string) => PromiseLike<unknown>,
    overload?: Overload,
  ): Promise<MetadataValue> {
    const prefix = `${overload?.$IsBound ? overload.$Parameter?.[0]?.$Name : ''}/`;
    const paths: string[] = [];
    const evaluate = prepare(value, (path) => {
      const relative = path.startsWith(prefix) ? path.slice(prefix.length) : path;
      return paths.includes(relative) ? paths.indexOf(relative) : paths.push(relative) - 1;
    });
    return evaluate(await Promise.all(paths.map(readValue)));
  },
};
export default annotationValue;

/** A function that computes the value from those of all paths. */
function prepare(
  value: MetadataValue,
  toIndex: (path: string) => number,
): (values: unknown[]) => unknown {
  if (Array.isArray(value)) {
    const items = value.map((item) => prepare(item, toIndex));
    return (values) => items.map((item) => item(values));
  }
  if (value === null || typeof value !== 'object') {
    return () => value;
  }

  const name = Object.keys(value).find((key) => key.startsWith('$')) ?? '';
  if (CONSTANTS.includes(name)) {
    return () => value[name];
  }
  if (PATHS.includes(name)) {
    const index = toIndex(value[name]);
    return (values) => values[index];
  }
  if (!Object.hasOwn(FUNCTIONS, name)) {
    throw new Error(`Unsupported expression in an annotation: ${name || 'a record'}`);
  }
  const operands = [value[name]].flat().map((operand) => prepare(operand, toIndex));
  return (values) => FUNCTIONS[name]!(operands.map((operand) => operand(values)));
}

/** Numbers can come as texts, on either side. Not a number for values without an order. */
function compare(a: ModelData, b: ModelData): number {
  if (a === b) {
    return 0;
  }
  const [first, second] = [a, b].map((value) =>
    typeof value === 'number' || decimalText.isDecimalText(value)
      ? decimalText.toPlain(value)
      : null,
  );
  if (typeof first === 'string' && typeof second === 'string') {
    return decimalText.compare(first, second);
  }
  return a < b ? -1 : a > b ? 1 : Number.NaN;
}
