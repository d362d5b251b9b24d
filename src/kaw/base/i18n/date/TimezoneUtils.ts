import timezoneName from './timezoneName.ts';

/**
 * Answers what the clocks of a time zone show. Zones are named by their IANA ids.
 *
 * A wall-clock time travels as a date whose universal-time fields hold the fields that the clocks
 * show.
 */

/** The fields that the clocks of a zone show, as texts. */
export type DateParts = Partial<Record<Intl.DateTimeFormatPartTypes | 'fractionalSecond', string>>;

/**
 * What the clocks of a zone are ahead of universal time in a week: changes at one moment at most.
 */
interface WeekOffsets {
  before: number;
  after: number;
  change: number;
}

interface Zone {
  formatter: Intl.DateTimeFormat;
  weeks: Map<number, WeekOffsets>;
}

const MAX_ZONES = 10;
const MAX_WEEKS = 5000;
const WEEK = 7 * 86_400_000;
const SECOND = 1000;
/** A day less than dates can hold, so that wall-clock dates fit too. */
const MAX_INSTANT = 8.64e15 - 86_400_000;

let zones = new Map<string, Zone>();
let supportedZones: Set<string> | undefined;
let localTimezone: string | undefined;

const TimezoneUtils = {
  /** Whether the platform knows the zone. */
  isValidTimezone(id: string | null | undefined): boolean {
    if (!id) {
      return false;
    }
    supportedZones ??= readSupportedZones();
    if (supportedZones.has(id)) {
      return true;
    }

    // older names are not listed, but known
    try {
      getZone(id);
      return true;
    } catch {
      return false;
    }
  },

  /** The wall-clock date that the zone shows at the instant of the date. */
  convertToTimezone(date: Date, id: string): Date {
    const instant = date.getTime();
    return new Date(instant + getOffset(instant, id));
  },

  /** The parts of the date's instant in the zone. Throws for an invalid date or an unknown zone. */
  _getParts(date: Date, id: string): DateParts {
    return readParts(getZone(id).formatter, date.getTime());
  },

  /** The wall-clock date with these fields. */
  _getDateFromParts(parts: DateParts): Date {
    const year = Number(parts.year);
    const date = new Date(0);
    date.setUTCFullYear(
      parts.era === 'B' ? 1 - year : year,
      Number(parts.month) - 1,
      Number(parts.day),
    );
    date.setUTCHours(
      Number(parts.hour),
      Number(parts.minute),
      Number(parts.second),
      Number(parts.fractionalSecond ?? 0),
    );
    return date;
  },

  /**
   * The seconds to add to a wall-clock date to reach the instant at which the zone shows it;
   * positive west of universal time. Of a time that the clocks skip, the instant that shows it
   * moved by the gap.
   */
  calculateOffset(wallClock: Date, id: string): number {
    const wall = wallClock.getTime();
    const first = getOffset(wall, id);
    const second = getOffset(wall - first, id);

    let ahead = second;
    if (first !== second) {
      const shownWithFirst = wall - first + second;
      const shownWithSecond = wall - second + getOffset(wall - second, id);
      if (shownWithSecond !== wall && shownWithFirst > shownWithSecond) {
        ahead = first;
      }
    }
    return (0 - ahead) / SECOND;
  },

  /** The zone of the machine; only a default for the configured one. */
  getLocalTimezone(): string {
    localTimezone ??= new Intl.DateTimeFormat().resolvedOptions().timeZone;
    return localTimezone;
  },

  /** The id under which the server platform and the locale data know the zone. */
  getTELKTimezone(id: string): string {
    return timezoneName(id);
  },
};

function readSupportedZones(): Set<string> {
  try {
    return new Set(Intl.supportedValuesOf('timeZone'));
  } catch {
    return new Set();
  }
}

function getZone(id: string): Zone {
  let zone = zones.get(id);
  if (!zone) {
    const formatter = new Intl.DateTimeFormat('en-US', {
      hourCycle: 'h23',
      hour: '2-digit',
      minute: '2-digit',
      second: '2-digit',
      fractionalSecondDigits: 3,
      day: '2-digit',
      month: '2-digit',
      year: 'numeric',
      timeZone: id,
      timeZoneName: 'short',
      era: 'narrow',
      weekday: 'short',
    });
    if (zones.size >= MAX_ZONES) {
      zones = new Map();
    }
    zone = { formatter, weeks: new Map() };
    zones.set(id, zone);
  }
  return zone;
}

function readParts(formatter: Intl.DateTimeFormat, instant: number): DateParts {
  const parts: DateParts = {};
  for (const { type, value } of formatter.formatToParts(instant)) {
    if (type !== 'literal') {
      parts[type] = value;
    }
  }
  return parts;
}

/**
 * The milliseconds that the zone's clocks are ahead of universal time at an instant. Reading a
 * formatter is slow beside the arithmetic of dates, so the offsets of a week are remembered.
 */
function getOffset(instant: number, id: string): number {
  const { formatter, weeks } = getZone(id);
  const number = Math.floor(instant / WEEK);
  let week = weeks.get(number);
  if (!week) {
    if (Number.isNaN(new Date(instant).getTime())) {
      return Number.NaN;
    }
    if (weeks.size >= MAX_WEEKS) {
      weeks.clear();
    }
    week = readWeek(formatter, number * WEEK, (number + 1) * WEEK);
    weeks.set(number, week);
  }
  return instant < week.change ? week.before : week.after;
}

function readWeek(formatter: Intl.DateTimeFormat, start: number, end: number): WeekOffsets {
  let unchanged = Math.max(start, -MAX_INSTANT);
  let change = Math.min(end, MAX_INSTANT);
  const before = readOffset(formatter, unchanged);
  const after = readOffset(formatter, change);

  // the change lies after `unchanged` and not after `change`; clocks change at full seconds
  while (before !== after && change - unchanged > SECOND) {
    const middle = unchanged + Math.floor((change - unchanged) / (2 * SECOND)) * SECOND;
    if (readOffset(formatter, middle) === before) {
      unchanged = middle;
    } else {
      change = middle;
    }
  }
  return { before, after, change };
}

function readOffset(formatter: Intl.DateTimeFormat, instant: number): number {
  return TimezoneUtils._getDateFromParts(readParts(formatter, instant)).getTime() - instant;
}

export default TimezoneUtils;
