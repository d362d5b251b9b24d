/*
 * Checks in the built app how Adaptive Cards are filled, drawn and submitted. A test takes one of
 * two ways: `refreshCard` makes the app receive the finished manifest, which `contentOf` reads,
 * while `showOnPage` places a card widget in the page, where its controls can be typed into and
 * pressed. Both take manifests from `adaptiveCard` and get their data from the network of the
 * platform, whose recorded requests `submitted` decodes. Work goes on after a call returns, so a
 * test must flush the platform before it looks at the result. Tests that provoke log lines empty
 * `logged` at their end.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { Card } from '../../src/kaw/ui/integration/widgets/Card.ts';
import type { NativeApp } from '../../tools/NativeApp.ts';
import { startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const API = 'https://api.example/data';
const SUBMIT = 'https://people.example/decisions';
const SEND = `POST ${SUBMIT}`;
const TOKEN = 'https://people.example/token';

let app: NativeApp;
let logged: string[];

beforeEach(async () => {
  // The parentheses are needed, as a line that starts with a brace would be read as a block and
  // not as an assignment.
  ({ app, logged } = await startApp(dist, 'android'));
  app.platform.network.answer(API, { json: { name: 'remote', inner: { name: 'inner' } } });
  // An answer in JSON with the default status counts as a successful submission. Tests override it
  // by answering the same key again.
  app.platform.network.answer(`POST ${SUBMIT}`, { json: {} });
});

/**
 * The parts are merged one level deep. `{ actionHandlers: {} }` therefore replaces the whole
 * default handler, after which the card sends nothing by itself and leaves that to its listeners.
 */
function adaptiveCard(content: object, section: object = {}, configuration: object = {}) {
  return {
    'kaw.app': { id: 'test.adaptive', type: 'card' },
    'kaw.card': {
      type: 'AdaptiveCard',
      configuration: { actionHandlers: { submit: { url: SUBMIT } }, ...configuration },
      content: { type: 'AdaptiveCard', version: '1.5', ...content },
      ...section,
    },
  };
}

const saying = (text: string) => ({ body: [{ type: 'TextBlock', text }] });
const contentOf = (id: string) => app.manifestOf(id)?.['kaw.card'].content;
/**
 * Queries the page anew on each call. Controls may be replaced when a card is redrawn, so tests
 * fetch them again after a refresh.
 */
const all = (selector: string): any[] => [
  ...app.platform.window.document.querySelectorAll(selector),
];
const requestsTo = (part: string) =>
  app.platform.network.requests.filter(({ url }) => url.includes(part));
/**
 * Gives one object per request, in the order of sending. The bodies are form-encoded, so each
 * value is a string, and an input that was not sent has no key.
 */
const submitted = () =>
  requestsTo(SUBMIT).map(({ body }) =>
    Object.fromEntries(new URLSearchParams(Buffer.from(body!).toString())),
  );

/** A card in a page, where nobody else draws it. */
async function showOnPage(manifest: object | string): Promise<Card> {
  // The class comes from the loader of the page, so the card belongs to the window in which the
  // tests look for its controls.
  const CardClass = app.platform.window.kaw.ui.requireSync('kaw/ui/integration/widgets/Card');
  const card: Card = new CardClass({ manifest }).placeAt('content');
  await app.platform.flush();
  return card;
}

async function press(title: string): Promise<void> {
  // Takes the first button with this label and throws if there is none, so a press also proves
  // that the button is there.
  all(`zt5-button[aria-label="${title}"]`)[0].click();
  await app.platform.flush();
}

it('fills the example with its data, and draws nothing that the app draws', async () => {
  await app.call('refreshCard', 'list', 'https://files.example/list/manifest.json');
  // A list card must not load the library for Adaptive Cards. The adaptive card below requests it
  // once.
  expect(requestsTo('/thirdparty/')).toEqual([]);

  await app.call('refreshCard', 'a', 'https://files.example/adaptive/manifest.json');
  expect(contentOf('a').body.slice(0, 2)).toMatchObject([
    { text: '**Mara Lindqvist** asks for 2 days' },
    { facts: [{ title: '2027-01-04' }, { value: 'Time off in lieu' }] },
  ]);
  // The app draws this card natively, so the page must hold no rendering of it.
  expect(all('.kawFCardAdaptiveContent')).toEqual([]);
  expect(requestsTo('/thirdparty/')).toHaveLength(1);
  expect(logged).toEqual([]);
});

it('submits only valid inputs, which outlast a message, and opens URLs', async () => {
  const card = await showOnPage('https://files.example/adaptive/manifest.json');
  const [field] = all('zt5-input');
  expect(all('.ac-textBlock strong')[0].textContent).toBe('Mara Lindqvist');
  expect(all('.kawFCardContentHidden')).toEqual([]);

  // Shown before a press that fails validation. The press removes the old message even though
  // nothing is sent.
  card.showMessage('The former one is saved', 'Success');
  await press('Approve');
  expect(card.getMessage()).toBeUndefined();
  expect([field.valueState, field.textContent]).toEqual(['Error', 'Please give a reason.']);
  expect(submitted()).toEqual([]);

  field.value = 'Enjoy {it}';
  // The event makes the card notice the new value; setting the property alone would not.
  field.dispatchEvent(new app.platform.window.Event('input'));
  expect(field.valueState).toBe('None');
  // A message over the content must not cost the user what was typed: the text is submitted
  // further down.
  card.getBaseContent()!.showMessage('Saved as a draft');
  await app.platform.flush();

  await press('Approve');
  expect(submitted()).toEqual([{ request: 'LR-204', decision: 'approved', comment: 'Enjoy {it}' }]);
  card.refreshData();
  await app.platform.flush();
  // The text has been saved, so the refresh shows the form as its data describes it, which is
  // empty.
  expect(all('zt5-input')[0].value).toBe('');

  const open = vi.spyOn(app.platform.window, 'open');
  await press('Details');
  expect(open.mock.calls[0][0]).toBe('https://people.example/leave/LR-204');
});

// Each row adds something to the content or to the card section around it. Without data the
// placeholder stays as written; `/inner` picks the nested object, whose name is `inner`, and the
// whole answer gives `remote`.
it.each([
  ['nothing', {}, {}, `\${name}`],
  ['inline data', { $data: { name: 'inline' }, data: { request: { url: API } } }, {}, 'inline'],
  ['its own request', { data: { request: { url: API }, path: '/inner' } }, {}, 'inner'],
  ['a named request', { data: { request: { url: API }, name: 'people' } }, {}, 'remote'],
  ["the card's data", {}, { data: { request: { url: API } } }, 'remote'],
  [
    "a path in the card's",
    { data: { path: '/inner' } },
    { data: { request: { url: API } } },
    'inner',
  ],
])('fills a payload, given in place or by URL, with %s', async (_, data, section, text) => {
  const payload = { ...saying(`\${name}`), ...data };
  app.platform.network.answer('https://api.example/payload', { json: payload });

  // The same payload goes in twice, once within the manifest and once behind a URL, and both must
  // end up equal.
  await app.call('refreshCard', 'a', adaptiveCard(payload, section));
  await app.call('refreshCard', 'b', adaptiveCard({ url: 'https://api.example/payload' }, section));

  // `toEqual` also makes sure that `$data` and `data` are gone from the result, since the app
  // would not expect them there.
  const expected = { type: 'AdaptiveCard', version: '1.5', ...saying(text) };
  expect([contentOf('a'), contentOf('b')]).toEqual([expected, expected]);
  expect(logged).toEqual([]);
});

