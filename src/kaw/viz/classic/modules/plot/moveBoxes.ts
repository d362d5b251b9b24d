import type { Box } from '../../../../ui/dom/Geometry.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import type Transition from '../../svg/Transition.ts';

/** The boxes that a rectangle has one after another; it keeps the last. */
export interface Way {
  boxes: readonly Box[];
  /** In milliseconds, before it leaves the first. */
  delay: number;
}

const SIDES = ['x', 'y', 'width', 'height'] as const;

/**
 * Takes each rectangle along its way, and answers the last movement. The ways have equally many boxes.
 * Without a duration, which is that of each step, the rectangles are at their ends at once.
 */
function moveBoxes(
  rects: NodeSelection,
  ways: ReadonlyMap<Element, Way>,
  duration?: number,
): Transition[] {
  const last = ([...ways.values()][0]?.boxes.length ?? 0) - 1;
  const sidesAt = (step: number) =>
    SIDES.map((side) => {
      const lengthOf = (_datum: unknown, _index: number, _group: number, node: Element) =>
        ways.get(node)!.boxes[step][side];
      return [side, lengthOf] as const;
    });

  for (const [side, lengthOf] of last < 0 ? [] : sidesAt(duration ? 0 : last)) {
    rects.attr(side, lengthOf);
  }
  if (!duration || last < 1) {
    return [];
  }

  let movement = rects.transition().delay((_datum, _index, _group, node) => ways.get(node)!.delay);
  for (let step = 1; step <= last; step++) {
    movement = (step > 1 ? movement.transition() : movement).duration(duration);
    for (const [side, lengthOf] of sidesAt(step)) {
      movement.attr(side, lengthOf);
    }
  }
  return [movement];
}

export default moveBoxes;
