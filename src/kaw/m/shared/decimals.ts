/** Keeps the residue of floating-point sums out of what users see. */
const MOST = 20;

const decimals = {
  /** The most decimals that one of the numbers has, also one that is written with an exponent. */
  countOf(...values: (number | string)[]): number {
    const counts = values.map((value) => {
      const [, fraction = '', exponent = 0] = /(?:\.(\d+))?(?:e([-+]?\d+))?$/i.exec(String(value))!;
      return fraction.length - Number(exponent);
    });
    return Math.min(Math.max(0, ...counts), MOST);
  },

  round(value: number, count: number): number {
    return Number(value.toFixed(count));
  },
};

export default decimals;
