import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import type { DateRangeItem } from '../DateRangeItem.ts';
import type { DayDate } from '../DayDate.ts';
import CalendarUtils from './CalendarUtils.ts';
import { CalendarView } from './CalendarView.ts';
import type { DaySpan } from './dayTexts.ts';
import PickerRenderer from './PickerRenderer.ts';

export interface PickerItem {
  text: string;
  /** Where the text is abbreviated. */
  label?: string | undefined;
  secondaryText?: string | undefined;
  attributes: Record<string, string>;
}

/**
 * A page of months or years, of which the user picks one or an interval. Each item stands for a span
 * of days and is known by its first day.
 */
export abstract class Picker extends CalendarView {
  static {
    declareClass(this, 'kaw.ui.unified.calendar.Picker', {
      metadata: {
        abstract: true,
        library: 'kaw.ui.unified',
        properties: {
          /** Only the first of the selected dates counts. */
          _singleSelection: { type: 'boolean', defaultValue: true, visibility: 'hidden' },
        },
      },
      renderer: PickerRenderer,
    });
  }

  /** The mouse has picked an item, and is still down. */
  declare _isPressed: boolean;

  constructor(...args: Arguments<Picker>) {
    super(...args);
  }

  /** The first days of the items of the page. */
  abstract _getItemDays(): DayDate[];
  /** The days of the item in which a day lies. */
  abstract _getSpanOf(day: DayDate): DaySpan;
  abstract _isEnabled(first: DayDate): boolean;
  abstract _describeItem(first: DayDate): PickerItem;
  abstract _describeGrid(): { styleClass: string; textKey: string; columns: number };
  /** The position of the item that is to have the focus. */
  abstract _getFocusPosition(): number;
  abstract _setFocusPosition(position: number): void;
  /** Makes the item the picker's own month or year, without rendering. */
  abstract _takeValue(first: DayDate): void;

  override onAfterRendering(): void {
    const position = this._getFocusPosition();
    const navigation = this._initItemNavigation(this._describeGrid().columns, ['alt', 'meta']);
    navigation.setFocusedIndex(position);
    if (this._calendar?._givesFocusToPickers() ?? true) {
      navigation.focusItem(position);
    }
    this._previewUpTo(position);
  }

  override _onItemFocus(index: number, event: ControlEvent): void {
    this._setFocusPosition(index);
    if (this._pointer.isMousePress(event)) {
      this._isPressed = this._pick(index);
      this._pointer.consume(event);
    } else {
      this._previewUpTo(index);
    }
  }

  override onmouseover(event: ControlEvent): void {
    this._previewUpTo(this._indexOfItem(event.target));
  }

  /** A press on one item and a release on another pick an interval. */
  override _onMouseRelease(event: ControlEvent): boolean {
    if (!this._isPressed) {
      return false;
    }
    this._isPressed = false;
    const index = this._indexOfItem(event.target);
    const start = this._getOpenStart();
    if (start && !start.isSame(this._getItemDays()[index]) && this._pick(index)) {
      this._oItemNavigation?.focusItem(index);
    }
    this.fireSelect();
    return true;
  }

  /** The mouse has been released outside the picker. */
  override ontouchcancel(): void {
    if (this._isPressed) {
      this._isPressed = false;
      this.fireSelect();
    }
  }

  override _onFingerTap(event: ControlEvent): void {
    if (this._pick(this._indexOfItem(event.target))) {
      this.fireSelect();
    }
  }

  override onkawselect(event: ControlEvent): void {
    event.preventDefault();
    event.stopPropagation();
    this._onFingerTap(event);
  }

  /** Answers false for an item that is disabled or not there. */
  _pick(position: number): boolean {
    const first = this._getItemDays()[position];
    if (!first || !this._isEnabled(first)) {
      return false;
    }
    this._setFocusPosition(position);
    this._takeValue(first);
    this._select(first);
    return true;
  }

  _select(first: DayDate): void {
    if (this._selectsIntervals()) {
      this._getFirstItem()._pickForInterval(first);
    } else if (!this._calendar) {
      this._getFirstItem()._setDays(first);
    }
    this._showSelection();
  }

  /** Where a calendar only turns its pages with the picker, its selected days must stay as they are. */
  _selectsIntervals(): boolean {
    return this.getIntervalSelection() && (this._calendar?._selectsWith(this) ?? true);
  }

  _getFirstItem(): DateRangeItem {
    return this._getSelectedDates()[0] ?? this._addSelectedItem();
  }

  /** The first day of the item at which an unfinished interval starts. */
  _getOpenStart(): DayDate | undefined {
    const start = this._selectsIntervals() && this._getSelectedDates()[0]?._getOpenStart();
    return start ? this._getSpanOf(this._toDay(start)).start : undefined;
  }

  /** Whether a selected date, or an end of the selected interval, lies in the item of the day. */
  _isSelected(day: DayDate): boolean {
    const { start, end } = this._getSpanOf(day);
    return this._getSelectedDays().some((other) => !CalendarUtils._isOutside(other, start, end));
  }

  /** Whether the item of the day is one of the selected interval, its ends included. */
  _isInsideSelectionRange(day: DayDate): boolean {
    const interval = this._getInterval();
    const { start, end } = this._getSpanOf(day);
    return !!interval && !end.isBefore(interval[0]) && !start.isAfter(interval[1]);
  }

  _getSelectedDays(): DayDate[] {
    const items = this._getSelectedDates();
    const counted = this.getProperty('_singleSelection') ? items.slice(0, 1) : items;
    return this._getInterval() ?? counted.flatMap((item) => item._getDays().start ?? []);
  }

  _getInterval(): [DayDate, DayDate] | undefined {
    const { start, end } = this._getSelectedDates()[0]?._getDays() ?? {};
    return this.getIntervalSelection() && start && end
      ? CalendarUtils._inOrder(start, end)
      : undefined;
  }

  _showSelection(): void {
    const days = this._getItemDays();
    this._getItemElements().forEach((item, index) => {
      const isSelected = this._isSelected(days[index]);
      const isInside = !isSelected && this._isInsideSelectionRange(days[index]);
      item.classList.toggle('kawUiCalItemSel', isSelected);
      item.classList.toggle('kawUiCalItemSelBetween', isInside);
      item.setAttribute('aria-selected', String(isSelected || isInside));
    });
  }

  _previewUpTo(position: number): void {
    const start = this._getOpenStart();
    const end = start && this._getItemDays()[position];
    if (start && end) {
      this._markInterval(start, end);
    }
  }

  /** In the document alone. While the mouse is down, both ends look selected. */
  _markInterval(...ends: [DayDate, DayDate]): void {
    const [start, end] = CalendarUtils._inOrder(...ends);
    const days = this._getItemDays();
    this._getItemElements().forEach(({ classList }, index) => {
      const day = days[index];
      const isEnabled = this._isEnabled(day);
      classList.toggle(
        'kawUiCalItemSelBetween',
        isEnabled && CalendarUtils._isBetween(day, start, end),
      );
      if (this._isPressed) {
        classList.toggle('kawUiCalItemSel', isEnabled && (day.isSame(start) || day.isSame(end)));
      }
    });
  }
}

export default Picker;
