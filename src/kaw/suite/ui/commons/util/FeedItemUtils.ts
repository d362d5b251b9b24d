import { ZT5Date } from '../../../../ui/core/date/ZT5Date.ts';
import dates from './dates.ts';
import getText from './getText.ts';

/** In seconds, the longest first. */
const UNITS: [name: string, length: number][] = [
  ['DAY', 24 * 60 * 60],
  ['HOUR', 60 * 60],
  ['MINUTE', 60],
];

const FeedItemUtils = {
  /** How long ago the date was, in its largest whole unit. What is no date has no age. */
  calculateFeedItemAge(date: unknown): string {
    if (!dates.isDate(date)) {
      return '';
    }
    // clocks differ, so an article may seem to come from the future
    const age = Math.max(secondsOf(ZT5Date.getInstance()) - secondsOf(date), 0);
    const [name, length] = UNITS.find((unit) => age >= unit[1]) ?? UNITS.at(-1)!;
    const count = Math.floor(age / length);
    return getText(`FEEDTILE_${name}${count === 1 ? '' : 'S'}_AGO`, [String(count)]);
  },
};

export default FeedItemUtils;

function secondsOf(date: Date): number {
  return Math.floor(date.getTime() / 1000);
}