it('leaves the functions of a payload and the turning of its pages to the app', async () => {
  // The date function has to reach the app unexpanded, even though the payload passes through the
  // templating.
  const text = '{{DATE(2027-01-04T09:00:00Z, SHORT)}}';
  const pages = [1, 2].map(() => ({ type: 'CarouselPage', items: saying(text).body }));
  const payload = { version: '1.6', body: [{ type: 'Carousel', timer: 5000, pages }] };
  await app.call('refreshCard', 'a', adaptiveCard(payload));

  expect(contentOf('a')).toEqual({ type: 'AdaptiveCard', ...payload });
  // The carousel asks to turn its pages after 5000 ms. The page doesn't show it, so it must not
  // have started a timer.
  expect(app.platform.clock.timerCount).toBe(0);
  expect(logged).toEqual([]);
});

// Covers an address without a file, an answer without content, and JSON that is not a card.
it.each([{ status: 404 }, { status: 204 }, { json: { error: { code: 'E' } } }])(
  'answers a card whose payload is missing with an error, which names no secret: %j',
  async (answer) => {
    const url = 'https://api.example/payload?key=secret';
    app.platform.network.answer(url, answer);
    await app.call('refreshCard', 'a', adaptiveCard({ url }));

    // The query of the URL holds a key, so the message quotes the address without it.
    const details = 'The payload at https://api.example/payload could not be loaded.';
    expect(contentOf('a').message).toMatchObject({ type: 'error', details });
    expect(logged.filter((line) => line.includes('No JSON file found'))).toHaveLength(1);
  },
);

/**
 * Wraps a text in as many containers as `depth` says: 2 gives a container in a container around
 * the text.
 */
const nested = (depth: number): object =>
  depth ? { type: 'Container', items: [nested(depth - 1)] } : { type: 'TextBlock', text: 'Hi' };
/**
 * The rows are empty, so a renderer has to fill in the cells itself: 100 rows of 100 columns make
 * 10,000, and 300 make 90,000.
 */
const emptyTable = (size: number) => ({
  type: 'Table',
  columns: Array(size).fill({}),
  rows: Array(size).fill({}),
});

it.each([
  ['containers within one another', nested, 10, 50],
  ['cells that the rows of a table lack', emptyTable, 100, 300],
])('takes no payload that would hold the page by %s', async (_, create, few, many) => {
  for (const count of [few, many]) {
    app.platform.network.answer(API, { json: { type: 'AdaptiveCard', body: [create(count)] } });
    await app.call('refreshCard', 'a', adaptiveCard({ url: API }));
    // The smaller payload must pass and the larger one be refused, so a limit that moves beyond
    // either number breaks the test.
    expect(!!contentOf('a').message).toBe(count === many);
  }
  logged.length = 0;
});

it.each(['card', 'content'])(
  'shows each record of the %s whose data fits, whatever came before it',
  async (owner) => {
    // For `a` the text counts a range of one number and shows 1. For `b` the range would have a
    // thousand million entries, which is refused as a wrong configuration. For `c` the request
    // itself fails.
    const records = { a: { json: { dues: 1 } }, b: { json: { dues: 1e9 } }, c: { status: 500 } };
    for (const [key, answer] of Object.entries(records)) {
      app.platform.network.answer(`${API}/${key}`, answer);
    }
    const data = { request: { url: `${API}/{filters>/ship/value}` } };
    const filters = { ship: { type: 'Search', value: 'a' } };
    const isOwn = owner === 'content';
    // The request belongs either to the content or to the card around it, and both places must
    // behave alike.
    const payload = { ...saying('${count(range(0, dues))}'), ...(isOwn && { data }) };
    await app.call('refreshCard', 'a', adaptiveCard(payload, isOwn ? {} : { data }, { filters }));

    const seen: string[] = [];
    // The order puts good, unfit and failed records after one another in several ways, so that an
    // error which outlives its record would show.
    for (const ship of ['b', 'a', 'c', 'a', 'c', 'b', 'a']) {
      await app.call('setFilterValue', 'a', 'ship', ship);
      const { message, body } = contentOf('a');
      seen.push(message?.title ?? body[0].text);
    }
    const [unfit, failed] = ['The card is not configured correctly', 'Unable to load the data'];
    // The 1 is a number: a text that consists of one expression keeps the type of its result.
    expect(seen).toEqual([unfit, 1, failed, 1, failed, unfit, 1]);
    logged.length = 0;
  },
);

it.each(['header', 'card', 'content'])(
  'submits a record of the %s to no other one, and nothing that its template lacks',
  async (owner) => {
    for (const note of ['a', 'b']) {
      app.platform.network.answer(`${API}/${note}`, { json: { note } });
      app.platform.network.answer(`POST ${SUBMIT}/${note}`, { json: {} });
    }
    app.platform.network.answer(`${API}/c`, { status: 500 });
    const data = { name: 'record', request: { url: `${API}/{filters>/note/value}` } };
    const manifest = adaptiveCard(
      {
        ...(owner === 'content' ? { data } : { data: { path: 'record>/' } }),
        body: [{ type: 'Input.Text', id: 'note', value: '${note}' }],
        actions: [{ type: 'Action.Submit', title: 'Send' }],
      },
      { ...(owner === 'card' && { data }), header: { ...(owner === 'header' && { data }) } },
      {
        filters: { note: { type: 'Search', value: 'a' } },
        actionHandlers: { submit: { url: `${SUBMIT}/{filters>/note/value}` } },
      },
    );
    const card = await showOnPage(manifest);
    const pick = (note: string) => card.getFilters()[0].setValueFromOutside(note);

    // The filter changes at once, but its record has yet to be loaded when the button is pressed.
    pick('b');
    await press('Send');
    // The form still belongs to record `a` while the URL already points to `b`, so the press sends
    // nothing and says so. It flushes, which brings record `b` into view for the second press.
    expect([submitted(), card.getMessage()?.type]).toEqual([[], 'Error']);
    await press('Send');
    expect(submitted()).toEqual([{ note: 'b' }]);

    pick('c');
    await app.platform.flush();
    // Record `c` can't be loaded. Its form disappears altogether, so there is no button left that
    // could send the former record to it.
    expect([all('zt5-button'), card.getBlockingMessage()?.title]).toEqual([
      [],
      'Unable to load the data',
    ]);
    logged.length = 0;
  },
);

