import type { Box, Size } from '../../../../ui/dom/Geometry.ts';
import type { Point } from '../../../chart/components/contracts.ts';
import type { Interval } from '../../svg/continuousScale.ts';

/**
 * Which way a plot lies. Plots are written once, along their values and across their categories; this
 * says what that is in the picture.
 */
export interface Direction {
  readonly isLying: boolean;
  /** The coordinate along the values, and the one across. */
  readonly along: 'x' | 'y';
  readonly across: 'x' | 'y';
  /** The size along the values, and the one across. */
  readonly length: 'width' | 'height';
  readonly thickness: 'width' | 'height';
  /** Where the lowest and the highest value lie. */
  valueRange(plot: Size): Interval;
}

/** A rectangle as plots think of it. */
export interface Extent {
  /** Along the values. */
  start: number;
  length: number;
  /** Across them. */
  side: number;
  thickness: number;
}

const directions = {
  /** Values run to the right, and the first category is at the top. */
  LYING: {
    isLying: true,
    along: 'x',
    across: 'y',
    length: 'width',
    thickness: 'height',
    valueRange: ({ width }) => [0, width],
  } as Direction,

  /** Values run upwards, and the first category is on the left. */
  STANDING: {
    isLying: false,
    along: 'y',
    across: 'x',
    length: 'height',
    thickness: 'width',
    valueRange: ({ height }) => [height, 0],
  } as Direction,

  /** By the `orientation` of a plot's properties. */
  of: (orientation: unknown): Direction =>
    orientation === 'horizontal' ? directions.LYING : directions.STANDING,

  pointOf: ({ isLying }: Direction, along: number, across: number): Point =>
    isLying ? { x: along, y: across } : { x: across, y: along },

  boxOf: ({ isLying }: Direction, { start, length, side, thickness }: Extent): Box =>
    isLying
      ? { x: start, y: side, width: length, height: thickness }
      : { x: side, y: start, width: thickness, height: length },
};

export default directions;
