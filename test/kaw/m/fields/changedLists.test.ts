/** Typing into a row whose list others change, for controls that save it in ways of their own. */
import { expect, it } from 'vitest';
import { ComboBox } from '../../../../src/kaw/m/ComboBox.ts';
import { CustomListItem } from '../../../../src/kaw/m/CustomListItem.ts';
import { DatePicker } from '../../../../src/kaw/m/DatePicker.ts';
import { DynamicDateRange } from '../../../../src/kaw/m/DynamicDateRange.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { List } from '../../../../src/kaw/m/List.ts';
import { StepInput } from '../../../../src/kaw/m/StepInput.ts';
import { TextArea } from '../../../../src/kaw/m/TextArea.ts';
import { TimePicker } from '../../../../src/kaw/m/TimePicker.ts';
import { VBox } from '../../../../src/kaw/m/VBox.ts';
import type { Settings } from '../../../../src/kaw/ui/base/declared.ts';
import type { Control } from '../../../../src/kaw/ui/core/Control.ts';
import Messaging from '../../../../src/kaw/ui/core/Messaging.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { CurrencyType } from '../../../../src/kaw/ui/model/type/Currency.ts';
import { DateType } from '../../../../src/kaw/ui/model/type/Date.ts';
import Integer from '../../../../src/kaw/ui/model/type/Integer.ts';
import { key, type } from '../../../support/gestures.ts';
import { flush, show } from '../popups/page.ts';
import { boundItems, entries, itemsOf } from './fields.ts';

/**
 * Rows begin without a value, so whatever is found there later was written by a field.
 */
interface Entry {
  value?: unknown;
}

const value = '{value}';
/**
 * With this mode the model feeds the field and nothing goes back, so a typed "7" leaves the
 * record's value undefined.
 */
const oneWay = { path: 'value', mode: 'OneWay' } as const;
/**
 * A function, so that each field gets a type object and binding of its own. The records here have
 * no currency, and the amount has to be stored even so.
 */
const amount = () => ({
  parts: ['value', 'currency'],
  type: new CurrencyType({ showMeasure: false }),
});
const today = { operator: 'TODAY', values: [] };

// Controls are created and keys pressed inside functions, so that both happen while a case runs
// and not when the table is read. The last column is what the record must hold afterwards: an
// arrow key on an empty number steps from nothing to 1.
it.each<[string, () => Control, () => void, unknown]>([
  ['a typed number', () => new StepInput({ value }), () => type('77'), 77],
  ['a step', () => new StepInput({ value }), () => key('ARROW_UP'), 1],
  ['an amount', () => new Input({ value: amount() }), () => type('7'), 7],
  ['a note', () => new TextArea({ value }), () => type('7'), '7'],
  [
    'no text that the model only gives',
    () => new Input({ value: oneWay }),
    () => type('7'),
    undefined,
  ],
  ['a typed range', () => new DynamicDateRange({ value }), () => type('Today'), today],
])('%s outlasts a refresh, and goes to its own record', async (_, create, enter, expected) => {
  const entries: Entry[] = [{}, {}, {}];
  const model = new JSONModel(entries);
  const box = new VBox({ models: model, items: { path: '/', template: create() } });
  await show(box);
  // The middle row is the one typed into, so that a mistake by one place in either direction shows
  // in a neighbour.
  const input = box.getItems()[1]!.getFocusDomRef() as HTMLInputElement;
  input.focus();
  input.select();
  enter();

  // Both changes come before the first flush, so the typed text has to outlast a forced refresh
  // and a move in one go.
  model.refresh(true);
  // The spread passes on the same record objects, each one place further: the record typed into
  // goes from index 1 to index 2.
  model.setData([{}, ...entries]);
  await flush();
  // The focused element is looked up anew, as the row may have another element by now than the one
  // that was focused at first.
  (document.activeElement as HTMLElement).blur();
  await flush();
  // For "77" this gives undefined, undefined, 77, undefined: the value is at the new index 2, and
  // the row that now stands at index 1 has got nothing.
  const values = model.getData().map((entry: Entry) => entry.value);
  expect(values).toEqual([undefined, undefined, expected, undefined]);
});

