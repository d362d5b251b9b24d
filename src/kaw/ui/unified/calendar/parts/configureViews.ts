/*
 * Copies settings one way, from the calendar into its month grids and its three pickers. The month
 * grids take all of them, and the pickers take the secondary calendar type and the selection mode
 * in any case. Primary type, limits and the layout of the years reach the pickers only while
 * `_getSucessorsPickerPopup()` gives nothing. The layout comes last, because the size of a year
 * range is read from the year picker.
 */
import type { Calendar } from '../../Calendar.ts';
import type { CalendarView } from '../CalendarView.ts';

/** Hands the settings of a calendar on to its month grids and pickers. */
function configureViews(calendar: Calendar): void {
  for (const month of calendar._months.getAll()) {
    setCalendarAndLimits(month, calendar);
    month
      .setIntervalSelection(calendar.getIntervalSelection())
      .setSingleSelection(calendar.getSingleSelection())
      .setShowWeekNumbers(calendar.getShowWeekNumbers())
      .setCalendarWeekNumbering(calendar.getCalendarWeekNumbering());
  }

  const pickers = [
    calendar._getMonthPicker(),
    calendar._getYearPicker(),
    calendar._getYearRangePicker(),
  ];
  const areOwn = !calendar._getSucessorsPickerPopup();
  for (const picker of pickers) {
    // Set here as well as in `setCalendarAndLimits`, which is skipped for pickers that aren't the
    // calendar's own.
    picker.setSecondaryCalendarType(calendar._getSecondaryCalendarType());
    picker.setIntervalSelection(calendar.getIntervalSelection());
    picker.setProperty('_singleSelection', calendar.getSingleSelection());
    if (areOwn) {
      setCalendarAndLimits(picker, calendar);
    }
  }
  calendar._getMonthPicker().setColumns(calendar._getSecondaryCalendarType() ? 2 : 3);
  if (areOwn) {
    layOutYears(calendar);
  }
}

export default configureViews;

function setCalendarAndLimits(view: CalendarView, calendar: Calendar): void {
  view
    .setSecondaryCalendarType(calendar._getSecondaryCalendarType())
    .setPrimaryCalendarType(calendar._getPrimaryCalendarType())
    ._setLimits(calendar._oMinDate, calendar._oMaxDate);
}

/** A range is one page of the year picker. Japanese years are long, with the names of their eras. */
function layOutYears(calendar: Calendar): void {
  const secondary = calendar._getSecondaryCalendarType();
  const isJapanese = [calendar._getPrimaryCalendarType(), secondary].includes('Japanese');
  const years = calendar._getYearPicker();
  // Has to come before `getYears()` below, so that the range size is read after the reset. With a
  // secondary type, columns and years stay as they are.
  if (!secondary) {
    years.setColumns(null).setYears(null);
  }
  // Japanese counts as primary or as secondary type: 4 in one column instead of 8 in two, which is
  // four to a column either way.
  calendar
    ._getYearRangePicker()
    .setRangeSize(years.getYears())
    .setColumns(isJapanese ? 1 : 2)
    .setYears(isJapanese ? 4 : 8);
}
