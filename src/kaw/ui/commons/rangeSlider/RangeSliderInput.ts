/** Moves the grips of a range slider by finger, mouse and keys. */
import Localization from '../../../base/i18n/Localization.ts';
import type { EventDelegate } from '../../core/Element.ts';
import Geometry from '../../dom/Geometry.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import { SidewaysFinger } from '../../events/SidewaysFinger.ts';
import type { RangeSlider } from '../RangeSlider.ts';

/** Page keys move by this share of the range. */
const PAGES = 10;

interface Point {
  clientX: number;
  clientY: number;
}

interface Drag {
  /** None while both grips, on one spot, wait for the direction to choose between them. */
  grip: HTMLElement | undefined;
  from: number;
  /**
   * Tells at the end whether anything has changed. While no grip is chosen, its first value is
   * also the spot that both grips share.
   */
  before: [value: number, value2: number];
}

/**
 * Touch and mouse share one path: `begin`, `grab`, `moveTo` and `end`, with `drag` set from `grab`
 * to `end`. A drag fires at most one change, when it ends; a key press fires its own at once if it
 * moved the grip.
 */
export class RangeSliderInput {
  readonly delegate: EventDelegate = {
    ontouchstart: (event) => this.begin(event),
    ontouchmove: (event) => this.followFinger(event),
    ontouchend: () => this.release(true),
    ontouchcancel: () => this.release(false),
    onkawincrease: (event) => this.moveBy(event, this.slider.getSmallStepWidth()),
    onkawdecrease: (event) => this.moveBy(event, -this.slider.getSmallStepWidth()),
    onkawpageup: (event) => this.moveBy(event, this.getPage()),
    onkawpagedown: (event) => this.moveBy(event, -this.getPage()),
    // Home and End ask for an infinite value; `moveBy` does not limit it but hands it to
    // `_moveGrip` as it is.
    onkawhome: (event) => this.moveBy(event, -Infinity),
    onkawend: (event) => this.moveBy(event, Infinity),
  };

  private readonly slider: RangeSlider;
  private readonly finger = new SidewaysFinger();
  private drag: Drag | undefined;

  constructor(slider: RangeSlider) {
    this.slider = slider;
  }

  /**
   * Also ends each drag. The listeners are on the document and would otherwise outlive the slider.
   */
  destroy(): void {
    this.drag = undefined;
    document.removeEventListener('mousemove', this.followMouse);
    document.removeEventListener('mouseup', this.end);
  }

  private begin(event: ControlEvent): void {
    const { slider } = this;
    // Other mouse buttons are ignored, and a second finger cannot take over a running drag.
    if (event.targetTouches?.[0] && !event.button && !this.drag && slider._canMove()) {
      event.setMarked();
      // A finger on a lying slider may be about to scroll the page, so it has to wait; a mouse, or
      // any press on an upright slider, grabs at once.
      if (event.originalEvent instanceof MouseEvent || slider.getVertical()) {
        this.grab(event);
      } else {
        this.finger.wait(event);
      }
    }
  }

  /** A press beside the grips brings the nearer one there. */
  private grab(press: ControlEvent): void {
    const { slider } = this;
    const point = press.targetTouches![0];
    const [value, value2] = [slider.getValue(), slider.getValue2()];
    const pressed = this.gripOf(press.target);
    const from = this.valueAt(point);
    // The middle between the values decides: with 20 and 60, a press at 30 takes `oGrip`, and one
    // at 40 or above takes `oGrip2`.
    const grip = pressed ?? (from < (value + value2) / 2 ? slider.oGrip : slider.oGrip2);
    this.drag = { grip: value === value2 ? undefined : grip!, from, before: [value, value2] };
    grip?.focus();

    if (press.originalEvent instanceof MouseEvent) {
      press.preventDefault(); // the focus stays on the grip
      // On the document, so that the drag goes on when the mouse leaves the slider.
      document.addEventListener('mousemove', this.followMouse);
      document.addEventListener('mouseup', this.end);
    }
    if (!pressed) {
      this.moveTo(point);
    }
  }

  /**
   * A field rather than a method, because removing a listener needs the very function that was
   * added.
   */
  private readonly followMouse = (event: MouseEvent): void => this.moveTo(event);

  private followFinger(event: ControlEvent): void {
    const press = this.finger.move(event);
    if (press) {
      this.grab(press);
    }
    const point = event.changedTouches?.[0];
    if (point && this.drag) {
      event.setMarked();
      // Only once a drag runs; until then the browser may scroll.
      event.preventDefault();
      this.moveTo(point);
    }
  }

  private moveTo(point: Point): void {
    const { slider, drag } = this;
    const value = this.valueAt(point);
    // With both grips at 50, a move to 47 takes `oGrip` and one to 53 takes `oGrip2`. At exactly
    // 50 the choice stays open.
    if (drag && !drag.grip && value !== drag.before[0]) {
      drag.grip = (value < drag.before[0] ? slider.oGrip : slider.oGrip2) ?? undefined;
      drag.grip?.focus();
    }
    if (drag?.grip) {
      slider._moveGrip(drag.grip, value);
    }
  }

  private release(isDone: boolean): void {
    const tap = this.finger.end();
    // A tap never became a drag, so it is grabbed only now, and `end` then reports it. A cancelled
    // touch drops the tap but still reports what a drag has moved.
    if (tap && isDone) {
      this.grab(tap);
    }
    this.end();
  }

  private readonly end = (): void => {
    // Read first, because `destroy` clears the drag. A grip that was brought back to where it
    // began fires nothing.
    const { slider, drag } = this;
    this.destroy();
    if (drag && (slider.getValue() !== drag.before[0] || slider.getValue2() !== drag.before[1])) {
      slider.fireChange(slider._getEventParameters());
    }
  };

  private moveBy(event: ControlEvent, distance: number): void {
    const { slider } = this;
    const grip = this.gripOf(event.target);
    if (grip && slider._canMove()) {
      event.setMarked();
      event.preventDefault();
      // A function, since the value must be read again after the move: at the end of the range it
      // may stay the same, and then no change is fired.
      const values = () => (grip === slider.oGrip ? slider.getValue() : slider.getValue2());
      const before = values();
      slider._moveGrip(grip, before + distance);
      if (values() !== before) {
        slider.fireChange(slider._getEventParameters());
      }
    }
  }

  private getPage(): number {
    const { slider } = this;
    // At least one step: a range from 0 to 5 with steps of 1 moves by 1, not 0.5; from 0 to 100 it
    // moves by 10.
    return Math.max(slider.getSmallStepWidth(), (slider.getMax() - slider.getMin()) / PAGES);
  }

  private gripOf(target: Element): HTMLElement | undefined {
    const { oGrip, oGrip2 } = this.slider;
    return [oGrip, oGrip2].find((grip) => grip?.contains(target)) ?? undefined;
  }

  /** An upright slider is a lying one that has been turned to the left. */
  private valueAt({ clientX, clientY }: Point): number {
    const { slider } = this;
    const box = Geometry.boxOf(slider.getDomRef('bar')!);
    // A bar from x 100 that is 200 wide gives a share of 0.25 at 150; for 0 to 80 that is 20, or
    // 60 from right to left. Beyond the bar the share leaves 0 to 1 and is not limited here. A bar
    // without size divides by 1 instead of 0.
    const share = slider.getVertical()
      ? (box.y + box.height - clientY) / (box.height || 1)
      : (clientX - box.x) / (box.width || 1);
    const [min, max] = [slider.getMin(), slider.getMax()];
    return min + (Localization.getRTL() ? 1 - share : share) * (max - min);
  }
}

export default RangeSliderInput;
