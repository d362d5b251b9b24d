import decimalText from '../format/number/decimalText.ts';

/** The plural categories of a locale ("one", "few" … "other") and the rules that tell them. */
export class PluralRules {
  /** What a text of a category means that has no place for the number, as Arabic "two days". */
  static readonly impliedNumbers: Record<string, number> = { zero: 0, one: 1, two: 2 };

  readonly categories: readonly string[];
  private readonly rules: [category: string, rule: Rule][];

  /** Takes the rules in the form of the CLDR data, as "i % 10 = 1 and i % 100 != 11". */
  constructor(rules: Record<string, string>) {
    this.rules = Object.entries(rules).map(([category, rule]) => [category, parseRule(rule)]);
    this.categories = [...Object.keys(rules), 'other'];
  }

  /** The category of a number as it is written, with its trailing zeros: "1.0" is not "1". */
  select(decimal: string): string {
    const [integer, fraction] = decimalText.split(decimal);
    const significant = decimalText.split(decimalText.trimTrailingZeros(decimal, 0))[1];
    const operands: Operands = {
      i: toNumber(integer),
      n: significant ? Number.NaN : toNumber(integer),
      v: fraction.length,
      w: significant.length,
      f: toNumber(fraction),
      t: toNumber(significant),
      // the exponent of a compact form: the number is taken as it is shown
      e: 0,
      c: 0,
    };
    const holds = ([, rule]: [string, Rule]) =>
      rule.some((all) => all.every((test) => test(operands)));

    return this.rules.find(holds)?.[0] ?? 'other';
  }
}

/** Numbers by operand; NaN is a value that is no whole number and so equals none. */
type Operands = Record<string, number>;
type Condition = (operands: Operands) => boolean;
/** Alternatives, each a list of conditions that must all hold. */
type Rule = Condition[][];

/** Rules ask for the last digits, or for small numbers: a great one keeps its last digits only. */
function toNumber(digits: string): number {
  return Number(digits.length > 15 ? `1${digits.slice(-14)}` : digits);
}

function parseRule(rule: string): Rule {
  return rule.split(' or ').map((all) => all.split(' and ').map(parseCondition));
}

function parseCondition(text: string): Condition {
  const [, operand, modulo, relation, list] = /^(\w)(?: % (\d+))? (!?=) (.*)$/.exec(text.trim())!;
  const ranges = list!.split(',').map((range) => range.split('..').map(Number));
  const divisor = modulo ? Number(modulo) : Infinity;

  return (operands) => {
    const value = operands[operand!]! % divisor;
    const isListed = ranges.some(([from, to = from]) => from! <= value && value <= to!);

    return isListed === (relation === '=');
  };
}

export default PluralRules;