it('shows and submits the form for a record that the service does not have yet', async () => {
  // Status 204 means success without a body. It has to count as an empty record and not as a
  // failure, or nobody could enter the first one.
  app.platform.network.answer(API, { status: 204 });
  const body = [{ type: 'Input.Text', id: 'note', value: '${note}' }];
  const actions = [{ type: 'Action.Submit', title: 'Send' }];
  await showOnPage(adaptiveCard({ body, actions }, { data: { request: { url: API } } }));
  const [field] = all('zt5-input');
  field.value = 'Two guests';
  field.dispatchEvent(new app.platform.window.Event('input'));
  await press('Send');
  expect(submitted()).toEqual([{ note: 'Two guests' }]);
});

it.each([[['typed']], [[]]])(
  'shows no empty form where its server answers with a text, and goes on with the next answer: %j',
  async (typed) => {
    const record = { json: { id: 7, note: 'Allergic to nuts' } };
    const body = [{ type: 'Input.Text', id: 'note', value: '${note}' }];
    const card = await showOnPage(adaptiveCard({ body }, { data: { request: { url: API } } }));
    const load = async (answer: object) => {
      app.platform.network.answer(API, answer);
      card.refreshData();
      await app.platform.flush();
    };
    await load(record);
    // The second case types nothing, so its list is empty and the field keeps what the last good
    // record gave it.
    for (const text of typed) {
      const [field] = all('zt5-input');
      field.value = text;
      field.dispatchEvent(new app.platform.window.Event('input'));
    }
    await load({ headers: { 'Content-Type': 'text/plain' }, body: 'Down for maintenance' });
    // The message must not replace the form. The field shows the typed text, or else the value of
    // the last good record.
    expect([card.getMessage()?.type, all('zt5-input')[0].value]).toEqual([
      'Error',
      typed[0] ?? 'Allergic to nuts',
    ]);
    expect(logged.splice(0)).toEqual([expect.stringContaining('in place of JSON')]);

    await load(record);
    // The next good answer takes the message away, and typed text still wins over the value in the
    // record.
    expect([card.getBlockingMessage(), all('zt5-input')[0].value]).toEqual([
      null,
      typed[0] ?? 'Allergic to nuts',
    ]);
  },
);

it('submits no expression for what the record lacks', async () => {
  const body = [{ type: 'Input.Text', id: 'phone', value: '${phone}' }];
  const data = { keeper: '${keeper}', mail: '${mail}' };
  const actions = [{ type: 'Action.Submit', title: 'Send', data }];
  await showOnPage(adaptiveCard({ body, actions }, { data: { json: { keeper: 'Ann' } } }));
  await press('Send');
  // An input without a value is left out, so `phone` is absent. In the data of the action, a
  // missing `mail` becomes an empty text, and not the expression itself.
  expect(submitted()).toEqual([{ keeper: 'Ann', mail: '' }]);
});

it.each([
  ['^(a+)+$', `${'a'.repeat(50)}!`],
  ['[', 'a'],
])('an input with the pattern "%s" accepts no text, and holds nobody up', async (regex, text) => {
  const input = { type: 'Input.Text', id: 'code', regex: '${regex}' };
  const actions = [{ type: 'Action.Submit', title: 'Send' }];
  await showOnPage(adaptiveCard({ body: [input], actions }, { data: { json: { regex } } }));

  const [field] = all('zt5-input');
  // An empty text is not held against a pattern, so the optional input can be submitted after all.
  for (const value of [text, '']) {
    field.value = value;
    field.dispatchEvent(new app.platform.window.Event('input'));
    await press('Send');
    expect([field.valueState, submitted()]).toEqual(
      value ? ['Error', []] : ['None', [{ code: '' }]],
    );
  }
  logged.length = 0;
});

it('submits what was refused again as it is, and what was saved only after a change', async () => {
  // Four presses meet three answers. The two refusals leave the text unsaved, so it may go out
  // again, also after a refresh. The third press saves it, and the fourth sends nothing because
  // nothing has changed since.
  const statuses = [500, 500, 200];
  app.platform.network.answer(`POST ${SUBMIT}`, () => ({ status: statuses.shift()!, json: {} }));
  const [body, title] = [[{ type: 'Input.Text', id: 'note' }], 'Send'];
  const send = { type: 'Action.Submit', title, disabledUnlessAssociatedInputsChange: true };
  const data = { json: { at: 1 } };
  const card = await showOnPage(adaptiveCard({ body, actions: [send] }, { data }));

  const [field] = all('zt5-input');
  field.value = 'Mine';
  field.dispatchEvent(new app.platform.window.Event('input'));
  await press(title);
  await press(title);
  card.refreshData();
  await app.platform.flush();
  await press(title);
  await press(title);
  expect(submitted()).toEqual(Array(3).fill({ note: 'Mine' }));
  logged.length = 0;
});

// In the first row the input is not bound to the record, so each text is an order of its own and
// the refused one must be reported. In the second it edits a field of the record, where the later
// text, which was accepted, supersedes the refused one.
it.each([
  ['an order that was refused before the next one was taken', {}, ['Error']],
  ['no refused text of a record that has the latest one', { value: '${note}' }, []],
])('tells of %s', async (_, value, types) => {
  const type = (text: string) => {
    const [field] = all('zt5-input');
    field.value = text;
    field.dispatchEvent(new app.platform.window.Event('input'));
    all('zt5-button')[0].click();
  };
  const statuses = [503, 200];
  app.platform.network.answer(`POST ${SUBMIT}`, () => {
    // True only for the first request, so the second text is typed and sent while the first is
    // unanswered. The first then gets 503 and the second 200.
    if (statuses.length === 2) {
      // on a slow link
      type('8 pastas');
    }
    return { status: statuses.shift()!, json: {} };
  });
  const body = [{ type: 'Input.Text', id: 'note', ...value }];
  const actions = [{ type: 'Action.Submit', title: 'Send' }];
  const data = { json: { id: 'table 5', note: '' } };
  const card = await showOnPage(adaptiveCard({ body, actions }, { data }));

  type('12 soups');
  await app.platform.flush();
  expect(submitted()).toEqual([{ note: '12 soups' }, { note: '8 pastas' }]);
  const message = card.getBaseContent()!.getMessage();
  expect(message ? [message.type] : []).toEqual(types);
  logged.length = 0;
});

