import Formatting from '../../../../base/i18n/Formatting.ts';
import { NumberFormat } from '../../../../ui/core/format/NumberFormat.ts';

let language = '';
let ownFormat: NumberFormat | undefined;

/**
 * The short form of a number from a thousand millions on, in the languages that call a million
 * millions a billion, as "1 Mrd.": "1B" is a thousand times as much to their readers.
 */
function formatBillions(value: number): string | undefined {
  const present = Formatting.getLanguageTag().toString();

  if (language !== present) {
    const format = NumberFormat.getFloatInstance({ style: 'short', maxFractionDigits: 8 });
    language = present;
    ownFormat = /\bb/i.test(format.format(1e12)) ? format : undefined;
  }
  return ownFormat?.format(value);
}

export default formatBillions;
