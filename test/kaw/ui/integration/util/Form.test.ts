/*
 * Fills in forms of cards and checks what the user sees against what the models hold and what is
 * sent. Values reach a field by `setFormValues` or by simulated keys, go into the model `form`
 * and, where the field is bound, also into its data; the validations then fill the model
 * `messages`, which decides whether a submit goes out. Many later cases let data, filters and
 * saves overtake each other: an answer given as a function does the user's next step while its
 * request is still open. `platform.flush` lets all of that settle before the final checks.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import { Button } from '../../../../../src/kaw/m/Button.ts';
import { ComboBox } from '../../../../../src/kaw/m/ComboBox.ts';
import { DatePicker } from '../../../../../src/kaw/m/DatePicker.ts';
import { Input } from '../../../../../src/kaw/m/Input.ts';
import { TextArea } from '../../../../../src/kaw/m/TextArea.ts';
import { TimePicker } from '../../../../../src/kaw/m/TimePicker.ts';
import { declareClass } from '../../../../../src/kaw/ui/base/declareClass.ts';
import type { ObjectItem } from '../../../../../src/kaw/ui/integration/cards/object/sections.ts';
import type { FormFieldValue } from '../../../../../src/kaw/ui/integration/cards/parts.ts';
import { Extension } from '../../../../../src/kaw/ui/integration/Extension.ts';
import Duration from '../../../../../src/kaw/ui/integration/util/Duration.ts';
import type { ValidationEntry } from '../../../../../src/kaw/ui/integration/util/form/formTypes.ts';
import type { Card } from '../../../../../src/kaw/ui/integration/widgets/Card.ts';
import type { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { key, press, type } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';
import { controlsOf, itemsOf, showItems, showObject } from '../cards/objectCards.ts';
import { errors, manifestOf, moduleOf, place, sentBody, show } from '../widgets/cards.ts';

const API = 'https://api.example/form';
const data = { json: { least: 3, options: [{ id: 'a', name: 'Apple' }] } };
/**
 * Items spread this first, so what they name after it, such as another `type` or `item`, replaces
 * the entry here.
 */
const choice: ObjectItem = {
  type: 'ComboBox',
  item: { path: '/options', template: { key: '{id}', title: '{name}' } },
};
/**
 * The model `form` holds values under the ids of the fields, for a ComboBox as `{ key, value }`.
 * The model `messages` holds the records of broken rules with `hasErrors` and `hasWarnings`.
 */
const dataOf = (card: Card, name: string) => card.getModel<JSONModel>(name)!.getData();

class Checks extends Extension {
  static {
    declareClass(this, 'test.Checks');
  }

  /**
   * Validations name this as `extension.isEven`. It gets the text of the field: '3' leaves a
   * remainder of 1 and is refused, '4' is taken.
   */
  isEven(text: string): boolean {
    return Number(text) % 2 === 0;
  }
}

describe('a validation', () => {
  // Rules are tried in their order, and the first broken one gives the message: `abc` meets a
  // `minLength` of 3 and then breaks a `maxLength` of 2. An empty value that is not required meets
  // the other rules, too. The text 'false' turns `required` off, and a rule may take its bound
  // from data, as `{/least}` gives 3.
  it.each<[ObjectItem['type'], ValidationEntry[], Partial<FormFieldValue>, string | undefined]>([
    ['Input', [{ required: true }], { value: '' }, 'Enter a value.'],
    ['Input', [{ required: 'false', minLength: 3, pattern: 'x' }], { value: '' }, undefined],
    [
      'Input',
      [{ minLength: '{/least}', pattern: 'x' }],
      { value: 'ab' },
      'Enter at least 3 characters.',
    ],
    [
      'TextArea',
      [{ minLength: 3 }, { maxLength: 2 }],
      { value: 'abc' },
      'Enter no more than 2 characters.',
    ],
    ['Input', [{ pattern: '^\\d{2,3}$', message: 'Digits' }], { value: '1' }, 'Digits'],
    ['Input', [{ pattern: '^\\d{2,3}$' }], { value: 123 }, undefined],
    ['Input', [{ validate: 'extension.isEven' }], { value: '3' }, 'The value is not valid.'],
    ['Input', [{ validate: 'extension.isEven' }], { value: '4' }, undefined],
    ['ComboBox', [{ required: true }], { key: '' }, 'Select a value.'],
    ['ComboBox', [{ restrictToPredefinedOptions: true }], { value: 'Apple' }, undefined],
    [
      'ComboBox',
      [{ restrictToPredefinedOptions: true }],
      { value: 'Pear' },
      'Select one of the listed values.',
    ],
    [
      'ComboBox',
      [{ restrictToPredefinedOptions: true }],
      { key: 'z' },
      'Select one of the listed values.',
    ],
    ['Duration', [{ required: true }], { value: 'PT24H' }, undefined],
    ['DateRange', [{ required: true }], {}, 'Select a date.'],
  ])('of a %s by %j, given %j, says: %s', async (type, validations, input, message) => {
    const card = await showItems([{ ...choice, id: 'f', type, validations }], {
      data,
      extension: moduleOf(Checks),
    });
    card.setFormValues([{ id: 'f', ...input }]);

    expect(itemsOf(card)[0].valueState).toEqual(message && { message, type: 'Error' });
    // Each row with a message has to hold the form back, and each one without lets it go. The
    // empty list of errors shows that no rule was merely skipped with a complaint.
    expect([card.validateControls(), errors]).toEqual([!message, []]);
  });

  it.each([
    ['Apple', true, 'a'],
    ['Pear', false, ''],
    ['Fig', true, 'f'],
    ['None', true, ''],
    ['Nobody', true, ''],
  ])(
    'allows the option that the data names by its text, if that is one, even listed twice: %s',
    async (value, isMet, key) => {
      // A text alone has to lead to one key. `Pear` stands for both `p` and `q` and is refused,
      // while `Fig` is listed twice with the same key and gives `f`. Entries with an empty or null
      // id are options as well, and give the empty key.
      const validations: ValidationEntry[] = [{ restrictToPredefinedOptions: true }];
      const fig = { id: 'f', name: 'Fig' };
      const pears = ['p', 'q'].map((id) => ({ id, name: 'Pear' }));
      const none = [
        { id: '', name: 'None' },
        { id: null, name: 'Nobody' },
      ];
      const options = [...data.json.options, ...pears, fig, fig, ...none];
      const card = await showItems([{ ...choice, id: 'f', value, validations }], {
        data: { json: { options } },
      });
      expect([card.validateControls(), dataOf(card, 'form')]).toEqual([
        isMet,
        { f: { key, value } },
      ]);
    },
  );

  it('is known from the start, shown from the first edit, and holds back only as an error', async () => {
    // The error and the warning tell the two kinds apart: the empty field breaks the first rule,
    // and `ab` with its 2 characters only the second.
    const validations: ValidationEntry[] = [{ required: true }, { minLength: 3, type: 'Warning' }];
    const card = await showItems([{ id: 'f', type: 'Input', validations }]);
    const [input] = controlsOf(card, Input);
    expect(dataOf(card, 'messages')).toEqual({
      hasErrors: true,
      hasWarnings: false,
      records: [{ bindingPath: '/f', type: 'Error', message: 'Enter a value.' }],
    });
    // The model already knows the error, but the field does not show it yet: a user should not
    // meet a form full of marks before touching it.
    expect([input.getRequired(), input.getValueState(), itemsOf(card)[0].valueState]).toEqual([
      true,
      'None',
      undefined,
    ]);

    input.focus();
    type('ab');
    expect([dataOf(card, 'form'), input.getValueState()]).toEqual([{ f: 'ab' }, 'Warning']);
    // `validateControls` gives true in spite of the warning, as only errors hold a form back.
    expect([card.validateControls(), dataOf(card, 'messages').hasWarnings]).toEqual([true, true]);
  });

  it('refuses an option that has gone, as where the options follow another field', async () => {
    const validations = [{ restrictToPredefinedOptions: true }];
    const card = await showItems([{ ...choice, id: 'f', validations }], { data });
    card.setFormValues([{ id: 'f', key: 'a' }]);
    expect(card.validateControls()).toBe(true);

    // Takes the chosen option out of the data. The field keeps the text `Apple`, but the rule is
    // checked against the new list and now fails.
    card.getModel<JSONModel>()!.setProperty('/options', [{ id: 'b', name: 'Banana' }]);
    await platform.flush();
    expect([dataOf(card, 'form').f.value, card.validateControls()]).toEqual(['Apple', false]);
  });

  it.each([
    ['DateRange' as const, DatePicker, 'soon'],
    ['Duration' as const, TimePicker, '45:__'],
  ])('refuses a text that is no %s before any rule', async (kind, Field, text) => {
    const card = await showItems([{ id: 'f', type: kind, validations: [{ required: true }] }]);
    const [field] = controlsOf<DatePicker | TimePicker>(card, Field);
    // Writes into the DOM as typing would, past the API of the control. Only ENTER makes the field
    // read the text, which is then refused before `required` is looked at.
    field.setDOMValue(text);
    key('ENTER', field);
    expect(itemsOf(card)[0].valueState).toEqual({ message: 'Invalid entry', type: 'Error' });
  });

  // The rows are a name without the prefix, a name that the extension lacks, and a card without an
  // extension. In each case the error is logged and the remaining rule of the same entry still
  // applies, so the empty field is reported as required.
  it.each([
    ['isEven', Checks, "Validation function should start with 'extension'."],
    ['extension.isOdd', Checks, 'No such function.'],
    ['extension.isEven', undefined, 'Extension is not defined.'],
  ])('goes on without the function %s that it cannot find', async (validate, Class, error) => {
    const validations = [{ validate, required: true }];
    const card = await showItems([{ id: 'f', type: 'Input', validations }], {
      extension: Class && moduleOf(Class),
    });
    expect([dataOf(card, 'messages').records[0].message, errors[0]]).toEqual([
      'Enter a value.',
      error,
    ]);
  });
});

