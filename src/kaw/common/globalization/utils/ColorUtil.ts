/** Reads the colour numbers of format codes, whose three lowest bytes are red, green and blue. */
const ColorUtil = {
  convertToRGBObject(color: unknown): { r: number; g: number; b: number } | null {
    return isColor(color)
      ? { r: (color >> 16) & 255, g: (color >> 8) & 255, b: color & 255 }
      : null;
  },

  convertToHexString(color: unknown): string | null {
    return isColor(color) ? `#${(color & 0xffffff).toString(16).padStart(6, '0')}` : null;
  },
};

function isColor(value: unknown): value is number {
  return typeof value === 'number' && !Number.isNaN(value);
}

export default ColorUtil;
