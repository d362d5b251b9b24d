/*
 * Gives the code of the time, and has the base fill in just the time separator and the AM/PM
 * texts, without names or a date separator.
 */
import GlobalizationDateConstant from '../GlobalizationDateConstant.ts';
import {
  type DateTexts,
  DefaultDateFormatLocaleFactory,
} from './DefaultDateFormatLocaleFactory.ts';

/** The locale's time format. */
export class DefaultTimeFormatLocaleFactory extends DefaultDateFormatLocaleFactory {
  protected override readonly texts: readonly DateTexts[] = ['clock'];

  override getDefaultDateFormat(): string {
    return GlobalizationDateConstant.getDefaultTimeFormat() ?? '';
  }
}

export default DefaultTimeFormatLocaleFactory;
