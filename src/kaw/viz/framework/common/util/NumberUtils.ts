import TypeUtils from './TypeUtils.ts';

/** Sizes, parsing and the rounding to eight decimals that every number of a picture goes through. */

const NumberUtils = {
  /**
   * A size in pixels from a number, a text with a unit or a percentage. A bare number up to 1 is a
   * fraction of the total; the fallback serves where no number can be read.
   */
  getSizeValue(value: unknown, total: number, fallback = 0): number {
    if (!value) {
      return 0;
    }
    const text = String(value);
    const leading = Number.parseFloat(text);
    let size = fallback;
    let isAbsolute = false;

    if (!Number.isNaN(leading) && text.includes('%')) {
      size = Math.min(leading / 100, 1);
    } else if (!Number.isNaN(leading)) {
      size = Math.min(leading, total);
      isAbsolute = Number(text) !== leading;
    }
    return preciseSimple(size <= 1 && !isAbsolute ? Math.max(size, 0) * total : Math.max(size, 0));
  },

  /** Whether a cell holds nothing that can be drawn: neither a finite number nor the text of one. */
  isNoValue(value: unknown): boolean {
    return !TypeUtils.isNumeric(value);
  },

  isFloat(value: number): boolean {
    return Math.floor(value) !== value;
  },

  /** Rounds the mantissa and keeps the exponent. With the flag, a long mantissa is noise and gives 0. */
  precise(value: number, dropNoise?: boolean): number {
    const [mantissa, exponent] = String(value).split('e');

    if (exponent === undefined) {
      return preciseSimple(value);
    }
    return dropNoise && mantissa.length >= 8
      ? 0
      : Number(`${preciseSimple(Number(mantissa))}e${exponent}`);
  },

  preciseSimple,

  /** As `preciseSimple`, and faster, but it can differ in the last place. */
  round(value: number): number {
    return Math.round(value * 1e8) / 1e8;
  },

  /** Rounds every number inside a list or record in place. */
  preciseObject<T>(value: T): T {
    if (typeof value === 'number') {
      return preciseSimple(value) as T;
    }
    if (typeof value === 'object' && value !== null) {
      for (const key of Object.keys(value) as (keyof T)[]) {
        value[key] = NumberUtils.preciseObject(value[key]);
      }
    }
    return value;
  },

  /** The number that the value begins with; the fallback when there is none or it is negative. */
  getPositiveNumber<F>(
    value: unknown,
    fallback: F,
    parse: (text: string) => number = Number.parseFloat,
  ): number | F {
    const parsed = parse(String(value));
    return parsed >= 0 ? parsed : fallback;
  },

  getPositiveInt<F>(value: unknown, fallback: F): number | F {
    return NumberUtils.getPositiveNumber(value, fallback, (text) => Number.parseInt(text, 10));
  },

  /** The value, held between the smallest and the largest of the bounds. */
  valueInRange(value: number, bounds: readonly number[]): number {
    return Math.min(Math.max(value, Math.min(...bounds)), Math.max(...bounds));
  },

  getNumberAfterDecimalPoint(value: number): string {
    return String(value).split('.')[1] ?? '';
  },
};

/** The number rounded to eight decimals. */
function preciseSimple(value: number): number {
  if (Number.isInteger(value)) {
    // adding 0 turns a negative zero into a plain one, as the way through the text does
    return value + 0;
  }
  const units = Math.round(value * 1e8);
  // only the text is exact for a large number, and for one about halfway between two results
  const isClear = Math.abs(units) < 1e13 && Math.abs(value * 1e8 - units) < 0.49;
  return isClear ? units / 1e8 : Number(value.toFixed(8));
}

export default NumberUtils;
