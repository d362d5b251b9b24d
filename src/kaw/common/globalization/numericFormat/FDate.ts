import type { DateDisplayLocaleInfoImpl } from '../defaultFormat/DateDisplayLocaleInfoImpl.ts';
import type { DateParseLocaleInfoImpl } from '../defaultFormat/DateParseLocaleInfoImpl.ts';
import dateTokens, { type DateToken, type TokenReader } from './dateTokens.ts';
import { Moment } from './Moment.ts';
import { Section } from './Section.ts';

export type SeparatorKind = 'IMDateSeparator' | 'IMTimeSeparator';

/** How each kind of separator is written in a code, and its sign that stands for any locale's. */
const SEPARATORS: readonly [SeparatorKind, written: RegExp, neutral: string][] = [
  ['IMDateSeparator', /^(?:[/-]|\.[MDY])/, '/'],
  ['IMTimeSeparator', /^(?::|\.[mhs])/, ':'],
];

/** A section that shows a point in time: a serial day number, a date or a calendar date. */
export class FDate extends Section<DateToken> {
  readonly _parseLocaleInfo: DateParseLocaleInfoImpl | null;
  readonly _displayLocaleInfo: DateDisplayLocaleInfoImpl;
  /** The readers of the tokens, by their first character. */
  readonly tok: ReadonlyMap<string, TokenReader>;
  override condnum = Number.NEGATIVE_INFINITY;
  /** The 24-hour clock holds until an AM/PM token is read. */
  miltime = true;
  /** How many hour tokens there are. */
  HNum = 0;
  /** The most decimals that a seconds token has. */
  ms = 0;

  constructor(
    parseLocaleInfo: DateParseLocaleInfoImpl | null,
    displayLocaleInfo: DateDisplayLocaleInfoImpl,
  ) {
    super();
    this._parseLocaleInfo = parseLocaleInfo;
    this._displayLocaleInfo = displayLocaleInfo;
    this.tok = new Map(
      Object.entries(this.initializeTokenMap()).flatMap(([letters, read]) =>
        [...letters].map((letter) => [letter, read] as const),
      ),
    );
  }

  parse(text: string): number {
    const token = this.readSeparator(text) ?? this.tok.get(text[0])?.(this, text);
    if (token) {
      this.mask.push(token);
    }
    return token?.length ?? 0;
  }

  display<Value>(value: Value): string | Value {
    const moment = Moment.of(value, this.ms > 0);
    return moment
      ? this.mask
          .map((entry) => (typeof entry === 'string' ? entry : entry.display(moment)))
          .join('')
      : value;
  }

  /** The last token so far that passes a test. */
  lastToken(test: (token: DateToken) => boolean): DateToken | undefined {
    return this.mask.findLast(
      (entry): entry is DateToken => typeof entry !== 'string' && test(entry),
    );
  }

  /** The letters that begin a token → its reader. */
  protected initializeTokenMap(): Record<string, TokenReader> {
    return {
      yY: dateTokens.year,
      mM: dateTokens.monthOrMinute,
      dD: dateTokens.dayWithoutStop,
      hH: dateTokens.hour,
      sS: dateTokens.second,
      aA: dateTokens.amPm,
      '[': dateTokens.elapsed,
    };
  }

  /**
   * The neutral sign and the locale's own stand for the separator in force. Any other is meant as
   * it is written, as in "yyyy-MM-dd" and "dd.mm.yyyy".
   */
  protected readSeparator(text: string): DateToken | undefined {
    const [kind, , neutral] = SEPARATORS.find(([, written]) => written.test(text)) ?? [];
    const [sign] = text;
    return kind && (sign === neutral || sign === this._parseLocaleInfo?.[kind]())
      ? this.toSeparator(kind, sign)
      : undefined;
  }

  protected toSeparator(kind: SeparatorKind, written: string): DateToken {
    const shown = this._displayLocaleInfo[kind]() || written;
    return { length: written.length, field: 'separator', display: () => shown };
  }
}

export default FDate;
