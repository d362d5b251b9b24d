/** What a card tells of forms that its server has refused, while their user goes on to other records. */
import { beforeEach, expect, it } from 'vitest';
import type { NativeApp } from '../../tools/NativeApp.ts';
import { PLATFORMS, startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const HOST = 'https://notes.example';
/**
 * Expected while the refused form itself is on display. EARLIER is expected once another record,
 * another card or an emptied form has taken its place.
 */
const OWN = 'Your entries could not be sent. Please try again.';
const EARLIER = 'Earlier entries could not be sent. Please go back to them and try again.';

/** A child card in which the user writes of the record that opens it. */
const NOTE_OF_RECORD = {
  type: 'Object',
  configuration: {
    parameters: { id: {} },
    actionHandlers: { submit: { url: `${HOST}/{{parameters.id}}` } },
  },
  content: { groups: [{ items: [{ id: 'note', type: 'Input' }] }] },
  footer: { actionsStrip: [{ text: 'Save', actions: [{ type: 'Submit' }] }] },
};

let app: NativeApp;
let logged: string[];
/**
 * Ids whose POST is answered with 503. The handlers read this variable, missing and notes at each
 * request, so a test steers the server by assigning to them at any time, even after the card was
 * loaded.
 */
let refused: string[];
let missing: string[];
let notes: Record<string, string>;

const card = () => app.manifestOf('a')!['kaw.card'];
/**
 * Gives undefined when the card has no strip, which is how the tests state that nothing is told.
 */
const told = () => card().messageStrip?.text;
const note = () => card().content.groups[0].items[0].value;
const type = (value: string) => app.call('updateForm', 'a', 'note', { value });
const pick = (key: string) => app.call('setFilterValue', 'a', 'of', key);
const save = () => app.call('performAction', 'a', '/kaw.card/footer/actionsStrip/0');

beforeEach(async () => {
  ({ app, logged } = await startApp(dist, PLATFORMS[0]));
  refused = [];
  missing = [];
  notes = { A: 'old A', B: 'old B', C: 'old C' };
  for (const id of Object.keys(notes)) {
    app.platform.network.answerAll({
      [`${HOST}/${id}`]: () =>
        missing.includes(id) ? { status: 503 } : { json: { id, note: notes[id] } },
      [`POST ${HOST}/${id}`]: ({ body }) => {
        if (refused.includes(id)) {
          return { status: 503 };
        }
        // The body is form-encoded bytes, so "note=mine+B" is stored as "mine B". This line is
        // reached only when the id is not refused, so a refused form leaves the old note in place.
        notes[id] = new URLSearchParams(new TextDecoder().decode(body as Uint8Array)).get('note')!;
        return { json: {} };
      },
    });
  }
  // Loading and sending share this address, which follows the filter: with "B" picked, the record
  // is read from the path /B and the form goes there too. Changing the filter thus changes the
  // record under the form.
  const url = `${HOST}/{filters>/of/value}`;
  const items = Object.keys(notes).map((key) => ({ key }));
  await app.call('refreshCard', 'a', {
    'kaw.app': { id: 'test.refused' },
    'kaw.card': {
      type: 'Object',
      configuration: {
        filters: { of: { type: 'Select', value: 'A', items } },
        actionHandlers: { submit: { url } },
      },
      data: { request: { url } },
      content: { groups: [{ items: [{ id: 'note', type: 'Input', value: '{note}' }] }] },
      footer: {
        actionsStrip: [
          { text: 'Save', actions: [{ type: 'Submit' }] },
          { text: 'Save and close', actions: [{ type: 'Submit' }, { type: 'HideCard' }] },
        ],
      },
    },
  });
});

it('a refused form is told of until it is sent again, whatever is saved meanwhile', async () => {
  refused = ['A'];
  await type('mine A');
  // Not awaited, so that the filter moves on to B right behind the press, before the test has
  // waited for the refusal of A.
  app.platform.call('performAction', 'a', '/kaw.card/footer/actionsStrip/0');
  await pick('B');
  expect([note(), told()]).toEqual(['old B', EARLIER]);

  await type('mine B');
  await save();
  expect([notes, told()]).toEqual([{ A: 'old A', B: 'mine B', C: 'old C' }, EARLIER]);

  // Going back brings the typed "mine A" and not the "old A" of the server, and the text changes
  // from the one for earlier entries to the form's own.
  await pick('A');
  expect([note(), told()]).toEqual(['mine A', OWN]);
  await pick('C');
  expect([note(), told()]).toEqual(['old C', EARLIER]);

  await pick('A');
  refused = [];
  await save();
  expect([notes.A, told()]).toEqual(['mine A', undefined]);
  logged.length = 0;
});

it('a refused form is told of no more once its user has taken back what was typed', async () => {
  refused = ['A'];
  await type('mine A');
  await save();
  // This is the note that the server holds, so the form has nothing left to send. The strip has to
  // go without another press.
  await type('old A');
  expect(told()).toBe(undefined);

  await pick('B');
  await pick('A');
  expect([note(), told()]).toEqual(['old A', undefined]);
  logged.length = 0;
});

it('a refused order is told of no more once it is sent for another customer', async () => {
  const order = { id: 1, customer: { id: '7' } };
  app.platform.network.answerAll({
    [`${HOST}/order`]: { json: order },
    // The key of the chosen customer ends the body: "=7" is refused with 400, while "=8" is taken.
    [`POST ${HOST}/order`]: ({ body }) => {
      const text = new TextDecoder().decode(body as Uint8Array);
      return text.endsWith('=7') ? { status: 400 } : { json: {} };
    },
  });
  const url = `${HOST}/order`;
  const customers = ['7', '8'].map((key) => ({ key, title: key }));
  const who = { id: 'who', type: 'ComboBox', selectedKey: '{/customer/id}', items: customers };
  await app.call('refreshCard', 'a', {
    'kaw.app': { id: 'test.refused.order' },
    'kaw.card': {
      type: 'Object',
      configuration: { actionHandlers: { submit: { url, parameters: { of: '{form>/who/key}' } } } },
      data: { request: { url } },
      content: { groups: [{ items: [who] }] },
      footer: { actionsStrip: [{ text: 'Save', actions: [{ type: 'Submit' }] }] },
    },
  });
  await save();
  expect(told()).toBe(OWN);
  // The order stays the same and only its customer changes, so the second sending must settle the
  // first although its parameters differ.
  await app.call('updateForm', 'a', 'who', { key: '8' });
  await save();
  expect(told()).toBe(undefined);
  logged.length = 0;
});

it('a press where the form has failed to come leaves nothing to be told of at other records', async () => {
  missing = ['B'];
  await pick('B');
  // The request for B was answered with 503, so there is no note on display that could be kept.
  // The strip may tell of the press at B, but must not turn into the text for earlier entries at
  // C.
  await save();
  expect(told()).toBe(OWN);
  missing = [];
  await pick('C');
  expect([note(), told()]).toEqual(['old C', undefined]);

  await pick('B');
  expect([note(), told()]).toEqual(['old B', undefined]);
  logged.length = 0;
});

it('a form is told of that was held back for a choice whose entries had yet to come', async () => {
  app.platform.network.answer(`${HOST}/times`, ({ url }) => {
    // Only "Ann" has an entry to choose. As the request depends on the field "who", the entries
    // for the time are asked for anew once the name is typed.
    return { json: url.endsWith('=Ann') ? [{ id: '08:30' }] : [] };
  });
  const times = { path: 'times>/', template: { key: '{times>id}', title: '{times>id}' } };
  // With this rule "08:30" is valid only when it is among the entries that have come.
  const validations = [{ restrictToPredefinedOptions: true }];
  const request = { url: `${HOST}/times`, parameters: { of: '{form>/who}' } };
  const items = [
    { id: 'who', type: 'Input' },
    { id: 'time', type: 'ComboBox', item: times, validations },
  ];
  await app.call('refreshCard', 'a', {
    'kaw.app': { id: 'test.refused.time' },
    'kaw.card': {
      type: 'Object',
      configuration: { actionHandlers: { submit: { url: `${HOST}/A` } } },
      data: { name: 'times', request },
      content: { groups: [{ items }] },
      footer: { actionsStrip: [{ text: 'Save', actions: [{ type: 'Submit' }] }] },
    },
  });
  // Neither of these calls is awaited, so Save is pressed before the test has waited for the
  // entries for Ann. The form is held back with no message at the time field, and only the strip
  // tells of it.
  app.platform.call('updateForm', 'a', 'who', { value: 'Ann' });
  app.platform.call('updateForm', 'a', 'time', { value: '08:30' });
  await save();
  expect([card().content.groups[0].items[1].messageText, told()]).toEqual([undefined, OWN]);

  await save();
  expect(told()).toBe(undefined);
});

it('a refused form is told of also after a press that came before its record was back', async () => {
  refused = ['A'];
  await type('mine A');
  await save();
  await pick('B');
  // Not awaited: Save is pressed while record A is still on its way. The typed text and the form's
  // own message must both survive that press.
  app.platform.call('setFilterValue', 'a', 'of', 'A');
  await save();
  expect([note(), told()]).toEqual(['mine A', OWN]);
  await pick('C');
  expect([note(), told()]).toEqual(['old C', EARLIER]);
  logged.length = 0;
});

it('"Save and close" leaves a card open that holds a refused form, until its user lets go of that', async () => {
  const saveAndClose = () => app.call('performAction', 'a', '/kaw.card/footer/actionsStrip/1');
  const closed = () => app.received('hideCard').length;
  refused = ['A'];
  await type('mine A');
  await save();
  // for more room: the text is still to be sent
  await app.call('hideMessage', 'a');
  await pick('B');
  await type('mine B');
  // Pressed twice, since a second press must not count as consent: B is stored, but the card stays
  // open for the sake of A.
  await saveAndClose();
  await saveAndClose();
  expect([notes.B, closed(), told()]).toEqual(['mine B', 0, EARLIER]);

  // its record may be gone for good
  await app.call('hideMessage', 'a');
  // This time the closed message was the one about earlier entries. That lets go of A, unlike the
  // hideMessage above, which came while A itself was on display.
  await saveAndClose();
  expect(closed()).toBe(1);
  logged.length = 0;
});

it('a refused form of a child card is told of until it is sent again, whatever is sent from others', async () => {
  // Two addresses with the same card, so that one record can be opened in two forms that differ
  // only in where they come from.
  const manifests = [`${HOST}/refill`, `${HOST}/repair`];
  for (const url of manifests) {
    app.platform.network.answer(url, {
      json: {
        'kaw.app': { id: 'test.refused.child' },
        'kaw.card': NOTE_OF_RECORD,
      },
    });
  }
  const parameters = { id: '{id}', level: '{filters>/level/value}' };
  const actionsStrip = manifests.map((manifest) => ({
    text: manifest,
    actions: [{ type: 'ShowCard', parameters: { manifest, parameters } }],
  }));
  await app.call('refreshCard', 'a', {
    'kaw.app': { id: 'test.refused.list' },
    'kaw.card': {
      type: 'List',
      configuration: { filters: { level: { type: 'Search', value: 'high' } } },
      data: { json: [{ id: 'A' }, { id: 'B' }] },
      content: { item: { title: '{id}', actionsStrip } },
    },
  });
  const sendAndClose = async (row: number, kind: number) => {
    const path = `/kaw.card/content/groups/0/items/${row}/actionsStrip/${kind}`;
    await app.call('performAction', 'a', path);
    const { cardId } = app.received('showCard').at(-1)!;
    await app.call('updateForm', cardId, 'note', { value: `mine ${row}` });
    // Not awaited, so that the child card is destroyed before the test has waited for an answer.
    // What comes of it can then be seen only in the list, which told reads.
    app.platform.call('performAction', cardId, '/kaw.card/footer/actionsStrip/0');
    await app.call('destroyCard', cardId);
    return told();
  };

  refused = ['A'];
  expect(await sendAndClose(0, 0)).toBe(EARLIER);
  // Row 1 is taken but is another record, and row 0 sent by the second manifest is another form:
  // neither settles the refusal of A.
  expect(await sendAndClose(1, 0)).toBe(EARLIER);
  refused = [];
  expect(await sendAndClose(0, 1)).toBe(EARLIER);

  // The parameters of the form now differ in their level, yet it counts as the same form for A,
  // and its success ends the message.
  await app.call('setFilterValue', 'a', 'level', 'low');
  expect(await sendAndClose(0, 0)).toBe(undefined);
  expect(notes).toMatchObject({ A: 'mine 0', B: 'mine 1' });
  logged.length = 0;
});

it('a refused form that asks for its record by a choice is told of at the next one, with news beside it', async () => {
  app.platform.network.answerAll({
    [`${HOST}/A/S`]: { json: { id: 'A' } },
    [`${HOST}/B/S`]: { json: { id: 'B' } },
    [`${HOST}/news`]: { json: { id: 7, title: 'News' } },
  });
  const url = `${HOST}/{filters>/of/value}`;
  const items = [
    { id: 'note', type: 'Input' },
    { id: 'size', type: 'ComboBox', selectedKey: 'S', items: [{ key: 'S', title: 'Small' }] },
    { value: '{news>/title}' },
  ];
  // The news with its id 7 stands beside A and B alike. It must not make the two pass for one
  // record.
  await app.call('refreshCard', 'a', {
    'kaw.app': { id: 'test.refused' },
    'kaw.card': {
      type: 'Object',
      configuration: {
        filters: { of: { type: 'Select', value: 'A', items: [{ key: 'A' }, { key: 'B' }] } },
        actionHandlers: { submit: { url, parameters: { note: '{form>/note}' } } },
      },
      header: { data: { name: 'news', request: { url: `${HOST}/news` } } },
      content: { data: { request: { url: `${url}/{form>/size/key}` } }, groups: [{ items }] },
      footer: { actionsStrip: [{ text: 'Save', actions: [{ type: 'Submit' }] }] },
    },
  });
  refused = ['A'];
  await type('mine A');
  await save();
  expect(told()).toBe(OWN);

  await pick('B');
  await type('mine B');
  await save();
  expect([notes.B, told()]).toEqual(['mine B', EARLIER]);
  logged.length = 0;
});

it('a form that is refused while its opener is loaded anew is told of once that can be shown', async () => {
  const files = `${HOST}/files`;
  let isOffline = false;
  const serve = (file: string, card: object) =>
    app.platform.network.answer(`${files}/${file}`, () =>
      isOffline
        ? { status: 503 }
        : { json: { 'kaw.app': { id: `test.${file}` }, 'kaw.card': card } },
    );
  serve('visit', NOTE_OF_RECORD);
  const parameters = { manifest: `${files}/visit`, parameters: { id: '{id}' } };
  serve('orchards', {
    type: 'List',
    data: { json: [{ id: 'A' }] },
    content: { item: { title: '{id}', actions: [{ type: 'ShowCard', parameters }] } },
  });
  const refresh = () => app.call('refreshCard', 'a', `${files}/orchards`);

  await refresh();
  await app.call('performAction', 'a', '/kaw.card/content/groups/0/items/0');
  const { cardId } = app.received('showCard').at(-1)!;
  await app.call('updateForm', cardId, 'note', { value: 'mine A' });

  // in a dead spot
  isOffline = true;
  refused = ['A'];
  // Neither call is awaited, so the refusal can fall into the time in which the opener is loaded
  // anew.
  app.platform.call('performAction', cardId, '/kaw.card/footer/actionsStrip/0');
  app.platform.call('destroyCard', cardId);
  // The list cannot be loaded and gives way to a message card. The refusal has to outlast it until
  // a later refresh brings the list back.
  await refresh();
  expect(card().type).toBe('Message');

  isOffline = false;
  await refresh();
  expect(told()).toBe(EARLIER);
  logged.length = 0;
});

it.each([
  ['by itself', {}],
  ['for a table', { id: 'table 5' }],
])('a refused entry %s is told of behind the next one until that is closed', async (_, json) => {
  const orders: string[] = [];
  const manifest = {
    'kaw.app': { id: 'test.orders' },
    'kaw.card': {
      type: 'Object',
      configuration: { actionHandlers: { submit: { url: `${HOST}/orders` } } },
      data: { json },
      content: { groups: [{ items: [{ id: 'note', type: 'Input' }] }] },
      footer: { actionsStrip: [{ text: 'Order', actions: [{ type: 'Submit' }] }] },
    },
  };
  app.platform.network.answer(`POST ${HOST}/orders`, ({ body }) => {
    const order = new URLSearchParams(new TextDecoder().decode(body as Uint8Array)).get('note')!;
    // The next order is typed and sent from within the handler for the first, hence before the
    // refusal of "12 soups" is returned.
    if (order === '12 soups') {
      // on a slow link
      app.platform.call('updateForm', 'a', 'note', { value: '8 pastas' });
      app.platform.call('performAction', 'a', '/kaw.card/footer/actionsStrip/0');
      return { status: 503 };
    }
    orders.push(order);
    // an order that is taken empties the form
    app.platform.call('refreshCard', 'a', manifest);
    return { json: {} };
  });
  await app.call('refreshCard', 'a', manifest);
  await type('12 soups');
  await save();
  expect([orders, told()]).toEqual([['8 pastas'], EARLIER]);

  await app.call('hideMessage', 'a');
  await type('3 teas');
  await save();
  expect([orders, told()]).toEqual([['8 pastas', '3 teas'], undefined]);
  logged.length = 0;
});

it('a refusal that comes just as its user leaves the form is told of by the card below', async () => {
  app.platform.network.answer(`${HOST}/visit`, {
    json: { 'kaw.app': { id: 'test.visit' }, 'kaw.card': NOTE_OF_RECORD },
  });
  const parameters = { manifest: `${HOST}/visit`, parameters: { id: '{id}' } };
  await app.call('refreshCard', 'a', {
    'kaw.app': { id: 'test.refused.list' },
    'kaw.card': {
      type: 'List',
      data: { json: [{ id: 'A' }, { id: 'B' }] },
      content: { item: { title: '{id}', actions: [{ type: 'ShowCard', parameters }] } },
    },
  });
  refused = ['A', 'B'];
  const leaveAfter = async (row: number, time: number) => {
    await app.call('performAction', 'a', `/kaw.card/content/groups/0/items/${row}`);
    const { cardId } = app.received('showCard').at(-1)!;
    await app.call('updateForm', cardId, 'note', { value: 'mine' });
    await app.call('performAction', cardId, '/kaw.card/footer/actionsStrip/0');
    // The time between the refusal and leaving decides: after 5000 ms the user counts as having
    // read it and nothing is told below, after 100 ms the list tells of it.
    await app.platform.clock.advance(time);
    await app.call('destroyCard', cardId);
    return told();
  };
  // who has read it gives up
  expect(await leaveAfter(0, 5000)).toBe(undefined);
  expect(await leaveAfter(1, 100)).toBe(EARLIER);

  // who has opened the form again by then hears nothing of it there, and writes the next note
  const open = () => app.platform.call('performAction', 'a', '/kaw.card/content/groups/0/items/1');
  const write = async (value: string) => {
    // An open that was not awaited needs this flush, or at(-1) would still find the card before
    // it.
    await app.platform.flush();
    const { cardId } = app.received('showCard').at(-1)!;
    await app.call('updateForm', cardId, 'note', { value });
    app.platform.call('performAction', cardId, '/kaw.card/footer/actionsStrip/0');
    return cardId;
  };
  open();
  app.platform.call('destroyCard', await write('first'));
  open();
  await app.platform.flush();
  // Emptied only after the flush, so that "first" is still refused. "second" is then stored, but
  // does not end the message about "first".
  refused = [];
  await write('second');
  await app.platform.flush();
  expect([notes.B, told()]).toEqual(['second', EARLIER]);
  logged.length = 0;
});
