/**
 * The colour filters. Each is a CSS filter function, and works on pixels as that does: as a matrix
 * that makes new colours of the old ones, and leaves the alpha channel alone.
 */
export type FilterType = 'brightness' | 'contrast' | 'grayscale' | 'invert' | 'saturate' | 'sepia';

/** The shares of red, green and blue in one new channel, and what is added, from 0 to 1. */
type Channel = [red: number, green: number, blue: number, offset: number];
export type ColorMatrix = [red: Channel, green: Channel, blue: Channel];

export interface Filter {
  type: string;
  value: number;
}

/** The unit of their values. */
const UNIT = '%';

const LUMINANCE: Channel = [0.2126, 0.7152, 0.0722, 0];
const IDENTITY: ColorMatrix = [
  [1, 0, 0, 0],
  [0, 1, 0, 0],
  [0, 0, 1, 0],
];
const GRAY: ColorMatrix = [LUMINANCE, LUMINANCE, LUMINANCE];
const SEPIA: ColorMatrix = [
  [0.393, 0.769, 0.189, 0],
  [0.349, 0.686, 0.168, 0],
  [0.272, 0.534, 0.131, 0],
];
/** What the standard has for "saturate", which differs in the last digits. */
const UNSATURATED: Channel = [0.213, 0.715, 0.072, 0];
const DULL: ColorMatrix = [UNSATURATED, UNSATURATED, UNSATURATED];

const matrices: Record<FilterType, (amount: number) => ColorMatrix> = {
  brightness: (amount) => scale(amount, 0),
  contrast: (amount) => scale(amount, (1 - amount) / 2),
  grayscale: (amount) => mix(IDENTITY, GRAY, Math.min(amount, 1)),
  invert: (amount) => scale(1 - 2 * Math.min(amount, 1), Math.min(amount, 1)),
  saturate: (amount) => mix(DULL, IDENTITY, amount),
  sepia: (amount) => mix(IDENTITY, SEPIA, Math.min(amount, 1)),
};

const filters = {
  UNIT,

  /** Whether the browser can't show the filters on a canvas, so that they must go into its pixels. */
  needPixels: (): boolean => !('filter' in document.documentElement.style),

  /** Undefined for a type that is none of the above. */
  matrixOf({ type, value }: Filter): ColorMatrix | undefined {
    return Object.hasOwn(matrices, type)
      ? matrices[type as FilterType](Math.max(value, 0) / 100)
      : undefined;
  },

  /** Changes the pixels, which are four bytes each. Every filter works on what the one before left. */
  apply(pixels: Uint8ClampedArray, list: Filter[]): void {
    for (const filter of list) {
      const matrix = filters.matrixOf(filter);
      if (matrix) {
        multiply(pixels, matrix);
      }
    }
  },
};

function multiply(pixels: Uint8ClampedArray, matrix: ColorMatrix): void {
  const [[rr, rg, rb, r0], [gr, gg, gb, g0], [br, bg, bb, b0]] = matrix;

  for (let index = 0; index < pixels.length; index += 4) {
    const red = pixels[index];
    const green = pixels[index + 1];
    const blue = pixels[index + 2];
    // the array rounds, and keeps within 0 and 255
    pixels[index] = rr * red + rg * green + rb * blue + r0 * 255;
    pixels[index + 1] = gr * red + gg * green + gb * blue + g0 * 255;
    pixels[index + 2] = br * red + bg * green + bb * blue + b0 * 255;
  }
}

function scale(slope: number, offset: number): ColorMatrix {
  return [
    [slope, 0, 0, offset],
    [0, slope, 0, offset],
    [0, 0, slope, offset],
  ];
}

/** An amount above 1 goes beyond the second. */
function mix(from: ColorMatrix, to: ColorMatrix, amount: number): ColorMatrix {
  return from.map((channel, row) =>
    channel.map((value, column) => value + (to[row][column] - value) * amount),
  ) as ColorMatrix;
}

export default filters;
