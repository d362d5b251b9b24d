import assert from '../../../base/assert.ts';
import Formatting from '../../../base/i18n/Formatting.ts';
import Log from '../../../base/Log.ts';
import { Locale } from '../Locale.ts';
import { LocaleData } from '../LocaleData.ts';
import compactForms, {
  type CompactPatternRequest,
  type ShortenedFormat,
} from './number/compactForms.ts';
import currencyTexts from './number/currencyTexts.ts';
import decimalText from './number/decimalText.ts';
import formatValue from './number/formatValue.ts';
import getFractionDigits from './number/getFractionDigits.ts';
import grouping from './number/grouping.ts';
import numberPattern, { type PatternDigits } from './number/numberPattern.ts';
import formatOptions, { type NumberFormatOptions, type NumberKind } from './number/options.ts';
import parseText from './number/parseText.ts';
import rounding from './number/rounding.ts';
import type { FractionDigits } from './number/writeNumber.ts';

export type { NumberFormatOptions, NumberKind };

const COMPONENT = 'NumberFormat';

const anyDecimals = { minFractionDigits: 0, maxFractionDigits: 99 };

/** What holds in place of the digits of the locale's pattern; amounts follow their currency. */
const digitsOfKind: Record<NumberKind, NumberFormatOptions> = {
  integer: { minFractionDigits: 0, maxFractionDigits: 0, groupingEnabled: false },
  float: anyDecimals,
  percent: anyDecimals,
  currency: { minFractionDigits: undefined, maxFractionDigits: undefined },
  unit: anyDecimals,
};

/**
 * Writes numbers as texts of a locale and reads such texts. Instances come from the factories, one
 * for each kind of number, and never change.
 */
export class NumberFormat {
  declare oLocale: Locale;
  declare oLocaleData: LocaleData;
  /** As the caller passed them; what a `pattern` says has been written into them. */
  declare oOriginalFormatOptions: NumberFormatOptions | undefined;
  declare oFormatOptions: NumberFormatOptions;
  /** What the caller wants in place of the decimals that suit the currency or the compact form. */
  declare _oGivenDigits: Partial<FractionDigits>;
  /** Currency code → symbol. */
  declare mKnownCurrencySymbols: Record<string, string | undefined>;
  /** The currency codes that can be read, each under itself. */
  declare mKnownCurrencyCodes: Record<string, string>;
  /** The symbols that belong to more than one currency. */
  declare mDuplicatedSymbols: Record<string, boolean>;
  declare _rGrouping: RegExp | undefined;
  /** Power of ten, negative for Indian forms → how its values are shortened. */
  declare _mShortForms: Map<number, ShortenedFormat | undefined>;

  static readonly RoundingMode = rounding.RoundingMode;
  static readonly oDefaultIntegerFormat = formatOptions.defaults.integer;
  static readonly oDefaultFloatFormat = formatOptions.defaults.float;
  static readonly oDefaultPercentFormat = formatOptions.defaults.percent;
  static readonly oDefaultCurrencyFormat = formatOptions.defaults.currency;
  static readonly oDefaultUnitFormat = formatOptions.defaults.unit;

  static readonly add = decimalText.add;
  static readonly _shiftDecimalPoint = decimalText.shift;
  static readonly parseNumberPattern: (pattern: string) => PatternDigits = numberPattern.parse;
  static readonly checkDecimalPadding = formatOptions.checkDecimalPadding;
  static readonly _composeCurrencyResult = currencyTexts.compose;

  // Factories. Without a locale it is that of the format settings.

  static getInstance(options?: NumberFormatOptions | Locale, locale?: Locale): NumberFormat {
    return NumberFormat.getFloatInstance(options, locale);
  }

  static getFloatInstance(options?: NumberFormatOptions | Locale, locale?: Locale): NumberFormat {
    return create('float', options, locale);
  }

  static getIntegerInstance(options?: NumberFormatOptions | Locale, locale?: Locale): NumberFormat {
    return create('integer', options, locale);
  }

  static getPercentInstance(options?: NumberFormatOptions | Locale, locale?: Locale): NumberFormat {
    return create('percent', options, locale);
  }

