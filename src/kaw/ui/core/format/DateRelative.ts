import TimezoneUtils from '../../../base/i18n/date/TimezoneUtils.ts';
import { ZT5Date } from '../date/ZT5Date.ts';
import type { RelativePattern, RelativeScale } from '../LocaleData.ts';
import type { DateFormat } from './DateFormat.ts';
import DateParsing from './DateParsing.ts';
import FormatUtils from './FormatUtils.ts';
import toWallClock, { type WallClock } from './toWallClock.ts';

/** Writes and reads dates by their distance from now, as in "tomorrow" or "3 days ago". */

/** A text of the locale with the expression that finds it. */
export interface RelativeText extends RelativePattern {
  expression: RegExp;
}

/** Seconds, the least for which "auto" chooses the unit. */
const secondsOfScale: Record<RelativeScale, number> = {
  second: 1,
  minute: 60,
  hour: 3600,
  day: 86_400,
  week: 7 * 86_400,
  month: 30 * 86_400,
  quarter: 91 * 86_400,
  year: 365 * 86_400,
};

const monthsOfScale: { [scale in RelativeScale]?: number } = { month: 1, quarter: 3, year: 12 };

const DateRelative = {
  /** The differences that are written in words where the options name no range. */
  ranges: {
    second: [-60, 60],
    minute: [-60, 60],
    hour: [-24, 24],
    day: [-6, 6],
    week: [-4, 4],
    month: [-12, 12],
    quarter: [-4, 4],
    year: [-10, 10],
  } as Record<RelativeScale, readonly [number, number]>,

  /** Takes a wall-clock date. Answers nothing for one that is too far away for words. */
  format(
    format: DateFormat,
    date: WallClock,
    range: readonly [number, number] | undefined,
    timezone: string,
  ): string | null {
    const { relativeScale = 'day', relativeStyle } = format.oFormatOptions;
    const now = toWallClock(new Date(), { isUTC: false, timezone });
    // an hour is an hour, also when the clocks change
    const instants: [Date, Date] =
      date.instant === undefined ? [now, date] : [new Date(now.instant!), new Date(date.instant)];
    const seconds = (instants[1].getTime() - instants[0].getTime()) / 1000;

    let scale: RelativeScale;
    if (relativeScale === 'auto') {
      scale = adjustAutoScale(format._getScale(seconds, format.aRelativeScales), now, date);
    } else {
      scale = relativeScale;
    }

    const difference = format._getDifference(scale, isClockScale(scale) ? instants : [now, date]);
    const [lowest, highest] = range ?? format._mRanges[scale];
    if (relativeScale !== 'auto' && (difference < lowest || difference > highest)) {
      return null;
    }
    return format.oLocaleData
      .getRelativePattern(scale, difference, seconds > 0, relativeStyle)
      .replace('{0}', String(Math.abs(difference)));
  },

  /** The greatest of the units that fits into the distance, or the smallest at all. */
  getScale(seconds: number, scales: readonly RelativeScale[]): RelativeScale {
    const bySize = [...scales].sort((a, b) => secondsOfScale[b] - secondsOfScale[a]);
    return bySize.find((scale) => secondsOfScale[scale] <= Math.abs(seconds)) ?? bySize.at(-1)!;
  },

  /** Days, months and years count by the calendar: from 23:59 to 00:01 it is a day. */
  getDifference(scale: RelativeScale, [from, to]: readonly [Date, Date]): number {
    const months = monthsOfScale[scale];
    if (months) {
      return toMonths(to, months) - toMonths(from, months);
    }
    const distance =
      scale === 'day' ? toMidnight(to) - toMidnight(from) : to.getTime() - from.getTime();
    return Math.trunc(distance / (secondsOfScale[scale] * 1000)) || 0;
  },

  /** The date that a text tells by its distance from now; it must stand alone. */
  parse(format: DateFormat, text: string, isUTC: boolean): ZT5Date | null {
    if (!text) {
      return null;
    }
    format._relativeTexts ??= readTexts(format);
    const normalized = FormatUtils.normalize(text);
    const [first, ...others] = format._relativeTexts.flatMap(
      ({ scale, sign, value, expression }) => {
        const match = expression.exec(normalized);
        return match ? { scale, offset: value ?? Number(match[1]) * sign } : [];
      },
    );
    // Hindi has one word for yesterday and tomorrow
    const isUnclear = others.some(
      ({ scale, offset }) => scale === first!.scale && offset !== first!.offset,
    );
    if (!first || isUnclear) {
      return null;
    }
    const date = moveNow(first.scale, first.offset, isUTC);
    // there is no date at a distance of too many digits
    return Number.isNaN(date.getTime()) ? null : date;
  },
};

function readTexts({
  oLocaleData,
  aRelativeParseScales,
  oFormatOptions,
}: DateFormat): RelativeText[] {
  return oLocaleData
    .getRelativePatterns([...aRelativeParseScales], oFormatOptions.relativeStyle)
    .map((entry) => {
      const source = DateParsing.toPlaceholderSource(entry.pattern);
      return { ...entry, expression: new RegExp(`^\\s*${source}\\s*$`, 'i') };
    });
}

function isClockScale(scale: RelativeScale): boolean {
  return secondsOfScale[scale] <= secondsOfScale.hour;
}

/** Near the borders of months, "auto" prefers the unit in which people count. */
function adjustAutoScale(scale: RelativeScale, now: Date, date: Date): RelativeScale {
  const monthGap = Math.abs(date.getUTCMonth() - now.getUTCMonth());
  const isFuture = date > now;
  const days = date.getUTCDate() - now.getUTCDate();

  if (scale === 'week' && monthGap === 2) {
    return 'month';
  }
  if (scale === 'week' && monthGap === 1) {
    return days === 0 || (isFuture ? days > 0 : days < 0) ? 'month' : 'week';
  }
  if (scale === 'month' && monthGap === 1) {
    return days !== 0 && (isFuture ? days < 0 : days > 0) ? 'week' : 'month';
  }
  return scale;
}

function toMonths(date: Date, length: number): number {
  return Math.floor((date.getUTCFullYear() * 12 + date.getUTCMonth()) / length);
}

function toMidnight(date: Date): number {
  return new Date(date).setUTCHours(0, 0, 0, 0);
}

/** With `isUTC`, the clock of the time zone is read as universal time. */
function moveNow(scale: RelativeScale, offset: number, isUTC: boolean): ZT5Date {
  const date = ZT5Date.getInstance();
  if (!isUTC && isClockScale(scale)) {
    date.setTime(date.getTime() + offset * secondsOfScale[scale] * 1000);
    return date;
  }

  const wallClock = TimezoneUtils.convertToTimezone(date, date.sTimezoneID);
  const months = monthsOfScale[scale];
  if (months) {
    wallClock.setUTCMonth(wallClock.getUTCMonth() + offset * months);
  } else {
    wallClock.setTime(wallClock.getTime() + offset * secondsOfScale[scale] * 1000);
  }
  return isUTC ? ZT5Date.getInstance(wallClock) : ZT5Date._fromWallClock(wallClock);
}

export default DateRelative;
