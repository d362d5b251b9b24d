/*
 * Drives a ComboBox with simulated keys, presses, pastes and browser fill-in, and checks the text
 * shown, the selection, the model and the events. `countries` builds a focused box with the id
 * 'land' and a log that goes on filling while the test acts, so the order of its entries is the
 * order of events. Gestures are followed by `settle` where the picker has to catch up, and by
 * `leave` where the commit on losing focus matters. In the texts from `shown`, square brackets
 * enclose the selected part, which is usually the completion. A few tests run for Input too, since
 * both fields must complete and delete alike.
 */
import { describe, expect, it } from 'vitest';
import { ComboBox } from '../../../../src/kaw/m/ComboBox.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import listItems from '../../../../src/kaw/m/inputUtils/listItems.ts';
import type { Settings } from '../../../../src/kaw/ui/base/declared.ts';
import type { Item } from '../../../../src/kaw/ui/core/Item.ts';
import { ListItem } from '../../../../src/kaw/ui/core/ListItem.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { backspace, key, paste, press, tap, type } from '../../../support/gestures.ts';
import { flush, show, useDevice } from '../popups/page.ts';
import {
  boundItems,
  entries,
  fillIn,
  itemsOf,
  leave,
  listen,
  options,
  settle,
  shown,
  textsOf,
} from './fields.ts';

/**
 * Keys are the texts in lower case. '-Genoa' is not offered in the list, and '#Far' is a group
 * header that cannot be selected, yet both count in getItems(): index 3 is Far and 5 is Peru.
 * Given settings are spread last, so they can replace the items.
 */
async function countries(settings: Settings<ComboBox> = {}) {
  const items = itemsOf('Germany', 'Georgia', '-Genoa', '#Far', 'South Georgia', 'Peru');
  const box = await show(new ComboBox('land', { items, ...settings }));
  box.focus();
  const rowOf = (index: number) => listItems.getListItem(box.getItems()[index]);
  return { box, rowOf, log: listen(box, 'selectionChange', 'change') };
}

/**
 * The two fields keep their items under different settings, and Input offers them only with
 * showSuggestion; the tests that run for both need this to treat them alike.
 */
function showWithItems(Field: typeof ComboBox | typeof Input, ...texts: string[]) {
  const items = itemsOf(...texts);
  return show(
    Field === Input
      ? new Input({ showSuggestion: true, suggestionItems: items })
      : new ComboBox({ items }),
  );
}

/**
 * Key, item text and value are read together because they can differ on purpose: a key may wait
 * for its item, and a text may stay without one.
 */
const state = (box: ComboBox) => [
  box.getSelectedKey(),
  box.getSelectedItem()?.getText(),
  box.getValue(),
];

