/** Reads and compares the dates of entries, which data gives in many forms. */
import readDate from '../../../../ui/core/date/readDate.ts';
import readJSONDate from '../../../../ui/core/date/readJSONDate.ts';
import { ZT5Date } from '../../../../ui/core/date/ZT5Date.ts';
import { Sorter } from '../../../../ui/model/Sorter.ts';

type SorterGroup = ConstructorParameters<typeof Sorter>[2];

const ISO =
  /^(\d{4}-\d\d-\d\d)(?:[ T](\d\d:\d\d(?::\d\d(?:\.\d+)?)?)(?:(Z)|([+-]\d\d):?(\d\d)?)?)?$/i;

const dates = {
  isDate(value: unknown): value is Date {
    return value instanceof Date && !Number.isNaN(value.getTime());
  },

  /** A date of the configured zone; what can't be read stays as it is. */
  parseDate(value: unknown): unknown {
    const date = read(value);
    return dates.isDate(date) ? date : value;
  },

  /** What is no date comes behind all dates. */
  compare(first: unknown, second: unknown): number {
    const [a, b] = [dates.parseDate(first), dates.parseDate(second)];
    if (dates.isDate(a) && dates.isDate(b)) {
      return a.getTime() - b.getTime();
    }
    return Number(dates.isDate(b)) - Number(dates.isDate(a)) || Sorter.defaultComparator(a, b);
  },

  /** A sorter that goes back in time, or forth. What is no date comes behind all dates either way. */
  createSorter(path: string, isDescending: boolean, group?: SorterGroup): Sorter {
    // a sort compares each value many times, and reading a long list again and again takes seconds
    const known = new Map<unknown, unknown>();
    const parse = (value: unknown) => {
      if (known.size === 0) {
        Promise.resolve().then(() => known.clear());
      }
      if (!known.has(value)) {
        known.set(value, dates.parseDate(value));
      }
      return known.get(value);
    };
    const compare = (first: unknown, second: unknown) => {
      const [a, b] = [parse(first), parse(second)];
      const order = dates.compare(a, b);
      return isDescending && dates.isDate(a) !== dates.isDate(b) ? -order : order;
    };
    return new Sorter(path, isDescending, group, compare);
  },

  /** The same moment, with the calendar fields of the configured zone. */
  inZone(date: Date): Date {
    return ZT5Date.getInstance(date.getTime());
  },

  /** Another date of the same moment, class and zone. */
  copy(date: Date): Date {
    return date instanceof ZT5Date ? date.clone() : new Date(date);
  },
};

export default dates;

function read(value: unknown): unknown {
  if (typeof value !== 'string') {
    return typeof value === 'number' ? ZT5Date.getInstance(value) : value;
  }
  const [, day, time = '00:00', utc, hours, minutes = '00'] = ISO.exec(value) ?? [];
  const zone = hours ? `${hours}:${minutes}` : utc ? 'Z' : '';
  if (day) {
    return readDate(`${day}T${time}${zone}`);
  }
  const moment = readJSONDate(value);
  return moment === undefined ? value : ZT5Date.getInstance(moment);
}
