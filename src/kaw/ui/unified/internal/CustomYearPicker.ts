import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { PickerCalendar } from './PickerCalendar.ts';

/** Selects a year: the first selected date starts on its first day. */
export class CustomYearPicker extends PickerCalendar {
  static {
    declareClass(this, 'kaw.ui.unified.internal.CustomYearPicker', {
      metadata: { library: 'kaw.ui.unified' },
    });
  }

  constructor(...args: Arguments<CustomYearPicker>) {
    super(...args);
  }

  /** The page stays where the user has picked a year on it. */
  override onBeforeRendering(): void {
    const picker = this._getYearPicker();
    const year = this._getSelectedDay()?.getYear();
    if (year !== picker.getYear() || year === this._getFocusedDate().getYear()) {
      this._pickers.prepareYears();
    }
    super.onBeforeRendering();
  }

  override _getOwnView() {
    return 'yearPicker' as const;
  }

  override _selectYear(): void {
    this._select(this._getYearPicker()._getDate());
  }
}

export default CustomYearPicker;
