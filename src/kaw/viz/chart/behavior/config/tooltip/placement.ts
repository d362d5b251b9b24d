/** Where a tooltip goes: centred above its point, or below it where there is no room. */
import type { Size } from '../../../../../ui/dom/Geometry.ts';
import type { Point } from '../../../../framework/interaction/events.ts';
import displaySettings from './displaySettings.ts';

/** What the tooltip is to stay inside, in client coordinates. */
export interface Limit {
  top: number;
  left: number;
  bottom: number;
  right: number;
}

const { paddingTop, paddingBottom, mouseMarginTop, mouseMarginBottom } = displaySettings;

/** The answers are the top left corner. */
const placement = {
  /** The box of a selection has clear margins as part of its size; another is kept as far away. */
  onDesktop(limit: Limit, point: Point, size: Size, isInfo: boolean, hasMargins = !isInfo): Point {
    const above = point.y - mouseMarginTop - size.height - (isInfo ? paddingBottom : 0);
    const below = point.y + mouseMarginBottom - (hasMargins ? paddingTop : 0);

    return {
      x: placement.centred(limit, point.x, size.width),
      y: aboveOrBelow(limit, point.y, size.height, { above, below }),
    };
  },

  /** Half of the close button stands out at the top and on the right. */
  onTouchDevice(limit: Limit, point: Point, size: Size): Point {
    const overhang = displaySettings.closeButton.size / 2;
    const above = point.y - mouseMarginTop - size.height;
    const below = point.y + mouseMarginBottom + overhang;

    return {
      x: placement.centred(limit, point.x, size.width, overhang),
      y: aboveOrBelow(limit, point.y, size.height, { above, below }, overhang),
    };
  },

  centred({ left, right }: Limit, x: number, width: number, overhang = 0): number {
    if (x + width / 2 + overhang > right) {
      return right - width - overhang;
    }
    return x - width / 2 < left ? left : x - width / 2 - overhang;
  },
};

export default placement;

/** A box that fits on neither side takes the one with more room. */
function aboveOrBelow(
  { top, bottom }: Limit,
  y: number,
  height: number,
  { above, below }: { above: number; below: number },
  overhang = 0,
): number {
  const preferred = above - overhang < top ? below : above;

  if (preferred + height + overhang <= bottom) {
    return preferred;
  }
  return y <= (top + bottom) / 2 ? below : above;
}
