import { TextRecord } from './TextRecord.ts';

/** The separators that format codes of dates are written with. */
export class DateParseLocaleInfoImpl extends TextRecord {
  IMDateSeparator(value?: string | null): string | null {
    return this.access('IMDateSeparator', value);
  }

  IMTimeSeparator(value?: string | null): string | null {
    return this.access('IMTimeSeparator', value);
  }
}

export default DateParseLocaleInfoImpl;
