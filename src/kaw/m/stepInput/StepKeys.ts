/** What keys and the mouse wheel do to a step input. Their steps are shown at once and committed later. */
import { Timers } from '../../base/util/Timers.ts';
import type { EventDelegate } from '../../ui/core/Element.ts';
import Device from '../../ui/Device.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import Keys from '../../ui/events/KeyCodeTable.ts';
import type { StepInput } from '../StepInput.ts';

const DIRECTIONS = new Map<number | undefined, 1 | -1>([
  [Keys.ARROW_UP, 1],
  [Keys.ARROW_DOWN, -1],
  [Keys.PAGE_UP, 1],
  [Keys.PAGE_DOWN, -1],
]);

/** Milliseconds for which the field shows that it has refused what was typed. */
const REFUSAL_TIME = 1000;

/** After so many milliseconds without an event the wheel begins to turn anew. */
const WHEEL_PAUSE = 400;

export class StepKeys {
  readonly delegate: EventDelegate = { onkeydown: (event) => this.onKey(event) };

  private readonly input: StepInput;
  private readonly timers = new Timers();
  private lastWheel = 0;
  /** The wheel has begun to turn outside of the field. */
  private isScrolling = false;
  private readonly wheelEvent = Device.browser.firefox ? 'DOMMouseScroll' : 'mousewheel';
  private isPasting = false;

  constructor(input: StepInput) {
    this.input = input;
  }

  restrictDecimals(): void {
    const field = this.input._field;
    const text = this.input._text.restrict(field.getValue());
    if (text !== field.getValue()) {
      field.updateDomValue(text);
      if (!this.isPasting) {
        this.refuse();
      }
    }
    this.isPasting = false;
  }

  /** Shows for a moment that what was typed does not count. */
  refuse(): void {
    this.showRefusal(true);
    this.timers.restart('refusal', () => this.showRefusal(false), REFUSAL_TIME);
  }

  startWheel(): void {
    this.input.getDomRef()?.addEventListener(this.wheelEvent, this.onWheel);
    document.addEventListener(this.wheelEvent, this.noteWheel, { capture: true, passive: true });
  }

  stopWheel(): void {
    this.input.getDomRef()?.removeEventListener(this.wheelEvent, this.onWheel);
    document.removeEventListener(this.wheelEvent, this.noteWheel, { capture: true });
  }

  destroy(): void {
    this.stopWheel();
    this.timers.stopAll();
  }

  private onKey(event: ControlEvent): void {
    const { input } = this;
    const direction = DIRECTIONS.get(event.which);
    this.isPasting = event.which === Keys.V && !!(event.ctrlKey || event.metaKey);
    if (!input._isChangeable()) {
      return;
    }
    const isPending = input._workingValue !== input.getValue();
    if (event.which === Keys.ENTER && isPending) {
      event.preventDefault();
      input._commit();
    } else if (event.which === Keys.ESCAPE && (isPending || input._isUnreadable)) {
      event.preventDefault();
      event.setMarked();
      input._accept(input.getValue());
    } else if (direction) {
      event.preventDefault();
      event.setMarked();
      input._takeUpTyped();
      const count = this.countSteps(event, direction);
      if (count) {
        input._step(count);
      }
    }
  }

  /** The way to a limit is taken as a count of steps, so steps below 1 cover only a part of it. */
  private countSteps(event: ControlEvent, direction: 1 | -1): number {
    const { input } = this;
    const { shiftKey, altKey } = event;
    const isPage = event.which === Keys.PAGE_UP || event.which === Keys.PAGE_DOWN;
    const isShifted = shiftKey && !altKey;
    const hasCommand = !!(event.ctrlKey || event.metaKey);

    if (isShifted && isPage !== hasCommand) {
      const limit = direction > 0 ? input.getMax() : input.getMin();
      return (limit ?? input._workingValue) - input._workingValue;
    }
    return isPage || isShifted ? direction * input.getLargerStep() : direction;
  }

  /** Who scrolls the page goes on scrolling when the field comes under the pointer. */
  private readonly noteWheel = ({ target }: Event): void => {
    const now = Date.now();
    const isInside = !!this.input.getDomRef()?.contains(target as Node);
    if (!isInside || now - this.lastWheel > WHEEL_PAUSE) {
      this.isScrolling = !isInside;
    }
    this.lastWheel = now;
  };

  private readonly onWheel = (event: Event & { detail?: number; wheelDelta?: number }): void => {
    const { input } = this;
    const hasFocus = !!input.getDomRef()?.contains(document.activeElement);
    if (hasFocus && input._isChangeable() && !this.isScrolling) {
      event.preventDefault();
      const isUp = event.detail ? event.detail < 0 : (event.wheelDelta ?? 0) > 0;
      input._step(isUp ? 1 : -1);
    }
  };

  private showRefusal(isShown: boolean): void {
    this.input._field.toggleStyleClass('kawMStepInputRefused', isShown);
  }
}

export default StepKeys;
