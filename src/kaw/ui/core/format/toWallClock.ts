import TimezoneUtils from '../../../base/i18n/date/TimezoneUtils.ts';
import { UniversalDate } from '../date/UniversalDate.ts';
import type { Clock } from './DateFormat.ts';

/** A date whose fields of universal time are those that a clock shows. */
export interface WallClock extends Date {
  /** Where clocks show a time twice, only this tells which one is meant. */
  instant?: number;
}

/** What the clock of a time zone shows at an instant. With `isUTC`, that is the date itself. */
function toWallClock(date: Date | UniversalDate, { isUTC, timezone }: Clock): WallClock {
  const plainDate = date instanceof UniversalDate ? date.getJSDate() : date;
  if (isUTC) {
    return plainDate;
  }
  const wallClock: WallClock = TimezoneUtils.convertToTimezone(plainDate, timezone);
  wallClock.instant = plainDate.getTime();
  return wallClock;
}

export default toWallClock;
