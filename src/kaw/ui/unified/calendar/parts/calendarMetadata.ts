/** The settings and events of a calendar. */
import '../../../core/CalendarType.ts';
import '../../../../base/i18n/date/CalendarWeekNumbering.ts';

const single = { multiple: false, visibility: 'hidden' } as const;

const calendarMetadata = {
  library: 'kaw.ui.unified',
  properties: {
    /** How many are shown. */
    months: { type: 'int', defaultValue: 1 },
    /** Without it, the configured calendar. */
    primaryCalendarType: { type: 'kaw.ui.core.CalendarType', defaultValue: null },
    /** Shown beside the primary one. */
    secondaryCalendarType: { type: 'kaw.ui.core.CalendarType', defaultValue: null },
    minDate: { type: 'object', defaultValue: null },
    maxDate: { type: 'object', defaultValue: null },
    intervalSelection: { type: 'boolean', defaultValue: false },
    /** One day or one interval only. */
    singleSelection: { type: 'boolean', defaultValue: true },
    showWeekNumbers: { type: 'boolean', defaultValue: true },
    /** 0 is Sunday; -1 leaves it to the week numbering or the locale. */
    firstDayOfWeek: { type: 'int', defaultValue: -1 },
    calendarWeekNumbering: {
      type: 'kaw.base.i18n.date.CalendarWeekNumbering',
      defaultValue: 'Default',
    },
    /** Becomes the focused day whenever the calendar is rendered as a whole. */
    initialFocusedDate: { type: 'object', defaultValue: null },
    showCurrentDateButton: { type: 'boolean', defaultValue: false },
    width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
    _currentPicker: { type: 'string', defaultValue: 'month', visibility: 'hidden' },
  },
  aggregations: {
    selectedDates: { type: 'kaw.ui.unified.DateRangeItem', singularName: 'selectedDate' },
    specialDates: { type: 'kaw.ui.unified.SpecialDateItem', singularName: 'specialDate' },
    header: { type: 'kaw.ui.core.Control', ...single },
    secondMonthHeader: { type: 'kaw.ui.unified.calendar.Header', ...single },
    month: { type: 'kaw.ui.unified.calendar.Month', visibility: 'hidden' },
    monthPicker: { type: 'kaw.ui.unified.calendar.MonthPicker', ...single },
    yearPicker: { type: 'kaw.ui.unified.calendar.YearPicker', ...single },
    yearRangePicker: { type: 'kaw.ui.unified.calendar.YearRangePicker', ...single },
  },
  associations: {
    ariaLabelledBy: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'ariaLabelledBy' },
    legend: { type: 'kaw.ui.unified.CalendarLegend' },
  },
  events: {
    select: {},
    cancel: {},
    /** The user has gone to other months. */
    startDateChange: {},
    /** Days without an end say that the week is about to be deselected. */
    weekNumberSelect: {
      allowPreventDefault: true,
      parameters: { weekNumber: 'int', weekDays: 'kaw.ui.unified.DateRangeItem' },
    },
  },
} as const;

export default calendarMetadata;
