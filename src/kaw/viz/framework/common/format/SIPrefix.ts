/** Chooses the SI prefix of a number: "k" for thousands, "m" for thousandths, and so on. */

/**
 * "standard" leaves one to three digits before the decimal point. "plainFractions" does so from 1
 * on; it gives no prefix from 0.01 up to 1, and below that allows as much as two leading zeros.
 */
export type PrefixRule = 'standard' | 'plainFractions';

export interface Prefix {
  /** Empty for the factor 1. */
  symbol: string;
  /** A number in the unit of the prefix. */
  scale(value: number): number;
}

const SYMBOLS = [
  'y',
  'z',
  'a',
  'f',
  'p',
  'n',
  'μ',
  'm',
  '',
  'k',
  'M',
  'G',
  'T',
  'P',
  'E',
  'Z',
  'Y',
];
const NONE = SYMBOLS.indexOf('');

const PREFIXES = SYMBOLS.map((symbol, index): Prefix => {
  const factor = Number(`1e${3 * Math.abs(index - NONE)}`);
  return { symbol, scale: (value) => (index > NONE ? value / factor : value * factor) };
});

const SIPrefix = {
  /** With a precision, the prefix is that of the number rounded to so many significant digits. */
  of(value: number, rule: PrefixRule = 'standard', precision?: number): Prefix {
    const magnitude = Math.abs(precision ? Number(value.toPrecision(precision)) : value);
    if (!magnitude) {
      return PREFIXES[NONE];
    }

    const digits = 1 + Math.floor(1e-12 + Math.log10(magnitude));
    const exponent = rule === 'plainFractions' && digits <= 0 ? digits + 1 : digits - 1;
    return PREFIXES[NONE + Math.max(-NONE, Math.min(NONE, Math.floor(exponent / 3)))];
  },
};

export default SIPrefix;
