/** The groups in which options are listed. Their numbers begin with 1. */
import getText from '../shared/getText.ts';
import dynamicDateKeys from './dynamicDateKeys.ts';

const NAMES = ['SingleDates', 'DateRanges', 'Weeks', 'Months', 'Quarters', 'Years'];

/** The first that fits a key holds. */
const MEMBERS: [RegExp, string][] = [
  [/^(DATE|DATETIME|TODAY|YESTERDAY|TOMORROW)$|^(FIRST|LAST)DAY/, 'SingleDates'],
  [/WEEK$/, 'Weeks'],
  [/MONTH/, 'Months'],
  [/QUARTER/, 'Quarters'],
  [/^(THIS|LAST|NEXT)YEAR$/, 'Years'],
];

const optionGroups = {
  NAMES,

  ofStandardKey(key: string): string {
    const named = dynamicDateKeys.toPeriod(key)
      ? undefined
      : MEMBERS.find(([keys]) => keys.test(key));
    return named?.[1] ?? 'DateRanges';
  },

  /** Empty for a group that is no standard one. */
  getHeader(group: number | string): string {
    const name = typeof group === 'number' ? NAMES[group - 1] : group;
    return NAMES.includes(name) ? getText(`DDR_GROUP_${name}`) : '';
  },
};

export default optionGroups;
