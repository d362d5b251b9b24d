/** The search field, and the controls that choose among entries with it or with a select. */
import { describe, expect, it, vi } from 'vitest';
import { Breadcrumbs } from '../../../../src/kaw/m/Breadcrumbs.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { Link } from '../../../../src/kaw/m/Link.ts';
import { SearchField } from '../../../../src/kaw/m/SearchField.ts';
import { SelectDialog } from '../../../../src/kaw/m/SelectDialog.ts';
import { StandardListItem } from '../../../../src/kaw/m/StandardListItem.ts';
import { SuggestionItem } from '../../../../src/kaw/m/SuggestionItem.ts';
import { Token } from '../../../../src/kaw/m/Token.ts';
import { Filter } from '../../../../src/kaw/ui/model/Filter.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import type { ListBinding } from '../../../../src/kaw/ui/model/ListBinding.ts';
import { key, press, type } from '../../../support/gestures.ts';
import { openOrders } from '../../../support/openOrders.ts';
import { platform } from '../../../support/platform.ts';
import { flush, own, show } from '../popups/page.ts';
import { entries, leave, listen, settle, textsOf } from './fields.ts';

// The log holds both events in one list, so it proves their order as well as their number: each of
// the three ways to search has to add one change, followed by one search with the same text.
it('searches on Enter, for a suggestion and on clearing, each after one change', async () => {
  const field = await show(
    new SearchField({ suggestionItems: new SuggestionItem({ text: 'abbey' }) }),
  );
  const log = listen(field, 'change');
  field.attachSearch((event) => log.push(`search ${event.getParameter('query')}`));
  field.focus();
  type('ab');
  key('ENTER');
  // The list is opened by hand here, and each flush lets it draw before the next key relies on it.
  field.suggest();
  await flush();
  key('ARROW_DOWN');
  await flush();
  // The focus stays in the field while the arrow goes through the list, so the entry is known only
  // by the ID that the focused element names. Without an active entry, the next Enter would search
  // for "ab" again.
  expect(document.activeElement?.getAttribute('aria-activedescendant')).toBe(
    field.getSuggestionItems()[0].getId(),
  );
  key('ENTER');
  await flush();
  press(field.getId('reset'));
  // Leaving the field is a usual moment for a change event. As the value has been reported
  // already, the expected log ends with the pair that clearing gave, whose query is empty.
  await leave();
  expect(log).toEqual([
    'change ab',
    'search ab',
    'change abbey',
    'search abbey',
    'change',
    'search ',
  ]);
});

it('searches without the space that keyboards of phones add to a word, which stays for the next one', async () => {
  const field = await show(new SearchField());
  const queries: string[] = [];
  field.attachSearch((event) => queries.push(event.getParameter('query'))).focus();
  // The second word goes in behind the kept space, so the field holds "Femke " and then "Femke
  // Bouma ". The query loses the space at its end, but not the one between the words.
  for (const word of ['Femke ', 'Bouma ']) {
    type(word);
    key('ENTER');
  }
  expect([queries, field.getValue()]).toEqual([['Femke', 'Femke Bouma'], 'Femke Bouma ']);
});

it('shows suggestions that come late, and takes a pressed one with one change', async () => {
  const field = await show(new SearchField());
  const log = listen(field, 'change');
  // Each letter asks for suggestions while there are none, so the list is wanted before it has
  // anything to show. The item that is added later has to appear without a further call.
  field.attachLiveChange(() => field.suggest()).focus();
  type('ER');
  await settle();
  const item = new SuggestionItem({ text: 'Berlin', description: '<Germany>' });
  field.addSuggestionItem(item);
  await settle();
  // "ER" was typed and "er" is marked in both the text and the description, so case does not
  // count. The angle brackets of the description come out as text, which shows that it is not read
  // as markup.
  expect([textsOf('.kawMSuLI'), textsOf('li b')]).toEqual([['Berlin <Germany>'], ['er', 'er']]);

  // The application answers the change with a value of its own. That has to outlast the press and
  // the leaving: a field that wrote "Berlin" after its event, or reported a second change, would
  // fail here.
  field.attachChange(() => field.setValue('Capital'));
  press(item);
  await leave();
  expect([log, field.getValue()]).toEqual([['change Berlin'], 'Capital']);
});

