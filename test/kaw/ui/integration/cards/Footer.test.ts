/*
 * Renders integration cards and checks their footer: when it appears, the close button of child
 * cards, the paginator's Show More button, and a form's Send action, both in the card and in the
 * copy that opens in a dialog. The helpers at the top build the forms, open that copy and press
 * buttons by their text. A test then compares the resolved manifest, the item values or the card's
 * message with what it expects. The network answers are fakes, and each has to be registered
 * before the load or press that asks for it. Loading, rendering and sending are asynchronous, so
 * tests flush or wait between a step and its check.
 */
import { expect, it, vi } from 'vitest';
import type { Button } from '../../../../../src/kaw/m/Button.ts';
import type { Dialog } from '../../../../../src/kaw/m/Dialog.ts';
import type { ObjectSection } from '../../../../../src/kaw/ui/integration/cards/object/sections.ts';
import { Extension } from '../../../../../src/kaw/ui/integration/Extension.ts';
import type { CardSection } from '../../../../../src/kaw/ui/integration/manifest.ts';
import type { Card } from '../../../../../src/kaw/ui/integration/widgets/Card.ts';
import { key, press, type } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';
import { BASE, entries, manifestOf, moduleOf, place, resolved, show } from '../widgets/cards.ts';
import { itemsOf, showItems } from './objectCards.ts';

const closeButton = (visible: boolean) => ({ closeButton: { visible } });
/**
 * Reads a private aggregation, so the card must have a footer. The button control exists even
 * while it is not rendered; whether it shows is told by its DOM reference.
 */
const showMoreOf = (card: Card) => card.getCardFooter()!.getAggregation('_showMore')!;

/**
 * Shows a form with two inputs that loads from "visit" and posts to "save". The JSON header
 * matters to tests that parse the posted body.
 */
function showVisit(): Promise<Card> {
  const headers = { 'Content-Type': 'application/json' };
  // The id doubles as the name of the bound field: "note" gives the value "{note}", so the input
  // starts with the note of the loaded record.
  const items = ['note', 'by'].map((id) => ({ id, type: 'Input' as const, value: `{${id}}` }));
  return showItems(items, {
    configuration: { actionHandlers: { submit: { url: 'save', headers } } },
    data: { request: { url: 'visit' } },
    footer: { actionsStrip: [{ text: 'Send', actions: [{ type: 'Submit' }] }] },
  });
}

/** Each visit is read from where it is saved. */
function showPickedVisit(): Promise<Card> {
  // One address serves both the load and the save. With the filter at 1 the form reads from and
  // posts to "1"; setting the filter to 2 moves both to "2".
  const url = '{filters>/visit/value}';
  return showItems([{ id: 'note', type: 'Input', value: '{note}' }], {
    configuration: {
      filters: { visit: { type: 'Search', value: '1' } },
      actionHandlers: { submit: { url } },
    },
    data: { request: { url } },
    footer: { actionsStrip: [{ text: 'Send', actions: [{ type: 'Submit' }] }] },
  });
}

/**
 * Opens the card's full view and returns the card inside the dialog. Show More is switched on by
 * hand, so the card need not really overflow.
 */
async function openInFull(card: Card): Promise<Card> {
  card.getCardFooter()!.setShowMoreButton(true);
  // The button has to be rendered before it can be pressed, and the flush after the press gives
  // the dialog and its copy time to load.
  await platform.flush();
  press(showMoreOf(card));
  await platform.flush();
  // Takes the first dependent, so the card must not have gained another one before the dialog.
  const [dialog] = card.getDependents() as [Dialog];
  const [copy] = dialog.getContent() as [Card];
  return copy;
}

/**
 * Compares the whole text, so "Send" does not match a button with a longer caption.
 */
function pressButton(card: Card, text: string): void {
  const buttons = [...card.getDomRef()!.querySelectorAll('button')];
  press(buttons.find(({ textContent }) => textContent === text));
}

function pressSend(card: Card): void {
  pressButton(card, 'Send');
}

/**
 * Returns once the request and an immediate answer have been worked through. Tests that must act
 * while a save is still open call pressSend and wait by themselves.
 */
async function sendFrom(card: Card): Promise<void> {
  pressSend(card);
  await platform.flush();
}

it.each([undefined, closeButton(false)])(
  'is left out of a root card whose section is %j',
  async (footer) => {
    expect((await show(manifestOf({ footer }))).getCardFooter()).toBeNull();
  },
);

