/*
 * Converts colours between texts, channels and numbers, and calculates with the numbers. For a
 * calculation channelsOf unpacks the number, each channel is changed and cut to a whole number,
 * and RGBToNumber clamps it to 0 to 255 and packs it again. Parsed texts are cached.
 */
import Color from '../../../../../base/color/Color.ts';
import colorKeywords from '../../../../../base/color/colorKeywords.ts';
import Cache from './Cache.ts';

export type Rgb = [red: number, green: number, blue: number];

const WRITTEN = /^(#([\da-f]{3}){1,2}|(rgb|hsl)a? *\(.*\))$/;

/** Colours as texts, as channels, and as numbers 0xRRGGBB. */
const ColorUtil = {
  /** Nothing for what is no plain colour, such as "none" or the name of a gradient. */
  parse: Cache.func((text: string): Rgb | undefined => {
    // The cache hands the same array to each caller, so nobody may change it in place.
    const name = text.trim().toLowerCase();
    return WRITTEN.test(name) || colorKeywords.has(name) ? Color.parse(name).channels() : undefined;
  }),

  // The padding keeps leading zeros: 255 becomes #0000ff.
  numberToHexString: (color: number): string => `#${color.toString(16).padStart(6, '0')}`,

  hexStringToNumber(text: string | null | undefined): number {
    const digits = (text ?? '').replace(/^#/, '');
    const [red, green, blue] = [0, 2, 4].map(
      (start) => Number.parseInt(digits.slice(start, start + 2), 16) || 0,
    );
    return ColorUtil.RGBToNumber(red, green, blue);
  },

  numberToRGB: (color: number): string => `rgb(${channelsOf(color)})`,

  numberToRGBA: (color: number, alpha?: number): string =>
    `rgba(${channelsOf(color)},${alpha && alpha > 0 && alpha <= 1 ? alpha : 1})`,

  // Channels have to be whole numbers, as a fraction would spill into the channel below it.
  RGBToNumber: (...channels: Rgb): number =>
    channels.reduce((color, channel) => color * 256 + clamp(channel, 255), 0),

  getPercentageOfColor: (color: number, fraction: number): number =>
    eachChannel(color, (channel) => channel * clamp(fraction, 1)),

  // Both shares are cut down before they are added, so no channel carries into the next: 0xff0000
  // and 0x0000ff at 0.5 give 0x7f007f.
  getColorMix: (color: number, other: number, ratio: number): number =>
    ColorUtil.getPercentageOfColor(color, 1 - ratio) + ColorUtil.getPercentageOfColor(other, ratio),

  adjustBrightness: (color: number, amount: number): number =>
    eachChannel(color, (channel) => channel + amount),

  rgbMultiply(color: number, other: number): number {
    // A factor of 255 keeps the channel, 0 clears it.
    const factors = channelsOf(other);
    return eachChannel(color, (channel, index) => (channel * factors[index]) / 255);
  },
};

function channelsOf(color: number): Rgb {
  return [(color >> 16) & 255, (color >> 8) & 255, color & 255];
}

function eachChannel(color: number, change: (channel: number, index: number) => number): number {
  return ColorUtil.RGBToNumber(
    ...(channelsOf(color).map((channel, index) => Math.trunc(change(channel, index))) as Rgb),
  );
}

function clamp(value: number, max: number): number {
  return Math.min(Math.max(value, 0), max);
}

export default ColorUtil;
