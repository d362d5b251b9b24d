/*
 * Builds the record of boolean words on first use and returns the same object until the preferred
 * viewing locale differs from the one it was built for.
 */
import GlobalizationBooleanConstant from '../GlobalizationBooleanConstant.ts';
import { GlobalizationPreference } from '../GlobalizationPreference.ts';
import { BooleanDisplayLocaleInfo } from './BooleanDisplayLocaleInfo.ts';

let instance: DefaultBooleanFormatLocaleFactory | undefined;

/** Keeps the words for true and false, for as long as the locale stays. */
export class DefaultBooleanFormatLocaleFactory {
  private _displayLocale: BooleanDisplayLocaleInfo | null = null;
  private locale: string | null = null;

  static getInstance(): DefaultBooleanFormatLocaleFactory {
    return (instance ??= new DefaultBooleanFormatLocaleFactory());
  }

  getBooleanDisplayLocaleInfo(): BooleanDisplayLocaleInfo {
    const locale = GlobalizationPreference.getInstance().pvl();
    // The record is tested too, since with no locale set both sides are null from the start and
    // nothing would be built. Whole locales are compared, so going from "de_DE" to "de_AT" builds
    // a new record with the same words.
    if (!this._displayLocale || locale !== this.locale) {
      const [trueText, falseText] = GlobalizationBooleanConstant.getBooleanStrings();
      this.locale = locale;
      this._displayLocale = new BooleanDisplayLocaleInfo();
      this._displayLocale.trueString(trueText);
      this._displayLocale.falseString(falseText);
    }
    return this._displayLocale;
  }
}

export default DefaultBooleanFormatLocaleFactory;
