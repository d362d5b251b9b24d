import { ZT5Date } from '../../../../ui/core/date/ZT5Date.ts';
import { DateFormat } from '../../../../ui/core/format/DateFormat.ts';
import dates from '../util/dates.ts';
import getText from '../util/getText.ts';

/** By the number of days that have passed. */
const DAY_WORDS = ['TIMELINE_TODAY', 'TIMELINE_YESTERDAY'];

/** The date of an entry as it is shown, and as it is read out. What is no date is shown as it is. */
function dateText(value: unknown): { text: string; label?: string } {
  if (!dates.isDate(value)) {
    return { text: String(value ?? '') };
  }
  const word = DAY_WORDS[dayNumber(ZT5Date.getInstance()) - dayNumber(dates.inZone(value))];
  const format = DateFormat.getDateInstance({ style: 'short', keepsYear: true });
  const day = word ? getText(word) : format.format(value);
  const time = DateFormat.getTimeInstance({ style: 'short' }).format(value);
  const start = `${day} ${getText('TIMELINE_AT')}`;
  return { text: `${start} ${time}`, label: `${start} ${spell(time)}` };
}

export default dateText;

function dayNumber(date: Date): number {
  return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / 86_400_000;
}

/** A time with a day period, or in another notation, is read out well as it is. */
function spell(time: string): string {
  const [, hours, minutes] = /^(\d+):(\d+)$/.exec(time) ?? [];
  return hours ? `${Number(hours)} hours : ${Number(minutes)} minutes` : time;
}
