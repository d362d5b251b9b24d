/*
 * Translates events of a month into calls on its selection and reports the result. A mouse press
 * selects at once but fires only on release, because a drag may still change the interval;
 * fingers, keys and week numbers fire straight away. The press flag and the drag live from press
 * to release, and each way of ending a press goes through the release method, which clears them
 * before it fires.
 */
import type { ControlEvent } from '../../../events/ControlEvent.ts';
import Keys from '../../../events/KeyCodeTable.ts';
import type { DayDate } from '../../DayDate.ts';
import type { Month } from '../Month.ts';

/** Turns mouse, finger and keys into selections of a month. Each completed one fires "select" once. */
export class DayInput {
  readonly #month: Month;
  /** The mouse has selected something, and is still down. */
  #isPressed = false;
  /** While the mouse drags an interval: the end that stays, and the one that follows the mouse. */
  #drag: { anchor: DayDate; reached: DayDate } | undefined;
  /** A key that is held repeats; Space would toggle a day again and again. */
  #isSpaceDown = false;

  constructor(month: Month) {
    this.#month = month;
  }

  // mouse

  pressDay(day: DayDate, event: ControlEvent): void {
    const month = this.#month;
    // Read before the selection changes, since this press may complete the open interval. A drag
    // then runs from the earlier start, otherwise from the pressed day.
    const anchor = month._selection.getOpenStart() ?? day;
    // Must be read before the drag is stopped. A press during a drag ends that drag and starts no
    // new one.
    const wasDragging = !!this.#drag;
    this.stopDragging();

    this.#isPressed = this.#select(day, event);
    if (this.#isPressed && month.getIntervalSelection() && !wasDragging) {
      this.#drag = { anchor, reached: day };
      // The document is watched so that the drag can go on outside this month's element.
      document.addEventListener('mousemove', this.#onMouseMove);
    }
    month._pointer.consume(event);
  }

  /** Answers whether that has completed a selection. */
  release(): boolean {
    const wasPressed = this.#isPressed;
    // Cleared before the event fires, so a second release, for example when the focus leaves,
    // answers false and fires nothing.
    this.#isPressed = false;
    this.stopDragging();
    if (wasPressed) {
      this.#month.fireSelect();
    }
    return wasPressed;
  }

  stopDragging(): void {
    this.#drag = undefined;
    // Works without a drag too, as removing a listener that is not registered does nothing. It
    // needs the same function that was added, hence the arrow function field.
    document.removeEventListener('mousemove', this.#onMouseMove);
  }

  onmousedown(event: ControlEvent): void {
    if (this.#month._pointer.isMousePress(event)) {
      // A week fires at once and does not set the press flag, so the release that follows does not
      // fire again.
      this.#selectWeekAt(event.target);
    }
  }

  /** The mouse has been released outside the month. */
  ontouchcancel(): void {
    this.release();
  }

  onkawfocusleave({ relatedControlId }: ControlEvent): void {
    // The key may be let go elsewhere, and this month would then miss the keyup and go on ignoring
    // Space.
    this.#isSpaceDown = false;
    // The focus moves to a sibling month when a drag is followed there, and that must not end the
    // drag.
    if (!this.#month._getSiblings().some((month) => month.getId() === relatedControlId)) {
      this.release();
    }
  }

  onmouseover({ target }: ControlEvent): void {
    const { _selection: selection } = this.#month;
    const start = selection.getOpenStart();
    const day = start && this.#month._getDayAt(target);
    if (start && day) {
      selection.preview(start, day);
    }
  }

  /** A drag goes on in the months beside this one. */
  readonly #onMouseMove = ({ target }: MouseEvent): void => {
    const drag = this.#drag;
    // Once the month has no element, a further move ends the drag and removes the listener.
    if (!drag || !this.#month.getDomRef()) {
      this.release();
      return;
    }
    for (const month of this.#month._getSiblings()) {
      const day = month._getDayAt(target as Element);
      // The mouse moves many times within one cell; only a newly reached, enabled day changes the
      // interval.
      if (day && !day.isSame(drag.reached) && month._checkDateEnabled(day)) {
        drag.reached = day;
        this.#month._selection.selectInterval(drag.anchor, day);
        this.#follow(month, day);
      }
    }
  };

  // finger

  ontouchstart(event: ControlEvent): void {
    // Kept until the focus arrives, where it is compared with the focused day and cleared.
    this.#month._focus.touchedDay = this.#month._getDayAt(event.target);
  }

  tap(event: ControlEvent): void {
    const month = this.#month;
    const day = month._getDayAt(event.target);
    if (!day) {
      this.#selectWeekAt(event.target);
    } else if (this.#select(day, event)) {
      this.#follow(month, day);
      month.fireSelect();
    }
  }

  // keys

  onkawselect(event: ControlEvent): void {
    const day = this.#month._getDayAt(event.target);
    if (!day || this.#isSpaceDown || this.#isVetoed()) {
      return;
    }
    // Set even if the day turns out not to be selectable. Other keys leave it false, so they may
    // repeat.
    this.#isSpaceDown = event.keyCode === Keys.SPACE;
    event.preventDefault();
    event.stopPropagation();
    if (this.#month._selection.selectDay(day)) {
      this.#month.fireSelect();
    }
  }

  onkeyup(): void {
    this.#isSpaceDown = false;
  }

  onkawselectmodifiers(event: ControlEvent): void {
    const month = this.#month;
    const day = event.shiftKey && month._getDayAt(event.target);
    if (!day) {
      return;
    }
    event.preventDefault();
    if (event.keyCode === Keys.SPACE) {
      // Shift with Space is for the whole week, with any other key for the days up to this one.
      if (!this.#isVetoed()) {
        this.#selectWeek(month._getWeekStart(day), false);
      }
    } else if (month._selection.isOfSeveralDays()) {
      month._selection.selectUpTo(day);
      month.fireSelect();
    }
  }

  onkawpageupmodifiers(event: ControlEvent): void {
    this.#leap(-1, event);
  }

  onkawpagedownmodifiers(event: ControlEvent): void {
    this.#leap(1, event);
  }

  #leap(direction: 1 | -1, event: ControlEvent): void {
    event.preventDefault();
    // Page keys move by 1 year, or by 10 with Ctrl or Meta, which makes 120 months.
    this.#month._focus.leapYears(direction * (event.ctrlKey || event.metaKey ? 10 : 1));
  }

