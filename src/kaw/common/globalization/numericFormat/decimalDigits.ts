/** Rounds numbers and numeric texts to the digits that a section shows. */

export interface Digits {
  /** Never of a result that is zero. */
  negative: boolean;
  /** Without leading zeros, so empty below 1. */
  whole: string;
  /** Without trailing zeros. */
  fraction: string;
}

const PLAIN_DECIMAL = /^([+-]?)(\d*)(?:\.(\d*))?$/;

const decimalDigits = {
  /**
   * Rounds half away from zero. The midpoint is found by division, so that 1.005 gives 1.01 although
   * 1.005 × 100 is a little less than 100.5.
   */
  round(value: number, decimals: number): number {
    const magnitude = Math.abs(value);
    const factor = 10 ** decimals;
    const scaled = magnitude * factor;
    if (!(scaled <= Number.MAX_SAFE_INTEGER)) {
      // it has no digit that far down
      return value;
    }

    const floor = Math.floor(scaled);
    const roundsUp = floor !== scaled && magnitude >= (floor + 0.5) / factor;
    return (Math.sign(value) * (roundsUp ? floor + 1 : floor)) / factor;
  },

  ofNumber(value: number, decimals: number): Digits {
    const [whole, fraction = ''] = toPlainText(
      Math.abs(decimalDigits.round(value, decimals)),
    ).split('.');
    return toDigits(value < 0, whole, fraction);
  },

  /** A text in plain decimal notation keeps digits that no number could hold. */
  ofText(text: string, decimals: number): Digits {
    const match = PLAIN_DECIMAL.exec(text.trim());
    if (!match) {
      return decimalDigits.ofNumber(Number(text), decimals);
    }

    const [, sign, whole, fraction = ''] = match;
    const kept = BigInt(whole + fraction.slice(0, decimals).padEnd(decimals, '0'));
    const rounded = String(fraction.charAt(decimals) >= '5' ? kept + 1n : kept).padStart(
      decimals,
      '0',
    );
    const point = rounded.length - decimals;
    return toDigits(sign === '-', rounded.slice(0, point), rounded.slice(point));
  },
};

function toPlainText(magnitude: number): string {
  const [mantissa, exponentText] = String(magnitude).split('e');
  if (exponentText === undefined) {
    return mantissa;
  }
  const digits = mantissa.replace('.', '');
  const exponent = Number(exponentText);
  return exponent < 0
    ? `0.${'0'.repeat(-exponent - 1)}${digits}`
    : digits.padEnd(exponent + 1, '0');
}

function toDigits(negative: boolean, wholeText: string, fractionText: string): Digits {
  const whole = wholeText.replace(/^0+/, '');
  const fraction = fractionText.replace(/0+$/, '');
  return { negative: negative && (whole !== '' || fraction !== ''), whole, fraction };
}

export default decimalDigits;
