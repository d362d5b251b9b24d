/** Tells the values that the boolean format shows. */
const BooleanUtil = {
  isBooleanValue(value: unknown): boolean {
    return (
      typeof value === 'boolean' || (typeof value === 'string' && /^(?:true|false)$/i.test(value))
    );
  },
};

export default BooleanUtil;
