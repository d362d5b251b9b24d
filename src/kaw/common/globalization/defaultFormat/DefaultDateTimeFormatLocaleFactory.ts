/*
 * Gives the code of a date with its time, and has the base fill in names, time separator and AM/PM
 * texts. With 'dateSeparator' unlisted, a customised date separator is not applied.
 */
import GlobalizationDateConstant from '../GlobalizationDateConstant.ts';
import {
  type DateTexts,
  DefaultDateFormatLocaleFactory,
} from './DefaultDateFormatLocaleFactory.ts';

/** The locale's format of a date with its time. */
export class DefaultDateTimeFormatLocaleFactory extends DefaultDateFormatLocaleFactory {
  protected override readonly texts: readonly DateTexts[] = ['names', 'clock'];

  override getDefaultDateFormat(): string {
    return GlobalizationDateConstant.getDefaultDateTimeFormat() ?? '';
  }
}

export default DefaultDateTimeFormatLocaleFactory;