it('refuses ids and data that fit no field', async () => {
  // The id `__proto__` is a hard case for objects used as maps: a plain assignment to it would set
  // the prototype and create no property. The first field with an id keeps it, and the second one
  // is refused.
  const card = await showItems(
    [
      { id: '__proto__', type: 'Input', value: 'first' },
      { id: '__proto__', type: 'Input', value: 'second' },
      { type: 'Input' },
      { ...choice, id: 'c' },
    ],
    { data },
  );
  // The entries lack, in turn, an id, a field of that id, a value, and both key and value. Each is
  // reported by itself, and none stops those after it.
  card.setFormValues([{ id: '' }, { id: 'x', value: 1 }, { id: '__proto__' }, { id: 'c' }]);

  expect(errors).toEqual([
    "Duplicate form control ID - '__proto__'",
    'Each input control must have an ID.',
    "Form control data is missing property 'id'.",
    "Form control with ID - 'x' does not exist.",
    "Form data for control ID - '__proto__' is missing property 'value'.",
    "Form data for control ID - 'c' requires properties 'key' or 'value'.",
  ]);
  // Compared as text, since an object literal with the key `__proto__` would set a prototype and
  // not the property that is expected here.
  expect(JSON.stringify(dataOf(card, 'form'))).toBe(
    '{"__proto__":"first","c":{"key":"","value":""}}',
  );
});

it('keeps model, resolved manifest and request in step over an edit and new data', async () => {
  // The answer below reads this variable at each request, so assigning it anew changes what the
  // next refresh brings.
  let json = { city: 'Oslo', time: 'PT1H', options: data.json.options };
  platform.network.answer(API, () => ({ json }));
  const card = await showItems(
    [
      { id: 'note', type: 'Input', validations: [{ minLength: 9, type: 'Warning' }] },
      { id: 'city', type: 'Input', value: '{/city}' },
      { id: 'time', type: 'Duration', value: '{/time}' },
      { ...choice, id: 'fruit' },
    ],
    {
      data: { request: { url: API } },
      configuration: {
        actionHandlers: { submit: { url: API, headers: { 'Content-Type': 'application/json' } } },
      },
    },
  );
  // Only these two fields are edited. After the refresh they must keep their values, while `city`
  // and `time` follow the new data.
  card.setFormValues([
    { id: 'note', value: 'Mine' },
    { id: 'fruit', key: 'a' },
  ]);
  // The list is reordered and the option `a` is renamed. The choice holds on to its key, so its
  // text turns from `Apple` into `Apricot`, whatever its position.
  json = {
    city: 'Rome',
    time: 'PT45M',
    options: [
      { id: 'b', name: 'Bean' },
      { id: 'a', name: 'Apricot' },
    ],
  };
  card.refreshData();
  await platform.flush();

  const expected = {
    note: 'Mine',
    city: 'Rome',
    time: 'PT45M',
    fruit: { key: 'a', value: 'Apricot' },
  };
  expect(dataOf(card, 'form')).toEqual(expected);
  expect(itemsOf(card)).toMatchObject([
    { value: 'Mine', valueState: { type: 'Warning' } },
    { value: 'Rome' },
    { value: 'PT45M' },
    { selectedKey: 'a', value: 'Apricot' },
  ]);
  // The content type in the handler makes the body JSON, so that it can be compared with the model
  // in full, the nested choice included.
  card.triggerAction({ type: 'Submit' });
  await platform.flush();
  expect(JSON.parse(sentBody())).toEqual(expected);
});

it('sends what has been typed with all fields of that value, however soon the button is pressed', async () => {
  const card = await showItems(
    ['first', 'second'].map((id) => ({ id, type: 'Input', value: '{/note}' })),
    {
      data: { json: { note: 'old' } },
      configuration: { actionHandlers: { submit: { url: API } } },
      footer: { actionsStrip: [{ text: 'Send', actions: [{ type: 'Submit' }] }] },
    },
  );
  controlsOf(card, Input)[0].focus();
  // The caret stands at the start after focus, so `B` before `old` gives `Bold`. The button is
  // pressed with no blur in between, and the second field, bound to the same path, has to have the
  // text by then, too.
  type('B');
  press(controlsOf(card, Button).find((button) => button.getText() === 'Send'));
  await platform.flush();
  expect(sentBody()).toBe('first=Bold&second=Bold');
});

it('sends a Hebrew address that a field joins from its parts as the data has them', async () => {
  const card = await showItems([{ id: 'at', type: 'Input', value: '{/street}, {/city}' }], {
    data: { json: { street: 'דירה 5 קומה 2', city: 'חיפה' } },
    configuration: { actionHandlers: { submit: { url: API } } },
  });
  card.triggerAction({ type: 'Submit' });
  await platform.flush();
  // The sent text has to equal the plain join of both parts. Marks of direction that help to
  // display such a text with digits would otherwise become part of the address.
  expect(new URLSearchParams(sentBody()).get('at')).toBe('דירה 5 קומה 2, חיפה');
});

it.each<[string, string, object | null | '']>([
  ['its card', '/delivery/street', { id: 7, delivery: null }],
  ['its card', '/street', null],
  // no content
  ['its card', '/street', ''],
  ['its own request', '/days/0/street', { id: 7 }],
  ['its opener', 'order>/delivery/street', { id: 7 }],
])(
  'sends what is typed for a record that the data of %s lacks, at %s',
  async (source, path, json) => {
    // An empty text in the table stands for an answer with status 204, which has no body at all.
    platform.network.answer(API, json === '' ? { status: 204 } : { json });
    const request = { data: { request: { url: API } } };
    // The same request belongs to the card or to its content, depending on the row. For the opener
    // neither has one, and the record comes through `data` of the child card.
    const manifest = manifestOf({
      type: 'Object',
      configuration: { actionHandlers: { submit: { url: API } } },
      ...(source === 'its card' && request),
      content: {
        groups: [{ items: [{ id: 'street', type: 'Input', value: `{${path}}` }] }],
        ...(source === 'its own request' && request),
      } as object,
    });
    const opener = await show(manifestOf({}));
    const card = place(opener._createChildCard({ manifest, data: { order: json || {} } }));
    await platform.flush();

    const field = card.getDomRef()!.querySelector('input')!;
    field.focus();
    type('Quay 7');
    field.blur();
    card.triggerAction({ type: 'Submit' });
    await platform.flush();
    // The path leads through null, through a missing list or to no record at all. The text must
    // still reach the body and stay in the field, though there was nothing to write it into at
    // first.
    expect([sentBody(), field.value]).toEqual(['street=Quay+7', 'Quay 7']);
  },
);

it('sends all of a record for which a service without one has an empty list', async () => {
  // The list is empty where an object would stand. A name set on an array is dropped by
  // `JSON.stringify`, which would send `[]`; the expected text shows that an object has taken its
  // place.
  platform.network.answerAll({ [API]: { json: { id: 7, guest: [] } }, [`POST ${API}`]: {} });
  const card = await showItems([{ id: 'name', type: 'Input', value: '{/guest/name}' }], {
    data: { request: { url: API } },
    configuration: { actionHandlers: { submit: { url: API, parameters: { guest: '{/guest}' } } } },
  });
  card.setFormValues([{ id: 'name', value: 'Ann' }]);
  card.triggerAction({ type: 'Submit' });
  await platform.flush();
  expect(new URLSearchParams(sentBody()).get('guest')).toBe('{"name":"Ann"}');
});

