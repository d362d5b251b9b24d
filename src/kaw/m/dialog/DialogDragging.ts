/** Lets the user move a dialog and change its size, with the mouse or with arrow keys on its header. */
import Localization from '../../base/i18n/Localization.ts';
import type { Box } from '../../ui/dom/Geometry.ts';
import PageGeometry from '../../ui/dom/PageGeometry.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import Keys from '../../ui/events/KeyCodeTable.ts';
import type { Dialog } from '../Dialog.ts';
import followDrag from '../popup/followDrag.ts';
import pixels from '../popup/pixels.ts';

/**
 * Turns arrow keys on the header and drags with the mouse into a place or size, stored in the
 * dialog's layout as `userPosition` and `userSize` and then applied by `place()`. Both ways in
 * measure the dialog first, then hand that box and an offset to `move` or `resize`, which clamp
 * the result to the layout's area. A key makes one step of 16 pixels, while a drag keeps calling
 * back with the box from its start.
 */
const STEP = 16;

const STEPS = new Map<number | undefined, [right: number, down: number]>([
  [Keys.ARROW_LEFT, [-STEP, 0]],
  [Keys.ARROW_RIGHT, [STEP, 0]],
  [Keys.ARROW_UP, [0, -STEP]],
  [Keys.ARROW_DOWN, [0, STEP]],
]);

const INTERACTIVE = 'button, a, input, textarea, select';

export class DialogDragging {
  private readonly dialog: Dialog;
  private endDrag: (() => void) | undefined;

  constructor(dialog: Dialog) {
    this.dialog = dialog;
  }

  onKey(event: ControlEvent): void {
    const { dialog } = this;
    const step = STEPS.get(event.which);
    // With Shift the arrows resize, which needs `resizable`; without it they move, which needs
    // `draggable`.
    const isAllowed = event.shiftKey ? dialog.getResizable() : dialog.getDraggable();
    const box =
      step && isAllowed && event.target.id === dialog.getId('titleGroup') && this.getBox();
    if (step && box) {
      event.preventDefault();
      this[event.shiftKey ? 'resize' : 'move'](box, ...step);
    }
  }

  onPress(event: ControlEvent): void {
    const { dialog } = this;
    const { target } = event;
    const isResizing = target.id === dialog.getId('resizeHandle');
    const isOnHeader =
      dialog.getDomRef('titleGroup')?.contains(target) && !target.closest(INTERACTIVE);
    const box =
      !event.button && (isResizing || (isOnHeader && dialog.getDraggable())) && this.getBox();
    if (box) {
      this.stop();
      // `box` is measured once, at the press, so `right` and `down` have to count from there.
      this.endDrag = followDrag(event, (right, down) => {
        if (!isResizing) {
          this.move(box, right, down);
        } else if (Localization.getRTL()) {
          // The left edge follows the pointer here: 30 to the left gives `right` = -30, so `x`
          // drops by 30, the width grows by 30 and the right edge stays.
          this.resize({ ...box, x: box.x + right }, -right, down);
        } else {
          this.resize(box, right, down);
        }
      });
    }
  }

  stop(): void {
    this.endDrag?.();
  }

  /** Nothing while the size is unknown. */
  private getBox(): Box | undefined {
    const root = this.dialog.getDomRef();
    const box = root && PageGeometry.boxOf(root);
    return box?.width ? box : undefined;
  }

  private move(box: Box, right: number, down: number): void {
    const layout = this.dialog._layout;
    const area = layout.getArea();
    layout.userPosition = {
      x: pixels.clamp(box.x + right, area.x, area.x + area.width - box.width),
      y: pixels.clamp(box.y + down, area.y, area.y + area.height - box.height),
    };
    layout.place();
  }

  private resize(box: Box, wider: number, higher: number): void {
    const layout = this.dialog._layout;
    const area = layout.getArea();
    const root = this.dialog.getDomRef();
    const padding = pixels.read(root, 'padding-top') + pixels.read(root, 'padding-bottom');
    layout.userPosition = { x: box.x, y: box.y };
    // The measured height includes the padding, the stored one does not: 400 high with 100 of
    // padding and 16 more gives 416 - 100 = 316. The lower bound leaves at least 16 for the
    // content.
    layout.userSize = {
      width: pixels.clamp(box.width + wider, STEP, area.x + area.width - box.x),
      height:
        pixels.clamp(box.height + higher, padding + STEP, area.y + area.height - box.y) - padding,
    };
    layout.place();
  }
}

export default DialogDragging;