// A child card gets a close button by default. Switching it off in the header counts as well, but
// a setting in the footer wins over the header, as the last row shows.
it.each<[CardSection, boolean]>([
  [{}, true],
  [{ footer: closeButton(false) }, false],
  [{ header: closeButton(false) }, false],
  [{ header: closeButton(false), footer: closeButton(true) }, true],
])('closes a child card with %j: %s', async (section, hasButton) => {
  const opener = await show(manifestOf({}));
  const child = place(opener._createChildCard({ manifest: manifestOf(section) }));
  await platform.flush();
  expect(resolved(child).footer?.closeButton).toEqual(
    hasButton ? { visible: true, text: 'Close', actions: [{ type: 'HideCard' }] } : undefined,
  );

  // With no other action in the footer, the first focusable item is the close button. Where there
  // is none, nothing is pressed and the child must survive, so hasButton answers both checks.
  const button = child.getCardFooter()?.getFirstFocusableItem();
  if (button) {
    press(button);
  }
  expect(child.isDestroyed()).toBe(hasButton);
});

it('enables an action that depends on data once that is there, and others at once', async () => {
  // Each load replaces this with its own resolver. The fixed card is shown first and the bound one
  // second, so the later call delivers to the bound card, while the data of the fixed one stays
  // pending.
  let deliver = (_data: object) => {};
  class Slow extends Extension {
    load = () => new Promise((resolve) => (deliver = resolve));
  }
  const showWith = (id: string) =>
    show(
      manifestOf({
        extension: moduleOf(Slow),
        data: { extension: { method: 'load' } },
        footer: {
          actionsStrip: [{ text: 'Open', actions: [{ type: 'Custom', parameters: { id } }] }],
        },
      }),
    );
  // The strip has one item, so index 0 is the Open button.
  const isEnabled = (card: Card) =>
    (card.getCardFooter()!.getActionsStrip()!.getItems()[0] as Button).getEnabled();
  const [fixed, bound] = [await showWith('7'), await showWith('{/id}')];
  expect([isEnabled(fixed), isEnabled(bound)]).toEqual([true, false]);

  // The delivered id itself looks like a binding. It has to arrive in the resolved manifest as
  // that text and must not be resolved a second time.
  deliver({ id: '{/x}' });
  await platform.flush();
  expect(isEnabled(bound)).toBe(true);
  expect(resolved(bound).footer).toEqual({
    actionsStrip: [{ text: 'Open', actions: [{ type: 'Custom', parameters: { id: '{/x}' } }] }],
  });
});

// Three entries at two per page make two pages, so there is more to show; at three per page they
// fit on one and the button is not rendered.
it.each([
  [2, true, 2],
  [3, false, 1],
])('offers more than a page of %d out of three: %s', async (pageSize, hasMore, pageCount) => {
  const data = { json: entries('a', 'b', 'c') };
  const card = await show(manifestOf({ data, footer: { paginator: { pageSize } } }));
  expect(!!showMoreOf(card).getDomRef()).toBe(hasMore);
  expect(resolved(card).footer).toEqual({
    paginator: { pageSize, pageCount, totalCount: 3, pageIndex: 0 },
  });
});

// The data says the footer is visible, yet it is empty. It must hide by its style class and not by
// writing false through the two-way binding into "/shown".
it('hides itself while it has nothing to show, and leaves the data alone', async () => {
  const manifest = manifestOf({ data: { json: { shown: true } }, footer: { visible: '{/shown}' } });
  const card = await show(manifest, { overflow: 'ShowMore' });
  // Collects just the class names that contain "Footer", so that other classes of the card do not
  // matter.
  const classes = () => card.getDomRef()?.className.match(/\w*Footer\w*/g);
  expect([classes(), card.getModel()?.getProperty('/shown')]).toEqual([
    ['kawUiIntCardFooterInvisible'],
    true,
  ]);

  card.getCardFooter()!.setShowMoreButton(true);
  await platform.flush();
  expect([classes(), showMoreOf(card).getDomRef()?.textContent]).toEqual([
    ['kawUiIntCardWithFooter'],
    'Show More',
  ]);
});

it('has its card follow when data hides it', async () => {
  const manifest = manifestOf({ data: { json: { shown: true } }, footer: { visible: '{/shown}' } });
  const card = await show(manifest);
  card.getModel()?.setProperty('/shown', false);
  await platform.flush();

  expect(card.getDomRef()?.className).not.toContain('kawUiIntCardWithFooter');
});