it.each(['Input', 'TextArea', 'ComboBox'] as const)(
  'has the next key go where the user of a changed %s is when its data comes anew',
  async (kind) => {
    platform.network.answer(API, { json: { price: '2' } });
    const card = await showItems([{ id: 'price', type: kind, value: '{/price}' }], {
      data: { request: { url: API } },
    });
    const field = card.getDomRef()!.querySelector<HTMLInputElement>('input, textarea')!;

    const texts = [];
    // With an end of 0 the caret stands before `3.5`, so `7` gives `73.5`. With an end of 3 the
    // whole text is selected and is replaced by `7`. The refresh in between must move neither
    // caret nor selection, nor put back the 2 of the data.
    for (const end of [0, 3]) {
      field.focus();
      field.select();
      type('3.5');
      field.blur();
      await platform.flush();
      field.focus();
      field.setSelectionRange(0, end);
      card.refreshData();
      await platform.flush();
      type('7');
      texts.push(field.value);
    }
    expect(texts).toEqual(['73.5', '7']);
  },
);

it('keeps a changed choice when data comes while the keys lead past the one of the data', async () => {
  const items = ['Apple', 'Bean', 'Corn'].map((name) => ({ id: name[0], name }));
  platform.network.answer(API, { json: { options: items, fruit: 'A' } });
  const card = await showItems([{ ...choice, id: 'fruit', selectedKey: '{/fruit}' }], {
    data: { request: { url: API } },
  });
  const field = card.getDomRef()!.querySelector('input')!;
  const refresh = async () => {
    card.refreshData();
    await platform.flush();
  };
  field.focus();
  // Moves the choice from Apple to Bean, which makes it differ from the data.
  key('ARROW_DOWN', field);
  field.blur();
  await platform.flush();

  field.focus();
  // The way back to Apple is only a step with the keys, with the field still focused. The data
  // that arrives now holds the same key, and must not count as the user having given up Bean.
  key('ARROW_UP', field);
  await refresh();
  key('ARROW_DOWN', field);
  field.blur();
  await refresh();
  expect([field.value, dataOf(card, 'form')]).toMatchObject(['Bean', { fruit: { key: 'B' } }]);
});

// Keys are texts, but data keeps its own type. With the number 2 in the data, '7' becomes 7 and an
// empty key null, while '07' stays a text, since the number 7 would not lead back to that key.
// Data that is a text stays one.
it.each([
  [true, 'false', false],
  [null, 'false', false],
  ['true', 'false', 'false'],
  [2, '7', 7],
  [2, '', null],
  [2, '07', '07'],
  ['2', '7', '7'],
  ['2', '', ''],
])('gives data with %j the key %j as %j', async (held, key, expected) => {
  platform.network.answer(API, { json: { held } });
  const card = await showItems(
    [{ id: 'own', type: 'ComboBox', selectedKey: '{own>/held}', items: [{ key, title: key }] }],
    { data: { name: 'own', request: { url: API } } },
  );
  card.setFormValues([{ id: 'own', key }]);
  expect(dataOf(card, 'own').held).toBe(expected);
});

// Null says nothing about the type that the data wants, so the entry decides: its key is the
// number 7, and that is what is written for the text '7'. One row takes the entries from data, the
// other from the manifest.
it.each([
  { item: { path: 'own>/kinds', template: { key: '{own>id}', title: 'No. {own>id}' } } },
  { items: [{ key: 7, title: 'No. 7' }] },
])(
  'gives data without a choice the number that is the key of an entry, as in %j',
  async (entries) => {
    platform.network.answer(API, { json: { held: null, kinds: [{ id: 7 }] } });
    const card = await showItems(
      [{ id: 'own', type: 'ComboBox', selectedKey: '{own>/held}', ...entries }],
      { data: { name: 'own', request: { url: API } } },
    );
    card.setFormValues([{ id: 'own', key: '7' }]);
    expect(dataOf(card, 'own').held).toBe(7);
  },
);

it('sends no former number in place of a text that its type refuses, and lets the next record go that has it', async () => {
  for (const id of ['1', '2']) {
    platform.network.answer(`${API}/${id}`, { json: { id, length: 4 } });
  }
  const value = "{path: '/length', type: 'kaw.ui.model.type.Float'}";
  const card = await showItems([{ id: 'length', type: 'Input', value }], {
    data: { request: { url: `${API}/{filters>/plank/value}` } },
    configuration: {
      filters: { plank: { value: '1' } },
      actionHandlers: { submit: { url: API, parameters: { length: '{/length}' } } },
    },
    footer: { actionsStrip: [{ text: 'Send', actions: [{ type: 'Submit' }] }] },
  });
  const [input] = controlsOf(card, Input);
  // Empties the field first, as typed characters would otherwise join the number that it shows.
  const enter = (text: string) => {
    input.focus();
    input.setDOMValue('');
    type(text);
  };
  const send = async () => {
    press(controlsOf(card, Button).find((button) => button.getText() === 'Send'));
    await platform.flush();
    return [itemsOf(card)[0].valueState, sentBody()];
  };

  enter('5 m');
  // The data still holds 4 at this point. Sending that would save a number that the user has just
  // replaced, so nothing goes out and the field is marked.
  expect(await send()).toEqual([{ message: 'Invalid entry', type: 'Error' }, '']);
  // The refused text belongs to the first record. The second comes with its own 4, so the mark
  // goes and `length=4` may be sent.
  card.setFilterValue('plank', '2');
  await platform.flush();
  expect(await send()).toEqual([undefined, 'length=4']);
  enter('5.5');
  expect(await send()).toEqual([undefined, 'length=5.5']);
});

it('marks a text that its type refuses until that is corrected', async () => {
  const value = "{path: '/length', type: 'kaw.ui.model.type.Float'}";
  const data = { json: { length: 4 } };
  const card = await showItems([{ id: 'length', type: 'Input', value }], { data });
  const [input] = controlsOf(card, Input);
  // The texts alternate so that both come a second time. The last `5.5` is the number that was
  // taken before, so the mark has to go even where the data does not change.
  const marks = ['5 m', '5.5', '5 m', '5.5'].map((text) => {
    input.focus();
    input.setDOMValue('');
    type(text);
    key('ENTER');
    return [input.getValueState(), dataOf(card, 'messages').hasErrors];
  });
  const [refused, taken] = [
    ['Error', true],
    ['None', false],
  ];
  expect(marks).toEqual([refused, taken, refused, taken]);
});

it('takes a number as that number where the user reads its point as one of thousands', async () => {
  // In German the point groups thousands and the comma marks decimals. A number turned into the
  // text `18.125` and read back by its type would become 18125.
  Localization.setLanguage('de');
  // The language is global, so it is set back when the test ends, also when it fails.
  onTestFinished(() => Localization.setLanguage(null));
  const typed = (id: string, type: string): ObjectItem => ({
    id,
    type: 'Input',
    value: `{path: '/${id}', type: 'kaw.ui.model.${type}'}`,
  });
  const fields: ObjectItem[] = [
    typed('weight', 'type.Float'),
    typed('height', 'odata.type.Double'),
    typed('persons', 'type.Integer'),
    typed('visits', 'odata.type.Int64'),
    typed('rooms', 'odata.type.Int32'),
    {
      id: 'price',
      type: 'Input',
      value: "{parts: ['/price', '/currency'], type: 'kaw.ui.model.type.Currency'}",
    },
    { id: 'version', type: 'Input' },
  ];
  const data = {
    weight: 1,
    height: 1,
    persons: 1,
    visits: '1',
    rooms: 1,
    price: 1,
    currency: 'TND',
  };
  const card = await showItems(fields, { data: { json: data } });

  card.setFormValues([
    { id: 'weight', value: 18.125 },
    { id: 'height', value: 1.234 },
    { id: 'persons', value: 1.5 },
    { id: 'visits', value: 18.125 },
    { id: 'rooms', value: 1.234 },
    { id: 'price', value: 18.125 },
    { id: 'version', value: 1.134 },
  ]);
  // A field with a type shows the number in the format of the user, with a comma. One without a
  // type takes it as plain text.
  expect(dataOf(card, 'form')).toMatchObject({ weight: '18,125', version: '1.134' });
  // half a person is refused, as it is where somebody types that
  expect(card.getModel<JSONModel>()!.getData()).toEqual({
    weight: 18.125,
    height: 1.234,
    persons: 1,
    visits: '1',
    rooms: 1,
    price: 18.125,
    currency: 'TND',
  });
});

it('does not go on saying "Saved" of the former form when the next one is held back', async () => {
  // The field is required and empty, so the submit is held back before any request. The success of
  // the former form must not stay in view then, as it would seem to be meant for this one.
  const card = await showItems([{ id: 'note', type: 'Input', validations: [{ required: true }] }], {
    configuration: { actionHandlers: { submit: { url: API } } },
  });
  card.showMessage('Saved', 'Success');
  card.triggerAction({ type: 'Submit' });
  await platform.flush();
  expect([card.getMessage(), platform.network.requests]).toEqual([undefined, []]);
});

