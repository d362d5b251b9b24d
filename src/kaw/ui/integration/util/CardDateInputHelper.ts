/** The date inputs of a card's forms and filters: makes them, and translates their values for manifests and models. */
import isPlainObject from '../../../base/util/isPlainObject.ts';
import type { DatePicker } from '../../../m/DatePicker.ts';
import type { DynamicDateRange } from '../../../m/DynamicDateRange.ts';
import fieldDates from '../../../m/datePicker/fieldDates.ts';
import type { DynamicDateValue } from '../../../m/dynamicDate/dynamicDateKeys.ts';
import standardDates from '../../../m/dynamicDate/standardDates.ts';
import type { Card } from '../widgets/Card.ts';
import applyManifestValues from './applyManifestValues.ts';
import BindingHelper from './BindingHelper.ts';
import unshownValues from './form/unshownValues.ts';
import manifestDates, { type ManifestDate } from './manifestDates.ts';

export type DateInput = DatePicker | DynamicDateRange;

export interface DateInputConfiguration {
  /** The keys of the options that are offered, in any case. */
  options?: string[];
  /** A record of `option` and `values`. It, they and each of the values may be a binding. */
  value?: unknown;
}

/** All is absent while the input is empty or invalid. */
export interface DateModelValue {
  value?: ManifestDate;
  /** What the value stands for at this moment. An open side is the year 1 or 9999. */
  range?: { start: string; end: string; startLocalDate: string; endLocalDate: string };
}

/** The options as the manifest spells them, so that its expressions can compare them. */
const spellings = new WeakMap<DateInput, string[]>();

const CardDateInputHelper = {
  createInput,

  getValueForModel(input: DateInput): DateModelValue {
    const value = getDynamicValue(input);
    if (!value) {
      return { value: undefined, range: undefined };
    }
    const option = spellings.get(input)?.find((key) => key.toUpperCase() === value.operator);
    return {
      value: manifestDates.write(value, option ?? value.operator.toLowerCase()),
      range: getRange(value),
    };
  },

  /** Takes a record of `option` and `values`, as data: nothing in it is a binding. */
  setValue(input: DateInput, value: unknown, _card?: Card): void {
    const dynamic = manifestDates.read(...toParts(value));
    if (isDatePicker(input)) {
      // a text that was refused goes too, even where the date stays the same
      unshownValues.delete(input);
      input.setValue('').setDateValue(toDay(dynamic));
    } else {
      input.setValue(dynamic);
    }
  },
};

export default CardDateInputHelper;

/** A form that offers a day alone gets a date picker, which can tell that its text is no date. */
function createInput(
  configuration: DateInputConfiguration,
  card: Card,
  isForm: false,
): DynamicDateRange;
function createInput(configuration: DateInputConfiguration, card: Card, isForm: boolean): DateInput;
function createInput(
  configuration: DateInputConfiguration,
  card: Card,
  isForm: boolean,
): DateInput {
  const { options = ['date'], value } = configuration;
  const isDayAlone = isForm && options.length === 1 && options[0].toUpperCase() === 'DATE';
  const input = isDayAlone
    ? new (kaw.ui.requireSync('kaw/m/DatePicker'))()
    : new (kaw.ui.requireSync('kaw/m/DynamicDateRange'))({
        standardOptions: options.map((option) => option.toUpperCase()),
      });
  spellings.set(input, options);

  const parsed = BindingHelper.createBindingInfos(value, card.getBindingNamespaces());
  const start = follow(parsed, (option, values) => {
    const dynamic = manifestDates.read(option, values);
    return isDatePicker(input) ? toPickerDate(input, dynamic, values) : dynamic;
  });
  return applyManifestValues(input, { [isDayAlone ? 'dateValue' : 'value']: start });
}

/** What is made of the configured value: at once, or as a binding where it has any. */
function follow(value: unknown, convert: (option: unknown, values: unknown) => unknown): unknown {
  if (!isPlainObject(value) || BindingHelper.isBindingInfo(value)) {
    return BindingHelper.formattedProperty([value], (whole) => convert(...toParts(whole)));
  }
  return BindingHelper.formattedProperty([value.option, value.values].flat(), (option, ...values) =>
    convert(option, values.flat()),
  );
}

/** The option and its values. A date or its text stands for that day. */
function toParts(value: unknown): [unknown, unknown] {
  return isPlainObject(value) ? [value.option, value.values] : ['date', [value]];
}

/** What is no date, as "31.12.2026", stays the value of the picker, wherever the form is asked for that. */
function toPickerDate(
  picker: DatePicker,
  dynamic: DynamicDateValue | null,
  values: unknown,
): Date | null {
  const text = dynamic || !Array.isArray(values) ? '' : String(values[0] ?? '');
  if (text) {
    const range = { start: text, end: text, startLocalDate: text, endLocalDate: text };
    unshownValues.set(picker, { value: { option: 'date', values: [text] }, range });
  } else {
    unshownValues.delete(picker);
  }
  return toDay(dynamic);
}

function toDay(value: DynamicDateValue | null): Date | null {
  return value && standardDates(value)[0].getJSDate();
}

function isDatePicker(input: DateInput): input is DatePicker {
  return input.isA('kaw.m.DatePicker');
}

function getDynamicValue(input: DateInput): DynamicDateValue | null {
  if (isDatePicker(input)) {
    const date = input.isValidValue() ? input.getDateValue() : null;
    return date && { operator: 'DATE', values: [date] };
  }
  const value = input.getValue();
  return value?.operator === 'PARSEERROR' ? null : value;
}

function getRange(value: DynamicDateValue): DateModelValue['range'] {
  const dates = standardDates(value).map((date) => date.getJSDate());
  if (dates.length === 1 && value.operator.startsWith('TO')) {
    dates.unshift(fieldDates.firstDay().toLocalJSDate());
  }
  const [start, end = fieldDates.endOf(fieldDates.lastDay())] = dates;
  // the ends of time in the configured zone may lie outside these years in universal time
  const [first, last] = [new Date('0001-01-01T00:00:00Z'), new Date('9999-12-31T23:59:59.999Z')];
  return {
    start: fieldDates.clamp(start, first, last).toISOString(),
    end: fieldDates.clamp(end, first, last).toISOString(),
    startLocalDate: manifestDates.writeDay(start),
    endLocalDate: manifestDates.writeDay(end),
  };
}
