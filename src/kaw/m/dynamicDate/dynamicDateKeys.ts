/** The standard keys of dynamic dates: what their values hold, and how those that count units are named. */
import type { ValueOf } from '../../base/util/enumOf.ts';
import StandardKeys from '../library/StandardDynamicDateRangeKeys.ts';

export type StandardKey = ValueOf<typeof StandardKeys>;

/** A day or a period, named by an option and its parameters, so that it keeps its meaning on later days. */
export interface DynamicDateValue {
  /** The key of an option, or "PARSEERROR" for a text that none reads. */
  operator: string;
  values: (Date | number | string)[];
}

export type ValueKind = 'date' | 'datetime' | 'month' | 'year' | 'int';
export type PeriodUnit = 'MINUTES' | 'HOURS' | 'DAYS' | 'WEEKS' | 'MONTHS' | 'QUARTERS' | 'YEARS';

/** The last or next so many units, with or without the current one. */
export interface Period {
  direction: 'LAST' | 'NEXT';
  unit: PeriodUnit;
  isIncluded: boolean;
}

const PERIOD = /^(LAST|NEXT)(MINUTES|HOURS|DAYS|WEEKS|MONTHS|QUARTERS|YEARS)(INCLUDED)?$/;

const KINDS = new Map<string, ValueKind[]>([
  ['DATE', ['date']],
  ['FROM', ['date']],
  ['TO', ['date']],
  ['DATERANGE', ['date', 'date']],
  ['DATETIME', ['datetime']],
  ['FROMDATETIME', ['datetime']],
  ['TODATETIME', ['datetime']],
  ['DATETIMERANGE', ['datetime', 'datetime']],
  ['SPECIFICMONTH', ['month']],
  ['SPECIFICMONTHINYEAR', ['month', 'year']],
  ['TODAYFROMTO', ['int', 'int']],
]);

const POSITIONS = new Map<string, number>(
  Object.keys(StandardKeys).map((key, index) => [key, index]),
);

const dynamicDateKeys = {
  getAll: (): string[] => [...POSITIONS.keys()],

  /** -1 for the key of an application's option. */
  positionOf: (key: string): number => POSITIONS.get(key) ?? -1,

  isStandard: (key: string): key is StandardKey => POSITIONS.has(key),

  /** Of the values, in their order. */
  kindsOf(key: string): ValueKind[] {
    return KINDS.get(key) ?? (PERIOD.test(key) ? ['int'] : []);
  },

  toPeriod(key: string): Period | undefined {
    const match = PERIOD.exec(key);
    return match
      ? ({ direction: match[1], unit: match[2], isIncluded: !!match[3] } as Period)
      : undefined;
  },

  fromPeriod({ direction, unit, isIncluded }: Period): string {
    return direction + unit + (isIncluded ? 'INCLUDED' : '');
  },

  /** Whether its dates are shown with their times. */
  hasTimes(key: string): boolean {
    return /^(LAST|NEXT)(MINUTES|HOURS)/.test(key) || KINDS.get(key)?.[0] === 'datetime';
  },
};

export default dynamicDateKeys;
