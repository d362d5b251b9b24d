import Device from '../../../Device.ts';
import type { ControlEvent } from '../../../events/ControlEvent.ts';
import Gestures from '../../../events/Gestures.ts';
import type { DayDate } from '../../DayDate.ts';
import arrowOf from '../arrowOf.ts';
import type { Month } from '../Month.ts';

/**
 * The focus among the days of a month. It stays on the month's own, enabled days: a move to another
 * month is only reported, since it is the calendar's to show that month.
 */
export class DayFocus {
  readonly #month: Month;
  /** The focus that a finger brings to a day of another month must not turn the page under it. */
  touchedDay: DayDate | undefined;
  /** The month's date takes the focus once, after the next rendering. */
  isPending = false;

  constructor(month: Month) {
    this.#month = month;
  }

  afterRendering(): void {
    const index = Math.max(0, this.#indexOf(this.#month._getDate()));
    const navigation = this.#month._initItemNavigation(7, ['alt']).setFocusedIndex(index);
    if (this.isPending) {
      this.isPending = false;
      navigation.focusItem(index, undefined, true);
    }
  }

  /** Makes the day the month's date. On a phone its cell only becomes the one that the keys start from. */
  focusDay(day: DayDate): void {
    const month = this.#month;
    const index = this.#indexOf(day);
    if (!day.isSame(month._getDate())) {
      month._setDate(day);
    }
    if (index >= 0 && Device.system.phone) {
      month._oItemNavigation?.setFocusedIndex(index);
    } else {
      month._oItemNavigation?.focusItem(index);
    }
  }

  /** Settles what it means that the user has moved the focus to a cell. Answers the day that is meant. */
  arriveAt(index: number, event: ControlEvent): DayDate {
    const month = this.#month;
    const current = month._getDate();
    const given = month._getDayAt(month._getItemElements()[index]);
    const day = this.#findJumpTarget(given, event) ?? given ?? current;
    // the tap may have put other days under the finger, before the device gives the focus to what it finds there
    const isTouched =
      event.type === 'focusin' && (day.isSame(this.touchedDay) || Gestures.awaitsMouseEvents());
    this.touchedDay = undefined;

    if (this.#isOwn(day)) {
      this.focusDay(day);
      this.#report(day, false);
    } else {
      this.focusDay(current);
      if (event.type === 'mousedown' || isTouched || !month._checkDateEnabled(day)) {
        month.fireFocus({ date: current.toLocalJSDate(), otherMonth: false, restoreOldDate: true });
      } else {
        this.#report(day, true);
      }
    }
    return day;
  }

  crossBorder(event: ControlEvent): void {
    const { direction = 0, by = 'item' } = arrowOf(event) ?? {};
    const day = this.#month._getDate();
    const days = direction * (by === 'row' ? 7 : 1);
    this.#report(by === 'page' ? day.plusMonths(direction) : day.plusDays(days), true);
  }

  leapYears(count: number): void {
    this.#report(this.#month._getDate().plusMonths(12 * count), true);
  }

  /** Home and End with Ctrl or Meta lead to the month's own first and last day. */
  #findJumpTarget(given: DayDate | undefined, event: ControlEvent): DayDate | undefined {
    const isHome = event.type === 'kawhomemodifiers';
    const isJump = (event.ctrlKey || event.metaKey) && (isHome || event.type === 'kawendmodifiers');
    if (!isJump || (given && this.#isOwn(given))) {
      return undefined;
    }
    const own = this.#month._getVisibleDays().filter((day) => this.#isOwn(day));
    return own.at(isHome ? 0 : -1);
  }

  #isOwn(day: DayDate): boolean {
    return this.#month._holds(day) && this.#month._checkDateEnabled(day);
  }

  #indexOf(day: DayDate): number {
    return this.#month._getVisibleDays().findIndex((other) => other.isSame(day));
  }

  #report(day: DayDate, otherMonth: boolean): void {
    this.#month.fireFocus({ date: day.toLocalJSDate(), otherMonth });
  }
}

export default DayFocus;
