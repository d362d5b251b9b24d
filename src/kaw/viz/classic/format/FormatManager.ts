import SharedManager, { type Formatter } from '../../framework/common/format/FormatManager.ts';
import SharedFormat from '../../framework/common/format/XCFormat.ts';
import XCFormat from './XCFormat.ts';

/**
 * Formats what classic charts show. The application's formatter, the locale and the listeners are those
 * of all charts; only the default formatter is another.
 */
const FormatManager = {
  ...SharedManager,

  format<Value>(value: Value, pattern?: unknown): string | Value {
    const text = FormatManager.formatFunc().format(value, pattern);
    return text === XCFormat.DEFAULT_FORMATTED_VALUE
      ? XCFormat.format(value, pattern)
      : (text as string | Value);
  },

  /** Installs a formatter, if it is one, and answers the present one. */
  formatFunc(candidate?: Formatter | null): Formatter {
    const formatter = SharedManager.formatFunc(candidate);
    return formatter === SharedFormat ? XCFormat : formatter;
  },
};

export default FormatManager;
