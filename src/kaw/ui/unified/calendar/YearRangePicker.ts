import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { DayDate } from '../DayDate.ts';
import dayTexts from './dayTexts.ts';
import type { PickerItem } from './Picker.ts';
import { YearPicker } from './YearPicker.ts';

/** A year picker whose items are ranges of years. Its date is the first day of the picked range. */
export class YearRangePicker extends YearPicker {
  static {
    declareClass(this, 'kaw.ui.unified.calendar.YearRangePicker', {
      metadata: {
        library: 'kaw.ui.unified',
        properties: {
          rangeSize: { type: 'int', defaultValue: 20 },
          years: { type: 'int', defaultValue: 8 },
          columns: { type: 'int', defaultValue: 2 },
        },
      },
    });
  }

  constructor(...args: Arguments<YearRangePicker>) {
    super(...args);
  }

  /** The year in the middle of the picked range. */
  _getMiddleYear(): number {
    return this._getDate().getYear() + Math.floor(this.getRangeSize() / 2);
  }

  override _getYearsPerItem(): number {
    return this.getRangeSize();
  }

  override _describeItem(first: DayDate): PickerItem {
    return { ...super._describeItem(first), text: dayTexts.yearRange(this._getSpanOf(first)) };
  }

  override _describeGrid() {
    return { ...super._describeGrid(), textKey: 'CALENDAR_YEAR_RANGE_PICKER' };
  }
}

export default YearRangePicker;
