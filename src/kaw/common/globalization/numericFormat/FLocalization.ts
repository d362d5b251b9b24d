import { DateDisplayLocaleInfoImpl } from '../defaultFormat/DateDisplayLocaleInfoImpl.ts';
import { DateParseLocaleInfoImpl } from '../defaultFormat/DateParseLocaleInfoImpl.ts';
import { NumericDisplayLocaleInfoImpl } from '../defaultFormat/NumericDisplayLocaleInfoImpl.ts';
import { NumericParseLocaleInfoImpl } from '../defaultFormat/NumericParseLocaleInfoImpl.ts';
import dates from '../GlobalizationDateConstant.ts';
import numbers from '../GlobalizationNumericConstant.ts';
import mondayFirst from '../locale/mondayFirst.ts';

type Texts = readonly string[];

/** Texts by their position, from 1. Whatever the locale is, they are filed under "en". */
type Table = { en: Readonly<Record<number, string>> } | null;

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
let customized: CustomizedLocaleInfo = {};

/**
 * The strings in force, and the records through which sections read them. The tables hold those of
 * the locale at the last reset; the customised ones (`KAW…`) lie over them. The codes of numbers are
 * read with the same symbols everywhere, since one code serves pages of all languages.
 */
export class FLocalization {
  static _DayStrings: Table = null;
  static _shortDayStrings: Table = null;
  static _MonthStrings: Table = null;
  static _shortMonthStrings: Table = null;
  static _AmPms: Table = null;
  static _DateTimeStrings: Table = null;
  static _NumericStrings: Table = null;
  static _DateTimeCodes: Table = null;
  static _CurrencySymbol: Table = null;

  KAWLongDay: Texts | undefined;
  KAWShortDay: Texts | undefined;
  KAWLongMonth: Texts | undefined;
  KAWShortMonth: Texts | undefined;
  KAWDateSeparator: string | undefined;
  KAWTimeSeparator: string | undefined;
  KAWThousandsSeparator: string | undefined;
  KAWDecimalSeparator: string | undefined;
  KAWCurrencySymbol: string | undefined;

  IMDateSeparator = '';
  IMTimeSeparator = '';
  _IMThousandsSeparator = '';
  IMDecimalSeparator = '';
  IMCurrencySymbol = '';
  IMSABBREVDAYNAME1 = '';

  private _numericParseLocaleInfo: NumericParseLocaleInfoImpl | null = null;
  private _numericDisplayLocaleInfo: NumericDisplayLocaleInfoImpl | null = null;
  private _dateParseLocaleInfo: DateParseLocaleInfoImpl | null = null;
  private _dateDisplayLocaleInfo: DateDisplayLocaleInfoImpl | null = null;

  static getInstance(): FLocalization {
    if (!instance) {
      takeLocale();
    }
    return (instance ??= new FLocalization());
  }

  static resetInstance(): void {
    FLocalization._resetAllStaticVars();
    instance = undefined;
    FLocalization.getInstance();
  }

  static _resetAllStaticVars(): void {
    const own = FLocalization;

    own._DayStrings = own._shortDayStrings = own._MonthStrings = own._shortMonthStrings = null;
    own._AmPms = own._DateTimeStrings = own._NumericStrings = null;
    own._DateTimeCodes = own._CurrencySymbol = null;
    customized = {};
  }

  /** The English strings. */
  static _initStrings(): void {
    takeDays('en');
    takeMonthsAndDesignators('en');
    FLocalization._DateTimeStrings = toTable(['/', ':']);
    FLocalization._NumericStrings = toTable(['.', ',']);
    FLocalization._DateTimeCodes = toTable(['m', 's', 'h', 'M', 'D', 'Y']);
    FLocalization._CurrencySymbol = toTable(['$', '$']);
  }

  static _initializePvlDayStrings(): void {
    takeDays();
  }

  /** The names of the preferred viewing locale. */
  static _initializePvlDateStrings(): void {
    FLocalization._initializePvlDayStrings();
    takeMonthsAndDesignators();
  }

