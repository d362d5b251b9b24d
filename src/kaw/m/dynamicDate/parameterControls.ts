/** The control for each type of parameter in the value help of a dynamic date range, and how it is read. */
import type { Control } from '../../ui/core/Control.ts';
import { Item } from '../../ui/core/Item.ts';
import { Calendar } from '../../ui/unified/Calendar.ts';
import { MonthPicker } from '../../ui/unified/calendar/MonthPicker.ts';
import { DateRangeItem } from '../../ui/unified/DateRangeItem.ts';
import { DayDate } from '../../ui/unified/DayDate.ts';
import { CustomMonthPicker } from '../../ui/unified/internal/CustomMonthPicker.ts';
import { DateTimePicker } from '../DateTimePicker.ts';
import { DateTimePopupContent } from '../datePicker/DateTimePopupContent.ts';
import fieldDates from '../datePicker/fieldDates.ts';
import { Label } from '../Label.ts';
import { RadioButton } from '../RadioButton.ts';
import { Select } from '../Select.ts';
import { StepInput } from '../StepInput.ts';
import getText from '../shared/getText.ts';
import { TimePickerClocks } from '../TimePickerClocks.ts';
import { VBox } from '../VBox.ts';
import type { ValueHelpRequest } from './createValueHelp.ts';
import dynamicDateKeys, { type DynamicDateValue } from './dynamicDateKeys.ts';

/**
 * The functions close over the control and read it when they are called, so no second copy of the
 * state has to be kept in step.
 */
export interface ParameterControl {
  control: Control;
  /** What it adds to the values; nothing while the user has yet to choose. */
  read(): DynamicDateValue['values'] | undefined;
  /** Without it, whatever can be read is valid. */
  isValid?(): boolean;
  /** Writes a text under each of its choices. */
  explain?(texts: string[]): void;
}

type Factory = (request: ValueHelpRequest, index: number) => ParameterControl;

const MAX_COUNT = 6000;

const int: Factory = ({ key, value, onChange }, index) => {
  // The direction of a period lies in its key, so LASTDAYS takes 1 to 6000. Other counts, such as
  // those of TODAYFROMTO, may be negative and go from -6000 to 6000.
  const min = dynamicDateKeys.toPeriod(key) ? 1 : -MAX_COUNT;
  const count = Number(value?.values[index] ?? 1);
  const control = new StepInput({ min, max: MAX_COUNT, value: count, change: onChange });
  return {
    control,
    // The number is returned as it stands, even outside the bounds; isValid() is what tells the
    // two cases apart.
    read: () => [control.getValue()],
    isValid: () => control.getValue() >= min && control.getValue() <= MAX_COUNT,
  };
};

const date: Factory = (request, index) => {
  const control = createCalendar(request, dateAt(request, index));
  // getSelection() repeats the start where there is no end, and a single date needs just the first
  // of the two.
  return { control, read: () => getSelection(control)?.slice(0, 1) };
};

/**
 * This one control stands for two values, the start at the index and the end right after it.
 */
const daterange: Factory = (request, index) => {
  const control = createCalendar(request, dateAt(request, index), dateAt(request, index + 1));
  return { control: control.setIntervalSelection(true), read: () => getSelection(control) };
};

const month: Factory = ({ value, onChange }, index) => {
  const today = DayDate.today();
  // Months count from 0, so a value of 4 leads from 1 January to 1 May. Without a value the
  // current month is taken.
  const first = today.startOfYear().startOfMonth(Number(value?.values[index] ?? today.getMonth()));
  const selectedDates = new DateRangeItem({ startDate: first.toLocalJSDate() });
  const control = new MonthPicker({ month: first.getMonth(), selectedDates, select: onChange });
  return { control, read: () => getSelection(control)?.slice(0, 1) };
};

const custommonth: Factory = ({ value, onChange }, index) => {
  const today = DayDate.today();
  // This control covers two values, month and year, and each has its own default: [1, 2024]
  // selects February 2024, and a month alone is taken in the current year.
  const [given = today.getMonth(), year = today.getYear()] =
    value?.values.slice(index).map(Number) ?? [];
  const selectedDates = new DateRangeItem({
    startDate: new DayDate(year, given, 1).toLocalJSDate(),
  });
  const control = new CustomMonthPicker({ selectedDates, select: onChange });
  const read = () => {
    // The selected day is turned back into the pair of month and year. Without a selection there
    // is no first day, and the result is undefined.
    const [first] = getSelection(control)?.map((each) => DayDate.fromLocalJSDate(each)) ?? [];
    return first && [first.getMonth(), first.getYear()];
  };
  return { control, read };
};

