/** Fields in which the user chooses an entry by its key, over models that write keys in their own way. */
import { expect, it } from 'vitest';
import { ComboBox } from '../../../../src/kaw/m/ComboBox.ts';
import { CustomListItem } from '../../../../src/kaw/m/CustomListItem.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { List } from '../../../../src/kaw/m/List.ts';
import { Select } from '../../../../src/kaw/m/Select.ts';
import { Item } from '../../../../src/kaw/ui/core/Item.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { Decimal } from '../../../../src/kaw/ui/model/odata/type/Decimal.ts';
import { Int32 } from '../../../../src/kaw/ui/model/odata/type/Int32.ts';
import { ODataModel } from '../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { backspace, key, press, type } from '../../../support/gestures.ts';
import { ScriptedService } from '../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../support/shopMetadata.ts';
import { show, useDevice, wait } from '../popups/page.ts';
import { boundItems, entries, itemsOf, leave, listen, settle, shown } from './fields.ts';

/**
 * The keys are plain strings, "1000" for Rome and "2000" for Oslo, whatever form the model uses
 * for the same number.
 */
const plants = () =>
  ['Rome', 'Oslo'].map((text, index) => new Item({ key: `${index + 1}000`, text }));

const PLANT_FIELDS = [
  (selectedKey: object) => new Select({ selectedKey, items: plants() }),
  (selectedKey: object) => new ComboBox({ selectedKey, items: plants() }),
  (selectedKey: object) =>
    new Input({ selectedKey, showSuggestion: true, suggestionItems: plants() }),
];

// Int32 keeps numbers in the model and Decimal keeps strings, so the expected values differ in
// type as well as in form. The field itself must report the plain key of the item, and a choice
// must be written back in the form that belongs to the type: 2000 for the one, "2000" for the
// other.
it.each(
  PLANT_FIELDS.flatMap((make) => [
    { make, type: new Int32(), rome: 1000, oslo: 2000 },
    { make, type: new Decimal({}, { precision: 9, scale: 2 }), rome: '1000', oslo: '2000' },
  ]),
)(
  'a number is found among plain keys: $make, $type',
  async ({ make, type: keyType, rome, oslo }) => {
    const model = new JSONModel({ plant: oslo });
    const field = await show(make({ path: '/plant', type: keyType }).setModel(model));
    const log = listen(field, 'change');
    expect(field.getSelectedKey()).toBe('2000');
    expect(field.getDomRef()!.outerHTML).toContain('Oslo');

    // Moves the field to Rome first, so that choosing Oslo afterwards is a real change that has to
    // be written and reported.
    model.setProperty('/plant', rome);
    field.focus();
    // A select has no text to type over, so the arrow takes it from Rome to Oslo.
    if (field instanceof Select) {
      key('ARROW_DOWN');
    } else {
      field.selectText(0);
      type('Oslo');
    }
    await leave();
    expect([model.getData(), log]).toEqual([{ plant: oslo }, ['change Oslo']]);
  },
);

// The arrow writes "rome" into the model at once, before the user leaves. Escape has to bring back
// the exact former value, null and not an empty string. The select needs forceSelection off, since
// it could not start without a choice otherwise.
it.each([
  ['combo box', () => new ComboBox({ selectedKey: '{/key}', items: itemsOf('Rome') })],
  [
    'select',
    () => new Select({ selectedKey: '{/key}', items: itemsOf('Rome'), forceSelection: false }),
  ],
])('a choice in a %s that is taken back leaves no trace in the model', async (_, make) => {
  const model = new JSONModel({ key: null });
  const field = await show(make().setModel(model));
  field.focus();
  key('ARROW_DOWN');
  expect(model.getData()).toEqual({ key: 'rome' });
  key('ESCAPE');
  await leave();
  expect(model.getData()).toEqual({ key: null });
});

// The binding names no type, yet the record must receive the number 2000 although the item's key
// is the string "2000", and get the number 1000 back. The two-way mode lets the field write to the
// record, and the entry is created after the metadata has been loaded.
it.each([
  ['combo box', () => new ComboBox({ selectedKey: '{CategoryID}', items: plants() })],
  [
    'select',
    () => new Select({ selectedKey: '{CategoryID}', items: plants(), forceSelection: false }),
  ],
])('Escape takes a choice in a %s back where a V2 service has numbers as keys', async (_, make) => {
  const { url } = new ScriptedService(shopMetadata);
  const model = new ODataModel(url, { defaultBindingMode: 'TwoWay' });
  await model.metadataLoaded();
  const product = model.createEntry('/Products', { properties: { CategoryID: 1000 } })!;
  const field = await show(make().setModel(model).setBindingContext(product));
  field.focus();
  key('ARROW_DOWN');
  await settle();
  expect(product.getProperty('CategoryID')).toBe(2000);
  key('ESCAPE');
  await leave();
  expect(product.getProperty('CategoryID')).toBe(1000);
});

