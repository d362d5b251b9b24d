/**
 * Decides which children leave an overflow toolbar. A distribution runs only for a new width or after
 * the layout was forgotten, and has the toolbar rendered again only when other children are out.
 */
import type { Control } from '../../ui/core/Control.ts';
import type { OverflowToolbar } from '../OverflowToolbar.ts';
import widths from '../shared/widths.ts';
import { ToolbarLayoutData } from '../ToolbarLayoutData.ts';
import shrinking from '../toolbar/shrinking.ts';
import { ContentSizes } from './ContentSizes.ts';
import priorities from './priorities.ts';

/** Content that is this many pixels too wide still fits: widths are rounded. */
const CONTENT_SIZE_TOLERANCE = 1;

export class OverflowLayout {
  isButtonNeeded = false;
  /** What happens to children meanwhile is the layout's own work. */
  isRunning = false;
  /** It was done around an open overflow area, and has to be done again when that has closed. */
  isProvisional = false;

  private readonly toolbar: OverflowToolbar;
  private readonly sizes: ContentSizes;
  private previousWidth: number | undefined;
  /** The children that had to leave: for the overflow area, or to show nowhere. */
  private movedOut = new Map<Control, 'overflow' | 'hidden'>();

  constructor(toolbar: OverflowToolbar) {
    this.toolbar = toolbar;
    this.sizes = new ContentSizes(toolbar);
  }

  hasMovedOut(child: Control): boolean {
    return this.movedOut.has(child);
  }

  /** What the overflow area shows, in the order of the content. */
  getOverflowContent(): Control[] {
    const belongs = (child: Control) =>
      this.movedOut.get(child) === 'overflow' || priorities.of(child) === 'AlwaysOverflow';
    return this.toolbar.getContent().filter((child) => child.getVisible() && belongs(child));
  }

  /** While the toolbar has no width, every child stays where it is. */
  run(): void {
    const { sizes, toolbar } = this;
    const root = toolbar.getDomRef();
    const width = root?.getClientRects().length ? widths.inner(root) : 0;
    const isResized = width !== this.previousWidth;
    this.previousWidth = width;
    if (!root || !width || !isResized) {
      return;
    }
    this.exclusively(() => {
      if (!sizes.isValid || sizes.dependsOnToolbar) {
        sizes.measure(root);
      }
      this.distribute(width);
      toolbar.fireEvent('_controlWidthChanged');
    });
  }

  /** Puts children back as `reset` does. The next run measures and distributes them, whatever the width. */
  forget(): void {
    this.exclusively(() => this.reset());
    this.sizes.isValid = false;
    this.previousWidth = undefined;
  }

  private distribute(width: number): void {
    const { toolbar } = this;
    const before = this.movedOut;
    const children = toolbar.getContent().filter((child) => child.getVisible());

    toolbar._focus.preserve();
    this.reset();
    this.isButtonNeeded = children.some((child) => priorities.of(child) === 'AlwaysOverflow');
    for (const child of children.filter(mayShrinkAtOnce)) {
      shrinking.checkShrinkable(child);
    }
    const fits = this.sizes.total <= width + CONTENT_SIZE_TOLERANCE;
    if (!fits && this.moveOut(children, width) > width) {
      toolbar._checkContents(children.filter((child) => !this.hasMovedOut(child)));
    }
    this.isButtonNeeded ||= this.isProvisional;
    toolbar._area.take(this.getOverflowContent());

    const isSame =
      before.size === this.movedOut.size &&
      [...before.keys()].every((child) => this.hasMovedOut(child));
    if (!isSame) {
      toolbar._renderAgain();
    }
  }

  /** Moves children out until the rest fits or none may leave, and answers the width that the rest needs. */
  private moveOut(children: Control[], width: number): number {
    let needed = this.sizes.total;
    for (const { controls, priority } of priorities.inLeavingOrder(children)) {
      const disappears = priority === 'Disappear';
      for (const control of controls) {
        this.movedOut.set(control, disappears ? 'hidden' : 'overflow');
        needed -= this.sizes.of(control);
      }
      const isWorthShowing =
        !disappears && !controls.every((control) => control.isA('kaw.m.ToolbarSeparator'));
      if (isWorthShowing && !this.isButtonNeeded) {
        this.isButtonNeeded = true;
        needed += this.sizes.overflowButton;
      }
      if (needed <= width) {
        break;
      }
    }
    return needed;
  }

  /** Puts all children back, but for those in an overflow area that is in use: their user goes on there. */
  private reset(): void {
    this.isProvisional = this.toolbar._area.isInUse();
    this.isButtonNeeded = this.isProvisional;
    this.movedOut = new Map(this.isProvisional ? this.movedOut : []);
    if (!this.isProvisional) {
      this.toolbar._area.release();
    }
    for (const child of this.toolbar.getContent()) {
      child.removeStyleClass(shrinking.CLASS);
    }
  }

  private exclusively(work: () => void): void {
    const { isRunning } = this;
    this.isRunning = true;
    try {
      work();
    } finally {
      this.isRunning = isRunning;
    }
  }
}

/** All others shrink only when nothing more can move out. */
function mayShrinkAtOnce(child: Control): boolean {
  return child.getLayoutData() instanceof ToolbarLayoutData || shrinking.takesTheRest(child);
}

export default OverflowLayout;