it('says that a form was held back for choices that the header has yet to bring', async () => {
  const json = { options: [{ id: 'a', name: 'Apple' }] };
  platform.network.answer(`${API}/fruits`, { json });
  const item = {
    path: 'fruits>/options',
    template: { key: '{fruits>id}', title: '{fruits>name}' },
  };
  const validations = [{ restrictToPredefinedOptions: true }];
  // The key `a` is chosen from the start, but the rule can only be judged once the header has
  // brought the list.
  const card = await showItems([{ ...choice, id: 'f', item, selectedKey: 'a', validations }], {
    header: { data: { name: 'fruits', request: { url: `${API}/fruits` } } },
    configuration: { actionHandlers: { submit: { url: API } } },
  });
  platform.network.answer(`${API}/fruits`, async () => {
    // Waits until the form is there again during the refresh, and submits while the choices are
    // still on their way. The submit is held back with an error, though the choice proves to be
    // valid as soon as they have come.
    await vi.waitFor(() => expect(controlsOf(card, ComboBox)).toHaveLength(1));
    card.triggerAction({ type: 'Submit' });
    return { json };
  });
  card.refresh();
  await platform.flush();
  expect([card.getMessage()?.type, card.validateControls()]).toEqual(['Error', true]);
});

it('says no more that a form was held back when the user tries again what is on its way', async () => {
  platform.network.answer(`${API}/1`, { json: { note: 'old' } });
  platform.network.answer(`${API}/2`, { json: { note: 'old' } });
  const card = await showItems([{ id: 'note', type: 'Input', value: '{/note}' }], {
    data: { request: { url: `${API}/{{filters.day}}` } },
    configuration: { filters: { day: { value: '1' } }, actionHandlers: { submit: { url: API } } },
  });
  const submit = () => card.triggerAction({ type: 'Submit' });
  // The first save stays open while the filter moves to the second record. The submit at that
  // moment is held back and leaves an error message; the next one is accepted, and once all is
  // answered no message may remain.
  platform.network.answer(`POST ${API}`, async () => {
    card.setFilterValue('day', '2');
    submit();
    await vi.waitFor(() => expect(card.getMessage()?.type).toBe('Error'));
    submit();
    return { json: {} };
  });
  submit();
  await platform.flush();
  expect(card.getMessage()).toBeUndefined();
});

it('keeps a text that is no number, with its error, until the user is back at its record', async () => {
  for (const id of [1, 2]) {
    platform.network.answer(`${API}/${id}`, { json: { id, price: 3 } });
  }
  const value = "{path: '/price', type: 'kaw.ui.model.type.Float'}";
  const card = await showItems([{ id: 'price', type: 'Input', value }], {
    data: { request: { url: `${API}/{filters>/day/value}` } },
    configuration: { filters: { day: { type: 'Search', value: '1' } } },
  });
  const [field] = controlsOf(card, Input);
  // The type refuses this text, so it never becomes a price in the data. The card has to remember
  // it by the record, together with its mark.
  card.setFormValues([{ id: 'price', value: '12 m' }]);
  const shown: string[][] = [];
  // The second record shows its own price of 3 with no mark. Back at the first, the refused text
  // and its error have to return instead of the 3 from the service.
  for (const day of ['2', '1']) {
    card.setFilterValue('day', day);
    await platform.flush();
    shown.push([field.getValue(), field.getValueState()]);
  }
  expect(shown).toEqual([
    ['3', 'None'],
    ['12 m', 'Error'],
  ]);
});

it.each(['takes back', 'takes back, and saves again,'])(
  'keeps what the user %s while it is being saved, also where new data comes before the answer',
  async (action) => {
    // Text and choice always change together, and `count` tells which answer has arrived, as the
    // texts repeat.
    const answerWith = (count: number, text: string) =>
      platform.network.answer(`${API}/1`, {
        json: { id: 1, count, note: text, nurse: { id: text } },
      });
    answerWith(1, 'old');
    const items = ['old', 'slip'].map((key) => ({ key, title: key }));
    const card = await showItems(
      [
        { id: 'note', type: 'Input', value: '{/note}' },
        { id: 'nurse', type: 'ComboBox', selectedKey: '{/nurse/id}', items },
      ],
      {
        data: { request: { url: `${API}/1` } },
        configuration: { actionHandlers: { submit: { url: API } } },
      },
    );
    const read = (path: string) => card.getModel<JSONModel>()?.getProperty(path);
    const enter = (text: string) =>
      card.setFormValues([
        { id: 'note', value: text },
        { id: 'nurse', key: text },
      ]);
    enter('slip');
    const submit = () => card.triggerAction({ type: 'Submit' });
    platform.network.answer(`POST ${API}`, async () => {
      // Replaced first, so that a second submit from within this answer gets a plain one and does
      // not run these steps again.
      platform.network.answer(`POST ${API}`, { json: {} });
      // Takes the edit back while `slip` is being saved. The value is then the same as in the
      // first data, which must not make it look like a field that nobody has touched.
      enter('old');
      if (action.includes('again')) {
        submit();
      }
      // the service takes the form only after the first refresh
      for (const [index, text] of ['old', 'slip'].entries()) {
        answerWith(2 + index, text);
        card.refreshData();
        await vi.waitFor(() => expect(read('/count')).toBe(2 + index));
      }
      return { json: {} };
    });
    submit();
    await platform.flush();
    expect([read('/note'), read('/nurse/id')]).toEqual(['old', 'old']);
  },
);

it('keeps a choice that is typed again while another is being saved, also where new data comes within the word', async () => {
  const record = { id: 1, count: 0, nurse: { id: 'Ann' } };
  const refresh = async () => {
    // The raised count marks the answer to this refresh. Waiting for it makes sure that the new
    // data is in the model before the next step.
    record.count++;
    card.refreshData();
    const model = card.getModel<JSONModel>();
    await vi.waitFor(() => expect(model?.getProperty('/count')).toBe(record.count));
  };
  platform.network.answerAll({
    // Copied for each answer, since `record` changes later and data that was already delivered
    // must not change along with it.
    [`${API}/1`]: () => ({ json: structuredClone(record) }),
    [`POST ${API}`]: async () => {
      // While Bob is being saved, the user types the start of Ann again. The refresh falls within
      // the word, and only the blur after it completes the choice.
      box.focus();
      box.setDOMValue('');
      type('An');
      await refresh();
      box.getFocusDomRef()!.blur();
      // The field can handle the blur somewhat later, so the save is answered only when it no
      // longer counts as focused.
      await vi.waitFor(() => expect(box.hasStyleClass('kawMFocus')).toBe(false));
      record.nurse.id = 'Bob';
      return { json: {} };
    },
  });
  const items = ['Ann', 'Bob'].map((name) => ({ key: name, title: name }));
  const card = await showItems(
    [{ id: 'nurse', type: 'ComboBox', selectedKey: '{/nurse/id}', items }],
    {
      data: { request: { url: `${API}/1` } },
      configuration: { actionHandlers: { submit: { url: API } } },
    },
  );
  const [box] = controlsOf(card, ComboBox);
  card.setFormValues([{ id: 'nurse', key: 'Bob' }]);
  card.triggerAction({ type: 'Submit' });
  await platform.flush();
  // The service now says Bob, as that was saved. Ann was chosen after the save began and has to
  // stay.
  await refresh();
  expect(box.getSelectedKey()).toBe('Ann');
});

it.each([false, true])(
  'keeps what is saved where its user picks another unit for the record meanwhile, and the card is refreshed: %s',
  async (isRefreshed) => {
    const record = { id: 1, note: 'old' };
    const seen: unknown[] = [];
    platform.network.answerAll({
      [`${API}/1/kg`]: () => ({ json: { d: { results: [{ ...record }] } } }),
      [`${API}/1/lb`]: async () => {
        // Copied before the wait, so this answer holds the record as it was when the request
        // began. It is delivered after the save, and by then its `old` is out of date.
        const json = { d: { results: [{ ...record }] } };
        await vi.waitFor(() => expect(card._outbox.isEmpty).toBe(true));
        if (json.d.results[0].note === 'new') {
          // The pause leaves time to look at the field while newer data is still on its way. It
          // has to show `new` already, and not the former text for a moment.
          await new Promise((resolve) => setTimeout(resolve, 100));
          seen.push(itemsOf(card)[0].value);
        } else if (isRefreshed) {
          // Holds the outdated answer back until the refresh has started a further request, so
          // that the two overlap.
          const { length } = platform.network.requests;
          card.refreshData();
          await vi.waitFor(() => expect(platform.network.requests.length).toBeGreaterThan(length));
        }
        return { json };
      },
      [`POST ${API}`]: async () => {
        card.setFilterValue('unit', 'lb');
        // The record changes only after the request for the other unit has gone out. That order is
        // what makes its answer outdated.
        await vi.waitFor(() => expect(platform.network.requests.at(-1)?.url).toMatch('lb'));
        record.note = 'new';
        return { json: {} };
      },
    });
    const card = await showItems([{ id: 'note', type: 'Input', value: '{/d/results/0/note}' }], {
      data: { request: { url: `${API}/1/{filters>/unit/value}` } },
      configuration: {
        filters: { unit: { type: 'Search', value: 'kg' } },
        actionHandlers: { submit: { url: API } },
      },
    });
    card.setFormValues([{ id: 'note', value: 'new' }]);
    card.triggerAction({ type: 'Submit' });
    await platform.flush();
    // The set drops repeated values, so a single `new` means that neither the look in between nor
    // the end showed another text.
    expect([...new Set([...seen, itemsOf(card)[0].value])]).toEqual(['new']);
  },
);

