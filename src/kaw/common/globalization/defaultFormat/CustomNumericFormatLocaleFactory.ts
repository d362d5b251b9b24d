/*
 * Hands out the numeric strings that FLocalization holds and builds number sections from them,
 * asking again on each call instead of keeping a copy.
 */
import { FLocalization } from '../numericFormat/FLocalization.ts';
import { FNumber } from '../numericFormat/FNumber.ts';
import type { NumericLocaleFactory } from './localeFactories.ts';
import type { NumericLocaleInfo } from './NumericLocaleInfo.ts';

let instance: CustomNumericFormatLocaleFactory | undefined;

/** Makes the numeric sections of the codes that users write, with the strings in force. */
export class CustomNumericFormatLocaleFactory implements NumericLocaleFactory {
  static getInstance(): CustomNumericFormatLocaleFactory {
    return (instance ??= new CustomNumericFormatLocaleFactory());
  }

  getNumericParseLocaleInfo(): NumericLocaleInfo {
    return FLocalization.getInstance().numericParseLocaleInfo();
  }

  getNumericDisplayLocaleInfo(): NumericLocaleInfo {
    return FLocalization.getInstance().numericDisplayLocaleInfo();
  }

  /**
   * Both sets of strings are passed whether or not a preferred locale is set, unlike for dates.
   * They are fetched at this moment, so create the section after customised strings are in place.
   */
  createFNumber(): FNumber {
    return new FNumber(this.getNumericParseLocaleInfo(), this.getNumericDisplayLocaleInfo());
  }
}

export default CustomNumericFormatLocaleFactory;
