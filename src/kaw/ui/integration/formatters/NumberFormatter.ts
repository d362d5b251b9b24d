/** Numbers for bindings of cards. */
import type { NumberFormat } from '../../core/format/NumberFormat.ts';
import type { NumberFormatOptions } from '../../core/format/number/options.ts';
import Utils from '../util/Utils.ts';

type Value = number | string;
type Rest = [options?: NumberFormatOptions | string, locale?: string];
/**
 * Completes a method name in `getFormat`: "Float" calls `getFloatInstance`. A new kind needs a
 * method of that pattern on the format module.
 */
type Kind = 'Currency' | 'Float' | 'Integer' | 'Percent' | 'Unit';

const NumberFormatter = {
  // The code goes to `format` with the amount, as in `format(12.5, 'EUR')`, and stays out of
  // `rest`, which holds only options and locale.
  currency: (amount: Value, code: string, ...rest: Rest) =>
    getFormat('Currency', rest).format(amount, code),
  float: (value: Value, ...rest: Rest) => getFormat('Float', rest).format(value),
  integer: (value: Value, ...rest: Rest) => getFormat('Integer', rest).format(value),
  percent: (value: Value, ...rest: Rest) => getFormat('Percent', rest).format(value),
  unit: (value: Value, unit: string, ...rest: Rest) => getFormat('Unit', rest).format(value, unit),
};

export default NumberFormatter;

/** Only a card that shows numbers pays for their formats. */
function getFormat(kind: Kind, rest: Rest): NumberFormat {
  // Loaded synchronously, because the formatters return their result in the same call.
  const formats = kaw.ui.requireSync('kaw/ui/core/format/NumberFormat');
  const { formatOptions, locale } = Utils.processFormatArguments(...rest);
  return formats[`get${kind}Instance`](formatOptions, locale);
}
