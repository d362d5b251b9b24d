/*
 * Turns a plain decimal text into the finished text of a number, percentage, amount of money or
 * quantity with a unit. The value stays a text all the way, so no digit is lost to floating point.
 * The order of the steps matters: percents are scaled first, then a compact form is chosen, the
 * point is moved to suit it, and only then is the number rounded. The type decides which writer
 * puts the rounded text into its pattern. Compact forms are kept on the format object and reused
 * by later calls.
 */
import type { NumberFormat } from '../NumberFormat.ts';
import compactForms, { type ShortenedFormat } from './compactForms.ts';
import currencyTexts from './currencyTexts.ts';
import decimalText from './decimalText.ts';
import getFractionDigits from './getFractionDigits.ts';
import numberPattern from './numberPattern.ts';
import unitTexts from './unitTexts.ts';
import writeNumber from './writeNumber.ts';

/** Writes a plain decimal text in the way of a number format, with its currency or unit. */
function formatValue(format: NumberFormat, decimal: string, code?: string): string {
  const { oFormatOptions: options, oLocaleData } = format;
  // Moving the point first lets the compact form and the rounding count percents: "0.256" is
  // "25.6" from here on.
  const value = options.type === 'percent' ? decimalText.scale(decimal, 2) : decimal;
  const short = compactForms.isCompact(options) ? shorten(format, value, code) : undefined;
  // Rounding the logarithm gives a whole number of places, so the point moves exactly: for a
  // magnitude of 1000, "1234" becomes "1.234".
  const scaled = short ? decimalText.scale(value, -Math.round(Math.log10(short.magnitude))) : value;
  // The digits depend on the scaled value: with a precision of 2 and no digits given, "1.234" has
  // one integer digit and keeps at most one decimal.
  const shown = writeNumber.round(scaled, getFractionDigits(format, scaled, code, short), options);

  switch (options.type) {
    case 'currency':
      return writeAmount(format, shown, code, short);
    case 'percent':
      return writePercentage(format, shown, short);
    case 'unit': {
      const unit = options.showMeasure ? (code ?? '') : '';
      const patterns = oLocaleData.getUnitFormats()[unit];
      // The plural follows the rounded and scaled number, since that is what the reader sees.
      const category = oLocaleData.getPluralCategory(shown);
      return unitTexts.compose(patterns, writeScaled(format, shown, short), unit, category);
    }
    default:
      return writeScaled(format, shown, short);
  }
}

/** The compact form of a value. A format keeps the few that it has met. */
function shorten(format: NumberFormat, value: string, code?: string): ShortenedFormat | undefined {
  const { oFormatOptions, oLocaleData, _mShortForms: known } = format;
  const isInIndianForms = isIndian(format, code);
  const reference = format.getShortReference() ?? value;
  const exponent = compactForms.findExponent(reference, oFormatOptions);
  // Both kinds of form share one map, so the Indian ones are filed under the negated exponent, as
  // -5 beside 5.
  const key = isInIndianForms ? -exponent : exponent;

  // Asks for the key and not the value, because an undefined result is remembered, too.
  if (!known.has(key)) {
    known.set(
      key,
      compactForms.getShortenedFormat(oLocaleData, exponent, oFormatOptions, isInIndianForms),
    );
  }
  return known.get(key);
}

/** Rupees are counted in lakhs and crores where the locale has forms for them. */
function isIndian({ oLocaleData }: NumberFormat, code?: string): boolean {
  return (
    code === 'INR' &&
    oLocaleData.getCompactDecimalPattern('short-indian', '1000', 'other') !== undefined
  );
}

/** The number, with its scale word if it has one. */
function writeScaled(format: NumberFormat, shown: string, short?: ShortenedFormat): string {
  const { type, style, showScale } = format.oFormatOptions;
  const number = writeNumber.write(shown, format.oFormatOptions);
  // Without its scale word the number is still the scaled one: 1234 may be written as "1.2".
  if (!short || showScale === false) {
    return number;
  }
  const category = format.oLocaleData.getPluralCategory(shown);
  const own =
    category === 'other'
      ? short.formatString
      : format.getCompactPattern(type, style!, short.key, category);
  // Italian "mille" means its number by itself, and can't show a sign
  const hasPlace = own && (numberPattern.findPlaceholder(own) || !shown.startsWith('-'));

  return numberPattern.insertNumber(hasPlace ? own : short.formatString, number);
}

function writePercentage(format: NumberFormat, shown: string, short?: ShortenedFormat): string {
  const { pattern, percentSign, minusSign } = format.oFormatOptions;
  const isNegative = shown.startsWith('-');
  // The sign is taken off here and put before the whole text at the end, so it also precedes a
  // percent sign that leads the pattern.
  const number = writeScaled(format, isNegative ? shown.slice(1) : shown, short);
  const text = numberPattern
    .insertNumber(pattern!.split(';')[0]!, number)
    .replace('%', () => percentSign!);

  return isNegative ? minusSign + text : text;
}

function writeAmount(
  format: NumberFormat,
  shown: string,
  code = '',
  short?: ShortenedFormat,
): string {
  const { trailingCurrencyCode, minusSign, showMeasure } = format.oFormatOptions;
  // Looks at own properties only, so a code such as "constructor" finds nothing inherited; without
  // a symbol the code itself is shown.
  const hasSymbol = !trailingCurrencyCode && Object.hasOwn(format.mKnownCurrencySymbols, code);
  const symbol = (hasSymbol ? format.mKnownCurrencySymbols[code] : undefined) ?? code;
  const currency = showMeasure ? symbol : '';
  const pattern = getAmountPattern(format, shown, currency, isIndian(format, code), short);

  return currencyTexts.compose(
    currency ? pattern : currencyTexts.withoutCurrency(pattern),
    writeNumber.write(shown, format.oFormatOptions),
    currency,
    minusSign!,
    shown.startsWith('-'),
  );
}

function getAmountPattern(
  format: NumberFormat,
  shown: string,
  currency: string,
  isInIndianForms: boolean,
  short?: ShortenedFormat,
): string {
  const { style, trailingCurrencyCode, showScale, pattern } = format.oFormatOptions;

  // With the scale word left out, the standard pattern below serves, though the number is scaled.
  if (short && showScale !== false) {
    const compact = format.getCompactPattern(
      'currency',
      style!,
      short.key,
      format.oLocaleData.getPluralCategory(shown),
      trailingCurrencyCode,
      isInIndianForms,
      currency !== '',
      currency,
    );
    return compact ?? short.formatString;
  }
  // Where the currency needs a gap, "¤#,##0.00" gets a no-break space behind "¤".
  return currencyTexts.isAlphaNextToNumber(pattern!, currency)
    ? numberPattern.separateCurrency(pattern!)
    : pattern!;
}

export default formatValue;
