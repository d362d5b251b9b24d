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
 * Whether the kept digits grow away from zero, where others than zeros are dropped; `half` compares
 * the dropped ones with one half.
 */
type Rule = (isNegative: boolean, half: number) => boolean;

const rules: Record<RoundingModeName, Rule> = {
  FLOOR: (isNegative) => isNegative,
  CEILING: (isNegative) => !isNegative,
  TOWARDS_ZERO: () => false,
  AWAY_FROM_ZERO: () => true,
  HALF_FLOOR: (isNegative, half) => half > 0 || (half === 0 && isNegative),
  HALF_CEILING: (isNegative, half) => half > 0 || (half === 0 && !isNegative),
  HALF_TOWARDS_ZERO: (_, half) => half > 0,
  HALF_AWAY_FROM_ZERO: (_, half) => half >= 0,
};

const RoundingMode = Object.fromEntries(
  Object.entries(rules).map(([name, rule]) => [name, (value: any) => round(value, 0, rule)]),
) as Record<RoundingModeName, RoundingFunction>;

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
    const name = typeof mode === 'string' ? mode.toUpperCase() : findName(mode);

    return name === undefined
      ? (mode as (value: T, digits: number) => T)(value, digits)
      : round(value, digits, findRule(name));
  },
};

/** The functions of the table can stand for their names. */
function findName(mode: unknown): string | undefined {
  return Object.entries(RoundingMode).find(([, own]) => own === mode)?.[0];
}

function findRule(name: string): Rule {
  const rule = rules[name as RoundingModeName];

  if (!rule) {
    assert(false, `"${name}" is no rounding mode of kaw.ui.core.format.NumberFormat`);
  }
  return rule ?? rules.HALF_AWAY_FROM_ZERO;
}

function round<T extends number | string>(value: T, digits: number, rule: Rule): T {
  if (typeof value === 'string') {
    return roundText(decimalText.toPlain(value), digits, rule) as T;
  }
  const shifted = decimalText.shift(value as number, digits)!;

  return decimalText.shift(roundNumber(shifted, rule), -digits) as T;
}

function roundNumber(value: number, rule: Rule): number {
  const whole = Math.trunc(value);
  const fraction = Math.abs(value - whole);
  const grows = fraction > 0 && rule(value < 0, Math.sign(fraction - 0.5));

  return whole + (grows ? Math.sign(value) : 0);
}

function roundText(value: string, digits: number, rule: Rule): string {
  const point = value.indexOf('.');
  const end = point + 1 + digits;
  if (point < 0 || end >= value.length) {
    return value;
  }
  const kept = value.slice(0, digits > 0 ? end : point);
  const first = value.charCodeAt(end) - 53;
  const hasMore = /[1-9]/.test(value.slice(end + 1));
  const half = Math.sign(first) || (hasMore ? 1 : 0);
  const isExact = first === -5 && !hasMore;
  const result = !isExact && rule(value.startsWith('-'), half) ? increment(kept) : kept;

  return result === '-0' ? '0' : decimalText.trimTrailingZeros(result, 0);
}

/** Adds one to the last digit and carries it on: "9.99" gives "10.00". */
function increment(value: string): string {
  let zeros = '';

  for (let index = value.length - 1; index >= 0; index--) {
    const character = value[index]!;

    if (character === '.') {
      zeros = `.${zeros}`;
    } else if (character === '9') {
      zeros = `0${zeros}`;
    } else if (character === '-') {
      return `-1${zeros}`;
    } else {
      return value.slice(0, index) + (Number(character) + 1) + zeros;
    }
  }

  return `1${zeros}`;
}

export default rounding;
