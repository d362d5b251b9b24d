import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { Opentype } from 'opentype.js';

export interface Font {
  /** Pixels. */
  size: number;
  /** 100 to 900, or a word. */
  weight: string;
}

export interface TextSize {
  width: number;
  /** Above and below the base line. */
  ascent: number;
  descent: number;
}

export const fontFiles = {
  regular: '@expo-google-fonts/open-sans/400Regular/OpenSans_400Regular.ttf',
  bold: '@expo-google-fonts/open-sans/700Bold/OpenSans_700Bold.ttf',
};

/** In font sizes. Every font has the same line, the one by which charts lay out their texts. */
const ascent = 0.95;
const descent = 0.25;

/** Text sizes of one real font, whatever family is asked for, or of a fixed width per character. */
export class TextSizes {
  private readonly characterWidth: number | undefined;

  constructor(characterWidth?: number) {
    this.characterWidth = characterWidth;
  }

  measure(text: string, { size, weight }: Font): TextSize {
    const line = { ascent: size * ascent, descent: size * descent };

    if (this.characterWidth !== undefined) {
      return { width: text.length * this.characterWidth, ...line };
    }

    const isBold = weight === 'bold' || weight === 'bolder' || Number(weight) >= 600;
    const metrics = loadFont(isBold ? 'bold' : 'regular');
    let width = 0;
    for (const character of text) {
      width += metrics.advance(character);
    }
    return { width: width * size, ...line };
  }
}

/** Measures of a font for the size of one pixel. */
interface Metrics {
  advance(character: string): number;
}

const fonts = new Map<string, Metrics>();

function loadFont(name: keyof typeof fontFiles): Metrics {
  let metrics = fonts.get(name);
  if (!metrics) {
    fonts.set(name, (metrics = readFont(fontFiles[name])));
  }
  return metrics;
}

function readFont(file: string): Metrics {
  // most uses never measure text, and the reader of fonts takes a while to load
  const require = createRequire(import.meta.url);
  const opentype: Opentype = require('opentype.js');
  const bytes = readFileSync(require.resolve(file));
  const font = opentype.parse(new Uint8Array(bytes).buffer);
  const advances = new Map<string, number>();

  return {
    advance(character) {
      let width = advances.get(character);
      if (width === undefined) {
        width = font.charToGlyph(character).advanceWidth / font.unitsPerEm;
        advances.set(character, width);
      }
      return width;
    },
  };
}
