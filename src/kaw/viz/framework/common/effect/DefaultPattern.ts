/** The fill patterns that every template has. */

import type { Color } from '../../../../base/color/Color.ts';
import { Selection } from '../svg/Selection.ts';

export interface PatternOptions {
  fillColor: Color;
  opacity?: number;
  /** Stripes of negative values are mirrored. */
  isNegative?: boolean;
  direction?: string;
}

export type PatternBuilder = (id: string, options: PatternOptions) => Element;

/**
 * Each path draws two bands whose ends meet across tile edges: here x 2 to 5 at the bottom
 * continues at the top of the next tile. Path and tile size must therefore change together.
 */
const rising = 'M2,0L5,0L0,5L0,2L2,0 M7,2L7,5L5,7L2,7L7,2';
const falling = 'M0,2L5,7L2,7L0,5L0,2 M2,0L5,0L7,2L7,5L2,0';
const light = 'M1,0L4.5,0L0,4.5L0,1M6,1L1,6L4.5,6L6,4.5';

const DefaultPattern = {
  hatching: stripes(7, rising, 'white'),
  diagonalStripe: stripes(7, rising),
  diagonalLightStripe: stripes(6, light),
  reverseDiagonalStripe: stripes(7, falling),

  // Two lines cross at the middle of a 4 by 4 tile and join into a grid; opacity and sign are not
  // read.
  lattice(id, { fillColor }): Element {
    const pattern = tile(id, 4);
    for (const d of ['M 2, 0 l 0, 4', 'M 0,2 l 4,0']) {
      pattern.append('path', { d, stroke: fillColor.toString() });
    }
    return pattern.node;
  },
} satisfies Record<string, PatternBuilder>;

function stripes(size: number, d: string, ground?: string): PatternBuilder {
  return (id, { fillColor, opacity, isNegative }) => {
    const pattern = tile(id, size);
    // The ground goes in first so that the stripes paint over it; without one, the gaps stay
    // see-through.
    if (ground) {
      pattern.append('rect', { fill: ground, x: 0, y: 0, width: size, height: size });
    }
    // Mirroring maps y to size - y, so in a tile of 7 the point 2,0 lands on 2,7, still inside the
    // tile.
    pattern.append('path', {
      d,
      fill: fillColor.toString(),
      opacity: opacity || null,
      transform: isNegative ? `translate(0,${size})scale(1,-1)` : null,
    });
    return pattern.node;
  };
}

function tile(id: string, size: number): Selection {
  return Selection.create('pattern', {
    id,
    patternUnits: 'userSpaceOnUse',
    width: size,
    height: size,
  });
}

export default DefaultPattern;
