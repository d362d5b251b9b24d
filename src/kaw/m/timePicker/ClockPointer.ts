/** What finger and mouse do on a clock face. While the face has no size, they point at nothing. */
import { Timers } from '../../base/util/Timers.ts';
import Geometry from '../../ui/dom/Geometry.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import type { TimePickerClock } from '../TimePickerClock.ts';

interface Point {
  clientX?: number;
  clientY?: number;
}

const NOTHING = -1;
/** Milliseconds after which a finger on the top of the hours toggles between 0 and 24. */
const LONG_TOUCH = 1000;
/** The width of the ring that can be pointed at, in heights of a number. */
const RING = 1.6;

/**
 * A press goes from down over move to up, or ends in cancel, and isDown is true in between.
 * Hovering by mouse counts only outside a press. The owner has to call destroy, or the listeners
 * and a running timer outlive it.
 */
export class ClockPointer {
  private readonly clock: TimePickerClock;
  private readonly timers = new Timers();
  private root: HTMLElement | null = null;
  private isDown = false;
  /** What the pointer was on last. */
  private value = NOTHING;

  constructor(clock: TimePickerClock) {
    this.clock = clock;
  }

  /** For the events that the framework doesn't hand to controls. Null ends the listening. */
  listenTo(root: HTMLElement | null): void {
    // Listeners on the former root go first. Removing works because both handlers are fields, so
    // the same function is passed each time.
    this.root?.removeEventListener('wheel', this.onWheel);
    this.root?.removeEventListener('mousemove', this.onHover);
    this.root = root;
    root?.addEventListener('wheel', this.onWheel);
    root?.addEventListener('mousemove', this.onHover);
  }

  destroy(): void {
    this.listenTo(null);
    this.cancel();
  }

  down(event: ControlEvent): void {
    // Zero is the main mouse button; an event without a button passes, too.
    if (this.isUsable() && !event.button) {
      this.isDown = true;
      this.arriveAt(this.valueAt(pointOf(event)));
    }
  }

  move(event: ControlEvent): void {
    if (this.isDown && this.isUsable()) {
      event.preventDefault();
      const value = this.valueAt(pointOf(event));
      // Small movements on the same number neither select it again nor restart the long touch.
      if (value !== this.value) {
        this.arriveAt(value);
        if (value !== NOTHING) {
          this.clock.setSelectedValue(value);
        }
      }
    }
  }

  up(event: ControlEvent): void {
    // Has to be read before cancel, which clears isDown.
    const isChoice = this.isDown && this.isUsable() && this.value !== NOTHING;
    this.cancel();
    if (isChoice) {
      event.preventDefault();
      this.clock.setSelectedValue(this.value, true);
    }
  }

  cancel(): void {
    this.isDown = false;
    this.timers.stopAll();
    this.clock.setHoveredValue(NOTHING);
  }

  private readonly onWheel = (event: WheelEvent): void => {
    // Scrolling sideways only has a deltaY of zero and is left to the browser.
    if (this.isUsable() && event.deltaY) {
      event.preventDefault();
      this.clock.modifyValue(event.deltaY < 0);
    }
  };

  private readonly onHover = (event: MouseEvent): void => {
    if (this.isUsable() && !this.isDown) {
      this.clock.setHoveredValue(this.valueAt(event));
    }
  };

  private isUsable(): boolean {
    return this.clock.getEnabled() && !this.clock.getFadeOut();
  }

  private arriveAt(value: number): void {
    const { clock, timers } = this;
    this.value = value;
    clock.setHoveredValue(value);
    timers.stop('longTouch');
    // Both 0 and 24 pass. NOTHING doesn't, since -1 % 24 is -1.
    if (clock.getSupport2400() && value % 24 === 0) {
      const toggle = () => {
        // Ends the press, so that lifting the finger afterwards doesn't select a value over the
        // toggled one.
        this.cancel();
        clock._toggle2400();
      };
      timers.restart('longTouch', toggle, LONG_TOUCH);
    }
  }

  private valueAt({ clientX = 0, clientY = 0 }: Point): number {
    const { clock } = this;
    const cover = clock.getDomRef('cover');
    const number = cover?.querySelector('.kawMTPCNumber');
    if (!cover || !number) {
      return NOTHING;
    }
    const box = Geometry.boxOf(cover);
    const radius = Math.round(box.height / 2);
    const [dx, dy] = [clientX - box.x + 1 - radius, clientY - box.y + 1 - radius];
    const distance = Math.hypot(dx, dy);
    // With a radius of 100 and numbers 20 high, the ring takes distances above 100 - 32 - 1 = 67
    // and up to 100.
    if (!radius || distance > radius || distance <= radius - RING * outerHeight(number) - 1) {
      return NOTHING;
    }

    // clockwise from the top
    const angle = ((Math.atan2(dx, -dy) * 180) / Math.PI + 360) % 360;
    const step = clock.getValueStep();
    // If items lie 30 degrees apart and the step is 1, an angle of 92 gives 3.07 and so item 3. An
    // angle of 10 gives item 0, which stands for the top and is replaced by the highest item
    // below.
    const item = Math.round(angle / (clock._getAngleStep() * step)) * step;
    return clock._getValueOf(Math.min(item || clock.getItemMax(), clock.getItemMax()));
  }
}

export default ClockPointer;

function pointOf(event: ControlEvent): Point {
  // When a finger is lifted, changedTouches still lists it; a mouse event carries the coordinates
  // itself.
  return event.changedTouches?.[0] ?? event;
}

function outerHeight(element: Element): number {
  const { marginTop, marginBottom } = getComputedStyle(element);
  const margins = (Number.parseFloat(marginTop) || 0) + (Number.parseFloat(marginBottom) || 0);
  return Geometry.boxOf(element).height + margins;
}
