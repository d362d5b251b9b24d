import readDate from '../../../core/date/readDate.ts';

const DAY = /^(\d{4})-(\d\d)-(\d\d)$/;
const ZONE = /(Z|[-+]\d\d:?\d\d)$/i;

/**
 * What the data is to have where a field for a day shows that one: a moment keeps its time in the configured zone, and
 * stays as the service has written it unless its day has changed.
 */
function moveToDay(former: unknown, day: string): unknown {
  const text = String(former ?? '');
  if (day === text) {
    return former;
  }
  const moment = readDate(typeof former === 'number' ? former : text);
  const time = moment.getTime();
  if (Number.isNaN(time) || DAY.test(text) || !DAY.test(day)) {
    return day;
  }
  const [, year, month, date] = DAY.exec(day)!.map(Number);
  moment.setFullYear(year, month - 1, date);
  if (moment.getTime() === time) {
    return former;
  }
  if (text[10] === 'T' && !ZONE.test(text)) {
    return day + text.slice(10);
  }
  const moved = moment.toISOString();
  return text.includes('.') ? moved : moved.replace(/\.\d+/, '');
}

export default moveToDay;