it('leaves the focus to the next field when its suggestions come after the user has gone there', async () => {
  const field = await show(new SearchField());
  const next = new Input().placeAt('content');
  await flush();
  field.focus();
  type('er');
  // The user moves on before there is anything to suggest. The item and the call of suggest()
  // below then come for a field that no longer has the focus.
  next.focus();
  await settle();
  field.addSuggestionItem(new SuggestionItem({ text: 'Berlin' })).suggest();
  await settle();
  // Typing names no target, so the letters go to whatever has the focus. That they end up in the
  // second field is the proof that the late list has not pulled the focus back.
  type('next');
  expect([field.getValue(), next.getDOMValue()]).toEqual(['er', 'next']);
  // This field was placed directly and not through show(), so the test removes it itself.
  next.destroy();
});

it('has a token ask for its removal only where its container is editable too', async () => {
  const token = await show(new Token({ text: 'a', editableParent: false }));
  const log = listen(token, 'delete');
  // This press has to leave the log empty: the token is editable by itself, but its container is
  // not. The one "delete" that is expected comes from the key below.
  press(token.getDeleteIcon());
  // The argument is evaluated before the key is sent, so the container is editable by then.
  key('DELETE', token.setEditableParent(true));
  expect(log).toEqual(['delete']);
  // A token that stands outside a list of tokens has no position to tell a screen reader.
  expect(token.getDomRef()!.hasAttribute('aria-posinset')).toBe(false);
});

// Where one entry can be chosen, pressing it ends the dialog, so the first row has no button.
// Where several can, the press only ticks, and the button decides. "/1" is the path of the second
// entry.
it.each([
  [false, undefined, ['/1']],
  [true, 'ok', ['/1']],
  [true, 'cancel', 'cancel'],
])('ends a select dialog (several: %s) by %s with %s', async (multiSelect, button, outcome) => {
  const outcomes: unknown[] = [];
  const dialog = new SelectDialog({
    multiSelect,
    models: new JSONModel(entries('One', 'Two')),
    items: { path: '/', template: new StandardListItem({ title: '{text}' }) },
    confirm: (event) => outcomes.push(event.getParameter('selectedContexts').map(String)),
    cancel: () => outcomes.push('cancel'),
  });
  own(dialog).open();
  await flush();
  press(dialog.getItems()[1]);
  if (button) {
    press(dialog.getId(button));
  }
  await settle();
  expect(outcomes).toEqual([outcome]);
  // A cancel also takes the tick off again, so the next opening does not start with a choice that
  // nobody confirmed.
  expect(dialog.getItems()[1].getSelected()).toBe(outcome !== 'cancel');
});

it('gives a cancelled select dialog its entries back, also those that a filter has moved', async () => {
  const dialog = new SelectDialog({
    multiSelect: true,
    models: new JSONModel(entries('One', 'Two')),
    items: { path: '/', template: new StandardListItem({ title: '{text}' }) },
  });
  const binding = own(dialog)._getList().getBinding<ListBinding>('items')!;
  // Ticked before the dialog opens, so this is the state that a cancel has to bring back.
  dialog.getItems()[0].setSelected(true);
  dialog.open();
  // The filter takes "One" out of the list while its tick is part of what must be restored. Going
  // through the entries in view at the cancel would miss it, and a tick remembered by position
  // would land on "Two".
  binding.filter(new Filter('text', 'EQ', 'Two'));
  await flush();
  press(dialog.getId('cancel'));
  await settle();
  binding.filter([]);
  expect(dialog.getItems().map((item) => item.getSelected())).toEqual([true, false]);
});

