import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import { DayDate } from '../DayDate.ts';
import arrowOf from './arrowOf.ts';
import dayTexts, { type DaySpan } from './dayTexts.ts';
import isCutOff from './isCutOff.ts';
import { Picker, type PickerItem } from './Picker.ts';

const DECEMBER = 11;

/** The months of one year to pick from, all at once or in pages. */
export class MonthPicker extends Picker {
  static {
    declareClass(this, 'kaw.ui.unified.calendar.MonthPicker', {
      metadata: {
        library: 'kaw.ui.unified',
        properties: {
          /** The selected month, from 0. */
          month: { type: 'int', defaultValue: 0 },
          /** How many are shown at a time. */
          months: { type: 'int', defaultValue: 12 },
          /** 0 puts all in one row. */
          columns: { type: 'int', defaultValue: 3 },
          _focusedMonth: { type: 'int', defaultValue: 0, visibility: 'hidden' },
          _firstMonth: { type: 'int', defaultValue: 0, visibility: 'hidden' },
        },
        events: {
          /** A key has turned the page. The offset is the years that this has led on or back. */
          pageChange: { parameters: { offset: 'int' } },
        },
      },
    });
  }

  declare _iMinMonth: number;
  declare _iMaxMonth: number;
  /** Without it, the present year. */
  declare _iYear: number | undefined;
  declare _bNamesLengthChecked: boolean;
  /** Whether the full names fit. */
  declare _bLongMonth: boolean;

  constructor(...args: Arguments<MonthPicker>) {
    super(...args);
  }

  override init(): void {
    super.init();
    this._iMinMonth = 0;
    this._iMaxMonth = DECEMBER;
    this._bNamesLengthChecked = false;
    this._bLongMonth = true;
  }

  /** Shows its page. Once rendered, it is selected too, unless an interval is being picked. */
  setMonth(given: number | null | undefined): this {
    const month: number = this.validateProperty('month', given);
    if (month < 0 || month > DECEMBER) {
      throw new Error(`Property month must be between 0 and 11; ${this}`);
    }
    this.setProperty('month', month);
    this._showPageOf(month);
    if (this.getDomRef() && !this.getIntervalSelection()) {
      this._select(this._getFirstDayOf(month));
    }
    return this;
  }

  setMonths(count: number | null | undefined): this {
    this.setProperty('months', count);
    this._showPageOf(this.getProperty('_focusedMonth'));
    return this;
  }

  /** The months that may be picked. What is no month stands for January and December. */
  setMinMax(min?: number | string | null, max?: number | string | null): this {
    const [first, last] = [toMonth(min) ?? 0, toMonth(max) ?? DECEMBER].sort((a, b) => a - b);
    if (first !== this._iMinMonth || last !== this._iMaxMonth) {
      this._iMinMonth = first;
      this._iMaxMonth = last;
      this.invalidate();
    }
    return this;
  }

  getStartMonth(): number {
    return this.getProperty('_firstMonth');
  }

  /** After the last page comes the first. */
  nextPage(): this {
    const count = this._getPageSize();
    const first = Math.min((this.getStartMonth() + count) % 12, 12 - count);
    return this._showPage(first, Math.min(this.getProperty('_focusedMonth') + count, DECEMBER));
  }

  previousPage(): this {
    const count = this._getPageSize();
    const first = Math.max(this.getStartMonth() - count, 0);
    return this._showPage(first, Math.max(this.getProperty('_focusedMonth') - count, 0));
  }

  /** Each page is measured when it is shown, until one has a name that doesn't fit. */
  override onAfterRendering(): void {
    super.onAfterRendering();
    if (this._bLongMonth && (!this._bNamesLengthChecked || this._getPageSize() < 12)) {
      this._bNamesLengthChecked = true;
      if (this._getItemElements().some(isCutOff)) {
        this._bLongMonth = false;
        this.invalidate();
      }
    }
  }

