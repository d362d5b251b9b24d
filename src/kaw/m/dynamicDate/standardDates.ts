/** The dates that the value of a standard option stands for at this moment, in the configured zone and calendar. */
import type CalendarWeekNumbering from '../../base/i18n/date/CalendarWeekNumbering.ts';
import CalendarUtils from '../../ui/core/date/CalendarUtils.ts';
import { UniversalDate } from '../../ui/core/date/UniversalDate.ts';
import { ZT5Date } from '../../ui/core/date/ZT5Date.ts';
import { DayDate } from '../../ui/unified/DayDate.ts';
import fieldDates from '../datePicker/fieldDates.ts';
import dynamicDateKeys, { type DynamicDateValue, type Period } from './dynamicDateKeys.ts';

type Numbering = CalendarWeekNumbering | null | undefined;
type Values = DynamicDateValue['values'];
type Rule = (values: Values, numbering: Numbering) => Date[];
/** The first day of the unit that lies so many after the current one. */
type Unit = (offset: number, numbering?: Numbering) => DayDate;

/** No count is greater: so many years still lie within what a date can hold. */
const MAX_COUNT = 200_000;

const DAYS: Unit = (offset) => DayDate.today().plusDays(offset);
const MONTHS: Unit = (offset) => DayDate.today().startOfMonth(offset);
/**
 * The remainder leads back to the first month of the quarter. In May, which is month 4, offset 0
 * gives -1 and so 1 April; offset 1 gives 2 and so 1 July.
 */
const QUARTERS: Unit = (offset) => MONTHS(3 * offset - (DayDate.today().getMonth() % 3));
const YEARS: Unit = (offset) => DayDate.today().startOfYear(offset);
const WEEKS: Unit = (offset, numbering) => {
  const rules = CalendarUtils.getWeekRules(numbering);
  // Steps back to the first day of this week and then by whole weeks. On a day at position 3,
  // offset 0 gives -3 days and offset 1 gives 4.
  return DAYS(7 * offset - CalendarUtils.getPositionInWeek(DayDate.today().getDay(), rules));
};

const CALENDAR_UNITS = { DAYS, WEEKS, MONTHS, QUARTERS, YEARS };
const CLOCK_UNITS = { MINUTES: 60_000, HOURS: 3_600_000 };

/**
 * The offset is fixed when the table is built, but today is read each time the rule runs, so a
 * rule stays right past midnight.
 */
const whole =
  (unit: Unit, offset: number): Rule =>
  (_, numbering) =>
    units(unit, offset, offset, numbering);
const firstDayOf =
  (unit: Unit): Rule =>
  (_, numbering) =>
    days(unit(0, numbering));
/**
 * One day before the next unit begins, which spares any knowledge of how long a month or a year
 * is.
 */
const lastDayOf =
  (unit: Unit): Rule =>
  (_, numbering) =>
    days(unit(1, numbering).plusDays(-1));
/**
 * Index 1 starts three months after January, on 1 April, and three months later less a day is 30
 * June.
 */
const quarter =
  (index: number): Rule =>
  () =>
    months(YEARS(0).startOfMonth(3 * index), 3);

/**
 * Each rule takes its values by position. A range whose end is undefined ends where it starts.
 */
const RULES: Record<string, Rule> = {
  DATE: ([date]) => days(toDay(date)),
  DATERANGE: ([start, end = start]) => days(toDay(start), toDay(end)),
  // An open range keeps one boundary: the start of the day here, the end of the day for TO.
  FROM: ([date]) => days(toDay(date)).slice(0, 1),
  TO: ([date]) => days(toDay(date)).slice(1),
  DATETIME: ([date]) => [toDate(date), toDate(date)],
  DATETIMERANGE: ([start, end = start]) => inOrder(toDate(start), toDate(end)),
  FROMDATETIME: ([date]) => [toDate(date)],
  TODATETIME: ([date]) => [toDate(date)],

  TODAY: whole(DAYS, 0),
  YESTERDAY: whole(DAYS, -1),
  TOMORROW: whole(DAYS, 1),
  // The first count goes back and the second forward: [2, 3] runs from two days ago to three days
  // ahead. A negative count turns its direction round, and days() restores the order if the two
  // cross.
  TODAYFROMTO: ([before, after]) => days(DAYS(-toCount(before)), DAYS(toCount(after))),
  YEARTODATE: () => days(YEARS(0), DAYS(0)),
  DATETOYEAR: () => days(DAYS(0), YEARS(1).plusDays(-1)),
  SPECIFICMONTH: ([month]) => months(YEARS(0).startOfMonth(toCount(month)), 1),
  SPECIFICMONTHINYEAR: ([month, year]) => months(new DayDate(toCount(year), toCount(month), 1), 1),

  THISWEEK: whole(WEEKS, 0),
  LASTWEEK: whole(WEEKS, -1),
  NEXTWEEK: whole(WEEKS, 1),
  FIRSTDAYWEEK: firstDayOf(WEEKS),
  LASTDAYWEEK: lastDayOf(WEEKS),

  THISMONTH: whole(MONTHS, 0),
  LASTMONTH: whole(MONTHS, -1),
  NEXTMONTH: whole(MONTHS, 1),
  FIRSTDAYMONTH: firstDayOf(MONTHS),
  LASTDAYMONTH: lastDayOf(MONTHS),

  THISQUARTER: whole(QUARTERS, 0),
  LASTQUARTER: whole(QUARTERS, -1),
  NEXTQUARTER: whole(QUARTERS, 1),
  FIRSTDAYQUARTER: firstDayOf(QUARTERS),
  LASTDAYQUARTER: lastDayOf(QUARTERS),
  QUARTER1: quarter(0),
  QUARTER2: quarter(1),
  QUARTER3: quarter(2),
  QUARTER4: quarter(3),

  THISYEAR: whole(YEARS, 0),
  LASTYEAR: whole(YEARS, -1),
  NEXTYEAR: whole(YEARS, 1),
  FIRSTDAYYEAR: firstDayOf(YEARS),
  LASTDAYYEAR: lastDayOf(YEARS),
};

