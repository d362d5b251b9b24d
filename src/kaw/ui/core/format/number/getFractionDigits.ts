import type { NumberFormat } from '../NumberFormat.ts';
import compactForms, { type ShortenedFormat } from './compactForms.ts';
import decimalText from './decimalText.ts';
import type { FractionDigits } from './writeNumber.ts';

/**
 * What the caller has left open comes from the currency, or from the precision of the compact style,
 * which holds for numbers that need no shortening, too.
 */
function getFractionDigits(
  { oFormatOptions, oLocaleData, _oGivenDigits: given }: NumberFormat,
  scaled: string,
  code?: string,
  short?: ShortenedFormat,
): FractionDigits {
  const { type, precision = 2, customCurrencies } = oFormatOptions;
  let min = 0;
  let max = type === 'integer' ? 0 : 99;

  if (type === 'currency' && !short) {
    const currency = (code && customCurrencies?.[code]?.isoCode) ?? code ?? '';
    min = max = oLocaleData.getCurrencyDigits(currency);
  } else if (short || (type !== 'integer' && compactForms.isCompact(oFormatOptions))) {
    const [integer, fraction] = decimalText.split(scaled);
    // a small number keeps its digits, unless it shares the scale of greater ones
    const zeros = short ? 0 : fraction.search(/[1-9]|$/);
    max = Math.max(precision - (integer === '0' ? -zeros : integer.length), 0);
  }

  return given.max === undefined
    ? { min: given.min ?? min, max: Math.max(given.min ?? min, max) }
    : { min: Math.min(given.min ?? min, given.max), max: given.max };
}

export default getFractionDigits;
