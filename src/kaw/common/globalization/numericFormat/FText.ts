/*
 * Parsing puts a marker in the mask for each "@" or "General", and display swaps the value's text
 * in for every marker, keeping the literal texts around them.
 */
import type { NumericLocaleInfo } from '../defaultFormat/NumericLocaleInfo.ts';
import { Section } from './Section.ts';

const VALUE = Symbol('value');

/** A section that shows its value as it is, where its code has "@" or "General". */
export class FText extends Section<typeof VALUE> {
  private readonly _displayInfo: NumericLocaleInfo;

  constructor(displayInfo: NumericLocaleInfo) {
    super();
    this._displayInfo = displayInfo;
  }

  parse(text: string): number {
    const length = /^(?:@|general)/i.exec(text)?.[0].length ?? 0;
    if (length > 0) {
      this.mask.push(VALUE);
    }
    return length;
  }

  display(value: unknown): string {
    // Only numbers take the locale's signs; a string such as "-1.5" stays unchanged.
    const text = typeof value === 'number' ? this.write(value) : String(value);
    return this.mask.map((entry) => (entry === VALUE ? text : entry)).join('');
  }

  private write(value: number): string {
    // Without bsign, -2.5 gives 2.5; replacing all hyphens also reaches the exponent's, as in
    // 1e-7.
    return String(this.bsign ? value : Math.abs(value))
      .replace('.', this._displayInfo.decimalSeparator())
      .replaceAll('-', this._displayInfo.minusSign());
  }
}

export default FText;
