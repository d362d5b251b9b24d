import dateTokens, { type TokenReader } from './dateTokens.ts';
import { FDate } from './FDate.ts';

/** The date section while a preferred viewing locale is set: abbreviated weekdays are shown whole. */
export class FDateForPVL extends FDate {
  protected override initializeTokenMap(): Record<string, TokenReader> {
    return { ...super.initializeTokenMap(), dD: dateTokens.day };
  }
}

export default FDateForPVL;
