/** Widths as tables and columns take them. */
import library from '../library.ts';

const widths = {
  /** The pixels of 1 rem. */
  baseFontSize(): number {
    return Number.parseFloat(library.BaseFontSize) || 16;
  },

  /** The pixels of a screen size; undefined for any other name. */
  ofScreenSize(name: string): number | undefined {
    return Object.entries(library.ScreenSizes).find(([key]) => key === name.toLowerCase())?.[1];
  },

  /** A screen size, pixels, or else a number of rem. */
  toPixels(width: string): number {
    const unit = width.toLowerCase().endsWith('px') ? 1 : widths.baseFontSize();
    return widths.ofScreenSize(width) ?? Number.parseFloat(width) * unit;
  },

  isAbsolute(width: string | null | undefined): boolean {
    return /^\d*\.?\d+(px|r?em)$/i.test(width ?? '');
  },
};

export default widths;
