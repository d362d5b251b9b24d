import { DateDisplayLocaleInfoImpl } from '../defaultFormat/DateDisplayLocaleInfoImpl.ts';
import { DateParseLocaleInfoImpl } from '../defaultFormat/DateParseLocaleInfoImpl.ts';
import { NumericLocaleInfo } from '../defaultFormat/NumericLocaleInfo.ts';
import GlobalizationDateConstant from '../GlobalizationDateConstant.ts';
import GlobalizationNumericConstant from '../GlobalizationNumericConstant.ts';
import mondayFirst from '../locale/mondayFirst.ts';

type Texts = readonly string[];

/** Strings that are shown in place of the locale's. Days begin with Monday. */
export interface CustomizedLocaleInfo {
  dayStrings?: Texts;
  shortDayStrings?: Texts;
  monthStrings?: Texts;
  shortMonthStrings?: Texts;
  amPms?: Texts;
  /** The date separator and the time separator. */
  dateTimeStrings?: Texts;
  /** The decimal separator and the thousands separator. */
  numericStrings?: Texts;
}

let instance: FLocalization | undefined;

/**
 * The strings in force, and the records through which sections read them. They are those of the
 * locale at the last reset, under the customised ones (`KAW…`). Format codes are read with the
 * locale's own symbols (`IM…`), whatever is customised.
 */
export class FLocalization {
  KAWLongDay: Texts | undefined;
  KAWShortDay: Texts | undefined;
  KAWLongMonth: Texts | undefined;
  KAWShortMonth: Texts | undefined;
  KAWDateSeparator: string | undefined;
  KAWTimeSeparator: string | undefined;
  KAWThousandsSeparator: string | undefined;
  KAWDecimalSeparator: string | undefined;
  KAWCurrencySymbol: string | undefined;

  IMDateSeparator = '/';
  IMTimeSeparator = ':';
  _IMThousandsSeparator = ',';
  IMDecimalSeparator = '.';
  IMCurrencySymbol = '$';
  IMSABBREVDAYNAME1 = '';

  private own: Required<CustomizedLocaleInfo> = readLocale();
  private customized: CustomizedLocaleInfo = {};
  private _numericParseLocaleInfo: NumericLocaleInfo | null = null;
  private _numericDisplayLocaleInfo: NumericLocaleInfo | null = null;
  private _dateParseLocaleInfo: DateParseLocaleInfoImpl | null = null;
  private _dateDisplayLocaleInfo: DateDisplayLocaleInfoImpl | null = null;

  static getInstance(): FLocalization {
    return (instance ??= new FLocalization());
  }

  static resetInstance(): void {
    instance = new FLocalization();
  }

  constructor() {
    this._setDisplayLocaleInfo();
  }

  /** Customises the groups of strings that the record has; null returns to the present locale's. */
  setCustomizedLocaleInfo(info: CustomizedLocaleInfo | null): void {
    if (info) {
      this.customized = { ...this.customized, ...info };
    } else {
      this.own = readLocale();
      this.customized = {};
    }
    this._setDisplayLocaleInfo();
  }

  numericParseLocaleInfo(): NumericLocaleInfo {
    return (this._numericParseLocaleInfo ??= new NumericLocaleInfo(
      this._IMThousandsSeparator,
      this.IMDecimalSeparator,
      this.IMCurrencySymbol,
    ));
  }

  numericDisplayLocaleInfo(): NumericLocaleInfo {
    return (this._numericDisplayLocaleInfo ??= new NumericLocaleInfo(
      this.KAWThousandsSeparator || this._IMThousandsSeparator,
      this.KAWDecimalSeparator || this.IMDecimalSeparator,
      this.KAWCurrencySymbol || this.IMCurrencySymbol,
    ));
  }

  getDateParseLocaleInfo(): DateParseLocaleInfoImpl {
    if (!this._dateParseLocaleInfo) {
      this._dateParseLocaleInfo = new DateParseLocaleInfoImpl();
      this._dateParseLocaleInfo.IMDateSeparator(this.IMDateSeparator);
      this._dateParseLocaleInfo.IMTimeSeparator(this.IMTimeSeparator);
    }
    return this._dateParseLocaleInfo;
  }

  getDateDisplayLocaleInfo(): DateDisplayLocaleInfoImpl {
    return (this._dateDisplayLocaleInfo ??= describeDates(this.own, this.customized));
  }

  /** The text with plain spaces in place of no-break spaces. */
  replaceNBSP<Text extends string | null | undefined>(text: Text): Text | string {
    return text ? text.replaceAll('\u00a0', ' ') : text;
  }

  /** Brings the fields up to date. Formats that exist keep the records that they were built with. */
  private _setDisplayLocaleInfo(): void {
    const { own, customized } = this;
    [this.IMDateSeparator, this.IMTimeSeparator] = own.dateTimeStrings;
    [this.IMDecimalSeparator, this._IMThousandsSeparator] = own.numericStrings;
    [this.IMSABBREVDAYNAME1] = own.shortDayStrings;

    this.KAWLongDay = customized.dayStrings;
    this.KAWShortDay = customized.shortDayStrings;
    this.KAWLongMonth = customized.monthStrings;
    this.KAWShortMonth = customized.shortMonthStrings;
    [this.KAWDateSeparator, this.KAWTimeSeparator] = customized.dateTimeStrings ?? [];
    [this.KAWDecimalSeparator, this.KAWThousandsSeparator] = customized.numericStrings ?? [];

    this._numericParseLocaleInfo = null;
    this._numericDisplayLocaleInfo = null;
    this._dateParseLocaleInfo = null;
    this._dateDisplayLocaleInfo = null;
  }
}

function readLocale(): Required<CustomizedLocaleInfo> {
  const dates = GlobalizationDateConstant;
  const numbers = GlobalizationNumericConstant;
  return {
    dayStrings: mondayFirst(dates.getLongDay()) ?? [],
    shortDayStrings: mondayFirst(dates.getShortDay()) ?? [],
    monthStrings: dates.getLongMonth() ?? [],
    shortMonthStrings: dates.getShortMonth() ?? [],
    amPms: dates.getAmPmToken() ?? [],
    dateTimeStrings: [dates.getDateSeparator() ?? '/', dates.getTimeSeparator() ?? ':'],
    numericStrings: [
      numbers.getDisplayDecimalSeparator() ?? '.',
      numbers.getDisplayThousandSeparator() ?? ',',
    ],
  };
}

/** Later layers win, where their texts are not empty. */
function describeDates(...layers: CustomizedLocaleInfo[]): DateDisplayLocaleInfoImpl {
  const info = new DateDisplayLocaleInfoImpl();
  for (const strings of layers) {
    info.setNames('IMSDAYNAME', strings.dayStrings);
    info.setNames('IMSABBREVDAYNAME', strings.shortDayStrings);
    info.setNames('IMSMONTHNAME', strings.monthStrings);
    info.setNames('IMSABBREVMONTHNAME', strings.shortMonthStrings);
    info.IMAMTOKEN(strings.amPms?.[0] || undefined);
    info.IMPMTOKEN(strings.amPms?.[1] || undefined);
    info.IMDateSeparator(strings.dateTimeStrings?.[0] || undefined);
    info.IMTimeSeparator(strings.dateTimeStrings?.[1] || undefined);
  }
  return info;
}

export default FLocalization;
