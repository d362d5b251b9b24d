import dateTokens from './dateTokens.ts';
import { type DateTokenClass, FDate } from './FDate.ts';
import separatorTokens from './separatorTokens.ts';

/**
 * The date section of a locale's default formats. Their codes have the locale's own separators, an
 * era, and "h" or "H" to choose the clock.
 */
export class FDefaultDate extends FDate {
  override initializeTokenMap(): void {
    super.initializeTokenMap();
    this.mapTokens('d D', dateTokens.FDefaultDateD);
    this.mapTokens('h H', dateTokens.FDefaultDateH);
    this.mapTokens('G', dateTokens.FDefaultDateG);
  }

  /** A locale's separator may begin with any character. */
  protected override tokenClassAt(text: string): DateTokenClass | undefined {
    const beginsWith = (sign: string | null | undefined) => sign && text.startsWith(sign);

    if (beginsWith(this._parseLocaleInfo?.IMDateSeparator())) {
      return separatorTokens.FDefaultDateSep;
    }
    return beginsWith(this._parseLocaleInfo?.IMTimeSeparator())
      ? separatorTokens.FTimeSep
      : super.tokenClassAt(text);
  }
}

export default FDefaultDate;