describe('the hidden version of a record', () => {
  let record: { id?: number; version: number; note: string };
  let card: Card;
  let sent: object[];

  const showRecord = async (configuration?: object) => {
    record = { version: 1, note: 'Sound' };
    // Spreads `record` last, so its own `id` replaces the 7 if it has one. The answer is a
    // function and thus sees the latest `record` at each request.
    app.platform.network.answer(API, () => ({ json: { id: 7, ...record } }));
    const entry = (title: string, ...inputs: object[]) => {
      const actions = [{ type: 'Action.Submit', title, data: { title } }];
      return { type: 'Container', items: [...inputs, { type: 'ActionSet', actions }] };
    };
    // The user never sees this input. It tells the service which version of the record the text
    // was written for, so that a change made in between can be noticed.
    const version = { type: 'Input.Text', id: 'version', isVisible: false, value: '${version}' };
    const note = { type: 'Input.Text', id: 'note', value: '${note}' };
    const body = [
      entry('Save', version, note),
      entry('Save the next', { type: 'Input.Text', id: 'next' }),
    ];
    const data = { request: { url: API } };
    card = await showOnPage(adaptiveCard({ body }, { data }, configuration));
    sent = [];
    // Records the form data of each action, including those that end in a failed request or in
    // none.
    card.attachAction((event) => sent.push(event.getParameter('formData')));
  };
  const type = (text: string) => {
    // The hidden version is also drawn as a `zt5-input` and comes first, so the note has index 1
    // and the input of the other entry index 2.
    const field = all('zt5-input')[1];
    field.value = text;
    field.dispatchEvent(new app.platform.window.Event('input'));
  };
  const refreshWith = async (version: number, note: string) => {
    record = { version, note };
    card.refreshData();
    await app.platform.flush();
  };

  const noAnswer = () => Promise.reject(new Error('No network'));
  // Version 2 arrives while text written for version 1 is in the field, so the first press must
  // still say 1. After a 409 the next press may say 2, as the user has been told of the conflict.
  // The other answers tell nothing about the version, so it stays at 1.
  it.each([
    ['a refusal', SEND, { status: 409, json: {} }, ['1', '2']],
    ['a failure of the server', SEND, { status: 503, json: {} }, ['1', '1']],
    ['the end of the session', SEND, { status: 401, json: {} }, ['1', '1']],
    ['the page of a login', SEND, { body: '<input type="password">' }, ['1', '1']],
    ['no answer', SEND, noAnswer, ['1', '1']],
    ['no answer for its token', TOKEN, noAnswer, ['1', '1']],
  ])(
    'lets no text be replaced unseen that comes while another is typed, nor after %s',
    async (_, request, answer, versions) => {
      const submit = { url: SUBMIT, headers: { token: '{{csrfTokens.t}}' } };
      await showRecord({
        csrfTokens: { t: { data: { request: { url: TOKEN } } } },
        actionHandlers: { submit },
      });
      // The token can be had at first. The row about the token overrides this answer in the next
      // line; the others override that of the submission.
      app.platform.network.answer(TOKEN, { headers: { 'X-CSRF-Token': 't' }, json: {} });
      app.platform.network.answer(request, answer);
      type('Sooty');
      await refreshWith(2, 'Cracked');
      await press('Save');
      await press('Save');
      expect(sent).toMatchObject(versions.map((version) => ({ version, note: 'Sooty' })));
      logged.length = 0;
    },
  );

  it('stays for what is corrected once the service has refused it for another reason', async () => {
    await showRecord();
    app.platform.network.answer(`POST ${SUBMIT}`, { status: 422, json: {} });
    type('S');
    await press('Save');
    // Brings the same version again, with the refused text still in the field. The correction that
    // follows is therefore still based on version 1, also when version 2 arrives.
    await refreshWith(1, 'Sound');
    type('Sooty');
    await refreshWith(2, 'Cracked');
    await press('Save');
    expect(sent).toMatchObject([{ version: '1' }, { version: '1', note: 'Sooty' }]);
    logged.length = 0;
  });

  // Saving another entry says nothing about the note. Whether it was typed before or after that
  // press, its version must remain 1, though the record has moved on to 2.
  it.each([
    ['before', () => type('Sooty'), () => {}],
    ['once', () => {}, () => type('Sooty')],
  ])('stays for what is typed %s another entry is saved', async (_, before, after) => {
    await showRecord();
    before();
    await press('Save the next');
    after();
    await refreshWith(2, 'Cracked');
    await press('Save');
    expect(sent).toMatchObject([{ version: '1' }, { version: '1' }]);
  });

  // The change to version 2 is the user's own here. What was typed after the press builds on it,
  // so the next press says 2. With no handler configured, a listener that takes the data counts as
  // saving.
  it.each([
    ['by the card', {}],
    ['by a listener', { actionHandlers: {} }],
  ])('follows what its user has saved %s', async (_, configuration) => {
    await showRecord(configuration);
    type('Sooty');
    await press('Save');
    type('Sooty, loose');
    await refreshWith(2, 'Sooty');
    await press('Save');
    expect(sent).toMatchObject([{ version: '1' }, { version: '2' }]);
  });

  it('follows it also where another record is in view by the time of the answer', async () => {
    // Replaces the app of the hook, because the answer below has to wait for something that
    // happens in the page while the request is open.
    ({ app, logged } = await startApp(dist, 'android', 'real'));
    await showRecord();
    app.platform.network.answer(`POST ${SUBMIT}`, async () => {
      type('Sooty, loose');
      record = { id: 8, version: 1, note: 'Blocked' };
      card.refreshData();
      // Holds the answer back until record 8 is on display, so the success arrives when the form
      // shows a different record from the one that was saved.
      await vi.waitUntil(() => all('zt5-input')[1]?.value === 'Blocked');
      return { json: {} };
    });
    type('Sooty');
    await press('Save');
    await refreshWith(2, 'Sooty');
    // Replaces the waiting answer; the second press would otherwise switch records again.
    app.platform.network.answer(`POST ${SUBMIT}`, { json: {} });
    await press('Save');
    // Back at record 7, the text typed during the request has survived, and its version has
    // followed to 2.
    expect(sent).toMatchObject([{ version: '1' }, { version: '2', note: 'Sooty, loose' }]);
    logged.length = 0;
  });
});

it('keeps what is typed for the other entries of a list while one is sent', async () => {
  // Expanded once per request in the data, which gives the inputs `note-1` and `note-2` with a
  // button beside each.
  const items = [
    { type: 'Input.Text', id: 'note-${id}' },
    { type: 'ActionSet', actions: [{ type: 'Action.Submit', title: 'Send ${id}' }] },
  ];
  const body = [{ type: 'Container', $data: '${requests}', items }];
  const data = { json: { requests: [{ id: 1 }, { id: 2 }] } };
  const actions = [{ type: 'Action.Submit', title: 'Send all' }];
  const card = await showOnPage(adaptiveCard({ body, actions }, { data }));
  const textsAfter = async (title: string) => {
    await press(title);
    card.refreshData();
    await app.platform.flush();
    return all('zt5-input').map(({ value }) => value);
  };

  for (const [index, field] of all('zt5-input').entries()) {
    field.value = `For ${index + 1}`;
    field.dispatchEvent(new app.platform.window.Event('input'));
  }
  // The button of the first entry clears that entry alone. The one at the level of the card sends
  // both, after which both are empty.
  expect(await textsAfter('Send 1')).toEqual(['', 'For 2']);
  expect(await textsAfter('Send all')).toEqual(['', '']);
});

