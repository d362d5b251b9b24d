import StringUtil from './StringUtil.ts';

/** Tells the values that are formatted as numbers. */
const NumberUtil = {
  /** Numbers and numeric texts. Dates and booleans convert to numbers too, but are none. */
  isNumericValue(value: unknown): boolean {
    return typeof value === 'number' || (typeof value === 'string' && StringUtil.isNumber(value));
  },
};

export default NumberUtil;