  override onThemeChanged(): void {
    this._bNamesLengthChecked = false;
    this._bLongMonth = true;
    if (this.getDomRef()) {
      this.invalidate();
    }
  }

  /** With all months shown there is no page to turn. */
  override _handleBorderReached(event: ControlEvent): void {
    const arrow = arrowOf(event);
    const count = this._getPageSize();
    if (arrow && count < 12) {
      const step = { item: 1, row: this.getColumns() || 1, page: count }[arrow.by];
      const target = this.getProperty('_focusedMonth') + arrow.direction * step;
      const offset = Math.floor(target / 12);
      this._showPageOf(target - offset * 12);
      this.firePageChange({ offset });
    }
  }

  _setYear(year: number): this {
    if (year !== this._iYear) {
      this._iYear = year;
      this.invalidate();
    }
    return this;
  }

  /** The months become those of that day's year. */
  _setDate(day: DayDate): this {
    return this._setYear(this._toDay(day).getYear());
  }

  _getFirstDayOf(month: number): DayDate {
    const year = this._iYear ?? this._toDay().getYear();
    return new DayDate(year, month, 1, this._getPrimaryCalendarType());
  }

  _getDisplayedSecondaryDates(month: number): DaySpan {
    const span = this._getSpanOf(this._getFirstDayOf(month));
    return dayTexts.inCalendar(span, this._getSecondaryCalendarType());
  }

  /** Before anything is selected, a picker that stands alone shows its month as selected. */
  override _getSelectedDays(): DayDate[] {
    const isUntouched = !this._calendar && this.getSelectedDates().length === 0;
    return isUntouched ? [this._getFirstDayOf(this.getMonth())] : super._getSelectedDays();
  }

  override _getItemDays(): DayDate[] {
    const first = this._getFirstDayOf(this.getStartMonth());
    return Array.from({ length: this._getPageSize() }, (_, index) => first.startOfMonth(index));
  }

  override _getSpanOf(day: DayDate): DaySpan {
    return { start: day.startOfMonth(), end: day.endOfMonth() };
  }

  override _isEnabled(first: DayDate): boolean {
    return first.getMonth() >= this._iMinMonth && first.getMonth() <= this._iMaxMonth;
  }

  override _describeItem(first: DayDate): PickerItem {
    const month = first.getMonth();
    const name = dayTexts.month(first, 'wide');
    return {
      text: this._bLongMonth ? name : dayTexts.month(first, 'abbreviated'),
      label: this._bLongMonth ? undefined : name,
      secondaryText: this._getSecondaryCalendarType()
        ? dayTexts.months(this._getDisplayedSecondaryDates(month), 'abbreviated')
        : undefined,
      attributes: { 'data-kaw-month': String(month) },
    };
  }

  override _describeGrid() {
    const columns = this.getColumns();
    return { styleClass: 'kawUiCalMonthPicker', textKey: 'CALENDAR_MONTH_PICKER', columns };
  }

  override _getFocusPosition(): number {
    return this.getProperty('_focusedMonth') - this.getStartMonth();
  }

  override _setFocusPosition(position: number): void {
    this.setProperty('_focusedMonth', this.getStartMonth() + position, true);
  }

  override _takeValue(first: DayDate): void {
    this.setProperty('month', first.getMonth(), true);
  }

  _getPageSize(): number {
    return Math.min(Math.max(this.getMonths(), 1), 12);
  }

  /** The last page ends with December. */
  _showPageOf(month: number): void {
    const count = this._getPageSize();
    this._showPage(Math.min(month - (month % count), 12 - count), month);
  }

  _showPage(first: number, focused: number): this {
    const isOnPage = focused >= first && focused < first + this._getPageSize();
    return this.setProperty('_firstMonth', first).setProperty(
      '_focusedMonth',
      isOnPage ? focused : first,
    );
  }
}

export default MonthPicker;

function toMonth(value: unknown): number | undefined {
  const month = Number.parseInt(String(value), 10);
  return month >= 0 && month <= DECEMBER ? month : undefined;
}