it.each([
  ['by the card', {}],
  ['by a listener', { actionHandlers: {} }],
])(
  'tells of what was typed for a record that a refresh takes away, until that is sent %s',
  async (_, configuration) => {
    const body = [{ type: 'Input.Text', id: 'note' }];
    const refusal = { type: 'AdaptiveCard', body: [{ type: 'Input.Text', id: 'reason' }] };
    const actions = [
      { type: 'Action.Submit', title: 'Send' },
      { type: 'Action.ShowCard', title: 'Refuse', card: refusal },
    ];
    const tell = (id: number) => app.platform.network.answer(API, { json: { id } });
    tell(1);
    const data = { request: { url: API } };
    const card = await showOnPage(adaptiveCard({ body, actions }, { data }, configuration));
    const sent: unknown[] = [];
    card.attachAction((event) => sent.push(event.getParameter('formData')));
    const type = (text: string, index = 0) => {
      const field = all('zt5-input')[index];
      field.value = text;
      field.dispatchEvent(new app.platform.window.Event('input'));
    };
    const seen: unknown[] = [];
    // Notes after each refresh what the field holds and which message lies over the content, so
    // `seen` has one pair per call.
    const refresh = async (id: number) => {
      tell(id);
      card.refreshData();
      await app.platform.flush();
      seen.push([all('zt5-input')[0].value, card.getBaseContent()!.getMessage()?.text]);
    };

    type('Mine');
    await refresh(1);
    await refresh(2);
    await refresh(1);
    // Opens a second form within the card. Its unfinished text is neither sent with the note nor
    // mentioned in a message afterwards.
    await press('Refuse');
    type('Half a rea', 1);
    await press('Send');
    await refresh(2);
    // The text stays while record 1 is refreshed. Record 2 gets an empty field and a hint about
    // the earlier entries. Back at record 1 the text returns with a message of its own, and once
    // it has been sent, record 2 shows no message.
    expect(seen).toEqual([
      ['Mine', undefined],
      ['', expect.stringMatching(/^Earlier entries could not be sent/)],
      ['Mine', expect.stringMatching(/^Your entries could not be sent/)],
      ['', undefined],
    ]);
    expect(sent).toEqual([{ note: 'Mine' }]);
  },
);

it('looks through a form of many inputs only a few times for a letter and a press', async () => {
  const items = [
    { type: 'Input.Text', id: 'note-${id}' },
    { type: 'ActionSet', actions: [{ type: 'Action.Submit', title: 'Send' }] },
  ];
  const body = [{ type: 'Container', $data: '${requests}', items }];
  const requests = Array.from({ length: 40 }, (_, id) => ({ id }));
  const actions = [{ type: 'Action.Submit', title: 'Send all' }];
  await showOnPage(adaptiveCard({ body, actions }, { data: { json: { requests } } }));

  const { window } = app.platform;
  const renderer = window.kaw.ui.requireSync('kaw/ui/integration/thirdparty/adaptivecards');
  // Set up after the card has been drawn, so that searches during the drawing don't count.
  const search = vi.spyOn(renderer.AdaptiveCard.prototype, 'getAllInputs');
  const [field] = all('zt5-input');
  field.value = 'N';
  field.dispatchEvent(new window.Event('input'));
  await press('Send all');
  expect(submitted()).toHaveLength(1);
  // With 40 inputs, one search per input would already exceed the limit. The bound keeps the cost
  // of a letter and a press from growing with the form.
  expect(search.mock.calls.length).toBeLessThan(requests.length);
});

it('shows the next data as it is after a listener has sent the inputs', async () => {
  const body = [{ type: 'Input.Text', id: 'note' }];
  const actions = [{ type: 'Action.Submit', title: 'Send' }];
  // Without an action handler the card sends no request. Handing the data to the listener has to
  // count as sending, so the refresh empties the field.
  const manifest = adaptiveCard({ body, actions }, { data: { json: {} } }, { actionHandlers: {} });
  const card = await showOnPage(manifest);
  const sent: unknown[] = [];
  card.attachAction((event) => sent.push(event.getParameter('formData')));

  const [field] = all('zt5-input');
  field.value = 'Mine';
  field.dispatchEvent(new app.platform.window.Event('input'));
  await press('Send');
  card.refreshData();
  await app.platform.flush();
  expect([sent, all('zt5-input')[0].value]).toEqual([[{ note: 'Mine' }], '']);
});

// Within a longer text, a missing value and a failing expression leave a gap, while the number 0
// is written. A text that is one expression becomes `null` instead. `formatNumber` fails here
// because `dues` is a string.
it.each([
  ['${keeper} keeps ${hives} hives of ${breed}', ' keeps 0 hives of '],
  ['${if(breed, "bred", "wild")}', 'wild'],
  ['${breed.name}', null],
  ['Due: ${formatNumber(dues, 1)}${concat(keeper, "!")}', 'Due: !'],
  ['${formatNumber(dues, 1)}', null],
])('costs a record with gaps no more than what "%s" can\'t say', async (text, shown) => {
  const data = { json: { keeper: null, hives: 0, dues: '12.50' } };
  await app.call('refreshCard', 'a', adaptiveCard(saying(text), { data }));
  expect(contentOf('a').body).toEqual([{ type: 'TextBlock', text: shown }]);
  logged.length = 0;
});

it('tells once of an expression that fails on each record of a list', async () => {
  const dues = [{ price: '12.50' }, { price: '7.00' }];
  const body = [{ type: 'TextBlock', $data: '${dues}', text: '${formatNumber(price, 1)}' }];
  await app.call('refreshCard', 'a', adaptiveCard({ body }, { data: { json: { dues } } }));
  // Both records fail on the same expression, which gives one line in the log and not two.
  expect(logged.splice(0)).toEqual([expect.stringContaining('formatNumber(price, 1)')]);
});

it("offers no action whose data can't be computed", async () => {
  const actions = [{ type: 'Action.Submit', title: 'Pay', data: { sum: '${mul(price, 2)}' } }];
  const card = adaptiveCard({ ...saying('Due'), actions }, { data: { json: { price: '12.50' } } });
  await app.call('refreshCard', 'a', card);
  // The price is a string, so the product fails. The whole card is answered with an error, since a
  // button with a gap for its sum could send a wrong order.
  expect(contentOf('a').message).toMatchObject({ type: 'error' });
  logged.length = 0;
});

it('answers a card whose whole payload fails its condition as empty', async () => {
  const payload = { ...saying('Due'), $when: `\${isDue}`, $data: { isDue: false } };
  await app.call('refreshCard', 'a', adaptiveCard(payload));
  // The condition is false for the root itself, so there is nothing left to draw and no error
  // either.
  expect(contentOf('a')).toEqual({});
});