it('has the data asked for anew once where it is on its way as a form is saved', async () => {
  // The second call waits for the third, so the save has to ask anew without waiting for the
  // request that is already open. That one may have read the record before the save.
  const read = vi.fn(async () => {
    if (read.mock.calls.length === 2) {
      await vi.waitFor(() => expect(read).toHaveBeenCalledTimes(3));
    }
    return { json: { id: 1, note: 'old' } };
  });
  platform.network.answerAll({ [`${API}/1`]: read, [`POST ${API}/1`]: { json: {} } });
  const card = await showItems([{ id: 'note', type: 'Input', value: '{/note}' }], {
    data: { request: { url: `${API}/1` } },
    configuration: { actionHandlers: { submit: { url: `${API}/1` } } },
  });
  card.refreshData();
  await vi.waitFor(() => expect(read).toHaveBeenCalledTimes(2));
  card.triggerAction({ type: 'Submit' });
  await platform.flush();
  // The first call loads the card, the second is the refresh and the third follows the save. A
  // fourth would ask twice for the same news.
  expect(read).toHaveBeenCalledTimes(3);
});

it('sends the order of an extension once, also where a form for the same record is saved meanwhile', async () => {
  // Stays open until the form has been saved. Reads can be repeated at that point, but a repeated
  // POST would place the order twice.
  const orders = vi.fn(async () => {
    await vi.waitFor(() => expect(card._outbox.isEmpty).toBe(true));
    return { json: { id: 1 } };
  });
  platform.network.answerAll({
    [`${API}/1`]: { json: { id: 1, note: 'old' } },
    [`POST ${API}/1`]: { json: {} },
    [`POST ${API}/1/soups`]: orders,
  });
  const card = await showItems([{ id: 'note', type: 'Input', value: '{/note}' }], {
    data: { request: { url: `${API}/1` } },
    configuration: { actionHandlers: { submit: { url: `${API}/1` } } },
  });
  card.setFormValues([{ id: 'note', value: 'new' }]);
  card.triggerAction({ type: 'Submit' });
  // The request begins while the form is on its way and under an address below that of the record.
  // Its caller still has to get the one answer.
  const order = card.request({ url: `${API}/1/soups`, method: 'POST' });
  await platform.flush();
  expect([await order, orders.mock.calls.length]).toEqual([{ id: 1 }, 1]);
});

it('sends a form whose user has waited for its choices, and gone on before the former save was answered', async () => {
  // The addresses of the saves hold id and size, so the request itself shows which record a form
  // was sent for.
  platform.network.answerAll({
    [`${API}/1`]: { json: { id: 1, size: 'S' } },
    [`${API}/2`]: { json: { id: 2, size: 'S' } },
    [`${API}/of/S`]: { json: { size: 'S' } },
  });
  const card = await showItems([{ id: 'size', type: 'Input', value: '{/size}' }], {
    data: { request: { url: `${API}/{filters>/day/value}` } },
    header: { data: { name: 'choices', request: { url: `${API}/of/{/size}` } } },
    configuration: {
      filters: { day: { type: 'Search', value: '1' } },
      actionHandlers: { submit: { url: `${API}/save/{/id}/{/size}` } },
    },
  });
  const submit = () => card.triggerAction({ type: 'Submit' });
  const saved: string[] = [];
  platform.network.answerAll({
    [`${API}/of/M`]: () => {
      // The user submits while the choices for `M` are still loading, so this form has to wait for
      // them.
      submit();
      return { json: { size: 'M' } };
    },
    [`POST ${API}/save/1/S`]: async () => {
      card.setFormValues([{ id: 'size', value: 'M' }]);
      await vi.waitFor(() => expect(dataOf(card, 'choices').size).toBe('M'));
      // Moves on to the second record while the first save is open and the second form waits
      // behind it. Only when record 2 is in view is the first save answered.
      card.setFilterValue('day', '2');
      await vi.waitFor(() => expect(card.getModel<JSONModel>()!.getData().id).toBe(2));
      return { json: {} };
    },
    [`POST ${API}/save/1/M`]: () => {
      saved.push('M');
      return { json: {} };
    },
  });
  submit();
  await platform.flush();
  // The waiting form has to go to `save/1/M`, the record it was written for, though the card shows
  // record 2 by then. It counts as sent, so no message stays.
  expect([saved, card.getMessage()]).toEqual([['M'], undefined]);
});

it('leaves a parameter as it is when the user edits a field that begins with it', async () => {
  platform.network.answer(`${API}/North`, { json: {} });
  // The same path feeds the field and the address of the data. Were the edit written back to the
  // parameter, the card would load other data while the user types.
  const card = await showItems([{ id: 'ward', type: 'Input', value: '{parameters>/ward/value}' }], {
    data: { request: { url: `${API}/{parameters>/ward/value}` } },
    configuration: { parameters: { ward: { value: 'North' } } },
  });
  card.setFormValues([{ id: 'ward', value: 'South' }]);
  await platform.flush();
  expect(card.getModel('form')?.getProperty('/ward')).toBe('South');
  expect(card.getCombinedParameters()?.ward).toBe('North');
  // One request, the first, proves that the edit did not cause another.
  expect(platform.network.requests.filter(({ url }) => url.startsWith(API))).toHaveLength(1);
});

it('sends nothing to the record of a filter that is changed right when the former one has its data', async () => {
  for (const day of ['1', '2']) {
    platform.network.answer(`${API}/${day}`, { json: { id: day } });
    platform.network.answer(`POST ${API}/${day}`, { json: {} });
  }
  // Data and submit share this address, so a form that goes out after a change of the filter could
  // reach the record of another day.
  const url = `${API}/{filters>/day/value}`;
  const card = await showItems([{ id: 'note', type: 'Input', value: '{/note}' }], {
    data: { request: { url } },
    configuration: { filters: { day: { value: '1' } }, actionHandlers: { submit: { url } } },
  });
  card.setFormValues([{ id: 'note', value: 'of the first' }]);
  card.setFilterValue('day', '2');
  // The note was written for the first record, and the filter has already moved to the second,
  // whose data is not there yet.
  card.triggerAction({ type: 'Submit' });
  card.setFilterValue('day', '1');
  // Changes the filter again in the very moment in which the pending update ends. A submit that
  // was waiting for that could otherwise go out with the address of the new filter.
  card
    .getDataProviderFactory()!
    .getPendingUpdate()!
    .then(() => card.setFilterValue('day', '2'));
  await platform.flush();
  expect(platform.network.requests.filter(({ method }) => method === 'POST')).toEqual([]);
});

it.each([
  ['{filters>/day/value}', 'header'],
  ['{{filters.day}}', 'header'],
  ['{filters>/day/value}', 'content'],
])(
  'keeps a note for the record of %s when what the %s has to say of that comes later',
  async (day, part) => {
    for (const id of ['1', '2']) {
      platform.network.answer(`${API}/${id}`, { json: { id } });
      platform.network.answer(`${API}/fee/${id}`, { json: { id: `fee ${id}`, price: 5 } });
    }
    const items: ObjectItem[] = [{ id: 'note', type: 'Input' }, { value: '{fee>/price}' }];
    // The fee is asked for beside the record itself, by the header or the content, and carries an
    // id of its own. That id must not be taken for the one of the record.
    const beside = { data: { name: 'fee', request: { url: `${API}/fee/${day}` } } };
    const card = await showObject(
      { groups: [{ items }], ...(part === 'content' && beside) },
      {
        data: { request: { url: `${API}/${day}` } },
        header: part === 'header' ? beside : {},
        configuration: { filters: { day: { value: '1' } } },
      },
    );
    const [note] = controlsOf(card, Input);
    const write = (text: string) => card.setFormValues([{ id: 'note', value: text }]);
    write('first');
    platform.network.answer(`${API}/fee/2`, async () => {
      // The form already belongs to record 2 here, while its fee is still missing. The note
      // written now has to stay with record 2 when the fee arrives.
      await vi.waitFor(() => expect(note.getBindingContext()?.getProperty('id')).toBe('2'));
      write('second');
      return { json: { id: 'fee 2', price: 6 } };
    });
    const seen: string[] = [];
    // Each note comes back with its own record, though the field is bound to no data and neither
    // note has been sent.
    for (const value of ['2', '1', '2']) {
      card.setFilterValue('day', value);
      await platform.flush();
      seen.push(note.getValue());
    }
    expect(seen).toEqual(['second', 'first', 'second']);
  },
);

