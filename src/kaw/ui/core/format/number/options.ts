import assert from '../../../../base/assert.ts';
import type { PatternDigits } from './numberPattern.ts';
import type { RoundingModeOption } from './rounding.ts';

/** The kinds of number that a format is made for, and the options that tell how it writes them. */

export type NumberKind = 'integer' | 'float' | 'percent' | 'currency' | 'unit';

export interface CustomCurrency {
  symbol?: string;
  /** The currency whose symbol and decimals hold where there is no symbol. */
  isoCode?: string;
}

export interface NumberSymbols {
  groupingSeparator: string;
  decimalSeparator: string;
  plusSign: string;
  minusSign: string;
  percentSign: string;
}

export interface NumberFormatOptions extends Partial<PatternDigits>, Partial<NumberSymbols> {
  /** A number pattern of the locale data; its digits and groups count more than other options. */
  pattern?: string;
  /** A number with more digits is written as so many question marks. */
  maxIntegerDigits?: number;
  /** "short" (1.2K) or "long" (1.2 thousand); anything else is the standard form. */
  style?: string;
  /** All numbers take the scale that suits this one. */
  shortRefNumber?: number | string;
  /** false leaves the scale word of a compact form out. */
  showScale?: boolean;
  /** Significant digits of a compact form, unless fraction digits are given. */
  precision?: number;
  roundingMode?: RoundingModeOption;
  /** The value that the empty text stands for. */
  emptyString?: '' | 0 | null;
  /** Fills missing decimals with blanks of the width of a digit, so that columns are aligned. */
  decimalPadding?: number;
  /** Writes all decimals that a value has, even beyond `maxFractionDigits`. */
  preserveDecimals?: boolean;
  /** Has `parse` answer decimal texts, which keep every digit. */
  parseAsString?: boolean;
  /** Has `parse` check every group of digits, not only a lone one. */
  strictGroupingValidation?: boolean;
  /** false leaves the currency or unit out of the text. */
  showMeasure?: boolean;
  /** "standard" or "accounting", which puts negative amounts in brackets where that is usual. */
  currencyContext?: string;
  /**
   * A code behind the number shows the currency; false writes its symbol instead, where the locale
   * has it.
   */
  trailingCurrencyCode?: boolean;
  /** The currencies that the format knows, in place of the locale's. */
  customCurrencies?: Record<string, CustomCurrency>;
  type?: NumberKind;
}

const shared: NumberFormatOptions = { precision: 2 };

/** The options that count digits. */
const DIGITS = new Set([
  'minIntegerDigits',
  'maxIntegerDigits',
  'minFractionDigits',
  'maxFractionDigits',
  'groupingSize',
  'groupingBaseSize',
  'decimalPadding',
  'precision',
]);

/** More than any number needs, and few enough to be written out. */
const MOST_DIGITS = 1000;

const options = {
  defaults: {
    integer: { ...shared, type: 'integer' },
    float: { ...shared, type: 'float' },
    percent: { ...shared, type: 'percent' },
    currency: { ...shared, type: 'currency', style: 'standard', showMeasure: true },
    unit: { ...shared, type: 'unit', showMeasure: true },
  } satisfies Record<NumberKind, NumberFormatOptions>,

  /**
   * Annotations of services tell digits as texts, too. What is no number of digits counts as absent.
   */
  readDigits(option: unknown): number | undefined {
    const digits = Math.trunc(Number(option ?? Number.NaN));

    return digits >= 0 ? Math.min(digits, MOST_DIGITS) : undefined;
  },

  /** A fresh record; an absent value never takes the place of a present one. */
  merge(...sources: (NumberFormatOptions | undefined)[]): NumberFormatOptions {
    const result: Record<string, unknown> = {};

    for (const source of sources) {
      for (const [key, given] of Object.entries(source ?? {})) {
        const value = DIGITS.has(key) ? options.readDigits(given) : given;
        if (value !== undefined) {
          result[key] = value;
        }
      }
    }

    return result;
  },

  checkEmptyString(given: NumberFormatOptions): void {
    const { emptyString } = given;

    if (emptyString !== undefined) {
      assert(
        ['', 0, null].includes(emptyString) || Number.isNaN(emptyString),
        "The format option 'emptyString' must be either '', 0, null, or NaN",
      );
    }
  },

  /** Throws for a use of `decimalPadding` that makes no sense. */
  checkDecimalPadding(
    given: NumberFormatOptions | undefined,
    isAllowed = true,
    isCurrency = false,
  ): void {
    const { decimalPadding: padding, showMeasure, style } = given ?? {};

    if (padding === undefined) {
      return;
    }
    if (!isAllowed) {
      throw new Error(
        "Unsupported format option: 'decimalPadding' cannot be used with an integer or percent instance of kaw.ui.core.format.NumberFormat",
      );
    }
    if (isCurrency && padding !== 0 && showMeasure !== false) {
      throw new Error(
        "The format option 'decimalPadding' can only be used if the format option 'showMeasure' is set to false",
      );
    }
    if (padding < 1) {
      throw new Error("The format option 'decimalPadding' must have a value greater than 0");
    }
    if (style === 'short' || style === 'long') {
      throw new Error(
        "The format option 'decimalPadding' can only be used if the format option 'style' is not set to 'short' or 'long'",
      );
    }
  },
};

export default options;
