/**
 * Dates that keep their meaning, such as "the last 7 days". A range holds one with the operator in Low
 * and its numbers, separated by commas, in High.
 */
import parseJSON from '../../base/util/parseJSON.ts';
import dynamicDateKeys, { type DynamicDateValue } from '../../m/dynamicDate/dynamicDateKeys.ts';
import type { Range } from '../../qo/navigation/SelectionVariant.ts';
import dateTexts from './dateTexts.ts';

const FIXED_PERIODS = ['DATE', 'DATERANGE', 'SPECIFICMONTH', 'DATETIMERANGE', 'DATETIME'];
const OPEN_ENDED = new Map([
  ['FROM', 'GE'],
  ['FROMDATETIME', 'GE'],
  ['TO', 'LE'],
  ['TODATETIME', 'LE'],
]);

const semanticDates = {
  /**
   * The start and the end of a filter's range, or the start of a parameter's operator or date, as of
   * now: literals for a URL, plain texts for a navigation. None for a value that is no semantic date.
   */
  formatSemanticDateTime(
    value: unknown,
    kind: 'Filter' | 'Parameter',
    type = '',
    isNavigation = false,
  ): string[] {
    const { Low, High } = kind === 'Filter' ? toRange(value) : { Low: value, High: null };
    const operator = String(Low);
    const dates = resolve(operator, High).slice(0, kind === 'Filter' ? 2 : 1);
    const write = isNavigation ? dateTexts.toText : dateTexts.toLiteral;

    if (dates.length === 0) {
      const date = dateTexts.read(value);
      return date ? [write(date)] : [];
    }
    return /^(?:edm\.)?string$/i.test(type)
      ? dates.map(dateTexts.toDigits)
      : dates.map((date, index) => write(date, index > 0 || dynamicDateKeys.hasTimes(operator)));
  },

  /** A dynamic date as a range without its sign; or only its operator, which for a fixed day is that day. */
  getDateRangeValue(
    value: DynamicDateValue | null | undefined,
    operatorOnly = false,
    text?: unknown,
  ): Omit<Range, 'Sign'> | Date | number | string | undefined {
    if (!value) {
      return undefined;
    }
    if (operatorOnly) {
      return value.operator === 'DATE' ? value.values[0] : value.operator;
    }
    return toUnsignedRange(value, typeof text === 'string' ? text : '');
  },

  toDates(value: DynamicDateValue): Date[] {
    const DynamicDateUtil = kaw.ui.requireSync('kaw/m/DynamicDateUtil');
    return DynamicDateUtil.toDates(value).map((date) => date.getJSDate());
  },
};

export default semanticDates;

function toRange(value: unknown): Partial<Range> {
  const range = typeof value === 'string' && value.startsWith('{') ? parseJSON(value) : value;
  return range ?? {};
}

/** None where the operator is unknown, or lacks a number that it needs. */
function resolve(operator: string, numbers: string | null | undefined): Date[] {
  const kinds = dynamicDateKeys.kindsOf(operator);
  const texts = numbers?.split(',') ?? [];
  const values = kinds.map((_, index) => Number.parseInt(texts[index], 10));
  const isComplete = !values.some(Number.isNaN) && !kinds.some((one) => one.startsWith('date'));

  return dynamicDateKeys.isStandard(operator) && isComplete
    ? semanticDates.toDates({ operator, values })
    : [];
}

function toUnsignedRange(value: DynamicDateValue, Text: string): Omit<Range, 'Sign'> {
  const { operator, values } = value;
  const write = (given: unknown, isEnd = false) => {
    const date = dateTexts.read(given);
    return date ? dateTexts.toText(date, isEnd || dynamicDateKeys.hasTimes(operator)) : '';
  };
  const comparison = OPEN_ENDED.get(operator);

  if (FIXED_PERIODS.includes(operator) || comparison) {
    const dated = values.map((one) => dateTexts.read(one) ?? one);
    const [start, end] = semanticDates.toDates({ operator, values: dated });
    return comparison
      ? { Low: write(start, comparison === 'LE'), High: '', Option: comparison, Text }
      : { Low: write(start), High: write(end, true), Option: 'BT', Text };
  }
  const count = dynamicDateKeys.kindsOf(operator).length;
  if (count > 0) {
    return { Low: operator, High: values.slice(0, count).join(','), Option: 'BT', Text };
  }
  // the dates in parentheses would be wrong tomorrow
  const name = Text.slice(0, Math.max(Text.indexOf('(') - 1, 0));
  return { Low: operator, High: null, Option: 'EQ', Text: name };
}