it.each(['template', 'factory'] as const)(
  'a text that the model only gives is told as a whole with its own record, which a %s shows',
  async (way) => {
    const told: unknown[] = [];
    // The record is read while the event is being fired, so it is the one that the field stands
    // for at that moment and not the one it had when typing began.
    const change: Settings<Input>['change'] = (event) =>
      told.push([event.getParameter('value'), event.getSource().getBindingContext()!.getObject()]);
    const field = () => new Input({ value: oneWay, change });
    // The computed key makes either a template, which is one finished control, or a factory, which
    // is the function itself.
    const items = { path: '/', [way]: way === 'template' ? field() : field };
    const entries = [{ id: 1 }, { id: 2 }];
    const model = new JSONModel(entries);
    const box = await show(new VBox({ models: model, items }));
    box.getItems()[1]!.getFocusDomRef()!.focus();
    type('7');
    // The move falls between the two keys: "7" is typed at index 1, and "5" when the record is at
    // index 2.
    model.setData([{ id: 0 }, ...entries]);
    await flush();
    type('5');
    (document.activeElement as HTMLElement).blur();
    await flush();
    // A single entry proves two things: the move itself fired no change with "7" alone, and
    // leaving told "75" together with record 2.
    expect(told).toEqual([['75', { id: 2 }]]);
  },
);

it.each<[string, () => Control, string]>([
  ['a text', () => new Input({ value }), 'b'],
  ['a key', () => new Input({ selectedKey: value, showSuggestion: true }), 'b'],
  ['a number', () => new StepInput({ value }), '7'],
  ['an amount', () => new Input({ value: amount() }), '7'],
  ['a range', () => new DynamicDateRange({ value }), 'Today'],
])(
  '%s for a record that is gone neither shows nor counts for the next',
  async (_, create, text) => {
    const entries = [{ id: 1 }, { id: 2 }, { id: 3 }];
    const model = new JSONModel(entries);
    const box = new VBox({ models: model, items: { path: '/', template: create() } });
    await show(box);
    const shown = () => [...box.getDomRef()!.querySelectorAll('input')].map((input) => input.value);
    // Three rows become two, so one text is dropped before comparing. Taking the texts from the
    // page spares the test from knowing what each control shows for a missing value.
    const before = shown().slice(1);
    box.getItems()[1]!.getFocusDomRef()!.focus();
    type(text);

    // Record 2 goes away while its text is still unsaved, and record 3 takes over index 1, where
    // the focus was.
    model.setData([entries[0], entries[2]]);
    await flush();
    // Neither the page nor the data may have a trace of the text: record 3 must look as it did
    // before, and no value may be added to it.
    expect([shown(), model.getData()]).toEqual([before, [{ id: 1 }, { id: 3 }]]);
  },
);

/** As types do that ask a server. */
class SlowDateType extends DateType {
  override parseValue(...args: Parameters<DateType['parseValue']>): unknown {
    // Parsing inside the callback means that the result comes later, and that an error thrown for
    // a bad text becomes a rejected promise instead of a direct throw.
    return Promise.resolve().then(() => super.parseValue(...args));
  }
}

it.each([
  [DateType, false],
  [DateType, true],
  [SlowDateType, false],
])(
  'a date that is half typed when its record moves is completed there: %o, new model: %s',
  async (Type, isModelNew) => {
    const [first, second] = [{ value: '2026-01-05' }, { value: '2026-02-06' }];
    let model = new JSONModel([first, second]);
    // Records keep dates as "2026-01-05", while the field shows and reads them as "5.1.2026".
    const source = { pattern: 'yyyy-MM-dd' };
    const day = { path: 'value', type: new Type({ source, pattern: 'd.M.yyyy' }) };
    const template = new Input({ value: day });
    const box = await show(new VBox({ models: model, items: { path: '/', template } }));
    const input = box.getItems()[0]!.getFocusDomRef() as HTMLInputElement;
    input.focus();
    input.select();
    // Only day and month so far; the year follows after the records have changed places.
    type('7.3');

    if (isModelNew) {
      // The same two record objects are handed to another model in reverse order, so the row has
      // to find its record across models as well.
      model = new JSONModel([second, first]);
      box.setModel(model);
    } else {
      model.setData([second, first]);
    }
    await flush();
    // Half a date must not be saved on the way: the records have changed places, but their values
    // are the old ones.
    expect(model.getData()).toEqual([{ value: '2026-02-06' }, { value: '2026-01-05' }]);
    // These keys go to whatever has the focus now. They complete "7.3" only if focus and text have
    // both followed the record to the second row.
    type('.2026');
    (document.activeElement as HTMLElement).blur();
    await flush();
    const shown = [...box.getDomRef()!.querySelectorAll('input')].map((field) => field.value);
    // The second record, now first, still shows 6.2.2026. The one that was typed into has "7.3"
    // and ".2026" joined, which is saved as 2026-03-07.
    expect([shown, model.getData()]).toEqual([
      ['6.2.2026', '7.3.2026'],
      [{ value: '2026-02-06' }, { value: '2026-03-07' }],
    ]);
  },
);

