import decimalText from '../../../../ui/core/format/number/decimalText.ts';

/** What is neither a number nor a decimal text, as "1,200.50", has no sum with others. */
const UNKNOWN = 'NaN';
const MISSING: readonly unknown[] = [undefined, null, ''];

/** Exact sums of amounts. One that is missing counts as nothing. */
const decimals = {
  UNKNOWN,

  sum(...amounts: readonly unknown[]): string {
    const plain = amounts
      .filter((amount) => !MISSING.includes(amount))
      .map((amount) => decimalText.toPlain(amount) ?? UNKNOWN);
    if (plain.includes(UNKNOWN)) {
      return UNKNOWN;
    }
    const places = Math.max(0, ...plain.map((text) => decimalText.split(text)[1].length));
    const total = plain.reduce((all, text) => all + BigInt(decimalText.scale(text, places)), 0n);
    return decimalText.shift(String(total), -places)!;
  },

  negate: (amount: string): string => {
    const plain = decimalText.toPlain(amount);
    return !plain ? UNKNOWN : plain.startsWith('-') ? plain.slice(1) : `-${plain}`;
  },

  isKnown: (sum: unknown): boolean => sum !== UNKNOWN,

  /** What a known sum becomes when one of its amounts changes. Else it has to be added up again. */
  adjust(sum = UNKNOWN, difference = UNKNOWN, isSubtracted = false): string | undefined {
    const adjusted = decimals.sum(sum, isSubtracted ? decimals.negate(difference) : difference);
    return decimals.isKnown(adjusted) ? adjusted : undefined;
  },

  /** Negative, zero or positive. */
  sign: (sum: string): number => (decimals.isKnown(sum) ? decimalText.compare(sum, '0') : 0),
};

export default decimals;