describe('typing', () => {
  it('filters, completes and selects; the arrows keep what was typed; Enter commits', async () => {
    const { box, log } = await countries();
    type('ge');
    await settle();
    // 'ge' takes the spelling of the item. The header Far stays because South Georgia below it
    // matches, but it has no highlight, hence three highlights for four rows.
    expect([shown(box), options()]).toEqual([
      'Ge[rmany]',
      ['Germany', 'Georgia', 'Far', 'South Georgia'],
    ]);
    expect(textsOf('.kawMInputHighlight')).toEqual(['Ge', 'Ge', 'Ge']);
    // Germany is proposed already, so the first arrow goes to Georgia. The second lands on the
    // header and shows just the typed part. South Georgia does not begin with 'Ge', so its whole
    // text is selected.
    expect([1, 2, 3].map(() => key('ARROW_DOWN') && shown(box))).toEqual([
      'Ge[orgia]',
      'Ge',
      '[South Georgia]',
    ]);
    key('ENTER');
    await leave();
    // The entry without a name is the step onto the header, which ends the selection. Moving gives
    // selectionChange each time, but change comes once, with Enter; leaving afterwards adds none.
    expect([box.isOpen(), ...log]).toEqual([
      false,
      'selectionChange Germany',
      'selectionChange Georgia',
      'selectionChange',
      'selectionChange South Georgia',
      'change South Georgia',
    ]);
  });

  it('a text without an item ends the selection, closes the picker and is committed as it is', async () => {
    const { box, log } = await countries();
    type('p');
    await settle();
    // 'p' was completed to Peru, so this deletes just the completion. The letter stays, and
    // without its completion it no longer selects an item.
    backspace();
    expect(state(box)).toEqual(['', undefined, 'P']);
    type('x');
    await settle();
    expect(box.isOpen()).toBe(false);
    // With the picker closed, both keys must be left to the browser, which moves the cursor in the
    // text; hence defaultPrevented has to be false.
    for (const name of ['HOME', 'END'] as const) {
      expect([key(name).defaultPrevented, shown(box)]).toEqual([false, 'Px']);
    }
    await leave();
    expect(log).toEqual(['selectionChange Peru', 'selectionChange', 'change Px']);
  });

  it('finds a Turkish name by either i', async () => {
    const { box } = await countries({ items: itemsOf('İzmir', 'İstanbul') });
    type('ist');
    await settle();
    expect([shown(box), options()]).toEqual(['İst[anbul]', ['İstanbul']]);
  });

  it.each([
    ["L'Aquila", 'l’aquila'],
    ['L’Aquila', "l'aq"],
  ])('finds %s by %s, with the other apostrophe', async (text, typed) => {
    // Lecce comes first and also begins with L, so the right result cannot come from taking the
    // first item. The typed apostrophe is replaced by that of the item.
    const { box } = await countries({ items: itemsOf('Lecce', text) });
    type(typed);
    await leave();
    expect(state(box)).toEqual([text.toLowerCase(), text, text]);
  });

  it.each(['PERU', 'PERUX'])('%s in capitals, corrected, is the item', async (text) => {
    const { box } = await countries();
    type(text);
    // 'PERUX' matches nothing, so the selection is gone. Deleting the X must find Peru again,
    // although deleting does not complete a text: here the whole text is that of the item.
    if (text.endsWith('X')) {
      backspace();
    }
    await leave();
    expect(state(box)).toEqual(['peru', 'Peru', 'Peru']);
  });

  it('keeps its filter and its change when the items are made anew', async () => {
    const model = new JSONModel({ items: entries('Kiel') });
    const { log } = await countries({ models: model, items: boundItems() });
    type('K');
    // Ulm is now first but does not match 'K', so the filter has to be applied to the new items
    // too. The log shows that replacing Kiel by another entry with the same key is no second
    // selectionChange.
    model.setProperty('/items', entries('Ulm', 'Kiel', 'Kassel'));
    await settle();
    expect(options()).toEqual(['Kiel', 'Kassel']);
    await leave();
    expect(log).toEqual(['selectionChange Kiel', 'change Kiel']);
  });

  it.each([
    ['B', 'B[ern]'],
    // as keyboards of phones complete it
    ['Bern ', 'Bern '],
  ])(
    'an additional text, typed as %j, finds its item, which is committed with its main text',
    async (typed, text) => {
      const items = [new ListItem({ key: 'ch', text: 'Switzerland', additionalText: 'Bern' })];
      const { box } = await countries({
        items,
        filterSecondaryValues: true,
        showSecondaryValues: true,
      });
      type(typed);
      await settle();
      // The row's text is its two columns joined, and the field still shows the additional text at
      // this point. The main text replaces it on leaving.
      expect([shown(box), options()]).toEqual([text, ['SwitzerlandBern']]);
      await leave();
      expect(box.getProperty('value')).toBe('Switzerland');
    },
  );
});

// The filter in the second row compares with ===, so it finds Peru only when it is handed 'Peru'
// without the added space. The other rows check the built-in filter with a space behind and
// before.
it.each([
  ['phone', 'peru ', undefined],
  ['phone', 'Peru ', (value: string, item: Item) => item.getText() === value],
  ['desktop', ' Peru', undefined],
] as const)(
  'on a %s, %j is the item: keyboards add a space, and copied words bring one',
  async (...given) => {
    const [device, text, filter] = given;
    useDevice(device);
    const { box, log } = await countries();
    box.setFilterFunction(filter);
    press('land-inner');
    await settle();
    type(text);
    await settle();
    expect(options()).toEqual(['Far', 'Peru']);
    key('ENTER');
    await leave();
    expect([...state(box), log.at(-1)]).toEqual(['peru', 'Peru', 'Peru', 'change Peru']);
  },
);