// "7" is a whole number and is saved. "x" is none, so the record keeps its 5.
it.each([
  ['7', 7],
  ['x', 5],
])('"%s" goes with its record, also where the next one has the same value', async (text, saved) => {
  const entries = [{ name: 'a', value: 5 }];
  const model = new JSONModel(entries);
  const value = { path: 'value', type: new Integer() };
  const field = new Input({ models: model, tooltip: '{name}', value });
  await show(field.setBindingContext(model.getContext('/0')));
  field.focus();
  field.selectText(0);
  type(text);

  // The field stays at index 0, where another record now stands with the same 5. The value alone
  // gives no sign of the change; only the name differs.
  model.setData([{ name: 'b', value: 5 }, ...entries]);
  await flush();
  (document.activeElement as HTMLElement).blur();
  await flush();
  // The field shows the 5 of the record that came to index 0, whereas the typed text was settled
  // for the former one, now at index 1.
  expect([field.getDOMValue(), model.getProperty('/1/value')]).toEqual(['5', saved]);
});

const times = ['at once', 'with a binding', 'when its list has followed', 'late', 'not at all'];
const models = ['the same model', 'a new model', 'a new model that loads late'];
// Three kinds of model times five moments give fifteen cases.
it.each(models.flatMap((model) => times.map((time) => [model, time] as const)))(
  'an amount that is typed into a form goes on when others add records to %s, and the page leads the form after its own %s',
  async (kind, time) => {
    const entries = [{ id: 1 }, { id: 2 }];
    let model = new JSONModel(entries);
    const form = new Input({ value: amount() });
    // Points the form at record 2 wherever it stands now. A model that has not loaded yet has no
    // such record, and then the form is left as it is.
    const lead = () => {
      const index = Object.values<{ id: number }>(model.getData()).findIndex(({ id }) => id === 2);
      if (index < 0) {
        return;
      }
      if (time === 'with a binding') {
        // Binding the form to a path and handing it a ready context are two ways to lead it, and
        // the text has to outlast both.
        form.bindObject(`/${index}`);
      } else {
        form.setBindingContext(model.getContext(`/${index}`));
      }
    };
    // Here the list calls back once its own rows are updated, so the form is led in the course of
    // that update and not by the test's next step.
    const updateFinished = time === 'when its list has followed' ? lead : undefined;
    const items = { path: '/', template: new CustomListItem() };
    const page = new VBox({ models: model, items: [new List({ items, updateFinished }), form] });
    await show(page);
    lead();
    form.focus();
    type('12');

    if (kind !== 'the same model') {
      // The model that loads late starts without data, so for a while the form stands for no
      // record while "12" is still in it.
      model = new JSONModel(kind === 'a new model' ? [{ id: 0 }, ...entries] : undefined);
      page.setModel(model);
      await flush();
    }
    // A new record in front moves record 2 from index 1 to index 2, while the form still points to
    // index 1.
    model.setData([{ id: 0 }, ...entries]);
    // Leading before the flush means that the form never gets to show the wrong record; leading
    // late, after it, means that it has been at record 1 in between.
    if (time === 'at once' || time === 'with a binding') {
      lead();
    }
    await flush();
    if (time === 'late') {
      lead();
    }
    type('.5');
    (document.activeElement as HTMLElement).blur();
    await flush();
    expect(model.getData()).toEqual([{ id: 0 }, { id: 1 }, { id: 2, value: 12.5 }]);
    // The amount goes to record 2 in each case. A form that nobody leads stays at index 1, where
    // record 1 now is, and shows that it has no amount.
    expect(form.getDOMValue()).toBe(time === 'not at all' ? '' : '12.50');
  },
);