it.each<[string, ObjectItem[], string]>([
  ['the header alone', [], '{patient>/id}'],
  ['the header, for a filter that is sent along,', [], '{filters>/patient/value}'],
  ['the form, too,', [{ value: '{patient>/id}' }], '{patient>/id}'],
])(
  'keeps a note with the record that it is sent for, where %s shows that, from before its first answer on',
  async (_, shown, of) => {
    platform.network.answer(`${API}/1`, async () => {
      // Types into the form before the first record has come. The card cannot know its id yet, and
      // has to join the note to record 1 once it arrives.
      const field = await vi.waitFor(() => {
        const input = document.querySelector<HTMLInputElement>('.kawFCardObjectContent input');
        expect(input).toBeTruthy();
        return input!;
      });
      field.focus();
      type('first');
      return { json: { id: 1 } };
    });
    platform.network.answer(`${API}/2`, { json: { id: 2 } });
    const request = { url: `${API}/{filters>/patient/value}` };
    const card = await showObject(
      { groups: [{ items: [{ id: 'note', type: 'Input' }, ...shown] }] },
      {
        header: { title: '{patient>/id}', data: { name: 'patient', request } },
        configuration: {
          filters: { patient: { value: '1' } },
          actionHandlers: { submit: { url: API, parameters: { of } } },
        },
      },
    );
    // Replaces the answer that types, so that the return to the first patient only brings data.
    platform.network.answer(`${API}/1`, { json: { id: 1 } });
    const [note] = controlsOf(card, Input);
    const seen = [note.getValue()];
    for (const patient of ['2', '1']) {
      card.setFilterValue('patient', patient);
      await platform.flush();
      seen.push(note.getValue());
    }
    // The second patient has no note, and the first one's returns. The rows differ in where the
    // record is named: in the header alone, in a parameter that is sent, or in the form as well.
    expect(seen).toEqual(['first', '', 'first']);
  },
);

it('asks again for choices that have failed to come, without which no form can be sent', async () => {
  const options = `${API}/options`;
  platform.network.answerAll({ [options]: { status: 503 }, [`POST ${API}`]: { json: {} } });
  const item = { path: 'all>/', template: { key: '{all>id}', title: '{all>name}' } };
  const validations = [{ restrictToPredefinedOptions: true }];
  const fruit: ObjectItem = { id: 'fruit', type: 'ComboBox', selectedKey: 'a', item, validations };
  // The choice cannot be judged without its options, which fail at first. The note beside it has
  // nothing to do with them, but waits for the whole form.
  const card = await showObject(
    { groups: [{ items: [fruit, { id: 'note', type: 'Input' }] }] },
    {
      header: { data: { name: 'all', request: { url: options } } },
      configuration: {
        actionHandlers: { submit: { url: API, parameters: { note: '{form>/note}' } } },
      },
    },
  );
  card.setFormValues([{ id: 'note', value: 'Mine' }]);
  platform.network.answer(options, { json: data.json.options });
  // The first submit sends nothing and asks for the options again. They come this time, so the
  // second submit goes out. Missing options are not reported as an error of the user's entry.
  for (const sent of ['', 'note=Mine']) {
    card.triggerAction({ type: 'Submit' });
    await platform.flush();
    expect([sentBody(), dataOf(card, 'messages').hasErrors]).toEqual([sent, false]);
  }
  // The failed request is expected here. The list is emptied in place, since an imported binding
  // cannot be assigned anew.
  errors.length = 0;
});

it('keeps a note for a record that fails to come, again at the press that would send it, and while another is in view', async () => {
  const request = { url: `${API}/{filters>/patient/value}` };
  platform.network.answer(`${API}/1`, { json: { id: 1 } });
  platform.network.answer(`${API}/2`, { status: 503 });
  const card = await showObject(
    { groups: [{ items: [{ id: 'note', type: 'Input' }] }] },
    {
      header: { title: '{patient>/id}', data: { name: 'patient', request } },
      configuration: {
        filters: { patient: { value: '1' } },
        actionHandlers: { submit: { url: API, parameters: { of: '{patient>/id}' } } },
      },
      footer: { actionsStrip: [{ text: 'Send', actions: [{ type: 'Submit' }] }] },
    },
  );
  card.setFilterValue('patient', '2');
  await platform.flush();
  // Written while the filter names patient 2 but no data for that has come, so there is no id to
  // keep the note by.
  card.setFormValues([{ id: 'note', value: 'second' }]);
  const [note] = controlsOf(card, Input);
  // The press cannot send a note without its record, and the record fails once more. The note has
  // to survive this second failure, too.
  press(controlsOf(card, Button)[0]);
  await platform.flush();
  const seen = [note.getValue()];
  platform.network.answer(`${API}/2`, { json: { id: 2 } });
  // Patient 1 shows an empty field. When patient 2 comes at last, the note that was written in its
  // absence is there again.
  for (const patient of ['1', '2']) {
    card.setFilterValue('patient', patient);
    await platform.flush();
    seen.push(note.getValue());
  }
  errors.length = 0;
  expect(seen).toEqual(['second', '', 'second']);
});

it.each([
  ['header', 'Mine'],
  // an error stands in place of the form
  ['card', ''],
])(
  'keeps a note beside figures without an id when those of the next weeks fail to come: %s',
  async (place, meanwhile) => {
    const data = { request: { url: `${API}/{filters>/week/value}` } };
    // Sets the answer before the filter, as the change of the filter is what asks for the week.
    const week = (name: string, answer: object) => {
      platform.network.answer(`${API}/${name}`, answer);
      card.setFilterValue('week', name);
      return platform.flush();
    };
    platform.network.answer(`${API}/1`, { json: { calls: 3 } });
    const card = await showObject(
      { groups: [{ items: [{ id: 'note', type: 'Input' }] }] },
      {
        ...(place === 'card' && { data }),
        header: { title: '{calls}', ...(place === 'header' && { data }) },
        configuration: { filters: { week: { value: '1' } } },
      },
    );
    card.setFormValues([{ id: 'note', value: 'Mine' }]);
    // The figures have no id, so nothing tells one week's record from another's. The note
    // therefore stays through two failures and is there in week 4.
    await week('2', { status: 503 });
    await week('3', { status: 503 });
    const [note] = controlsOf(card, Input);
    const seen = [note.getValue()];
    await week('4', { json: { calls: 5 } });
    errors.length = 0;
    expect([...seen, note.getValue()]).toEqual([meanwhile, 'Mine']);
  },
);

describe('a form is closed to its user, once it shows what another part has brought,', () => {
  /** By the time that its first text is the given one. */
  const findBusy = async (card: Card, text: unknown) => {
    const content = card.getBaseContent()!;
    await vi.waitFor(() => {
      expect([itemsOf(card)[0].value, content.isLoading()]).toEqual([text, false]);
    });
    // Forces a rendering and waits for its end, so that the busy state is read after the content
    // has been drawn with the new text.
    await new Promise<void>((resolve) => {
      content.addEventDelegate({ onAfterRendering: () => resolve() });
      content.invalidate();
    });
    return content.getBusy();
  };
  const filters = { patient: { value: '1' } };
  // Both tests share this list, and each empties it with `splice(0)` as it reads it.
  const seen: unknown[] = [];

  it('until its own record has come, too', async () => {
    platform.network.answer(`${API}/1`, { json: { id: 1 } });
    platform.network.answer(`${API}/2`, async () => {
      seen.push(await findBusy(card, '2'));
      return { json: { id: 2 } };
    });
    // This data is local and only follows the filter, so the form shows `2` while the header still
    // waits for patient 2. A note typed then would be for a record that is not there.
    const ward = { name: 'ward', json: { id: '{filters>/patient/value}' } };
    const card = await showObject(
      { data: ward, groups: [{ items: [{ value: '{ward>/id}' }, { id: 'note', type: 'Input' }] }] },
      {
        header: {
          data: { name: 'patient', request: { url: `${API}/{filters>/patient/value}` } },
        },
        configuration: {
          filters,
          actionHandlers: { submit: { url: API, parameters: { of: '{patient>/id}' } } },
        },
      },
    );
    card.setFilterValue('patient', '2');
    await platform.flush();
    expect(seen.splice(0)).toEqual([true]);
  });

  it('while that is the one that was picked before', async () => {
    platform.network.answer(`${API}/ward/1`, { json: { id: 1 } });
    platform.network.answer(`${API}/ward/3`, { json: { id: 3 } });
    platform.network.answer(`${API}/1`, { json: { id: 1 } });
    platform.network.answer(`${API}/2`, { json: { id: 2 } });
    platform.network.answer(`${API}/3`, () => {
      // Picks patient 2 just before the data of patient 3 is delivered. The form then shows 3,
      // which is no longer what the user wants.
      card.setFilterValue('patient', '2');
      return { json: { id: 3 } };
    });
    platform.network.answer(`${API}/ward/2`, async () => {
      // The ward of patient 2 is still on its way while the form shows 3, so it has to be closed
      // to entries.
      seen.push(await findBusy(card, 3));
      return { json: { id: 2 } };
    });
    const card = await showObject(
      {
        data: { request: { url: `${API}/{ward>/id}` } },
        groups: [{ items: [{ value: '{id}' }, { id: 'note', type: 'Input' }] }],
      },
      {
        header: {
          data: { name: 'ward', request: { url: `${API}/ward/{filters>/patient/value}` } },
        },
        configuration: { filters },
      },
    );
    card.setFilterValue('patient', '3');
    await platform.flush();
    expect(seen.splice(0)).toEqual([true]);
  });
});