// The second press comes before anything is flushed, when the first dialog is still being opened.
// Closing must also lift whatever blocks a second dialog, or the button would work just once.
it('opens one dialog for two quick presses, and another once that has closed', async () => {
  const data = { json: entries('a', 'b', 'c') };
  const card = await show(manifestOf({ data, footer: { paginator: { pageSize: 2 } } }));
  const dialogs = () => card.getDependents().length;

  showMoreOf(card).firePress();
  showMoreOf(card).firePress();
  await platform.flush();
  expect(dialogs()).toBe(1);

  press(document.querySelector('.kawUiIntCardDialog [id$="-closeBtn"]'));
  await platform.flush();
  expect(dialogs()).toBe(0);
  showMoreOf(card).firePress();
  // No flush is needed here, as the dialog becomes a dependent during the press itself.
  expect(dialogs()).toBe(1);
});

it('shows a form in full with what the user has typed into it', async () => {
  const items = ['note', 'by'].map((id) => ({ id, type: 'Input' as const, value: `{${id}}` }));
  const day = { option: 'date', values: ['2027-01-13'] };
  const data = { json: { note: 'Old', by: 'Ann' } };
  let count = 0;
  // Each answer carries a new number in its title, so options that are fetched again differ from
  // those fetched before.
  platform.network.answer(`${BASE}/wards`, () => ({
    json: [{ key: 'n', title: `North (${count++})` }],
  }));
  const ward = {
    type: 'Select' as const,
    value: 'n',
    data: { request: { url: 'wards' } },
    item: { path: '/', template: { key: '{key}', title: '{title}' } },
  };
  const card = await showItems([...items, { id: 'due', type: 'DateRange', value: day }], {
    configuration: { filters: { ward } },
    data,
    footer: { actionsStrip: [{ text: 'Send' }] },
  });
  // The braces are typed text. If the copy took them for a binding, it would show "Mine Ann"
  // instead of "Mine {by}".
  card.setFormValues([{ id: 'note', value: 'Mine {by}' }]);
  await platform.flush();
  // The last input belongs to the date range. "no date" cannot be read as a date, so the copy is
  // expected to keep the former range as its value.
  [...card.getDomRef()!.querySelectorAll('input')].at(-1)!.focus();
  type('no date');
  key('ENTER');
  const copy = await openInFull(card);
  expect(itemsOf(copy)).toMatchObject([{ value: 'Mine {by}' }, { value: 'Ann' }, { value: day }]);
});

// The columns say whether the dialog closes before the save is answered, what the save answers
// (undefined means nothing is sent), the values after a refresh, and the type of the message.
// After a successful save the refreshed record wins, giving "News"; unsent or refused entries
// stay, giving "Bob".
it.each([
  ['closed', false, undefined, ['Ours', 'Bob'], undefined],
  ['closed while it is being saved', true, {}, ['Ours', 'News'], undefined],
  ['closed while it is refused', true, { status: 500 }, ['Ours', 'Bob'], 'Error'],
  ['closed once it was refused', false, { status: 500 }, ['Ours', 'Bob'], 'Error'],
])('takes back what is typed in full when that is %s', async (_, early, answer, later, told) => {
  const json = { note: 'Old', by: 'Ann' };
  platform.network.answerAll({
    [`${BASE}/visit`]: () => ({ json }),
    [`POST ${BASE}/save`]: async () => {
      // Holds back the answer until the dialog is closed. The constant close is declared further
      // down, which works because this handler first runs when the copy is sent.
      await (early && close());
      return answer!;
    },
  });
  const card = await showVisit();
  const values = () => itemsOf(card).map(({ value }) => value);
  card.setFormValues([{ id: 'note', value: 'Mine' }]);
  const copy = await openInFull(card);
  // Closing hands the typed values back: the card goes from "Mine" and "Ann" to "Ours" and "Bob".
  // The record is changed afterwards, so that the refresh below can tell a kept entry from a
  // reloaded one.
  const close = async () => {
    press(copy.getDomRef()!.querySelector('[id$="-closeBtn"]'));
    await vi.waitFor(() => expect(copy.isDestroyed()).toBe(true));
    expect(values()).toEqual(['Ours', 'Bob']);
    Object.assign(json, { note: 'Ours', by: 'News' });
  };
  copy.setFormValues([
    { id: 'note', value: 'Ours' },
    { id: 'by', value: 'Bob' },
  ]);
  // An empty object is truthy, so a successful save is sent too; undefined skips the sending. In
  // the early rows the dialog has already been closed by the handler, so the next line does
  // nothing.
  await (answer && sendFrom(copy));
  await (early || close());
  card.refreshData();
  await platform.flush();
  expect([values(), card.getMessage()?.type]).toEqual([later, told]);
});

