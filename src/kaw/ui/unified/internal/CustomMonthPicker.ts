/*
 * Lets the user pick a month by way of two views. Picking a year only moves the focused date and
 * leads back to the months, while picking a month also hands its first day to the inherited
 * `_select`, which reports the choice.
 */
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { PickerCalendar } from './PickerCalendar.ts';

/** Selects a month of a year: the first selected date starts on its first day. */
export class CustomMonthPicker extends PickerCalendar {
  static {
    declareClass(this, 'kaw.ui.unified.internal.CustomMonthPicker', {
      metadata: { library: 'kaw.ui.unified' },
    });
  }

  constructor(...args: Arguments<CustomMonthPicker>) {
    super(...args);
  }

  override onBeforeRendering(): void {
    super.onBeforeRendering();
    const focused = this._getFocusedDate();
    const selected = this._getSelectedDay();
    // A selected day counts only in the focused year: with March 2023 selected and June 2024
    // focused, June is set.
    const day = selected?.getYear() === focused.getYear() ? selected : focused;
    this._getMonthPicker().setMonth(day.getMonth());
  }

  override _getOwnView() {
    return 'monthPicker' as const;
  }

  override _selectYear(): void {
    this._setFocusedDate(this._pickers.getDayInPickedYear());
    this._renderMonth();
    this._showMonthPicker();
  }

  override _selectMonth(): void {
    const first = this._pickers.getDayInPickedMonth().startOfMonth();
    this._setFocusedDate(first);
    this._select(first);
  }
}

export default CustomMonthPicker;