it('keeps a note for a record that has come by itself when what is asked for by that comes later', async () => {
  const tell = (id: number) => platform.network.answer(API, { json: { id } });
  platform.network.answer(`${API}/visits/1`, { json: { id: 11 } });
  platform.network.answer(`${API}/visits/2`, async () => {
    // The patient has changed to 2, but the visit that follows from that is not there yet. The
    // note written now belongs to patient 2.
    await vi.waitFor(() => expect(itemsOf(card)[1].value).toBe(2));
    card.setFormValues([{ id: 'note', value: 'second' }]);
    return { json: { id: 12 } };
  });
  tell(1);
  const items: ObjectItem[] = [
    { id: 'note', type: 'Input' },
    { value: '{patient>/id}' },
    { value: '{visit>/id}' },
  ];
  const visits = { url: `${API}/visits/{patient>/id}` };
  const card = await showObject(
    { groups: [{ items }], data: { name: 'visit', request: visits } },
    {
      header: { data: { name: 'patient', request: { url: API } } },
      configuration: {
        actionHandlers: {
          submit: { url: API, parameters: { of: '{patient>/id}', visit: '{visit>/id}' } },
        },
      },
    },
  );
  card.setFormValues([{ id: 'note', value: 'first' }]);
  const seen: unknown[] = [];
  // No filter names the patient: the service itself tells of another one at a refresh. For 2 the
  // note written during the wait has to be kept, and for 1 the former one returns.
  for (const id of [2, 1]) {
    tell(id);
    card.refreshData();
    await platform.flush();
    seen.push(itemsOf(card).map(({ value }) => value));
  }
  expect(seen).toEqual([
    ['second', 2, 12],
    ['first', 1, 11],
  ]);
});

it('keeps a note and the choice that asks for its record when that fails to come, with news beside it', async () => {
  platform.network.answer(`${API}/a`, { json: { id: 1 } });
  platform.network.answer(`${API}/b`, { status: 503 });
  const options = ['a', 'b'].map((key) => ({ key, title: key }));
  const card = await showItems(
    [
      { id: 'note', type: 'Input' },
      { id: 'queue', type: 'ComboBox', selectedKey: 'a', items: options },
      { value: '{news>/title}' },
    ],
    {
      header: { data: { name: 'news', json: { id: 7, title: 'News' } } },
      data: { request: { url: `${API}/{form>/queue/key}` } },
    },
  );
  card.setFormValues([
    { id: 'note', value: 'Mine' },
    { id: 'queue', key: 'b' },
  ]);
  // The data for `b` fails. Setting the form back to `a` would lose the note and also the choice
  // by which the user can ask again.
  await platform.flush();
  errors.length = 0;
  expect(dataOf(card, 'form')).toMatchObject({ note: 'Mine', queue: { key: 'b' } });
});

it('asks once for what follows from a choice, and keeps the note, where only that has an id', async () => {
  const wards = ['a', 'b', 'c'];
  for (const ward of wards) {
    platform.network.answer(`${API}/${ward}`, { json: { name: ward } });
    platform.network.answer(`${API}/nurse/${ward}`, () => {
      // the user is faster than the answer
      if (ward === 'b') {
        // Changes the ward while the nurse of `b` is being asked for. The answer for `b` is then
        // out of date and must not end up beside ward `c`.
        card.setFormValues([{ id: 'ward', key: 'c' }]);
      }
      return { json: { id: `nurse of ${ward}` } };
    });
  }
  const options = wards.map((key) => ({ key, title: key }));
  const items: ObjectItem[] = [
    { id: 'note', type: 'Input' },
    { id: 'ward', type: 'ComboBox', selectedKey: 'a', items: options },
    { value: '{nurse>/id}' },
  ];
  const card = await showObject(
    { groups: [{ items }], data: { name: 'nurse', request: { url: `${API}/nurse/{/name}` } } },
    { data: { request: { url: `${API}/{form>/ward/key}` } } },
  );
  const { length } = platform.network.requests;
  card.setFormValues([
    { id: 'note', value: 'Mine' },
    { id: 'ward', key: 'b' },
  ]);
  await platform.flush();
  // The four requests are ward and nurse for `b`, then ward and nurse for `c`. A fifth would mean
  // that one choice was followed twice.
  expect(platform.network.requests.length - length).toBe(4);
  expect(itemsOf(card).map((item) => item.selectedKey ?? item.value)).toEqual([
    'Mine',
    'c',
    'nurse of c',
  ]);
});

it.each([
  ['in the header', '', 'header'],
  ['asked for by a choice', '{form>/queue/key}', 'content'],
])(
  'sends no note without the id of its record, and asks for that again: %s',
  async (_, path, place) => {
    const record = { data: { name: 'patient', request: { url: `${API}/${path}` } } };
    const queue: ObjectItem = { id: 'queue', type: 'ComboBox', selectedKey: 'a' };
    const groups = [{ items: [{ id: 'note', type: 'Input' as const }, queue] }];
    // The row with an empty path asks for the bare address, and the other for the one that ends
    // with the chosen key `a`. Both fail when the card is first shown.
    platform.network.answer(`${API}/${path && 'a'}`, { status: 503 });
    platform.network.answer(`POST ${API}`, { json: {} });
    const card = await showObject(
      { groups, ...(place === 'content' && record) },
      {
        ...(place === 'header' && { header: record }),
        configuration: {
          actionHandlers: {
            submit: { url: API, parameters: { of: '{patient>/id}', note: '{form>/note}' } },
          },
        },
        footer: { actionsStrip: [{ text: 'Send', actions: [{ type: 'Submit' }] }] },
      },
    );
    card.setFormValues([{ id: 'note', value: 'Mine' }]);
    const [button] = controlsOf(card, Button);
    const seen: unknown[] = [];
    // Each press asks for the record again while its id is missing. The second press brings it,
    // but sends nothing by itself: only the third, with the id 7 in view, sends the note.
    for (const answer of [{ status: 503 }, { json: { id: 7 } }, { json: { id: 7 } }]) {
      platform.network.answer(`${API}/${path && 'a'}`, answer);
      press(button);
      await platform.flush();
      seen.push([sentBody(), card.getMessage()?.text]);
    }
    errors.length = 0;
    const held = ['', 'Your entries could not be sent. Please try again.'];
    expect(seen).toEqual([held, held, ['of=7&note=Mine', undefined]]);
  },
);

it.each([
  ['TextArea', undefined, ''],
  ['Input', '{/note}', 'old'],
  ['ComboBox', '{/note}', 'old'],
] as const)(
  'gives the rest of a word in a field of the type %s to no other record, where that comes meanwhile',
  async (kind, value, expected) => {
    platform.network.answer(API, { json: { id: 1, note: 'old' } });
    const card = await showItems([{ id: 'note', type: kind, value }], {
      data: { request: { url: API } },
    });
    const field = card.getDomRef()!.querySelector<HTMLInputElement>('input, textarea')!;
    field.focus();
    const focused: boolean[] = [];
    // The first round brings the same record, and the user can type on. In the second the id
    // changes within the word, and the field gives up the focus, so that further keys do not write
    // into the new record.
    for (const id of [1, 2]) {
      type('rust');
      platform.network.answer(API, { json: { id, note: 'old' } });
      card.refreshData();
      await platform.flush();
      focused.push(document.activeElement === field);
    }
    expect([focused, field.value]).toEqual([[true, false], expected]);
    // The new record keeps its own text. Any part of `rust` here would be an edit that the user
    // never made to it.
    expect(card.getModel<JSONModel>()!.getProperty('/note')).toBe('old');
  },
);

it('goes on waiting for the next record when a key still reaches the former one', async () => {
  const loading: boolean[] = [];
  platform.network.answer(`${API}/1`, { json: { id: 1 } });
  platform.network.answer(`${API}/2`, async () => {
    // The field is still that of the first record. This change must not end the wait for the
    // second one.
    controlsOf(card, Input)[0].setValue('N');
    // The pause gives a wrongly ended wait the time to show before the state is read.
    await new Promise((resolve) => setTimeout(resolve, 50));
    loading.push(card.isLoading());
    return { json: { id: 2 } };
  });
  const card = await showItems([{ id: 'note', type: 'Input', value: '{/note}' }], {
    data: { request: { url: `${API}/{filters>/day/value}` } },
    configuration: { filters: { day: { value: '1' } } },
  });
  card.setFilterValue('day', '2');
  await platform.flush();
  expect([...loading, card.isLoading()]).toEqual([true, false]);
});