it('lets each card decide on markdown, whichever came or went last, and keeps markup out', async () => {
  const text = '**bold** <img src=x> [link](javascript:alert(1))';
  const more = {
    type: 'Action.ShowCard',
    title: 'More',
    card: { type: 'AdaptiveCard', ...saying('**more**') },
  };
  // Markdown is switched on for this card and left off for the next one, although both share one
  // rendering library.
  const first = adaptiveCard({ ...saying(text), actions: [more] }, {}, { enableMarkdown: true });
  const bold = () => all('.ac-textBlock strong').map((element) => element.textContent);

  const card = await showOnPage(first);
  const other = await showOnPage(adaptiveCard(saying('**plain**')));
  // Draws a part of the first card after the second has been created, so a setting shared between
  // the two would show up here.
  await press('More');
  expect(bold()).toEqual(['bold', 'more']);

  other.destroy();
  card.refresh();
  await app.platform.flush();
  // The part opened before is closed again: `refresh` starts the card afresh, unlike
  // `refreshData`.
  expect(bold()).toEqual(['bold']);
  // The markup and the script link remain text; neither becomes an element.
  expect(all('.ac-textBlock img, .ac-textBlock a')).toEqual([]);
  expect(logged).toEqual([]);
});

it('draws new data with what the user has opened, and also once a part with an open one in it is closed', async () => {
  const opening = (title: string, card: object) => ({
    actions: [{ type: 'Action.ShowCard', title, card: { type: 'AdaptiveCard', ...card } }],
  });
  // Two levels: `More` opens a card that holds only a button, and `Comment` within it opens the
  // text.
  const payload = { ...saying('${name}'), ...opening('More', opening('Comment', saying('Open'))) };
  const card = await showOnPage(adaptiveCard(payload, { data: { request: { url: API } } }));
  const textsAfter = async (name: string) => {
    app.platform.network.answer(API, { json: { name } });
    card.refreshData();
    await app.platform.flush();
    return all('.ac-textBlock').map((element) => element.textContent);
  };

  await press('More');
  await press('Comment');
  // New data redraws the card, and both levels are opened again without a press.
  expect(await textsAfter('second')).toEqual(['second', 'Open']);
  // Closes the outer part while the inner one is still open. The inner one must not be drawn after
  // the next refresh.
  await press('More');
  expect(await textsAfter('third')).toEqual(['third']);
});

it('asks no server for a picture that a text names', async () => {
  const text = 'Bob ![photo](https://other.example/seen.png)';
  await showOnPage(adaptiveCard(saying(text), {}, { enableMarkdown: true }));
  // The paragraph shows that the text went through markdown, so the missing picture is not due to
  // plain text.
  expect(all('.ac-textBlock p').length).toBe(1);
  expect(all('.ac-textBlock img')).toEqual([]);
});

// The header has no `td`. Two rows of two columns give 4 cells, with the gap after `Milk` filled
// in. Sixty bare rows under sixty columns would grow into 3600 cells from a short text, so that
// table stays text.
it.each([
  ['|Tea|2|\n|Milk|', 4],
  ['|\n'.repeat(60), 0],
])('draws the table of a text with the rows %j with %i cells', async (rows, count) => {
  const head = count ? '|Name|Sum|\n|-|-|\n' : `${'a|'.repeat(60)}\n${'-|'.repeat(60)}\n`;
  await showOnPage(adaptiveCard(saying(head + rows), {}, { enableMarkdown: true }));
  expect(all('.ac-textBlock td').length).toBe(count);
  expect(all('.ac-textBlock')[0]?.textContent).toContain(count ? 'Milk' : 'a|a|');
});

it('writes the dates of a text in the language and the zone of the page', async () => {
  const page = app.platform.window.kaw.ui.requireSync('kaw/base/i18n/Localization');
  page.setLanguage('de');
  page.setTimezone('Europe/Berlin');
  // Half an hour before midnight in UTC is 00:30 on the first of January in Berlin, so the day,
  // the month and the year all differ from those in the text.
  const moment = '2026-12-31T23:30:00Z';
  const text = `{{DATE(${moment})}} {{DATE(2026-12-31T23:30:00.000Z, SHORT)}} {{TIME(${moment})}}`;
  const facts = [{ title: 'Due', value: `{{DATE(${moment}, LONG)}}` }];
  await showOnPage(
    adaptiveCard({
      body: [
        { type: 'TextBlock', text },
        { type: 'FactSet', facts },
      ],
    }),
  );

  expect(all('.ac-textBlock').map((element) => element.textContent)).toEqual([
    '1.1.2027 Fr., 1. Jan. 2027 00:30',
    'Due',
    'Freitag, 1. Januar 2027',
  ]);
});

it('leaves a price as it is behind a name that turns the direction of writing', async () => {
  const text = '${name} ${fee}';
  // The name ends with a character that reverses the text after it and is not closed, so the
  // digits of the price would appear in a different order.
  const $data = { name: 'Volt\u202e', fee: '81.10' };
  const url = `https://api.example/${text}`;
  const selectAction = { type: 'Action.OpenUrl', url };
  await app.call(
    'refreshCard',
    'a',
    adaptiveCard({ $data, body: [{ type: 'TextBlock', text, selectAction }] }),
  );
  const [block] = contentOf('a').body;
  // The closing character is added right after the name. It is for display only and must not get
  // into the URL.
  expect(block.text).toBe('Volt\u202e\u202c 81.10');
  expect(block.selectAction.url).not.toContain(encodeURIComponent('\u202c'));
});

it('submits what a text is made of as the data has it, in Hebrew as well', async () => {
  const $data = {
    flat: 'דירה 5 קומה 2',
    city: 'חיפה',
    slot: '3 ינואר 2027/A',
    days: ['3 ינואר 2027'],
  };
  // A choice is selected if its value equals `slot`. A direction mark added to one of the two
  // would break the match, and none may reach the service either.
  const choices = [{ $data: '${days}', title: '${$data}', value: '${$data}/A' }];
  const body = [
    { type: 'Input.Text', id: 'address', value: '${flat}, ${city}' },
    { type: 'Input.ChoiceSet', id: 'slot', value: '${slot}', choices },
  ];
  const actions = [{ type: 'Action.Submit', title: 'Send' }];
  await showOnPage(adaptiveCard({ $data, body, actions }));
  await press('Send');
  expect(submitted()).toEqual([{ address: 'דירה 5 קומה 2, חיפה', slot: '3 ינואר 2027/A' }]);
});

it('writes a Date of an extension as services send moments', async () => {
  // Created inside the page, so it is a `Date` of that window and not of the test. Months count
  // from 0, so 2 is March.
  const due = app.platform.run('new Date(Date.UTC(2027, 2, 28, 16, 30))');
  const body = [
    { type: 'TextBlock', text: "${due}, {{DATE(${due})}}, ${addToTime(due, 1, 'Day', 'd.M.')}" },
    { type: 'Input.Date', id: 'due', value: '${due}' },
  ];
  await showOnPage(adaptiveCard({ body }, { data: { json: { due } } }));
  // A date on its own is written in ISO format, which the date function and `addToTime` can read
  // in turn. The date picker gets only the day.
  expect(all('.ac-textBlock')[0].textContent).toBe('2027-03-28T16:30:00.000Z, 3/28/2027, 29.3.');
  expect(all('zt5-date-picker')[0].value).toBe('2027-03-28');
});

