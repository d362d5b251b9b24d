/** What a user has typed and not yet submitted, while the data of the form comes anew or fails. */
import { setImmediate } from 'node:timers/promises';
import { beforeEach, describe, expect, it } from 'vitest';
import type { NativeApp, ReceivedManifest } from '../../tools/NativeApp.ts';
import { PLATFORMS, startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';
import refreshingExtension from '../support/refreshingExtension.ts';

const dist = useBuild();
const HOST = 'https://notes.example';
/**
 * The positions 0 and 1 have to match the order of the buttons in the footer below, because an
 * action is addressed by its path in the manifest.
 */
const [SUBMIT, REFRESH] = [0, 1].map((index) => `/kaw.card/footer/actionsStrip/${index}`);

/** Both ways in which a manifest can name the value of a filter. */
const SPELLINGS = ['{filters>/order/value}', '{{filters.order}}'];
/**
 * The order becomes the last part of the address. With the filter at '1', both spellings lead to
 * /1, and picking '2' makes the card request /2.
 */
const sourceOf = (order: string) => ({ request: { url: `${HOST}/${order}` } });
/**
 * Two places for the data times two spellings give four combinations. Tests that depend on how a
 * filter reaches the data run through them all.
 */
const PLACES = (['content', 'card'] as const).flatMap((place) =>
  SPELLINGS.map((order) => [place, order] as const),
);
/**
 * The order note, size, time, by matters: values() returns the fields in this order, and the
 * expected lists below are compared by position.
 */
const fields = [
  { id: 'note', type: 'Input', value: '{note}' },
  { id: 'size', type: 'ComboBox', selectedKey: '{size}', items: options('S', 'M', 'L') },
  { id: 'time', type: 'Duration', value: '{time}' },
  { id: 'by', type: 'TextArea', value: '{by}' },
];
const footer = {
  actionsStrip: [
    { text: 'Send', actions: [{ type: 'Submit' }] },
    { text: 'Refresh', actions: [{ type: 'Custom' }] },
  ],
};

describe.each(PLATFORMS)('on %s', (name) => {
  let app: NativeApp;
  let logged: string[];

  beforeEach(async () => {
    ({ app, logged } = await startApp(dist, name));
    app.platform.network.answerAll({
      [`${HOST}/Own.js`]: refreshingExtension,
      [`${HOST}/1`]: { json: { note: 'Old', size: 'S', time: 'PT1H', by: 'Ann' } },
      [`POST ${HOST}/save`]: { json: {} },
    });
  });

  const items = (): ReceivedManifest[] => app.manifestOf('a')!['kaw.card'].content.groups[0].items;
  // A ComboBox is read by its key, the other items by their value. The ?? lets an empty key
  // through as it is, where || would fall back to the value.
  const values = () => items().map((item) => item.selectedKey ?? item.value);
  // The call is not awaited, so a test can type while a request or a save is under way. Tests that
  // need the entry settled first await app.call('updateForm') instead. The size is given by its
  // key, the other fields by their value.
  const type = (id: string, value: string) =>
    app.platform.call('updateForm', 'a', id, id === 'size' ? { key: value } : { value });
  const press = (path: string) => app.call('performAction', 'a', path);
  const pick = (order: string) => app.call('setFilterValue', 'a', 'order', order);
  // The bodies come in the order in which they were sent, so at(-1) is the latest save and the
  // length tells how many there were. They are bytes and have to be decoded before they are
  // compared.
  const saved = () =>
    app.platform.network.requests.filter(({ method }) => method === 'POST').map(({ body }) => body);

  // The parts are spread last and replace whole sections. A test that passes its own configuration
  // thus loses the filter, the ward and the JSON header from here and has to repeat what it needs,
  // while the extension and the footer stay unless they are replaced too.
  const openCard = (parts: object) => {
    const section = {
      type: 'Object',
      extension: './Own',
      configuration: {
        parameters: { ward: { value: 'North' } },
        filters: { order: { type: 'Search', value: '1' } },
        actionHandlers: {
          submit: { url: `${HOST}/save`, headers: { 'Content-Type': 'application/json' } },
        },
      },
      footer,
      ...parts,
    };
    const json = { 'kaw.app': { id: 'test.typed' }, 'kaw.card': section };
    app.platform.network.answer(`${HOST}/card`, { json });
    // The card is loaded by its address, not handed over as an object, so that './Own' resolves to
    // the extension that is served beside it.
    return app.call('refreshCard', 'a', `${HOST}/card`);
  };

  /** The data is that of the content, or of the whole card. */
  const open = (place: 'content' | 'card', order = SPELLINGS[0], items: object[] = fields) => {
    const data = sourceOf(order);
    const groups = [{ items }];
    return openCard(
      place === 'card' ? { data, content: { groups } } : { content: { data, groups } },
    );
  };

  /** Answers with the record, after the user has gone on typing. */
  const answerLate = (order: string, json: object) =>
    app.platform.network.answer(`${HOST}/${order}`, () => {
      type('size', 'L');
      type('time', 'PT2H');
      return { json };
    });

  const next = { note: 'New', size: 'M', time: 'PT3H', by: 'Bob' };
  // With the next record, note shows what was typed before the request, size and time what was
  // typed during it, and by, which nobody touched, follows the data to 'Bob'. Where the entries go
  // with their record, the loaded values take all four places.
  const TYPED = ['Mine', 'L', 'PT2H', 'Bob'];
  const LOADED = ['New', 'M', 'PT3H', 'Bob'];

  // The third and fourth columns are added to the record before and after the step. An id decides
  // where there is one, and 1 equals '1'. Without an id, a refresh counts as the same record, but
  // a filter that asks for other data does not.
  it.each([
    ['stays when the same data comes again', REFRESH, {}, {}, TYPED],
    ['stays when its id comes as a text', REFRESH, { id: 1 }, { id: '1' }, TYPED],
    ['goes with its record when another comes', REFRESH, { id: 1 }, { id: 2 }, LOADED],
    ['goes with its entity of a service', REFRESH, entity(1), entity(2), LOADED],
    ['goes when a filter asks for other data', '2', {}, {}, LOADED],
    ['stays when a filter leads to the same record', '2', { id: 1 }, { id: 1 }, TYPED],
  ])('%s', async (_, step, former, later, expected) => {
    for (const [place, order] of PLACES) {
      const first = { note: 'Old', size: 'S', time: 'PT1H', by: 'Ann', ...former };
      // The previous pass has replaced the answer of /1 with a later record, so each pass has to
      // put the first one back before it opens the card.
      app.platform.network.answer(`${HOST}/1`, { json: first });
      await open(place, order);
      await app.call('updateForm', 'a', 'note', { value: 'Mine' });

      answerLate(step === REFRESH ? '1' : step, { ...next, ...later });
      await (step === REFRESH ? press(step) : pick(step));
      // The place and the spelling are part of the comparison only so that a failure names the
      // combination in which it occurred.
      expect([place, order, values()]).toEqual([place, order, expected]);
    }
    expect(logged).toEqual([]);
  });

  it('is not sent for the next record, nor is its entry, where the list lacks the new key', async () => {
    // The user either picks a key or types a text that is in no list. Neither may leak into the
    // next record: its key 'XXL' is not among S, M and L, so it is sent with an empty text, not
    // with 'L' or 'Tiny'.
    for (const choice of [{ key: 'L' }, { value: 'Tiny' }]) {
      app.platform.network.answer(`${HOST}/1`, { json: { id: 1, size: 'S' } });
      await open('card');
      await app.call('updateForm', 'a', 'size', choice);
      app.platform.network.answer(`${HOST}/1`, { json: { id: 2, size: 'XXL' } });
      await press(REFRESH);
      await press(SUBMIT);
      const form = JSON.parse(new TextDecoder().decode(saved().at(-1) as Uint8Array));
      expect(form.size).toEqual({ key: 'XXL', value: '' });
    }
  });

  it('gives way to what the server has made of it once it is submitted', async () => {
    await open('card');
    await app.call('updateForm', 'a', 'note', { value: 'mine' });
    // The manifests are counted from here to see that the refresh sends exactly one. A second one
    // would mean that the app was shown the loaded text for a moment before the typed one came
    // back.
    const before = app.received('updatedManifest').length;
    app.platform.network.answer(`${HOST}/1`, { json: next });
    await press(REFRESH);
    expect([values()[0], app.received('updatedManifest').length - before]).toEqual(['mine', 1]);

    await press(SUBMIT);
    // The server has turned 'mine' into 'MINE'. Before the submit the entry won over the data; now
    // that it is saved, the data wins.
    app.platform.network.answer(`${HOST}/1`, { json: { ...next, note: 'MINE' } });
    await press(REFRESH);
    expect([values()[0], saved().length, logged]).toEqual(['MINE', 1, []]);
  });

  it('stays once it is saved, also where a refresh had begun before that', async () => {
    let note = 'Old';
    let answer = () => {};
    await open('card');
    type('note', 'Mine');
    app.platform.network.answerAll({
      [`${HOST}/1`]: async () => {
        // The record is put together before the wait, so the answer that is held back still says
        // 'Old' when it arrives after the save. This is the outdated data that must not replace
        // 'Mine'.
        const json = { ...next, note };
        // Only a request that begins before the save has to wait. Once note is 'Mine', the
        // condition is false, and awaiting false lets the answer go out almost at once.
        await (note === 'Old' && new Promise<void>((resolve) => (answer = resolve)));
        return { json };
      },
      [`POST ${HOST}/save`]: () => {
        note = 'Mine';
        return { json: {} };
      },
    });
    app.platform.call('performAction', 'a', REFRESH);
    // One turn of the event loop lets the refresh get going before the submit is pressed, since
    // the test is about a refresh that is the older of the two.
    await setImmediate();
    app.platform.call('performAction', 'a', SUBMIT);
    // The save is awaited for at most 50 turns. If it does not come, the loop ends and the
    // assertion fails, where an open wait would hang the test.
    for (let turns = 50; turns > 0 && note === 'Old'; turns--) {
      await setImmediate();
    }
    await setImmediate();
    // Only now does the older request get its answer, after the save has changed note and one more
    // turn has passed.
    answer();
    await app.platform.flush();
    expect([values()[0], saved().length, logged]).toEqual(['Mine', 1, []]);
  });

  it('stays where it takes back what is just being saved', async () => {
    const former: Record<string, string> = { note: 'Old', size: 'S', time: 'PT1H', by: 'Ann' };
    const typeAll = (values: typeof former) =>
      fields.forEach(({ id }) => void type(id, values[id]));
    await open('card');
    typeAll(next);
    // While the save of the new values is under way, the user types the former ones again. They
    // equal what was loaded at first, but the server now holds the new values, so they are a real
    // change and have to outlast the refresh.
    app.platform.network.answer(`POST ${HOST}/save`, () => {
      typeAll(former);
      app.platform.network.answer(`${HOST}/1`, { json: next });
      return { json: {} };
    });
    await press(SUBMIT);
    await press(REFRESH);
    expect([values(), saved().length, logged]).toEqual([Object.values(former), 1, []]);
  });

  // The two records look alike apart from the id. With id 2 the typed note belongs to another
  // record and must not be sent; with id 1 it is the same record and the note is sent, once.
  it.each([
    ['not sent as that of the record that a filter leads to', { id: 2 }, 0],
    ['sent once the data of a filter has left it as it is', { id: 1 }, 1],
  ])('is %s', async (_, later, times) => {
    const record = { note: 'Old', size: 'S', time: 'PT1H', by: 'Ann' };
    app.platform.network.answerAll({
      [`${HOST}/1`]: { json: { ...record, id: 1 } },
      [`${HOST}/2`]: { json: { ...record, ...later } },
    });
    await open('content');
    type('note', 'Mine');
    app.platform.call('setFilterValue', 'a', 'order', '2');
    // The submit is pressed while the filter's data is still on its way, and then again with
    // waiting. In the first case both together have to send nothing and leave an error strip; in
    // the second they have to result in a single save.
    app.platform.call('performAction', 'a', SUBMIT);
    await press(SUBMIT);

    const { messageStrip } = app.manifestOf('a')!['kaw.card'];
    expect([saved().length, messageStrip?.type]).toEqual([times, times ? undefined : 'Error']);
    expect([values()[0], logged]).toEqual([times ? 'Mine' : 'Old', []]);
  });

  it('goes with its record also in fields that the data knows nothing of', async () => {
    // None of these fields reads from the record: they have no value, a fixed key, a constant
    // expression and a parameter of the card. Their entries can be told apart only by the record
    // that was in view, not by a changed value.
    const items = [
      { id: 'note', type: 'Input' },
      { id: 'size', type: 'ComboBox', selectedKey: 'S', items: options('S', 'L') },
      { id: 'time', type: 'Duration', value: "{= 'PT1H' }" },
      { id: 'ward', type: 'Input', value: '{parameters>/ward/value}' },
    ];
    const empty = ['', 'S', 'PT1H', 'North'];
    for (const [place, order] of PLACES) {
      // The note contains the place and the spelling, so an entry left over from an earlier pass
      // of the loop would not match.
      const typed = [`Mine, ${place} ${order}`, 'L', 'PT2H', 'South'];
      app.platform.network.answerAll({
        [`${HOST}/1`]: { json: { id: 1 } },
        [`${HOST}/2`]: { json: { id: 2 } },
      });
      await open(place, order, items);
      const seen: unknown[] = [];
      const look = async (step: Promise<unknown>) => {
        await step;
        seen.push(values());
      };
      for (const [index, { id }] of items.entries()) {
        type(id, typed[index]);
      }
      await look(press(REFRESH));
      await look(pick('2'));
      await look(pick('1'));
      await press(SUBMIT);
      await look(press(REFRESH));
      await look(pick('2'));
      await look(pick('1'));
      // The steps are a refresh, filter 2, filter 1, then a submit, a refresh, filter 2 and filter
      // 1. Before the save, the entries return with record 1. After it they stay in view through
      // the refresh, but once the record has been left they are gone, as there is nothing unsaved
      // to bring back.
      expect(seen).toEqual([typed, empty, typed, typed, empty, empty]);
    }
    expect(logged).toEqual([]);
  });

  it.each([{ id: 7, phone: '07' }, null])(
    'stays with the order for which a customer is picked in place of %o',
    async (customer) => {
      const orders = [
        { id: 1, customer },
        { id: 2, customer: { id: 1, phone: '01' } },
      ];
      app.platform.network.answerAll({
        // The answer is a function so that it reads orders[0] anew at each request. The customer
        // is replaced further down, and the next refresh has to see that.
        [`${HOST}/1`]: () => ({ json: orders[0] }),
        [`${HOST}/2`]: { json: orders[1] },
      });
      await open('card', SPELLINGS[0], [
        {
          id: 'who',
          type: 'ComboBox',
          selectedKey: '{/customer/id}',
          items: options('1', '7', '8'),
        },
        { id: 'phone', type: 'Input', value: '{/customer/phone}' },
      ]);
      const seen: unknown[] = [];
      await app.call('updateForm', 'a', 'who', { key: '8' });
      type('phone', '08');
      // The customer picked in the form has another id than the one in the data, yet the order is
      // still the same. Its entries '8' and '08' stay through the refresh, make way for order 2
      // and return with order 1.
      for (const step of [() => press(REFRESH), () => pick('2'), () => pick('1')]) {
        await step();
        seen.push(values());
      }
      await press(SUBMIT);
      // This is typed after the save, so it is a new change. The server then answers with customer
      // 8 and phone '08', which was saved before, and '09' has to stay.
      type('phone', '09');
      orders[0].customer = { id: 8, phone: '08' };
      await press(REFRESH);
      expect([...seen, values()]).toEqual([
        ['8', '08'],
        ['1', '01'],
        ['8', '08'],
        ['8', '09'],
      ]);
      expect(app.manifestOf('a')!['kaw.card'].messageStrip).toBeUndefined();
    },
  );

  it('leaves the rest of the form to what is picked, also after a refresh', async () => {
    const tuners = [
      { id: 7, name: 'Ann', phone: '07' },
      { id: 8, name: 'Bob', phone: '08' },
    ];
    const former = { id: 9, name: 'Cy', phone: '09' };
    app.platform.network.answer(`${HOST}/1`, () => ({ json: { id: 1, tuner: former, tuners } }));
    const item = { path: '/tuners', template: { key: '{id}', title: '{name}' } };
    // This configuration names no content type, so the one parameter is sent as form data,
    // 'phone=08', and not as JSON.
    await openCard({
      configuration: {
        actionHandlers: {
          submit: { url: `${HOST}/save`, parameters: { phone: '{/tuner/phone}' } },
        },
      },
      data: { request: { url: `${HOST}/1` } },
      content: {
        groups: [
          {
            items: [
              { id: 'tuner', type: 'ComboBox', selectedKey: '{/tuner/id}', item },
              { value: '{/tuner/name}' },
              { id: 'phone', type: 'Input', value: '{/tuner/phone}' },
            ],
          },
        ],
      },
    });
    const seen: unknown[] = [];
    // This hides the pick of the outer scope: it chooses a tuner in the form, not a filter. The
    // key itself is cut off, so only the name and the phone that follow from the choice are
    // recorded.
    const pick = async (key: string) => {
      await app.call('updateForm', 'a', 'tuner', { key });
      seen.push(values().slice(1));
    };
    await pick('');
    await pick('8');
    await pick('7');
    await pick('8');
    await press(REFRESH);
    await press(SUBMIT);
    // A phone typed by hand is stronger than a choice. Picking 7 afterwards changes the name to
    // 'Ann' but leaves '099', where the earlier picks had filled in '08' and '07'.
    type('phone', '099');
    await pick('7');
    // An empty key clears what belonged to the former tuner: the name becomes null and the phone
    // an empty text. From then on each pick fills both from the chosen entry of the list, although
    // the data still names 'Cy'.
    expect(seen).toEqual([
      [null, ''],
      ['Bob', '08'],
      ['Ann', '07'],
      ['Bob', '08'],
      ['Ann', '099'],
    ]);
    expect(new TextDecoder().decode(saved().at(-1) as Uint8Array)).toBe('phone=08');
  });

  it('corrects what is picked for its own record alone', async () => {
    const tuners = [7, 8].map((id) => ({ id, home: { street: `Hof ${id}` } }));
    for (const id of [1, 2]) {
      // Both records begin with tuner 7, and both can pick tuner 8 from the same named list. A
      // change written into the shared entry would therefore show up in the other record.
      app.platform.network.answer(`${HOST}/${id}`, { json: { id, tuner: tuners[0] } });
    }
    const item = { path: 'all>/', template: { key: '{all>id}', title: '{all>id}' } };
    await openCard({
      header: { title: 'Visit', data: { name: 'all', json: tuners } },
      data: sourceOf(SPELLINGS[0]),
      content: {
        groups: [
          {
            items: [
              { id: 'tuner', type: 'ComboBox', selectedKey: '{/tuner/id}', item },
              { id: 'street', type: 'Input', value: '{/tuner/home/street}' },
            ],
          },
        ],
      },
    });
    await app.call('updateForm', 'a', 'tuner', { key: '8' });
    // The street is corrected after tuner 8 was picked for record 1. When record 2 picks the same
    // tuner, it has to get 'Hof 8' from the list and not 'Hof 9'.
    type('street', 'Hof 9');
    await pick('2');
    await app.call('updateForm', 'a', 'tuner', { key: '8' });
    expect(values()).toEqual(['8', 'Hof 8']);
  });

  it('goes with a choice of the manifest, of which nothing but the key is known', async () => {
    const state = { id: 'S', name: 'Small' };
    await openCard({
      configuration: {
        actionHandlers: {
          submit: {
            url: `${HOST}/save`,
            headers: { 'Content-Type': 'application/json' },
            parameters: { state: '{/state}' },
          },
        },
      },
      data: { json: { name: 'Order', state } },
      content: {
        groups: [{ items: [{ ...fields[1], selectedKey: '{/state/id}' }] }],
      },
    });
    await app.call('updateForm', 'a', 'size', { key: 'M' });
    await press(SUBMIT);
    const sent = new TextDecoder().decode(saved().at(-1) as Uint8Array);
    // The choices come from the manifest, which knows a key and a title but no name of a state.
    // The name is sent as null, because 'Small' belongs to the former key 'S' and would contradict
    // 'M'.
    expect(JSON.parse(sent)).toEqual({ state: { id: 'M', name: null } });
  });

  // In the first case the choices lie inside the very object whose id the field changes; in the
  // second the object has an empty id and the choices lie beside it. Picking 'M' must replace the
  // id alone, or the label and the list of the field would disappear.
  it.each([
    ['the field itself, as its choices', '/size/choices', { id: 'S', choices: options('S', 'M') }],
    ['a new entry, as its day', '/choices', { id: '' }],
  ])('leaves what the data says of %s', async (_, path, size) => {
    const data = { size: { ...size, label: 'Size' }, choices: options('S', 'M') };
    const item = { path, template: { key: '{key}', title: '{key}' } };
    const field = {
      id: 'size',
      type: 'ComboBox',
      label: '{/size/label}',
      selectedKey: '{/size/id}',
    };
    await openCard({
      data: { json: data },
      content: { groups: [{ items: [{ ...field, item }] }] },
    });
    await app.call('updateForm', 'a', 'size', { key: 'M' });
    expect(items()[0]).toMatchObject({ label: 'Size', selectedKey: 'M', items: [{}, {}] });
  });

  it.each([null, {}, { id: 'ward', patient: null }])(
    'is not sent for the next patient where nobody was there: %o',
    async (nobody) => {
      // Where the data wraps the patient in a ward, the fields read '{/patient/note}'; for null
      // and an empty object they read '{/note}'. The ward keeps its id while the patient changes,
      // so its id alone cannot tell whose entries these are.
      const place = nobody && 'patient' in nobody ? '/patient' : '';
      const answer = (patient: object | null) => {
        // With a ward, the patient is put into a copy of it. Otherwise the patient is the whole
        // answer, and null falls back to the empty value under test.
        const json = place && patient ? { ...nobody, patient } : (patient ?? nobody);
        app.platform.network.answer(`${HOST}/1`, { json });
      };
      answer(null);
      const who = { id: 'who', type: 'ComboBox', items: options('7', '8') };
      await open('card', SPELLINGS[0], [
        { id: 'note', type: 'Input', value: `{${place}/note}` },
        { ...who, selectedKey: `{${place}/nurse/id}` },
      ]);
      type('note', 'Mine');
      await app.call('updateForm', 'a', 'who', { key: '8' });
      const seen: unknown[] = [];
      for (const patient of [{ id: 1, note: 'Old', nurse: { id: '7' } }, null]) {
        answer(patient);
        await press(REFRESH);
        seen.push([values(), app.manifestOf('a')!['kaw.card'].messageStrip?.text]);
      }
      // When patient 1 arrives, the form shows the patient's own note and nurse, and the strip
      // says that earlier entries were held back. When nobody is there again, the entries return,
      // now with the message that they could not be sent.
      expect(seen).toEqual([
        [['Old', '7'], expect.stringMatching(/^Earlier entries could not be sent/)],
        [['Mine', '8'], expect.stringMatching(/^Your entries could not be sent/)],
      ]);
    },
  );

  it.each([null, { id: 1, name: 'Patient 1' }])(
    'is not sent for the next patient of a queue that its form has picked and %o has left',
    async (first) => {
      app.platform.network.answer(`${HOST}/A`, { json: first });
      // The address depends on the form itself: the key 'A' of its own field leads to /A. The
      // address stays the same while the queue moves on, so only the answer tells that another
      // patient has come.
      await openCard({
        data: sourceOf('{form>/size/key}'),
        content: {
          groups: [
            {
              items: [
                { id: 'note', type: 'Input' },
                { id: 'size', type: 'ComboBox', selectedKey: 'A', items: options('A', 'B') },
                { value: '{/name}' },
              ],
            },
          ],
        },
      });
      const seen: unknown[] = [];
      for (const json of [null, { id: 2, name: 'Patient 2' }, { id: 1, name: 'Patient 1' }, null]) {
        app.platform.network.answer(`${HOST}/A`, { json });
        await press(REFRESH);
        // The note is typed once, after the first refresh has answered null, so it belongs to the
        // state in which no patient is there. It is hidden for patients 2 and 1 and returns with
        // the last null, also where patient 1 was there at the start.
        if (seen.length === 0) {
          await app.call('updateForm', 'a', 'note', { value: 'Mine' });
        }
        seen.push(values()[0]);
      }
      expect(seen).toEqual(['Mine', '', '', 'Mine']);
    },
  );

  // The first card has no record until the save creates one with id 9; the second has an order
  // without an id before and after. In both, the record that comes after the save is the one just
  // saved, not a new one that would drop the entries.
  it.each<[string, object | null, object]>([
    ['a day that had no order', null, { id: 9, note: 'First', customer: { id: 8 } }],
    ['an order without an id', { customer: { id: 7 } }, { note: 'First', customer: { id: 8 } }],
  ])('stays with %s, before and after that is saved', async (_, former, saved) => {
    app.platform.network.answer(`${HOST}/1`, { json: former });
    await open('card', SPELLINGS[0], [
      { id: 'note', type: 'Input', value: '{/note}' },
      { id: 'who', type: 'ComboBox', selectedKey: '{/customer/id}', items: options('7', '8') },
      { id: 'wish', type: 'Input' },
    ]);
    // The last parameter of this test hides the helper saved(), so the number of saves cannot be
    // asked for here.
    type('note', 'First');
    await app.call('updateForm', 'a', 'who', { key: '8' });
    await press(REFRESH);
    const seen = [values()];
    await press(SUBMIT);
    type('note', 'Second');
    type('wish', 'Soon');
    app.platform.network.answer(`${HOST}/1`, { json: saved });
    await press(REFRESH);
    // Before the save, a refresh brings the former data and the entries stay. After it, 'Second'
    // and 'Soon' are typed before the saved record arrives with 'First', and they are newer than
    // it, so they stay as well.
    expect([...seen, values()]).toEqual([
      ['First', '8', ''],
      ['Second', '8', 'Soon'],
    ]);
    expect(app.manifestOf('a')!['kaw.card'].messageStrip).toBeUndefined();
  });

  it.each([
    ['a new order', null],
    ['the first customer of an order', { id: 9, customer: null }],
  ])('gives way to later data where a refresh brings %s during "Save"', async (_, former) => {
    const tell = (phone: string) =>
      app.platform.network.answer(`${HOST}/1`, {
        json: { id: 9, state: 'Saved', customer: { id: 8, phone } },
      });
    app.platform.network.answerAll({
      [`${HOST}/1`]: { json: former },
      // The save does not answer until the refresh that it starts has brought the saved record
      // into view. The data thus overtakes the answer to the save that it reflects.
      [`POST ${HOST}/save`]: async () => {
        tell('08');
        app.platform.call('performAction', 'a', REFRESH);
        // Item 2 shows the state of the record, so 'Saved' means that the refresh has been
        // applied. The limit of 50 turns lets a broken refresh fail the assertions instead of
        // blocking the save.
        for (let turns = 50; turns > 0 && values()[2] !== 'Saved'; turns--) {
          await setImmediate();
        }
        return {};
      },
    });
    await open('card', SPELLINGS[0], [
      { id: 'who', type: 'ComboBox', selectedKey: '{/customer/id}', items: options('7', '8') },
      { id: 'phone', type: 'Input', value: '{/customer/phone}' },
      { value: '{/state}' },
    ]);
    await app.call('updateForm', 'a', 'who', { key: '8' });
    type('phone', '08');
    await press(SUBMIT);
    expect(values()).toEqual(['8', '08', 'Saved']);

    // The typed '08' was submitted and is no longer a change of the user. The later phone '09'
    // therefore has to replace it; an entry kept by mistake would still show '08'.
    tell('09');
    await press(REFRESH);
    expect(values()).toEqual(['8', '09', 'Saved']);
  });

  it('takes its error along', async () => {
    const validations = [{ required: true, minLength: 3 }];
    app.platform.network.answerAll({
      [`${HOST}/1`]: { json: { id: 1 } },
      [`${HOST}/2`]: { json: { id: 2 } },
    });
    await open('card', SPELLINGS[0], [{ id: 'note', type: 'Input', validations }]);
    const seen: unknown[] = [];
    // 'Me' has two characters and the minimum is three, so the entry carries an error. The error
    // has to leave with the entry, as the empty note of record 2 was not touched, and to return
    // with it.
    type('note', 'Me');
    // The first pick sets the filter to the value that it already has, which must change neither
    // the entry nor its error.
    for (const order of ['1', '2', '1']) {
      await pick(order);
      seen.push([values()[0], items()[0].messageType]);
    }
    expect(seen).toEqual([
      ['Me', 'Error'],
      ['', undefined],
      ['Me', 'Error'],
    ]);
  });

  it('goes with the record that the form shows from data with a name', async () => {
    for (const id of [1, 2]) {
      const by = { id, name: `Nurse ${id}` };
      app.platform.network.answer(`${HOST}/${id}`, { json: { id, by } });
    }
    await openCard({
      header: { title: '{order>/id}', data: { name: 'order', ...sourceOf(SPELLINGS[0]) } },
      content: {
        groups: [{ items: [{ id: 'note', type: 'Input' }, { value: '{order>/by/name}' }] }],
      },
    });
    type('note', 'Mine');
    // The order keeps its id 1 while the nurse inside it changes from 1 to 3. The note stays,
    // because a nested object with another id does not make it another order.
    app.platform.network.answer(`${HOST}/1`, { json: { id: 1, by: { id: 3, name: 'Nurse 3' } } });
    await press(REFRESH);
    expect(values()).toEqual(['Mine', 'Nurse 3']);
    await pick('2');
    // Filter 2 brings an order with another id, so the note gives way. It comes back with order 1,
    // beside the nurse of the latest answer.
    expect(values()).toEqual(['', 'Nurse 2']);
    await pick('1');
    expect(values()).toEqual(['Mine', 'Nurse 3']);
  });

  // The form's data is asked for by the filter alone, as /1, or by the filter and the form's own
  // size, as /1/S. The news has a new id with each refresh in both cases and must not be taken for
  // the record being edited.
  it.each(['', '/{form>/size/key}'])(
    'stays, also for a record that is not in view, when there is news beside that of "…%s"',
    async (choice) => {
      for (const path of ['1', '2', '1/S', '2/S']) {
        app.platform.network.answer(`${HOST}/${path}`, { json: { id: path } });
      }
      const tell = (id: number) =>
        app.platform.network.answer(`${HOST}/news`, { json: { id, title: `News ${id}` } });
      const size = { id: 'size', type: 'ComboBox', selectedKey: 'S', items: options('S') };
      tell(7);
      await openCard({
        header: { data: { name: 'news', request: { url: `${HOST}/news` } } },
        content: {
          data: sourceOf(SPELLINGS[0] + choice),
          groups: [{ items: [{ id: 'note', type: 'Input' }, size, { value: '{news>/title}' }] }],
        },
      });
      type('note', 'Mine');
      tell(8);
      await press(REFRESH);
      expect(values()).toEqual(['Mine', 'S', 'News 8']);
      await pick('2');
      // This news arrives while record 2 is in view and the note of record 1 is only kept. The
      // note has to survive that, too, and return beside 'News 9'.
      tell(9);
      await press(REFRESH);
      expect(values()).toEqual(['', 'S', 'News 9']);
      await pick('1');
      expect(values()).toEqual(['Mine', 'S', 'News 9']);
    },
  );

  it('goes with its record, and is told of, where the form has picked a queue that moves on', async () => {
    const tell = (id: number) =>
      app.platform.network.answer(`${HOST}/B`, { json: { id, name: `Patient ${id}` } });
    const queue = { id: 'size', type: 'ComboBox', selectedKey: 'A', items: options('A', 'B') };
    app.platform.network.answerAll({
      [`${HOST}/A`]: { json: { id: 9 } },
      [`${HOST}/room`]: { json: { id: 'R1' } },
    });
    tell(1);
    await openCard({
      configuration: {
        actionHandlers: { submit: { url: `${HOST}/save`, parameters: { of: '{/id}' } } },
      },
      header: { data: { name: 'room', ...sourceOf('room?of={/id}') } },
      data: sourceOf('{form>/size/key}'),
      content: {
        groups: [
          {
            items: [
              { id: 'note', type: 'Input' },
              queue,
              { value: '{/name}' },
              { value: '{room>/id}' },
            ],
          },
        ],
      },
    });
    // The note is typed only after queue B has been chosen, and so it belongs to the first patient
    // of B and not to record 9 of queue A.
    await app.call('updateForm', 'a', 'size', { key: 'B' });
    await app.call('updateForm', 'a', 'note', { value: 'Mine' });
    const seen: unknown[] = [];
    for (const id of [1, 2, 1]) {
      tell(id);
      await press(REFRESH);
      seen.push([...values(), app.manifestOf('a')!['kaw.card'].messageStrip?.text]);
    }
    // The same patient leaves the entry alone and without a message. Patient 2 hides it and the
    // strip tells of it; when patient 1 returns, so does the entry, with the request to look after
    // it still open. The choice of queue B stays throughout, since it is what leads to these
    // patients.
    expect(seen).toEqual([
      ['Mine', 'B', 'Patient 1', 'R1', undefined],
      ['', 'B', 'Patient 2', 'R1', expect.stringMatching(/^Earlier entries could not be sent/)],
      ['Mine', 'B', 'Patient 1', 'R1', expect.stringMatching(/^Your entries could not be sent/)],
    ]);
    // The entry can be sent now that its own patient is back. The save also clears the strip.
    await press(SUBMIT);
    expect([saved().length, app.manifestOf('a')!['kaw.card'].messageStrip]).toEqual([1, undefined]);
  });

  it('goes with the record that it is sent for, where all data has names', async () => {
    const tell = (patient: number, news: number) =>
      app.platform.network.answerAll({
        [`${HOST}/patient`]: { json: { id: patient, name: `Patient ${patient}` } },
        [`${HOST}/news`]: { json: { id: news, title: `News ${news}` } },
      });
    tell(1, 7);
    await openCard({
      configuration: {
        actionHandlers: { submit: { url: `${HOST}/save`, parameters: { of: '{patient>/id}' } } },
      },
      header: { data: { name: 'patient', ...sourceOf('patient') } },
      content: {
        data: { name: 'news', ...sourceOf('news') },
        groups: [
          {
            items: [
              { id: 'note', type: 'Input' },
              { value: '{patient>/name}' },
              { value: '{news>/title}' },
            ],
          },
        ],
      },
    });
    type('note', 'Mine');
    tell(1, 8);
    await press(REFRESH);
    expect(values()).toEqual(['Mine', 'Patient 1', 'News 8']);
    tell(2, 8);
    await press(REFRESH);
    expect(values()).toEqual(['', 'Patient 2', 'News 8']);
  });

  it.each(SPELLINGS)('stays when only the header asks for %s', async (order) => {
    app.platform.network.answer(`${HOST}/2`, { json: { by: 'Bob' } });
    await app.call('refreshCard', 'a', {
      'kaw.app': { id: 'test.typed' },
      'kaw.card': {
        type: 'Object',
        configuration: { filters: { order: { type: 'Search', value: '1' } } },
        header: { title: '{by}', data: sourceOf(order) },
        content: { groups: [{ items: [{ id: 'note', type: 'Input' }] }] },
      },
    });
    type('note', 'Mine');
    await pick('2');
    // The filter changes the record of the header to the one by 'Bob'. The form reads nothing from
    // that data, so its note has no reason to leave.
    expect([app.manifestOf('a')!['kaw.card'].header.title, values()]).toEqual(['Bob', ['Mine']]);
  });

  it.each(
    SPELLINGS.flatMap((order) => [
      [order, 'with an id', { id: 1 }, { id: 3 }] as const,
      [order, 'without', {}, {}] as const,
    ]),
  )(
    "comes back with the header's record of %s %s, after that of another filter has failed",
    async (order, _, first, third) => {
      app.platform.network.answerAll({
        [`${HOST}/1`]: { json: { note: 'Old', by: 'Ann', ...first } },
        [`${HOST}/2`]: { status: 500 },
        [`${HOST}/3`]: { json: { note: 'New', by: 'Bob', ...third } },
      });
      await app.call('refreshCard', 'a', {
        'kaw.app': { id: 'test.typed' },
        'kaw.card': {
          type: 'Object',
          configuration: {
            filters: { order: { type: 'Search', value: '1' } },
            actionHandlers: { submit: { url: `${HOST}/save` } },
          },
          header: { title: '{order>/by}', data: { name: 'order', ...sourceOf(order) } },
          footer,
          content: {
            groups: [
              {
                items: ['note', 'by'].map((id) => ({ id, type: 'Input', value: `{order>/${id}}` })),
              },
            ],
          },
        },
      });
      type('note', 'Mine');
      await pick('2');
      await press(SUBMIT);
      // The note belongs to record 1, which is no longer in view. A submit at this point must not
      // send it, nor the empty fields that stand in for the failed record.
      expect([values(), saved()]).toEqual([['', ''], []]);

      // This is typed while no record is there. It must not be carried over to record 1, whose own
      // entry 'Mine' returns beside the loaded 'Ann'.
      type('by', 'Me');
      await pick('1');
      expect(values()).toEqual(['Mine', 'Ann']);

      // Passing through the failed filter again must not blur the change from record 1 to record
      // 3: its loaded values appear without any of the earlier entries, even where the records
      // have no id.
      await pick('2');
      await pick('3');
      expect(values()).toEqual(['New', 'Bob']);
      logged.length = 0;
    },
  );

  it.each(PLACES)('comes back with its record of the %s, for %s', async (place, order) => {
    const record = { size: 'S', time: 'PT1H', by: 'Ann' };
    app.platform.network.answerAll({
      [`${HOST}/1`]: { json: { ...record, id: 1, note: 'First' } },
      [`${HOST}/2`]: { json: { ...record, id: 2, note: 'Second' } },
    });
    await open(place, order);
    const seen: string[] = [];
    // Here text is the index and next the entry. Even steps go to record 2 and odd ones to record
    // 1, so 'one' and 'uno' are typed for record 1, and 'two' and 'due' for record 2.
    for (const [text, next] of ['one', 'two', 'uno', 'due'].entries()) {
      type('note', next);
      await pick(text % 2 ? '1' : '2');
      seen.push(values()[0]);
    }
    await press(SUBMIT);
    await pick('2');
    await pick('1');
    // Each switch shows the last entry of the record it leads to, and 'Second' at first, as record
    // 2 has none yet. After record 1 is saved and left, it shows 'First' from the data again,
    // because the server's answer has not changed.
    expect([...seen, values()[0]]).toEqual(['Second', 'one', 'two', 'uno', 'First']);
    expect(saved()).toHaveLength(1);
  });

  it.each(PLACES)('leaves the next record of the %s as it is, for %s', async (place, order) => {
    // Both records hold the same values and differ only in their id. Comparing the fields would
    // not reveal the change of record, and the entries would stay on the wrong one.
    const record = { note: 'Old', size: 'S', time: 'PT1H', by: 'Ann' };
    const typed = { note: 'Mine', size: 'L', time: 'PT2H', by: 'Me' };
    app.platform.network.answerAll({
      [`${HOST}/1`]: { json: { ...record, id: 1 } },
      [`${HOST}/2`]: { json: { ...record, id: 2 } },
    });
    await open(place, order);
    for (const [id, value] of Object.entries(typed)) {
      type(id, value);
    }
    await pick('2');
    // Object.values relies on the keys of record and typed standing in the same order as the
    // fields of the form.
    expect(values()).toEqual(Object.values(record));
    await pick('1');
    expect(values()).toEqual(Object.values(typed));

    // The submit is for record 1. Saving must not turn its entries into the state of record 2
    // either.
    await press(SUBMIT);
    await pick('2');
    expect(values()).toEqual(Object.values(record));
  });

  it.each([
    ['has got', false],
    ['is getting', true],
  ])('is still to be saved where another record %s the same text', async (_, goesBack) => {
    const record = { size: 'S', time: 'PT1H', by: 'Ann' };
    app.platform.network.answerAll({
      [`${HOST}/1`]: { json: { ...record, id: 1, note: 'First' } },
      [`${HOST}/2`]: { json: { ...record, id: 2, note: 'Second' } },
      [`POST ${HOST}/save`]: async () => {
        // In the second case the user returns to record 1 while record 2 is still being saved. The
        // save waits until 'Me', the fourth field of record 1, is in view, so it ends with the
        // other record on screen.
        if (goesBack) {
          app.platform.call('setFilterValue', 'a', 'order', '1');
          for (let turns = 50; turns > 0 && values()[3] !== 'Me'; turns--) {
            await setImmediate();
          }
        }
        return {};
      },
    });
    await open('content');
    type('note', 'Done');
    type('by', 'Me');
    await pick('2');
    type('note', 'Done');
    await press(SUBMIT);
    await pick('1');
    await press(REFRESH);
    // 'Done' was typed for both records, but only that of record 2 has been submitted. If the save
    // were matched by the text alone, the entry of record 1 would count as saved and the refresh
    // would bring back 'First'.
    expect(values()[0]).toBe('Done');

    await pick('2');
    // The entry of record 2 was saved, so nothing is kept for it and the data's 'Second' appears.
    // There was one save in all.
    expect([values()[0], saved().length, logged]).toEqual(['Second', 1, []]);
  });

  it('leaves nothing to submit while the card is loaded anew', async () => {
    await open('content');
    app.platform.network.answer(`${HOST}/1`, () => {
      // The submit comes while the data of the reloaded card is still being fetched. Nothing was
      // typed into the new card, so no save may go out, and the card has to finish loading as
      // usual.
      app.platform.call('performAction', 'a', SUBMIT);
      return { json: next };
    });
    await app.call('refreshCard', 'a', `${HOST}/card`);
    expect([saved(), values(), logged]).toEqual([[], LOADED, []]);
  });

  it('stays in view, and can be sent, where no more than a refresh has failed', async () => {
    for (const place of ['content', 'card'] as const) {
      app.platform.network.answer(`${HOST}/1`, { json: next });
      await open(place);
      type('note', place);
      app.platform.network.answer(`${HOST}/1`, { status: 500 });
      await press(REFRESH);
      // A failed refresh of the same record leaves the form in place with an error strip above the
      // entries. This differs from a changed filter, where the data for another record is missing
      // and the form cannot stay.
      expect([values()[0], app.manifestOf('a')!['kaw.card'].messageStrip?.type]).toEqual([
        place,
        'Error',
      ]);
      await press(SUBMIT);
    }
    // Each of the two failed refreshes is logged once. The splice counts these entries and empties
    // the log in one step.
    expect([saved().length, logged.splice(0).length]).toEqual([2, 2]);
  });

  it.each([
    ['content', ''],
    ['header', 'prices>'],
  ])('stays where what its own form asks for, as %s data, fails to come', async (place, model) => {
    const data = {
      ...(model && { name: 'prices' }),
      request: { url: `${HOST}/prices/{form>/size/key}` },
    };
    const price = { id: 'price', type: 'Input', value: `{${model}/price}` };
    const size = { id: 'size', type: 'ComboBox', selectedKey: 'S', items: options('S', 'M', 'L') };
    const groups = [{ items: [{ id: 'note', type: 'Input' }, size, price] }];
    app.platform.network.answerAll({
      [`${HOST}/prices/S`]: { json: { id: 'S', price: '5' } },
      [`${HOST}/prices/M`]: { status: 503 },
      [`${HOST}/prices/L`]: { json: { id: 'L', price: '9' } },
    });
    await openCard({
      content: { groups },
      [place]: { ...(place === 'content' && { groups }), data },
    });
    await app.call('updateForm', 'a', 'note', { value: 'Mine' });
    await app.call('updateForm', 'a', 'price', { value: '4' });
    await app.call('updateForm', 'a', 'size', { key: 'M' });
    // The typed price '4' was meant for size S and goes when the size changes to M, whose price
    // fails to load. The note does not depend on the size, and the choice itself caused the
    // request, so both stay.
    expect(values()).toEqual(['Mine', 'M', '']);

    // without its price
    await press(SUBMIT);
    expect(saved()).toEqual([]);

    // The form can still be edited after the failure, and a size whose price does load brings it
    // back to order: 'L' shows '9' beside the new note.
    await app.call('updateForm', 'a', 'note', { value: 'Mine too' });
    await app.call('updateForm', 'a', 'size', { key: 'L' });
    expect(values()).toEqual(['Mine too', 'L', '9']);
    logged.length = 0;
  });

  it('stays with its record when what is shown beside that comes late, or for another choice', async () => {
    // The address combines the filter and the form's own size: order 1 with size S leads to
    // /prices/1/S. Each price has an id of its own, 10, 11, 20 or 21, none of which says which
    // record is being edited.
    const prices = `${HOST}/prices/{filters>/order/value}/{form>/size/key}`;
    const size = { id: 'size', type: 'ComboBox', selectedKey: 'S', items: options('S', 'M') };
    app.platform.network.answerAll({
      [`${HOST}/1`]: { json: { id: 1 } },
      [`${HOST}/2`]: { json: { id: 2 } },
      [`${HOST}/prices/1/S`]: { status: 503 },
      [`${HOST}/prices/1/M`]: { json: { id: 11, price: '9' } },
      [`${HOST}/prices/2/S`]: { json: { id: 20, price: '7' } },
      [`${HOST}/prices/2/M`]: { json: { id: 21, price: '8' } },
    });
    await openCard({
      data: sourceOf(SPELLINGS[0]),
      header: { data: { name: 'prices', request: { url: prices } } },
      content: {
        groups: [{ items: [{ id: 'note', type: 'Input' }, size, { value: '{prices>/price}' }] }],
      },
    });
    await app.call('updateForm', 'a', 'note', { value: 'Mine' });
    // The price failed when the card was opened and arrives only after the note was typed. Its
    // first id, 10, must not be read as a change of record.
    app.platform.network.answer(`${HOST}/prices/1/S`, { json: { id: 10, price: '5' } });
    await press(REFRESH);
    expect(values()).toEqual(['Mine', 'S', '5']);

    await app.call('updateForm', 'a', 'size', { key: 'M' });
    expect(values()).toEqual(['Mine', 'M', '9']);
    await pick('2');
    // Size M was chosen for record 1, so record 2 starts with the manifest's S and gets the price
    // of /prices/2/S, '7'. Back at record 1, the note and the M return together, and with them the
    // price '9'.
    expect(values()).toEqual(['', 'S', '7']);
    await pick('1');
    expect(values()).toEqual(['Mine', 'M', '9']);
    logged.length = 0;
  });

  it.each(SPELLINGS)('goes with %s where its form asks for the data, too', async (order) => {
    const size = { id: 'size', type: 'ComboBox', selectedKey: 'S', items: options('S', 'M') };
    for (const path of ['1/S', '1/M', '2/S', '2/M']) {
      app.platform.network.answer(`${HOST}/${path}`, { json: { id: path, price: path } });
    }
    const items = [{ id: 'note', type: 'Input' }, size, { value: '{/price}' }];
    // The filter and the size both take part in the address, and the id repeats the path. Choosing
    // M changes the id from '1/S' to '1/M', but the note stays because the form itself asked for
    // that; the filter's change to 2 takes both entries away.
    await open('content', `${order}/{form>/size/key}`, items);
    await app.call('updateForm', 'a', 'note', { value: 'Mine' });
    await app.call('updateForm', 'a', 'size', { key: 'M' });
    expect(values()).toEqual(['Mine', 'M', '1/M']);
    await pick('2');
    expect(values()).toEqual(['', 'S', '2/S']);
    await pick('1');
    expect(values()).toEqual(['Mine', 'M', '1/M']);
  });

  it('is not submitted while an error stands in place of the form', async () => {
    await open('content');
    type('note', 'Mine');
    app.platform.network.answer(`${HOST}/2`, { status: 500 });
    await pick('2');
    // The form is not in view, and the user could not see what would be sent. The entry waits
    // until its record is back, and only then does a submit save it.
    await press(SUBMIT);
    expect(saved()).toEqual([]);

    await pick('1');
    await press(SUBMIT);
    expect(saved()).toHaveLength(1);
  });
});

/**
 * options('S', 'M') gives the keys S and M with the titles 'Size S' and 'Size M'. As a function
 * declaration it is hoisted, so the list of fields at the top can already call it.
 */
function options(...keys: string[]) {
  return keys.map((key) => ({ key, title: `Size ${key}` }));
}

/**
 * The record is identified by the uri in its metadata and has no id of its own: entity(1) and
 * entity(2) differ only in Orders(1) and Orders(2).
 */
function entity(key: number) {
  return { __metadata: { uri: `${HOST}/Orders(${key})` } };
}
