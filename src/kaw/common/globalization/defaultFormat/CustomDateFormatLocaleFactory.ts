/*
 * Hands out the date strings that FLocalization holds and builds date sections from them. It keeps
 * no strings itself but asks again on each call, so the one shared instance can outlive a change
 * of locale.
 */
import { GlobalizationPreference } from '../GlobalizationPreference.ts';
import { FDate } from '../numericFormat/FDate.ts';
import { FDateForPVL } from '../numericFormat/FDateForPVL.ts';
import { FLocalization } from '../numericFormat/FLocalization.ts';
import type { DateDisplayLocaleInfoImpl } from './DateDisplayLocaleInfoImpl.ts';
import type { DateParseLocaleInfoImpl } from './DateParseLocaleInfoImpl.ts';
import type { DateLocaleFactory } from './localeFactories.ts';

let instance: CustomDateFormatLocaleFactory | undefined;

/** Makes the date sections of the codes that users write, with the strings in force. */
export class CustomDateFormatLocaleFactory implements DateLocaleFactory {
  static getInstance(): CustomDateFormatLocaleFactory {
    return (instance ??= new CustomDateFormatLocaleFactory());
  }

  getDateParseLocaleInfo(): DateParseLocaleInfoImpl {
    return FLocalization.getInstance().getDateParseLocaleInfo();
  }

  getDateDisplayLocaleInfo(): DateDisplayLocaleInfoImpl {
    return FLocalization.getInstance().getDateDisplayLocaleInfo();
  }

  /**
   * The class is chosen when the section is made: a locale that is null or blank gives a plain
   * FDate, which gets null for the parse strings and only the display strings. A section made
   * earlier keeps its class when the locale changes.
   */
  createFDate(): FDate {
    return GlobalizationPreference.getInstance().hasPvl()
      ? new FDateForPVL(this.getDateParseLocaleInfo(), this.getDateDisplayLocaleInfo())
      : new FDate(null, this.getDateDisplayLocaleInfo());
  }
}

export default CustomDateFormatLocaleFactory;