it('leaves a gap for a date that the data lacks', async () => {
  const text = 'Seen: {{DATE(${seen}, SHORT)}} {{TIME(${seen})}}, due: {{DATE(${due}T10:00:00Z)}}.';
  const data = { json: { seen: null, due: '' } };
  await app.call('refreshCard', 'a', adaptiveCard(saying(text), { data }));
  // Both functions for the missing date vanish and leave the blank between them. An empty text
  // counts as missing too, even with a time written behind it.
  expect(contentOf('a').body[0].text).toBe('Seen:  , due: .');
});

// Two whole numbers give a whole number, so 7 / 4 is 1. `float` asks for fractions and keeps doing
// so through `if`, `div` and products: 7 / 2 / 2 is 1.75, and 700 / 9 rounds to 77.8. Dividing by
// zero gives `null`.
it.each([
  ['${votes / 4}', 1],
  ['${float(votes) / 4}', 1.75],
  ['${div(float(votes), 2, 2)}', 1.75],
  ['${round(100 * float(votes) / 9, 1)}', 77.8],
  ['${if(votes > 0, float(votes), 0) / 4}', 1.75],
  ['${votes / float(none)}', null],
])('divides the numbers of an adaptive card as "%s" asks for it', async (text, shown) => {
  const data = { json: { votes: 7, none: 0 } };
  await app.call('refreshCard', 'a', adaptiveCard(saying(text), { data }));
  expect(contentOf('a').body[0].text).toBe(shown);
  logged.length = 0;
});

describe('what a row hands to a child card', () => {
  // The values hold quotes, braces, backslashes, backticks and line breaks. Put carelessly into an
  // expression or into JSON, they would end a string early or be computed.
  const ROW = {
    due: '2027-03-28T16:30:00Z',
    group: 'A+',
    name: "O'Neil') + 6*7 + ('${1}",
    key: '{3F2504E0-4F89}',
    share: '\\\\store\\',
    code: "` + toUpper('x') + `",
    quoted: 'Ann","approved":"yes\n',
  };
  const DATED = 'Due {{DATE({{parameters.due}}, SHORT)}}';

  async function showChild(content: object, data?: object) {
    const names = Object.keys(ROW);
    const parameters = Object.fromEntries(names.map((name) => [name, { value: '' }]));
    // Each parameter is bound to the field of the same name in the row, so the child receives the
    // values of `ROW`.
    const given = Object.fromEntries(names.map((name) => [name, `{/${name}}`]));
    const child = 'https://api.example/child';
    app.platform.network.answer(API, { json: ROW });
    app.platform.network.answer(child, {
      json: adaptiveCard(content, data && { data: { json: data } }, { parameters }),
    });
    const actions = [{ type: 'ShowCard', parameters: { manifest: child, parameters: given } }];
    const section = { data: { request: { url: API } }, header: { title: '{/name}', actions } };
    await app.call('refreshCard', 'a', adaptiveCard({}, section));
    // Performs the action in the header of the parent, whereupon the app is told to show the
    // child. Its id is in the message that the app has received.
    await app.call('performAction', 'a', '/kaw.card/header');
    return contentOf(app.received('showCard')[0].cardId);
  }

  // With no data of its own the child is not computed, and with data it is; the value must read
  // the same in both cases. In the last row, a brace within a string literal must not be taken for
  // the end of the expression.
  it.each([
    [DATED, undefined, `Due {{DATE(${ROW.due}, SHORT)}}`],
    [DATED, { id: 7 }, `Due {{DATE(${ROW.due}, SHORT)}}`],
    ["At ${formatDateTime('{{parameters.due}}', 'HH:mm')}", { id: 7 }, 'At 16:30'],
    ["${if('{{parameters.group}}' == group, 'fits', 'differs')}", { group: 'A+' }, 'fits'],
    ["${toUpper('{{parameters.name}}')}", { id: 7 }, ROW.name.toUpperCase()],
    ['{{parameters.key}}', undefined, ROW.key],
    ['{{parameters.share}}', { id: 7 }, ROW.share],
    ['{{parameters.key}}, ${id}, {{parameters.code}}', { id: 7 }, `${ROW.key}, 7, ${ROW.code}`],
    ["${if(id == '}', '', '{{parameters.name}}')}", { id: 7 }, ROW.name],
  ])('is read in %s as it is, with the data %j', async (text, data, expected) => {
    expect(await showChild(saying(text), data)).toMatchObject(saying(expected));
  });

  it.each([undefined, { id: 7 }])(
    'stays one value of the JSON in a text, with the data %j',
    async (data) => {
      const text = '{"name":"{{parameters.quoted}}","share":"{{parameters.share}}"}';
      const { body } = await showChild(saying(text), data);
      // The quoted value contains the end of a JSON string and a further member, `approved`. The
      // result has to parse into the two names of the template and no others.
      expect(JSON.parse(body[0].text)).toEqual({ name: ROW.quoted, share: ROW.share });
    },
  );

  it('goes as it is into the address of a payload', async () => {
    await showChild({ url: 'https://api.example/payload?{{parameters.key}}' });
    // The braces are encoded in the URL, so the address is decoded before it is compared.
    expect(decodeURI(requestsTo('/payload')[0].url)).toContain(`payload?${ROW.key}`);
  });

  it('is no query', async () => {
    const text = "${jPath($root, '{{parameters.name}}')}";
    const { message } = await showChild(saying(text), { id: 7 });
    // As the second argument of `jPath` the value would decide what is read from the data, so the
    // child is answered with an error.
    expect(message.details).toContain('only a query that the manifest holds');
  });
});

it.each([undefined, { json: { id: 7 } }])(
  'sends the JSON in a payload that a service has made as it came, with the data %j',
  async (data) => {
    const state = '{"name":"Ann \\u0022Annie\\u0022 Lee"}';
    const actions = [{ type: 'Action.Submit', title: 'Send', data: { state } }];
    app.platform.network.answer(API, { json: { actions } });
    await showOnPage(adaptiveCard({ url: API }, { data }));
    await press('Send');
    expect(submitted()).toEqual([{ state }]);
  },
);