// Records are told apart by their id, in either spelling. An absolute path covers a form that has
// no context of its own.
it.each([
  ['in its model', 'id', '{name}'],
  ['in its model', 'Id', '{name}'],
  ['in its model', 'id', '{/name}'],
  ['by merging', 'id', '{name}'],
  ['in a new model', 'id', '{name}'],
])(
  'half a text goes to no other record that comes %s, known by "%s" and bound as %s',
  async (way, id, value) => {
    const bob = { [id]: 2, name: 'Bob' };
    const model = new JSONModel({ [id]: 1, name: 'Ann' });
    const form = new VBox({ models: model, items: new Input({ value }) });
    await show(value === '{name}' ? form.bindObject('/') : form);
    const input = form.getItems()[0]!.getFocusDomRef() as HTMLInputElement;
    input.focus();
    type('x');

    if (way === 'in a new model') {
      form.setModel(new JSONModel(bob));
    } else {
      // Merging writes Bob's fields over Ann's. As both have the same two fields, the result
      // equals Bob's record.
      model.setData(bob, way === 'by merging');
    }
    await flush();
    input.blur();
    await flush();
    // The "x" was meant for Ann, who is gone, so it is dropped and the field shows Bob.
    expect([input.value, form.getModel<JSONModel>()!.getData()]).toEqual(['Bob', bob]);
    // Needed beside the comparison above: the model may hold this very object, and then a wrong
    // name would be found equal on both sides.
    expect(bob.name).toBe('Bob');
  },
);

/** A form for one of the records, where a date has just been typed that the calendar doesn't have. */
async function refuseDay(entries: object[], index: number) {
  const source = { pattern: 'yyyy-MM-dd' };
  const day = { path: 'day', type: new DateType({ source, pattern: 'd.M.yyyy' }) };
  const field = new DatePicker({ models: new JSONModel(entries), value: day });
  // Returns the field, so that the same call can point it to a record and hand it on to be shown.
  const lead = (to: number) => field.setBindingContext(field.getModel()!.getContext(`/${to}`));
  // Registered for validation, so that a refused text turns into the field's value state, which
  // the tests read.
  Messaging.registerObject(field, true);
  await show(lead(index));
  const input = field.getFocusDomRef() as HTMLInputElement;
  input.focus();
  input.select();
  // April has 30 days, so the text has the right form but names no day.
  type('31.4.1980');
  key('ENTER');
  // A function, so that text and state are read when asked for and not when the date was typed.
  return { field, input, lead, tell: () => [input.value, field.getValueState()] };
}

it.each([
  ['the same model', 'leaves the field'],
  ['a new model', 'leaves the field'],
  ['the same model', 'presses Enter'],
])(
  'a date that is refused stays with its error where others add records to %s, when its user %s',
  async (kind, way) => {
    const entries = [{ id: 1 }, { id: 2, day: '1980-02-06' }];
    const { field, input, lead, tell } = await refuseDay(entries, 1);
    if (way === 'leaves the field') {
      input.blur();
    }
    await flush();

    // Record 2 moves from index 1 to index 2, and the newcomer has a valid date that the field
    // might wrongly take over.
    const data = [{ id: 0, day: '2000-01-01' }, ...entries];
    if (kind === 'a new model') {
      field.setModel(new JSONModel(data));
    } else {
      field.getModel<JSONModel>()!.setData(data);
    }
    lead(2);
    await flush();
    // The refused text and its error have come along to the new place, and the record still has
    // its old date.
    expect([...tell(), data[2]!.day]).toEqual(['31.4.1980', 'Error', '1980-02-06']);
    // Visiting another record ends it: when the form comes back, it shows the stored date without
    // an error.
    lead(0);
    await flush();
    lead(2);
    await flush();
    expect(tell()).toEqual(['6.2.1980', 'None']);
  },
);

it('a refused date that its user has given up stays away', async () => {
  const entries = [{ id: 2, day: '1980-02-06' }];
  const { field, input, lead, tell } = await refuseDay(entries, 0);
  input.blur();
  // After the field has been left, a forced refresh brings back the stored date. The move that
  // follows must not revive the refused one.
  field.getModel()!.refresh(true);
  await flush();
  field.getModel<JSONModel>()!.setData([{ id: 0, day: '2000-01-01' }, ...entries]);
  lead(1);
  await flush();
  expect(tell()).toEqual(['6.2.1980', 'None']);
});

