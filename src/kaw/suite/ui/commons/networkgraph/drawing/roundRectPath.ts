/** The path of a rectangle whose corners are rounded one by one. */

export interface RoundRect {
  x: number;
  y: number;
  width: number;
  height: number;
  /** The radii; 0 by default. */
  topLeft?: number;
  topRight?: number;
  bottomRight?: number;
  bottomLeft?: number;
}

/**
 * With x and y 0, width 100, height 50 and only topRight 10, this gives M0,0 L90,0 A10,10 0 0,1
 * 100,10 L100,50 L0,50 L0,0.
 */
function roundRectPath(rect: RoundRect): string {
  const { x, y, width, height } = rect;
  const { topLeft = 0, topRight = 0, bottomRight = 0, bottomLeft = 0 } = rect;
  const right = x + width;
  const bottom = y + height;
  // A radius of 0 writes no arc, so two sides meet in a sharp corner. The sweep flag 1 fits the
  // clockwise order of the sides.
  const corner = (radius: number, toX: number, toY: number) =>
    radius ? ` A${radius},${radius} 0 0,1 ${toX},${toY}` : '';

  return [
    `M${x + topLeft},${y}`,
    ` L${right - topRight},${y}`,
    corner(topRight, right, y + topRight),
    ` L${right},${bottom - bottomRight}`,
    corner(bottomRight, right - bottomRight, bottom),
    ` L${x + bottomLeft},${bottom}`,
    corner(bottomLeft, x, bottom - bottomLeft),
    ` L${x},${y + topLeft}`,
    corner(topLeft, x + topLeft, y),
  ].join('');
}

export default roundRectPath;