  /** The separators of the preferred viewing locale, with nothing customised. */
  static _initKAWGlobilizationStrings(): void {
    FLocalization._DateTimeStrings = toTable([dates.getDateSeparator(), dates.getTimeSeparator()]);
    FLocalization._NumericStrings = toTable([
      numbers.getDisplayDecimalSeparator(),
      numbers.getDisplayThousandSeparator(),
    ]);
    customized = {};
  }

  constructor() {
    this._setDisplayLocaleInfo();
  }

  /** Customises the groups of strings that the record has; null returns to the present locale's. */
  setCustomizedLocaleInfo(info: CustomizedLocaleInfo | null): void {
    if (!info) {
      takeLocale();
    }
    for (const [group, texts] of Object.entries(info ?? {})) {
      this._setCustomizedLocaleInfoByType(group, texts);
    }
    this._setDisplayLocaleInfo();
  }

  numericParseLocaleInfo(): NumericParseLocaleInfoImpl {
    return (this._numericParseLocaleInfo ??= new NumericParseLocaleInfoImpl(
      numbers.getParseThousandSeparator(),
      numbers.getParseDecimalSeparator(),
      this.IMCurrencySymbol,
    ));
  }

  numericDisplayLocaleInfo(): NumericDisplayLocaleInfoImpl {
    return (this._numericDisplayLocaleInfo ??= new NumericDisplayLocaleInfoImpl(
      this.KAWThousandsSeparator || this._IMThousandsSeparator,
      this.KAWDecimalSeparator || this.IMDecimalSeparator,
      this.KAWCurrencySymbol || this.IMCurrencySymbol,
      numbers.getDisplayMinusSign(),
      numbers.getDisplayGroupSize(),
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
    return (this._dateDisplayLocaleInfo ??= describeDates(ownStrings(), customized));
  }

  /** The text with plain spaces in place of no-break spaces. */
  replaceNBSP<Text extends string | null | undefined>(text: Text): Text | string {
    return text ? text.replaceAll('\u00a0', ' ') : text;
  }

  _setCustomizedLocaleInfoByType(group: string, texts: Texts | undefined): void {
    customized = { ...customized, [group]: texts };
  }

  /** Brings the fields up to date. Formats that exist keep the records that they were built with. */
  _setDisplayLocaleInfo(): void {
    const own = ownStrings();
    [this.IMDateSeparator, this.IMTimeSeparator] = own.dateTimeStrings;
    [this.IMDecimalSeparator, this._IMThousandsSeparator] = own.numericStrings;
    [this.IMSABBREVDAYNAME1] = own.shortDayStrings;
    [this.IMCurrencySymbol] = toTexts(FLocalization._CurrencySymbol);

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

function takeLocale(): void {
  FLocalization._initStrings();
  FLocalization._initializePvlDateStrings();
  FLocalization._initKAWGlobilizationStrings();
}

/** Here and below: without a locale, those of the fallback chain. */
function takeDays(locale?: string): void {
  FLocalization._DayStrings = toTable(mondayFirst(dates.getLongDay(locale)));
  FLocalization._shortDayStrings = toTable(mondayFirst(dates.getShortDay(locale)));
}

function takeMonthsAndDesignators(locale?: string): void {
  FLocalization._MonthStrings = toTable(dates.getLongMonth(locale));
  FLocalization._shortMonthStrings = toTable(dates.getShortMonth(locale));
  FLocalization._AmPms = toTable(dates.getAmPmToken(locale));
}

function ownStrings(): Required<CustomizedLocaleInfo> {
  return {
    dayStrings: toTexts(FLocalization._DayStrings),
    shortDayStrings: toTexts(FLocalization._shortDayStrings),
    monthStrings: toTexts(FLocalization._MonthStrings),
    shortMonthStrings: toTexts(FLocalization._shortMonthStrings),
    amPms: toTexts(FLocalization._AmPms),
    dateTimeStrings: toTexts(FLocalization._DateTimeStrings),
    numericStrings: toTexts(FLocalization._NumericStrings),
  };
}

function toTable(texts: readonly (string | null)[] | null): Table {
  return texts && { en: Object.fromEntries(texts.map((text, index) => [index + 1, text ?? ''])) };
}

function toTexts(table: Table): Texts {
  return Object.values(table?.en ?? {});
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
