/** The hours, minutes and seconds of a time pattern, with the numbers that each can show. */
import DatePattern, { type PatternPart } from '../../ui/core/format/DatePattern.ts';

export type PartLetter = 'H' | 'M' | 'S';

export interface TimePart {
  letter: PartLetter;
  min: number;
  max: number;
  prependZero: boolean;
}

const RANGES: Partial<Record<PatternPart['type'], [PartLetter, min: number, max: number]>> = {
  hour0_23: ['H', 0, 23],
  hour1_24: ['H', 1, 24],
  hour0_11: ['H', 0, 11],
  hour1_12: ['H', 1, 12],
  minute: ['M', 0, 59],
  second: ['S', 0, 59],
};

const LABEL_KEYS = {
  H: 'TIMEPICKER_LBL_HOURS',
  M: 'TIMEPICKER_LBL_MINUTES',
  S: 'TIMEPICKER_LBL_SECONDS',
};

const timeParts = {
  /** Nothing for a part that is no number of a clock. */
  describe(part: PatternPart): TimePart | undefined {
    const range = RANGES[part.type];
    if (!range || part.type === 'text') {
      return undefined;
    }
    const [letter, min, max] = range;
    return { letter, min, max, prependZero: part.digits > 1 };
  },

  /** Hours first, seconds last. */
  of(pattern: string): TimePart[] {
    const parts = DatePattern.parse(pattern).map(timeParts.describe);
    return Object.keys(LABEL_KEYS).flatMap(
      (letter) => parts.find((part) => part?.letter === letter) ?? [],
    );
  },

  hasDayPeriod(pattern: string): boolean {
    return DatePattern.parse(pattern).some(
      ({ type }) => type === 'dayPeriod' || type === 'flexibleDayPeriod',
    );
  },

  getLabelKey: (letter: PartLetter): string => LABEL_KEYS[letter],

  toText: (value: number, prependZero: boolean): string =>
    String(value).padStart(prependZero ? 2 : 1, '0'),
};

export default timeParts;