// "R" and "Ro" begin Rome, but the x fits no item, so no key may remain. In both cases the model
// ends at null, and that empty key must not wipe out "Rox", which the user is still typing. The
// first case starts from null already; in the second the number 2000 has to give way.
it.each([
  ['the record had no key', null, undefined],
  ['its number is taken back', 2000, new Int32()],
])(
  'a wrong letter in a combo box leaves the text to who types it, where %s',
  async (_, plant, keyType) => {
    const model = new JSONModel({ plant });
    const selectedKey = { path: '/plant', type: keyType };
    const field = await show(new ComboBox({ selectedKey, items: plants() }).setModel(model));
    field.focus();
    field.selectText(0);
    type('Rox');
    expect([field.getDOMValue(), model.getData()]).toEqual(['Rox', { plant: null }]);
  },
);

it('a combo box shows the key that the application puts in the place of none', async () => {
  const model = new JSONModel({ plant: null });
  const field = await show(new ComboBox({ selectedKey: '{/plant}', items: plants() }));
  field.setModel(model).focus();
  // Fills in a key as soon as a change leaves none. After that plant is no longer null, so the
  // listener does not write again. Here the key from the application wins over the typed text, and
  // the field shows Oslo instead of "Rox".
  model.attachPropertyChange(() => model.getData().plant ?? model.setProperty('/plant', '2000'));
  type('Rox');
  expect([field.getDOMValue(), field.getSelectedKey()]).toEqual(['Oslo', '2000']);
});

/**
 * The order counts: later tests take the combo box from index 0 and the input from index 1. Key
 * and items are both bound, so a test can let the items arrive after the key.
 */
const TOWN_FIELDS = [
  ['ComboBox', () => new ComboBox({ selectedKey: '{/key}', items: boundItems() })],
  [
    'Input',
    () => new Input({ selectedKey: '{/key}', showSuggestion: true, suggestionItems: boundItems() }),
  ],
] as const;

it.each(TOWN_FIELDS)(
  '%s has the text selected whose item comes when the user is there',
  async (_, make) => {
    const model = new JSONModel({ key: 'rome', items: [] });
    const field = await show(make().setModel(model));
    field.focus();
    model.setProperty('/items', entries('Rome', 'Oslo'));
    await settle();
    // Brackets mark the selected part of the text. Here all of it is selected, so that the next
    // letter typed replaces it.
    expect(shown(field)).toBe('[Rome]');
  },
);

// The model says "19" and the item "19.00", which are equal as decimals but not as strings. The
// field reports the item's own key, while the model keeps its spelling, because finding an item is
// no choice by the user. For the select, Rome comes first in the list and must not be taken as a
// fallback.
it.each([...TOWN_FIELDS, ['Select', () => new Select({ items: boundItems() })] as const])(
  '%s finds an equal number, and leaves it as the model writes it',
  async (_, make) => {
    const model = new JSONModel({ key: '19', items: [] });
    const type = new Decimal({}, { precision: 9, scale: 2 });
    const field = await show(
      make().setModel(model).bindProperty('selectedKey', { path: '/key', type }),
    );
    model.setProperty('/items', [
      { key: '7.00', text: 'Rome' },
      { key: '19.00', text: 'Oslo' },
    ]);
    await settle();
    expect([field.getSelectedKey(), model.getProperty('/key')]).toEqual(['19.00', '19']);
  },
);

/**
 * Every row confirms the text once, by leaving or by Enter, either before the items arrive or
 * after that. The other function of the pair does nothing.
 */
const ARRIVALS = [
  ['before the user leaves', () => {}, leave],
  ['after the user has left', leave, () => {}],
  ['before Enter', () => {}, () => key('ENTER')],
  ['after Enter', () => key('ENTER'), () => {}],
] as const;

