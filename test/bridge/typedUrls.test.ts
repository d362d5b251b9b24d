/** What a user types stays in its place in the URLs that a card asks for. */
import { beforeEach, expect, it } from 'vitest';
import type { NativeApp } from '../../tools/NativeApp.ts';
import { startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

/**
 * Each test shows a card through refreshCard, changes a filter or form value through the bridge,
 * and reads back the latest request that the simulated network recorded. The order matters: the
 * card has to stand before its value is set, and the assertion looks at the request that follows.
 * Expected values are the URL or body as sent, so they show which characters of a value were
 * escaped and which kept their meaning.
 */
const dist = useBuild();
const API = 'https://api.example/v1/';

let app: NativeApp;

beforeEach(async () => {
  ({ app } = await startApp(dist, 'android'));
  app.platform.network.answer(API, { json: [] });
});

/** The latest request to the API, from where its paths begin. */
function lastRequest() {
  // Searches from the end, because refreshing the card may already have sent a request with the
  // filter still empty. With no request to the API at all, reading its url throws and fails the
  // test.
  const request = app.platform.network.requests.findLast(({ url }) => url.startsWith(API))!;
  return { url: request.url.slice(API.length), body: Buffer.from(request.body ?? '').toString() };
}

/**
 * Unescaped, the & would start a second parameter and the # would cut off the rest, so q must
 * arrive as a%26admin%3D1%23.
 */
const QUERY = 'a&admin=1#';
/**
 * Unescaped, the two .. segments would climb out of the path; with %2F for each slash the value
 * stays a single segment.
 */
const PATH = '../../admin';

/**
 * The keys of choice and key hold /, ?, =, quotes and a space on purpose, to set values the card
 * itself offers against values typed by a user.
 */
function filteredCard(request: object) {
  const filters = {
    text: { type: 'Search' },
    choice: { type: 'ComboBox', items: [{ key: 'a/b', title: 'A & B' }] },
    key: { type: 'Select', items: [{ key: 'x/y?z=1' }, { key: '용평 "2"' }] },
  };
  return {
    'kaw.app': { id: 'test.typed', type: 'card' },
    'kaw.card': {
      type: 'List',
      configuration: { filters },
      data: { request },
      content: { item: { title: '{name}' } },
    },
  };
}

// Each row gives the URL after API, the filter, the value set and the URL expected. Within an
// OData literal a quote is doubled before it is escaped, so O'Brien ends as O%27%27Brien. A lone
// surrogate, on which encodeURIComponent would throw, becomes %EF%BF%BD. A lone .. is altered in a
// path but stays in a query. Keys from the card's items keep their slashes when they make up the
// path.
it.each([
  ['items?q={filters>/text/value}&n=1', 'text', QUERY, 'items?q=a%26admin%3D1%23&n=1'],
  ["items?q={path: 'filters>/text/value'}", 'text', QUERY, 'items?q=a%26admin%3D1%23'],
  ["items?q={model: 'filters', path: '/text/value'}", 'text', QUERY, 'items?q=a%26admin%3D1%23'],
  ["items/{parts: ['filters>/text/value']}/x", 'text', PATH, 'items/..%2F..%2Fadmin/x'],
  [
    "items?q={parts: [{path: 'filters>/text/value'}, {value: '}'}], formatter: 'format.text'}",
    'text',
    QUERY,
    'items?q=a%26admin%3D1%23',
  ],
  [
    `items?$filter=name eq '{"model": "filters", "path": "/text/value"}'`,
    'text',
    "O'Brien",
    'items?$filter=name%20eq%20%27O%27%27Brien%27',
  ],
  ['items?q={{filters.text}}&n={= 1 + 1 }', 'text', QUERY, 'items?q=a%26admin%3D1%23&n=2'],
  ['items?q={{filters.text}}', 'text', 'half \ud83d', 'items?q=half%20%EF%BF%BD'],
  ['items?q={filters>/text/value}', 'text', 'half \ud83d', 'items?q=half%20%EF%BF%BD'],
  ['items/{filters>/text/value}/x', 'text', PATH, 'items/..%2F..%2Fadmin/x'],
  ['items/{{filters.text}}/x', 'text', '..', 'items/%252E/x'],
  ['items/{filters>/text/value}/x', 'text', '..', 'items/%252E/x'],
  ['items?q={filters>/text/value}', 'text', '..', 'items?q=..'],
  ['items?q={filters>/choice/value}', 'choice', 'a&b', 'items?q=a%26b'],
  [
    "items?$filter=name eq '{filters>/text/value}'",
    'text',
    "O'Brien",
    'items?$filter=name%20eq%20%27O%27%27Brien%27',
  ],
  ["items('{{filters.text}}')", 'text', "' or '", "items('''%20or%20''')"],
  ['{filters>/choice/selectedItem/key}', 'choice', 'a/b', 'a/b'],
  ['{filters>/key/value}', 'key', 'x/y?z=1', 'x/y?z=1'],
  // expressions see the text itself
  ['items?{= ${filters>/text/value} }', 'text', 'a=1&b=2', 'items?a=1&b=2'],
  ["{= 'items?q=' + encodeURIComponent('{{filters.text}}') }", 'text', 'a&b', 'items?q=a%26b'],
])('asks for %s when the filter "%s" is %s', async (url, filter, typed, asked) => {
  await app.call('refreshCard', 'a', filteredCard({ url: API + url }));
  await app.call('setFilterValue', 'a', filter, typed);

  expect(lastRequest().url).toBe(asked);
});

it('keeps to its quotes in a parameter for OData, and is as it was typed in any other', async () => {
  const value = "'{filters>/text/value}'";
  // Only $filter has the value inside quotes in a parameter starting with $, so only there is the
  // quote doubled; $search has no quotes around it, and note is no OData parameter.
  const parameters = { $filter: `name eq ${value}`, $search: '{filters>/text/value}', note: value };
  await app.call('refreshCard', 'a', filteredCard({ url: API, parameters }));
  await app.call('setFilterValue', 'a', 'text', "O'Brien");

  // Reading through searchParams undoes the percent-encoding, which leaves just the doubling of
  // quotes to compare.
  expect(Object.fromEntries(new URL(API + lastRequest().url).searchParams)).toEqual({
    $filter: "name eq 'O''Brien'",
    $search: "O'Brien",
    note: "'O'Brien'",
  });
});

it.each([
  ['text', 'a HTTP/1.1&admin=1', 'a%20HTTP%2F1.1%26admin%3D1'],
  ['key', '용평 "2"', '%EC%9A%A9%ED%8F%89%20%222%22'],
])('keeps to the request line of a batch when "%s" is %s', async (filter, value, sent) => {
  // The inner URL becomes part of a text line in the POST body, where a bare space would end it
  // early. So even a key the card offers is escaped here.
  const batch = { all: { method: 'GET', url: `items?q={filters>/${filter}/value}` } };
  await app.call('refreshCard', 'a', filteredCard({ url: API, method: 'POST', batch }));
  await app.call('setFilterValue', 'a', filter, value);

  expect(lastRequest().body).toContain(`GET items?q=${sent} HTTP/1.1`);
});

it('keeps to it where a form is sent', async () => {
  const items = [
    { id: 'note', type: 'TextArea' },
    { id: 'pick', type: 'ComboBox', items: [{ key: 'a/b', title: 'A' }] },
  ];
  // The picked key comes from the card's items and keeps its slash, while the note is free text
  // and is escaped.
  const submit = { url: `${API}{form>/pick/key}?note={form>/note}` };
  await app.call('refreshCard', 'a', {
    'kaw.app': { id: 'test.form', type: 'card' },
    'kaw.card': {
      type: 'Object',
      configuration: { actionHandlers: { submit } },
      content: { groups: [{ items }] },
      footer: { actionsStrip: [{ text: 'Send', actions: [{ type: 'Submit' }] }] },
    },
  });
  await app.call('updateForm', 'a', 'note', { value: QUERY });
  await app.call('updateForm', 'a', 'pick', { key: 'a/b' });
  // Both form values are set first, since the submit address is expected to hold them; the path
  // points to the Submit action in the card's footer.
  await app.call('performAction', 'a', '/kaw.card/footer/actionsStrip/0');

  expect(lastRequest().url).toBe('a/b?note=a%26admin%3D1%23');
});
