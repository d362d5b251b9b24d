import { DateFormat, type DateFormatOptions } from '../../../core/format/DateFormat.ts';

/**
 * The format of the types for a time of day, which lies in no time zone. A locale's long styles name
 * one, and fields would take the time to that of the user: they become the longest style without.
 */
function createTimeFormat({ style, ...options }: DateFormatOptions): DateFormat {
  const isLong = style === 'long' || style === 'full';
  return DateFormat.getTimeInstance({ ...options, style: isLong ? 'medium' : style, UTC: true });
}

export default createTimeFormat;
