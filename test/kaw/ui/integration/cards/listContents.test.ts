/*
 * Checks list and table cards from their manifest to their rows, their resolved description and
 * the actions they fire. The tests share one small set of orders and a few helpers that reach from
 * the card to its content and inner items. Much of the work is comparing the rendered rows with
 * the resolved manifest, which must show the same grouping, order and limits. Other cases feed in
 * missing, misplaced or wrongly typed data and expect a message or a tolerant result. Listeners
 * and mocks are in place before the step they observe, and pending work is flushed before results
 * that arrive later are read.
 */
import { describe, expect, it, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import type { BaseListContent } from '../../../../../src/kaw/ui/integration/cards/BaseListContent.ts';
import type {
  ItemSection,
  ListSection,
  TableSection,
} from '../../../../../src/kaw/ui/integration/cards/list/sections.ts';
import type { CardAction } from '../../../../../src/kaw/ui/integration/manifest.ts';
import { Navigation } from '../../../../../src/kaw/ui/integration/services/Navigation.ts';
import { CardServiceManager } from '../../../../../src/kaw/ui/integration/util/CardServiceManager.ts';
import type { Card } from '../../../../../src/kaw/ui/integration/widgets/Card.ts';
import type { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { press } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';
import { BASE, errors, manifestOf, resolved, show } from '../widgets/cards.ts';

/**
 * The two Oslo orders are not adjacent, so grouping has to reorder them. Valve has a count of zero
 * and is not open, which exposes code that treats zero as missing or ignores a disabled state.
 */
const ORDERS = [
  { name: 'Pump', city: 'Oslo', state: 'Error', count: 3, open: true },
  { name: 'Valve', city: 'Bern', state: 'Success', count: 0, open: false },
  { name: 'Hose', city: 'Oslo', state: 'None', count: 7, open: true },
];
const data = { json: ORDERS };
/**
 * Descending order puts Oslo before Bern, the reverse of the alphabet.
 */
const BY_CITY = { title: '{city}', order: { path: 'city', dir: 'DESC' } };
/**
 * The enabled flag is bound per record, and the parameter carries the name, so a fired action
 * tells which record it came from.
 */
const ACTIONS: CardAction[] = [{ type: 'Custom', enabled: '{open}', parameters: { of: '{name}' } }];

const showCard = (type: string, content: ListSection | TableSection) =>
  show(manifestOf({ type, content }));
const contentOf = (card: Card) => card.getCardContent() as BaseListContent;
const itemsOf = (card: Card) => contentOf(card).getInnerList()!.getItems();

/**
 * Collects the parameters of actions from now on. The returned array is live and fills as presses
 * happen, so call this before pressing.
 */
function hearActions(card: Card): unknown[] {
  const heard: unknown[] = [];
  card.attachAction((event) => void heard.push(event.getParameter('parameters')));
  return heard;
}

describe('a list card', () => {
  it('reports the items that it shows, under their groups', async () => {
    const item = {
      title: '{name}',
      info: { value: '{count}' },
      icon: { src: 'img/{name}.png', visible: false },
    };
    // The limit applies after sorting: Pump and Hose from Oslo fill the two places and Valve from
    // Bern drops out, together with its group. Group headings do not count towards the limit.
    const card = await showCard('List', { data, item, group: BY_CITY, maxItems: 2 });
    // Paths of icons are made absolute even for an icon that is not visible.
    const described = (title: string, value: number) => ({
      title,
      info: { value },
      icon: { src: `${BASE}/img/${title}.png`, visible: false },
    });
    expect(resolved(card).content).toEqual({
      groups: [{ title: 'Oslo', items: [described('Pump', 3), described('Hose', 7)] }],
    });
    expect(card.getModel<JSONModel>('parameters')!.getProperty('/visibleItems')).toBe(2);
  });

  // The filter changes from city to name after the first display. That switches the data path from
  // an empty list to the one with Tap, sorts by name instead of city, or turns the city groups
  // into a single one called All.
  it.each<[string, ListSection, string[]]>([
    [
      'path',
      { data: { json: { city: [], name: [{ name: 'Tap' }] }, path: '/{filters>/by/value}' } },
      ['Tap'],
    ],
    [
      'order',
      { data, group: { title: 'All', order: { path: '{filters>/by/value}' } } },
      ['All', 'Hose', 'Pump', 'Valve'],
    ],
    [
      'title',
      { data, group: { title: "{= ${filters>/by/value} === 'city' ? ${city} : 'All' }" } },
      ['All', 'Pump', 'Valve', 'Hose'],
    ],
  ])('follows a filter that its %s names', async (_, section, expected) => {
    const by = { value: 'city', items: [{ key: 'city' }, { key: 'name' }] };
    const content: ListSection = { ...section, item: { title: '{name}' } };
    const card = await show(
      manifestOf({ type: 'List', configuration: { filters: { by } }, content }),
    );
    card.setFilterValue('by', 'name');
    await platform.flush();

    const { groups } = resolved(card).content as { groups: { title: string; items: [] }[] };
    // Puts each group title before the titles of its items. An ungrouped list has a group without
    // a title, which the filter on the next line removes.
    const texts = groups.flatMap((group) => [group, ...group.items].map(({ title }) => title));
    expect(texts.filter(Boolean)).toEqual(expected);
  });

  // An object is read like a list of its property values. The null entry keeps its place as an
  // empty item, so the positions of the others do not shift.
  it('shows the records of a record, also where one of them is gone', async () => {
    const json = { north: { name: 'Open' }, south: null, west: { name: 'Closed' } };
    const card = await showCard('List', { data: { json }, item: { title: '{name}' } });
    expect(resolved(card).content?.groups).toEqual([
      { items: [{ title: 'Open' }, {}, { title: 'Closed' }] },
    ]);
  });

  it('says so where a service can answer the other parts of a query only', async () => {
    // The response succeeds as a whole, but the part that the path selects is null. The card must
    // show an error, not an empty list.
    const json = { errors: [{ message: 'No' }], data: { me: { name: 'Ana' }, orders: null } };
    const data = { json, path: '/data/orders' };
    const card = await showCard('List', { data, item: { title: '{name}' } });
    expect(resolved(card).content).toMatchObject({ message: { type: 'error' } });
  });

  it('shows the texts of a record, one by one', async () => {
    const json = { north: 'Open', south: 'Closed' };
    // The empty braces bind to the entry itself, which is needed where the entries are plain texts
    // without properties.
    const card = await showCard('List', { data: { json }, item: { title: '{}' } });
    expect(resolved(card).content?.groups).toEqual([
      { items: [{ title: 'Open' }, { title: 'Closed' }] },
    ]);
  });

  // Hose has no count and sorts last in both directions, so the limit of two cuts it. Valve's zero
  // is a real value: it comes first in ascending order and second in descending order.
  it.each([
    ['ASC', ['Valve', 'Pump']],
    ['DESC', ['Pump', 'Valve']],
  ])('cuts entries without a value first in the order %s', async (dir, expected) => {
    const json = [{ name: 'Hose' }, { name: 'Pump', count: 3 }, { name: 'Valve', count: 0 }];
    const group = { title: 'All', order: { path: 'count', dir } };
    const item = { title: '{name}' };
    const card = await showCard('List', { data: { json }, group, item, maxItems: 2 });
    const items = expected.map((title) => ({ title }));
    expect(resolved(card).content?.groups).toEqual([{ title: 'All', items }]);
  });

  // The group title mixes a parameter with a field of the entry. In the second case the entries
  // live in a named model, so the field bindings need its prefix while the sort path stays
  // relative to the entry. Without a direction, Bern comes before Oslo.
  it.each([
    ['parameters', data, ''],
    ['parameters and named data', { ...data, name: 'my', path: 'my>/' }, 'my>'],
  ])('groups by a title that reads %s', async (_, data, model) => {
    const group = { title: `{parameters>/word/value} {${model}city}`, order: { path: 'city' } };
    const content: ListSection = { data, group, item: { title: `{${model}name}` } };
    const configuration = { parameters: { word: { value: 'In' } } };
    const card = await show(manifestOf({ type: 'List', configuration, content }));
    expect(resolved(card).content?.groups).toEqual([
      { title: 'In Bern', items: [{ title: 'Valve' }] },
      { title: 'In Oslo', items: [{ title: 'Pump' }, { title: 'Hose' }] },
    ]);
  });

  it('shows each part of an item, and follows the data in rows that are used again', async () => {
    const card = await showCard('List', {
      data,
      item: {
        title: { value: '{name}' },
        description: { value: '{city}', visible: '{open}' },
        icon: { initials: '{= ${name}.slice(0, 1) }' },
        info: { value: '{count}' },
        attributes: [{ value: 'due', visible: '{open}' }],
      },
    });
    const texts = () => itemsOf(card).map((item) => item.getDomRef()?.textContent);
    // Each text joins the initial, name, count, city and attribute. Valve is not open, so its
    // description and attribute are missing, while its zero is still shown.
    expect(texts()).toEqual(['PPump3Oslodue', 'VValve0', 'HHose7Oslodue']);
    // The swapped records land in rows that showed others before. Hidden parts must vanish from
    // the first row and come back in the second, with nothing left over from the earlier record.
    contentOf(card).getModel<JSONModel>()!.setData([ORDERS[1], ORDERS[0]]);
    await platform.flush();
    expect(texts()).toEqual(['VValve0', 'PPump3Oslodue']);

    // An empty list replaces the rows with a message, even after the card has shown items.
    contentOf(card).getModel<JSONModel>()!.setData([]);
    await platform.flush();
    expect(resolved(card).content).toMatchObject({ message: { title: 'No items available' } });
  });

  // In the first case the whole data is a text, so the path leads nowhere and the result is an
  // error. In the second the path finds a text where entries belong, which counts as having no
  // data.
  it.each<[string, string, unknown]>([
    ['a text as its data', 'error', 'orders: 2'],
    ['a text in place of entries', 'noData', { orders: 'No orders found' }],
  ])('answers %s with the message "%s"', async (_, type, json) => {
    const content = { data: { json, path: '/orders' }, item: { title: '{name}' } } as ListSection;
    const card = await showCard('List', content);
    expect(resolved(card).content).toMatchObject({ message: { type } });
  });

  it('fires the action of an item for which it is enabled', async () => {
    const card = await showCard('List', { data, item: { title: '{name}', actions: ACTIONS } });
    const heard = hearActions(card);
    // All three items are pressed, but Valve is disabled through its record and stays silent.
    for (const item of itemsOf(card)) {
      press(item);
    }
    await platform.flush();
    expect(heard).toEqual([{ of: 'Pump' }, { of: 'Hose' }]);
  });

  it('gives each item an actions strip of its own', async () => {
    const actionsStrip = [{ text: 'Close {name}', actions: ACTIONS }];
    const card = await showCard('List', {
      data,
      item: { title: '{name}', actionsStrip },
      maxItems: 3,
    });
    const heard = hearActions(card);
    // The button in the third item must act on Hose. A strip shared between items would give
    // another record or the same text everywhere.
    press(itemsOf(card)[2].getDomRef()?.querySelector('button'));
    await platform.flush();
    // Three items with a strip reserve 18rem, which is 6rem each.
    expect([heard, contentOf(card).getDomRef()?.style.minHeight]).toEqual([
      [{ of: 'Hose' }],
      '18rem',
    ]);
    expect(resolved(card).content).toHaveProperty(
      'groups.0.items.1.actionsStrip.0.text',
      'Close Valve',
    );
  });

  it('leaves out the items that its navigation service hides, from its first answer on', async () => {
    // The service hides what lies in Oslo, judging by the action parameters, so these must be
    // resolved for each item before it is asked.
    const hidden = async ({ parameters }: { parameters: { city: string } }) =>
      parameters.city === 'Oslo';
    const service = Object.assign(new Navigation(), { hidden });
    vi.spyOn(CardServiceManager.prototype, 'getService').mockResolvedValue(service);
    const actions: CardAction[] = [
      { type: 'Navigation', service: 'nav', parameters: { city: '{city}' } },
    ];
    const card = await showCard('List', {
      data,
      item: { title: '{name}', actions },
      group: BY_CITY,
    });
    // The card is ready only with the answers of the service taken in, so hidden items do not
    // appear first and vanish later. The Oslo group goes away with its last item.
    expect(card.isReady()).toBe(true);
    expect(resolved(card).content).toMatchObject({
      groups: [{ title: 'Bern', items: [{ title: 'Valve' }] }],
    });
  });

  it('opens the addresses of static items, but no script', async () => {
    // Both items are pressed. The web address opens in a new window, while the script address is
    // not opened and logs one error. Both still appear in the resolved description.
    const items = ['https://example.org/', 'javascript:alert(1)'].map((url) => ({
      title: 'Go',
      action: { url },
    }));
    const open = vi.spyOn(window, 'open').mockReturnValue(null);
    const card = await showCard('List', { items });
    for (const item of itemsOf(card)) {
      press(item);
    }
    await platform.flush();
    // Only the address and the target are compared; further arguments of the call are ignored.
    expect(open.mock.calls.map((call) => call.slice(0, 2))).toEqual([
      ['https://example.org/', '_blank'],
    ]);
    expect([errors.length, resolved(card).content]).toMatchObject([1, { groups: [{ items }] }]);
  });

  it('goes on without the micro charts that the app lacks', async () => {
    vi.spyOn(Log, 'warning').mockImplementation(() => {});
    const card = await showCard('List', {
      data,
      maxItems: 1,
      item: { chart: { type: 'StackedBar' } },
    });
    // The chart description survives in the manifest although no chart is drawn, and no error
    // message takes the place of the content.
    expect(resolved(card).content).toEqual({
      groups: [{ items: [{ chart: { type: 'StackedBar' } }] }],
    });
  });

  // The reserved height is for three items, so one item takes 2.75rem with a title alone, 5rem
  // with a description and 6rem with these attributes. Putting three attributes in one column
  // raises that to 7.5rem.
  it.each<[ItemSection, string]>([
    [{}, '8.25rem'],
    [{ description: '{city}' }, '15rem'],
    [{ attributes: [{}, {}, {}, { visible: false }] }, '18rem'],
    [{ attributes: [{}, {}, {}], attributesLayoutType: 'OneColumn' }, '22.5rem'],
  ])('keeps room for three items of %j', async (item, height) => {
    const card = await showCard('List', { data, maxItems: 3, item });
    expect(contentOf(card).getDomRef()?.style.minHeight).toBe(height);
  });
});

describe('a table card', () => {
  it('reports its columns once, and its rows under their groups', async () => {
    const columns = [
      { title: 'Name', value: '{name}', identifier: true, width: '50%' },
      { title: 'Count', value: '{count}', visible: false },
    ];
    // Column titles and widths are reported once as headers, and the rows carry just their values.
    // The hidden count column keeps its place in each row, so cell positions match the headers.
    const card = await showCard('Table', {
      data,
      row: { columns, highlight: '{state}' },
      group: BY_CITY,
      maxItems: 3,
    });
    const row = (name: string, count: number, highlight: string) => ({
      highlight,
      columns: [{ value: name }, { value: count }],
    });
    expect(resolved(card).content).toMatchObject({
      headers: [
        { title: 'Name', width: '50%' },
        { title: 'Count', visible: false },
      ],
    });
    expect(resolved(card).content?.groups).toEqual([
      { title: 'Oslo', rows: [row('Pump', 3, 'Error'), row('Hose', 7, 'None')] },
      { title: 'Bern', rows: [row('Valve', 0, 'Success')] },
    ]);
    expect(contentOf(card).getDomRef()?.style.minHeight).toBe('11rem');
  });

  // A header is built from the same column description as the cells but has no entry behind it.
  // Running the formatter there would work on a missing count, so the header must carry the title
  // alone and no error may be logged.
  it('runs the formatters of cells, and gives their actions, for entries only', async () => {
    const actions: CardAction[] = [{ type: 'Navigation', parameters: { url: '{name}' } }];
    const card = await showCard('Table', {
      data,
      row: { columns: [{ title: 'Share', value: '{= format.percent(${count} / 10) }', actions }] },
    });
    expect([resolved(card).content?.headers, errors]).toEqual([[{ title: 'Share' }], []]);
  });

  // Some columns have keys that point to several controls, and the expected names show which key
  // wins: an address over a state, and a value over an icon. A column without keys still gets an
  // empty text.
  it('chooses the control of a cell by its keys', async () => {
    const warn = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    const icon = { src: 'kaw-icon://add' };
    const columns = [
      { identifier: true, actions: ACTIONS },
      { url: 'https://example.org/', state: '{state}' },
      { state: '{state}', value: '{name}' },
      { value: '{name}', icon },
      {},
      { icon },
      { progressIndicator: { percent: '{count}' } },
    ] as const satisfies TableSection['columns'];
    const card = await showCard('Table', { data, row: { columns } });
    // Looks at the direct children of the first row and keeps those held as cells, so the order
    // matches the columns.
    const cells = itemsOf(card)[0].findElements(
      false,
      (cell) => cell.sParentAggregationName === 'cells',
    );
    const kinds = cells.map((cell) => cell.getMetadata().getName().split('.').at(-1));
    expect(kinds.join(' ')).toBe(
      'ObjectIdentifier Link ObjectStatus Text Text Avatar ProgressIndicator',
    );
    // The columns are repeated for three orders, yet the warning comes once and not per row.
    expect(warn).toHaveBeenCalledOnce();
  });

  it('fires the action of a cell, and not that of its row as well', async () => {
    const link: CardAction[] = [{ type: 'Custom', parameters: { cell: '{name}' } }];
    const columns = [
      { value: '{name}', actions: link },
      { value: '{name}', identifier: true, actions: link },
    ];
    const card = await showCard('Table', { data, row: { columns, actions: ACTIONS } });
    const heard = hearActions(card);
    const row = itemsOf(card)[2].getDomRef()!;
    // Two links lie inside the row, and the row itself is pressed last. A press on a link bubbles
    // to the row, whose action is enabled for Hose, so five actions would be heard if the row did
    // not leave handled presses alone.
    for (const target of [...row.querySelectorAll('a'), row]) {
      press(target);
      await platform.flush();
    }
    expect(heard).toEqual([{ cell: 'Hose' }, { cell: 'Hose' }, { of: 'Hose' }]);
  });

  // Rows written into the manifest need no request. Without columns or rows, the result is still a
  // full structure with empty headers and one group with no rows, and the card becomes ready.
  it.each<[TableSection, object]>([
    [
      { columns: [{ title: 'A' }], rows: [{ cells: [{ value: 'a' }] }] },
      { headers: [{ title: 'A' }], groups: [{ rows: [{ columns: [{ value: 'a' }] }] }] },
    ],
    [{}, { headers: [], groups: [{ rows: [] }] }],
  ])('is answered without data for %j', async (section, expected) => {
    const card = await showCard('Table', section);
    expect([card.isReady(), resolved(card).content]).toEqual([true, expected]);
  });
});

// The list gets null for its attributes, and the table gets a text for its cells and a single
// object for its actions. The rows must still appear, with neither a message nor a logged error.
it.each<[string, object]>([
  ['List', { data, item: { title: '{name}', attributes: null } }],
  ['Table', { columns: [{ title: 'A' }], rows: [{ cells: 'none', actions: { type: 'Custom' } }] }],
])('a %s card passes over parts that should be lists and are none', async (type, content) => {
  const card = await showCard(type, content);
  expect([itemsOf(card).length > 0, resolved(card).content?.message, errors]).toEqual([
    true,
    undefined,
    [],
  ]);
});
