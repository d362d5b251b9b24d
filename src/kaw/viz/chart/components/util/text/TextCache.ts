import type { FontValue } from './FontCss.ts';

/**
 * Measures by font and text. Texts come in runs of one font, so a font is only read from its parts, and
 * looked up, when it differs from the last one.
 */
export class TextCache<Font, Measure> {
  /** Of all fonts together. */
  size = 0;

  private readonly _fontOf: (parts: FontValue[]) => Font;
  private readonly _byFont = new Map<string, Map<string, Measure>>();
  private _last?: { parts: FontValue[]; font: Font; measures: Map<string, Measure> };

  constructor(fontOf: (parts: FontValue[]) => Font) {
    this._fontOf = fontOf;
  }

  get(text: unknown, parts: FontValue[], measure: (text: string, font: Font) => Measure): Measure {
    const content = String(text ?? '');
    const last = this._last;
    const { font, measures } = last && areSame(last.parts, parts) ? last : this._turnTo(parts);
    let value = measures.get(content);

    if (value === undefined) {
      measures.set(content, (value = measure(content, font)));
      this.size++;
    }
    return value;
  }

  clear(): void {
    this._byFont.clear();
    this._last = undefined;
    this.size = 0;
  }

  private _turnTo(parts: FontValue[]) {
    const font = this._fontOf(parts);
    const key = typeof font === 'string' ? font : JSON.stringify(font);
    const measures = this._byFont.get(key) ?? new Map<string, Measure>();

    this._byFont.set(key, measures);
    return (this._last = { parts, font, measures });
  }
}

export default TextCache;

function areSame(a: FontValue[], b: FontValue[]): boolean {
  return a.length === b.length && a.every((part, index) => part === b[index]);
}
