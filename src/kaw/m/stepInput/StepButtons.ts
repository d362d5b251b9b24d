/** The two buttons of a step input. A press takes one step; while it is held they repeat, ever faster. */
import { Timers } from '../../base/util/Timers.ts';
import followLanguage from '../../ui/core/followLanguage.ts';
import type { Icon } from '../../ui/core/Icon.ts';
import stopsScrolling from '../../ui/dom/stopsScrolling.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import type { StepInput } from '../StepInput.ts';
import getText from '../shared/getText.ts';

type Direction = 1 | -1;

/** Milliseconds before the first repetition, and between the fastest. */
const FIRST_DELAY = 500;
const LEAST_DELAY = 50;
const ACCELERATION = 0.8;

export class StepButtons {
  private readonly input: StepInput;
  private readonly timers = new Timers();
  private readonly icons: Map<Direction, Icon>;
  /** None before the first press. */
  private isDown: boolean | undefined;
  private hasSpun = false;

  constructor(input: StepInput) {
    this.input = input;
    this.icons = new Map([
      [-1, this.create(-1, 'decrementBtn', 'kaw-icon://less', 'STEP_INPUT_DECREASE_BTN')],
      [1, this.create(1, 'incrementBtn', 'kaw-icon://add', 'STEP_INPUT_INCREASE_BTN')],
    ]);
    window.addEventListener('contextmenu', this.onContextMenu);
    window.addEventListener('pointercancel', this.onPointerCancel);
  }

  isHeld(): boolean {
    return !!this.isDown;
  }

  /** Ends the steps of a button that is still held. */
  stop(): void {
    this.isDown = false;
    this.timers.stopAll();
  }

  update(): void {
    for (const [direction, icon] of this.icons) {
      icon.setVisible(this.input.getEditable());
      icon.toggleStyleClass('kawMStepInputIconDisabled', !this.canStep(direction));
    }
  }

  destroy(): void {
    this.timers.stopAll();
    window.removeEventListener('contextmenu', this.onContextMenu);
    window.removeEventListener('pointercancel', this.onPointerCancel);
  }

  private create(direction: Direction, suffix: string, src: string, textKey: string): Icon {
    const icon = this.input._field._addIcon(direction > 0 ? 'end' : 'begin', {
      id: this.input.getId(suffix),
      src,
      noTabStop: true,
      press: () => this.onPress(direction),
    })!;
    followLanguage(icon, () => icon.setTooltip(getText(textKey)));
    const release = () => this.release();
    icon.addDelegate(
      {
        ontouchstart: (event) => this.hold(direction, event),
        ontouchend: release,
        ontouchcancel: release,
        onmouseout: release,
        oncontextmenu(event) {
          event.stopImmediatePropagation(true);
          event.preventDefault();
        },
      },
      true,
    );
    return icon;
  }

  private canStep(direction: Direction): boolean {
    const { input } = this;
    const limit = (direction > 0 ? input.getMax() : input.getMin()) ?? direction * Infinity;
    return input._isChangeable() && (limit - input._workingValue) * direction > 0;
  }

  /** The release after a spin is no further step. */
  private onPress(direction: Direction): void {
    this.input._takeUpTyped();
    if (!this.hasSpun && this.canStep(direction)) {
      this.input._step(direction);
      this.input._commit();
    }
    this.hasSpun = false;
  }

  private hold(direction: Direction, event: ControlEvent): void {
    if (!event.button && !this.isDown && !stopsScrolling(event.originalEvent)) {
      this.isDown = true;
      this.hasSpun = false;
      this.spin(direction, FIRST_DELAY);
    }
  }

  private spin(direction: Direction, delay: number): void {
    const repeat = () => {
      if (this.canStep(direction)) {
        this.hasSpun = true;
        this.input._step(direction);
        this.spin(direction, Math.max(delay * ACCELERATION, LEAST_DELAY));
      }
    };
    this.timers.restart('spin', repeat, delay);
  }

  private release(): void {
    if (this.isDown) {
      this.stop();
      if (this.hasSpun) {
        this.input._commit();
      }
    }
  }

  /** A finger scrolls the page from a button on. Its touch goes on meanwhile, and would count as a long press. */
  private readonly onPointerCancel = () => this.release();

  /** A finger that has rested on a button would get the menu when it is lifted. */
  private readonly onContextMenu = (event: Event): void => {
    const { target } = event;
    const isOnIcons = target instanceof Element && target.matches('.kawMInputBaseIconContainer');
    if (this.isDown === false && isOnIcons) {
      event.preventDefault();
    }
  };
}

export default StepButtons;
