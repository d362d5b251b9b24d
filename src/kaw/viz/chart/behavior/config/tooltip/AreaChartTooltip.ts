import type { Size } from '../../../../../ui/dom/Geometry.ts';
import type { Point } from '../../../../framework/interaction/events.ts';
import display from './displaySettings.ts';
import placement, { type Limit } from './placement.ts';
import { type Padding, Tooltip } from './Tooltip.ts';
import type { TooltipPosition } from './types.ts';

/** How far the box keeps from the point: in the direction in which it opens, and across that. */
interface Gaps {
  near: number;
  far: number;
}

const GAPS: Gaps = { near: 8, far: 10 };
const NO_GAPS: Gaps = { near: 0, far: 0 };

/**
 * The tooltip of area charts. It stands on the side of the point that its position names, or on the
 * opposite one where there is no room.
 */
export class AreaChartTooltip extends Tooltip {
  /** The tooltip of a selection has its gaps as margins, so that the pointer gets to it. */
  override _getPadding(limit: Limit, position: TooltipPosition, size: Size): Padding {
    if (!this.isActionMode()) {
      return {};
    }
    const { x, y, direction } = position;
    const [gapX, gapY] = isSideways(direction) ? [GAPS.near, GAPS.far] : [GAPS.far, GAPS.near];
    const isKnown = isSideways(direction) || isUpright(direction);
    const width = size.width + (isKnown ? gapX : 0);
    const height = size.height + (isKnown ? gapY : GAPS.far);
    const opensLeft = goesLeft(limit, x, width, direction ?? 'right');
    const opensUp = goesUp(limit, y, height, isKnown ? direction : 'top');

    if (direction && !isKnown) {
      return { [opensUp ? 'bottom' : 'top']: GAPS.far };
    }
    return {
      [opensLeft ? 'right' : 'left']: direction ? gapX : GAPS.near,
      [opensUp ? 'bottom' : 'top']: gapY,
    };
  }

  override _calculateDesktopPos(limit: Limit, position: TooltipPosition, size: Size): Point {
    const { x, y, direction } = position;
    const { near, far } = this.isInfoMode() ? GAPS : NO_GAPS;
    const [gapX, gapY] = [isSideways(direction) ? near : far, isUpright(direction) ? near : far];
    const [width, height] = [size.width + gapX, size.height + gapY];
    const corner = {
      x: goesLeft(limit, x, width, direction) ? x - width : x + gapX,
      y: goesUp(limit, y, height, direction) ? y - height : y + gapY,
    };

    return orCentred(corner, position, placement.centred(limit, x, size.width));
  }

  /** The close button stands out at the top and on the right. */
  override _calculateMobilePos(limit: Limit, position: TooltipPosition, size: Size): Point {
    const { x, y, direction } = position;
    const { width, height } = size;
    const button = display.closeButton.size;
    const margin = direction === 'bottom' ? 0 : display.mouseMarginTop;
    const neededWidth = direction === 'left' ? width : width + button;
    const above = y - height - margin - (isUpright(direction) ? 0 : button / 2);
    const corner = {
      x: goesLeft(limit, x, neededWidth, direction) ? x - width : x,
      y: goesUp(limit, y, height + margin + button / 2, direction) ? above : y,
    };

    return orCentred(corner, position, placement.centred(limit, x, width, button / 2));
  }
}

export default AreaChartTooltip;

function isSideways(direction: string | undefined): boolean {
  return direction === 'left' || direction === 'right';
}

function isUpright(direction: string | undefined): boolean {
  return direction === 'top' || direction === 'bottom';
}

/** Unless told otherwise, the box prefers the right. */
function goesLeft({ left, right }: Limit, x: number, width: number, direction?: string): boolean {
  if (direction === 'left') {
    return x - width >= left;
  }
  return direction === 'right' ? x + width > right : x + width >= right;
}

/** Unless told otherwise, the box prefers to stand above. */
function goesUp({ top, bottom }: Limit, y: number, height: number, direction?: string): boolean {
  if (direction === 'bottom') {
    return y + height > bottom;
  }
  return direction === 'top' ? y - height >= top : y - height > top;
}

/** Without a direction the box is centred; with an unknown one it also starts at the point's height. */
function orCentred(corner: Point, { y, direction }: TooltipPosition, centred: number): Point {
  const isKnown = isSideways(direction) || isUpright(direction);
  return isKnown ? corner : { x: centred, y: direction ? y : corner.y };
}
