/*
 * Gives the code of the short date, and has the base fill in names and the date separator, which
 * follows customising. Time separator and AM/PM texts are left out.
 */
import GlobalizationDateConstant from '../GlobalizationDateConstant.ts';
import {
  type DateTexts,
  DefaultDateFormatLocaleFactory,
} from './DefaultDateFormatLocaleFactory.ts';

/** The locale's short date format. */
export class DefaultShortDateFormatLocaleFactory extends DefaultDateFormatLocaleFactory {
  protected override readonly texts: readonly DateTexts[] = ['names', 'dateSeparator'];

  override getDefaultDateFormat(): string {
    return GlobalizationDateConstant.getDefaultShorDateFormat();
  }
}

export default DefaultShortDateFormatLocaleFactory;