it.each([
  ['desktop', 'Enter', () => key('ENTER'), 'Peru'],
  ['desktop', 'Escape', () => key('ESCAPE'), 'Far'],
  ['phone', 'Enter', () => key('ENTER'), 'Peru'],
  ['phone', 'the close button', () => press('land-popup-close'), 'Far'],
] as const)('on a %s, new data waits for who is typing, until %s', async (...given) => {
  const [device, , end, text] = given;
  useDevice(device);
  const model = new JSONModel({ key: 'germany' });
  const items = itemsOf('Germany', 'Far', 'Peru');
  const { box } = await countries({ models: model, selectedKey: '{/key}', items });
  press('land-inner');
  await settle();
  // On a phone the focus is in the field of the dialog, so the active element is selected and not
  // the box's own. Selecting lets 'Peru' replace the text that is there.
  (document.activeElement as HTMLInputElement).select();
  type('Peru');
  await settle();
  // The new key arrives in the middle of typing. Enter must let the typed Peru win and write it to
  // the model; Escape or closing must lead to 'far', the newest data, and not back to 'germany'.
  model.setData({ key: 'far' });
  await settle();
  end();
  await leave();
  const selected = text.toLowerCase();
  expect([...state(box), model.getProperty('/key')]).toEqual([selected, text, text, selected]);
});

const KEYBOARDS = [
  ['keys', undefined],
  // none of its keys has a code of its own
  ['an on-screen keyboard', { keyCode: 229 }],
] as const;

it.each(
  [ComboBox, Input].flatMap((Field) => KEYBOARDS.map((keyboard) => [Field, ...keyboard] as const)),
)('%o can be emptied by %s, also where one text begins another', async (Field, _, code) => {
  const field = await showWithItems(Field, 'Lame', 'Lame cow');
  field.focus();
  type('Lame c');
  await settle();
  // Seven deletions follow the first state. The first removes just the completion 'ow', and each
  // later one takes a letter. 'Lame ' and 'Lame' are the critical steps: completing either to
  // 'Lame cow' again would keep the user from ever emptying the field.
  const left = [shown(field)];
  while (left.length < 8) {
    backspace(code);
    await settle();
    left.push(shown(field));
  }
  expect(left).toEqual(['Lame c[ow]', 'Lame c', 'Lame ', 'Lame', 'Lam', 'La', 'L', '']);
});

it.each([ComboBox, Input])(
  'a whole text with the space that keyboards add is no beginning of a longer one: %o',
  async (Field) => {
    const field = await showWithItems(Field, 'Lame', 'Lame cow');
    field.focus();
    // 'Lame ' is literally the beginning of 'Lame cow'. The match without the space must win over
    // that completion, so the key is 'lame'.
    type('Lame ');
    await leave();
    expect([field.getSelectedKey(), field.getValue()]).toEqual(['lame', 'Lame']);
  },
);

it.each([ComboBox, Input])('keeps every letter of a fast typist on a tablet: %o', async (Field) => {
  useDevice('tablet');
  const field = await showWithItems(Field, 'Germany', 'Georgia');
  field.focus();
  // The letters follow each other without a wait, so a completion that comes late must not swallow
  // the next one. The comparison ignores case, as only the letters and the selected part matter
  // here.
  type('ger');
  await settle();
  expect(shown(field).toLowerCase()).toBe('ger[many]');
});

