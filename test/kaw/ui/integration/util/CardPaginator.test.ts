/*
 * Drives the paginator of cards through pages cut from local data and pages asked from a server,
 * and compares the rows after each step. Most cards are opened as children of another card, since
 * a card of its own stays at its first items. Calls of `loadMore` only start a page of the server:
 * `platform.flush` has to run before its rows can be read. The later cases mix paging with saved
 * forms, failing pages and changed filters, where rows of two states must not end up in one list.
 */
import { setImmediate } from 'node:timers/promises';
import { expect, it } from 'vitest';
import { declareClass } from '../../../../../src/kaw/ui/base/declareClass.ts';
import { Extension } from '../../../../../src/kaw/ui/integration/Extension.ts';
import type { CardSection } from '../../../../../src/kaw/ui/integration/manifest.ts';
import type { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { platform } from '../../../../support/platform.ts';
import { BASE, entries, linesOf, manifestOf, moduleOf, place, show } from '../widgets/cards.ts';

const json = entries('a', 'b', 'c', 'd', 'e');
const footer = { paginator: { pageSize: 2 } };

/** Its entries lead back to all of them. */
class Log extends Extension {
  static {
    declareClass(this, 'test.Log');
  }

  /**
   * Each entry refers to the array that holds it, so the data is cyclic. Whatever copies or
   * compares it must cope with that, as `JSON.stringify` would throw here.
   */
  read() {
    const all: object[] = [];
    all.push(...['a', 'b', 'c', 'd'].map((name) => ({ id: name, name, all })));
    return all;
  }
}

/**
 * The opener has an empty manifest and serves only to make the shown card a child. The flush lets
 * the first page arrive before the caller looks for a paginator or rows.
 */
async function showAsChild(section: CardSection) {
  const opener = await show(manifestOf({}));
  const child = place(opener._createChildCard({ manifest: manifestOf(section) }));
  await platform.flush();
  return child;
}

// A limit given as the text '3' counts and outranks the page size of 2. A limit of 0 does not,
// which leaves the two rows of the page.
it.each([
  [{ maxItems: '3' }, ['a', 'b', 'c']],
  [{ maxItems: 0 }, ['a', 'b']],
])('stays at the first items of %o in a card of its own', async (content, lines) => {
  const card = await show(manifestOf({ data: { json }, content, footer }));

  card.getPaginator()?.loadMore();

  // The rows are unchanged after `loadMore`, yet `hasMore` stays true, as there are five entries
  // in the data.
  expect(linesOf(card)).toEqual(lines);
  expect(card.getPaginator()?.hasMore()).toBe(true);
});

it('appends pages of the data in a child card, and starts anew with new data', async () => {
  const card = await showAsChild({ data: { json }, content: { maxItems: 3 }, footer });
  const paginator = card.getPaginator()!;
  expect(linesOf(card)).toEqual(['a', 'b']);

  // With pages of 2 the five entries show as 2, 4 and then 5 rows. The limit of 3 does not cut
  // them in a child card.
  paginator.loadMore();
  paginator.loadMore();
  expect(linesOf(card)).toEqual(['a', 'b', 'c', 'd', 'e']);
  expect(paginator.hasMore()).toBe(false);

  // A refresh brings the same data, but the list falls back to its first page instead of keeping
  // all five rows.
  card.refreshData();
  await platform.flush();
  expect(linesOf(card)).toEqual(['a', 'b']);
});

it.each<[string, object]>([
  ['Object', { groups: [{ items: [{ value: '{/site}' }] }] }],
  ['AdaptiveCard', { type: 'AdaptiveCard', body: [] }],
])('goes on to no page that would take the place of what %s cards show', async (type, content) => {
  const card = await showAsChild({
    type,
    content,
    data: { json: { site: 'North', total: 8 } },
    footer: { paginator: { pageSize: 2, totalCount: '{/total}' } },
  });
  // The count of 8 promises more than one page of 2, but these types have no rows to append to. A
  // page begun here must not leave the content loading for good.
  card.getPaginator()?.loadMore();
  await platform.flush();
  expect(card.getBaseContent()?.isLoading()).toBe(false);
});

it.each([
  ['stays where its user has scrolled to', 300, ['a', 'b', 'c', 'd']],
  ['shows what was saved from its first page on', 0, ['new', 'a']],
])('%s once a form that was on its way is saved', async (_, scrollTop, lines) => {
  const opener = await show(manifestOf({}));
  // Keeps the resolver of the promise in the outbox, so the form counts as being on its way until
  // `answer` is called.
  let answer = () => {};
  opener._outbox.add(new Promise((resolve) => (answer = resolve)));
  platform.network.answer(`${BASE}/log`, { json });
  const section = { data: { request: { url: 'log' } }, footer };
  const card = place(opener._createChildCard({ manifest: manifestOf(section) }));
  await platform.flush();
  card.getPaginator()?.loadMore();
  // The position decides the outcome: at 300 the four rows that were loaded stay as they are, at 0
  // the list is read anew and begins with `new`.
  card.getDomRef('contentSection')!.scrollTop = scrollTop;

  // The new answer has to be in place before the outbox is emptied, since that is what makes the
  // card ask for its log again.
  platform.network.answer(`${BASE}/log`, { json: [...entries('new'), ...json] });
  answer();
  await platform.flush();
  expect(linesOf(card)).toEqual(lines);
});

it('has what was saved in a form for one of its entries, also while its user is further down, as has the next form', async () => {
  const card = await showAsChild({
    extension: moduleOf(Log),
    data: { extension: { method: 'read' } },
    footer,
  });
  card.getPaginator()?.loadMore();
  card.getDomRef('contentSection')!.scrollTop = 300;

  const configuration = { actionHandlers: { submit: { url: `${BASE}/entry` } } };
  const field = { id: 'name', type: 'Input', value: '{entry>/name}' };
  const content: object = { groups: [{ items: [field] }] };
  const manifest = manifestOf({ type: 'Object', configuration, content });
  const data = { entry: { id: 'd', name: 'd' } };
  // Each form gets its own copy of the entry. With a shared one, an edit in the first form would
  // show in the next even if nothing had been handed on.
  const edit = () => place(card._createChildCard({ manifest, data: structuredClone(data) }));
  const opened: unknown[] = [];
  platform.network.answer(`POST ${BASE}/entry`, () => {
    // Runs while the save is still being answered, and opens the next form for the entry then. It
    // has to begin with `new`, though its data says `d`.
    opened.push(edit().getModel<JSONModel>('entry')?.getProperty('/name'));
    return { json: {} };
  });
  const form = edit();
  await platform.flush();
  form.setFormValues([{ id: 'name', value: 'new' }]);
  form.triggerAction({ type: 'Submit' });
  // The form is gone before its request is answered, so the row of the card has to get the new
  // name without it.
  form.destroy();
  await platform.flush();
  expect([opened, linesOf(card)]).toEqual([['new'], ['a', 'b', 'c', 'new']]);
});

it.each(['card', 'content'])(
  'keeps the rows where the next page of the %s fails, and asks again for that page',
  async (owner) => {
    // Page 1 gives `slice(2, 4)`, thus `c` and `d`, and page 2 gives `e` alone.
    const respond = (page: number) =>
      platform.network.answer(`${BASE}/page?number=${page}`, {
        json: { count: 5, value: json.slice(2 * page, 2 * page + 2) },
      });
    const request = {
      url: 'page{filters>/of/value}',
      parameters: { number: '{paginator>/pageIndex}' },
    };
    const data = { request, path: '/value' };
    respond(0);
    platform.network.answer(`${BASE}/page?number=1`, { status: 500 });
    const card = await showAsChild({
      ...(owner === 'card' ? { data, content: {} } : { content: { data } }),
      configuration: { filters: { of: { value: '' } } },
      footer: { paginator: { pageSize: 2, totalCount: '{/count}' } },
    });
    const paginator = card.getPaginator()!;
    // A turn has to show the loading state at once and to end it in every case. If a failed page
    // left `isLoadingMore` set, the next call could be ignored.
    const turnPage = async () => {
      paginator.loadMore();
      expect(card.getBaseContent()?.isLoading()).toBe(true);
      await platform.flush();
      expect([card.getBaseContent()?.isLoading(), paginator.isLoadingMore()]).toEqual([
        false,
        false,
      ]);
    };

    // Both turns ask for page 1, which fails each time. Had the index moved on after the first
    // failure, the second turn would have asked for page 2.
    await turnPage();
    await turnPage();
    expect([linesOf(card), card.getBlockingMessage()]).toEqual([['a', 'b'], null]);
    expect(card.getMessage()).toMatchObject({ type: 'Error' });

    respond(1);
    platform.network.answer(`${BASE}/page?number=2`, { status: 500 });
    // Page 1 now comes and also takes away the message of the former failure. The turn after it
    // fails at page 2.
    await turnPage();
    expect([linesOf(card), card.getMessage()]).toEqual([['a', 'b', 'c', 'd'], undefined]);
    await turnPage();

    respond(2);
    // the user has pressed the selected entry of a filter once more
    card.getDataProviderFactory()?.retryForFilters();
    await platform.flush();
    expect(linesOf(card)).toEqual(['a', 'b', 'c', 'd', 'e']);
  },
);

it.each(['card', 'content'])('appends pages of the server to the data of the %s', async (owner) => {
  for (const skip of [0, 2, 4]) {
    const page = { count: 5, value: json.slice(skip, skip + 2) };
    platform.network.answer(`${BASE}/page?skip=${skip}`, { json: page });
  }
  const request = { url: 'page', parameters: { skip: '{paginator>/skip}' } };
  const data = { request, path: '/value' };
  const card = await showAsChild({
    ...(owner === 'card' ? { data } : { content: { data } }),
    footer: { paginator: { pageSize: 2, totalCount: '{/count}' } },
  });
  const paginator = card.getPaginator()!;

  // The second call of each turn comes while the first page is on its way. If it counted, `skip`
  // would go from 0 to 4 and `c` and `d` would be missing. The third turn finds nothing left to
  // load.
  for (let turn = 0; turn < 3; turn++) {
    paginator.loadMore();
    paginator.loadMore();
    await platform.flush();
  }

  expect(linesOf(card)).toEqual(['a', 'b', 'c', 'd', 'e']);
  // Five entries in pages of 2 make 3 pages, and the index counts from 0.
  expect(paginator.getStaticConfiguration()).toMatchObject({ pageIndex: 2, pageCount: 3 });
  expect(card.getBaseContent()?.isLoading()).toBe(false);
});

it.each([[[]], [['a', 'b']]])('ends after %j where the server counts more', async (names) => {
  platform.network.answer(`${BASE}/page?skip=0`, { json: entries(...names) });
  platform.network.answer(`${BASE}/page?skip=2`, { json: [] });
  const card = await showAsChild({
    data: { request: { url: 'page?skip={paginator>/skip}' } },
    footer: { paginator: { pageSize: 2, totalCount: 5 } },
  });
  // The count of 5 would allow further pages, but an empty one ends the list. Without that, each
  // turn would ask again and the content could stay loading.
  for (let turn = 0; turn < 3; turn++) {
    card.getPaginator()?.loadMore();
    await platform.flush();
  }
  expect([linesOf(card) ?? [], card.getBaseContent()?.isLoading()]).toEqual([names, false]);
});

/** All pages of a region, which a filter names. The data is that of the card or of its content. */
function showNorth(owner: string) {
  const parameters = { page: '{paginator>/pageIndex}' };
  const data = { request: { url: '{filters>/region/value}', parameters }, path: '/value' };
  return showAsChild({
    configuration: { filters: { region: { type: 'Search', value: 'north' } } },
    ...(owner === 'card' ? { data } : { content: { data } }),
    footer: { paginator: { pageSize: 2, totalCount: '{/count}' } },
  });
}

it.each(['card', 'content'])(
  'keeps the pages of the %s in order for a user who scrolls on at once, and changes a filter',
  async (owner) => {
    for (const region of ['north', 'south']) {
      for (const page of [0, 1, 2]) {
        const value = ['a', 'b', 'c', 'd', 'e'].slice(2 * page, 2 * page + 2);
        platform.network.answer(`${BASE}/${region}?page=${page}`, {
          json: { count: 5, value: entries(...value.map((title) => `${region} ${title}`)) },
        });
      }
    }
    const card = await showNorth(owner);
    const paginator = card.getPaginator()!;
    // Most turns wait for a microtask only, and each fifth one for `setImmediate`. The calls thus
    // fall before, between and after the answers, where a page could be taken twice or out of
    // order.
    const scrollOn = async () => {
      for (let turn = 0; turn < 1000; turn++) {
        paginator.loadMore();
        await (turn % 5 ? undefined : setImmediate());
      }
      // a busy machine has not come to the last page by then
      for (let turn = 0; turn < 3; turn++) {
        await platform.flush();
        paginator.loadMore();
      }
      await platform.flush();
    };
    const linesFor = (region: string) =>
      ['a', 'b', 'c', 'd', 'e'].map((each) => `${region} ${each}`);

    await scrollOn();
    expect(linesOf(card)).toEqual(linesFor('north'));

    // The filter changes after the last page of north, so the index has to go back to 0 for south,
    // and no row of north may remain.
    card.setFilterValue('region', 'south');
    await scrollOn();
    expect(linesOf(card)).toEqual(linesFor('south'));
  },
);

it.each(['card', 'content'])(
  'appends nothing to the former rows of the %s where the first page for another filter has failed',
  async (owner) => {
    const answerFor = (region: string, ...names: string[]) => ({
      json: { count: 4, value: entries(...names.map((name) => `${region} ${name}`)) },
    });
    // Page 1 of south would be answered. Appended to the rows of north, it would give a list of
    // two regions with a gap.
    platform.network.answerAll({
      [`${BASE}/north?page=0`]: answerFor('north', 'a', 'b'),
      [`${BASE}/south?page=0`]: { status: 500 },
      [`${BASE}/south?page=1`]: answerFor('south', 'c', 'd'),
    });
    const card = await showNorth(owner);
    card.setFilterValue('region', 'south');
    await platform.flush();
    card.getPaginator()?.loadMore();
    await platform.flush();
    expect(card.getBlockingMessage()).not.toBeNull();

    platform.network.answer(`${BASE}/south?page=0`, answerFor('south', 'a', 'b'));
    card.refreshData();
    await platform.flush();
    // The refresh brings page 0, so this call may now go on to page 1.
    card.getPaginator()?.loadMore();
    await platform.flush();
    expect(linesOf(card)).toEqual(['south a', 'south b', 'south c', 'south d']);
  },
);
