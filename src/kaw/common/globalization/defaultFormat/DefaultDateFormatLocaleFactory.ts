/*
 * Supplies what a section of a default date or time format needs: the code, the symbols it is
 * written with and the texts that are shown. The parse record takes only the locale's own
 * separators, while the display record starts from the locale and then has the customised texts
 * laid over it. The list `texts` decides what is filled into either record, so a subclass changes
 * just that list and the code. createFDate hands both records to a new section.
 */
import GlobalizationDateConstant from '../GlobalizationDateConstant.ts';
import mondayFirst from '../locale/mondayFirst.ts';
import type { FDate } from '../numericFormat/FDate.ts';
import { FDefaultDate } from '../numericFormat/FDefaultDate.ts';
import { FLocalization } from '../numericFormat/FLocalization.ts';
import { DateDisplayLocaleInfoImpl } from './DateDisplayLocaleInfoImpl.ts';
import { DateParseLocaleInfoImpl } from './DateParseLocaleInfoImpl.ts';
import type { DateLocaleFactory } from './localeFactories.ts';

/** The kinds of text that a default format needs of its locale. */
export type DateTexts = 'names' | 'dateSeparator' | 'clock';

/**
 * The locale's long date format, and the base of its other default formats of dates and times. A
 * factory keeps its records, so they are those of the moment at which its format was built.
 */
export class DefaultDateFormatLocaleFactory implements DateLocaleFactory {
  /**
   * Read when a record is built, not in the constructor, so the list of a subclass is already in
   * place by then.
   */
  protected readonly texts: readonly DateTexts[] = ['names'];
  private _parseLocaleInfo: DateParseLocaleInfoImpl | null = null;
  private _displayLocaleInfo: DateDisplayLocaleInfoImpl | null = null;

  getDateParseLocaleInfo(): DateParseLocaleInfoImpl {
    return (this._parseLocaleInfo ??= this.getPredefinedDateParseLocaleString());
  }

  getDateDisplayLocaleInfo(): DateDisplayLocaleInfoImpl {
    if (!this._displayLocaleInfo) {
      this._displayLocaleInfo = this.getPredefinedDateDisplayLocaleString();
      // Has to follow the locale's values: a customised separator replaces the locale's, and where
      // there is none, the locale's stays.
      this.applyKAWDateTokensAndSeparators(this._displayLocaleInfo);
    }
    return this._displayLocaleInfo;
  }

  getDefaultDateFormat(): string {
    return GlobalizationDateConstant.getDefaultLongDateFormat() ?? '';
  }

  createFDate(): FDate {
    // Sections of one factory share its two records, so a change to a record reaches all of them.
    return new FDefaultDate(this.getDateParseLocaleInfo(), this.getDateDisplayLocaleInfo());
  }

  getPredefinedDateParseLocaleString(): DateParseLocaleInfoImpl {
    const info = new DateParseLocaleInfoImpl();
    this.setSeparators(
      info,
      GlobalizationDateConstant.getDateSeparator(),
      GlobalizationDateConstant.getTimeSeparator(),
    );
    return info;
  }

  getPredefinedDateDisplayLocaleString(): DateDisplayLocaleInfoImpl {
    const info = new DateDisplayLocaleInfoImpl();
    this.setSeparators(
      info,
      GlobalizationDateConstant.getDateSeparator(),
      GlobalizationDateConstant.getTimeSeparator(),
    );

    if (this.texts.includes('names')) {
      // The locale's day lists begin with Sunday and are turned to begin with Monday. The
      // customised lists are passed on unturned, so they have to begin with Monday already.
      info.setNames('IMSDAYNAME', mondayFirst(GlobalizationDateConstant.getLongDay()));
      info.setNames('IMSABBREVDAYNAME', mondayFirst(GlobalizationDateConstant.getShortDay()));
      info.setNames('IMSMONTHNAME', GlobalizationDateConstant.getLongMonth());
      info.setNames('IMSABBREVMONTHNAME', GlobalizationDateConstant.getShortMonth());
      // Takes the second of the era texts; a missing or empty one is passed as null.
      info.IMEraToken(GlobalizationDateConstant.getAbbrevEraString()?.[1] || null);
    }
    if (this.texts.includes('clock')) {
      const [am, pm] = GlobalizationDateConstant.getAmPmToken() ?? [];
      info.IMAMTOKEN(am);
      info.IMPMTOKEN(pm);
    }
    return info;
  }

  /** Lays the customised names and separators over those of the locale; never its designators. */
  applyKAWDateTokensAndSeparators(info: DateDisplayLocaleInfoImpl): void {
    const localization = FLocalization.getInstance();
    this.setSeparators(info, localization.KAWDateSeparator, localization.KAWTimeSeparator);

    if (this.texts.includes('names')) {
      info.setNames('IMSDAYNAME', localization.KAWLongDay);
      info.setNames('IMSABBREVDAYNAME', localization.KAWShortDay);
      info.setNames('IMSMONTHNAME', localization.KAWLongMonth);
      info.setNames('IMSABBREVMONTHNAME', localization.KAWShortMonth);
    }
  }

  /**
   * Skips a separator that is missing or empty, and one whose kind is not in `texts`. With 'names'
   * and 'dateSeparator' listed, "." and ":" set only the date separator ".".
   */
  private setSeparators(
    info: DateParseLocaleInfoImpl,
    date?: string | null,
    time?: string | null,
  ): void {
    if (date && this.texts.includes('dateSeparator')) {
      info.IMDateSeparator(date);
    }
    if (time && this.texts.includes('clock')) {
      info.IMTimeSeparator(time);
    }
  }
}

export default DefaultDateFormatLocaleFactory;
