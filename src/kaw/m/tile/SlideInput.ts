/**
 * Taps, keys and the focus on a slide tile. The cycle rests while the keyboard's focus is inside; the
 * focus that comes with a finger or the mouse leaves it alone.
 */
import { Timers } from '../../base/util/Timers.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import Keys from '../../ui/events/KeyCodeTable.ts';
import PseudoEvents from '../../ui/events/PseudoEvents.ts';
import type { SlideTile } from '../SlideTile.ts';

/**
 * Other keys yield undefined here, and `keyUp` then takes no step.
 */
const STEP_KEYS = new Map<number | undefined, 1 | -1>([
  [Keys.B, -1],
  [Keys.F, 1],
]);

/**
 * Events change `_show` first and the description after it, since the description reads the index
 * and the pause flag. What must last from one event to the next is kept in the flags and in
 * `heldKeys`.
 */
export class SlideInput {
  private readonly slides: SlideTile;
  private readonly timers = new Timers();
  /**
   * A key is entered when it goes down and removed when it comes up. Losing the focus empties the
   * set.
   */
  private readonly heldKeys = new Set<number | undefined>();
  private isPointerDown = false;
  /**
   * Set when the keyboard's focus has interrupted a running cycle, so that `focusOut` knows
   * whether to start it again.
   */
  private resumesOnLeave = false;
  /** After either of these the user has just heard the description. */
  private hasTabbed = false;
  private hasToggled = false;

  constructor(slides: SlideTile) {
    this.slides = slides;
  }

  stop(): void {
    this.timers.stopAll();
  }

  pointerDown(): void {
    // A reset still pending from the last `pointerUp` would otherwise clear the flag in the middle
    // of this press.
    this.timers.stopAll();
    this.isPointerDown = true;
  }

  /** A finger's focus comes after its end, with the tap. */
  pointerUp(): void {
    // Clearing the flag at once would make `focusIn` take the focus that follows for the
    // keyboard's, and pause the cycle.
    this.timers.start(() => {
      this.isPointerDown = false;
    });
  }

  tap(event: ControlEvent): void {
    const { slides } = this;
    const indicator = slides._controls.indexOfIndicator(event.target);
    // a tile that is pressed takes the focus, but will slide away
    if (
      slides._isInActionScope() ||
      document.activeElement === slides._getShownTile()?.getDomRef()
    ) {
      slides.focus();
    }

    if (slides._isInActionScope()) {
      // While actions are offered, a tap goes to the press event, and the indicators and the pause
      // icon do not react.
      slides.firePress(slides._scopeButtons.pressOf(event));
      event.preventDefault();
    } else if (indicator >= 0) {
      slides._show.slideTo(indicator);
      slides._description.update();
    } else if (slides._controls.pauseIcon.getDomRef()?.contains(event.target)) {
      this.toggle();
    }
  }

  pressArrow(direction: 1 | -1): void {
    const { slides } = this;
    // Pausing comes first: the end of a slide resumes the cycle unless it is paused.
    slides._show.pause();
    slides._show.step(direction);
    slides._description.tellPosition();
  }

  keyDown(event: ControlEvent): void {
    this.heldKeys.add(event.which);
    this.hasTabbed ||= event.which === Keys.TAB;
    // The shown tile gets both halves of Enter, this one and the one in `keyUp`, because it acts
    // on a key that went down on it.
    if (this.isOwn('kawenter', event) && !this.slides._isInActionScope()) {
      this.slides._getShownTile()?.onkeydown(event);
    } else if (this.isOwn('kawspace', event)) {
      event.preventDefault(); // no scrolling
    }
  }

  keyUp(event: ControlEvent): void {
    const { slides } = this;
    const direction = STEP_KEYS.get(event.which);
    // A key that went down elsewhere, or before the focus moved, is not in the set and does
    // nothing.
    if (!this.heldKeys.delete(event.which)) {
      return;
    }
    if (slides._isInActionScope()) {
      this.pressByKey(event);
    } else if (this.isOwn('kawenter', event)) {
      slides._getShownTile()?.onkeyup(event);
    } else if (this.isOwn('kawspace', event)) {
      this.toggle();
      this.hasToggled = true;
    } else if (direction && slides._show.isPaused) {
      slides._show.step(direction);
      slides._description.update();
    }
  }

  focusIn({ target }: ControlEvent): void {
    const { slides } = this;
    if (!this.isPointerDown) {
      // The focus may move on inside the tile, when the cycle is already paused. A plain
      // assignment would then lose the fact that it had been running.
      this.resumesOnLeave ||= !slides._show.isPaused;
      slides._show.pause();
    }

    if (target === slides.getDomRef()) {
      slides._description.update();
    } else if (slides._controls.isArrow(target)) {
      if (this.hasTabbed || this.hasToggled) {
        slides._description.clear();
      } else {
        slides._description.tellPosition();
      }
      // The toggle silences one arrival at an arrow, whereas `hasTabbed` holds until the focus
      // leaves the tile.
      this.hasToggled = false;
    }
  }

  focusOut({ relatedTarget }: ControlEvent): void {
    this.heldKeys.clear();
    this.slides._forgetKeysOfShownTile();
    // When the focus just moves within the tile, the cycle stays paused and the flags stay. A
    // missing `relatedTarget` counts as outside.
    if (this.isInside(relatedTarget)) {
      return;
    }
    if (this.resumesOnLeave && !this.isPointerDown) {
      this.resumesOnLeave = false;
      this.slides._show.resume();
    }
    this.isPointerDown = false;
    this.hasTabbed = false;
  }

  /** What the user has chosen outlasts the focus. */
  private toggle(): void {
    const { _show: show, _description: description } = this.slides;
    if (show.isPaused) {
      show.resume();
    } else {
      show.pause();
    }
    // A pause by the user clears the flag, so leaving does not restart the cycle. After a resume
    // by the user it is set, and a later pause through the focus ends on leaving.
    this.resumesOnLeave = !show.isPaused;
    description.update();
  }

  private pressByKey(event: ControlEvent): void {
    const parameters = this.slides._scopeButtons.pressOfKey(event);
    if (parameters) {
      this.slides.firePress(parameters);
      event.preventDefault();
    }
  }

  /** Buttons and links inside keep Enter and Space for themselves. */
  private isOwn(key: 'kawenter' | 'kawspace', event: ControlEvent): boolean {
    // The search goes up through the ancestors and may find a button or link around the slide
    // tile; the check for being inside rules that out. A link with the class `kawMGT` does not
    // count as taken.
    const isTaken = this.isInside(event.target.closest('button, a:not(.kawMGT)'));
    return PseudoEvents.events[key].fnCheck(event) && !isTaken;
  }

  private isInside(element: Element | null | undefined): boolean {
    return !!element && !!this.slides.getDomRef()?.contains(element);
  }
}

export default SlideInput;
