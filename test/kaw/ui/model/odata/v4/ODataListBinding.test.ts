/*
 * Exercises list bindings through a viewer that plays the part of a control: it asks for a window
 * of rows and records the IDs it sees and the events it hears. The shared open sets up the list
 * and the viewer, waits for the first rows and hands them out as rows, with which later windows
 * are compared. Statuses pushed to failures are used up by the coming requests, where 0 lets one
 * pass. The cases cover windows, changes during a refresh, filters and sorters, created and kept
 * rows, side effects and shared data.
 */
import { afterEach, describe, expect, it, type MockInstance, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import Messaging from '../../../../../../src/kaw/ui/core/Messaging.ts';
import type { BindingParameters } from '../../../../../../src/kaw/ui/model/Binding.ts';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataModelSettings } from '../../../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import { Sorter } from '../../../../../../src/kaw/ui/model/Sorter.ts';
import type { Row } from '../../../../../support/EntityStore.ts';
import { ListViewer } from '../../../../../support/ListViewer.ts';
import { openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';

afterEach(() => {
  vi.restoreAllMocks();
  // Messages live in a model shared by the whole page, not in the list, so those a test reported
  // have to be replaced by none.
  Messaging.updateMessages(Messaging.getMessageModel().getData(), []);
});

/** A list in view, whose first rows have been read. */
async function open(
  count: number,
  parameters: BindingParameters = {},
  length?: number,
  settings?: Partial<ODataModelSettings>,
) {
  const orders = openOrders(count, settings);
  const list = orders.model.bindList('/Orders', null, [], [], parameters);
  const viewer = new ListViewer(list, length);
  await platform.flush();
  // The first request stays in the log here, so a test that counts just its own has to call urls()
  // before it acts. The rows are those of this moment; later windows are found in viewer.contexts.
  return { ...orders, list, viewer, rows: viewer.contexts as Context[] };
}

const muteErrors = (): MockInstance => vi.spyOn(Log, 'error').mockImplementation(() => {});
/**
 * The change event comes between request and answer events: the viewer has its rows before
 * dataReceived is fired.
 */
const REFRESHED = ['refresh Refresh', 'dataRequested', 'change Refresh', 'dataReceived'];

describe('a window', () => {
  it('is filled with just what is missing, until the end is known', async () => {
    const { list, viewer, urls } = await open(12, {}, 5);
    expect([viewer.ids, viewer.takeEvents()]).toEqual([['1', '2', '3', '4', '5'], REFRESHED]);
    // Five rows were asked for and five came, so the end is still unknown. The length of 15 is an
    // estimate beyond the rows read, and isLengthFinal says so.
    expect([list.isLengthFinal(), list.getLength()]).toEqual([false, 15]);
    // The window covers the indexes 3 to 6. Rows 3 and 4 are at hand and returned at once; the
    // missing two are read with $skip=5 and $top=2.
    viewer.show(3, 4);
    expect([viewer.ids, viewer.contexts.dataRequested]).toEqual([['4', '5'], true]);
    await platform.flush();
    expect(viewer.takeEvents()).toEqual(['dataRequested', 'change Change', 'dataReceived']);
    // Five rows are asked for from index 10 and two arrive. The short answer reveals the end, so
    // the length becomes 12 and final.
    viewer.show(10, 5);
    await platform.flush();

    expect(viewer.ids).toEqual(['11', '12']);
    expect([list.isLengthFinal(), list.getLength()]).toEqual([true, 12]);
    expect(urls()).toEqual(
      [5, 2, 5].map((top, i) => `GET Orders?$skip=${[0, 5, 10][i]}&$top=${top}`),
    );
  });

  it('is asked for again after a refresh, and gets the same contexts', async () => {
    const { list, store, viewer, rows } = await open(4);
    viewer.takeEvents();
    store.orders.splice(1, 1);
    store.orders[0]!.Note = 'New';
    store.touch(store.orders[0]!);
    list.refresh();
    expect([viewer.ids, viewer.contexts.dataRequested]).toEqual([[], true]);
    await platform.flush();

    expect([viewer.ids, viewer.takeEvents()]).toEqual([['1', '3', '4'], REFRESHED]);
    // Contexts are matched by key and not by position: orders 3 and 4 have moved up by one and
    // still have their old contexts. The context of order 2, which is gone, is destroyed.
    expect(viewer.contexts).toEqual([rows[0], rows[2], rows[3]]);
    expect([rows[0]!.getProperty('Note'), String(rows[1])]).toEqual([
      'New',
      "/Orders('2')[1;destroyed]",
    ]);
  });

  it('hears of a failure, keeps its rows, and can be asked for again', async () => {
    const log = muteErrors();
    const { failures, list, store, viewer, rows } = await open(2);
    viewer.takeEvents();
    failures.push(500);
    list.refresh();
    await platform.flush();
    expect(viewer.takeEvents()).toContain('dataReceived Error: Refused');
    // The window was emptied for the refresh, so keeping the rows means that the failure has to
    // restore them.
    expect(viewer.contexts).toEqual(rows);
    expect(log.mock.calls[0]![0]).toMatch(
      /^Failed to get contexts for .*Orders with start index 0/,
    );
    // The store loses order 1 before the next attempt, which shows that this refresh really reads
    // and does not repeat the restored rows.
    store.orders.shift();
    list.refresh();
    await platform.flush();
    expect(viewer.ids).toEqual(['2']);
  });

  it('keeps its rows also when nobody waits for the first of two refreshes that fail', async () => {
    muteErrors();
    const { failures, list, viewer, rows } = await open(3);
    failures.push(500, 500);
    list.refresh();
    // This turn lets the first refresh get under way before the second replaces it. Both statuses
    // are needed, one for either read.
    await Promise.resolve();
    list.refresh();
    await platform.flush();
    expect(viewer.contexts).toEqual(rows);
    // The deletion afterwards checks that the restored rows can still be worked with and that the
    // right one leaves.
    rows[1]!.delete();
    await platform.flush();
    expect(viewer.contexts).toEqual([rows[0], rows[2]]);
  });

  it('keeps its new rows when it cannot be read, but for one that is deleted meanwhile', async () => {
    muteErrors();
    const { failures, list, store, viewer } = await open(1);
    const created = list.create({ Note: 'a' });
    list.create({ Note: 'b' });
    await platform.flush();
    // The store ends without the first new row, so the DELETE passed with 0 and the read of the
    // list took the 500.
    failures.push(0, 500);
    list.refresh();
    created.delete();
    await platform.flush();
    // The viewer has the remaining new row at the top, whereas the store appended it. The deleted
    // one must not return when the old rows are restored.
    expect([viewer.ids, store.orders.map(({ ID }) => ID)]).toEqual([
      ['new3', '1'],
      ['1', 'new3'],
    ]);
  });

  it('keeps its rows when neither they can be read nor one be deleted', async () => {
    muteErrors();
    // With '$direct' the reads go out by themselves, while the deletion below uses '$auto'. The
    // two therefore do not share a batch and can fail independently.
    const { failures, list, viewer, rows } = await open(4, {}, 3, { groupId: '$direct' });
    // This is a generous supply, so that no request of this test can succeed, however many the
    // list needs.
    failures.push(...Array(9).fill(500));
    list.refresh();
    rows[1]!.delete('$auto').catch(() => {});
    await platform.flush();
    expect(viewer.ids).toEqual(['1', '2', '3']);
  });

  it('tells how it differs from before', async () => {
    const orders = openOrders(3);
    const list = orders.model.bindList('/Orders');
    // This has to be switched on before the viewer asks for its first window, as the later
    // differences are computed against the contexts it got earlier.
    list.enableExtendedChangeDetection(false);
    const viewer = new ListViewer(list);
    await platform.flush();
    list.create({ Note: 'New' });
    // The difference is there at once, before the row has been saved: one insertion at index 0.
    expect(viewer.contexts.diff).toMatchObject([{ index: 0, type: 'insert' }]);
    await platform.flush();
    (viewer.contexts[1] as Context).delete();
    await platform.flush();
    expect(viewer.contexts.diff).toMatchObject([{ index: 1, type: 'delete' }]);
  });
});

describe('while the rows are read again', () => {
  it('the user can go on with those in view', async () => {
    const { list, store, viewer, rows } = await open(4);
    list.refresh();
    const changes = [
      rows[0]!.setProperty('Note', 'New'),
      rows[1]!.delete(),
      rows[2]!.requestRefresh(undefined, true),
    ];
    // Switching the flag on and off during the refresh must leave no trace: the row stays in the
    // list and is not destroyed.
    rows[3]!.setKeepAlive(true);
    rows[3]!.setKeepAlive(false);
    await Promise.all(changes);
    await platform.flush();
    // Order 2 is gone, and the other three kept their contexts and their order although the answer
    // to the refresh arrived amid the changes.
    expect(viewer.contexts).toEqual([rows[0], rows[2], rows[3]]);
    expect([rows[0]!.getProperty('Note'), store.orders.map(({ ID }) => ID)]).toEqual([
      'New',
      ['1', '3', '4'],
    ]);
  });

  it('the user can go on with those that came with the record above', async () => {
    const Items = ['a', 'b', 'c'].map((ID) => ({ ID, Text: ID }));
    const { model, store } = openOrders([{ ID: '1', Items }]);
    const form = model.bindContext("/Orders('1')", null, { $expand: { Items: true } });
    await Promise.all([form.requestObject(), platform.flush()]);
    const list = model.bindList('Items', form.getBoundContext());
    const viewer = new ListViewer(list);
    await platform.flush();
    const [first, second] = viewer.contexts as Context[];

    // The items came along with the order, but sorting makes the list read them anew. The changes
    // below are made on the old contexts while that is going on.
    list.sort(new Sorter('Text', true));
    await Promise.all([first!.setProperty('Text', 'typed'), second!.delete(), platform.flush()]);
    await platform.flush();
    expect(store.orders[0]!.Items.map(({ Text }: Row) => Text)).toEqual(['typed', 'c']);
    // The order is left open because it depends on when the service read the texts. In descending
    // order 'typed' puts a before c, while the old text 'a' would put it last.
    expect(viewer.ids.sort()).toEqual(['a', 'c']);
  });

  it('one whose deletion is refused stands in its place again, and each other one once', async () => {
    muteErrors();
    const { failures, list, viewer, rows } = await open(3, {}, undefined, { groupId: '$direct' });
    // The read of the refresh passes with 0 and the DELETE is refused with 400. Row 2 may thus be
    // in the new data and also be put back, yet it must show up once.
    failures.push(0, 400);
    list.refresh();
    rows[1]!.delete('$auto').catch(() => {});
    await platform.flush();
    expect(viewer.ids).toEqual(['1', '2', '3']);
  });

  it('a new one that is saved then stands there once, also where the others cannot be had', async () => {
    muteErrors();
    const { list, operations, store, viewer } = await open(3, { $select: 'ID,Note' });
    const held: (() => void)[] = [];
    // Requests with a $filter fail and those for a single order pass at once. Others, which are
    // the plain read of the list and the POST, wait until the test lets them go.
    operations.Orders = async (request) => {
      if (request.url.includes('$filter')) {
        return { status: 500 };
      }
      if (!request.url.startsWith('Orders(')) {
        await new Promise<void>((resolve) => held.push(resolve));
      }
      return store.respond(request);
    };
    list.refresh();
    // The waits fix the order: first the read of the refresh is held, then the POST. The second
    // refresh begins while both are unanswered.
    await vi.waitUntil(() => held.length === 1);
    list.create({ Note: 'a' });
    await vi.waitUntil(() => held.length === 2);
    list.refresh();
    for (const answer of held) {
      answer();
    }
    await platform.flush();
    // The new row has to appear a single time although it was unsaved when the refreshes began.
    // The other rows are missing because they could not be read.
    expect(viewer.ids).toEqual(['new4']);
  });

  it('a page that the server cuts may have a deleted one', async () => {
    const { list, store, viewer, rows } = await open(6, {}, 4);
    // The window wants four rows, but an answer now holds three at most, so one answer cannot fill
    // it.
    store.maxPageSize = 3;
    list.refresh();
    // The deletion waits in the group 'later', which nobody submits, so its promise must not be
    // awaited. It is started within the array, and slice leaves just the flush to wait for.
    await Promise.all([rows[0]!.delete('later').catch(() => {}), platform.flush()].slice(1));
    await platform.flush();
    // Order 1 is still in the store but hidden from the list, and the window of four is filled up
    // to order 5.
    expect(viewer.ids).toEqual(['2', '3', '4', '5']);
  });
});

describe('the server', () => {
  const note = (operator: string, value: unknown, more?: object) =>
    new Filter({ path: 'Note', operator, value1: value, ...more } as any);
  // Without a condition there is no variable either, which gives the bare form 'Items/any()'.
  const any = (condition?: Filter) =>
    new Filter({ path: 'Items', operator: 'Any', variable: condition && 'i', condition } as any);

  // Filters on the same path are joined with 'or', those on different paths with 'and'. So two
  // values for Note plus a range for Amount become two groups in parentheses. A quote within a
  // text is doubled, and ranges are spelled out as two comparisons.
  it.each<[Filter[], string]>([
    [[note('EQ', "a'b")], "Note eq 'a''b'"],
    [[note('NE', null)], 'Note ne null'],
    [[note('Contains', 'a', { caseSensitive: false })], "contains(tolower(Note),tolower('a'))"],
    [[note('NotStartsWith', 'a')], "not startswith(Note,'a')"],
    [[new Filter('Amount', 'BT', '1.5', '2')], 'Amount ge 1.5 and Amount le 2'],
    [[new Filter('Created', 'LT', '2024-02-01')], 'Created lt 2024-02-01'],
    [[note('EQ', 'a'), note('EQ', 'b')], "Note eq 'a' or Note eq 'b'"],
    [
      [note('EQ', 'a'), note('EQ', 'b'), new Filter('Amount', 'NB', '1', '2')],
      "(Note eq 'a' or Note eq 'b') and (Amount lt 1 or Amount gt 2)",
    ],
    [[new Filter('Customer/City', 'EQ', 'A')], "Customer/City eq 'A'"],
    [[any()], 'Items/any()'],
    [[any(new Filter('i/Text', 'EndsWith', 'x'))], "Items/any(i:endswith(i/Text,'x'))"],
  ])('filters %#', async (filters, expected) => {
    const { list, urls } = await open(1, { $filter: "ID ne 'x'" });
    urls();
    list.filter(filters);
    await platform.flush();
    // In OData 'and' binds more strongly than 'or', so an alternative at the top level needs
    // parentheses before the fixed filter is added. The pattern looks for ' or ' with no
    // parenthesis before it; an expression that is already grouped starts with one and is left as
    // it is.
    const inParentheses = /^[^(]* or /.test(expected) ? `(${expected})` : expected;
    expect(urls()[0]).toContain(`?$filter=${inParentheses} and (ID ne 'x')&`);
  });

  it.each<[string, Filter]>([
    ['Not a valid Edm.Decimal value: 1 or true', new Filter('Amount', 'EQ', '1 or true')],
    ['Invalid filter path: Nothing', new Filter('Nothing', 'EQ', 1)],
    ['test function', new Filter({ path: 'Note', test: () => true } as any)],
  ])('is not asked for what it could misunderstand: %s', async (message, filter) => {
    const log = muteErrors();
    const { list, urls } = await open(1);
    urls();
    list.filter(filter);
    await platform.flush();
    // The list refuses before anything is sent. As filter() itself does not throw, the reason has
    // to be looked for in the log.
    expect(urls()).toEqual([]);
    expect(String(log.mock.calls[0])).toContain(message);
  });

  it('sorts by several paths, and is asked once for all that changes at the same time', async () => {
    const { list, urls, viewer } = await open(3, { $orderby: 'ID' }, 2);
    urls();
    viewer.takeEvents();
    list.suspend();
    list.sort([new Sorter('Note', true), new Sorter('Amount')]);
    list.filter(new Filter('Note', 'EQ', 'Note 2'));
    list.changeParameters({ own: '1' });
    await platform.flush();
    // While the list is suspended, the three changes neither send a request nor reach the viewer.
    expect([urls(), viewer.takeEvents()]).toEqual([[], []]);
    list.resume();
    await platform.flush();

    // One request carries them together. The sorters come before the $orderby of the binding,
    // which thereby decides among rows the sorters leave equal.
    expect(urls()).toEqual([
      "GET Orders?$orderby=Note desc,Amount,ID&own=1&$filter=Note eq 'Note 2'&$skip=0&$top=2",
    ]);
    expect([viewer.takeEvents()[0], viewer.ids]).toEqual(['refresh Filter', ['2']]);
  });

  it('is not asked when nothing can match', async () => {
    const { list, urls, viewer } = await open(3);
    urls();
    // This filter can match no row, so the list is known to be empty with length 0 without asking,
    // and there is no URL for a download.
    list.filter(Filter.NONE);
    await platform.flush();
    expect([urls(), viewer.ids, list.getLength()]).toEqual([[], [], 0]);
    expect(await list.requestDownloadUrl()).toBeNull();
  });

  it.each<[string, BindingParameters]>([
    ['Unsupported binding parameter: $$noPatch', { $$noPatch: true }],
    ["Unsupported value for binding parameter '$$ownRequest': false", { $$ownRequest: false }],
    [
      'Cannot combine $$getKeepAliveContext and $apply',
      { $$getKeepAliveContext: true, $apply: 'x' },
    ],
    [
      'Cannot combine $$getKeepAliveContext and $$sharedRequest',
      { $$getKeepAliveContext: true, $$sharedRequest: true },
    ],
  ])('%s', (message, parameters) => {
    const { model } = openOrders(0);
    expect(() => model.bindList('/Orders', null, [], [], parameters)).toThrow(message);
    // A list that was refused must not stay registered with the model, or it would take part in
    // later work on its bindings.
    expect(model.getAllBindings()).toEqual([]);
  });

  it('can be asked for the rows with messages', async () => {
    const { list, model } = await open(3);
    const say = (target: string) => [{ message: 'Look', target, numericSeverity: 3 }];
    expect(await list.requestFilterForMessages()).toBeNull();
    model.reportStateMessages('Orders', { "('1')": say('Note'), "('3')": say('') });
    // This path merely begins with the same letters as 'Orders'. Order 2 must not appear in the
    // result, so comparing the beginnings of the paths would not be enough.
    model.reportStateMessages('OrdersOld', { "('2')": say('Note') });
    const both = await list.requestFilterForMessages();
    // Two rows give a filter that combines one part for either key. Where one row remains, as
    // below, the filter for its key is returned without a wrapper.
    expect(both!.aFilters!.map((filter) => filter.oValue1)).toEqual(['1', '3']);
    const one = await list.requestFilterForMessages((each) =>
      each.getTargets()[0]!.endsWith('Note'),
    );
    expect(one!.oValue1).toBe('1');
  });
});

describe('a created row', () => {
  it('is sent again with the next change, when the server has refused it', async () => {
    muteErrors();
    const { failures, list, store, urls } = await open(1, { $select: 'ID,Note' });
    const successes: boolean[] = [];
    list.attachCreateCompleted((event) => successes.push(event.getParameter('success')));
    urls();
    failures.push(500);
    const row = list.create({ Note: 'a' });
    await platform.flush();
    // The refused row is not thrown away: it stays unsaved and counts as a pending change.
    expect([row.isTransient(), list.hasPendingChanges()]).toEqual([true, true]);
    // The next change sends the whole row again as a POST, not as a PATCH, since the server does
    // not know it yet.
    row.setProperty('Note', 'b');
    await row.created();
    await platform.flush();

    expect(store.orders[1]).toMatchObject({ Note: 'b' });
    // After the second POST the row is read once by its key. The events report both attempts, the
    // refusal first.
    expect(urls()).toEqual(['POST Orders', 'POST Orders', "GET Orders('new2')?$select=ID,Note"]);
    expect([successes, String(row)]).toEqual([
      [false, true],
      "/Orders('new2')[-1;createdPersisted]",
    ]);
  });

  it('that is inactive waits until the user has entered something', async () => {
    const { list, urls, viewer } = await open(1, { $select: 'ID,Note', $count: true });
    urls();
    const row = list.create({ Note: 'a' }, true, true, true);
    await platform.flush();
    // The inactive row is shown and counted, so the length is 2, but it is not a pending change
    // and nothing is sent for it.
    expect([viewer.contexts[1], list.getLength(), list.hasPendingChanges()]).toEqual([
      row,
      2,
      false,
    ]);

    const prevent = (event: any) => event.preventDefault();
    list.attachCreateActivate(prevent);
    row.setProperty('Note', 'b');
    await platform.flush();
    // Since the event was prevented, the row has been edited without becoming active. The value 1
    // marks this state between true and false, and the edit now counts as pending.
    expect([row.isInactive(), list.hasPendingChanges()]).toEqual([1, true]);
    // The reset returns the row to its initial values and makes it fully inactive again; it does
    // not remove it.
    await row.resetChanges();
    expect([row.isInactive(), row.getProperty('Note')]).toEqual([true, 'a']);
    expect(urls()).toEqual([]);
    // Detaching needs the same function that was attached, which is why it has a name. The next
    // edit may then activate the row, and the POST follows.
    list.detachCreateActivate(prevent);
    row.setProperty('Note', 'c');
    await row.created();
    expect([urls(), row.isInactive(), row.isTransient()]).toEqual([['POST Orders'], false, false]);
  });

  it('that was inactive stays in view, as all others do, when a refresh fails meanwhile', async () => {
    muteErrors();
    const settings = { updateGroupId: 'later' };
    const { failures, list, model, viewer } = await open(2, { $select: 'ID' }, 9, settings);
    const row = list.create({}, true, true, true);
    await platform.flush();
    // The failure is for the read. The POST waits in the group 'later', and the edit below makes
    // the row active while that read is outstanding.
    failures.push(500);
    list.refresh();
    row.setProperty('Note', 'typed');
    await platform.flush();
    await Promise.all([model.submitBatch('later'), platform.flush()]);
    // The first pass checks the state after the failed refresh and the save, the second that after
    // a refresh that worked. The saved row must be there once both times, with a length of 3.
    for (const _again of [1, 2]) {
      expect([viewer.ids, list.getLength()]).toEqual([['1', '2', 'new3'], 3]);
      list.refresh();
      await platform.flush();
    }
  });

  it('takes the rows below it along', async () => {
    const { model, list, store, urls } = await open(0, {}, 9, { autoExpandSelect: true });
    urls();
    const order = list.create({ Note: 'a', Items: [{ Text: 'one' }] }, true);
    // The order is not saved yet, so its items come from the data it was created with and no
    // request is needed for them.
    const items = model.bindList('Items', order);
    const viewer = new ListViewer(items);
    model.bindProperty('Text', viewer.contexts[0]).initialize();
    // A row created below an unsaved one becomes part of it. It is placed first, so the single
    // POST carries 'two' before 'one', and the keys are given out in that order.
    items.create({ Text: 'two' });
    await order.created();
    await platform.flush();

    expect(urls()).toEqual(['POST Orders']);
    expect(store.orders[0]!.Items).toMatchObject([{ Text: 'two' }, { Text: 'one' }]);
    expect(viewer.contexts.map((item) => [item.getPath(), item.getProperty('Text')])).toEqual([
      ["/Orders('new1')/Items('new1-1')", 'two'],
      ["/Orders('new1')/Items('new1-2')", 'one'],
    ]);
  });

  it('is empty where nothing was entered, and nobody complains', async () => {
    const { model, list, viewer } = await open(1, { $select: 'ID,Note' });
    const log = muteErrors();
    list.create({}, true);
    const note = model.bindProperty('Note', viewer.contexts[0]).initialize();
    await platform.flush();
    // Note is selected but has no value in the new row. That is a normal state, so it yields
    // undefined without an error in the log.
    expect([note.getValue(), log.mock.calls]).toEqual([undefined, []]);
  });

  it('that is deleted while it is being saved is deleted on the server', async () => {
    const { list, store, urls, viewer } = await open(1, { $select: 'ID,Note' });
    urls();
    const row = list.create({ Note: 'a' });
    const deleted = new Promise<void>((resolve) => {
      // The deletion starts when the POST is on its way and can no longer be withdrawn. The DELETE
      // must therefore wait for the answer, which supplies the key 'new2'.
      list.attachCreateSent(() => resolve(row.delete()));
    });
    await deleted;
    await platform.flush();
    expect([urls(), store.orders.length, viewer.ids]).toEqual([
      ['POST Orders', "DELETE Orders('new2')"],
      1,
      ['1'],
    ]);
  });

  it('that is deleted before it is sent never was', async () => {
    const { list, urls, viewer } = await open(1);
    urls();
    const row = list.create({ Note: 'a' });
    // The promise is taken before the deletion, to see that it rejects as canceled. Nothing was
    // sent yet, so neither a POST nor a DELETE is due.
    const created = row.created();
    await row.delete();
    await expect(created).rejects.toMatchObject({ canceled: true });
    await platform.flush();
    expect([urls(), viewer.ids, list.hasPendingChanges()]).toEqual([[], ['1'], false]);
  });
});

describe('a row that is kept', () => {
  it('lives on outside the list, can be changed there, and comes back', async () => {
    const { list, store, urls, viewer, rows } = await open(3, { $select: 'ID,Note' }, 2);
    const [first, second] = rows as [Context, Context];
    second.setKeepAlive(true);
    list.filter(new Filter('Note', 'EQ', 'Note 1'));
    await platform.flush();
    // Order 2 does not match the filter. Its text has no index any more, which shows that it lives
    // outside the list.
    expect([viewer.contexts, String(second)]).toEqual([[first], "/Orders('2')"]);
    await second.setProperty('Note', 'Kept');
    expect(store.orders[1]!.Note).toBe('Kept');
    urls();
    list.refresh();
    await platform.flush();
    // The kept row is not part of the filtered result, so a refresh reads it separately by its
    // key.
    expect(urls()[0]).toBe("GET Orders?$select=ID,Note&$filter=ID eq '2'");

    // The second row takes over the place of the first at index 0. Being in the list again, it
    // needs no flag to stay alive, and it is the same context after the filter is removed.
    first.replaceWith(second);
    expect([viewer.contexts, second.getIndex()]).toEqual([[second], 0]);
    second.setKeepAlive(false);
    list.filter([]);
    await platform.flush();
    expect(viewer.contexts[1]).toBe(second);
  });

  it('was there before its list', async () => {
    const { model, urls } = openOrders(4, { autoExpandSelect: true });
    // No list exists yet, so the row is read on its own by its key. With true as the second
    // argument, Messages is selected in addition to what the bindings ask for.
    const row = model.getKeepAliveContext("/Orders('4')", true);
    const note = model.bindProperty('Note', row).initialize();
    await platform.flush();
    expect([urls(), note.getValue()]).toEqual([
      ["GET Orders('4')?$select=ID,Messages,Note"],
      'Note 4',
    ]);

    const list = model.bindList('/Orders', null, [], [], { $$getKeepAliveContext: true });
    const viewer = new ListViewer(list);
    await platform.flush();
    // The list takes over the existing context instead of making a second one for order 4, so the
    // bindings that already use it go on working.
    expect([viewer.contexts[3], row.getBinding()]).toEqual([row, list]);
    expect(model.getKeepAliveContext("/Orders('1')")).toBe(viewer.contexts[0]);
    // What held the row before the list came is no longer among the bindings of the model.
    expect(model.getAllBindings()).toEqual([note, list]);
  });

  it('is selected, and the server says whether it still belongs to the list', async () => {
    const { list, store, urls, viewer, rows } = await open(4, { $filter: "Currency eq 'EUR'" });
    const changed: unknown[] = [];
    list.attachSelectionChanged((event) => changed.push(event.getParameter('context')));
    rows[2]!.setSelected(true);
    rows[1]!.setSelected(true);
    // Selecting a row that is already selected changes nothing and fires no event, so two rows are
    // reported and not three.
    rows[1]!.setSelected(true);
    expect(changed).toEqual([rows[2], rows[1]]);
    store.orders[1]!.Currency = 'USD';
    list.refresh();
    await platform.flush();
    urls();
    expect(await list.requestSelectedContexts()).toEqual([rows[2]]);
    // The keys of the selected rows are combined with the filter of the list, so the service
    // itself decides who still belongs. Order 2 now has another currency and drops out; with two
    // keys there can be two rows at most.
    expect(urls()).toEqual([
      "GET Orders?$filter=(Currency eq 'EUR') and (ID eq '3' or ID eq '2')&$top=2",
    ]);

    list.getHeaderContext()!.setSelected(true);
    expect(viewer.contexts.every((row) => (row as Context).isSelected())).toBe(true);
    // Rows that were not loaded cannot be listed one by one, so with everything selected the call
    // throws instead of returning an incomplete answer.
    expect(() => list.requestSelectedContexts()).toThrow('Unsupported "Select All"');
  });
});

describe('what may have changed on the server', () => {
  it('is read for the rows in view, and the others are forgotten', async () => {
    const { list, store, urls, viewer, rows } = await open(6, { $select: 'ID,Note' }, 4);
    viewer.show(2, 2);
    urls();
    store.orders[2]!.Note = 'New';
    // Asked for through one row, the side effects are read by the path of that row and with the
    // requested property alone.
    await rows[2]!.requestSideEffects(['Note']);
    expect([urls(), rows[2]!.getProperty('Note')]).toEqual([
      ["GET Orders('3')?$select=Note"],
      'New',
    ]);
    await list.requestSideEffects(undefined, ['Note']);
    // Orders 3 and 4 are in view, so their keys make up the filter. The ID is selected too, as the
    // answers have to be matched to the rows.
    expect(urls()).toEqual(["GET Orders?$filter=ID eq '3' or ID eq '4'&$top=2&$select=ID,Note"]);
    // Index 2 is still at hand, but index 1 was forgotten with the side effects and is read again
    // with $skip=1 and $top=1.
    viewer.show(1, 2);
    await platform.flush();
    expect([urls(), viewer.ids]).toEqual([
      ['GET Orders?$select=ID,Note&$skip=1&$top=1'],
      ['2', '3'],
    ]);
  });

  it('is read also for a row that is saved just then', async () => {
    const { list, viewer, rows } = await open(3);
    let reading: PromiseLike<unknown> | undefined;
    list.attachCreateSent(() => {
      // The read begins within the event, when the POST has been sent and the new row has no key
      // yet. It must neither lose that row nor show it twice.
      reading = list.getHeaderContext()!.requestSideEffects(['Note']);
    });
    const created = list.create({ Note: 'New' }, true);
    await platform.flush();
    await reading;
    expect(viewer.contexts).toEqual([created, ...rows]);
    expect(created.getProperty('Note')).toBe('New');
  });

  it('leaves the list as it was when it cannot be read', async () => {
    muteErrors();
    const { failures, list, viewer, rows } = await open(3);
    viewer.takeEvents();
    failures.push(500);
    await expect(list.requestSideEffects(undefined, [''])).rejects.toThrow('Refused');
    await platform.flush();
    // The last but one event is the change that gives the viewer its rows back, so a failed read
    // costs it nothing.
    expect([viewer.contexts, viewer.takeEvents().at(-2)]).toEqual([rows, 'change Change']);
  });

  it('can take a row away', async () => {
    const { list, store, rows, viewer } = await open(3, {
      $filter: "Currency eq 'EUR'",
      $count: true,
    });
    store.orders[1]!.Currency = 'USD';
    // With true as the second argument the row may leave the list if it no longer matches the
    // filter. The count then drops from 3 to 2.
    await rows[1]!.requestRefresh(undefined, true);
    expect([viewer.ids, list.getLength()]).toEqual([['1', '3'], 2]);
  });
});

it('lists that share their data are refreshed together, and read-only', async () => {
  const { model, store, urls } = openOrders(3, { sharedRequests: true });
  const lists = [1, 2].map(() => model.bindList('/Orders'));
  const viewers = lists.map((list) => new ListViewer(list));
  await platform.flush();
  store.orders.shift();
  lists[0]!.refresh();
  await platform.flush();
  expect(viewers.map(({ ids }) => ids)).toEqual([
    ['2', '3'],
    ['2', '3'],
  ]);
  // Two lists and two rounds of reading need two requests and not four: one at the start and one
  // for the refresh, which reaches both viewers.
  expect(urls()).toHaveLength(2);
  // A new row in one list would change the data of the other, so shared lists refuse it.
  expect(() => lists[0]!.create({})).toThrow('read-only');
});

it('a list below a row keeps what it has read when it goes to another and back', async () => {
  const { model, urls, rows } = await open(2, { $select: 'ID' }, 2, { autoExpandSelect: true });
  urls();
  const items = model.bindList('Items', rows[0], [], [], { $$ownRequest: true, $select: 'Text' });
  const viewer = new ListViewer(items);
  await platform.flush();
  items.setContext(rows[1]);
  await platform.flush();
  expect(viewer.ids).toEqual(['2-1']);
  items.setContext(rows[0]);
  await platform.flush();
  // There is one request for either order. The return to the first is served from what the list
  // had read before, though its context was exchanged in between.
  expect([viewer.ids, urls()]).toEqual([
    ['1-1'],
    ['1', '2'].map((id) => `GET Orders('${id}')/Items?$select=ID,Text&$skip=0&$top=1000`),
  ]);
});