describe('choosing', () => {
  it('in the list commits once, also with the item that is selected already', async () => {
    const { box, rowOf, log } = await countries();
    const pressed: boolean[] = [];
    box.attachChange((event) => pressed.push(event.getParameter('itemPressed')));
    press('land-arrow');
    await settle();
    expect(box._getInner()?.getAttribute('aria-expanded')).toBe('true');
    // Index 3 is the header: pressing it selects nothing and leaves the list open for the press on
    // Peru.
    press(rowOf(3));
    press(rowOf(5));
    await settle();
    box.selectText(0);
    // 'g' completes to Germany and so selects it before its row is pressed. The press therefore
    // brings no further selectionChange, yet it must still commit with one change.
    type('g');
    await settle();
    press(rowOf(0));
    await leave();
    expect(log).toEqual([
      'selectionChange Peru',
      'change Peru',
      'selectionChange Germany',
      'change Germany',
    ]);
    expect([pressed, box.isOpen()]).toEqual([[true, true], false]);
  });

  it('with the picker closed stops at the ends, and is taken back by Escape', async () => {
    const { box } = await countries({ selectedKey: 'germany' });
    // The second ARROW_DOWN goes from Georgia straight to South Georgia, past Genoa and the
    // header. ARROW_UP on the first item and ARROW_DOWN on the last change nothing, and Escape
    // returns to the key from before the first key press.
    const keys = [
      'ARROW_UP',
      'ARROW_DOWN',
      'ARROW_DOWN',
      'PAGE_DOWN',
      'ARROW_DOWN',
      'ESCAPE',
    ] as const;
    const reached = keys.map((name) => key(name) && box.getSelectedKey());
    expect(reached).toEqual(['germany', 'georgia', 'south georgia', 'peru', 'peru', 'germany']);
    // The undefined picker shows that stepping through the items creates no popup.
    expect([box.getValue(), box.getPicker()]).toEqual(['Germany', undefined]);
  });

  it('in the open list is taken back by Escape, with what a model has of it', async () => {
    const model = new JSONModel({ key: 'peru' });
    const { box } = await countries({ models: model, selectedKey: '{/key}' });
    key('F4');
    await settle();
    key('ARROW_UP');
    // The model is read before Escape to show that an arrow writes the key at once. Escape
    // therefore has to restore the model as well as the field.
    const reached = model.getProperty('/key');
    key('ESCAPE');
    await leave();
    expect([reached, model.getProperty('/key'), box.getValue()]).toEqual([
      'south georgia',
      'peru',
      'Peru',
    ]);
  });

  it('with F4 begins at the first item', async () => {
    const { box, log } = await countries();
    key('F4');
    await settle();
    expect([box.isOpen(), shown(box), log]).toEqual([
      true,
      '[Germany]',
      ['selectionChange Germany'],
    ]);
    key('F4');
    await settle();
    expect(box.isOpen()).toBe(false);
  });

  it('nothing with the clear icon is a change', async () => {
    const { box, log } = await countries({ selectedKey: 'peru', showClearIcon: true });
    press(box._getClearIcon());
    await leave();
    expect([state(box), log]).toEqual([
      ['', undefined, ''],
      ['selectionChange', 'change'],
    ]);
  });

  it('from some items leads by the arrow to all, and then closes', async () => {
    const { box } = await countries();
    const counts = [];
    box.showItems((_text, item) => item.getText() === 'Georgia');
    // Each count is taken before the press. One item is shown by the filter, the first press
    // widens it to all five rows, header included, and the second closes the list.
    for (let step = 0; step < 3; step++) {
      await settle();
      counts.push(options().length);
      press('land-arrow');
    }
    expect(counts).toEqual([1, 5, 0]);
  });
});

