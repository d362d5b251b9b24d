/** One of the two directions of a plot, by the members of a box that belong to it. */
export interface Direction {
  key: 'x' | 'y';
  side: 'width' | 'height';
}

const X: Direction = { key: 'x', side: 'width' };
const Y: Direction = { key: 'y', side: 'height' };
const UPRIGHT = { category: X, value: Y };
const LYING = { category: Y, value: X };

/** Where categories and values run: all that tells columns from bars. */
function directionsOf(isHorizontal: boolean | undefined): Record<'category' | 'value', Direction> {
  return isHorizontal ? LYING : UPRIGHT;
}

export default directionsOf;
