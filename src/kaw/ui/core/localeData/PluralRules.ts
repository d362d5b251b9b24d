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
    const [integer, fraction = ''] = decimal.replace(/^[-+]/, '').split('.') as [string, string?];
    const significant = fraction.replace(/0+$/, '');
    const operands: Operands = {
      i: integer,
      n: significant ? null : integer,
      v: String(fraction.length),
      w: String(significant.length),
      f: fraction || '0',
      t: significant || '0',
      // the exponent of a compact form: the number is taken as it is shown
      e: '0',
      c: '0',
    };
    const holds = (rule: Rule) => rule.some((all) => all.every((test) => test(operands)));

    return this.rules.find(([, rule]) => holds(rule))?.[0] ?? 'other';
  }
}

/** Digits by operand; null is a value that is no whole number and so equals none. */
type Operands = Record<string, string | null>;
type Condition = (operands: Operands) => boolean;
/** Alternatives, each a list of conditions that must all hold. */
type Rule = Condition[][];

function parseRule(rule: string): Rule {
  return rule.split(' or ').map((all) => all.split(' and ').map(parseCondition));
}

function parseCondition(text: string): Condition {
  const [, operand, modulo, relation, list] = /^(\w)(?: % (\d+))? (!?=) (.*)$/.exec(text.trim())!;
  const ranges = list!.split(',').map((range) => range.split('..').map(Number));

  return (operands) => {
    const digits = operands[operand!]!;
    const value = modulo ? Number(digits?.slice(-15)) % Number(modulo) : Number(digits);
    const isListed =
      digits !== null && ranges.some(([from, to = from]) => from! <= value && value <= to!);

    return isListed === (relation === '=');
  };
}

export default PluralRules;
