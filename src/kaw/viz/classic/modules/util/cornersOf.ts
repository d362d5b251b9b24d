/*
 * Turns a box into its four corner points: x 10 and width 30 put the right side at 40.
 */
import type { Box } from '../../../../ui/dom/Geometry.ts';

/** Clockwise from the top left. */
export type Corners = [x: number, y: number][];

function cornersOf({ x, y, width, height }: Box): Corners {
  const [right, bottom] = [x + width, y + height];
  return [
    [x, y],
    [right, y],
    [right, bottom],
    [x, bottom],
  ];
}

export default cornersOf;
