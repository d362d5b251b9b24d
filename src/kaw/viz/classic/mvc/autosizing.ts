import type { Size } from '../../../ui/dom/Geometry.ts';
import type { Box } from '../../chart/components/contracts.ts';

/** What may change of a component when its parent's size does. The vertical flags are three bits higher. */
const Autosizing = {
  FlexibleLeftMargin: 1,
  FlexibleWidth: 2,
  FlexibleRightMargin: 4,
  FlexibleTopMargin: 8,
  FlexibleHeight: 16,
  FlexibleBottomMargin: 32,
} as const;

/** A component's extent along one direction. */
type Extent = readonly [start: number, length: number];

const {
  FlexibleLeftMargin: BEFORE,
  FlexibleWidth: LENGTH,
  FlexibleRightMargin: AFTER,
} = Autosizing;
const VERTICAL_BITS = 3;

const autosizing = {
  Autosizing,

  /** Where the component stands after its parent's size has changed. */
  follow(frame: Box, mask: number, old: Size, size: Size): Box {
    const [x, width] = followAlong([frame.x, frame.width], mask % 8, old.width, size.width);
    const vertical = mask >> VERTICAL_BITS;
    const [y, height] = followAlong([frame.y, frame.height], vertical, old.height, size.height);
    return { x, y, width, height };
  },
};

/** What is flexible shares the difference out by its present lengths. */
function followAlong([start, length]: Extent, flags: number, old: number, size: number): Extent {
  const change = size - old;
  const end = old - start - length;

  switch (flags) {
    case 0:
      return [start + shareOf(start, start + end, change), length];
    case BEFORE:
      return [start + change, length];
    case LENGTH:
      return [start, length + change];
    case BEFORE | LENGTH:
      return length === 0
        ? [start, length]
        : [
            start + shareOf(start, start + length, change),
            length + shareOf(length, start + length, change),
          ];
    case LENGTH | AFTER:
      return [start, length + shareOf(length, end + length, change)];
    case BEFORE | LENGTH | AFTER:
      return [start + shareOf(start, old, change), length + shareOf(length, old, change)];
    default:
      return [start, length];
  }
}

function shareOf(part: number, whole: number, change: number): number {
  return whole === 0 ? 0 : (part / whole) * change;
}

export default autosizing;
