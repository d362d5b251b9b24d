/*
 * Reduces a calendar to one picker, which subclasses name through `_getOwnView`. That name sets
 * the view at the start, the view to return to when a picker closes, and the aggregation whose
 * picks count as a selection. Subclasses turn a pick into a day and pass it to `_select`, which
 * updates the selected dates and fires the event.
 */
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { Calendar } from '../Calendar.ts';
import { Header } from '../calendar/Header.ts';
import type { Picker } from '../calendar/Picker.ts';
import { DateRangeItem } from '../DateRangeItem.ts';
import type { DayDate } from '../DayDate.ts';

/** A calendar that shows no days: the user selects in one of its pickers. */
export abstract class PickerCalendar extends Calendar {
  static {
    declareClass(this, 'kaw.ui.unified.internal.PickerCalendar', {
      metadata: { abstract: true, library: 'kaw.ui.unified' },
    });
  }

  constructor(...args: Arguments<PickerCalendar>) {
    super(...args);
  }

  abstract _getOwnView(): 'monthPicker' | 'yearPicker';

  override init(): void {
    super.init();
    this._pickers.isMeasuring = false;
    this.setProperty('_currentPicker', this._getOwnView());
  }

  override setShowCurrentDateButton(): this {
    // Ignores the value, yet still returns the calendar so that calls can be chained.
    return this;
  }

  override onkawescape(): void {
    this.fireCancel();
  }

  override _setHeaderText(): void {
    super._setHeaderText();
    const header = this.getAggregation('header');
    if (header instanceof Header) {
      header.setVisibleButton1(false);
    }
  }

  override _closePickers(): void {
    this._showView(this._getOwnView());
  }

  override _selectsWith(picker: Picker): boolean {
    return picker === this.getAggregation(this._getOwnView());
  }

  _getSelectedDay(): DayDate | undefined {
    // Undefined both when nothing is selected and when the first range has no start date.
    const date = this.getSelectedDates()[0]?.getStartDate();
    return date ? this._toDay(date) : undefined;
  }

  /** An interval is in the selected dates already: the picker keeps it there. */
  _select(first: DayDate): void {
    if (!this.getIntervalSelection()) {
      if (this.getSelectedDates().length === 0) {
        this.addAggregation('selectedDates', new DateRangeItem(), true);
      }
      // The first range is reused, so a new pick replaces the former one instead of adding a
      // second.
      this.getSelectedDates()[0]._setDays(first);
      this._getCurrentView().invalidate();
    }
    this.fireSelect();
  }
}

export default PickerCalendar;
