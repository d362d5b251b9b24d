import type { NumericLocaleInfo } from '../defaultFormat/NumericLocaleInfo.ts';
import decimalDigits, { type Digits } from './decimalDigits.ts';
import numberTokens, {
  type ExponentToken,
  type NumberToken,
  type NumberTokenClass,
} from './numberTokens.ts';
import { Section } from './Section.ts';

/**
 * A section that shows a number: digit placeholders, grouping, decimals, percent and currency.
 * Thousands separators after the last placeholder divide the number.
 */
export class FNumber extends Section<NumberToken> {
  static readonly tokens = '#?%0';

  readonly parseLocaleInfo: NumericLocaleInfo;
  readonly displayLocaleInfo: NumericLocaleInfo;
  /** The decimal separator as the code writes it, and the thousands separator as it is shown. */
  readonly IMDecimalSeparator: string;
  readonly IMThousandsSeparator: string;
  /** The token classes by their character. */
  readonly _tok: Record<string, NumberTokenClass | undefined>;
  /** The section's code; all that a section without placeholders shows. */
  format: string | undefined;
  /** The factor of the value. */
  scale = 1;
  /** Whether the whole digits are grouped. */
  bcomma = false;
  /** The mask position of the first decimal token. */
  period = -1;
  /** The mask positions of the placeholders before the decimal token, and after it. */
  readonly mfore: number[] = [];
  readonly maft: number[] = [];
  /** Where the number is shown with a power of ten. */
  exponent: ExponentToken | undefined;
  /** The mask position of the currency token. */
  currencyIndex = -1;

  // The number that is being shown: its sign, and its digits before and after the separator.
  sign = '';
  numfore = '';
  numaft = '';

  constructor(parseLocaleInfo: NumericLocaleInfo, displayLocaleInfo: NumericLocaleInfo) {
    super();
    const currency = parseLocaleInfo.currencySymbol();

    this.parseLocaleInfo = parseLocaleInfo;
    this.displayLocaleInfo = displayLocaleInfo;
    this.IMDecimalSeparator = parseLocaleInfo.decimalSeparator();
    this.IMThousandsSeparator = displayLocaleInfo.thousandsSeparator();
    this._tok = {
      0: numberTokens.FNum0,
      '?': numberTokens.FNumQ,
      '#': numberTokens.FNumS,
      '%': numberTokens.FNumP,
      E: numberTokens.FExponent,
      e: numberTokens.FExponent,
      [this.IMDecimalSeparator]: numberTokens.FPeriod,
      ...(currency && { [currency]: numberTokens.FCurr }),
    };
  }

  parse(text: string): number {
    this.format ??= text;
    const token = this.createTokenFormatter(this._tok[text[0]]);
    const count = token?.parse(this, text) ?? 0;
    const position = this.mask.length;

    if (token && count !== 0) {
      this.mask.push(token);
    }
    if (count > 0 && position !== this.currencyIndex) {
      (this.period < 0 ? this.mfore : this.maft).push(position);
    }
    return Math.abs(count);
  }

  /** Null for a class that is not in the section's table. */
  createTokenFormatter(Token: NumberTokenClass | undefined): NumberToken | null {
    return Token && Object.values(this._tok).includes(Token)
      ? new Token(this.parseLocaleInfo, this.displayLocaleInfo)
      : null;
  }

  /**
   * The sign that a section for negative numbers brings, as in "#,##0;-#,##0", is written as others are.
   * In other sections a hyphen is text, as in "ID-0".
   */
  override finish(): void {
    const sign = this.bsign ? -1 : this.mask.indexOf('-');
    if (sign >= 0 && sign < (this.mfore[0] ?? 0)) {
      this.mask[sign] = this.displayLocaleInfo.minusSign();
    }
    if (!this.hasPlaceholders()) {
      this.format = this.textBetween(0, this.mask.length);
    }
  }

  /** Shows finite numbers and the texts that read as such. */
  display<Value>(value: Value): string | Value {
    if (
      (typeof value !== 'number' && typeof value !== 'string') ||
      !Number.isFinite(Number(value))
    ) {
      return value;
    }
    if (!this.hasPlaceholders()) {
      return this.format ?? '';
    }

    this.setNumber(value);
    return (
      (this.bsign ? this.sign : '') + this.showWhole(this.numfore) + this.showFraction(this.numaft)
    );
  }

  /** Scales and rounds the value to the digits that the section shows. */
  setNumber(value: number | string): void {
    const { negative, whole, fraction } = this.toDigits(value);

    this.sign = negative ? this.displayLocaleInfo.minusSign() : '';
    this.numfore = whole;
    this.numaft = fraction;
  }

  excel_round(value: number, digits: number): number {
    return decimalDigits.round(value, digits);
  }

  /** The part from the decimal token on. */
  protected showFraction(fraction: string): string {
    let text = '';
    let next = 0;
    for (let position = this.period; position >= 0 && position < this.mask.length; position++) {
      const digit = position === this.maft[next] ? fraction[next++] : undefined;
      text += digit ?? this.textAt(position);
    }
    return text;
  }

  private hasPlaceholders(): boolean {
    return this.mfore.length + this.maft.length > 0;
  }

  private toDigits(value: number | string): Digits {
    const decimals = this.maft.length;
    if (this.exponent) {
      const digits = Math.max(1, this.mfore.length);
      const rest = this.exponent.extract(Number(value) * this.scale, digits, decimals);
      return decimalDigits.ofNumber(rest, decimals);
    }
    if (typeof value === 'string' && this.scale === 1) {
      return decimalDigits.ofText(value, decimals);
    }

    // by way of a whole number 0.285 becomes 28.5 percent, and not 28.499…
    const detour = this.format?.endsWith('%') ? 10 ** (decimals + 3) : undefined;
    const scaled = detour
      ? (Number(value) * detour) / (detour / this.scale)
      : Number(value) * this.scale;
    return decimalDigits.ofNumber(scaled, decimals);
  }

  /** The part before the decimal token, which is filled from the right. */
  private showWhole(whole: string): string {
    const separator = this.bcomma ? this.IMThousandsSeparator : '';
    const size = this.displayLocaleInfo.groupSize();
    let text = '';
    let shown = 0;
    const prepend = (digit: string): void => {
      if (digit) {
        text = digit + (shown >= 3 && (shown - 3) % size === 0 ? separator : '') + text;
        shown++;
      }
    };

    let remaining = whole.length;
    let end = this.period < 0 ? this.mask.length : this.period;
    for (let index = this.mfore.length - 1; index >= 0; index--) {
      const position = this.mfore[index];
      text = this.textBetween(position + 1, end) + text;
      prepend(remaining > 0 ? whole[--remaining] : this.textAt(position));
      end = position;
    }
    while (remaining > 0) {
      prepend(whole[--remaining]);
    }
    return this.textBetween(0, end) + text;
  }

  private textBetween(start: number, end: number): string {
    let text = '';
    for (let position = start; position < end; position++) {
      text += this.textAt(position);
    }
    return text;
  }

  private textAt(position: number): string {
    const entry = this.mask[position];
    return typeof entry === 'string' ? entry : entry.display;
  }
}

export default FNumber;