it('the id of a record can be typed, also where each key changes it', async () => {
  const model = new JSONModel({ id: 'A' });
  // Live update writes at each key, so the id by which the record is known changes while it is
  // being typed.
  const input = new Input({ models: model, value: '{id}', valueLiveUpdate: true });
  await show(input.bindObject('/'));
  input.focus();
  type('BC');
  await flush();
  // Compared with the field's own text, as the test doesn't set where the caret stands next to the
  // "A".
  expect(model.getData()).toEqual({ id: input.getDOMValue() });
  // Without this, a field and a model that had both lost the keys would pass as equal.
  expect(input.getDOMValue()).toContain('BC');
});

it('a typed number stays when others enter the same one meanwhile', async () => {
  const model = new JSONModel({ value: 5 });
  const input = new StepInput({ models: model, value: '{/value}' });
  await show(input);
  const field = input.getFocusDomRef() as HTMLInputElement;
  field.focus();
  field.select();
  type('50');

  // The model changes from 5 to just what has been typed but not yet saved, so there seems to be
  // nothing left to update.
  model.setProperty('/value', 50);
  await flush();
  // Forces a new rendering while the field has the focus, which must not bring back the former 5.
  input.invalidate();
  await flush();
  field.blur();
  await flush();
  expect([field.value, model.getData()]).toEqual(['50', { value: 50 }]);
});

it.each<[string, () => Control, unknown, unknown, string, unknown]>([
  ['a text', () => new Input({ value }), 'a', 'b', 'c', 'c'],
  ['a number', () => new StepInput({ value }), 4, 3, '5', 5],
  ['a day', () => new DatePicker({ value }), '2026-01-05', '2026-02-06', '3/7/26', '2026-03-07'],
])(
  'who comes to %s by Tab replaces it, also when others have changed it before the first key',
  async (_, create, former, changed, text, saved) => {
    const model = new JSONModel({ value: former });
    const field = await show(create().setModel(model).bindObject('/'));
    const input = field.getFocusDomRef() as HTMLInputElement;
    input.focus();
    // Entering a field by Tab selects its whole text, which is imitated here.
    input.select();
    // The new value arrives before any key. The text must still be selected then, so that "c"
    // gives "c" and not "bc".
    model.setData({ value: changed });
    await flush();
    type(text);
    input.blur();
    await flush();
    expect(model.getData()).toEqual({ value: saved });
  },
);

/**
 * "Ulm" is also how "Ulm-Ost" begins, so whoever has typed one item in full can go on to another
 * with "-".
 */
const towns = () => itemsOf('Ulm', 'Ulm-Ost', 'Kiel');
const suggesting = () => ({ showSuggestion: true, suggestionItems: towns() });
const selectedKey = value;
const day = { value, displayFormat: 'yyyy-M-d' };
/**
 * Without a mask "10:1" stays as typed, and a further "5" makes it 10:15.
 */
const time = { value, displayFormat: 'H:m', maskMode: 'Off' } as const;

