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
export type RoundingModeOption = string | OwnRounding;
// biome-ignore lint/suspicious/noExplicitAny: a number or a decimal text, as its author expects it
type OwnRounding = (value: any, maxFractionDigits: number) => any;

/** Whether the kept digits grow away from zero; `half` compares the dropped ones with one half. */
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
  Object.entries(rules).map(([name, rule]) => [
    name,
    (value: number | string) => round(value, 0, rule),
  ]),
) as Record<RoundingModeName, RoundingFunction>;

const rounding = {
  RoundingMode,

  /** Answers in the form in which the value came. */
  roundValue<T extends number | string>(
    value: T,
    maxFractionDigits: number | string,
    mode?: RoundingModeOption,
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
    const rule = findRule(mode);

    return rule ? round(value, digits, rule) : (mode as OwnRounding)(value, digits);
  },

  /** Rounds a decimal text without exponent, plus sign and leading zeros. */
  roundPlain(value: string, maxFractionDigits: number, mode?: RoundingModeOption): string {
    const rule = findRule(mode);

    return rule
      ? applyRule(value, maxFractionDigits, rule)
      : (decimalText.toPlain((mode as OwnRounding)(value, maxFractionDigits)) ?? value);
  },
};

/** The rule of a name, or of a function of the table; nothing for a function of the caller's own. */
function findRule(mode: RoundingModeOption = 'HALF_AWAY_FROM_ZERO'): Rule | undefined {
  if (typeof mode === 'function') {
    const name = Object.keys(rules).find((key) => RoundingMode[key as RoundingModeName] === mode);
    return rules[name as RoundingModeName];
  }
  const name = mode.toUpperCase();
  const isKnown = Object.hasOwn(rules, name);

  assert(isKnown, () => `"${mode}" is no rounding mode of kaw.ui.core.format.NumberFormat`);
  return isKnown ? rules[name as RoundingModeName] : rules.HALF_AWAY_FROM_ZERO;
}

function round<T extends number | string>(value: T, digits: number, rule: Rule): T {
  const plain = decimalText.toPlain(value);
  if (plain === null) {
    return value;
  }
  const rounded = applyRule(plain, digits, rule);

  return (typeof value === 'number' ? Number(rounded) : rounded) as T;
}

function applyRule(value: string, digits: number, rule: Rule): string {
  const exact = decimalText.trimTrailingZeros(value, 0);
  const point = exact.indexOf('.');
  const end = point + 1 + digits;
  if (point < 0 || end >= exact.length) {
    return exact;
  }
  const dropped = exact.slice(end);
  const half = dropped === '5' ? 0 : dropped > '5' ? 1 : -1;
  const kept = exact.slice(0, digits > 0 ? end : point);
  const result = rule(exact.startsWith('-'), half) ? increment(kept) : kept;

  return result === '-0' ? '0' : decimalText.trimTrailingZeros(result, 0);
}

/** Adds one to the last digit and carries it on: "9.99" gives "10.00". */
function increment(value: string): string {
  let index = value.length - 1;
  while (value[index] === '9' || value[index] === '.') {
    index--;
  }
  const carried = value.slice(index + 1).replaceAll('9', '0');
  const digit = value[index] ?? '-';

  return digit === '-'
    ? `${value.slice(0, index + 1)}1${carried}`
    : value.slice(0, index) + (Number(digit) + 1) + carried;
}

export default rounding;
