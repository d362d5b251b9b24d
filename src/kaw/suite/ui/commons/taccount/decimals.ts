import decimalText from '../../../../ui/core/format/number/decimalText.ts';

/** Exact sums of amounts, which are numbers or decimal texts. What is neither counts as nothing. */
const decimals = {
  sum(...amounts: readonly unknown[]): string {
    const plain = amounts.map((amount) => decimalText.toPlain(amount) ?? '0');
    const places = Math.max(0, ...plain.map((text) => decimalText.split(text)[1].length));
    const total = plain.reduce((all, text) => all + BigInt(decimalText.scale(text, places)), 0n);
    return decimalText.shift(String(total), -places)!;
  },

  negate: (amount: string): string => {
    const plain = decimalText.toPlain(amount) ?? '0';
    return plain.startsWith('-') ? plain.slice(1) : `-${plain}`;
  },

  /** What a known sum becomes when one of its amounts changes. Else it has to be added up again. */
  adjust: (sum: string | undefined, difference: string | undefined, isSubtracted: boolean) =>
    sum === undefined || difference === undefined
      ? undefined
      : decimals.sum(sum, isSubtracted ? decimals.negate(difference) : difference),

  /** Negative, zero or positive. */
  sign: (amount: string): number => decimalText.compare(amount, '0'),
};

export default decimals;
