import SharedFormat from '../../framework/common/format/XCFormat.ts';

/** The default formatter of classic charts. It shares all but one rule with that of the other charts. */
const XCFormat = {
  ...SharedFormat,

  /**
   * The text of a value, or the marker `DEFAULT_FORMATTED_VALUE` for a pattern that only the time axis
   * knows. With `convertDate` a date counts as its day number. A text without a pattern stays as it is.
   */
  format<Value>(value: Value, pattern?: unknown, convertDate = false): string | Value {
    const isPlainText = typeof value === 'string' && (pattern === null || pattern === undefined);
    return isPlainText ? value : SharedFormat.format(value, pattern, convertDate);
  },
};

export default XCFormat;
