/** Moves the handles of a slider by finger, mouse and keys. */
import type { EventDelegate } from '../../ui/core/Element.ts';
import PageGeometry from '../../ui/dom/PageGeometry.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import Keys from '../../ui/events/KeyCodeTable.ts';
import { SidewaysFinger } from '../../ui/events/SidewaysFinger.ts';
import followDrag from '../popup/followDrag.ts';
import type { Slider } from '../Slider.ts';
import decimals from '../shared/decimals.ts';

/** Page keys move by this share of the range. */
const PAGES = 10;

interface Drag {
  /** Of the handle; none while handles on one spot wait for the direction to choose among them. */
  index: number | undefined;
  /**
   * The values at the press. end() compares them with those at the release, so a handle that has
   * returned to its place fires no change.
   */
  before: number[];
  /**
   * Set for the mouse alone, whose moves come through followDrag. Where it is absent,
   * followFinger() moves the handle itself.
   */
  stopFollowing?: () => void;
}

export class SliderInput {
  readonly delegate: EventDelegate = {
    ontouchstart: (event) => this.begin(event),
    ontouchmove: (event) => this.followFinger(event),
    ontouchend: () => this.release(true),
    ontouchcancel: () => this.release(false),
    onkawincrease: (event) => this.moveBy(event, this.slider._getStep()),
    onkawdecrease: (event) => this.moveBy(event, -this.slider._getStep()),
    onkawplus: (event) => this.moveBy(event, this.slider._getStep()),
    onkawminus: (event) => this.moveBy(event, -this.slider._getStep()),
    onkawpageup: (event) => this.moveBy(event, this.getPage()),
    onkawpagedown: (event) => this.moveBy(event, -this.getPage()),
    onkawhome: (event) => this.moveBy(event, -Infinity),
    onkawend: (event) => this.moveBy(event, Infinity),
    onkeydown: (event) => {
      if (event.which === Keys.F2) {
        this.slider._tooltips?.edit(this.indexOf(event.target));
      }
    },
  };

  private readonly slider: Slider;
  private readonly finger = new SidewaysFinger();
  private drag: Drag | undefined;

  constructor(slider: Slider) {
    this.slider = slider;
  }

  destroy(): void {
    const { drag } = this;
    this.drag = undefined;
    drag?.stopFollowing?.();
  }

  private begin(event: ControlEvent): void {
    if (event.targetTouches?.[0] && !event.button && !this.drag && this.slider.getEnabled()) {
      event.setMarked();
      if (event.originalEvent instanceof MouseEvent) {
        this.grab(event);
      } else {
        this.finger.wait(event);
      }
    }
  }

  private grab(press: ControlEvent): void {
    const { slider } = this;
    const start = placeOf(press.targetTouches![0]);
    const before = slider._getValues();
    const pressed = this.indexOf(press.target);
    // Two handles with equal values cover each other, so the pressed one says nothing about which
    // is meant; moveTo() chooses by the direction.
    const isOnOneSpot = before.length > 1 && before[0] === before[1];
    this.drag = { before, index: pressed < 0 || isOnOneSpot ? undefined : pressed };
    slider.setProperty('handlePressed', true);
    this.focus(Math.max(pressed, 0));

    if (press.originalEvent instanceof MouseEvent) {
      press.preventDefault(); // the focus stays on the handle
      const onMove = (right: number) => this.moveTo(start + right);
      this.drag.stopFollowing = followDrag(press, onMove, () => this.end());
    }
    // A press on the track moves a handle at once. A press on a handle waits for a move, or one
    // off its centre could already change the value.
    if (pressed < 0) {
      this.moveTo(start);
    }
  }

  private followFinger(event: ControlEvent): void {
    const press = this.finger.move(event);
    if (press) {
      this.grab(press);
    }
    const point = event.changedTouches?.[0];
    if (point && this.drag && !this.drag.stopFollowing) {
      event.setMarked();
      event.preventDefault();
      this.moveTo(placeOf(point));
    }
  }

  private moveTo(x: number): void {
    const { slider, drag } = this;
    const track = slider.getDomRef('inner');
    const box = track && PageGeometry.boxOf(track);
    if (!drag || !box?.width) {
      return;
    }
    // A track that begins at 100 and is 200 wide gives 25 percent for an x of 150, or 75 where the
    // slider starts on the right.
    const fromLeft = ((x - box.x) / box.width) * 100;
    const percent = slider._getStartSide() === 'left' ? fromLeft : 100 - fromLeft;
    const value = slider._getValueOfPercent(percent);
    // With one handle the middle is Infinity, so the index is 0. With handles at 20 and 60 the
    // middle is 40: a value of 50 takes the second, 40 the first. With both at 30, 35 takes the
    // second and 25 the first.
    const [lower, upper = Infinity] = slider._getValues();
    const index = drag.index ?? Number(value > (lower + upper) / 2);
    if (slider._moveHandle(index, value) && drag.index === undefined) {
      drag.index = index;
      this.focus(index);
    }
  }

  /**
   * A tap has not become a drag, so it is grabbed and ended here in one go. A cancelled touch
   * drops the tap, but a drag under way still ends with its change.
   */
  private release(isDone: boolean): void {
    const tap = this.finger.end();
    if (tap && isDone) {
      this.grab(tap);
    }
    this.end();
  }

  private end(): void {
    const { slider, drag } = this;
    if (drag) {
      this.destroy();
      slider.setProperty('handlePressed', false);
      if (slider._getValues().some((value, index) => value !== drag.before[index])) {
        slider.fireChange(slider._getEventParameters());
      }
    }
  }

  private moveBy(event: ControlEvent, distance: number): void {
    const index = this.indexOf(event.target);
    if (index >= 0 && this.slider.getEnabled()) {
      event.setMarked();
      event.preventDefault();
      const value = this.slider._getValues()[index];
      this.slider._commitHandle(index, this.ceilToStep(value) + distance);
    }
  }

  /** The upper limit may lie between two steps, of which the lower one must not be skipped. */
  private ceilToStep(value: number): number {
    // With min 0, step 10 and a value of 95, 9.5 becomes 10 and the result 100, so a step down
    // leads to 90 and not to 85. Rounding first keeps a residue such as 7.00000000001 from
    // counting as 8 steps.
    const [min, step] = [this.slider.getMin(), this.slider._getStep()];
    return min + Math.ceil(decimals.round((value - min) / step, 10)) * step;
  }

  private getPage(): number {
    const { slider } = this;
    // From 0 to 100 with a step of 1 a page is 10; with a step of 25 it is 25, as a page is at
    // least one step.
    return Math.max(slider._getStep(), (slider.getMax() - slider.getMin()) / PAGES);
  }

  /**
   * Gives -1 unless the element is itself a handle. grab() takes that for a press on the track,
   * and moveBy() ignores the key.
   */
  private indexOf(element: Element): number {
    return this.slider._getHandleIds().indexOf(element.id);
  }

  private focus(index: number): void {
    document.getElementById(this.slider._getHandleIds()[index])?.focus();
  }
}

export default SliderInput;

/** From the left, in the pixels in which the drag is told. */
function placeOf({ clientX }: { clientX: number }): number {
  return clientX / PageGeometry.zoom();
}