// "Os" matches nothing while the list is empty, so the field has to remember that the text awaits
// its item. When Rome and Oslo arrive, it becomes Oslo with the key "oslo", even if the user has
// already left.
it.each(
  TOWN_FIELDS.flatMap(([name, make]) =>
    ARRIVALS.map(([when, before, after]) => ({ name, make, when, before, after })),
  ),
)(
  'the beginning of an item that is typed into $name before there are any means that one, when they come $when',
  async ({ make, before, after }) => {
    const model = new JSONModel({ key: 'rome', items: [] });
    const field = await show(make().setModel(model));
    field.focus();
    type('Os');
    await before();
    model.setProperty('/items', entries('Rome', 'Oslo'));
    await settle();
    await after();
    expect([model.getProperty('/key'), shown(field)]).toEqual(['oslo', 'Oslo']);
  },
);

it.each(
  TOWN_FIELDS.flatMap(([name, make]) =>
    (['desktop', 'phone'] as const).map((device) => ({ name, make, device })),
  ),
)(
  'the beginning of an item that an input method has composed in $name means that one, on a $device',
  async ({ make, device }) => {
    useDevice(device);
    const model = new JSONModel({ key: 'rome', items: entries('Rome', 'Oslo') });
    const field = await show(make().setModel(model));
    const log = listen(field, 'change');
    press(field._getInner()!);
    await settle();
    // On a phone the typing happens in the input of the dialog, not in that of the field, so the
    // test works with whichever element has the focus.
    const inner = document.activeElement as HTMLInputElement;
    inner.select();
    // The letters are typed between the start and the end of the composition. The field must still
    // find Oslo from "Os" once it ends, and report a single change although both Enter and leaving
    // follow.
    inner.dispatchEvent(new CompositionEvent('compositionstart', { bubbles: true }));
    type('Os');
    await settle();
    inner.dispatchEvent(new CompositionEvent('compositionend', { bubbles: true }));
    key('ENTER');
    await leave();
    expect([model.getProperty('/key'), shown(field), log]).toEqual([
      'oslo',
      'Oslo',
      ['change Oslo'],
    ]);
  },
);

// Both items have the same text of 12 characters, and the model points to the second one. From 12
// the x is added at the end and removed again; from 6 the second word is replaced by its first
// letter, which is then completed. A search by text alone would find "bonn" first, so the field
// has to prefer the key it had.
it.each(
  TOWN_FIELDS.flatMap(([name, make]) =>
    [
      { how: 'a wrong letter is taken back', from: 12, keys: 'x', correct: backspace },
      { how: 'half of the name is typed anew', from: 6, keys: 'M', correct: () => {} },
    ].map((edit) => ({ name, make, ...edit })),
  ),
)(
  '$name keeps the second of two people with one name when $how',
  async ({ make, from, keys, correct }) => {
    const items = ['bonn', 'kiel'].map((key) => ({ key, text: 'Peter Müller' }));
    const model = new JSONModel({ key: 'kiel', items });
    const field = await show(make().setModel(model));
    field.focus();
    field.selectText(from, 12);
    type(keys);
    correct();
    await leave();
    expect([field.getDOMValue(), model.getProperty('/key')]).toEqual(['Peter Müller', 'kiel']);
  },
);

/** The browser selects what it brings back. */
function undo(text: string): void {
  const inner = document.activeElement as HTMLInputElement;
  // The value is set before the event is sent, because the handlers run during the dispatch and
  // must find the new text in place.
  inner.value = text;
  inner.select();
  inner.dispatchEvent(new Event('input', { bubbles: true }));
}

/** Where the suggestions have opened by now, the first Escape closes these. */
function takeBack(): void {
  key('ESCAPE');
  key('ESCAPE');
}

/**
 * The last entry of a row is the text, in lower case, as well as the key that must result. Leaving
 * and "OK" accept the emptied field, while the other three ways bring Rome back. Leaving needs no
 * step of its own, as the test leaves the field at the end in any case.
 */
const ENDS = [
  ['desktop', 'leaving it', () => {}, ''],
  ['desktop', 'Escape', takeBack, 'rome'],
  ['desktop', '"Undo"', () => undo('Rome'), 'rome'],
  ['phone', '"OK"', (id: string) => press(`${id}-popup-ok`), ''],
  ['phone', 'the close button', (id: string) => press(`${id}-popup-close`), 'rome'],
] as const;

it.each(
  TOWN_FIELDS.flatMap(([name, make]) =>
    ENDS.map(([device, how, end, result]) => ({ name, make, device, how, end, result })),
  ),
)(
  'on a $device, who has emptied $name and ends with $how gets "$result" as text and as key',
  async ({ make, device, end, result }) => {
    useDevice(device);
    const model = new JSONModel({ key: 'rome', items: entries('Rome', 'Oslo') });
    const field = await show(make().setModel(model));
    press(field._getInner()!);
    await settle();
    (document.activeElement as HTMLInputElement).select();
    backspace();
    await settle();
    end(field.getId());
    await settle();
    await leave();
    expect([field.getDOMValue().toLowerCase(), model.getProperty('/key')]).toEqual([
      result,
      result,
    ]);
  },
);

