import assert from '../../../../base/assert.ts';
import decimalText from './decimalText.ts';

/** Rounds numbers and decimal texts, each exactly in decimal terms: 1.005 gives 1.01. */

/** Rounds a value to a whole number. */
export type RoundingFunction = <T extends number | string>(value: T) => T;
export type RoundingModeName =
  | 'FLOOR'
  | 'CEILING'
  | 'TOWARDS_ZERO'
  | 'AWAY_FROM_ZERO'
  | 'HALF_FLOOR'
  | 'HALF_CEILING'
  | 'HALF_TOWARDS_ZERO'
  | 'HALF_AWAY_FROM_ZERO';
/** A name in either letter case, or a function that rounds to a number of decimals itself. */
export type RoundingModeOption = string | ((value: any, maxFractionDigits: number) => any);

/**
 * Whether the whole part grows away from zero, for a value with decimals; `half` compares these
 * with one half.
 */
type Rule = (isNegative: boolean, half: number) => boolean;

const RoundingMode: Record<RoundingModeName, RoundingFunction> = {
  FLOOR: byRule((isNegative) => isNegative),
  CEILING: byRule((isNegative) => !isNegative),
  TOWARDS_ZERO: byRule(() => false),
  AWAY_FROM_ZERO: byRule(() => true),
  HALF_FLOOR: byRule((isNegative, half) => half > 0 || (half === 0 && isNegative)),
  HALF_CEILING: byRule((isNegative, half) => half > 0 || (half === 0 && !isNegative)),
  HALF_TOWARDS_ZERO: byRule((_, half) => half > 0),
  HALF_AWAY_FROM_ZERO: byRule((_, half) => half >= 0),
};

const rounding = {
  RoundingMode,

  /** Answers in the form in which the value came. */
  roundValue<T extends number | string>(
    value: T,
    maxFractionDigits: number | string,
    mode: RoundingModeOption = 'HALF_AWAY_FROM_ZERO',
  ): T {
    const digits = Math.trunc(Number(maxFractionDigits));
    const text = String(value);

    if (!/e/i.test(text)) {
      const point = text.indexOf('.');

      if (point < 0) {
        return value;
      }
      if (text.length - point - 1 <= digits) {
        return typeof value === 'string' ? decimalText.shift(value, 0, true)! : value;
      }
    }
    const ownMode = Object.values(RoundingMode).find((own) => own === mode);

    if (typeof mode === 'function' && !ownMode) {
      return mode(value, digits);
    }
    const round = ownMode ?? findMode(mode as string);
    const result = decimalText.shift(
      round(decimalText.shift(value, digits, true)!),
      -digits,
      true,
    )!;

    return result === '-0' ? ('0' as T) : result;
  },
};

function findMode(name: string): RoundingFunction {
  const mode = RoundingMode[name.toUpperCase() as RoundingModeName];

  assert(mode, `"${name}" is no rounding mode of kaw.ui.core.format.NumberFormat`);
  return mode ?? RoundingMode.HALF_AWAY_FROM_ZERO;
}

function byRule(rule: Rule): RoundingFunction {
  return (value) =>
    (typeof value === 'number' ? roundNumber(value, rule) : roundText(value, rule)) as typeof value;
}

function roundNumber(value: number, rule: Rule): number {
  const whole = Math.trunc(value);
  const fraction = Math.abs(value - whole);
  const grows = fraction > 0 && rule(value < 0, Math.sign(fraction - 0.5));

  return whole + (grows ? Math.sign(value) : 0);
}

function roundText(value: string, rule: Rule): string {
  const [whole, fraction = ''] = value.split('.') as [string, string?];
  if (!/[1-9]/.test(fraction)) {
    return whole;
  }
  const isNegative = value.startsWith('-');
  const half = Math.sign(Number(fraction[0]) - 5) || (/[1-9]/.test(fraction.slice(1)) ? 1 : 0);
  if (!rule(isNegative, half)) {
    return whole;
  }

  // "-0" has lost its sign as a number
  return whole === '-0' ? '-1' : decimalText.add(whole, isNegative ? -1 : 1);
}

export default rounding;