it('takes who sends a form that is cut off to the field that holds it back', async () => {
  const validations = [{ required: true }];
  const card = await showItems(
    [
      { id: 'by', type: 'Input', value: 'Ann' },
      { id: 'note', type: 'Input', validations },
    ],
    {
      configuration: { actionHandlers: { submit: { url: `${BASE}/save` } } },
      footer: { actionsStrip: [{ text: 'Send', actions: [{ type: 'Submit' }] }] },
    },
  );
  // Marks the card as cut off by its style class, without needing a real layout.
  card.addStyleClass('kawUiIntCardIsOverflowing');
  await sendFrom(card);
  // The first field is filled and the second is required but empty, so the focus must land on the
  // input at index 1.
  await vi.waitFor(() =>
    expect(document.activeElement).toBe(card.getDomRef()!.querySelectorAll('input')[1]),
  );
});

it('tells below a closed form that it was refused, until it is sent again', async () => {
  const manifest = manifestOf({
    type: 'Object',
    configuration: { actionHandlers: { submit: { url: `${BASE}/save` } } },
    content: { groups: [{ items: [{ id: 'note', type: 'Input' }] }] },
    footer: { actionsStrip: [{ text: 'Send', actions: [{ type: 'Submit' }] }] },
  } as CardSection);
  const opener = await show(manifestOf({}));
  const seen: unknown[] = [];
  const showAbove = (below: Card, child = manifest) =>
    place(below._createChildCard({ manifest: child }));
  // The outer loop decides whether a list card lies between the opener and the form. The inner one
  // sends a refused form first and an accepted one after it, so that the success has a former
  // error to clear.
  for (const closesList of [false, true]) {
    for (const status of [500, 200]) {
      const list = closesList ? showAbove(opener, manifestOf({})) : undefined;
      const form = showAbove(list ?? opener);
      await platform.flush();
      // Destroys the form, and the list if there is one, before the answer arrives. The message
      // then has to land on the opener, the nearest card still there.
      platform.network.answer(`POST ${BASE}/save`, () => {
        form.destroy();
        list?.destroy();
        return { status, json: {} };
      });
      await sendFrom(form);
      seen.push(opener.getMessage()?.type);
    }
  }
  expect(seen).toEqual(['Error', undefined, 'Error', undefined]);
});

it('has its form follow what is saved in full, as the next press would save the former texts over that', async () => {
  const record = { note: 'Old', by: 'Ann' };
  platform.network.answerAll({
    // Hands out a copy of the record, so a card that changes its loaded data does not change the
    // stored one.
    [`${BASE}/visit`]: () => ({ json: { ...record } }),
    [`POST ${BASE}/save`]: ({ body }) => {
      // Stores what was posted, so the next load returns it.
      Object.assign(record, JSON.parse(new TextDecoder().decode(body as Uint8Array)));
      return { json: {} };
    },
  });
  const card = await showVisit();
  card.setFormValues([{ id: 'note', value: 'Mine' }]);
  const copy = await openInFull(card);
  copy.setFormValues([
    { id: 'note', value: 'Ours' },
    { id: 'by', value: 'Bob' },
  ]);
  await sendFrom(copy);
  // The dialog is still open here. The card must already show "Ours" and "Bob"; had it kept
  // "Mine", its next Send would write that over the record.
  expect([record, itemsOf(card)]).toMatchObject([
    { note: 'Ours', by: 'Bob' },
    [{ value: 'Ours' }, { value: 'Bob' }],
  ]);
});