/** Alone it has the page for its calendar and clocks; beside another it is a field. */
const datetime: Factory = (request, index) => {
  const { range, types, onChange } = request;
  const dateValue = dateAt(request, index);
  if (types.length > 1) {
    const calendarWeekNumbering = range.getCalendarWeekNumbering();
    const control = new DateTimePicker({ dateValue, calendarWeekNumbering, change: onChange });
    const read = () => {
      // A text that is no valid date and an empty field both read as nothing, so the choice still
      // counts as missing.
      const chosen = control.isValidValue() && control.getDateValue();
      return chosen ? [chosen] : undefined;
    };
    return { control, read };
  }

  const calendar = createCalendar(request, dateValue);
  const clocks = new TimePickerClocks({ change: onChange });
  clocks._setTimeValues(dateValue);
  return {
    control: new DateTimePopupContent({ calendar, clocks, forcePhoneView: true }),
    // The calendar gives the day and the clocks give the time, which is applied to the copy made
    // by getSelection().
    read: () =>
      getSelection(calendar)
        ?.slice(0, 1)
        .map((day) => clocks._applyTo(day)),
  };
};

const options: Factory = ({ types, value, onChange }, index) => {
  // PeriodFamily describes its units in lower case. Keys and texts need them in upper case, so
  // "days" becomes DAYS again.
  const units = (types[index].getOptions() ?? []).map((unit) => unit.toUpperCase());
  // A value LASTWEEKS preselects WEEKS. A value that counts no units, or none at all, leaves the
  // first unit selected.
  const wanted = dynamicDateKeys.toPeriod(value?.operator ?? '')?.unit;
  const items = units.map((key) => new Item({ key, text: getText(`DYNAMIC_DATE_${key}`) }));
  const control = new Select({ items, change: onChange }).setSelectedKey(wanted ?? units[0]);
  return {
    control,
    read: () => (control.getSelectedKey() ? [control.getSelectedKey()] : undefined),
  };
};

/**
 * The index is not used: whether the current unit is included shows in the operator, as in
 * LASTDAYSINCLUDED, and not in the values.
 */
const included: Factory = ({ range, key, value, onChange }) => {
  const isIncluded = !!value?.operator.includes('INCLUDED');
  // The id of the range and the key keep the two buttons apart from those of other ranges or
  // options.
  const groupName = range.getId(`includedSelection-${key}`);
  const [without, within] = ['EXCLUDE', 'INCLUDE'].map((name) => {
    // Exactly one of the two comes out selected, "EXCLUDE" when there is no value.
    const selected = isIncluded === (name === 'INCLUDE');
    return new RadioButton({
      groupName,
      selected,
      text: getText(`DDR_LASTNEXTX_${name}_LABEL`),
      select: onChange,
    });
  });
  const labels = [new Label({ wrapping: true }), new Label({ wrapping: true })];
  return {
    control: new VBox({ items: [without, labels[0], within, labels[1]] }),
    // Gives 1 or 0, which PeriodFamily.toValue() reads as a yes or no.
    read: () => [Number(within.getSelected())],
    explain(texts) {
      // The texts come in the order of the buttons, first without the current unit and then with
      // it, as align() passes them.
      for (const [index, label] of labels.entries()) {
        label.setText(texts[index]);
      }
    },
  };
};

/**
 * The names of the factories are the type names by which createValueHelp() looks them up, so
 * renaming a constant changes the type it serves.
 */
const parameterControls = new Map<string, Factory>(
  Object.entries({ int, date, daterange, month, custommonth, datetime, options, included }),
);

export default parameterControls;

/**
 * The control gets a copy, so that it never shares a date object with the range's value. An entry
 * that is no date leaves the control without one.
 */
function dateAt({ value }: ValueHelpRequest, index: number): Date | undefined {
  const entry = value?.values[index];
  return fieldDates.isDate(entry) ? fieldDates.copy(entry) : undefined;
}

function createCalendar(
  { range, onChange }: ValueHelpRequest,
  startDate?: Date,
  endDate?: Date,
): Calendar {
  const calendar = new Calendar({ width: '100%', select: onChange });
  calendar.setCalendarWeekNumbering(range.getCalendarWeekNumbering());
  if (startDate) {
    calendar.addSelectedDate(new DateRangeItem({ startDate, endDate }));
  }
  // its days are to be there with the first rendering, when the page gives them the focus
  calendar._closePickers();
  return calendar;
}

/** Copies of its start and its end; without an end, the start again. */
function getSelection(view: { getSelectedDates(): DateRangeItem[] }): Date[] | undefined {
  // Only the first selected range counts. An interval whose end is not chosen yet reads as a range
  // of one day.
  const [item] = view.getSelectedDates();
  const start = item?.getStartDate();
  return start
    ? [start, item.getEndDate() ?? start].map((each) => fieldDates.copy(each))
    : undefined;
}