// Two items share the text Rome, and the one with the key "other" comes first. Leaving the emptied
// field has already saved an empty key, so the model no longer tells which of the two was meant.
// The field must remember that "rome" belonged to this text beyond the visit.
it.each(TOWN_FIELDS)(
  '"Undo" gives %s the key of one of two alike back also after a visit elsewhere',
  async (_, make) => {
    const items = ['other', 'rome'].map((own) => ({ key: own, text: 'Rome' }));
    const model = new JSONModel({ key: 'rome', text: 'Rome', items });
    const field = await show(make().bindProperty('value', '/text').setModel(model));
    field.focus();
    field.selectText(0);
    backspace();
    await leave();
    expect(model.getProperty('/key')).toBe('');

    field.focus();
    undo('Rome');
    await leave();
    expect([field.getDOMValue(), model.getProperty('/key')]).toEqual(['Rome', 'rome']);
  },
);

it.each(TOWN_FIELDS)(
  '%s in a row without a key neither shows nor saves that of the former row there',
  async (_, make) => {
    const records = [{ rows: [{ key: 'rome' }] }, { rows: [{ key: null }] }];
    const model = new JSONModel({ records, items: entries('Rome', 'Oslo') });
    const template = new CustomListItem({ content: make().bindProperty('selectedKey', 'key') });
    const list = await show(new List({ models: model }));
    // Shows the row with the key "rome" first and then the one with null in its place. Both rounds
    // use the same template, which is why it is marked as shareable. Waiting in each round lets
    // the first row really show Rome, so that there is something that could be left behind.
    for (const index of records.keys()) {
      const path = `/records/${index}/rows`;
      list.bindAggregation('items', { path, template, templateShareable: true });
      await settle();
    }
    // Taken after the last round, so that this is the field now standing in the list.
    const [row] = list.getItems() as CustomListItem[];
    const [field] = row!.getContent() as ComboBox[];
    const text = field!.getDOMValue();
    field!.focus();
    await leave();
    expect([text, model.getProperty('/records/1/rows/0/key')]).toEqual(['', null]);
  },
);

// All three records have the same key, so the switch from one to the next brings no new key to
// react to. A text of the record's own, such as Roma, goes before that of the item; where it is
// missing or empty, the item's text Rome is shown.
it.each(TOWN_FIELDS)(
  '%s shows the text of a key for each record that has only that',
  async (_, make) => {
    const records = [{ key: 'rome' }, { key: 'rome', text: 'Roma' }, { key: 'rome', text: '' }];
    const model = new JSONModel({ records, items: entries('Rome', 'Oslo') });
    const field = make().bindProperty('selectedKey', 'key').bindProperty('value', 'text');
    await show(field.setModel(model));
    const texts: string[] = [];
    for (const index of records.keys()) {
      field.bindElement(`/records/${index}`);
      await settle();
      texts.push(field.getDOMValue());
    }
    expect(texts).toEqual(['Rome', 'Roma', 'Rome']);
  },
);

it.each([
  ['Oslo', 'oslo'],
  // the town has only got another name
  ['Roma', 'rome'],
])(
  'Escape in a combo box leaves %s, which the model has got meanwhile, with its key',
  async (text, own) => {
    const model = new JSONModel({ key: 'rome', text: 'Rome', items: entries('Rome', 'Oslo') });
    const [, makeBox] = TOWN_FIELDS[0];
    const box = await show(makeBox().bindProperty('value', '/text').setModel(model));
    box.focus();
    box.selectText(0);
    type('Oslo');
    // The new text arrives while the typed Oslo is not yet confirmed, so Escape must not return to
    // the old Rome. If the model now says Oslo, the key has to be "oslo". No item is called Roma,
    // so there the key "rome" stays.
    model.setProperty('/text', text);
    key('ESCAPE');
    await leave();
    expect(model.getData()).toMatchObject({ text, key: own });
  },
);