  /** Answers whether anything was selected. */
  #select(day: DayDate, { shiftKey }: ControlEvent): boolean {
    const { _selection: selection } = this.#month;
    // Shift extends the selection only where several days can be selected; otherwise the day is
    // treated as a plain one.
    if (shiftKey && selection.isOfSeveralDays()) {
      selection.selectUpTo(day);
      return true;
    }
    return selection.selectDay(day);
  }

  /** The focus follows to a day, unless that would turn the page. */
  #follow(month: Month, day: DayDate): void {
    if (month._holds(day)) {
      month._focus.focusDay(day);
      month.fireFocus({ date: day.toLocalJSDate(), otherMonth: false });
    }
  }

  /** A week's number stands before its first day. */
  #selectWeekAt(target: HTMLElement): void {
    const row = target.closest('.kawUiCalWeekNum')?.parentElement;
    // The row's last cell stands for some day of the week, from which the week's start is found.
    const inWeek = this.#month._getDayAt(row?.lastElementChild);
    if (inWeek) {
      this.#selectWeek(this.#month._getWeekStart(inWeek), true);
    }
  }

  #selectWeek(weekStart: DayDate, takesFocus: boolean): void {
    const month = this.#month;
    const outcome = month._selection.allowsWeeks()
      ? month._selection.toggleWeek(weekStart)
      : undefined;
    // The focus follows even if the week was left unchanged, whereas the event needs a change.
    if (outcome && takesFocus) {
      this.#follow(month, outcome.first);
    }
    if (outcome?.isChanged) {
      month.fireSelect();
    }
  }

  #isVetoed(): boolean {
    // Only an explicit false forbids; without an owner or its method the keys work. Mouse and
    // finger do not ask.
    return this.#month._getOwner()?._isMultiDatesSelectionHeaderAllowed?.() === false;
  }
}

export default DayInput;
