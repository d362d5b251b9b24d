/** Tells an aligned flow layout that it, or its end item, has really changed its size. */
import type { Control } from '../../core/Control.ts';
import ResizeHandler, { type Size } from '../../core/ResizeHandler.ts';
import isDisplayed from '../../dom/isDisplayed.ts';

export class SizeObservation {
  private readonly layout: Control;
  private readonly onChange: () => void;
  /** Without one, the resize handler polls. */
  private readonly observer: ResizeObserver | undefined;
  /**
   * Outlives stop and start, so that the first notice after observing anew is dropped if the size
   * is still the same. The weak keys let go of elements that a rendering has replaced.
   */
  private readonly sizes = new WeakMap<Element, Size>();
  private handlerIds: string[] = [];
  private isSuspended = false;

  constructor(layout: Control, onChange: () => void) {
    this.layout = layout;
    this.onChange = onChange;
    if (typeof ResizeObserver === 'function') {
      this.observer = new ResizeObserver((entries) => {
        for (const { target, contentRect } of entries) {
          this.notice(target, contentRect);
        }
      });
    }
  }

  /** Observes the elements that the layout has now. */
  start(): void {
    // A rendering may have replaced the elements, so the former ones are let go first; this also
    // prevents double registration.
    this.stop();
    this.isSuspended = false;
    for (const element of [this.layout.getDomRef(), this.layout.getDomRef('endItem')]) {
      if (element && this.observer) {
        this.observer.observe(element);
      } else if (element) {
        this.handlerIds.push(
          ResizeHandler.register(element, (to) => this.notice(element, to.size)),
        );
      }
    }
  }

  /**
   * Called at the start of each reflow; it does nothing unless a hidden element has ended the
   * observation.
   */
  resume(): void {
    if (this.isSuspended) {
      this.start();
    }
  }

  stop(): void {
    this.observer?.disconnect();
    // splice empties the list while handing out its ids, so a second stop has nothing to
    // deregister.
    for (const id of this.handlerIds.splice(0)) {
      ResizeHandler.deregister(id);
    }
  }

  private notice(element: Element, { width, height }: Size): void {
    const known = this.sizes.get(element);
    // Once suspended, further entries of the same batch are ignored too.
    if (this.isSuspended || (known?.width === width && known.height === height)) {
      return;
    }
    // Remembered even for a hidden element: if it went from 300 by 40 to 0 by 0, its return to 300
    // by 40 counts as a change.
    this.sizes.set(element, { width, height });
    if (isDisplayed(element)) {
      this.onChange();
    } else {
      this.isSuspended = true;
      this.stop();
    }
  }
}

export default SizeObservation;