describe('the selection from code', () => {
  it('waits for bound items, and follows its key when they are made anew', async () => {
    const model = new JSONModel({ key: 'ulm', items: [] });
    const { box, log } = await countries({
      models: model,
      selectedKey: '{/key}',
      items: boundItems(),
    });
    const states = [];
    // The second round moves Ulm to another place in a new list. In the third no item has the key
    // any more: the item is gone, but key and text stay, since the key may belong to an item yet
    // to come. None of this is a user's act, so the log stays empty.
    for (const texts of [['Kiel', 'Ulm'], ['Ulm', 'Bonn'], ['Jena']]) {
      model.setProperty('/items', entries(...texts));
      await flush();
      states.push(state(box));
    }
    await leave();
    expect(states).toEqual([
      ['ulm', 'Ulm', 'Ulm'],
      ['ulm', 'Ulm', 'Ulm'],
      ['ulm', undefined, 'Ulm'],
    ]);
    expect(log).toEqual([]);
  });

  it('follows its item when that is renamed, and keeps the text when it is removed', async () => {
    const { box, rowOf } = await countries({ selectedKey: 'peru' });
    // Renaming the selected item has to reach the key, the text in the field and the title of the
    // row in the open list.
    const item = box.open().getSelectedItem()!.setText('Chile').setKey('cl');
    expect([state(box), rowOf(5)?.getProperty('title')]).toEqual([
      ['cl', 'Chile', 'Chile'],
      'Chile',
    ]);
    // Removing the item itself, unlike a rebinding without it, also clears the key. Four rows
    // remain of five.
    box.removeItem(item);
    await settle();
    expect([state(box), options().length]).toEqual([['', undefined, 'Chile'], 4]);
  });

  it.each([
    ['an item', () => {}],
    ['a typed text', () => type('Atlantis')],
  ])('shows nothing of the former record, %s, for a key that no item has', async (_, act) => {
    const model = new JSONModel({ key: 'peru' });
    const { box } = await countries({ models: model, selectedKey: '{/key}' });
    act();
    await leave();
    model.setData({ key: 'chile' });
    // Read before Chile is added: the key is kept while the text is empty, so neither Peru nor
    // Atlantis is shown under a key that is not theirs.
    const missing = state(box);
    box.addItem(itemsOf('Chile')[0]);
    await settle();
    expect([missing, state(box)]).toEqual([
      ['chile', undefined, ''],
      ['chile', 'Chile', 'Chile'],
    ]);
  });

  // Only the last row names an item of its own; the others use the default, São Tomé with composed
  // accents. The expected value is the item's exact spelling, so whatever the pasted text had in
  // other code points must be gone after the commit.
  it.each([
    ['no-break spaces', 'S\u00e3o\u00a0Tom\u00e9 '],
    ['accents apart', 'Sa\u0303o Tome\u0301'],
    ['invisible marks', '\u200eS\u00e3o Tom\u00e9\u200b\u2069'],
    ['accents that the item has apart', 'S\u00e3o Tom\u00e9', 'Sa\u0303o Tome\u0301'],
  ])('is that of the item for a text with %s', async (_, text, name = 'S\u00e3o Tom\u00e9') => {
    const { box } = await countries({ items: itemsOf('Peru', name) });
    paste(text);
    await leave();
    expect(state(box)).toEqual([name.toLowerCase(), name, name]);
  });

  it('is saved for a text that the browser has filled in without a visit', async () => {
    const model = new JSONModel({ key: 'peru' });
    const { box, log } = await countries({ models: model, selectedKey: '{/key}' });
    // The blur makes sure that the text arrives in a field without focus. Key and events must then
    // follow from the filling alone, as no leaving comes after it.
    box._getInner()!.blur();
    fillIn(box, 'Georgia');
    expect([model.getProperty('/key'), log]).toEqual([
      'georgia',
      ['selectionChange Georgia', 'change Georgia'],
    ]);
    // A filled-in beginning is not completed to Georgia or Germany. It ends the selection and
    // stays as it is.
    fillIn(box, 'Ge');
    expect([model.getProperty('/key'), shown(box)]).toEqual(['', 'Ge']);
  });

  it('leaves the text to a model that gives both', async () => {
    const model = new JSONModel({ key: 'peru', text: 'Peru' });
    const { box } = await countries({ models: model, selectedKey: '{/key}', value: '{/text}' });
    // Losing the key would empty a field that has just the key bound. Here the text has a binding
    // of its own, which decides.
    model.setProperty('/key', null);
    expect(state(box)).toEqual(['', undefined, 'Peru']);
  });
});