/** Start and end, or the one boundary of an open range; within the years 1 to 9999. Counts may be texts. */
function standardDates(
  { operator, values }: DynamicDateValue,
  numbering?: Numbering,
): UniversalDate[] {
  // Keys that count units have no entry in the table and are worked out by ofPeriod(). Any other
  // operator must have a rule.
  const period = dynamicDateKeys.toPeriod(operator);
  const dates = period
    ? ofPeriod(period, values[0], numbering)
    : RULES[operator](values, numbering);
  const limits = [
    fieldDates.firstDay().toLocalJSDate(),
    fieldDates.endOf(fieldDates.lastDay()),
  ] as const;
  return dates.map((date) => UniversalDate.getInstance(fieldDates.clamp(date, ...limits)));
}

export default standardDates;

/** With the current unit, that is the first of those counted; a count of 0 is the current unit alone. */
function ofPeriod(
  { direction, unit, isIncluded }: Period,
  given: Values[number],
  numbering: Numbering,
): Date[] {
  const count = toCount(given, unit in CLOCK_UNITS ? MAX_COUNT * 8760 : MAX_COUNT);
  const sign = direction === 'LAST' ? -1 : 1;
  // For LASTDAYS with 3 the offsets 1 and 3 become -3 and -1, the three days before today.
  // LASTDAYSINCLUDED gives 0 and 2, hence -2 and 0. The sort is needed because the negative sign
  // reverses the order.
  const offsets = isIncluded ? [0, Math.max(count - 1, 0)] : [Math.sign(count), count];
  const [first, last] = offsets.map((offset) => sign * offset).sort((one, other) => one - other);
  if (unit !== 'MINUTES' && unit !== 'HOURS') {
    return units(CALENDAR_UNITS[unit], first, last, numbering);
  }

  const length = CLOCK_UNITS[unit];
  const now = fieldDates.copy();
  // Without the current unit the range is measured from this very moment: at 10:20, LASTHOURS with
  // 2 runs from 8:20 to 10:20.
  if (!isIncluded) {
    return inOrder(now, new Date(now.getTime() + sign * count * length));
  }
  // The time since the current hour began is read from the clock, not from the timestamp, because
  // some zones are half an hour off. The remainder then gives the start of the current hour or
  // minute.
  const passed = (now.getMinutes() * 60 + now.getSeconds()) * 1000 + now.getMilliseconds();
  const start = now.getTime() - (passed % length);
  // At 10:20, LASTHOURSINCLUDED with 2 has the offsets -1 and 0 and runs from 9:00 to the last
  // millisecond before 11:00.
  return [new Date(start + first * length), new Date(start + (last + 1) * length - 1)];
}

/**
 * The end is the day before the unit that follows the last one, so units of different lengths need
 * no special case.
 */
function units(unit: Unit, first: number, last: number, numbering: Numbering): Date[] {
  return days(unit(first, numbering), unit(last + 1, numbering).plusDays(-1));
}

function months(first: DayDate, count: number): Date[] {
  return days(first, first.startOfMonth(count).plusDays(-1));
}

/**
 * Accepts the two days in either order and runs from the start of the earlier to the end of the
 * later. One day alone gives its own start and end.
 */
function days(one: DayDate, other = one): Date[] {
  const [first, last] = other.isBefore(one) ? [other, one] : [one, other];
  return [first.toLocalJSDate(), fieldDates.endOf(last)];
}

function inOrder(...dates: Date[]): Date[] {
  return dates.sort((one, other) => one.getTime() - other.getTime());
}

function toDate(value: Values[number] | UniversalDate): Date {
  const date = ZT5Date.getInstance(value instanceof UniversalDate ? value.getJSDate() : value);
  // An invalid date is stopped here, before it reaches the comparisons and the clamping, where NaN
  // would give no usable order.
  if (Number.isNaN(date.getTime())) {
    throw new TypeError(`toDates: ${value} is no date`);
  }
  return date;
}

function toDay(value: Values[number]): DayDate {
  return DayDate.fromLocalJSDate(toDate(value));
}

function toCount(value: Values[number], most = MAX_COUNT): number {
  // Fractions are cut towards zero, so "3.9" gives 3 and "-3.9" gives -3. A text that does not
  // begin with a number throws.
  const count = Math.trunc(Number.parseFloat(String(value)));
  if (Number.isNaN(count)) {
    throw new TypeError(`toDates: ${value} is no count`);
  }
  // The bound holds in both directions, so that a huge count, even Infinity, still gives an offset
  // to calculate with.
  return Math.min(Math.max(count, -most), most);
}
