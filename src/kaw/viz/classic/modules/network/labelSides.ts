import type { Box, Point } from '../../../chart/components/contracts.ts';
import BoxIndex from '../../../chart/components/datalabels/BoxIndex.ts';
import type { GraphNode } from './graph.ts';

export interface LabelRoom {
  /** The width of the plot. */
  width: number;
  radius: number;
  /** From the middle of a node to its label. */
  offset: number;
  /** By the index of the node. */
  labelWidths: readonly number[];
  labelHeight: number;
}

/**
 * On which side of its node each label stands, by the node's index: on the right where it can. One that
 * would cover another node or label is left out, and nodes with many links come first.
 */
function labelSides(
  nodes: readonly (GraphNode & Point)[],
  { width, radius, offset, labelWidths, labelHeight }: LabelRoom,
): ('start' | 'end' | null)[] {
  const taken = new BoxIndex<null>();
  const sides: ('start' | 'end' | null)[] = nodes.map(() => null);

  for (const { x, y } of nodes) {
    taken.add({ x: x - radius, y: y - radius, width: 2 * radius, height: 2 * radius }, null);
  }
  for (const { x, y, index } of nodes.toSorted((a, b) => b.weight - a.weight)) {
    const length = labelWidths[index];
    const boxAt = (left: number): Box => ({
      x: left,
      y: y - labelHeight / 2,
      width: length,
      height: labelHeight,
    });
    const places = { start: boxAt(x + offset), end: boxAt(x - offset - length) };

    for (const side of ['start', 'end'] as const) {
      const box = places[side];
      if (!sides[index] && box.x >= 0 && box.x + length <= width && !taken.overlaps(box)) {
        sides[index] = side;
        taken.add(box, null);
      }
    }
  }
  return sides;
}

export default labelSides;