// Here the selection is bound to a property of each row, so a press writes into the model at once.
// A cancel therefore has to undo data, also for rows that a search has taken out of view.
describe('a select dialog whose ticks are in the data', () => {
  // Builds new rows on each call, so an expected value shares no object with the data that the
  // dialog writes to.
  const rowsWith = (...ticked: string[]) =>
    ['One', 'Two', 'Three'].map((text) => ({ text, isIn: ticked.includes(text) }));

  // Returns before the dialog has drawn, so the tests flush first and then reach for its entries.
  function openOver(model: JSONModel): SelectDialog {
    const dialog = new SelectDialog({
      multiSelect: true,
      models: model,
      items: { path: '/', template: new StandardListItem({ title: '{text}', selected: '{isIn}' }) },
      liveChange: (event) => {
        const { value, itemsBinding } = event.getParameters();
        itemsBinding.filter(new Filter('text', 'Contains', value));
      },
    });
    return own(dialog).open();
  }

  async function end(dialog: SelectDialog, button: 'ok' | 'cancel'): Promise<void> {
    press(dialog.getId(button));
    await settle();
  }

  it('takes back what was ticked before a search, too, when it is cancelled', async () => {
    const model = new JSONModel(rowsWith('One'));
    const dialog = openOver(model);
    await flush();
    press(dialog.getItems()[1]);
    // The search leaves "Three" alone in the list, so entry 0 is now another row than before. The
    // ticks of "Two", which is out of view, and of "Three" both have to go, while "One" keeps the
    // one that it came with.
    type('Th');
    await flush();
    press(dialog.getItems()[0]);
    await end(dialog, 'cancel');
    expect(model.getData()).toEqual(rowsWith('One'));
  });

  it('leaves what the data has ticked that comes only behind the first search, when it is cancelled', async () => {
    const model = new JSONModel([]);
    const dialog = openOver(model);
    await flush();
    type('Tw');
    // The rows arrive when the search for "Tw" already stands, so the dialog has had no chance to
    // note the tick of "One" in a full list. The cancel must not take that row for one ticked by
    // the user.
    model.setData(rowsWith('One'));
    await flush();
    press(dialog.getItems()[0]);
    await end(dialog, 'cancel');
    expect(model.getData()).toEqual(rowsWith('One'));
  });

  it('gives the next record none of the ticks of the former one, when it is cancelled', async () => {
    const model = new JSONModel(rowsWith('One'));
    const dialog = openOver(model);
    await flush();
    type('Th');
    await flush();
    press(dialog.getItems()[0]);
    await end(dialog, 'ok');
    expect(model.getData()).toEqual(rowsWith('One', 'Three'));

    // The same dialog now gets other data. Had it kept what it noted at its first opening, the
    // cancel would tick "One" and clear "Two".
    model.setData(rowsWith('Two'));
    dialog.open();
    await flush();
    await end(dialog, 'cancel');
    expect(model.getData()).toEqual(rowsWith('Two'));

    // on a slow link, the former one is still in view
    dialog.open();
    await flush();
    // The data changes while the dialog is open and nothing has been pressed. A cancel that wrote
    // back the state seen on opening would tick "Two" and clear "Three", so rows that have been
    // replaced must be left as they came.
    model.setData(rowsWith('Three'));
    await flush();
    await end(dialog, 'cancel');
    expect(model.getData()).toEqual(rowsWith('Three'));
  });
});

// The tick comes from an expression that compares the ID, so there is no property to write back
// to. The dialog has to forget the pressed entries itself.
it('takes back what was ticked in a former search of a service, too, when a select dialog is cancelled', async () => {
  const template = new StandardListItem({
    title: '{ID}',
    selected: "{= ${path: 'ID', targetType: 'any'} === '1' }",
  });
  const dialog = new SelectDialog({
    multiSelect: true,
    models: openOrders(3).model,
    items: { path: '/Orders', template },
    liveChange: (event) => {
      const { value, itemsBinding } = event.getParameters();
      // An emptied field takes the filter off, instead of looking for an order with an empty ID.
      itemsBinding.filter(value ? new Filter('ID', 'EQ', value) : []);
    },
  });
  own(dialog).open();
  await platform.flush();
  // The filter asks for an equal ID, so the order ticked in the first search is gone from the list
  // during the second. At the cancel, just the last one is in view.
  for (const id of ['3', '2']) {
    type(id);
    await platform.flush();
    press(dialog.getItems()[0]);
  }
  press(dialog.getId('cancel'));
  await settle();
  dialog.open();
  await platform.flush();
  expect(dialog.getItems().map((item) => item.getSelected())).toEqual([true, false, false]);
});

