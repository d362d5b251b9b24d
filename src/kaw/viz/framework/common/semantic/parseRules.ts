/** By data type: turns the value that a selector compares a field with into the field's parsed form. */
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type PropertyManager from '../../property/PropertyManager.ts';
import TimeUtil from '../util/TimeUtil.ts';

export interface ParserOption {
  /** The level to which the chart has cut its times, if it has. */
  dataTimeLevel: string | null;
  showAsUTC: boolean;
  originProps: PropertyManager | null;
  /** An empty value does not count as set. */
  ignoreEmptyProperty?: boolean;
}

const parseRules = {
  /** Replaces a time, a list of times or the times of a condition by milliseconds. */
  date(record: Record<string, unknown>, key: string, option: ParserOption): void {
    record[key] = parseTimes(record[key], option);
  },
};

function parseTimes(value: unknown, option: ParserOption): unknown {
  if (Array.isArray(value)) {
    return value.map((entry) => parseTimes(entry, option));
  }
  if (isPlainObject(value)) {
    return Object.fromEntries(
      Object.entries(value).map(([test, operand]) => [test, parseTimes(operand, option)]),
    );
  }

  const { dataTimeLevel, showAsUTC, originProps } = option;
  const time = TimeUtil.timeGiven(value, showAsUTC);
  if (Number.isNaN(time)) {
    return value;
  }
  return dataTimeLevel
    ? Number(TimeUtil.truncate(time, dataTimeLevel, showAsUTC, originProps))
    : time;
}

export default parseRules;