it('shows an answer though the next refresh has begun: a server can be slower than the timer for that', async () => {
  // The first answer loads the card, the second takes 20 ms and the third 5 seconds. `vi.waitFor`
  // gives up after one second by default, so the test passes only if the second answer is shown
  // without waiting for the third.
  const pauses = [0, 20, 5000];
  platform.network.answer(API, async () => {
    await new Promise((resolve) => setTimeout(resolve, pauses.shift()));
    return { json: { id: 1 } };
  });
  const card = await showItems([{ id: 'note', type: 'Input', value: '{/note}' }], {
    data: { request: { url: API } },
  });
  card.refreshData();
  card.refreshData();
  expect(card.isLoading()).toBe(true);
  await vi.waitFor(() => expect(card.isLoading()).toBe(false));
});

it('brings a late failure into view, but not for who is typing in another card by then', async () => {
  const scroll = vi.fn();
  // Replaces the method for all elements with one that only counts its calls, and takes it off the
  // prototype once the test is over.
  Element.prototype.scrollIntoView = scroll;
  onTestFinished(() => void Reflect.deleteProperty(Element.prototype, 'scrollIntoView'));
  platform.network.answer(`POST ${API}`, { status: 503 });
  const configuration = { actionHandlers: { submit: { url: API } } };
  const card = await showItems([{ id: 'note', type: 'Input' }], { configuration });
  const other = await showItems([{ id: 'note', type: 'Input' }]);
  const scrolled: number[] = [];
  // Both rounds submit the same card and fail. With the focus in the other card nothing scrolls,
  // so the count stays 0; with the focus in the card itself it rises to 1.
  for (const typedIn of [other, card]) {
    controlsOf(typedIn, Input)[0].focus();
    card.triggerAction({ type: 'Submit' });
    await platform.flush();
    expect(card.getMessage()?.type).toBe('Error');
    scrolled.push(scroll.mock.calls.length);
  }
  errors.length = 0;
  expect(scrolled).toEqual([0, 1]);
});

it('lets a field with an expression begin with a value that it leaves as it is', async () => {
  const card = await showItems(
    [
      { id: 'from', type: 'Input', value: '{/site}' },
      { id: 'to', type: 'Input', value: '{= ${/site} }' },
    ],
    { data: { json: { site: 'Ulm' } } },
  );
  controlsOf(card, Input)[1].focus();
  // Typed before `Ulm`, as the caret stands at the start. The first field, bound to the site
  // itself, has to stay as it is.
  type('Oslo');
  await platform.flush();
  expect(itemsOf(card).map(({ value }) => value)).toEqual(['Ulm', 'OsloUlm']);
});

it('holds a form back by what is shown and an error, and follows rules that name other fields', async () => {
  // The field `reason` is visible and required only while `kind` is `long`, and `hidden` is never
  // visible. Neither may hold the form back at the start, although both have no value.
  const card = await showItems([
    { id: 'kind', type: 'Input', value: 'short' },
    { id: 'hidden', type: 'Input', visible: false, validations: [{ required: true }] },
    {
      id: 'reason',
      type: 'Input',
      visible: "{= ${form>/kind} === 'long' }",
      validations: [{ required: "{= ${form>/kind} === 'long' }" }],
    },
    {
      id: 'note',
      type: 'Input',
      value: 'x',
      validations: [
        { minLength: 5, type: 'Warning' },
        { pattern: '^[a-w]+$', message: 'No x' },
      ],
    },
  ]);
  // The `x` breaks both rules of the note, being shorter than 5 and outside of `a` to `w`. The
  // error is recorded although the warning stands before it.
  expect(dataOf(card, 'messages').records).toMatchObject([
    { bindingPath: '/note', message: 'No x' },
  ]);

  // The letter `a` meets the pattern but is still too short, so the warning remains and the form
  // may go.
  card.setFormValues([{ id: 'note', value: 'a' }]);
  expect([card.validateControls(), itemsOf(card)]).toMatchObject([
    true,
    [{}, {}, {}, { valueState: { type: 'Warning' } }],
  ]);

  // This edit makes another field visible and required. That one is empty, so the form has an
  // error without its own field having been touched.
  card.setFormValues([{ id: 'kind', value: 'long' }]);
  expect(dataOf(card, 'messages').hasErrors).toBe(true);
});

it('takes the options of a manifest, and gives up a value that is emptied', async () => {
  // One key is a number. It is turned into the text `1`, by which the choice is then set and
  // found.
  const items = [
    { key: 1, title: 'Apple' },
    { key: 'b', title: 'Bean' },
  ];
  const card = await showItems([
    { id: 'fruit', type: 'ComboBox', items },
    { id: 'time', type: 'Duration', value: 'PT1H' },
    { id: 'day', type: 'DateRange', value: { option: 'date', values: ['2027-01-13'] } },
  ]);
  card.setFormValues([
    { id: 'fruit', key: '1' },
    { id: 'time', value: '' },
    { id: 'day', value: null },
  ]);

  // Each type has its own empty value: a Duration falls back to `PT0S`, and a DateRange to an
  // object without option and values.
  expect(dataOf(card, 'form')).toEqual({
    fruit: { key: '1', value: 'Apple' },
    time: 'PT0S',
    day: {},
  });
  expect(itemsOf(card)).toMatchObject([{ items: [{ key: '1' }, { key: 'b' }] }, {}, {}]);
});

it('follows a value of any model, and leaves nothing to the next manifest', async () => {
  const card = await showItems([
    { id: 'f', type: 'Input', value: '{widgetInfo>/name}', validations: [{ minLength: 9 }] },
  ]);
  // The value comes from a model that belongs to neither form nor data, and changes after the form
  // was shown. The form takes `Late`, whose 4 characters are fewer than the 9 of the rule.
  card.getModel<JSONModel>('widgetInfo')!.setData({ name: 'Late' });
  await platform.flush();
  expect([dataOf(card, 'form'), dataOf(card, 'messages').hasErrors]).toEqual([{ f: 'Late' }, true]);

  // The next manifest has no fields. Values and errors of the former ones must go, or a form that
  // no longer exists would hold the card back.
  card.setManifest(manifestOf({}));
  await platform.flush();
  expect([dataOf(card, 'form'), card.validateControls()]).toEqual([{}, true]);
});

it.each([
  ['PT1H5M', '1:05', undefined],
  ['PT45M', '0:45', undefined],
  ['PT24H', '24:00', undefined],
  ['PT1H5M20S', '', 'Duration PT1H5M20S contains unsupported seconds part'],
  ['PT0S', '', 'Duration PT0S contains unsupported seconds part'],
  ['P1DT2H', '', 'Duration P1DT2H contains unsupported date part'],
  ['PT25H60M', '', 'Hours of duration PT25H60M are out of supported range [0-24]'],
  ['PT60M', '', 'Minutes of duration PT60M are out of supported range [0-59]'],
  ['PT', '', 'Invalid duration: PT'],
])('reads the duration %s as "%s"', (iso, text, error) => {
  // A duration that cannot be shown as hours and minutes gives an empty text and logs its reason.
  // Of several faults the first counts, so `PT25H60M` is reported for its hours.
  expect([Duration.fromISO(iso), errors[0]]).toEqual([text, error]);
  // Parts that are zero are left out on the way back: `0:45` gives `PT45M` and `24:00` gives
  // `PT24H`. The empty text gives `PT0S`.
  expect(Duration.toISO(text)).toBe(error ? 'PT0S' : iso);
});

// Leading zeros are dropped from the hours, and seconds are accepted where they are zero and
// follow another part.
it.each([
  ['PT08H05M00S', '8:05'],
  ['PT8H0S', '8:00'],
])('reads the duration %s of a service as "%s"', (iso, text) => {
  expect([Duration.fromISO(iso), errors]).toEqual([text, []]);
});

it('keeps the breaks of a text of several lines, until the user joins them', async () => {
  const card = await showItems([{ id: 'note', type: 'TextArea', value: 'a\r\nb' }]);
  const field = controlsOf(card, TextArea)[0].getFocusDomRef() as HTMLTextAreaElement;
  // A textarea gives its value with plain line feeds, whatever was set. That alone is no edit, so
  // the form keeps the `\r\n` of the manifest.
  expect([field.value, dataOf(card, 'form')]).toEqual(['a\nb', { note: 'a\r\nb' }]);

  field.value = 'ab';
  // Setting `value` by script fires no event, so the field learns of the edit only through this
  // one. It bubbles to reach listeners further up, too.
  field.dispatchEvent(new Event('input', { bubbles: true }));
  expect(dataOf(card, 'form')).toEqual({ note: 'ab' });
});
