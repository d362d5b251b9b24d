import dateTokens, { type DateToken, type TokenReader } from './dateTokens.ts';
import { FDate, type SeparatorKind } from './FDate.ts';

const KINDS: readonly SeparatorKind[] = ['IMDateSeparator', 'IMTimeSeparator'];

/**
 * The date section of a locale's default formats. Their codes have the locale's own separators, an
 * era, and "h" or "H" to choose the clock.
 */
export class FDefaultDate extends FDate {
  protected override initializeTokenMap(): Record<string, TokenReader> {
    return {
      ...super.initializeTokenMap(),
      dD: dateTokens.day,
      hH: dateTokens.hourByCase,
      G: dateTokens.era,
    };
  }

  protected override readSeparator(text: string): DateToken | undefined {
    for (const kind of KINDS) {
      const written = this._parseLocaleInfo?.[kind]();
      if (written && text.startsWith(written)) {
        return this.toSeparator(kind, written);
      }
    }
    return undefined;
  }
}

export default FDefaultDate;