// The text column is the former value as the field shows it, and the rest is typed after others
// have changed it. For the number, 3 and then 6 must give 36, not 236.
it.each<[string, () => Control, unknown, unknown, string, string, unknown]>([
  ['a text', () => new Input({ value }), 'B1', 'C7', 'B1', '3', 'B13'],
  ['a note', () => new TextArea({ value }), 'B1', 'C7', 'B1', '3', 'B13'],
  [
    'a suggestion',
    () => new Input({ value, ...suggesting() }),
    'Ulm',
    'Kiel',
    'Ulm',
    '-',
    'Ulm-Ost',
  ],
  [
    'a key',
    () => new Input({ selectedKey, ...suggesting() }),
    'ulm',
    'kiel',
    'Ulm',
    '-',
    'ulm-ost',
  ],
  ['an item', () => new ComboBox({ value, items: towns() }), 'Ulm', 'Kiel', 'Ulm', '-', 'Ulm-Ost'],
  [
    "an item's key",
    () => new ComboBox({ selectedKey, items: towns() }),
    'ulm',
    'kiel',
    'Ulm',
    '-',
    'ulm-ost',
  ],
  ['a number', () => new StepInput({ value }), 3, 23, '3', '6', 36],
  ['a day', () => new DatePicker(day), '2026-01-01', '2026-05-07', '2026-1-1', '5', '2026-01-15'],
  ['a time', () => new TimePicker(time), '10:01:00', '11:06:00', '10:1', '5', '10:15:00'],
])(
  'who has typed %s again as it was goes on from there, and leaves it to others who have changed it',
  async (_, create, former, changed, text, rest, saved) => {
    const model = new JSONModel();
    const field = await show(create().setModel(model).bindObject('/'));
    const input = field.getFocusDomRef() as HTMLInputElement;
    // One stay in the field: the user types over the former value with the same text, others
    // change the record, and the user types the rest, if any, and leaves.
    const visit = async (more: string) => {
      model.setData({ value: former });
      await flush();
      input.focus();
      input.select();
      type(text);
      // The field looks as if nobody had touched it, since its text equals the former value, yet
      // the user did type it.
      model.setData({ value: changed });
      await flush();
      type(more);
      input.blur();
      await flush();
      return model.getData().value;
    };
    // The visits run one after the other, and each resets the record first. With more keys the
    // user's text wins, as in "B13"; with none, the value of the others stays, as in "C7".
    expect([await visit(rest), await visit('')]).toEqual([saved, changed]);
    // A fresh field on the same record tells how the value ought to look, so that formats need not
    // be spelled out for each control.
    const untouched = await show(create().setModel(model).bindObject('/'));
    expect(input.value).toBe((untouched.getFocusDomRef() as HTMLInputElement).value);
  },
);

it('a time that others enter comes into the mask that its user has emptied', async () => {
  const model = new JSONModel({ value: '' });
  const displayFormat = 'HH:mm:ss';
  const field = await show(new TimePicker({ models: model, value: '{/value}', displayFormat }));
  const input = field.getFocusDomRef() as HTMLInputElement;
  input.focus();
  type('1');
  // Takes back the only digit, so the user has been typing but the mask is empty again.
  key('BACKSPACE');
  model.setData({ value: '11:06:00' });
  await flush();
  // Enter must accept the time that came from the model and not write the emptiness over it.
  key('ENTER');
  expect([input.value, model.getData()]).toEqual(['11:06:00', { value: '11:06:00' }]);
});

it('a suggestion for a record that has moved tells its listeners of that', async () => {
  const input = new Input({
    selectedKey: '{value}',
    showSuggestion: true,
    suggestionItems: itemsOf('Kiel', 'Ulm'),
    // Marks the record that the field stands for when the event is fired, so a choice told too
    // early or for the wrong row would mark another one.
    suggestionItemSelected: (event) => {
      event.getSource().getBindingContext()!.getObject().isChosen = true;
    },
  });
  const model = new JSONModel([{ id: 1 }, { id: 2 }]);
  const template = new CustomListItem({ content: input });
  const list = await show(new List({ models: model, items: { path: '/', template } }));
  list.getDomRef()!.querySelectorAll('input')[1]!.focus();
  type('Ul');
  // These are new objects, so only the id tells that record 2 has moved from index 1 to index 2.
  model.setData([{ id: 0 }, { id: 1 }, { id: 2 }]);
  await flush();
  (document.activeElement as HTMLElement).blur();
  await flush();
  // The key and the mark have to be in the same record.
  expect(model.getData()).toEqual([{ id: 0 }, { id: 1 }, { id: 2, value: 'ulm', isChosen: true }]);
});

it.each<[string, (settings: object) => Control]>([
  ['a combo box', (settings) => new ComboBox({ ...settings, items: boundItems() })],
  [
    'a field with suggestions',
    (settings) => new Input({ ...settings, showSuggestion: true, suggestionItems: boundItems() }),
  ],
])('%s keeps the text that came with its key when its items come later', async (_, create) => {
  // The text deliberately differs from that of the item with this key, which is just "Ulm", so
  // that a replacement would show.
  const record = { key: 'ulm', text: 'Ulm, Danube' };
  const model = new JSONModel({ ...record, items: [] });
  const field = await show(create({ models: model, selectedKey: '{/key}', value: '{/text}' }));
  // The item for the key arrives only now, and finding it must not change the text.
  model.setProperty('/items', entries('Kiel', 'Ulm'));
  await flush();
  expect((field.getFocusDomRef() as HTMLInputElement).value).toBe(record.text);
  // The model also holds the items, so only key and text are compared.
  expect(model.getData()).toMatchObject(record);
});
