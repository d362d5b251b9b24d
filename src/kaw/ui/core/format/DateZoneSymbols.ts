/*
 * Writes the zone part of a date pattern and reads it back. The offset letters get their text from
 * getOffset, which compares the wall clock with the instant it stands for; reading them is left to
 * DateParsing.parseTZ and yields a tzDiff. The zone's name takes another path: it is looked up
 * among the locale's translations, then tried as an ID, and yields a timezone.
 */
import TimezoneUtils from '../../../base/i18n/date/TimezoneUtils.ts';
import type { UniversalDate } from '../date/UniversalDate.ts';
import DateNumbers from './DateNumbers.ts';
import DateParsing from './DateParsing.ts';
import type { FieldSymbols } from './DateSymbols.ts';
import type { WallClock } from './toWallClock.ts';

/** The fields that name a time zone, or what its clocks are ahead of universal time. */

const UNSUPPORTED_ZONE =
  'cannot be parsed correctly by kaw.ui.core.format.DateFormat: The given timezone is not supported!';
/** No zone has a longer name. */
const ZONE_ID = /^[\w/+-]{1,50}/;

const DateZoneSymbols: FieldSymbols<'z' | 'Z' | 'X' | 'V'> = {
  z: {
    format(_part, date, isUTC, _format, timezone) {
      const offset = isUTC ? undefined : getOffset(date, timezone);
      return `GMT${offset ? `${offset.sign}${offset.hours}:${offset.minutes}` : 'Z'}`;
    },

    parse(text) {
      // The last alternative matches nothing before a "Z", so that a bare "Z" gets through and is
      // left whole for parseTZ.
      const prefix = /^(?:GMT|UTC?|(?=Z))/.exec(text)?.[0];
      if (prefix === undefined) {
        return { error: UNSUPPORTED_ZONE };
      }
      // The defaults let a prefix stand alone: where parseTZ gives no length and no tzDiff, "GMT"
      // is read as three characters with offset 0.
      const { length = 0, tzDiff = 0 } = DateParsing.parseTZ(text.slice(prefix.length), true);
      return { length: prefix.length + length, tzDiff };
    },
  },

  Z: {
    format(_part, date, isUTC, _format, timezone) {
      if (isUTC) {
        return '';
      }
      // getOffset gives nothing for a zone at zero, which is written "+0000" here; only isUTC
      // leaves the field empty.
      const { sign, hours, minutes } = getOffset(date, timezone) ?? ZERO;
      return sign + hours + minutes;
    },

    parse: (text) => DateParsing.parseTZ(text, false),
  },

  X: {
    format({ digits }, date, isUTC, _format, timezone) {
      const offset = isUTC ? undefined : getOffset(date, timezone);
      if (!offset) {
        return 'Z';
      }
      const { sign, hours, minutes } = offset;
      const colon = digits === 3 || digits === 5 ? ':' : '';
      // One letter drops minutes of zero: two hours ahead is "+02" for X, "+0200" for XX and
      // "+02:00" for XXX, but five and a half hours is "+0530" even for X.
      return sign + hours + (digits > 1 || minutes !== '00' ? colon + minutes : '');
    },

    parse: (text) => DateParsing.parseTZ(text, true),
  },

  /** The name of the zone. Only the form with two letters writes and reads anything. */
  V: {
    format({ digits }, _date, _isUTC, format, timezone) {
      return digits === 2 ? format.getTimezoneName(timezone) : '';
    },

    parse(text, { digits }, format, _state, timezone) {
      if (digits !== 2) {
        return { timezone: '', length: 0 };
      }

      // the zone in use, where another has the same name
      const translations = format.oLocaleData.getTimezoneTranslations();
      const usedZone = TimezoneUtils.getTELKTimezone(timezone);
      if (text !== '' && text === translations[usedZone]) {
        return { timezone: usedZone, length: text.length };
      }

      const found = DateParsing.findInLists(text, [Object.values(translations)], format);
      if (found) {
        // Object.keys and Object.values list entries in the same order, so the index of a name is
        // also that of its ID.
        return { timezone: Object.keys(translations)[found.index], length: found.length };
      }

      let id = ZONE_ID.exec(text)?.[0] ?? '';
      // The expression may take in characters that follow the ID, so the end is cut until a valid
      // one is left: "Europe/Berlin-" becomes "Europe/Berlin". If none is, the length is 0.
      while (id && !TimezoneUtils.isValidTimezone(id)) {
        id = id.slice(0, -1);
      }
      return { timezone: TimezoneUtils.getTELKTimezone(id), length: id.length };
    },
  },
};

interface Offset {
  sign: '+' | '-';
  hours: string;
  minutes: string;
}

const ZERO: Offset = { sign: '+', hours: '00', minutes: '00' };

/** What the zone's clocks are ahead of universal time, or nothing when they show it. */
function getOffset(date: UniversalDate, timezone: string): Offset | undefined {
  const wallClock: WallClock = date.getJSDate();
  // Universal time minus wall clock, so a zone that is ahead gives a negative number: 14:00 on the
  // clock at 12:00 universal time is -7200, written with "+", "02" and "00".
  const seconds =
    wallClock.instant === undefined
      ? TimezoneUtils.calculateOffset(wallClock, timezone)
      : (wallClock.instant - wallClock.getTime()) / 1000;
  if (seconds === 0) {
    return undefined;
  }
  const minutes = Math.floor(Math.abs(seconds) / 60);
  return {
    sign: seconds > 0 ? '-' : '+',
    hours: DateNumbers.write(Math.floor(minutes / 60), 2),
    minutes: DateNumbers.write(minutes % 60, 2),
  };
}

export default DateZoneSymbols;
