import type { Size } from '../../../../ui/dom/Geometry.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import type Transition from '../../svg/Transition.ts';
import type { Direction } from './directions.ts';

export interface RevealOptions extends Size {
  direction: Direction;
  /** Pixels that shapes may reach beyond the size. */
  overhang: number;
  suffix: string;
  /** In milliseconds. */
  duration: number;
}

/** Uncovers the shapes of a plot from its first category to the last. */
function reveal(
  root: NodeSelection,
  shapes: NodeSelection,
  { width, height, direction, overhang, suffix, duration }: RevealOptions,
): Transition {
  const id = `reveal-${suffix}`;
  const full = { width: width + 2 * overhang, height: height + 2 * overhang };
  const start = { x: -overhang, y: -overhang, ...full, [direction.thickness]: 0 };
  const cover = root.append('clipPath', { id });
  const movement = cover
    .append('rect', start)
    .transition()
    .duration(duration)
    .attr(direction.thickness, full[direction.thickness]);

  shapes.attr('clip-path', `url(#${id})`);
  return movement.done(() => {
    cover.remove();
    shapes.attr('clip-path', null);
  });
}

export default reveal;
