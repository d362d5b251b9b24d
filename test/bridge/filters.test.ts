/*
 * Checks how the filters of a card drive its data, on each platform with a fresh app that already
 * shows the filtered list. A test sets a value with setFilterValue and then reads the latest
 * manifest, the requests that went out and the number of manifests sent. Many tests put a card of
 * their own in place of the example, with answers prepared in the network beforehand. The cases
 * cover unchanged values, failed and repeated requests, entries that arrive late, and filters
 * whose entries and rows depend on each other.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { NativeApp } from '../../tools/NativeApp.ts';
import { PLATFORMS, startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const FOLDER = 'https://files.example/filtered-list/';

describe.each(PLATFORMS)('on %s', (name) => {
  let app: NativeApp;
  let logged: string[];

  beforeEach(async () => {
    // The parentheses are needed because a statement that starts with a brace would be read as a
    // block, not as an assignment to the two variables.
    ({ app, logged } = await startApp(dist, name));
    await app.call('refreshCard', 'a', `${FOLDER}manifest.json`);
  });

  const card = () => app.manifestOf('a')?.['kaw.card'];
  const titles = () => card().content.groups[0].items.map((item: { title: string }) => item.title);
  // Picks the requests for orders by their search parameter, which leaves out the manifest and
  // other files, and shortens them to a readable form such as north.json?search="".
  const orderRequests = () =>
    app.platform.network.requests
      .filter(({ url }) => url.includes('search='))
      .map(({ url }) => decodeURIComponent(url.slice(FOLDER.length)));

  it('resolves the filters with their entries, and loads only the kinds that the card has', () => {
    expect(card().configuration.filters).toEqual({
      region: {
        type: 'Select',
        label: 'Region',
        value: 'north',
        items: [
          { key: 'north', title: 'North' },
          { key: 'south', title: 'South' },
        ],
      },
      customer: { type: 'Search', label: 'Customer', placeholder: 'Search customers', value: '' },
    });
    expect([card().header.subTitle, orderRequests()]).toEqual(['North', ['north.json?search=""']]);
    expect([app.received('updatedManifest').length, logged]).toEqual([1, []]);

    const { kaw } = app.platform.window;
    // For a module that has not been loaded, require gives undefined instead of fetching it. An
    // empty list thus shows that the card did not load controls for kinds of filters that it
    // lacks.
    expect(['ComboBox', 'Popover'].filter((each) => kaw.ui.require(`kaw/m/${each}`))).toEqual([]);
  });

  it('answers a new value with one request and one manifest, which has the new data', async () => {
    await app.call('setFilterValue', 'a', 'region', 'south');

    expect(orderRequests().slice(1)).toEqual(['south.json?search=""']);
    expect(app.received('updatedManifest')).toHaveLength(2);
    expect([card().header.subTitle, titles()]).toEqual(['South', ['Cobalt Freight']]);

    await app.call('setFilterValue', 'a', 'customer', 'x"\\');
    // The typed value has three characters: x, a double quote and a backslash. Inside the quoted
    // search term the last two each get a backslash in front, so the quote can't end the term
    // early.
    expect(orderRequests().slice(2)).toEqual(['south.json?search="x\\"\\\\"']);
    expect([app.received('updatedManifest').length, logged]).toEqual([3, []]);
  });

  it('answers the same value again without a request', async () => {
    await app.call('setFilterValue', 'a', 'region', 'north');
    // The app still gets a second manifest as the answer to its call, although the data is not
    // requested again.
    expect([orderRequests().length, app.received('updatedManifest').length]).toEqual([1, 2]);
  });

  it('asks again for data that has failed to come when the same value is chosen', async () => {
    const url = `${FOLDER}south.json?search=""`;
    app.platform.network.answer(url, { status: 500 });
    await app.call('setFilterValue', 'a', 'region', 'south');
    expect(card().content.message.type).toBe('error');

    app.platform.network.answer(url, { json: { orders: [{ customer: 'Cobalt Freight' }] } });
    await app.call('setFilterValue', 'a', 'region', 'south');
    // Three manifests: the first showing, the one with the error, and the one after the retry. A
    // value counts as unchanged only where its data has arrived.
    expect([titles(), app.received('updatedManifest').length]).toEqual([['Cobalt Freight'], 3]);
  });

  // It carries no failing status and would pass for an answer if the status alone were checked,
  // but it is no data.
  const loginPage = { body: '<html>Sign in</html>', headers: { 'Content-Type': 'text/html' } };

  it.each([
    ['card', { status: 500 }],
    ['content', { status: 500 }],
    ['card', loginPage],
  ])(
    'shows no number of the former region where the data of the %s fails to come (%o)',
    async (place, failure) => {
      const items = ['north', 'south'].map((key) => ({ key }));
      const region = { type: 'Select', value: 'north', items };
      const url = 'https://sales.example/{filters>/region/value}';
      const data = { name: 'sales', request: { url } };
      const section = {
        type: 'List',
        configuration: { filters: { region } },
        header: { type: 'Numeric', mainIndicator: { number: '{sales>/total}' } },
        data: place === 'card' ? data : undefined,
        content: { data: place === 'card' ? undefined : data, item: { title: 'All' } },
      };
      app.platform.network.answerAll({
        'https://sales.example/north': { json: { total: 7 } },
        'https://sales.example/south': failure,
      });
      await app.call('refreshCard', 'a', { 'kaw.app': { id: 'test.sum' }, 'kaw.card': section });

      const numbers: unknown[] = [];
      for (const next of ['south', 'north']) {
        // The number is read before each change and once after the last: 7 for the north,
        // undefined while the south has failed, and 7 again. A 7 in the middle would be the total
        // of the north under the name of the south.
        numbers.push(card().header.mainIndicator?.number);
        await app.call('setFilterValue', 'a', 'region', next);
      }
      expect([...numbers, card().header.mainIndicator?.number]).toEqual([7, undefined, 7]);
    },
  );

  it('shows the rows that a filter brings into an empty list beside a header that has failed', async () => {
    // One answer serves both states and tells them apart by the end of the address: open gives no
    // rows, any other value gives one.
    const rows = (request: { url: string }) => ({
      json: request.url.endsWith('open') ? [] : [{ title: 'one' }],
    });
    app.platform.network.answerAll({
      'https://sales.example/sum': { status: 500 },
      'https://sales.example/rows': rows,
    });
    const section = {
      type: 'List',
      configuration: { filters: { state: { type: 'Search', value: 'open' } } },
      header: { title: '{/sum}', data: { request: { url: 'https://sales.example/sum' } } },
      data: { request: { url: 'https://sales.example/rows?state={filters>/state/value}' } },
      content: { item: { title: '{title}' } },
    };
    await app.call('refreshCard', 'a', { 'kaw.app': { id: 'test.rows' }, 'kaw.card': section });
    expect(card().content.message.type).toBe('error');

    await app.call('setFilterValue', 'a', 'state', 'paid');
    // With the header failed and no rows, the error takes the place of the content. Once there are
    // rows to show, it moves to the message strip, so that it doesn't hide them.
    expect([titles(), card().messageStrip.type]).toEqual([['one'], 'Error']);
  });

  it.each(['Select', 'ComboBox'])(
    'still offers the entries of a %s that the data of the card brings, after that has failed to come',
    async (type) => {
      const item = { path: '/regions', template: { key: '{key}', title: '{name}' } };
      const regions = ['North', 'South'].map((name) => ({ key: name, name }));
      const section = {
        type: 'List',
        configuration: { filters: { region: { type, value: 'North', item } } },
        header: { type: 'Numeric', mainIndicator: { number: '{/total}' } },
        data: { request: { url: 'https://sales.example/{filters>/region/value}' } },
        content: { item: { title: 'All' } },
      };
      app.platform.network.answerAll({
        'https://sales.example/North': { json: { total: 7, regions } },
        'https://sales.example/South': { status: 500 },
      });
      await app.call('refreshCard', 'a', { 'kaw.app': { id: 'test.sum' }, 'kaw.card': section });
      await app.call('setFilterValue', 'a', 'region', 'South');

      const { header, configuration } = card();
      const { value, items } = configuration.filters.region;
      const titles = items.map(({ title }: { title: string }) => title);
      // The failure for the south takes away the number, which belongs to the data, but not the
      // entries that came with the north. Without them the user could not choose the north again.
      expect([header.mainIndicator?.number, value, titles]).toEqual([
        undefined,
        'South',
        ['North', 'South'],
      ]);
    },
  );

  it('takes the key of an entry that is still on its way to a combo box', async () => {
    const url = 'https://sales.example/regions';
    app.platform.network.answer(url, () => {
      // The key is set while the entries are being fetched, so no entry matches it yet. Once they
      // arrive, S has to be turned into the title South and to be the selected key, which the item
      // of the list shows.
      app.platform.call('setFilterValue', 'a', 'region', 'S');
      return { json: [{ key: 'S', title: 'South' }] };
    });
    const item = { template: { key: '{key}', title: '{title}' } };
    const region = { type: 'ComboBox', data: { request: { url } }, item };
    const section = {
      type: 'List',
      configuration: { filters: { region } },
      content: { items: [{ title: '{filters>/region/selectedItem/key}' }] },
    };
    await app.call('refreshCard', 'a', { 'kaw.app': { id: 'test.late' }, 'kaw.card': section });

    const { value, selectedKey } = card().configuration.filters.region;
    expect([value, selectedKey, titles()]).toEqual(['South', 'S', ['S']]);
  });

  it('asks for no rows while the key of the chosen region has failed to come', async () => {
    const url = 'https://sales.example/regions';
    // With no key the address ends after the equals sign, and the server would answer with the
    // rows of all regions. The test expects an error there, because showing those rows as the
    // south would be wrong.
    const rows = 'https://sales.example/rows?region=';
    app.platform.network.answerAll({
      [url]: { status: 500 },
      [rows]: { json: [{ title: 'Of all regions' }] },
      [`${rows}S`]: { json: [{ title: 'Of the south' }] },
    });
    const item = { template: { key: '{key}', title: '{title}' } };
    const region = { type: 'ComboBox', value: 'South', data: { request: { url } }, item };
    const section = {
      type: 'List',
      configuration: { filters: { region } },
      data: { request: { url: `${rows}{filters>/region/selectedItem/key}` } },
      content: { item: { title: '{title}' } },
    };
    const manifest = { 'kaw.app': { id: 'test.unknown' }, 'kaw.card': section };
    await app.call('refreshCard', 'a', manifest);
    expect(card().content.message.type).toBe('error');

    app.platform.network.answer(url, { json: [{ key: 'S', title: 'South' }] });
    await app.call('refreshCard', 'a', manifest);
    expect(titles()).toEqual(['Of the south']);
  });

  it('asks again for data that brings the entries of its filter as well', async () => {
    const rows = 'https://sales.example/rows?region=';
    const regions = [{ key: 'S', title: 'South' }];
    const item = { template: { key: '{sales>key}', title: '{sales>title}' } };
    // The entries of the filter come from the same data whose address needs the key of the chosen
    // entry. The first request therefore goes out without a key.
    const region = { type: 'ComboBox', value: 'South', data: { path: 'sales>/' }, item };
    const section = {
      type: 'List',
      configuration: { filters: { region } },
      data: { name: 'sales', request: { url: `${rows}{filters>/region/selectedItem/key}` } },
      content: { data: { path: 'sales>/' }, item: { title: '{sales>key}' } },
    };
    app.platform.network.answer(rows, { status: 500 });
    await app.call('refreshCard', 'a', { 'kaw.app': { id: 'test.joint' }, 'kaw.card': section });
    expect(card().content.message.type).toBe('error');

    app.platform.network.answerAll({ [rows]: { json: regions }, [`${rows}S`]: { json: regions } });
    // The value is the same as before, but its data has failed, so the request is repeated. Its
    // answer brings the entry for South, and with the key S the rows can be had.
    await app.call('setFilterValue', 'a', 'region', 'South');
    expect(titles()).toEqual(['S']);
  });

  it('shows as many entries as a filter says', async () => {
    const items = ['1', '3'].map((key) => ({ key }));
    const count = { type: 'Select', value: '1', items };
    const json = ['a', 'b', 'c'].map((title) => ({ title }));
    const content = {
      data: { json },
      maxItems: '{filters>/count/value}',
      item: { title: '{title}' },
    };
    const section = { type: 'List', configuration: { filters: { count } }, content };
    // The limit comes from the filter as the text 1, which must count as a number: one of the
    // three rows is shown, and all of them after the change to 3.
    await app.call('refreshCard', 'a', { 'kaw.app': { id: 'test.count' }, 'kaw.card': section });
    expect(titles()).toEqual(['a']);

    await app.call('setFilterValue', 'a', 'count', '3');
    expect([titles(), logged]).toEqual([['a', 'b', 'c'], []]);
  });
});