it('opens a select dialog for the next room with those who are there, and not with those of a former search', async () => {
  const model = new JSONModel({ shown: 'A', rows: entries('One', 'Two', 'Three') });
  // Read again at the end, after confirm has written rooms through the contexts, so this has to be
  // the array that the model itself holds.
  const rows: { room?: string }[] = model.getProperty('/rows');
  const dialog = new SelectDialog({
    multiSelect: true,
    models: model,
    items: {
      path: '/rows',
      template: new StandardListItem({ title: '{text}', selected: '{= ${room} === ${/shown} }' }),
    },
    liveChange: (event) => {
      const { value, itemsBinding } = event.getParameters();
      itemsBinding.filter(new Filter('text', 'Contains', value));
    },
    // The expression behind the ticks compares two values and cannot be written, so the choice is
    // saved here, as the room of each selected row.
    confirm: (event) => {
      for (const context of event.getParameter('selectedContexts')) {
        context.setProperty('room', model.getProperty('/shown'));
      }
    },
  });
  const close = async (button: string) => {
    press(dialog.getId(button));
    await settle();
  };
  const openFor = async (room: string) => {
    model.setProperty('/shown', room);
    dialog.open();
    await flush();
    return dialog.getItems().map((item) => item.getSelected());
  };
  own(dialog);
  expect(await openFor('A')).toEqual([false, false, false]);
  // Each search shows one row, and "One" is out of view when "ok" is pressed. Both must still be
  // among the selected contexts, or the first room would stay undefined.
  for (const text of ['One', 'Two']) {
    type(text);
    await flush();
    press(dialog.getItems()[0]);
  }
  await close('ok');
  // The cancelled round comes first, so the second opening also proves that its tick has gone. In
  // both, the rows ticked for room A must start without one. The last row gets room B from the
  // second round alone.
  for (const button of ['cancel', 'ok']) {
    expect(await openFor('B')).toEqual([false, false, false]);
    press(dialog.getItems()[2]);
    await close(button);
  }
  expect(rows.map(({ room }) => room)).toEqual(['A', 'A', 'B']);
  expect(await openFor('A')).toEqual([true, true, false]);
});

it('opens a select dialog with the entries that fit the text in its field', async () => {
  const dialog = new SelectDialog({
    models: new JSONModel(entries('One', 'Two')),
    items: { path: '/', template: new StandardListItem({ title: '{text}' }) },
  });
  dialog.attachSearch((event) => {
    const { value, itemsBinding } = event.getParameters();
    itemsBinding.filter(new Filter('text', 'Contains', value));
  });
  const shown: string[] = [];
  own(dialog);
  // After "Tw", both an empty text and none at all have to show the full list, so the filter of
  // the former opening must not linger.
  for (const text of ['Tw', '', undefined]) {
    dialog.open(text);
    await flush();
    shown.push(textsOf('[role="dialog"] li').join());
    press(dialog.getId('cancel'));
    await settle();
  }
  expect(shown).toEqual(['Two', 'One,Two', 'One,Two']);
});

it('confirms a select dialog by Enter on the entry that is selected already', async () => {
  const dialog = own(new SelectDialog({ items: new StandardListItem({ selected: true }) })).open();
  const log = listen(dialog, 'confirm');
  await flush();
  // Enter changes no selection here, as the entry is selected from the start. A dialog that waited
  // for a selection change would neither confirm nor close.
  key('ENTER', dialog.getItems()[0]);
  // who goes on in the form at once saves the choice, too
  expect(log).toEqual(['confirm']);
  await settle();
  // The closing that follows must not confirm a second time.
  expect(log).toEqual(['confirm']);
});

it('searches for a name that is typed as soon as a select dialog is open, and picks nothing', async () => {
  const items = ['Ibuprofen 5', 'Ketonazol 10'].map((title) => new StandardListItem({ title }));
  const dialog = own(new SelectDialog({ items })).open();
  // Listening for confirm as well makes its absence count: neither the space within "k 1", which
  // lists use for selecting, nor the Enter after it may pick an entry.
  const log = listen(dialog, 'liveChange', 'confirm');
  await flush();
  items[0].focus();
  type('k 1');
  key('ENTER');
  // and, after ticking something, for the next one
  items[0].focus();
  type('ib');
  await settle();
  // Three characters give three lines, the second of them for the space, which shows as "k" again.
  // After the focus has been on an entry, "ib" starts a new search instead of adding to "k 1".
  expect(log).toEqual([
    'liveChange k',
    'liveChange k',
    'liveChange k 1',
    'liveChange i',
    'liveChange ib',
  ]);
});

