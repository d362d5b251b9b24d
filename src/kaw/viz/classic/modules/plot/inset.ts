import type { Box } from '../../../chart/components/contracts.ts';

/** What is left of a box when as many pixels go off on each side. */
function inset({ x, y, width, height }: Box, pixels: number): Box {
  const [left, right] = [width, height].map((length) => Math.max(length - 2 * pixels, 0));
  return { x: x + pixels, y: y + pixels, width: left, height: right };
}

export default inset;
