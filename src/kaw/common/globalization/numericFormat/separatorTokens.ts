import type { DateParseLocaleInfoImpl } from '../defaultFormat/DateParseLocaleInfoImpl.ts';
import type { DateToken } from './dateTokens.ts';
import type { FDate } from './FDate.ts';

/**
 * The separators of date sections. The neutral sign and the locale's own stand for the separator in
 * force. Any other is meant as it is written, as in "yyyy-MM-dd" and "dd.mm.yyyy".
 */

export type SeparatorClass = new (
  parseInfo: DateParseLocaleInfoImpl | null,
  displayInfo: DateParseLocaleInfoImpl,
) => DateToken;

abstract class Separator implements DateToken {
  protected abstract readonly kind: 'IMDateSeparator' | 'IMTimeSeparator';
  /** The sign that stands for any locale's separator. */
  protected abstract readonly neutral: string | null;
  private readonly _parseInfo: DateParseLocaleInfoImpl | null;
  private readonly _displayInfo: DateParseLocaleInfoImpl;
  private _written = '';

  constructor(parseInfo: DateParseLocaleInfoImpl | null, displayInfo: DateParseLocaleInfoImpl) {
    this._parseInfo = parseInfo;
    this._displayInfo = displayInfo;
  }

  parse(_section: FDate, text: string): number {
    const signs = [this._parseInfo?.[this.kind](), this.neutral];

    this._written = signs.find((sign) => sign && text.startsWith(sign)) ?? '';
    return this._written.length;
  }

  display(): string {
    return this._displayInfo[this.kind]() || this._written;
  }
}

class FDateSep extends Separator {
  protected readonly kind = 'IMDateSeparator';
  protected readonly neutral: string | null = '/';
}

class FTimeSep extends Separator {
  protected readonly kind = 'IMTimeSeparator';
  protected readonly neutral = ':';
}

/** The codes of the default formats are written with the locale's own separator alone. */
class FDefaultDateSep extends FDateSep {
  protected override readonly neutral = null;
}

export default { Separator, FDateSep, FTimeSep, FDefaultDateSep };