it('searches for the first letters, too, where a select dialog is still opening', async () => {
  const dialog = own(new SelectDialog({ items: new StandardListItem() })).open();
  const log = listen(dialog, 'liveChange');
  // Typed before the first flush, while the dialog has not finished opening. The second line of
  // the log shows that this letter is kept and that the next one follows it.
  type('k');
  await flush();
  type('e');
  expect(log).toEqual(['liveChange k', 'liveChange ke']);
});

it('picks no former entry of a select dialog while the next ones are read', async () => {
  const dialog = own(new SelectDialog({ items: new StandardListItem() })).open();
  const log = listen(dialog, 'confirm');
  await flush();
  dialog.getItems()[0].focus();
  // The same Enter is sent twice, and only the busy state differs. The marker after each round
  // shows which of them confirmed: nothing stands before "busy: true".
  for (const isBusy of [true, false]) {
    dialog._getList().setBusy(isBusy, 'listUl');
    key('ENTER');
    await settle();
    log.push(`busy: ${isBusy}`);
  }
  expect(log).toEqual(['busy: true', 'confirm', 'busy: false']);
});

describe('breadcrumbs', () => {
  /** Each entry is 100 pixels wide. */
  function showTrail(width: number, first: Link) {
    // Replaces the measuring for all elements: the nav gets the width under test and everything
    // else 100, so the sums of the rows below can be worked out by hand. The fourth link is
    // invisible and must not be counted.
    vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(function (
      this: Element,
    ) {
      return new DOMRect(0, 0, this.matches('nav') ? width : 100, 10);
    });
    const links = [
      first,
      new Link({ text: 'B' }),
      new Link({ text: 'C' }),
      new Link({ visible: false }),
    ];
    return show(new Breadcrumbs({ links, currentLocationText: 'D' }));
  }

  // Three links and the location need 400, which just fits. At 350 the select takes 100, which
  // leaves room for C and D: 300, while B would make it 400. At 50 just the location stays. A
  // width of 0 hides nothing. The label counts the links in view and the location, but not the
  // select.
  it.each([
    [0, ['A', 'B', 'C'], 'D 4 of 4'],
    [400, ['A', 'B', 'C'], 'D 4 of 4'],
    [350, ['C'], 'D 2 of 2'],
    [50, [], 'D 1 of 1'],
  ])('that are %d wide show the links %s', async (width, texts, label) => {
    const trail = await showTrail(width, new Link({ text: 'A' }));
    await settle();
    expect(textsOf('nav a')).toEqual(texts);
    expect(trail.getCurrentLocation().getDomRef()!.getAttribute('aria-label')).toBe(label);
  });

  it.each([
    ['https://a.example/', false, 1],
    ['https://a.example/', true, 0],
    ['#', false, 0],
  ])('follow %s from the select (prevented: %s) %d times', async (href, isPrevented, count) => {
    // Stands in for the real window, so the number of calls tells whether the link was followed.
    // The press event has to come once in each row, as it is what gives the application its chance
    // to prevent that.
    const open = vi.spyOn(window, 'open').mockReturnValue(null);
    const onPress = vi.fn((event) => isPrevented && event.preventDefault());
    // At 350, A is among the links that have moved into the select, so it can be reached only
    // there.
    const trail = await showTrail(
      350,
      new Link({ text: 'A', href, target: '_blank', press: onPress }),
    );
    await settle();
    const select = trail.getAggregation('_select')!;
    press(select);
    await settle();
    press(select.getItems()[1]);
    await settle();
    expect([onPress.mock.calls.length, open.mock.calls.length]).toEqual([1, count]);
  });

  it('lead nowhere when the user leaves the open select', async () => {
    const link = new Link({ text: 'A' });
    const log = listen(link, 'press');
    const trail = await showTrail(350, link);
    await settle();
    press(trail.getAggregation('_select'));
    await settle();
    // End moves to another entry of the open select without confirming it. Leaving then closes the
    // list, and that alone must not count as a press of the link.
    key('END');
    await leave();
    expect(log).toEqual([]);
  });
});
