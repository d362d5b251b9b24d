import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type { Graphic } from './types.ts';

export interface BoardOptions {
  /** A pixel is free while fewer markers than this cover it. */
  layerLimit: number;
  /** The number of free pixels that a marker needs in order to show. */
  visibleThreshold: number;
}

export interface PixelBoard extends BoardOptions {
  width: number;
  height: number;
  /** How many markers cover each pixel, column by column. */
  counters: Uint16Array;
}

/** Whether a shape with radii of 1 covers the point. Any other shape counts with its whole box. */
const COVERAGE = new Map<string | undefined, (x: number, y: number) => boolean>([
  ['diamond', (x, y) => Math.abs(x) + Math.abs(y) <= 1],
  ['triangleUp', (x, y) => 2 * Math.abs(x) <= 1 + y],
  ['triangleDown', (x, y) => 2 * Math.abs(x) <= 1 - y],
  ['triangleLeft', (x, y) => 2 * Math.abs(y) <= 1 + x],
  ['triangleRight', (x, y) => 2 * Math.abs(y) <= 1 - x],
  ['cross', (x, y) => Math.min(Math.abs(x), Math.abs(y)) <= 1 / 3],
  ['intersection', (x, y) => Math.abs(Math.abs(x) - Math.abs(y)) <= 0.4],
]);

const masks = new Map<string, [dx: number, dy: number][]>();

/** Finds the markers that others would cover, so that they need not be drawn. */
const ProjectionHelper = {
  createPixelBoard(width: number, height: number, options: Partial<BoardOptions> = {}): PixelBoard {
    const size = { width: Math.round(width), height: Math.round(height) };
    return {
      ...size,
      counters: new Uint16Array(size.width * size.height),
      layerLimit: NumberUtils.getPositiveInt(options.layerLimit, 1) || 1,
      visibleThreshold: NumberUtils.getPositiveInt(options.visibleThreshold, 1) || 1,
    };
  },

  /** A marker that shows claims its pixels, so the topmost has to ask first. Sizes are whole. */
  isAreaVisible(
    board: PixelBoard,
    { shape, negativeValue }: Pick<Graphic, 'shape' | 'negativeValue'>,
    x: number,
    y: number,
    halfWidth: number,
    halfHeight: number,
  ): boolean {
    const inscribed = Math.round(halfHeight / Math.SQRT2);
    const [rx, ry] =
      shape === 'circle' && !negativeValue ? [inscribed, inscribed] : [halfWidth, halfHeight];
    const { width, height, counters, layerLimit } = board;
    const mask = maskOf(shape, rx, ry);
    const free: number[] = [];
    const collect = (column: number, row: number) => {
      if (column < width && row < height && counters[column * height + row] < layerLimit) {
        free.push(column * height + row);
      }
    };

    if (!mask) {
      for (let column = Math.max(x - rx, 0); column <= Math.min(x + rx, width); column++) {
        for (let row = Math.max(y - ry, 0); row <= Math.min(y + ry, height); row++) {
          collect(column, row);
        }
      }
    } else if (x >= rx && y >= ry && x + rx <= width && y + ry <= height) {
      for (const [dx, dy] of mask) {
        collect(x + dx, y + dy);
      }
    }

    if (free.length < board.visibleThreshold) {
      return false;
    }
    for (const pixel of free) {
      counters[pixel]++;
    }
    return true;
  },
};

function maskOf(shape: string | undefined, rx: number, ry: number) {
  const covers = COVERAGE.get(shape);
  if (!covers) {
    return undefined;
  }
  const key = `${shape} ${rx} ${ry}`;
  let mask = masks.get(key);

  if (!mask) {
    masks.set(key, (mask = []));
    for (let dx = -rx; dx <= rx; dx++) {
      for (let dy = -ry; dy <= ry; dy++) {
        if (covers(dx / rx, dy / ry)) {
          mask.push([dx, dy]);
        }
      }
    }
  }
  return mask;
}

export default ProjectionHelper;
