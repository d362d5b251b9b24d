import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type { ComboBox } from '../../../../m/ComboBox.ts';
import type { InputBase } from '../../../../m/InputBase.ts';
import type { TimePicker } from '../../../../m/TimePicker.ts';
import { NumberFormat } from '../../../core/format/NumberFormat.ts';
import type { Item } from '../../../core/Item.ts';
import type { PropertyBinding } from '../../../model/PropertyBinding.ts';
import type { FormFieldValue } from '../../cards/parts.ts';
import type { Card } from '../../widgets/Card.ts';
import type { DateInput, DateModelValue } from '../CardDateInputHelper.ts';
import ComboBoxHelper from '../ComboBoxHelper.ts';
import Duration from '../Duration.ts';
import type { Choice, FieldState, FormControl } from './formTypes.ts';
import moveToDay from './moveToDay.ts';
import toPickerText from './toPickerText.ts';
import unshownValues from './unshownValues.ts';
import validationRules, { type Rules } from './validationRules.ts';

/** Those that read a text in the user's language. */
const NUMBER_TYPES = [
  'kaw.ui.model.type.NumericType',
  'kaw.ui.model.type.MeasureType',
  ...['Decimal', 'Double', 'Int', 'Int64', 'Single'].map(
    (name) => `kaw.ui.model.odata.type.${name}`,
  ),
];

/** All that differs between the fields of a form. `Value` is what the form's model holds for one. */
export interface FieldKind<Field = FormControl, Value = unknown> {
  rules: Rules<Value>;
  read(field: Field): Value;
  write(field: Field, data: FormFieldValue, card: Card): void;
  describe(value: Value): FieldState;
  /** What the data is to have for a value, where the field doesn't change it itself: the former if it means the same. */
  toData?(value: Value, former: unknown): unknown;
  /** The data of the entry that is picked, if there is one. */
  readEntry?(field: Field): object | undefined;
  /** The names of all members that any entry has. */
  listMembers?(field: Field): Set<string>;
  /** What the data lacks for this kind, as the end of a sentence. */
  findGap?(data: FormFieldValue): string | false;
  /** Whether the field holds a text that it can't read. */
  isGarbled?(field: Field): boolean;
}

const text: FieldKind<InputBase, string> = {
  rules: validationRules.text,
  read(field) {
    const [shown, held] = [field.getValue(), field.getProperty('value')];
    // the browser leaves the breaks of lines out of an input, and writes each in one way in a text area
    const lineBreak = field.isA('kaw.m.TextArea') ? '\n' : '';
    return held.replace(/\r\n?|\n/g, lineBreak) === shown ? held : shown;
  },
  write(field, { value }) {
    if (value !== undefined) {
      field.setValue(Number.isFinite(value) ? toTypedText(field, value) : String(value ?? ''));
    }
  },
  describe: (value) => ({ value }),
  findGap: (data) => !('value' in data) && "is missing property 'value'.",
  // the data keeps its former value then, as where a number's type is given "12 m"
  isGarbled: (field) => field.getBinding('value')?.getDataState()?.getInvalidValue() !== undefined,
};

const choice: FieldKind<ComboBox, Choice> = {
  rules: validationRules.choice,
  read(box) {
    box.synchronizeSelection();
    const [key, value] = [box.getSelectedKey(), box.getValue()];
    // a text from the data selects nothing, also where it is that of an entry; that of two may mean either
    const namesakes =
      key || !value ? [] : box.getItems().filter((item) => item.getText() === value);
    const [only, ...others] = new Set(namesakes.map((item) => item.getKey()));
    return { key: (!others.length && only) || key, value };
  },
  write(box, { key, value }) {
    ComboBoxHelper.setValueAndKey(box, String(key ?? ''), String(value ?? ''));
  },
  describe: ({ key, value }) => ({ selectedKey: key, value }),
  readEntry(box) {
    const item = box.getSelectedItem();
    return item ? dataOf(item, box) : undefined;
  },
  listMembers: (box) => new Set(box.getItems().flatMap((item) => Object.keys(dataOf(item, box)))),
  findGap: (data) => !('key' in data || 'value' in data) && "requires properties 'key' or 'value'.",
};

const duration: FieldKind<TimePicker, string> = {
  rules: validationRules.duration,
  read: (picker) => String(unshownValues.get(picker) ?? Duration.toISO(picker.getValue())),
  write(picker, { value }) {
    if (value !== undefined) {
      picker.setValue(toPickerText(picker, value));
    }
  },
  describe: (value) => ({ value }),
  toData: (value, former) =>
    value === former || value === Duration.toISO(Duration.fromISO(String(former ?? '')))
      ? former
      : value,
  isGarbled: (picker) => !picker.isValidValue(),
};

const date: FieldKind<DateInput, DateModelValue> = {
  rules: validationRules.date,
  read: (picker) =>
    (unshownValues.get(picker) as DateModelValue) ?? getDateHelper().getValueForModel(picker),
  write(picker, { value }, card) {
    if (value !== undefined) {
      getDateHelper().setValue(picker, value, card);
    }
  },
  describe: ({ value }) => ({ value }),
  toData: ({ range }, former) => moveToDay(former, range?.startLocalDate ?? ''),
  isGarbled: (picker) => 'isValidValue' in picker && !picker.isValidValue(),
};

/** By the names of their classes, since a form loads only those that it has. */
const KINDS: [string, FieldKind][] = [
  ['kaw.m.ComboBox', choice],
  ['kaw.m.TimePicker', duration],
  ['kaw.m.DatePicker', date],
  ['kaw.m.DynamicDateRange', date],
];

function kindOf(control: FormControl): FieldKind {
  return KINDS.find(([className]) => control.isA(className))?.[1] ?? text;
}

export default kindOf;

/** As the user would type it: a German field reads the text "1.234" as a thousand times that number. */
function toTypedText(field: InputBase, value: unknown): string {
  const type = (field.getBinding('value') as PropertyBinding | undefined)?.getType();
  if (!type?.isA(NUMBER_TYPES)) {
    return String(value);
  }
  // the type's own format would round the number, and so take 1.5 persons for 2
  const { oFormatOptions } = NumberFormat.getFloatInstance(type.getFormatOptions());
  return String(value).replace('.', () => oFormatOptions.decimalSeparator!);
}

/** Options that the manifest lists have none, and see the data of the whole form. */
function dataOf(item: Item, box: ComboBox): object {
  const choices = box.getBindingInfo('items');
  const entry = choices && item.getBindingContext(choices.model)?.getObject();
  return isPlainObject(entry) ? entry : {};
}

function getDateHelper() {
  return kaw.ui.requireSync('kaw/ui/integration/util/CardDateInputHelper');
}
