/*
 * Formats amounts by the rules of a currency but leaves out the currency itself, which the panel
 * adds behind the amount.
 */
import { NumberFormat } from '../../../../ui/core/format/NumberFormat.ts';

const TAccountUtils = {
  /** The amount alone; empty where it is none. */
  formatCurrency(amount: unknown, currency: string, maxFractionDigits: number): string {
    const format = TAccountUtils._getCurrencyFormatter(maxFractionDigits);
    // The amount is handed over as text, even if it is a number.
    return format.format(String(amount), currency) || '';
  },

  _getCurrencyFormatter: (maxFractionDigits: number): NumberFormat =>
    NumberFormat.getCurrencyInstance({ showMeasure: false, maxFractionDigits }),
};

export default TAccountUtils;