it('a beginning that is saved as it is typed has no key, though new data has come upon its completion', async () => {
  const model = new JSONModel({ key: 'rome', text: 'Rome', items: entries('Rome', 'Oslo') });
  const [, makeInput] = TOWN_FIELDS[1];
  const input = makeInput().setModel(model).bindProperty('value', '/text');
  await show((input as Input).setValueLiveUpdate(true));
  input.focus();
  input.selectText(0);
  // The user has typed two letters, and the selected rest comes from the completion. The forced
  // refresh happens in this state. Backspace then removes just "lo", and the remaining "Os" must
  // not keep the key of the completed Oslo.
  type('Os');
  expect(shown(input)).toBe('Os[lo]');
  model.refresh(true);
  await settle();
  backspace();
  await leave();
  expect(model.getData()).toMatchObject({ text: 'Os', key: '' });
});

it('suggestions that come late leave alone what the user has selected to type over it', async () => {
  const model = new JSONModel({ key: '', items: [] });
  const [, makeInput] = TOWN_FIELDS[1];
  const input = await show(makeInput().setModel(model));
  input.focus();
  type('Ro');
  await settle();
  // Selects the whole "Ro" before the items are there. If their arrival completed the text to Rome
  // and moved the selection, the next letters would no longer replace everything.
  input.selectText(0);
  model.setProperty('/items', entries('Rome', 'Oslo'));
  await settle();
  type('Oslo');
  await leave();
  expect([input.getDOMValue(), model.getProperty('/key')]).toEqual(['Oslo', 'oslo']);
});

// In this mode the text carries the key in parentheses. Typing "Oslo (oslo)" as a whole must lead
// to the item, though the item's text is just Oslo.
it('a text that was copied from another input has its key, also with the key in the text', async () => {
  const model = new JSONModel({ key: 'rome', items: entries('Rome', 'Oslo') });
  const [, makeInput] = TOWN_FIELDS[1];
  const input = await show(makeInput().setModel(model));
  (input as Input).setTextFormatMode('ValueKey');
  input.focus();
  input.selectText(0);
  type('Oslo (oslo)');
  await leave();
  expect([input.getDOMValue(), model.getProperty('/key')]).toEqual(['Oslo (oslo)', 'oslo']);
});

// Without a bound key the change with "Os" has already been reported and nothing waits for a later
// match. Completing the text afterwards would alter a value the application has been told, so
// neither the text nor the log may change when Oslo arrives.
it('a beginning that a combo box without a bound key has reported stays as it is when the items come', async () => {
  const model = new JSONModel({ items: [] });
  const box = await show(new ComboBox({ items: boundItems() }).setModel(model));
  const log = listen(box, 'change', 'selectionChange');
  box.focus();
  type('Os');
  await leave();
  model.setProperty('/items', entries('Rome', 'Oslo'));
  await settle();
  expect([shown(box), log]).toEqual(['Os', ['change Os']]);
});

it('who comes into an input before the text of its key searches nothing, which would overtake that', async () => {
  const [, makeInput] = TOWN_FIELDS[1];
  const input = await show(makeInput().setModel(new JSONModel({ key: 'rome', items: [] })));
  const log = listen(input, 'suggest');
  input.focus();
  // Gives a delayed search the time to go out, so that an empty log means that none was sent.
  await wait(305);
  expect(log).toEqual([]);
});

// Escape comes before the delayed search for Oslo is due and must cancel it, not merely restore
// the text.
it('no search goes out for a text that Escape has taken back', async () => {
  const [, makeInput] = TOWN_FIELDS[1];
  const input = await show(makeInput().setModel(new JSONModel({ key: '', items: [] })));
  const log = listen(input, 'suggest');
  input.focus();
  type('Oslo');
  key('ESCAPE');
  await wait(305);
  expect(log).toEqual([]);
});

it.each([
  ['Input', () => new Input({ showSuggestion: true, suggestionItems: boundItems() })],
  ['ComboBox', () => new ComboBox({ items: boundItems() })],
])(
  'what was typed into %s for one record gives the next one no key, though that has the same text',
  async (_, make) => {
    const records = [{ text: '' }, { text: 'Oslo' }];
    const model = new JSONModel({ records, items: [] });
    const field = make().bindProperty('value', 'text').bindProperty('selectedKey', 'key');
    await show(field.setModel(model).bindElement('/records/0'));
    field.focus();
    type('Oslo');
    await leave();
    // The items come after the switch to the second record. The match still awaited for the typed
    // Oslo belongs to the first one and must be dropped, even though the texts are equal. The
    // second record must not even gain a key property.
    field.bindElement('/records/1');
    model.setProperty('/items', entries('Rome', 'Oslo'));
    await settle();
    expect(model.getProperty('/records/1')).toEqual({ text: 'Oslo' });
  },
);

