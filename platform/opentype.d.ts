declare module 'opentype.js' {
  interface Font {
    unitsPerEm: number;
    ascender: number;
    descender: number;
    charToGlyph(character: string): { advanceWidth: number };
  }

  const opentype: { parse(data: ArrayBuffer): Font };
  export default opentype;
}