it('has the card follow what is saved in one that was opened from its full view', async () => {
  const record = { note: 'Old' };
  // Reads the note from the data that the opening action hands over, not from a request of its
  // own.
  const content: ObjectSection = {
    groups: [{ items: [{ id: 'note', type: 'Input', value: '{given>/note}' }] }],
  };
  const child = manifestOf({
    type: 'Object',
    configuration: { actionHandlers: { submit: { url: 'save' } } },
    content,
    footer: { actionsStrip: [{ text: 'Send', actions: [{ type: 'Submit' }] }] },
  });
  platform.network.answerAll({
    [`${BASE}/visit`]: () => ({ json: { ...record } }),
    [`${BASE}/child`]: { json: child },
    // Ignores the body and changes the record itself, so "New" can reach the first card just by
    // loading the visit again.
    [`POST ${BASE}/save`]: () => {
      record.note = 'New';
      return { json: {} };
    },
  });
  const parameters = { manifest: 'child', data: { given: { note: '{/note}' } } };
  const card = await showItems([{ value: '{note}' }], {
    data: { request: { url: 'visit' } },
    footer: { actionsStrip: [{ text: 'Edit', actions: [{ type: 'ShowCard', parameters }] }] },
  });
  const copy = await openInFull(card);
  pressButton(copy, 'Edit');
  await platform.flush();
  // The child was opened from the copy, so its dialog depends on the copy and not on the first
  // card.
  const [dialog] = copy.getDependents() as [Dialog];
  await sendFrom(dialog.getContent()[0] as Card);
  expect(itemsOf(card)).toMatchObject([{ value: 'New' }]);
});

it('keeps what is typed into its form where another record is saved in full', async () => {
  platform.network.answerAll({
    [`${BASE}/1`]: { json: { id: 1, note: 'Old' } },
    [`${BASE}/2`]: { json: { id: 2, note: 'Second' } },
    [`POST ${BASE}/2`]: { json: {} },
  });
  const card = await showPickedVisit();
  card.setFormValues([{ id: 'note', value: 'Mine' }]);
  const copy = await openInFull(card);
  // Moves just the copy to record 2. The save then goes to "2", and the first card, still on
  // record 1, must not take it for a save of its own entries.
  copy.getFilters()[0].setValueFromOutside('2');
  await platform.flush();
  await sendFrom(copy);
  expect([itemsOf(copy), itemsOf(card)]).toMatchObject([
    [{ value: 'Second' }],
    [{ value: 'Mine' }],
  ]);
});

it('sends an order of an extension once, also where a form is saved before it is answered', async () => {
  const orders: ((answer: object) => void)[] = [];
  const save = vi.fn(() => ({ json: {} }));
  platform.network.answerAll({
    [`${BASE}/visit`]: { json: { note: 'Old' } },
    [`POST ${BASE}/save`]: save,
    // Leaves each order open and keeps its resolver, so the number of resolvers is also the number
    // of orders sent.
    [`POST ${BASE}/taxi`]: () => new Promise((resolve) => orders.push(resolve)),
  });
  const card = await showVisit();
  const order = card.request({ url: 'taxi', method: 'POST' });
  await vi.waitFor(() => expect(orders).toHaveLength(1));
  pressSend(card);
  await vi.waitFor(() => expect(save).toHaveBeenCalled());
  // The outbox empties while the order is still unanswered. An order sent again after the save
  // would show up as a second resolver in the last check.
  await vi.waitFor(() => expect(card._outbox.isEmpty).toBe(true));
  orders[0]({ json: { seats: 4 } });
  expect([await order, orders.length]).toEqual([{ seats: 4 }, 1]);
});

it('tells of no form that is still being saved when the next record is awaited and its form pressed', async () => {
  // Collects the open answers in order of request. The waits below make sure that the save of
  // record 1 comes first and the load of record 2 second.
  const answers: ((answer: object) => void)[] = [];
  const answerLater = () => new Promise<object>((resolve) => answers.push(resolve));
  platform.network.answerAll({
    [`${BASE}/1`]: { json: { id: 1, note: 'Old' } },
    [`${BASE}/2`]: answerLater,
    [`POST ${BASE}/1`]: answerLater,
  });
  const card = await showPickedVisit();
  card.setFormValues([{ id: 'note', value: 'Mine' }]);
  pressSend(card);
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  card.getFilters()[0].setValueFromOutside('2');
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  // Pressed while both the first save and the load of the next record are open. The form must end
  // up with record 2, and the message must speak of the entries.
  pressSend(card);

  const [save, load] = answers;
  save!({ json: {} });
  load!({ json: { id: 2, note: 'Second' } });
  await platform.flush();
  expect(itemsOf(card)).toMatchObject([{ value: 'Second' }]);
  expect(card.getMessage()?.text).toMatch(/^Your entries/);
});
