/**
 * Types for parsing a font and reading its glyphs' advance widths.
 */
declare module 'opentype.js' {
  interface Font {
    unitsPerEm: number;
    charToGlyph(character: string): { advanceWidth: number };
  }

  export interface Opentype {
    parse(data: ArrayBuffer): Font;
  }
}