  static getCurrencyInstance(
    options?: NumberFormatOptions | Locale,
    locale?: Locale,
  ): NumberFormat {
    const format = create('currency', options, locale);

    format.oFormatOptions.trailingCurrencyCode = format.showTrailingCurrencyCode();
    format._defineCustomCurrencySymbols();
    if (format.oFormatOptions.style === 'long') {
      format.oFormatOptions.style = 'short';
    }
    return format;
  }

  static getUnitInstance(options?: NumberFormatOptions | Locale, locale?: Locale): NumberFormat {
    return create('unit', options, locale);
  }

  /** An instance with its locale and the options of the caller, which are still to be resolved. */
  static createInstance(options?: NumberFormatOptions | Locale, locale?: Locale): NumberFormat {
    const format = new NumberFormat();
    const given = options instanceof Locale ? undefined : options;

    format.oLocale =
      (options instanceof Locale ? options : locale) ??
      (Locale._getCoreLocale(Formatting.getLanguageTag()) as Locale);
    format.oLocaleData = LocaleData.getInstance(format.oLocale);
    format.oOriginalFormatOptions = given;
    if (given) {
      if (given.pattern) {
        Object.assign(given, numberPattern.parse(given.pattern));
      }
      formatOptions.checkEmptyString(given);
    }
    return format;
  }

  // Formatting and parsing

  /**
   * The text of a number or decimal text, with its currency or unit where the kind has one. What is
   * no number gives the empty text, and an error in the log unless it is absent.
   */
  format(value: number | string | null | undefined, code?: string): string {
    const { emptyString } = this.oFormatOptions;
    if (value === null || value === undefined || value === '' || Object.is(value, emptyString)) {
      return '';
    }
    const decimal = decimalText.toPlain(typeof value === 'string' ? value.trim() : value);
    if (decimal === null) {
      Log.error(`format: "${value}" is no number`, undefined, COMPONENT);
      return '';
    }
    return formatValue(this, decimal, code);
  }

  /**
   * The value of a text: a number, or a decimal text with `parseAsString`. Currency and unit formats
   * answer a pair of value and code. A text that is no number gives NaN, undefined in place of a
   * decimal text, and null in place of a pair. Of several units or currencies with the same text, it is the one in
   * use; where that is another one, the text is no answer.
   */
  // biome-ignore lint/suspicious/noExplicitAny: a number, a text or a pair, by the options
  parse(text: string, usedUnit?: string): any {
    return parseText(this, String(text ?? ''), usedUnit);
  }

  /**
   * The number that people see for a value: without the decimals that its text leaves out, so that 99.9 yen are 100.
   * A compact text just tells how large its number is.
   */
  roundAsShown<T extends number | string>(value: T, code?: string): T {
    const { oFormatOptions: options } = this;
    const plain = decimalText.toPlain(value);
    if (plain === null || options.preserveDecimals || compactForms.isCompact(options)) {
      return value;
    }
    const { max } = getFractionDigits(this, plain, code);
    const isRounded = decimalText.split(plain)[1].length > max;
    return isRounded ? rounding.roundValue(value, max, options.roundingMode) : value;
  }

  /** The scale word of the reference number, as "K"; nothing for a number that isn't shortened. */
  getScale(): string | undefined {
    const reference = this.getShortReference();
    const options = { ...this.oFormatOptions, showMeasure: false };
    const short = reference === undefined ? undefined : this.getShortenedFormat(reference, options);

    return short?.formatString.replace(short.valueSubString, '').trim() || undefined;
  }

  /** The number whose scale all values take, if there is one. */
  getShortReference(): number | string | undefined {
    const { shortRefNumber } = this.oFormatOptions;

    return shortRefNumber !== undefined && decimalText.isDecimalText(String(shortRefNumber))
      ? shortRefNumber
      : undefined;
  }

  // Resolving of options

  /** What the locale says about a kind of number. */
  getLocaleFormatOptions(kind: NumberKind): NumberFormatOptions {
    const pattern = this.getLocalePattern(kind);
    const getSeparator = kind === 'currency' ? 'getAmountSeparator' : 'getNumberSymbol';

    return Object.assign(
      numberPattern.parse(pattern),
      {
        groupingSeparator: this.oLocaleData[getSeparator]('group'),
        decimalSeparator: this.oLocaleData[getSeparator]('decimal'),
        plusSign: this.oLocaleData.getNumberSymbol('plusSign'),
        minusSign: this.oLocaleData.getNumberSymbol('minusSign'),
        percentSign: this.oLocaleData.getNumberSymbol('percentSign'),
        pattern,
      },
      digitsOfKind[kind],
    );
  }

