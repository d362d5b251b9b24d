/** Conversions between RGB and HSL, and the texts of colours in both. */

/** Channels from 0 to 255. */
export type Rgb = [red: number, green: number, blue: number];
/** Fractions of 1. */
export type Hsl = [hue: number, saturation: number, lightness: number];
export type ColorFormat = 'rgb' | 'rgba' | 'hsl' | 'hsla' | 'hex';

const ColorSpaces = {
  // `high` and `low` bound all three channels, which are read a third of a turn apart: (0, 1, 0.5)
  // gives high 1 and low 0, hence [255, 0, 0].
  hslToRgb(hue: number, saturation: number, lightness: number): Rgb {
    const high =
      lightness < 0.5
        ? lightness * (1 + saturation)
        : lightness + saturation - lightness * saturation;
    const low = 2 * lightness - high;
    // a half that has come out a hair short is still rounded up
    const channel = (turn: number) => Math.round(channelAt(hue + turn, low, high) * 255 + 1e-9);
    return [channel(1 / 3), channel(0), channel(-1 / 3)];
  },

  rgbToHsl(red: number, green: number, blue: number): Hsl {
    const [r, g, b] = [red / 255, green / 255, blue / 255];
    const max = Math.max(r, g, b);
    const min = Math.min(r, g, b);
    const lightness = (max + min) / 2;
    const spread = max - min;
    // A grey has no hue, and returning here also keeps the divisions by `spread` below from
    // dividing by zero.
    if (spread === 0) {
      return [0, 0, lightness];
    }

    const saturation = spread / (lightness > 0.5 ? 2 - max - min : max + min);
    // Starts with the case that blue is the largest channel; red is tested before green, so it
    // wins a tie.
    let sixths = (r - g) / spread + 4;
    if (max === r) {
      // Adding 6 keeps the hue from going negative: (255, 0, 128) gives about -0.5 + 6 = 5.5
      // sixths.
      sixths = (g - b) / spread + (g < b ? 6 : 0);
    } else if (max === g) {
      sixths = (b - r) / spread + 2;
    }
    return [sixths / 6, saturation, lightness];
  },

  rgbToString(rgb: Rgb, format?: ColorFormat, alpha = 1): string {
    switch (format) {
      case 'rgb':
        return `rgb(${rgb.map(Math.round)})`;
      case 'rgba':
        return `rgba(${rgb.map(Math.round)},${alpha})`;
      case 'hsl':
      case 'hsla':
        return ColorSpaces.hslToString(ColorSpaces.rgbToHsl(...rgb), format, alpha || 1);
      // Also serves calls without a format; the alpha is dropped here.
      default:
        return `#${rgb.map(toHexPair).join('')}`;
    }
  },

  hslToString(hsl: Hsl, format?: ColorFormat, alpha = 1): string {
    const parts = `${hsl[0] * 360},${hsl[1] * 100}%,${hsl[2] * 100}%`;
    switch (format) {
      case 'hsl':
        return `hsl(${parts})`;
      case 'hsla':
        return `hsla(${parts},${alpha})`;
      default:
        // Only formats that `rgbToString` writes itself get here, so the two methods never call
        // each other endlessly.
        return ColorSpaces.rgbToString(ColorSpaces.hslToRgb(...hsl), format, alpha);
    }
  },
};

function channelAt(hue: number, low: number, high: number): number {
  // Wraps the hue into one turn, so -1/3 reads as 2/3.
  const turn = hue - Math.floor(hue);
  if (turn < 1 / 6) {
    return low + (high - low) * 6 * turn;
  }
  if (turn < 1 / 2) {
    return high;
  }
  return turn < 2 / 3 ? low + (high - low) * (2 / 3 - turn) * 6 : low;
}

function toHexPair(channel: number): string {
  // Clamping keeps each channel at two digits: 300 becomes ff, 5 becomes 05.
  const byte = Math.min(Math.max(Math.round(channel), 0), 255);
  return byte.toString(16).padStart(2, '0');
}

export default ColorSpaces;
