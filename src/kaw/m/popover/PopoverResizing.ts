/** Lets the user drag the corner of a popover that lies away from its opener. */
import Localization from '../../base/i18n/Localization.ts';
import type { Size } from '../../ui/dom/Geometry.ts';
import PageGeometry from '../../ui/dom/PageGeometry.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import type { Popover } from '../Popover.ts';
import followDrag from '../popup/followDrag.ts';
import pixels from '../popup/pixels.ts';
import corrections from './corrections.ts';

type Corner = 'TopLeft' | 'TopRight' | 'BottomLeft' | 'BottomRight';

/** Centres that are nearer than this count as the same. */
const TOLERANCE = 2;
/**
 * In pixels, for width and height alike. As `pixels.clamp` lets the upper bound win, the content
 * still gets smaller than this where `largestContent` leaves less room.
 */
const SMALLEST = 32;

export class PopoverResizing {
  /** Of the content, once the user has chosen one. */
  size: Size | undefined;
  /** Keeps the opposite corner of a centred popover where it was. */
  shift = { x: 0, y: 0 };

  private readonly popover: Popover;
  /**
   * Undefined until `updateHandle` has run with an opener and a resizable popover. `resize` takes
   * its signs from it.
   */
  private corner: Corner | undefined;
  /**
   * Set only while a drag runs. Its presence also tells `updateHandle` to leave the corner alone.
   */
  private endDrag: (() => void) | undefined;

  constructor(popover: Popover) {
    this.popover = popover;
  }

  /** CSS sizes; empty where the content decides. */
  getContentSize(): { width: string; height: string } {
    const { size, popover } = this;
    return size
      ? { width: `${size.width}px`, height: `${size.height}px` }
      : { width: popover.getContentWidth() ?? '', height: popover.getContentHeight() ?? '' };
  }

  /** The handle stays in its corner while it is dragged. */
  updateHandle(): void {
    const root = this.popover.getDomRef();
    const opener = this.popover._getOpenByDomRef();
    if (root && opener && this.popover.getResizable()) {
      root.classList.remove(`kawMPopoverResizeHandle${this.corner}`);
      // Growing moves the centre of the popover, so a new search in mid-drag could change the
      // corner and turn round the signs in `resize`.
      this.corner = this.endDrag ? this.corner : this.findCorner(root, opener);
      root.classList.add(`kawMPopoverResizeHandle${this.corner}`);
    }
  }

  start(event: ControlEvent): void {
    const { popover } = this;
    const content = popover.getDomRef('cont');
    const measures =
      event.target.closest('.kawMPopoverResizeHandle') && popover._placement.measure();
    if (!content || !measures) {
      return;
    }
    event.preventDefault();
    event.stopPropagation();
    // An earlier drag has to end before `getAutoClose` is read below: its end puts back the
    // setting that it had switched off. Otherwise `false` would be remembered as the user's value.
    this.stop();

    const size = { width: measures.popover.width, height: pixels.heightOf(content) };
    // A snapshot, since `followDrag` reports the whole way from the press and not the last step.
    // Adding that to the current size would count it again with each move.
    const start = { size, largest: corrections.largestContent(measures), shift: this.shift };
    const autoClose = popover.oPopup.getAutoClose();
    popover.oPopup.setAutoClose(false);
    popover.addStyleClass('kawMPopoverResizing');
    this.endDrag = followDrag(
      event,
      (right, down) => this.resize(start, right, down),
      () => {
        this.endDrag = undefined;
        popover.removeStyleClass('kawMPopoverResizing');
        popover.oPopup.setAutoClose(autoClose);
      },
    );
  }

  stop(): void {
    // Runs the same clean-up as releasing the mouse, and does nothing without a drag.
    this.endDrag?.();
  }

  /**
   * Compares centres, where y grows downwards. On the side Left, centres at 300 for the popover
   * and 200 for the opener give BottomLeft; equal centres give TopLeft there, but BottomRight on
   * the side Right.
   */
  private findCorner(root: Element, opener: Element): Corner {
    const [own, other] = [root, opener].map(centreOf);
    const { side } = this.popover._placement;
    if (side === 'Left') {
      return own.y > other.y + TOLERANCE ? 'BottomLeft' : 'TopLeft';
    }
    if (side === 'Right') {
      return own.y + TOLERANCE < other.y ? 'TopRight' : 'BottomRight';
    }
    return `${side}${this.popover.getShowArrow() && own.x + TOLERANCE < other.x ? 'Left' : 'Right'}`;
  }

  private resize(
    { size, largest, shift }: { size: Size; largest: Size; shift: { x: number; y: number } },
    right: number,
    down: number,
  ): void {
    const { popover } = this;
    // The signs make a pull away from the opposite corner count as growth. With BottomRight, 40 to
    // the right and 10 up give 40 more width and 10 less height.
    const toEnd = this.corner?.endsWith('Right') ? 1 : -1;
    const toBottom = this.corner?.startsWith('Bottom') ? 1 : -1;
    const wider = toEnd * (Localization.getRTL() ? -right : right);
    const width = pixels.clamp(size.width + wider, SMALLEST, largest.width);
    const height = pixels.clamp(size.height + toBottom * down, SMALLEST, largest.height);

    this.size = { width, height };
    if (['Left', 'Right'].includes(popover._placement.side)) {
      // A centred popover grows by half at either edge. From 200 to 240 at a bottom corner, a
      // shift of 20 downwards keeps the top edge in place. It uses the clamped height, so the
      // shift stops when the size does.
      this.shift = { x: shift.x, y: shift.y + (toBottom * (height - size.height)) / 2 };
    } else if (popover.getShowArrow()) {
      this.shift = { x: shift.x + (toEnd * (width - size.width)) / 2, y: shift.y };
    }
    popover._reposition();
  }
}

/** `x` grows in the direction of texts. */
function centreOf(element: Element): { x: number; y: number } {
  const { x, y, width, height } = PageGeometry.boxOf(element);
  const across = Math.floor(x + width / 2);
  return { x: Localization.getRTL() ? -across : across, y: Math.floor(y + height / 2) };
}

export default PopoverResizing;
