import dateTokens from './dateTokens.ts';
import { FDate } from './FDate.ts';

/** The date section while a preferred viewing locale is set: abbreviated weekdays are shown whole. */
export class FDateForPVL extends FDate {
  override initializeTokenMap(): void {
    super.initializeTokenMap();
    this.mapTokens('d D', dateTokens.FDefaultDateD);
  }
}

export default FDateForPVL;
