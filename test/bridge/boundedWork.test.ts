/** A server that answers without end, or has the card compute without end, costs no more than a bound. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { NativeApp } from '../../tools/NativeApp.ts';
import { startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const API = 'https://other.example';
const STOCK = 'https://files.example/stock';

let app: NativeApp;
let logged: string[];

beforeEach(async () => {
  ({ app, logged } = await startApp(dist, 'android', 'real'));
});

const contentOf = (id: string) => app.manifestOf(id)?.['kaw.card'].content;

describe('an adaptive card', () => {
  const show = (content: object, section: object = {}) =>
    app.call('refreshCard', 'a', {
      'kaw.app': { id: 'test.adaptive', type: 'card' },
      'kaw.card': { type: 'AdaptiveCard', content, ...section },
    });

  it('shows the first of very many rows, and says so until there are fewer', async () => {
    const rows = Array.from({ length: 2_000 }, (_, index) => ({ name: `Row ${index}` }));
    const block = { type: 'TextBlock', $data: '${rows}', text: '${name} of ${count($root.rows)}' };
    const request = { url: `${API}/rows?q={filters>/search/value}` };
    const configuration = { filters: { search: { type: 'Search' } } };
    const shown = () => [
      contentOf('a').body.at(-1).text,
      app.manifestOf('a')!['kaw.card'].messageStrip?.text,
    ];

    app.platform.network.answer(`${API}/rows`, ({ url }) => ({
      json: { rows: url.endsWith('=few') ? rows.slice(0, 2) : rows },
    }));
    await show({ body: [block] }, { configuration, data: { request } });
    expect(shown()).toEqual([
      'Row 999 of 2000',
      'Only the first 1000 entries of a list are shown.',
    ]);

    await app.call('setFilterValue', 'a', 'search', 'few');
    expect(shown()).toEqual(['Row 1 of 2', undefined]);
  });

  const DOUBLED = Array(30).fill('foreach(createArray(').join('');
  it.each([
    ['a long list', '${count(range(1, 30000000))}'],
    ['loops in loops', `\${foreach(range(1, 9999), x, foreach(range(1, 9999), y, x + y))}`],
    ['lists of lists', `\${${DOUBLED}1${'), x, createArray(x, x, x, x))'.repeat(30)}}`],
    ['a text of texts', `\${replace(join(range(1, 9999), 'a'), 'a', join(range(1, 9999), 'b'))}`],
    ['a query', "${jPath(json('[[[[[[[[[[1]]]]]]]]]]'), '..*..*..*..*..*..*..*..*..*')}"],
  ])('gives up on %s that a fetched payload computes', async (_, text) => {
    app.platform.network.answer(`${API}/payload`, {
      json: { body: [{ type: 'TextBlock', text }] },
    });
    const reason = /takes too long|too much|only a query/;

    await show({ url: `${API}/payload`, $data: { a: 1 } });
    expect(contentOf('a').message?.details).toMatch(reason);
    await show({ url: `${API}/payload` }, { data: { json: { a: 1 } } });
    expect(contentOf('a').message?.details).toMatch(reason);
  });

  it('shows a long form of the manifest also where a slow phone takes seconds to read it', async () => {
    let time = 0;
    vi.spyOn(app.platform.window.performance, 'now').mockImplementation(() => (time += 100));
    const items = Array.from({ length: 30 }, (_, index) => ({
      type: 'Input.Text',
      id: `answer${index}`,
      label: `\${questions[${index}]}`,
    }));
    await show({ $data: { visits: [] }, body: [{ type: 'Container', $data: '${visits}', items }] });
    expect(contentOf('a')).toEqual({ body: [] });
  });

  it('looks for patterns that never end on their own, and for those of the manifest as ever', async () => {
    const text = `\${isMatch(text, pattern)} \${isMatch(text, '(?i)^A+!$')} \${jPath($root, '.text')}`;
    const $data = { text: `${'a'.repeat(50)}!`, pattern: '^(a+)+$' };
    await show({ $data, body: [{ type: 'TextBlock', text }] });
    expect(contentOf('a').body[0].text).toBe(`false true ${$data.text}`);
  });
});

it.each([
  ['List', { item: { title: '{name}' } }],
  ['Calendar', { item: { template: { title: '{name}', startDate: '2027-01-12' } } }],
  ['Object', { groups: [{ items: [{ id: 'name', type: 'ComboBox', item: { path: '/rows' } }] }] }],
  ['List', { item: { title: '{name}' }, maxItems: 3 }, 'Select'],
])(
  'a card of the type %s says that it or its filter takes only some entries, until all are there',
  async (type, content, filterType?: string) => {
    const rows = Array.from({ length: 1001 }, (_, index) => ({ name: `Row ${index}` }));
    app.platform.network.answer(`${API}/rows`, ({ url }) => ({
      json: { rows: url.endsWith('=few') ? rows.slice(1) : rows },
    }));
    const data = { request: { url: `${API}/rows?q={filters>/search/value}` }, path: '/rows' };
    const name = filterType && { type: filterType, data, item: { template: { title: '{name}' } } };
    const section = {
      type,
      configuration: { filters: { search: { type: 'Search' }, ...(name && { name }) } },
      data,
      content,
    };
    const message = () => app.manifestOf('a')!['kaw.card'].messageStrip?.text;

    await app.call('refreshCard', 'a', { 'kaw.app': { id: 'test.many' }, 'kaw.card': section });
    expect(message()).toBe('Only the first 1000 entries of a list are shown.');
    await app.call('hideMessage', 'a');
    await app.call('setFilterValue', 'a', 'search', 'as many');
    expect(message()).toBeUndefined();
    await app.call('setFilterValue', 'a', 'search', 'few');
    await app.call('setFilterValue', 'a', 'search', 'many');
    expect(message()).toContain('1000');
    await app.call('setFilterValue', 'a', 'search', 'few');
    expect(message()).toBeUndefined();
  },
);

it('gives a field and an expression no pattern, text or list that never ends', async () => {
  const validations = [{ pattern: '{/pattern}', message: 'Odd' }];
  app.platform.network.answer(`${API}/form`, { json: { pattern: '^(a+)+$', stars: 5e8, few: 3 } });
  await app.call('refreshCard', 'a', {
    'kaw.app': { id: 'test.form', type: 'card' },
    'kaw.card': {
      type: 'Object',
      data: { request: { url: `${API}/form` } },
      content: { groups: [{ items: [{ id: 'note', type: 'Input', validations }] }] },
      header: {
        type: 'Numeric',
        title: "{= 'aaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaa!'.search(${/pattern}) }",
        subTitle: "{= '*'.repeat(${/stars}) }",
        unitOfMeasurement: "{= Array(${/stars}).fill('*').join('') }",
        details: "{= Array(${/few} + 1).join('*') }",
      },
    },
  });
  expect(app.manifestOf('a')!['kaw.card'].header).toEqual({
    type: 'Numeric',
    title: -1,
    details: '***',
  });

  const messageFor = async (value: string) => {
    await app.call('updateForm', 'a', 'note', { value });
    return contentOf('a').groups[0].items[0].messageText;
  };
  expect(await messageFor(`${'a'.repeat(60)}!`)).toBe('Odd');
  expect(await messageFor('aaa')).toBeUndefined();
});

describe('a list whose rows each show the same', () => {
  const show = async (title: string, text: string) => {
    const rows = Array.from({ length: 500 }, () => ({ day: '2027-01-12' }));
    app.platform.network.answer(`${API}/rows`, { json: { text, rows } });
    const data = { request: { url: `${API}/rows` } };
    await app.call('refreshCard', 'a', {
      'kaw.app': { id: 'test.same', type: 'card' },
      'kaw.card': { type: 'List', data, content: { data: { path: '/rows' }, item: { title } } },
    });
    return contentOf('a');
  };

  it('comes as an error where the text is too long for so many', async () => {
    expect((await show('{/text}', 'a'.repeat(1000))).groups[0].items).toHaveLength(500);
    expect((await show('{/text}', 'a'.repeat(50_000))).message.description).toMatch(/too much/);
  });

  it('reads no endless pattern for each', async () => {
    const title = '{= format.dateTime(${day}, {pattern: ${/text}}) }';
    expect((await show(title, 'd.M.')).groups[0].items[0].title).toBe('12.1.');
    expect((await show(title, 'd.M.'.repeat(1000))).groups[0].items[0].title).toBeUndefined();
  });
});

it('loads parts that read each other only so often when the answers are never the same', async () => {
  let count = 0;
  app.platform.network.answer(`${API}/next`, () => ({ json: { value: Math.min(++count, 1000) } }));
  const reading = (other: string) => ({ request: { url: `${API}/next?{${other}>/value}` } });
  await app.call('refreshCard', 'a', {
    'kaw.app': { id: 'test.circle', type: 'card' },
    'kaw.card': {
      type: 'List',
      data: { name: 'first', ...reading('second') },
      header: { title: '{/value}', data: { name: 'second', ...reading('first') } },
    },
  });

  expect(count).toBeLessThan(150);
  expect(logged.join()).toContain('read each other');
});

it('shows an error in place of parameters that double each other', async () => {
  const parameters = Object.fromEntries(
    Array.from({ length: 30 }, (_, index) => [
      `p${index}`,
      { value: `{{parameters.p${index + 1}}}`.repeat(2) },
    ]),
  );
  await app.call('refreshCard', 'a', {
    'kaw.app': { id: 'test.doubling', type: 'card' },
    'kaw.card': { type: 'List', configuration: { parameters }, header: { title: 'a' } },
  });

  expect(contentOf('a').message.description).toContain('too many placeholders');
});

describe('a component card over an OData service', () => {
  const requests = () =>
    app.platform.network.requests.filter(({ url }) => url.includes('/service/Products'));
  const text = () =>
    app.platform.window.document.querySelector('.kawUiComponentContainer')?.textContent;

  it('asks no more of a service whose pages go in circles', async () => {
    const uri = `${STOCK}/service/Products(1)`;
    const row = { __metadata: { uri, type: 'Shop.Product' }, ID: 1, Name: 'Again' };
    app.platform.network.answer(`${STOCK}/service/Products`, {
      json: { d: { results: [row], __next: `${STOCK}/service/Products?$skiptoken=1` } },
    });
    await app.call('refreshCard', 'stock', `${STOCK}/manifest.json`);

    expect(text()?.match(/Again/g)).toHaveLength(1);
    expect(requests()).toHaveLength(2);
  });

  it('goes through large metadata in one go', async () => {
    const rows = Array.from({ length: 1500 }, (_, index) => `<EntityType Name="T${index}"/>`);
    const path = join(import.meta.dirname, '../../examples/stock/service/$metadata');
    const metadata = readFileSync(path, 'utf8').replace('<EntityContainer', `${rows.join('')}$&`);
    const lists = vi.spyOn(app.platform.window.Element.prototype, 'children', 'get');
    app.platform.network.answer(`${STOCK}/service/$metadata`, metadata);
    await app.call('refreshCard', 'stock', `${STOCK}/manifest.json`);

    // a live list costs the square of its length to go through
    const lengths = lists.mock.results.map(({ value }) => value.length);
    expect(Math.max(0, ...lengths)).toBeLessThan(100);
    expect(text()).toContain('Claw hammer');
  });

  it('keeps what a failing service says out of the log', async () => {
    app.platform.network.answer(`${STOCK}/service/Products`, {
      status: 500,
      json: { error: { code: 'X', message: { lang: 'en', value: 'Mara earns 5000' } } },
    });
    await app.call('refreshCard', 'stock', `${STOCK}/manifest.json`);

    expect(logged.join()).toContain('status code 500');
    expect(logged.join()).not.toContain('Mara');
  });
});
