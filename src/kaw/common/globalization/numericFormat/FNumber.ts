import type { NumericLocaleInfo } from '../defaultFormat/NumericLocaleInfo.ts';
import decimalDigits, { type Digits } from './decimalDigits.ts';
import { Section } from './Section.ts';

/** What a token shows; a digit placeholder only where the number has no digit for it. */
interface NumberToken {
  display: string;
}

const PLACEHOLDERS = new Map([
  ['0', '0'],
  ['?', ' '],
  ['#', ''],
]);

/**
 * A section that shows a number: digit placeholders, grouping, decimals, percent and currency.
 * Thousands separators after the last placeholder divide the number.
 */
export class FNumber extends Section<NumberToken> {
  static readonly tokens = '#?%0';

  readonly parseLocaleInfo: NumericLocaleInfo;
  readonly displayLocaleInfo: NumericLocaleInfo;
  /** The section's code; all that a section without placeholders shows. */
  format: string | undefined;
  /** The factor of the value. */
  scale = 1;
  /** Whether the whole digits are grouped in threes. */
  bcomma = false;
  /** The mask position of the first decimal token. */
  period = -1;
  /** The mask positions of the placeholders before the decimal token, and after it. */
  readonly mfore: number[] = [];
  readonly maft: number[] = [];

  constructor(parseLocaleInfo: NumericLocaleInfo, displayLocaleInfo: NumericLocaleInfo) {
    super();
    this.parseLocaleInfo = parseLocaleInfo;
    this.displayLocaleInfo = displayLocaleInfo;
  }

  parse(text: string): number {
    this.format ??= text;
    const [character] = text;

    if (PLACEHOLDERS.has(character)) {
      return this.parsePlaceholder(text);
    }
    if (character === this.parseLocaleInfo.decimalSeparator()) {
      return this.parseDecimalSeparator(text);
    }
    if (character === '%') {
      this.scale *= 100;
      this.mask.push({ display: '%' });
      return 1;
    }
    if (character === this.parseLocaleInfo.currencySymbol()) {
      this.mask.push({ display: this.displayLocaleInfo.currencySymbol() });
      return 1;
    }
    return 0;
  }

  override finish(): void {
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

    const { negative, whole, fraction } = this.toDigits(value);
    return (
      (negative && this.bsign ? '-' : '') + this.showWhole(whole) + this.showFraction(fraction)
    );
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

  private parsePlaceholder(text: string): number {
    const separator = this.parseLocaleInfo.thousandsSeparator();
    let length = 1;
    while (text.startsWith(separator, length)) {
      length += separator.length;
    }

    const count = (length - 1) / separator.length;
    if ((count === 1 && PLACEHOLDERS.has(text[length])) || (count > 1 && text[0] === '?')) {
      this.bcomma = true;
    } else if (count > 0) {
      this.scale /= count === 1 ? 1e3 : 1e6;
    }

    (this.period < 0 ? this.mfore : this.maft).push(this.mask.length);
    this.mask.push({ display: PLACEHOLDERS.get(text[0]) ?? '' });
    return length;
  }

  /** It is a token only before a placeholder or at the end. */
  private parseDecimalSeparator(text: string): number {
    if (text.length > 1 && !PLACEHOLDERS.has(text[1])) {
      return 0;
    }
    if (this.period < 0) {
      this.period = this.mask.length;
    }
    this.mask.push({ display: this.displayLocaleInfo.decimalSeparator() });
    return 1;
  }

  private hasPlaceholders(): boolean {
    return this.mfore.length + this.maft.length > 0;
  }

  private toDigits(value: number | string): Digits {
    const decimals = this.maft.length;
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
    const separator = this.bcomma ? this.displayLocaleInfo.thousandsSeparator() : '';
    let text = '';
    let shown = 0;
    const prepend = (digit: string): void => {
      if (digit) {
        text = digit + (shown > 0 && shown % 3 === 0 ? separator : '') + text;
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
