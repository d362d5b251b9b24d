/** A colour as channels and alpha, read from any form that chart properties give it in. */
import ColorSpaces, { type Hsl, type Rgb } from './ColorSpaces.ts';
import colorKeywords from './colorKeywords.ts';

export interface Channels {
  r: number;
  g: number;
  b: number;
  a?: number;
}

/** A CSS text, channels, or an object that converts itself to channels. */
export type ColorSource = string | Channels | { rgb(): Channels };

const black: Rgb = [0, 0, 0];

export class Color {
  readonly r: number;
  readonly g: number;
  readonly b: number;
  readonly a: number;
  /** Whether the text shows the alpha even when the colour is opaque. */
  private readonly isAlphaGiven: boolean;

  constructor([r, g, b]: Readonly<Rgb>, alpha = 1, isAlphaGiven = false) {
    this.r = r;
    this.g = g;
    this.b = b;
    this.a = alpha;
    this.isAlphaGiven = isAlphaGiven;
  }

  /** What is no colour reads as black. An alpha in the text wins over the given one; 0 is none. */
  static parse(source: ColorSource | null | undefined, alpha?: number): Color {
    const [channels, ownAlpha] = read(source);
    const isValid = channels.every(Number.isFinite);
    return new Color(isValid ? channels : black, ownAlpha ?? (alpha || 1), Boolean(alpha));
  }

  channels(): Rgb {
    return [this.r, this.g, this.b];
  }

  /** The colour with saturation and lightness moved by fractions of their whole range. */
  shifted({ saturation = 0, lightness = 0 }): Color {
    const hsl = ColorSpaces.rgbToHsl(this.r, this.g, this.b);
    const rgb = ColorSpaces.hslToRgb(
      hsl[0],
      clamp(hsl[1] + saturation, 1),
      clamp(hsl[2] + lightness, 1),
    );
    return new Color(rgb, this.a, this.isAlphaGiven);
  }

  toHex(): string {
    return ColorSpaces.rgbToString(this.channels());
  }

  toString(): string {
    const showsAlpha = this.a < 1 || (this.a === 1 && this.isAlphaGiven);
    return showsAlpha ? `rgba(${this.channels()},${this.a})` : this.toHex();
  }
}

type Reading = [channels: Readonly<Rgb>, alpha?: number];

function read(source: ColorSource | null | undefined): Reading {
  if (typeof source === 'string') {
    return readText(source.trim().toLowerCase());
  }
  if (typeof source !== 'object' || source === null) {
    return [black];
  }
  const { r, g, b, a } = 'rgb' in source ? source.rgb() : source;
  return [[r, g, b], a];
}

function readText(text: string): Reading {
  const [, space, list] = /^(rgb|hsl)a? *\(([^)]*)\)/.exec(text) ?? [];
  if (!space) {
    return [text.startsWith('#') ? readHex(text.slice(1)) : (colorKeywords.get(text) ?? black)];
  }

  const [first = '', second = '', third = '', fourth] = list.split(',');
  const channels: Rgb =
    space === 'hsl'
      ? ColorSpaces.hslToRgb(...readHsl(first, second, third))
      : [readChannel(first), readChannel(second), readChannel(third)];
  const alpha = Number.parseFloat(fourth);
  return [channels, Number.isNaN(alpha) ? undefined : alpha];
}

function readHex(digits: string): Rgb {
  if (!/^([\da-f]{3}){1,2}$/.test(digits)) {
    return black;
  }
  const value = Number.parseInt(digits.length === 3 ? digits.replace(/./g, '$&$&') : digits, 16);
  return [value >> 16, (value >> 8) & 255, value & 255];
}

function readHsl(hue: string, saturation: string, lightness: string): Hsl {
  const fraction = (percent: string) => clamp(Number.parseFloat(percent) / 100, 1);
  return [Number.parseFloat(hue) / 360, fraction(saturation), fraction(lightness)];
}

function readChannel(text: string): number {
  const number = Number.parseFloat(text);
  return Math.round(clamp(text.includes('%') ? (number * 255) / 100 : number, 255));
}

function clamp(value: number, max: number): number {
  return Math.min(Math.max(value, 0), max);
}

export default Color;
