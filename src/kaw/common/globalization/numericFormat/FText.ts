import { Section } from './Section.ts';

const VALUE = Symbol('value');

/** A section that shows its value as plain text, where its code has "@" or "General". */
export class FText extends Section<typeof VALUE> {
  parse(text: string): number {
    const length = /^(?:@|general)/i.exec(text)?.[0].length ?? 0;
    if (length > 0) {
      this.mask.push(VALUE);
    }
    return length;
  }

  display(value: unknown): string {
    const text = String(typeof value === 'number' && !this.bsign ? Math.abs(value) : value);
    return this.mask.map((entry) => (entry === VALUE ? text : entry)).join('');
  }
}

export default FText;