it.each([
  ['heading', 'Ea'],
  ['disabled suggestion', 'Eg'],
])('the beginning of a %s stands for no suggestion', async (_, typed) => {
  const model = new JSONModel({ key: 'paris' });
  const suggestionItems = itemsOf('#East', '-Eger', 'Paris');
  const input = new Input({ selectedKey: '{/key}', showSuggestion: true, suggestionItems });
  await show(input.setModel(model));
  input.focus();
  // Selects the five letters of Paris, so that the typed letters replace them. They begin the
  // heading East or the disabled Eger, and neither may complete the text or supply a key.
  input.selectText(0, 5);
  type(typed);
  await leave();
  expect([shown(input), model.getData()]).toEqual([typed, { key: '' }]);
});

it.each([
  ['an empty input', { key: '', items: [] }],
  ['another text', { key: 'rome', items: entries('Rome') }],
])(
  'a search goes out also for who types over %s and leaves at once, and finds the key',
  async (_, data) => {
    const model = new JSONModel(data);
    // Plays the part of the application, which loads the items when asked to. The user has left
    // before the search is due, so it must still go out and its result must still be applied. In
    // the second case Rome is already there, but fits the typed text no better than an empty list.
    const suggest = () => model.setProperty('/items', entries('Rome', 'Oslo'));
    const [, makeInput] = TOWN_FIELDS[1];
    const input = await show(makeInput().setModel(model).attachSuggest(suggest));
    input.focus();
    input.selectText(0);
    type('Oslo');
    await leave();
    await wait(305);
    await settle();
    expect([model.getProperty('/key'), shown(input)]).toEqual(['oslo', 'Oslo']);
  },
);

// The input has no suggestions, so the text for "rome" is unknown and the field looks empty.
// Typing a letter and removing it makes the field remember that key for the first record. Escape
// in the second record must not restore it there.
it('a key whose item is yet to come stays with its record when the next one is shown', async () => {
  const model = new JSONModel({ records: [{ key: 'rome' }, { key: '' }] });
  const input = new Input({ selectedKey: '{key}', showSuggestion: true });
  await show(input.setModel(model).bindElement('/records/0'));
  input.focus();
  type('O');
  backspace();
  await leave();
  input.bindElement('/records/1').focus();
  key('ESCAPE');
  expect(model.getProperty('/records/1')).toEqual({ key: '' });
});

// The refresh arrives while the dialog is open and Oslo is typed but not confirmed. Enter must
// then save the text and the key of Oslo, and the close button those of Rome. A mixture, such as
// the text Oslo with the key "rome", would be wrong in both cases.
it.each(
  TOWN_FIELDS.flatMap(([name, make]) => [
    { name, make, how: 'Enter', end: () => key('ENTER'), result: { text: 'Oslo', key: 'oslo' } },
    {
      ...{ name, make, how: 'the close button', result: { text: 'Rome', key: 'rome' } },
      end: (id: string) => press(`${id}-popup-close`),
    },
  ]),
)(
  'on a phone, data that is read again leaves text and key of $name together: $how',
  async ({ make, end, result }) => {
    useDevice('phone');
    const model = new JSONModel({ text: 'Rome', key: 'rome', items: entries('Rome', 'Oslo') });
    const field = await show(make().bindProperty('value', '/text').setModel(model));
    press(field._getInner()!);
    await settle();
    (document.activeElement as HTMLInputElement).select();
    type('Oslo');
    await settle();
    model.refresh(true);
    await settle();
    end(field.getId());
    await settle();
    expect(model.getData()).toMatchObject(result);
  },
);

it.each(TOWN_FIELDS)(
  'on a phone, "OK" without typing leaves %s what others have saved meanwhile',
  async (_, make) => {
    useDevice('phone');
    const model = new JSONModel({ text: 'Rome', key: 'rome', items: entries('Rome', 'Oslo') });
    const field = await show(make().bindProperty('value', '/text').setModel(model));
    press(field._getInner()!);
    await settle();
    // Merges the new text and key into the data, so the items stay. The dialog was opened with
    // Rome, and since nothing was typed, "OK" must not write that older state over Oslo.
    model.setData({ text: 'Oslo', key: 'oslo' }, true);
    await settle();
    press(`${field.getId()}-popup-ok`);
    await settle();
    expect(model.getData()).toMatchObject({ text: 'Oslo', key: 'oslo' });
    expect(field.getDOMValue()).toBe('Oslo');
  },
);