describe('items on demand', () => {
  async function loading() {
    const model = new JSONModel({ items: [] });
    const { box } = await countries({ models: model, items: boundItems() });
    // `answer` plays the server: it fills the bound list at a moment the test chooses. Called
    // again, it delivers the same entries anew.
    const answer = async () => {
      model.setProperty('/items', entries('Kiel', 'Ulm'));
      await settle();
    };
    return { box, answer, loads: listen(box, 'loadItems') };
  }

  it('are asked for once, and what was typed meanwhile is completed', async () => {
    const { box, answer, loads } = await loading();
    type('Ul');
    await settle();
    await answer();
    expect([loads.length, shown(box), options()]).toEqual([1, 'Ul[m]', ['Ulm']]);
  });

  it.each([true, false])(
    'are found though the user has left before they came: %o',
    async (asks) => {
      const model = new JSONModel({ key: 'kiel', items: [] });
      const { box } = await countries({
        models: model,
        selectedKey: '{/key}',
        items: boundItems(),
        ...(asks && { loadItems: () => {} }),
      });
      type('Ulm');
      await leave();
      // The items come after the commit of 'Ulm'. That text must still be resolved to its item and
      // its key written over 'kiel', which the model had before.
      model.setProperty('/items', entries('Kiel', 'Ulm'));
      await settle();
      expect([state(box), model.getProperty('/key')]).toEqual([['ulm', 'Ulm', 'Ulm'], 'ulm']);
    },
  );

  it('are found also where they come with a key, while the user is typing', async () => {
    const model = new JSONModel({});
    const settings = { selectedKey: '{/key}', items: boundItems() };
    const { box } = await countries({ models: model, ...settings });
    type('Ulm');
    await settle();
    // Key and items arrive together, so 'kiel' would find its item at once. The typed Ulm has to
    // win and is written back to the model.
    model.setData({ key: 'kiel', items: entries('Kiel', 'Ulm') });
    await leave();
    expect([state(box), model.getProperty('/key')]).toEqual([['ulm', 'Ulm', 'Ulm'], 'ulm']);
  });

  it('can be made anew while the user is typing', async () => {
    const model = new JSONModel({ key: '', items: entries('Ulm', 'Ulster') });
    const { box } = await countries({
      models: model,
      selectedKey: '{/key}',
      items: boundItems(),
    });
    type('U');
    await settle();
    expect([shown(box), model.getProperty('/key')]).toEqual(['U[lm]', 'ulm']);
    // the model confirms the key of the completion
    model.refresh(true);
    // The list is replaced while 'lm' is selected. The next letters overwrite that part, giving
    // 'Uls', which only Ulster matches; a lost selection would give another text.
    model.setProperty('/items', entries('Ulm', 'Ulster', 'Kiel'));
    type('ls');
    await leave();
    expect([state(box), model.getProperty('/key')]).toEqual([
      ['ulster', 'Ulster', 'Ulster'],
      'ulster',
    ]);
  });

  it('are shown when they come, and only that once', async () => {
    const { box, answer } = await loading();
    box.showItems();
    await settle();
    expect(box.isOpen()).toBe(false);
    await answer();
    expect(options()).toEqual(['Kiel', 'Ulm']);
    // Closing ends the request to show the items, so the second delivery must not open the list
    // again.
    box.close();
    await answer();
    expect(box.isOpen()).toBe(false);
  });
});

it.each([
  ['Enter', 'awaited', () => key('ENTER'), ['peru', 'Peru', 'Peru']],
  ['Enter', 'germany', () => key('ENTER'), ['peru', 'Peru', 'Peru']],
  ['the close button', 'awaited', () => press('land-popup-close'), ['awaited', undefined, '']],
])('on a phone the user types into a dialog, and ends with %s (%s)', async (...given) => {
  // No item has the key 'awaited'. Closing the dialog gives it back untouched, still without an
  // item or text, whereas Enter takes the proposed Peru.
  const [, selectedKey, end, result] = given;
  useDevice('phone');
  const { box } = await countries({ selectedKey });
  press('land-inner');
  await settle();
  type('p');
  await settle();
  expect(options()).toEqual(['Far', 'Peru']);
  end();
  await settle();
  expect([state(box), box.isOpen()]).toEqual([result, false]);
});

it('on a phone one press on OK ends the dialog, also when the user has emptied the field', async () => {
  useDevice('phone');
  const { box } = await countries({ selectedKey: 'peru' });
  press('land-inner');
  await settle();
  // A single deletion empties the field, so its text must be selected when the dialog opens.
  backspace();
  tap('land-popup-ok');
  await settle();
  expect([state(box), box.isOpen()]).toEqual([['', undefined, ''], false]);
});