  private getLocalePattern(kind: NumberKind): string {
    if (kind === 'percent') {
      return this.oLocaleData.getPercentPattern();
    }
    if (kind !== 'currency') {
      return this.oLocaleData.getDecimalPattern();
    }
    const { style } = NumberFormat.oDefaultCurrencyFormat;
    const context = this.oOriginalFormatOptions?.currencyContext ?? style;
    const prefix = this.showTrailingCurrencyCode() ? 'kaw-' : '';
    const pattern = this.oLocaleData.getCurrencyPattern(prefix + context);

    assert(pattern, `"${context}" is no currency context of kaw.ui.core.format.NumberFormat`);
    return pattern ?? this.oLocaleData.getCurrencyPattern(prefix + style)!;
  }

  /** Whether a code behind the number shows the currency; else its symbol, in the locale's place. */
  showTrailingCurrencyCode(): boolean {
    return this.oOriginalFormatOptions?.trailingCurrencyCode ?? true;
  }

  _defineCustomCurrencySymbols(): void {
    const { customCurrencies } = this.oFormatOptions;
    const localeSymbols = this.oLocaleData.getCurrencySymbols();

    if (customCurrencies) {
      const codes = Object.keys(customCurrencies);
      this.mKnownCurrencySymbols = Object.fromEntries(
        Object.entries(customCurrencies).map(([code, { symbol, isoCode }]) => [
          code,
          symbol ?? (isoCode && localeSymbols[isoCode]),
        ]),
      );
      this.mKnownCurrencyCodes = Object.fromEntries(codes.map((code) => [code, code]));
    } else {
      this.mKnownCurrencySymbols = localeSymbols;
      this.mKnownCurrencyCodes = this.oLocaleData.getCustomCurrencyCodes();
    }
    this.mDuplicatedSymbols = findDuplicates(this.mKnownCurrencySymbols);
  }

  // Compact forms

  getShortenedFormat(
    value: number | string,
    options: NumberFormatOptions,
    isIndian = false,
  ): ShortenedFormat | undefined {
    if (!compactForms.isCompact(options)) {
      return undefined;
    }
    const exponent = compactForms.findExponent(value, options);

    return compactForms.getShortenedFormat(this.oLocaleData, exponent, options, isIndian);
  }

  getCompactPattern(...request: CompactPatternRequest): string | undefined {
    return compactForms.getCompactPattern(this.oLocaleData, request);
  }

  _checkGrouping(text: string, options: NumberFormatOptions, canHaveExponent = false): boolean {
    return grouping.check(text, options, canHaveExponent, () => {
      this._rGrouping ??= grouping.createStrictTest(options);
      return this._rGrouping;
    });
  }
}

function create(
  kind: NumberKind,
  options: NumberFormatOptions | Locale | undefined,
  locale: Locale | undefined,
): NumberFormat {
  const given = options instanceof Locale ? undefined : options;
  const allowsPadding = kind !== 'integer' && kind !== 'percent';
  NumberFormat.checkDecimalPadding(given, allowsPadding, kind === 'currency');

  const format = NumberFormat.createInstance(options, locale);
  format._mShortForms = new Map();
  format._oGivenDigits = {
    min: formatOptions.readDigits(given?.minFractionDigits),
    max: formatOptions.readDigits(given?.maxFractionDigits),
  };
  format.oFormatOptions = formatOptions.merge(
    formatOptions.defaults[kind],
    format.getLocaleFormatOptions(kind),
    given,
  );
  return format;
}

const duplicates = new WeakMap<object, Record<string, boolean>>();

/** Tells once for each map of symbols which of them can't be read back. */
function findDuplicates(symbols: Record<string, string | undefined>): Record<string, boolean> {
  const known = duplicates.get(symbols);
  if (known) {
    return known;
  }
  const seen = new Set<string>();
  const result: Record<string, boolean> = {};

  for (const symbol of Object.values(symbols)) {
    if (symbol && seen.has(symbol)) {
      result[symbol] = true;
      Log.error(
        `Symbol '${symbol}' is defined multiple times in custom currencies.`,
        undefined,
        COMPONENT,
      );
    }
    seen.add(symbol!);
  }
  duplicates.set(symbols, result);
  return result;
}

export default NumberFormat;