it('writes the numbers of a text in the language of the page, or the one that it names', async () => {
  app.platform.window.kaw.ui.requireSync('kaw/base/i18n/Localization').setLanguage('de-AT');
  // Two digits, none, a language of its own, and a name that is no language. The last gives the
  // same result as English and does not fail.
  const text =
    "${formatNumber(price, 2)}, ${formatNumber(price, 0)}, ${formatNumber(price, 1, 'en')}, " +
    "${formatNumber(price, 1, 'none!')}";
  const half = '${formatNumber(div(price, 1000), 2)}';
  const body = [
    ...saying(text).body,
    { type: 'Input.Number', id: 'half', label: half, value: half },
  ];
  const actions = [
    { type: 'Action.Submit', data: { half, order: '${string(order)}' } },
    { type: 'Action.OpenUrl', url: `https://shop.example/?half=${half}` },
  ];
  const data = { json: { price: 12500.5, order: 4930001 } };
  await app.call('refreshCard', 'a', adaptiveCard({ ...saying(text), body, actions }, { data }));
  expect(contentOf('a').body[0].text).toBe('12\u00a0500,50, 12\u00a0501, 12,500.5, 12,500.5');
  // The label is meant for reading and gets a decimal comma. The value of the input, the data and
  // the URL keep a point, since programs read them.
  expect(contentOf('a').body[1]).toMatchObject({ label: '12,50', value: '12.50' });
  expect(contentOf('a').actions).toMatchObject([
    { data: { half: '12.50', order: '4930001' } },
    { url: 'https://shop.example/?half=12.50' },
  ]);
});

it('draws each kind of input, reads its value, and leaves nothing behind', async () => {
  const choices = ['a', 'b', 'c'].map((value) => ({ title: value.toUpperCase(), value }));
  const body = [
    { type: 'Input.Text', id: 'url', style: 'url', value: 'x', maxLength: 9, label: 'Address' },
    { type: 'Input.Text', id: 'secret', style: 'password' },
    { type: 'Input.Text', id: 'lines', isMultiline: true, value: 'one' },
    { type: 'Input.Number', id: 'zero', value: 0, min: 0 },
    { type: 'Input.Number', id: 'unset' },
    { type: 'Input.Date', id: 'date', value: '2027-03-01', max: '2027-12-31' },
    { type: 'Input.Time', id: 'time', value: '08:30', label: 'Start' },
    { type: 'Input.Toggle', id: 'on', title: 'On', value: 'y', valueOn: 'y' },
    { type: 'Input.Toggle', id: 'off', title: 'Off' },
    { type: 'Input.ChoiceSet', id: 'list', choices, value: 'b' },
    { type: 'Input.ChoiceSet', id: 'none', choices },
    { type: 'Input.ChoiceSet', id: 'radio', choices, value: 'a', style: 'expanded' },
    {
      type: 'Input.ChoiceSet',
      id: 'many',
      choices,
      value: 'a,c',
      isMultiSelect: true,
      isRequired: true,
    },
  ];
  const actions = [{ type: 'Action.Submit', title: 'Send', style: 'destructive' }];
  const card = await showOnPage(adaptiveCard({ body, actions }));

  const [address, start] = all('zt5-label');
  const [url, secret] = all('zt5-input');
  // The group of choices refers to its description by id. The element is looked up again after the
  // card is destroyed, to see that it went with it.
  const description = `[id="${all('zt5-choice-set[role=group]')[0].getAttribute('aria-describedby')}"]`;
  expect([url.type, url.maxlength, secret.type]).toEqual(['URL', 9, 'Password']);
  expect([address.for, url.getAttribute('accessible-name-ref')]).toEqual([url.id, address.id]);
  expect(all('zt5-time-picker')[0].getAttribute('aria-labelledby')).toBe(start.id);
  expect(all(description)[0].textContent).toBe('Required field');
  expect(all('zt5-button.noIcon[design=Negative]')).toHaveLength(1);

  // Picks the third choice, so `c` is submitted in place of the initial `a`.
  all('input[type=radio]')[2].click();
  await press('Send');
  // Inputs without a value are absent: `secret`, `unset` and `none`. A toggle that is off is sent
  // nevertheless, with the default `false`.
  expect(submitted()).toEqual([
    {
      url: 'x',
      lines: 'one',
      zero: '0',
      date: '2027-03-01',
      time: '08:30',
      on: 'y',
      off: 'false',
      list: 'b',
      radio: 'c',
      many: 'a,c',
    },
  ]);

  card.destroy();
  await app.platform.flush();
  expect(all(description)).toEqual([]);
  expect(logged).toEqual([]);
});

// One choice has a comma in its value. An array names the choices exactly, and a text is split at
// its commas. They are sent in the order of the choice list, whatever the order in `value`.
// `Milky` matches none, and `toEqual` treats the `undefined` like an absent key.
it.each([
  [['Nuts, peanuts', 'Milk'], 'Nuts, peanuts,Milk'],
  [['Milk', 'Nuts, peanuts'], 'Nuts, peanuts,Milk'],
  ['Milk, Nuts', 'Nuts,Milk'],
  ['Milky', undefined],
])('sends several choices as %j has them', async (value, sent) => {
  const choices = ['Nuts', 'Nuts, peanuts', 'Milk'].map((title) => ({ title, value: title }));
  const body = [{ type: 'Input.ChoiceSet', id: 'allergies', isMultiSelect: true, choices, value }];
  await showOnPage(adaptiveCard({ body, actions: [{ type: 'Action.Submit', title: 'Send' }] }));
  await press('Send');
  expect(submitted()).toEqual([{ allergies: sent }]);
});

it('gives its pictures addresses that the app can resolve, and its links no script', async () => {
  const { network } = app.platform;
  const json = adaptiveCard({
    $data: { link: 'java\nscript:alert()', links: ['javascript:alert()'], picture: 'img/a.png' },
    backgroundImage: { url: 'b.png' },
    body: [
      {
        type: 'Image',
        url: '${picture}',
        selectAction: { type: 'Action.OpenUrl', url: '${link}' },
      },
      { type: 'Image', url: 'data:image/png;base64,AA==' },
    ],
    actions: [
      { type: 'Action.OpenUrl', url: 'https://shop.example', iconUrl: 'icon:Cart' },
      { type: 'Action.ShowCard', card: { actions: [{ type: 'action.openurl', url: '${link}' }] } },
      { type: 'Action.Submit', data: { url: '${link}' } },
      { type: 'Action.Submit', data: [{ url: '${picture}' }] },
      { type: 'Action.OpenUrl', url: '${links}' },
    ],
  });
  network.answer('https://api.example/cards/a.json', { json });
  await app.call('refreshCard', 'a', 'https://api.example/cards/a.json');

  const { backgroundImage, body, actions } = contentOf('a');
  const resolved = [backgroundImage.url, body[0].url, body[1].url].map((url) =>
    app.platform.call('resolveUrl', url),
  );
  expect(resolved).toEqual([
    'https://api.example/cards/b.png',
    'https://api.example/cards/img/a.png',
    'data:image/png;base64,AA==',
  ]);
  // Links that would run a script become empty, also in a nested card whose action type is in
  // lower case. The same text under `data` is content to submit and stays as it is, as does the
  // relative picture there.
  expect([body[0].selectAction.url, actions]).toMatchObject([
    '',
    [
      { url: 'https://shop.example', iconUrl: 'icon:Cart' },
      { card: { actions: [{ url: '' }] } },
      { data: { url: 'java\nscript:alert()' } },
      { data: [{ url: 'img/a.png' }] },
      { url: [''] },
    ],
  ]);
});
