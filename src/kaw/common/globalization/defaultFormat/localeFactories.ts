import type { FDate } from '../numericFormat/FDate.ts';
import type { FNumber } from '../numericFormat/FNumber.ts';
import type { DateDisplayLocaleInfoImpl } from './DateDisplayLocaleInfoImpl.ts';
import type { DateParseLocaleInfoImpl } from './DateParseLocaleInfoImpl.ts';
import type { NumericLocaleInfo } from './NumericLocaleInfo.ts';

/**
 * A format code gets its sections from two factories, which know with what symbols the code is
 * written and what is shown for them.
 */

export interface DateLocaleFactory {
  getDateParseLocaleInfo(): DateParseLocaleInfoImpl;
  getDateDisplayLocaleInfo(): DateDisplayLocaleInfoImpl;
  createFDate(): FDate;
}

export interface NumericLocaleFactory {
  getNumericParseLocaleInfo(): NumericLocaleInfo;
  getNumericDisplayLocaleInfo(): NumericLocaleInfo;
  createFNumber(): FNumber;
}
