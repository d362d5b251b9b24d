/** Controls over an OData V4 model. */
import { afterEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { CustomListItem } from '../../../../../../src/kaw/m/CustomListItem.ts';
import { DateTimePicker } from '../../../../../../src/kaw/m/DateTimePicker.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { List } from '../../../../../../src/kaw/m/List.ts';
import { SelectDialog } from '../../../../../../src/kaw/m/SelectDialog.ts';
import { StandardListItem } from '../../../../../../src/kaw/m/StandardListItem.ts';
import { Text } from '../../../../../../src/kaw/m/Text.ts';
import { VBox } from '../../../../../../src/kaw/m/VBox.ts';
import { Timeline } from '../../../../../../src/kaw/suite/ui/commons/Timeline.ts';
import { TimelineFilterListItem } from '../../../../../../src/kaw/suite/ui/commons/TimelineFilterListItem.ts';
import { TimelineItem } from '../../../../../../src/kaw/suite/ui/commons/TimelineItem.ts';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import { JSONModel } from '../../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { DateTimeWithTimezone } from '../../../../../../src/kaw/ui/model/odata/type/DateTimeWithTimezone.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import { Sorter } from '../../../../../../src/kaw/ui/model/Sorter.ts';
import { DimensionDefinition } from '../../../../../../src/kaw/viz/zt5/data/DimensionDefinition.ts';
import { FlattenedDataset } from '../../../../../../src/kaw/viz/zt5/data/FlattenedDataset.ts';
import { MeasureDefinition } from '../../../../../../src/kaw/viz/zt5/data/MeasureDefinition.ts';
import type { Row } from '../../../../../support/EntityStore.ts';
import { key, press, type } from '../../../../../support/gestures.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import { openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';

// Undoes the spies of a test, among them the silenced log, a rejecting network and a wrapped
// store. Tests install such spies without restoring them themselves, so without this hook one
// test's broken connection would reach the next one.
afterEach(() => {
  vi.restoreAllMocks();
});

/**
 * With autoExpandSelect the queries follow from the binding paths of the controls, which is what
 * the expected URLs rest on. Tests that need another group for changes or reads call openOrders
 * themselves, since this shorthand passes no group.
 */
const open = (count: number) => openOrders(count, { autoExpandSelect: true });
/**
 * The text of neighbouring controls is joined without any separator, hence expectations like 'Note
 * 1Town 0Note 2'. A control has to be placed in 'content' for its text to count here; tests that
 * do not place theirs ask the controls for their values instead.
 */
const shown = () => document.getElementById('content')!.textContent;

/** Until the function that it answers is called. */
function loseConnection(): () => void {
  // Both log spies outlive the function that is handed back and stay until the hook after the
  // test, so what is logged late about the lost connection stays quiet as well.
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  vi.spyOn(Log, 'warning').mockImplementation(() => {});
  // The promise of send itself is rejected, so no answer with a status exists. That is a different
  // failure from one pushed into failures, where the request is answered and refused.
  const lost = vi.spyOn(platform.network, 'send').mockRejectedValue(new Error('The line is dead'));
  return () => lost.mockRestore();
}

describe('a list', () => {
  it('reads just what its rows show, in one request, and leaves nothing behind', async () => {
    const { model, urls } = open(3);
    // The first path is a plain property and ends up in $select. The second one crosses to the
    // customer and becomes an $expand with a $select of its own. The key ID is asked for in both
    // places although no control shows it.
    const template = new StandardListItem({ title: '{Note}', description: '{Customer/City}' });
    const list = new List({ models: model, items: { path: '/Orders', template } });
    list.placeAt('content');
    await platform.flush();

    expect(shown()).toBe('Note 1Town 0Note 2Town 1Note 3Town 0');
    // Calling urls() also empties the record: a later call answers just what was sent in between.
    // Tests use this by calling it once without looking at the result, to forget the requests of
    // their preparation.
    expect(urls()).toEqual([
      'GET Orders?$select=ID,Note&$expand=Customer($select=City,ID)&$skip=0&$top=1000',
    ]);
    list.destroy();
    // The flush lets work that is still queued at destroy come to its end, so that the check sees
    // the bindings that really stay registered at the model.
    await platform.flush();
    expect(model.getAllBindings()).toEqual([]);
  });

  it('tells each time why it has no rows where the metadata cannot be had', async () => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model } = open(3);
    // The failing answer stays in place for the whole test, so the first read and the refresh run
    // into the same error. The events must come in pairs both times; a failure that was remembered
    // silently would leave the second pair out.
    platform.network.answer(`${model.sServiceUrl}$metadata`, { status: 500 });
    const told: string[] = [];
    const template = new StandardListItem({ title: '{Note}' });
    const events = {
      dataRequested: () => told.push('requested'),
      // The optional chaining matters for a read that succeeds: it would record undefined here,
      // and the comparison with the expected message would then fail.
      dataReceived: (event: any) => told.push(event.getParameter('error')?.message),
    };
    const list = new List({ models: model, items: { path: '/Orders', template, events } });
    await platform.flush();
    list.getBinding('items')!.refresh();
    await platform.flush();

    // One pair stands for one attempt, the request first and its error afterwards. The pair is
    // expected twice, once for the first read and once for the refresh.
    const reading = ['requested', expect.stringContaining('Could not load metadata')];
    expect(told).toEqual([...reading, ...reading]);
    list.destroy();
  });

  it('grows page by page, and takes created and deleted rows', async () => {
    const { model, urls } = open(5);
    const updates: string[] = [];
    const template = new StandardListItem({ title: '{Note}' });
    const list = new List({
      models: model,
      growing: true,
      growingThreshold: 2,
      items: { path: '/Orders', template, parameters: { $count: true } },
      // Records what the list reports after it has been updated. With five orders and a threshold
      // of 2 that is '2 of 5', '4 of 5', '5 of 5'; the total is known from the start because the
      // binding asks for $count.
      updateFinished: (event) => {
        const { actual, total } = event.getParameters();
        updates.push(`${actual} of ${total}`);
      },
    }).placeAt('content');
    await platform.flush();
    expect(document.getElementById(list.getId('trigger'))!.textContent).toContain('2 / 5');
    list._oGrowingDelegate!.requestNewPage();
    await platform.flush();
    list._oGrowingDelegate!.requestNewPage();
    await platform.flush();
    expect(updates).toEqual(['2 of 5', '4 of 5', '5 of 5']);
    // The expression cuts off everything before $skip, so that only the paging is compared. The
    // last page asks for one row, not two: four of the five counted orders are there already, and
    // 5 - 4 = 1.
    expect(urls().map((url) => url.replace(/.*&(?=\$skip)/, ''))).toEqual([
      '$skip=0&$top=2',
      '$skip=2&$top=2',
      '$skip=4&$top=1',
    ]);

    const binding = list.getBinding('items') as ODataListBinding;
    // Holds the controls from before the change. rows[1] shows Note 2, and the index must be taken
    // from this array, because after the create the same position in the list can belong to
    // another order.
    const rows = list.getItems();
    // Without further arguments the new row goes to the start of the list, which is why 'New' is
    // expected before Note 1. Passing true as third argument, as other tests do, puts it at the
    // end.
    binding.create({ Note: 'New' });
    await (rows[1]!.getBindingContext() as Context).delete();
    await platform.flush();
    // The pattern is open at its end because the list may show more text after its rows, such as
    // that of its trigger for further pages.
    expect(shown()).toMatch(/^NewNote 1Note 3Note 4Note 5/);
    // Leaves out the new row and compares the others with the controls held from before. Only the
    // one for Note 2 may be gone from them.
    expect(list.getItems().slice(1)).toEqual([rows[0], ...rows.slice(2)]);
    list.destroy();
  });

  it('shows a page without the rows that were deleted quickly by their own buttons', async () => {
    const { model } = open(30);
    const template = new CustomListItem({ content: [new Text({ text: '{ID}' })] });
    const list = new List({
      models: model,
      growing: true,
      growingThreshold: 5,
      items: { path: '/Orders', template, parameters: { $count: true } },
    }).placeAt('content');
    await platform.flush();
    // From here on answers are held back until the test lets them through. The function is given
    // the number of waiting answers and picks the index of the next one: 0 takes the one that has
    // waited longest, count - 1 the latest. It is created after the first flush, so the first page
    // has come unhindered.
    const network = new HeldNetwork(() => 0);
    const ids = () => list.getItems().map((row) => row.getBindingContext()!.getProperty('ID'));

    // The second row is deleted both times. From 1, 2, 3, 4, 5 that removes 2, and from the
    // remaining 1, 3, 4, 5 it removes 3, leaving 1, 4, 5. The rows have to go at once, before any
    // answer to the deletion.
    for (const left of [
      ['1', '3', '4', '5'],
      ['1', '4', '5'],
    ]) {
      const row = list.getItems()[1]!;
      // Puts the focus into the row that is about to vanish, as pressing a button inside it would,
      // so the list also has to cope with losing its focused row.
      row.getDomRef()!.focus();
      // The deletion is not awaited: its answer is held, and waiting for it here would keep the
      // test from ever letting that answer through.
      (row.getBindingContext() as Context).delete();
      await network.letThrough(0);
      expect(ids()).toEqual(left);
    }
    await network.finish();
    // Once the answers are in, the page is filled up again to its threshold of 5, so 6 and 7
    // follow the three rows that were left.
    expect(ids()).toEqual(['1', '4', '5', '6', '7']);
    list.destroy();
  });

  // The server's pages are smaller than the list's: with 4 rows per answer a page of five needs
  // two answers, with 2 rows it needs three. The list must put them together before it counts its
  // page as shown.
  it.each([4, 2])('shows each page as a whole where the server sends %i rows', async (size) => {
    const { model, store } = open(12);
    store.maxPageSize = size;
    const list = new List({
      models: model,
      growing: true,
      growingThreshold: 5,
      items: { path: '/Orders', template: new StandardListItem({ title: '{ID}' }) },
    }).placeAt('content');
    await platform.flush();
    const lengths = [list.getItems().length];
    // Starts at 1 because the first page is already counted in lengths. Two more pages give 10 and
    // then 12, the last one being short since there are only twelve orders.
    for (let page = 1; page < 3; page++) {
      list._oGrowingDelegate!.requestNewPage();
      await platform.flush();
      lengths.push(list.getItems().length);
    }
    expect(lengths).toEqual([5, 10, 12]);
    list.destroy();
  });

  it.each([-1, 0])(
    'shows all rows of a server that counts %i where it does not know their number',
    async (count) => {
      const { model, store } = open(3);
      // Takes the original function before the spy replaces it. Calling store.respond inside the
      // mock would call the mock again without end.
      const { respond } = store;
      vi.spyOn(store, 'respond').mockImplementation((request) => {
        // Rows and status stay as the store gives them; only the count is overwritten, in each
        // answer. So the list has three rows in hand and a number that denies them, and has to go
        // by the rows.
        const { json, ...answer } = respond(request);
        return { ...answer, json: { ...(json as object), '@odata.count': count } };
      });
      const template = new StandardListItem({ title: '{Note}' });
      const items = { path: '/Orders', template, parameters: { $count: true } };
      const list = new List({ models: model, items }).placeAt('content');
      await platform.flush();
      expect(shown()).toBe('Note 1Note 2Note 3');
      list.destroy();
    },
  );

  it.each([
    ['those behind empty pages', 3, 4],
    ['the first ones where only empty pages follow', Number.POSITIVE_INFINITY, 2],
  ])('shows %s', async (_, emptyPages, count) => {
    const { model, store } = open(4);
    const { respond } = store;
    store.maxPageSize = 2;
    vi.spyOn(store, 'respond').mockImplementation((request) => {
      // Without a token the destructured value is undefined, and the step below decides by $skip
      // instead.
      const [, token] = /skiptoken=(\d+)/.exec(request.url) ?? [];
      // Tells how many empty pages lie behind this request. A request without token and without
      // $skip=2 counts as being past them, so the first rows come at once. One with $skip=2 starts
      // at 0, and each nextLink raises the number by one. With Infinity it never reaches the
      // limit.
      const passed = Number(token ?? (request.url.includes('$skip=2') ? 0 : emptyPages));
      const next = { value: [], '@odata.nextLink': `Orders?$skiptoken=${passed + 1}` };
      // With 3 the links run through the tokens 1, 2 and 3. At 3 the comparison is false, and the
      // address is turned back into $skip=2, for which the store answers with its last two orders,
      // so four rows are shown. With Infinity the empty pages never end, and the list must stop by
      // itself with the two it has.
      return passed < emptyPages
        ? { json: next }
        : respond({ ...request, url: request.url.replace('$skiptoken=3', '$skip=2') });
    });
    const template = new StandardListItem({ title: '{Note}' });
    const items = { path: '/Orders', template };
    const list = new List({ models: model, growing: true, items }).placeAt('content');
    await platform.flush();
    expect(list.getItems()).toHaveLength(count);
    list.destroy();
  });

  it.each([true, false])(
    'keeps no former row where others delete the rest of a page while it is read, growing: %s',
    async (growing) => {
      const { model, store } = open(6);
      const list = new List({
        models: model,
        growing,
        items: {
          path: '/Orders',
          parameters: { $count: true },
          template: new StandardListItem({ title: '{ID}' }),
        },
      }).placeAt('content');
      await platform.flush();
      const network = new HeldNetwork(() => 0);
      // Set after the first read, so that the six rows are there in one go and only the sorted
      // read comes in pieces of two.
      store.maxPageSize = 2;
      list.getBinding<ODataListBinding>('items')!.sort(new Sorter('ID', true));
      // Stops in the middle of the descending read, so that the rows 4 to 1 can vanish on the
      // server while the list still has them from its former order.
      await network.letThrough(2);
      // Removes the orders 1 to 4 from the store without telling the model. What remains is 5 and
      // 6, in descending order '6', '5'. A list that filled the gap with its former rows would
      // show some that no longer exist.
      store.orders.splice(0, 4);
      await network.finish();
      expect(list.getItems().map((item) => (item as StandardListItem).getTitle())).toEqual([
        '6',
        '5',
      ]);
      list.destroy();
    },
  );

  it('takes a new row at its end while it is still being read', async () => {
    const { model } = open(2);
    // Loads the metadata before the network is held. Otherwise the first answer to be held would
    // be that of the metadata, and the rows would not even be asked for when the new one is
    // created.
    await model.getMetaModel().requestObject('/');
    const network = new HeldNetwork(() => 0);
    const template = new StandardListItem({ title: '{Note}' });
    const list = new List({ models: model, items: { path: '/Orders', template } });
    list.placeAt('content');
    await network.letThrough(0);
    // The create comes while no row has arrived yet. The new row must still end up behind the two
    // that are read, not in the place of one of them.
    list.getBinding<ODataListBinding>('items')!.create({ Note: 'new' }, true, true);
    await network.finish();
    expect(shown()).toBe('Note 1Note 2new');
    list.destroy();
  });

  it('whose refresh has failed shows what is done to its rows from then on', async () => {
    const { model, failures } = open(2);
    const template = new CustomListItem({ content: new Input({ value: '{Note}' }) });
    const list = new List({ models: model, items: { path: '/Orders', template } });
    const form = new VBox({
      models: model,
      items: [new Input({ value: '{Note}' }), new Text({ text: '{Currency}' })],
    });
    list.placeAt('content');
    await platform.flush();
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    // Each status pushed here meets one coming answer: an error status refuses it, and 0 leaves it
    // as it is. It has to be pushed before the refresh, as this is the request meant to fail.
    failures.push(500);
    list.getBinding('items')!.refresh();
    await platform.flush();

    // The form takes the context of a row that has survived the failed refresh. Currency is not
    // shown in the list, so its value has to be read afterwards for this very context, which shows
    // that the context is still fit for reading.
    form.setBindingContext(list.getItems()[1]!.getBindingContext());
    await platform.flush();
    const [note, currency] = form.getItems() as [Input, Text];
    note.setValue('typed');
    await platform.flush();
    const rows = list.getItems() as CustomListItem[];
    // 'EUR' is the value read later, and 'typed' in the second row proves that form and list still
    // share the data of the order. If the failed refresh had cut the row off, it would still show
    // 'Note 2'.
    expect([
      currency.getText(),
      ...rows.map((row) => (row.getContent()[0] as Input).getValue()),
    ]).toEqual(['EUR', 'Note 1', 'typed']);
    list.destroy();
    form.destroy();
  });

  // Both ways of reading the rows anew, by the binding itself and by side effects on its header
  // context with an empty path, have to leave the same state behind when they fail.
  it.each<[string, (list: ODataListBinding) => Promise<unknown>]>([
    ['refresh', (list) => list.requestRefresh()],
    ['side effects', (list) => list.getHeaderContext()!.requestSideEffects([''], '$auto')],
  ])(
    'keeps its rows when its %s fails, but for what has come and gone since',
    async (_name, read) => {
      const { model, failures, store } = openOrders(3, {
        autoExpandSelect: true,
        updateGroupId: 'later',
      });
      const template = new Input({ value: '{Note}' });
      const box = new VBox({ models: model, items: { path: '/Orders', template } });
      const shownNotes = () => (box.getItems() as Input[]).map((field) => field.getValue());
      await platform.flush();
      vi.spyOn(Log, 'error').mockImplementation(() => {});
      const list = box.getBinding('items') as ODataListBinding;
      const [first, second] = list.getAllCurrentContexts();
      const former = list.create({ Note: 'former' });
      // The row is deleted below before it was ever saved, so this promise may be rejected. The
      // handler keeps that from being reported as an unhandled rejection.
      former.created()!.catch(() => {});
      // Two statuses for the two requests under way: the deletion of the second order passes,
      // while the read is refused, as the expectations below show.
      failures.push(0, 500);
      // Turns the failure into its message, so that Promise.all does not reject and the text can
      // be looked for among the results.
      const reading = read(list).catch(({ message }) => message);
      second!.delete('$auto');
      // Gives up control for one microtask turn. What has been started gets ahead a little, and
      // the create and the delete that follow come after the read has begun.
      await Promise.resolve();
      list.create({ Note: 'new' });
      former.delete();
      expect(await Promise.all([reading, platform.flush()])).toContain('Refused');
      // What has changed since the read began must outlast its failure: Note 2 is deleted on the
      // server, 'former' was taken back, and 'new' was created meanwhile. A plain return to the
      // rows from before the read would bring back the first two and lose the third.
      expect(shownNotes()).toEqual(['new', 'Note 1', 'Note 3']);

      await Promise.all([first!.delete('$auto'), platform.flush()]);
      expect(shownNotes()).toEqual(['new', 'Note 3']);
      // The creation waits in the group 'later' and is sent here. The store then has Note 3 and,
      // behind it, 'new'; 'former' must never have got there.
      await Promise.all([model.submitBatch('later'), platform.flush()]);
      expect(store.orders.map(({ Note }) => Note)).toEqual(['Note 3', 'new']);
      box.destroy();
    },
  );

  it.each(['$auto', 'later'])(
    'shows what has followed from a change, read in %s, where others have deleted a row',
    async (group) => {
      const { model, store } = openOrders(3, { autoExpandSelect: true, updateGroupId: 'later' });
      const template = new Input({ value: '{Note}' });
      const box = new VBox({ models: model, items: { path: '/Orders', template } });
      await platform.flush();
      const list = box.getBinding('items') as ODataListBinding;
      // With updateGroupId 'later' this change stays unsaved for the time being. The read must not
      // overwrite it, though the store still has the old note in the case of '$auto'.
      (box.getItems() as Input[])[0]!.setValue('typed');
      // Takes Note 2 out, so that Note 3 moves to index 1 and becomes 'computed'. Rows matched by
      // their position instead of their key would give the wrong order the new value.
      store.orders.splice(1, 1);
      store.orders[1]!.Note = 'computed';
      const reading = list.getHeaderContext()!.requestSideEffects(['Note'], group);
      // A read in 'later' goes out with the submit, together with the typed note. For '$auto' the
      // value is simply false, which Promise.all passes on as it is.
      const saving = group === 'later' && model.submitBatch(group);
      await Promise.all([reading, saving, platform.flush()]);
      expect((box.getItems() as Input[]).map((field) => field.getValue())).toEqual([
        'typed',
        'computed',
      ]);
      box.destroy();
    },
  );

  // Four ways in which a service can confirm a creation without handing back the entity: no
  // content at all, a body of HTML, or a JSON string. The key is given by the client in three of
  // them and missing in the first.
  it.each([
    [{ Note: 'New' }, '$auto', { status: 204 }],
    [{ Note: 'New', ID: 'mine' }, '$auto', { status: 204 }],
    [{ Note: 'New', ID: 'mine' }, '$auto', { status: 201, body: '<p>Done</p>' }],
    [{ Note: 'New', ID: 'mine' }, '$direct', { status: 201, body: '"Done"' }],
  ])(
    'can be changed where its new row, %o in %s, comes into the service without an answer: %o',
    async (data, updateGroupId, created) => {
      vi.spyOn(Log, 'warning').mockImplementation(() => {});
      const settings = { autoExpandSelect: true, updateGroupId };
      const { model, operations, service, store } = openOrders(2, settings);
      service.listen('POST Orders', "PATCH Orders('mine')");
      operations.Orders = (request) => {
        // The store handles the request in any case, so the order is really created; only the
        // answer to the POST is replaced. Returning early would leave nothing for the following
        // change to work on.
        const answer = store.respond(request);
        return request.method === 'POST' ? created : answer;
      };
      const template = new Input({ value: '{Note}' });
      const box = new VBox({ models: model, items: { path: '/Orders', template } });
      await platform.flush();
      (box.getBinding('items') as ODataListBinding).create(data);
      await platform.flush();
      // Searches by value, so the test does not depend on the place of the new row or on its
      // control being the same as before the save.
      const field = (box.getItems() as Input[]).find((each) => each.getValue() === 'New');
      field!.setValue('typed');
      await platform.flush();
      expect(store.orders.map(({ Note }) => Note)).toEqual(['Note 1', 'Note 2', 'typed']);
      box.destroy();
    },
  );

  it('opens the details of a row that somebody else has changed meanwhile', async () => {
    const { model, store } = open(2);
    const template = new StandardListItem({ title: '{Note}', description: '{Customer/City}' });
    const list = new List({ models: model, items: { path: '/Orders', template } });
    const fields = ['Note', 'Currency', 'Amount'].map((name) => new Input({ value: `{${name}}` }));
    const form = new VBox({ models: model, items: fields });
    await platform.flush();
    // Changes the order behind the model's back. The store is told by touch that the entity has a
    // new state, so what is read for the form no longer fits what the list has read before.
    const [order] = store.orders;
    Object.assign(order!, { Note: 'hers', Currency: 'INR', Customer: { ID: 'C9', City: 'Pune' } });
    store.touch(order!);
    const [row] = list.getItems() as StandardListItem[];
    // The list has read neither Currency nor Amount, so binding the form makes the model read them
    // later for the same row. Since the order is a different one by then, Note and city have to be
    // renewed with them; otherwise the form would mix old and new values.
    form.setBindingContext(row!.getBindingContext());
    await platform.flush();
    expect(fields.map((field) => field.getValue())).toEqual(['hers', 'INR', '1.50']);
    expect([row!.getTitle(), row!.getDescription()]).toEqual(['hers', 'Pune']);

    // A change after this shows that the model works with the new state of the order: saving it on
    // the basis of the old state would not get 'JPY' into the store.
    fields[1]!.setValue('JPY');
    await platform.flush();
    expect(order!.Currency).toBe('JPY');
    list.destroy();
    form.destroy();
  });

  it('opens the details of a row while a change of it is on its way', async () => {
    const { model, store } = open(1);
    const template = new Input({ value: '{Note}' });
    const list = new VBox({ models: model, items: { path: '/Orders', template } });
    const form = new Input({ models: model, value: '{Currency}' });
    await platform.flush();
    let isLast = false;
    // The order of the answers is switched while the test runs. As long as isLast is false the
    // oldest one is taken, afterwards the latest, so that the read for the form can overtake the
    // answer to the change.
    const network = new HeldNetwork((below) => (isLast ? below - 1 : 0));
    const [row] = list.getItems() as Input[];
    row!.setValue('changed');
    await network.letThrough(1);
    form.setBindingContext(row!.getBindingContext());
    isLast = true;
    await network.letThrough(2);
    // The field is still empty here, though answers have been let through meanwhile. Its value is
    // due when everything is answered, and then it must be there together with the saved change.
    expect(form.getValue()).toBe('');
    await network.finish();
    expect([store.orders[0]!.Note, form.getValue()]).toEqual(['changed', 'EUR']);
    list.destroy();
    form.destroy();
  });

  it.each([false, true])(
    'shows what is searched for while a refresh fails, with a refused change: %s',
    async (isRefused) => {
      vi.spyOn(Log, 'error').mockImplementation(() => {});
      const { model, failures } = open(3);
      const template = new StandardListItem({ title: '{Note}' });
      const list = new List({ models: model, items: { path: '/Orders', template } });
      list.placeAt('content');
      await platform.flush();
      const rows = list.getBinding('items') as ODataListBinding;
      if (isRefused) {
        failures.push(400);
        const row = list.getItems()[2]!.getBindingContext() as Context;
        // Currency is not shown in the list, so the refused change leaves its rows as they look.
        // The rejection is expected and swallowed; the change itself may still be pending when the
        // refresh begins.
        row.setProperty('Currency', 'USD', undefined, true).catch(() => {});
        await platform.flush();
      }
      const network = new HeldNetwork(() => 0);
      failures.push(500);
      rows.refresh();
      await network.letThrough(0);
      // The filter is set while the refresh is under way and about to fail. That failure must not
      // bring the three former rows back over the result of the search.
      rows.filter(new Filter('Note', 'EQ', 'Note 2'));
      await network.finish();
      await platform.flush();
      expect(shown()).toBe('Note 2');
      list.destroy();
    },
  );

  it.each(['at first', 'later', 'while it is suspended'])(
    'that is grouped %s reads what it is grouped by',
    async (time) => {
      const { model } = open(3);
      const template = new StandardListItem({ title: '{Note}' });
      const sorter = new Sorter('Currency', false, true);
      // Spreading false adds nothing, so the sorter is part of the binding from the start in the
      // first case only.
      const items = { path: '/Orders', template, ...(time === 'at first' && { sorter }) };
      const list = new List({ models: model, items }).placeAt('content');
      await platform.flush();
      if (time !== 'at first') {
        const binding = list.getBinding<ODataListBinding>('items')!;
        const isSuspended = time !== 'later';
        if (isSuspended) {
          // While the binding is suspended, the sorter is merely noted; resume makes it take
          // effect. Currency does not occur in the template, so it has to be added to what is read
          // in each of the three cases.
          binding.suspend();
        }
        binding.sort(sorter);
        if (isSuspended) {
          binding.resume();
        }
        await platform.flush();
      }
      // The three orders share one currency, so there is a single header in front of them. Without
      // the property being read, the header would have no title.
      expect(shown()).toBe('EURNote 1Note 2Note 3');
      list.destroy();
    },
  );

  it('that is grouped later shows no header without a title while its pages come', async () => {
    const { model, store } = open(3);
    const template = new StandardListItem({ title: '{Note}' });
    const list = new List({ models: model, items: { path: '/Orders', template } });
    list.placeAt('content');
    await platform.flush();
    const network = new HeldNetwork(() => 0);
    // One row per answer makes the sorted read arrive in several steps, each of which could show
    // up as a half-finished state of the list.
    store.maxPageSize = 1;
    list.getBinding<ODataListBinding>('items')!.sort(new Sorter('Currency', false, true));
    // A set folds equal states into one, so only the sequence of different states counts, however
    // many answers it takes to get there.
    const titles = new Set<string>();
    // Lets one answer through at a time and looks at the list after each, until nothing is waiting
    // any more. Looking only at the end would miss a header that was empty for a moment.
    do {
      await network.letThrough(1);
      titles.add(
        list
          .getItems()
          .map((item) => (item as StandardListItem).getTitle())
          .join(),
      );
    } while (!network.isQuiet);
    // Just two states are allowed: the list from before the grouping and the complete one with its
    // header. Anything between them, such as a header without text, would be a third entry.
    expect([...titles]).toEqual(['Note 1,Note 2,Note 3', 'EUR,Note 1,Note 2,Note 3']);
    list.destroy();
  });

  it('whose data cannot be read is no longer busy', async () => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, failures } = open(3);
    failures.push(500);
    const template = new StandardListItem({ title: '{Note}' });
    const list = new List({
      models: model,
      growing: true,
      busyIndicatorDelay: 0,
      items: { path: '/Orders', template },
    }).placeAt('content');
    await platform.flush();
    // 'No data' is the text for an empty list, and 'More' belongs to the trigger for growing. The
    // delay of 0 lets the busy state begin without waiting, so one that was never ended would be
    // noticed.
    expect([list._busyState._bBusy, shown()]).toEqual([false, 'No dataMore']);
    list.destroy();
  });

  it.each([
    { reads: 'along with its form', groupId: '$auto' },
    { reads: 'by itself', groupId: '$direct' },
  ])(
    'that is read $reads waits for its first entries before it says that there are none',
    async ({ groupId }) => {
      const { model, service } = openOrders(1, { autoExpandSelect: true, groupId });
      service.listen("GET Orders('1')", "GET Orders('1')/Items");
      const template = new StandardListItem({ title: '{Text}' });
      // In the group '$direct' the list is also given a request of its own, so its entries do not
      // come along with the record of the form.
      const parameters = groupId === '$direct' ? { $$ownRequest: true } : {};
      const list = new List({ items: { path: 'Items', template, parameters } });
      const form = new VBox({ models: model, items: list }).placeAt('content');
      await platform.flush();
      const network = new HeldNetwork(() => 0);

      const state = () => [list.getBusy(), list.getItems().length];
      form.bindElement("/Orders('1')");
      // After one answer the entries are still missing. The list must be busy with zero items
      // then, since an idle one would claim that there are none.
      await network.letThrough(1);
      const atFirst = state();
      await network.finish();
      expect([atFirst, state()]).toEqual([
        [true, 0],
        [false, 1],
      ]);
      form.destroy();
    },
  );

  it.each([0, 500])(
    'waits for what was typed last, though a former search is answered by now, with %i',
    async (failure) => {
      vi.spyOn(Log, 'error').mockImplementation(() => {});
      const { model, failures } = open(3);
      const template = new StandardListItem({ title: '{Note}' });
      const list = new List({ models: model, items: { path: '/Orders', template } });
      const search = (note: string) =>
        (list.getBinding('items') as ODataListBinding).filter(new Filter('Note', 'EQ', note));
      await platform.flush();
      const network = new HeldNetwork(() => 0);
      failures.push(failure);

      // No order has exactly 'Note' as its note, so this search finds nothing. If its answer were
      // shown, the list would be empty at the check below instead of keeping its three former
      // rows.
      search('Note');
      await network.letThrough(1);
      search('Note 2');
      await network.letThrough(1);
      // The first search is answered or refused by now, the second is not. The list stays busy and
      // unchanged until the latter comes, for which a single order fits.
      expect([list.getBusy(), list.getItems().length]).toEqual([true, 3]);
      await network.finish();
      expect([list.getBusy(), list.getItems().length]).toEqual([false, 1]);
      list.destroy();
    },
  );

  it('selects its rows as their contexts are', async () => {
    const { model } = open(3);
    const template = new StandardListItem({
      title: '{Note}',
      selected: '{@$zt5.context.isSelected}',
    });
    const list = new List({
      models: model,
      mode: 'MultiSelect',
      items: { path: '/Orders', template },
    }).placeAt('content');
    await platform.flush();
    const states = () => list.getItems().map((item) => item.getSelected());
    const contexts = list.getItems().map((item) => item.getBindingContext() as Context);

    // Follows the selection in both directions: set at the context it must reach the item, and set
    // at the item it must reach the context. The flush is needed for the first direction, as the
    // control is updated later.
    contexts[1]!.setSelected(true);
    await platform.flush();
    expect(states()).toEqual([false, true, false]);
    list.getItems()[2]!.setSelected(true);
    expect(contexts.map((context) => context.isSelected())).toEqual([false, true, true]);
    // Taking the selection off the header context clears it for all rows, including the one
    // selected by its item.
    (list.getBinding('items') as ODataListBinding).getHeaderContext()!.setSelected(false);
    await platform.flush();
    expect(states()).toEqual([false, false, false]);
    list.destroy();
  });
});

it('a list remembers which rows are selected, until they are deleted', async () => {
  const { model } = openOrders(6, { autoExpandSelect: true, updateGroupId: 'later' });
  const list = new List({
    models: model,
    mode: 'MultiSelect',
    growing: true,
    growingThreshold: 3,
    items: { path: '/Orders', template: new StandardListItem({ title: '{Note}' }) },
  }).placeAt('content');
  await platform.flush();
  const binding = list.getBinding('items') as ODataListBinding;
  const selected = () => list.getSelectedContexts(true) as Context[];
  const notes = () => selected().map((context) => context.getProperty('Note'));

  binding.create({ Note: 'New' });
  // After the create the rows are New, Note 1, Note 2, so the indexes 0 and 2 select the unsaved
  // order and Note 2. New must keep its selection through the save that follows, which turns it
  // into an entity of the server.
  list.setSelectedItem(list.getItems()[0]).setSelectedItem(list.getItems()[2]);
  await model.submitBatch('later');
  // Neither selected order fits this filter, so both leave the list. Once the filter is gone, they
  // have to come back selected.
  binding.filter(new Filter('Note', 'EQ', 'Note 1'));
  await platform.flush();
  binding.filter([]);
  await platform.flush();
  // The list grows in steps of three, while 'New' now stands behind the six other orders. Enough
  // rows have to be asked for so that its item exists and can be compared with the selected
  // contexts.
  list.requestItems(10);
  await platform.flush();
  expect(notes()).toEqual(['Note 2', 'New']);
  expect(list.getSelectedItems().map((row) => row.getBindingContext())).toEqual(selected());

  // The promises settle after the submit of 'later', so they are collected here and awaited below
  // it; awaiting them first would never end. The selection has to be empty right away, before
  // anything was sent.
  const deletions = Promise.all(selected().map((context) => context.delete()));
  expect(notes()).toEqual([]);
  await model.submitBatch('later');
  await deletions;
  await platform.flush();
  expect(binding.getAllCurrentContexts().filter((context) => context.isSelected())).toEqual([]);
  list.destroy();
});

it('a selection stays with its entity when a row is put before it at once', async () => {
  const { model } = open(3);
  const items = { path: '/Orders', template: new StandardListItem({ title: '{Note}' }) };
  const list = new List({ models: model, mode: 'MultiSelect', items });
  await platform.flush();
  list.setSelectedItem(list.getItems()[1]);
  // Nothing waits between the selection and the create, so both fall into the same update. The new
  // row takes index 0 and Note 2 moves from 1 to 2; a selection tied to the position would end up
  // at Note 1.
  (list.getBinding('items') as ODataListBinding).create({ Note: 'New' });
  await platform.flush();
  expect(list.getItems().map((item) => item.getSelected())).toEqual([false, false, true, false]);
  list.destroy();
});

it('a dialog that is canceled also gives back what it has selected and then filtered out', async () => {
  const { model } = open(3);
  const items = { path: '/Orders', template: new StandardListItem({ title: '{Note}' }) };
  const dialog = new SelectDialog({ models: model, multiSelect: true, items }).open();
  await platform.flush();
  const binding = dialog.getBinding('items') as ODataListBinding;
  press(dialog.getItems()[0]);
  binding.filter(new Filter('Note', 'EQ', 'Note 2'));
  await platform.flush();
  // Note 1 no longer fits the filter but is still held as a selected context. This check makes
  // sure that there is something to give back before the dialog is canceled.
  expect(binding.getAllCurrentContexts().some((context) => context.isSelected())).toBe(true);

  press(dialog.getId('cancel'));
  await platform.flush();
  expect(binding.getAllCurrentContexts().some((context) => context.isSelected())).toBe(false);
  dialog.destroy();
});

it('a dialog that is canceled gives an order back the tick that was taken before another search', async () => {
  const { model, store } = open(3);
  // The double negation makes false of a missing value, so orders that never had IsUrgent compare
  // like those where it was taken away.
  const urgent = () => store.orders.map(({ IsUrgent }) => !!IsUrgent);
  store.orders[1]!.IsUrgent = true;
  const template = new StandardListItem({ title: '{Note}', selected: '{IsUrgent}' });
  const items = { path: '/Orders', template };
  const dialog = new SelectDialog({ models: model, multiSelect: true, items }).open();
  await platform.flush();
  // The tick is bound to a property of the order, so pressing the item saves false to the store at
  // once. Canceling therefore has to write the old value back, not merely change the selection in
  // the dialog.
  press(dialog.getItems()[1]);
  await platform.flush();
  expect(urgent()).toEqual([false, false, false]);

  // The changed order, Note 2, is out of the list when the dialog is canceled. Its old value has
  // to be restored all the same, so remembering the visible items would not be enough.
  (dialog.getBinding('items') as ODataListBinding).filter(new Filter('Note', 'EQ', 'Note 3'));
  await platform.flush();
  press(dialog.getId('cancel'));
  await platform.flush();
  expect(urgent()).toEqual([false, true, false]);
  dialog.destroy();
});

it('children of any kind are made for rows alone', async () => {
  const { model, urls } = open(2);
  const box = new VBox({
    models: model,
    items: { path: '/Orders', template: new Text({ text: '{Note}' }) },
  }).placeAt('content');
  await platform.flush();
  expect([shown(), box.getItems().length]).toEqual(['Note 1Note 2', 2]);
  expect(urls()).toEqual(['GET Orders?$select=ID,Note&$skip=0&$top=1000']);
  box.destroy();
});

it('an input shows a property, and changes it', async () => {
  const { model, store, urls } = open(2);
  const input = new Input({ models: model, value: '{Note}' }).placeAt('content');
  input.bindObject({ path: "/Orders('2')" });
  await platform.flush();
  expect(input.getValue()).toBe('Note 2');
  input.setValue('New');
  await platform.flush();

  expect(store.orders[1]).toMatchObject({ ID: '2', Note: 'New' });
  // The change needs no second read: after the PATCH nothing else is asked for, and the field
  // keeps what was set.
  expect(urls()).toEqual(["GET Orders('2')?$select=ID,Note", "PATCH Orders('2')"]);
  input.destroy();
});

it('an entity that takes the place of another before anything was read comes as completely', async () => {
  const { model, urls } = open(2);
  const list = new List({
    items: { path: 'Items', template: new StandardListItem({ title: '{Text}' }) },
  });
  const page = new VBox({ models: model, items: [list] }).placeAt('content');
  // The second binding comes before the first could send anything. A single request for order 2 is
  // expected, and it must include the items of the list, whose needs were found out while order 1
  // was bound.
  page.bindObject({ path: "/Orders('1')" });
  page.bindObject({ path: "/Orders('2')" });
  await platform.flush();
  expect([shown(), urls()]).toEqual([
    'Item of 2',
    ["GET Orders('2')?$select=ID&$expand=Items($select=ID,Text)"],
  ]);
  page.destroy();
});

it('details of a row are read when somebody looks at them, once', async () => {
  const { model, urls } = open(2);
  // This list asks for Note alone, with an explicit $select. City and items are therefore missing
  // from its rows and have to be read later for each row that is shown in the detail.
  const master = model.bindList('/Orders', null, [], [], { $select: 'Note' });
  const rows = await master.requestContexts();
  urls();
  const list = new List({
    items: { path: 'Items', template: new StandardListItem({ title: '{Text}' }) },
  });
  const detail = new VBox({ models: model, items: [new Text({ text: '{Customer/City}' }), list] });
  detail.placeAt('content');
  const texts: (string | null)[] = [];
  // The first row is visited twice. The third visit has to show the same text as the first without
  // any further request.
  for (const row of [...rows, rows[0]]) {
    detail.setBindingContext(row);
    await platform.flush();
    texts.push(shown());
  }

  expect(texts).toEqual(['Town 0Item of 1', 'Town 1Item of 2', 'Town 0Item of 1']);
  // Two orders with two requests each, one for the city and one for the items. The second visit to
  // order 1 would add to these if what was read before had been thrown away.
  expect(urls()).toEqual(
    ['1', '2'].flatMap((id) => [
      `GET Orders('${id}')?$select=Customer&$expand=Customer($select=City,ID)`,
      `GET Orders('${id}')/Items?$select=ID,Text&$skip=0&$top=1000`,
    ]),
  );
  detail.destroy();
});

it('what is unsaved of an entity is in view when the user comes back, also after others were saved there', async () => {
  const { model, store } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
  const orders = model.bindList('/Orders', null, [], [], { $select: 'Note' });
  const rows = await orders.requestContexts();
  const list = new List({
    models: model,
    items: { path: 'Items', template: new StandardListItem({ title: '{Text}' }) },
  }).placeAt('content');
  const items = list.getBinding('items') as ODataListBinding;
  const show = async (row: Context) => {
    list.setBindingContext(row);
    await platform.flush();
  };
  await show(rows[0]!);
  items.create({ Text: ', saved' }, true, true);
  await model.submitBatch('later');
  // After the submit the order has one saved and one unsaved new part; together with the typed
  // text of the first part that makes three kinds of state to find again on return.
  items.create({ Text: ', new' }, true, true);
  (list.getItems()[0]!.getBindingContext() as Context).setProperty('Text', 'Typed');
  // Moves to the other order and back without saving. The changes wait in 'later', so their data
  // must be kept for the order that is not shown.
  await show(rows[1]!);
  await show(rows[0]!);
  expect(shown()).toBe('Typed, saved, new');
  await model.submitBatch('later');
  // After the submit the store must have the same parts in the same order as the view, for which
  // the texts are joined without separator, just as the page shows them.
  expect(store.orders[0]!.Items.map(({ Text }: { Text: string }) => Text).join('')).toBe(shown());
  list.destroy();
});

it('a part that is added while another one is being saved is in view when the user comes back', async () => {
  const { model } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
  const orders = model.bindList('/Orders', null, [], [], { $select: 'Note' });
  const [first, second] = await orders.requestContexts();
  const template = new StandardListItem({ title: '{Text}' });
  const list = new List({ models: model, items: { path: 'Items', template } });
  list.setBindingContext(first).placeAt('content');
  await platform.flush();

  const network = new HeldNetwork(() => 0);
  const items = list.getBinding('items') as ODataListBinding;
  items.create({ Text: ', saved' }, true, true);
  const saved = model.submitBatch('later');
  // Gets the save of the first part under way without answering it, so that the next part is
  // created while the list is in the midst of saving.
  await network.letThrough(0);
  items.create({ Text: ', new' }, true, true);
  // Leaves the order and comes back to it, letting the held answers in after each move. The answer
  // to the save thus meets a list that shows another order.
  for (const order of [second, first]) {
    list.setBindingContext(order);
    await network.finish();
  }
  // Awaited only now: the answer was held, so waiting for the submit before the network was
  // released would have blocked the test.
  await saved;
  await platform.flush();
  expect(shown()).toBe('Item of 1, saved, new');
  list.destroy();
});

it('what a server has refused goes with its record, though the form shows another one by now', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, store, failures } = openOrders(2, { autoExpandSelect: true });
  const field = new Input({ models: model, value: '{Note}' }).bindObject("/Orders('1')");
  await platform.flush();
  failures.push(500);
  field.setValue('refused');
  await platform.flush();
  // The refused note belongs to order 1 while the field already shows order 2. Deleting order 1
  // must remove this change too, or the model would keep something pending for a record that no
  // longer exists.
  field.bindObject("/Orders('2')");
  await Promise.all([model.delete("/Orders('1')"), platform.flush()]);
  expect(model.hasPendingChanges()).toBe(false);

  // The field has to be bound properly to order 2 by now: the text is saved there, and it is the
  // only order left in the store.
  field.setValue('typed');
  await platform.flush();
  expect(store.orders.map(({ Note }) => Note)).toEqual(['typed']);
  field.destroy();
});

it('what was typed into a record and its parts goes with the record, so that others can be saved', async () => {
  const settings = { autoExpandSelect: true, updateGroupId: 'later' };
  const { model, store, urls } = openOrders(2, settings);
  const note = new Input({ value: '{Note}' });
  const template = new Input({ value: '{Text}' });
  const parts = new VBox({
    items: { path: 'Items', parameters: { $$ownRequest: true }, template },
  });
  const form = new VBox({ models: model, items: [note, parts] }).bindObject("/Orders('1')");
  await platform.flush();
  // Leaves three unsaved things behind: a change of the record, a change of a part, and a new
  // part. The parts have a request of their own, so their changes are not kept together with the
  // data of the record as a matter of course.
  note.setValue('typed');
  (parts.getItems()[0] as Input).setValue('typed');
  const created = (parts.getBinding('items') as ODataListBinding)
    .create({ Text: 'new' })
    .created()!;
  created.catch(() => {});
  // The deletion is sent at once in '$auto', while the changes still wait in 'later'. They must be
  // dropped with the record; if they were sent later, they would go to an entity that is gone.
  await Promise.all([(form.getBindingContext() as Context).delete('$auto'), platform.flush()]);
  expect(model.hasPendingChanges()).toBe(false);

  form.bindObject("/Orders('2')");
  await platform.flush();
  note.setValue('other');
  urls();
  await Promise.all([model.submitBatch('later'), platform.flush()]);
  // The first order in the store is now order 2, since order 1 was deleted. Its PATCH being the
  // only request shows that nothing typed for the former record was sent along.
  expect([urls(), store.orders[0]!.Note]).toEqual([["PATCH Orders('2')"], 'other']);
  form.destroy();
});

it.each([{}, { $$ownRequest: true }])(
  'what was typed for the customer of an order is saved though the order was deleted: %j',
  async (parameters) => {
    const settings = { autoExpandSelect: true, updateGroupId: 'later' };
    const { model, urls } = openOrders(2, settings);
    const city = new Input({ value: '{City}' });
    const customer = new VBox({ items: city }).bindObject({ path: 'Customer', parameters });
    const form = new VBox({ models: model, items: customer }).bindObject("/Orders('1')");
    await platform.flush();
    city.setValue('typed');
    // Deleting the order does not delete its customer, which is an entity of its own. The typed
    // city must therefore stay pending, contrary to the changes of the order's own parts.
    await Promise.all([(form.getBindingContext() as Context).delete('$auto'), platform.flush()]);
    urls();
    await Promise.all([model.submitBatch('later'), platform.flush()]);
    expect(urls()).toEqual(["PATCH Customers('C0')"]);
    form.destroy();
  },
);

it.each(['a form', 'a form beside its list'])(
  'parts can be added and taken back while their record is still being read in %s',
  async (place) => {
    const settings = { autoExpandSelect: true, updateGroupId: 'later' };
    const { model, store } = openOrders(2, settings);
    await model.getMetaModel().requestObject('/');
    const parts = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
    const form = new VBox({ models: model, items: [parts] });
    const network = new HeldNetwork(() => 0);
    if (place === 'a form') {
      form.bindObject("/Orders('1')");
    } else {
      // The context comes from a list binding here and is kept alive by its key, although no list
      // has read the order. Parts must behave as they do under a form with a binding of its own.
      form.setBindingContext(model.bindList('/Orders').getKeepAliveContext("/Orders('1')"));
    }
    await network.letThrough(0);
    const binding = parts.getBinding('items') as ODataListBinding;
    binding.create({ Text: 'new' }, true, true);
    // Created and taken back before the record has even arrived. The promise is rejected by this,
    // so it gets a handler; the part must reach neither the store nor the view.
    const mistake = binding.create({ Text: 'mistake' }, true, true);
    mistake.created()!.catch(() => {});
    mistake.delete();
    // The submit is issued while the record is still being read and is awaited after the network
    // was let go, because the new part can depend on an answer that is held.
    const saved = model.submitBatch('later');
    await network.finish();
    await saved;
    const texts = ['Item of 1', 'new'];
    expect(store.orders[0]!.Items.map(({ Text }: { Text: string }) => Text)).toEqual(texts);
    expect(parts.getItems().map((item) => (item as Input).getValue())).toEqual(texts);
    form.destroy();
  },
);

it.each([
  { moment: 'the record is read', answers: 0, status: 0 },
  { moment: 'it is saved', answers: 2, status: 0 },
  { moment: 'a save fails', answers: 2, status: 500 },
])(
  'a part that is added and deleted at once stays away though the user goes on while $moment',
  async ({ answers, status }) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, store, failures } = openOrders(2, {
      autoExpandSelect: true,
      updateGroupId: 'later',
    });
    await model.getMetaModel().requestObject('/');
    const parts = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
    const form = new VBox({ models: model, items: [parts] });
    const network = new HeldNetwork(() => 0);
    form.bindObject("/Orders('1')");
    // With 0 the record is still being read when the part is added. With 2 the record has come
    // first, and the save can begin.
    await network.letThrough(answers);
    failures.push(status);
    const part = (parts.getBinding('items') as ODataListBinding).create({ Text: 'mistake' });
    part.created()!.catch(() => {});
    // A number takes the place of the promise in the first case, which saves nothing here;
    // letThrough then gets 0 as well, and Promise.all accepts the plain value.
    const saved = answers && model.submitBatch('later');
    await network.letThrough(answers && 1);
    const deleted = part.delete();
    // The form moves on while creation and deletion are under way. What remains of the deletion
    // must still be carried out for order 1, although its parts are no longer shown.
    form.bindObject("/Orders('2')");
    await network.finish();
    // Submits once more for what may have been left waiting, and lets answers through again
    // because this submit can cause new requests. In the end order 1 has just the part it began
    // with.
    await Promise.all([saved, deleted, model.submitBatch('later'), network.finish()]);
    expect(store.orders[0]!.Items).toHaveLength(1);
    expect(model.hasPendingChanges()).toBe(false);
    form.destroy();
  },
);

it.each(['waits', 'is being saved'])(
  'a new part that %s can be deleted after the form has moved on',
  async (state) => {
    const settings = { autoExpandSelect: true, updateGroupId: 'later' };
    const { model, store } = openOrders(2, settings);
    const parts = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
    const form = new VBox({ models: model, items: [parts] }).bindObject("/Orders('1')");
    await platform.flush();
    const create = (text: string) =>
      (parts.getBinding('items') as ODataListBinding).create({ Text: text }, true, true);
    const mistake = create('mistake');
    mistake.created()!.catch(() => {});
    const network = new HeldNetwork(() => 0);
    const saved = state === 'waits' ? undefined : model.submitBatch('later');
    await network.letThrough(0);
    form.bindObject("/Orders('2')");
    // If the part merely waits, the answers for order 2 are let in first. If it is being saved,
    // nothing is let through, so its save is still open when the next part is created.
    await network.letThrough(saved ? 0 : 2);
    // The list is bound to order 2 by now, so this part belongs there, while 'mistake' still has
    // to be deleted from the parts of order 1.
    create('new');
    const deleted = mistake.delete();
    await network.finish();
    await Promise.all([saved, deleted, model.submitBatch('later'), network.finish()]);
    expect(store.orders.map(({ Items }) => Items.map(({ Text }: Row) => Text))).toEqual([
      ['Item of 1'],
      ['Item of 2', 'new'],
    ]);
    form.destroy();
  },
);

it('a save that is to read a record does not wait for the parts that were added to it', async () => {
  const { model, store } = openOrders(1, { autoExpandSelect: true, groupId: 'page' });
  const parts = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
  const form = new VBox({ models: model, items: [parts] }).bindObject("/Orders('1')");
  await platform.flush();
  (parts.getBinding('items') as ODataListBinding).create({ Text: 'new' });
  // The read of the record waits in the group 'page', as does the new part. The first submit
  // fetches the record and must come to its end although the part is still unsaved; waiting for it
  // would block both.
  await Promise.all([model.submitBatch('page'), platform.flush()]);
  expect(model.hasPendingChanges()).toBe(true);
  // Now that the record is there, the second submit saves the part, and the order has two of them.
  await Promise.all([model.submitBatch('page'), platform.flush()]);
  expect(store.orders[0]!.Items).toHaveLength(2);
  form.destroy();
});

it('a part that is added to a record which the user leaves at once does not hold up the next one', async () => {
  const { model } = open(2);
  await model.getMetaModel().requestObject('/');
  const parts = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
  const form = new VBox({ models: model, items: [parts] }).bindObject("/Orders('1')");
  const part = (parts.getBinding('items') as ODataListBinding).create({ Text: 'new' });
  part.created()!.catch(() => {});
  // No answer has come for order 1 when the form turns to order 2. The part added to it must not
  // appear there, nor keep the items of order 2 from being shown.
  form.bindObject("/Orders('2')");
  await platform.flush();
  expect(parts.getItems().map((item) => (item as Input).getValue())).toEqual(['Item of 2']);
  form.destroy();
});

it('rows of an entity come with it, and anew with what follows from a change', async () => {
  const { model, store, urls } = open(1);
  const template = new StandardListItem({ title: '{Text}' });
  const list = new List({ models: model, items: { path: 'Items', template } }).placeAt('content');
  list.bindObject({ path: "/Orders('1')" });
  await platform.flush();
  // Adds a part directly in the store, as a service might do after a change. The list learns of it
  // only through the side effects, which read the expanded items of the order again.
  store.orders[0]!.Items.push({ ID: '1-2', Text: ', one more' });
  await (list.getBindingContext() as Context).requestSideEffects(['Items']);
  await platform.flush();

  expect(shown()).toBe('Item of 1, one more');
  expect(urls()).toEqual([
    "GET Orders('1')?$select=ID&$expand=Items($select=ID,Text)",
    "GET Orders('1')?$expand=Items($select=ID,Text)&$select=Items",
  ]);
  list.destroy();
});

// The number of reads counts the GET requests when the search ends. The parts came with the
// record, so after merely looking nothing needs to be read; after a change, an addition or a
// deletion the former data is outdated and one read is due.
it.each([
  { what: 'looked at', reads: 0 },
  { what: 'changed', reads: 1 },
  { what: 'changed', reads: 1, isSaved: false },
  { what: 'added to', reads: 1 },
  { what: 'added to', reads: 1, isSaved: false },
  { what: 'deleted', reads: 1 },
  { what: 'deleted', reads: 1, isSaved: false },
])('parts of a record that are searched and $what are up to date afterwards: %j', async (each) => {
  const { model, store, urls } = open(1);
  const [order] = store.orders;
  order!.Items = ['Pan', 'Pot'].map((Text, index) => ({ ID: `${index}`, Text }));
  const list = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
  const form = new VBox({ models: model, items: [new Input({ value: '{Note}' }), list] });
  form.bindObject({ path: "/Orders('1')" }).placeAt('content');
  await platform.flush();
  const parts = list.getBinding('items') as ODataListBinding;
  const search = async () => {
    parts.filter(new Filter('Text', 'EQ', 'Pot'));
    await platform.flush();
    urls();
  };
  const endSearch = async () => {
    parts.filter([]);
    await platform.flush();
    const texts = list.getItems().map((row) => (row as Input).getValue());
    // Both sides are sorted, as an added part can stand at another place in the view than in the
    // store. What matters is that nothing is missing, outdated or left over.
    expect(texts.sort()).toEqual(order!.Items.map(({ Text }: Row) => Text).sort());
    return urls().filter((url) => url.startsWith('GET')).length;
  };

  await search();
  const [row] = list.getItems() as Input[];
  const actions: Record<string, () => unknown> = {
    changed: () => row!.setValue('Bowl'),
    deleted: () => (row!.getBindingContext() as Context).delete(),
    'added to': () => parts.create({ Text: 'Cup' }, true),
  };
  // There is no action for 'looked at', so nothing is called in that case. The others work on the
  // one part the search has found, 'Pot', or on the list of parts.
  actions[each.what]?.();
  // A missing isSaved counts as saved. With false the search is ended in the same turn as the
  // action, so the change is still on its way when the complete list is wanted again.
  if (each.isSaved !== false) {
    await platform.flush();
    urls();
  }
  expect(await endSearch()).toBe(each.reads);

  // the parts come with the record again
  form.getObjectBinding()!.refresh();
  await platform.flush();
  await search();
  // The refreshed record has brought its parts once more, so the end of this second search must
  // again do without a request. The changes from before must not force reads forever.
  expect(await endSearch()).toBe(0);
  form.destroy();
});

it.each([
  { what: 'adds', found: ['Pot', 'Pot'], after: ['Pan', 'Cup', 'Pot'] },
  { what: 'adds in vain', found: ['Pot'], after: ['Pan', 'Cup', 'Pot'] },
  { what: 'deletes', found: [], after: ['Pan'] },
])('who $what a part and searches at once finds what is there by then', async (each) => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, store, failures } = open(1);
  const [order] = store.orders;
  order!.Items = ['Pan', 'Pot'].map((Text, index) => ({ ID: `${index}`, Text }));
  const list = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
  const form = new VBox({ models: model, items: [list], objectBindings: "/Orders('1')" });
  form.placeAt('content');
  await platform.flush();
  const parts = list.getBinding('items') as ODataListBinding;
  const texts = () => (list.getItems() as Input[]).map((row) => row.getValue());

  // what is asked for last is answered first
  const network = new HeldNetwork((below) => below - 1);
  if (each.what === 'deletes') {
    (list.getItems()[1]!.getBindingContext() as Context).delete();
  } else {
    parts.create({ Text: 'Pot' }, false, true);
  }
  // Sends the creation or deletion without answering it, so that the search follows while it is
  // open. Since the latest request is answered first, the search could come back with a state from
  // before the change.
  await network.letThrough(0);
  // Refuses the creation with 400. The search then finds the one 'Pot' that the server has, while
  // the refused part comes back once the search has ended.
  failures.push(...(each.what === 'adds in vain' ? [400] : []));
  parts.filter(new Filter('Text', 'EQ', 'Pot'));
  await network.finish();
  expect(texts()).toEqual(each.found);

  // Renames the first part found. After a deletion nothing is found and the step is skipped. For
  // 'adds' the parts Pan, Pot, Pot thus become Pan, Cup, Pot: the part from before is renamed, not
  // the new one.
  (list.getItems()[0] as Input | undefined)?.setValue('Cup');
  await network.finish();
  parts.filter([]);
  await network.finish();
  expect(texts()).toEqual(each.after);
  form.destroy();
});

it('rows that trade places while their list is read once more keep the parts of their own entity', async () => {
  const { model, store } = open(3);
  const parts = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
  const list = new VBox({ models: model, items: { path: '/Orders', template: parts } });
  const getParts = () => list.getItems().flatMap((row) => (row as VBox).getItems()) as Input[];
  list.placeAt('content');
  await platform.flush();

  const binding = list.getBinding('items') as ODataListBinding;
  // Sort and refresh follow each other at once, so the rows change places during a reading that is
  // repeated. Row controls are reused, and parts matched by position would show those of another
  // order.
  binding.sort(new Sorter('Note', true));
  binding.refresh();
  await platform.flush();
  expect(getParts().map((part) => part.getValue())).toEqual([
    'Item of 3',
    'Item of 2',
    'Item of 1',
  ]);
  // Writes through the first row to see where the change ends up. It shows order 3, so the text
  // must arrive at index 2 of the store, not at index 0.
  getParts()[0]!.setValue('typed');
  await platform.flush();
  expect(store.orders[2]!.Items[0].Text).toBe('typed');
  list.destroy();
});

it('rows show their parts also when their list is read again before a new part is saved', async () => {
  const { model } = open(2);
  const network = new HeldNetwork(() => 0);
  const parts = new VBox({ items: { path: 'Items', template: new Text({ text: '{Text}' }) } });
  const list = new VBox({ models: model, items: { path: '/Orders', template: parts } });
  list.placeAt('content');
  await network.finish();

  const [first] = list.getItems() as [VBox];
  (first.getBinding('items') as ODataListBinding).create({ Text: ', new' }, true, true);
  await network.letThrough(1);
  // The refresh meets a new part whose save may still be open. The rows are replaced by what is
  // read, and the nested lists must neither lose this part nor be left empty.
  list.getBinding('items')!.refresh();
  await network.finish();
  expect(shown()).toBe('Item of 1, newItem of 2');
  list.destroy();
});

it.each([
  { act: 'add', isSaving: false, parts: 'Item of 2hersnew' },
  { act: 'add', isSaving: true, parts: 'Item of 2hersnew' },
  { act: 'delete', isSaving: false, parts: 'hers' },
  { act: 'delete', isSaving: true, parts: 'hers' },
])(
  'parts can be changed while their rows are read again ($act, row on its way: $isSaving)',
  async ({ act, isSaving, parts }) => {
    const { model, store } = open(2);
    const network = new HeldNetwork(() => 0);
    const template = new VBox({ items: { path: 'Items', template: new Text({ text: '{Text}' }) } });
    const list = new VBox({ models: model, items: { path: '/Orders', template } });
    list.placeAt('content');
    await network.finish();

    const row = list.getItems()[1] as VBox;
    const part = row.getItems()[0]!.getBindingContext() as Context;
    const items = row.getBinding('items') as ODataListBinding;
    if (isSaving) {
      // Puts a change of the row itself on its way as well, so that the save of the row and the
      // reading of the list overlap.
      (row.getBindingContext() as Context).setProperty('Note', 'mine');
    }
    // Somebody else adds a part that only the refresh can bring. The result must have both, this
    // one and the user's own change: adding gives 'Item of 2', 'hers', 'new', and deleting leaves
    // 'hers'.
    store.orders[1]!.Items.push({ ID: 'hers', Text: 'hers' });
    list.getBinding('items')!.refresh();
    await network.letThrough(1);
    // The promise is kept and awaited after the answers were let through; at this point the rows
    // are still being read.
    const change = act === 'add' ? items.create({ Text: 'new' }, true).created() : part.delete();
    await network.finish();
    await change;
    expect(shown()).toBe(`Item of 1${parts}`);
    list.destroy();
  },
);

it.each(['first', 'last'])(
  'new parts are in view where their rows are sorted right after a refresh, and the %s answer comes first',
  async (answer) => {
    const { model } = open(2);
    // Runs the same steps with answers in the order of the requests and in the opposite one. The
    // state shown at the end must not depend on which read wins.
    const network = new HeldNetwork((count) => (answer === 'first' ? 0 : count - 1));
    const parts = new VBox({ items: { path: 'Items', template: new Text({ text: '{Text}' }) } });
    const list = new VBox({ models: model, items: { path: '/Orders', template: parts } });
    list.placeAt('content');
    await network.finish();

    const [first, second] = list.getItems() as [VBox, VBox];
    // The first row is selected and the second has a new part, so both rows carry something that
    // must outlast the refresh and the sorting that follows at once.
    (first.getBindingContext() as Context).setSelected(true);
    (second.getBinding('items') as ODataListBinding).create({ Text: ', new' }, true, true);
    await network.letThrough(1);
    const rows = list.getBinding('items') as ODataListBinding;
    rows.refresh();
    await network.letThrough(1);
    rows.sort(new Sorter('ID'));
    await network.finish();
    expect(shown()).toBe('Item of 1Item of 2, new');
    list.destroy();
  },
);

it('a list stays in view where each change of a part gives its record a new state', async () => {
  const { model, store } = open(2);
  const { respond } = store;
  vi.spyOn(store, 'respond').mockImplementation((request) => {
    const answer = respond(request);
    if (request.method === 'POST') {
      // Each creation of a part also gives the order a new state, so what the model knew of the
      // order is outdated as soon as its own save is answered.
      store.touch(store.orders[1]!);
    }
    return answer;
  });
  const network = new HeldNetwork(() => 0);
  const template = new VBox({ items: { path: 'Items', template: new Input({ value: '{Text}' }) } });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  // Asks the list anew at each call, since the row and its parts may be different controls after
  // the refresh.
  const parts = () => (list.getItems()[1] as VBox).getItems() as Input[];
  list.placeAt('content');
  await network.finish();
  (list.getItems()[1]!.getBindingContext() as Context).setSelected(true);

  ((list.getItems()[1] as VBox).getBinding('items') as ODataListBinding).create({}, true);
  list.getBinding('items')!.refresh();
  await network.letThrough(1);
  // The part was created without data and stands first in the row. Typing into it must reach this
  // part although it is being saved and its row is read again; afterwards it stands behind 'Item
  // of 2', in the order of the store.
  parts()[0]!.setValue('typed');
  await network.finish();
  expect(parts().map((part) => part.getValue())).toEqual(['Item of 2', 'typed']);
  expect(store.orders[1]!.Items[1].Text).toBe('typed');
  list.destroy();
});

it('an input without a record gives up what is typed, and shows the record that comes', async () => {
  const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
  const input = new Input({ models: open(1).model, value: '{Note}' }).placeAt('content');
  await platform.flush();
  input.focus();
  type('lost');
  key('ENTER');
  // Without a record there is nothing to write to, so the field falls back to empty and warns
  // exactly once. If it kept the text, the user would believe it was stored.
  expect([input.getValue(), warning.mock.calls.length]).toEqual(['', 1]);
  input.bindObject("/Orders('1')");
  await platform.flush();
  expect(input.getValue()).toBe('Note 1');
  input.destroy();
});

it('a moment and its zone are saved from fields of their own, also the first ones', async () => {
  const { model, store } = openOrders(1, { autoExpandSelect: true });
  // Two fields work on the same pair of properties. The second type hides date and time and thus
  // shows the zone alone, so a change in one field has to be combined with what the other half
  // holds already.
  const [moment, zone] = [{}, { showDate: false, showTime: false }].map(
    (options) =>
      new Input({
        value: { parts: ['Sent', 'Zone'], type: new DateTimeWithTimezone(options) },
      }),
  );
  const form = new VBox({ models: model, items: [moment, zone] });
  form.bindObject("/Orders('1')");
  await platform.flush();

  // Nine in the morning in Tokyo is midnight UTC, as the zone is nine hours ahead. The zone is
  // changed afterwards, which must leave the moment as it is: the same instant is then shown as
  // one o'clock in Berlin, one hour ahead in March.
  for (const [field, text] of [
    [moment, 'Mar 6, 2026, 9:00:00 AM Asia, Tokyo'],
    [zone, 'Europe, Berlin'],
  ] as const) {
    field.setValue(text);
    await platform.flush();
  }
  expect(store.orders[0]).toMatchObject({ Sent: '2026-03-06T00:00:00Z', Zone: 'Europe/Berlin' });
  // The dot before AM stands for any character, as the formatted time can have a special space
  // there instead of a plain one.
  expect(moment.getValue()).toMatch(/^Mar 6, 2026, 1:00:00.AM Europe, Berlin$/);
  form.destroy();
});

// Ten o'clock in Tokyo is 01:00 UTC. Without a zone in the record the one of the user applies,
// Etc/UTC here, so ten o'clock stays 10:00 and this zone is saved along with it. The list may have
// read Sent already, or not, but never the zone.
it.each([
  ['Asia/Tokyo', 'Sent', '2026-03-06T01:00:00Z', 'Asia/Tokyo'],
  ['Asia/Tokyo', 'Note', '2026-03-06T01:00:00Z', 'Asia/Tokyo'],
  [undefined, 'Sent', '2026-03-06T10:00:00Z', 'Etc/UTC'],
])(
  'a date is typed in the zone of its record, %s, and not before that has come, beside a list of %s',
  async (zone, listed, sent, saved) => {
    const { model, store } = open(1);
    store.orders[0]!.Zone = zone;
    const network = new HeldNetwork(() => 0);
    const template = new Input({ value: `{${listed}}` });
    const list = new VBox({ models: model, items: { path: '/Orders', template } });
    await network.finish();
    const value = { parts: ['Sent', 'Zone'], type: new DateTimeWithTimezone() };
    const picker = new DateTimePicker({ models: model, value }).placeAt('content');
    picker.setBindingContext(list.getItems()[0]!.getBindingContext() as Context);
    await network.letThrough(0);

    // As long as the zone is unknown, typed text could not be turned into a moment reliably. The
    // field is therefore read-only until the missing property has come, and can be edited right
    // after.
    const wasReadOnly = picker._getInner()!.readOnly;
    await network.finish();
    expect([wasReadOnly, picker._getInner()!.readOnly]).toEqual([true, false]);
    picker.focus();
    type('Mar 6, 2026, 10:00:00 AM');
    key('ENTER');
    await network.finish();
    expect(store.orders[0]).toMatchObject({ Sent: sent, Zone: saved });
    picker.destroy();
    list.destroy();
  },
);

it("a date of the page's own can be typed while there is no record to tell its time zone", async () => {
  const value = { parts: ['page>/day', 'Zone'], type: new DateTimeWithTimezone() };
  const picker = new DateTimePicker({ models: open(1).model, value }).placeAt('content');
  // The day comes from the page's own model, while Zone is a relative path without any record. No
  // answer will ever bring it, so waiting for it would lock the field for good.
  picker.setModel(new JSONModel(), 'page');
  await platform.flush();
  expect(picker._getInner()!.readOnly).toBe(false);
  picker.destroy();
});

it.each(['Zone', 'page>/zone'])(
  'a new record shows its moment in the zone of the user where %s is none',
  async (zone) => {
    // Nothing submits the group 'changes', so the new record stays local and has just the data
    // given to it. Its missing zone will not be filled in by an answer of the service.
    const { model } = openOrders(0, { autoExpandSelect: true, updateGroupId: 'changes' });
    const value = { parts: ['Sent', zone], type: new DateTimeWithTimezone({ style: 'short' }) };
    const list = new VBox({
      models: model,
      items: { path: '/Orders', template: new Input({ value }) },
    }).setModel(new JSONModel(), 'page');
    await platform.flush();
    (list.getBinding('items') as ODataListBinding).create({ Sent: '2026-03-06T10:00:00Z' }, true);
    await platform.flush();
    // The moment is given as 10:00 UTC and shown as 10:00, hence in the user's zone. The dots in
    // the pattern accept whatever separators the short date format uses.
    expect((list.getItems()[0] as Input).getValue()).toMatch(/^3.6.26, 10:00/);
    list.destroy();
  },
);

it('an input shows what the service says of its property', async () => {
  const { model, store } = open(1);
  store.orders[0]!.Messages = [{ message: 'Look', numericSeverity: 3, target: 'Note' }];
  const input = new Input({ models: model, value: '{Note}' }).placeAt('content');
  // Messages is not bound by any control, so it has to be asked for explicitly. Its target 'Note'
  // leads the message to the field with that path, and the severity 3 is shown as a warning.
  input.bindObject({ path: "/Orders('1')", parameters: { $select: 'Messages' } });
  await platform.flush();
  expect([input.getValueState(), input.getValueStateText()]).toEqual(['Warning', 'Look']);
  input.destroy();
});

it('a chart gets all rows with what its columns show, also when one comes later', async () => {
  const { model, failures, urls } = open(25);
  // The limit of 10 is below the 25 orders. A chart needs complete data, so it must get all rows
  // regardless, and the expected request has neither $skip nor $top.
  model.setSizeLimit(10);
  const dataset = new FlattenedDataset({
    models: model,
    data: { path: '/Orders' },
    dimensions: [new DimensionDefinition({ name: 'City', value: '{Customer/City}' })],
    measures: [new MeasureDefinition({ name: 'Amount', value: '{Amount}' })],
  });
  const changes: string[] = [];
  dataset.attachDataChange((event) => changes.push(event.getParameter('reason')));
  expect(dataset.isReady()).toBe(false);
  await platform.flush();
  expect([dataset.isReady(), dataset._getDataContexts()?.length, changes.length]).toEqual([
    true,
    25,
    1,
  ]);
  expect(urls()).toEqual(['GET Orders?$select=Amount,ID&$expand=Customer($select=City,ID)']);

  dataset.addDimension(new DimensionDefinition({ name: 'Note', value: '{Note}' }));
  // Asks for the data again after the new dimension, since Note was not part of the first read.
  // The last of the 25 rows is checked below, so that a partial read would be noticed.
  dataset.getVIZFlatDataset();
  await platform.flush();
  expect(dataset._getDataContexts()![24]!.getProperty('Note')).toBe('Note 25');

  vi.spyOn(Log, 'error').mockImplementation(() => {});
  failures.push(500);
  // The refresh fails, and the chart has to stay ready with the 25 rows from before instead of
  // waiting for data or becoming empty.
  dataset.getBinding('data')!.refresh();
  await platform.flush();
  expect([dataset.isReady(), dataset._getDataContexts()?.length]).toEqual([true, 25]);
  dataset.destroy();
});

it('a chart follows what a change has done to its rows', async () => {
  const { model, store } = open(2);
  const dataset = new FlattenedDataset({
    models: model,
    data: { path: '/Orders' },
    measures: [new MeasureDefinition({ name: 'Amount', value: '{Amount}' })],
  });
  await platform.flush();
  // Fetches the dataset anew at each call, so each comparison sees what the latest change has made
  // of it. The amounts are strings in the store, like '7.00', and numbers in the chart.
  const amounts = () => dataset.getVIZFlatDataset().data()!.data;
  expect(amounts()).toEqual([[1.5], [2.5]]);

  const [row] = dataset._getDataContexts() as Context[];
  store.orders[0]!.Amount = '7.00';
  await row!.requestSideEffects(['Amount']);
  expect(amounts()).toEqual([[7], [2.5]]);
  store.orders[0]!.Amount = '8.00';
  await row!.requestRefresh();
  expect(amounts()).toEqual([[8], [2.5]]);
  // The group 'later' is not submitted, so 9 is a mere local change that the chart shows at once.
  // Resetting it brings back 8, the value read last, and not the first 1.5.
  const change = row!.setProperty('Amount', '9.00', 'later');
  expect(amounts()).toEqual([[9], [2.5]]);
  model.resetChanges('later');
  // The reset rejects the promise of the change. It is checked in the same turn, so the rejection
  // does not go unhandled.
  await expect(change).rejects.toThrow('canceled');
  expect(amounts()).toEqual([[8], [2.5]]);
  dataset.destroy();
});

// Three unlike ways of starting over. The last one makes a form without fields for another order:
// it shows nothing itself, but what it triggers has to bring both the page and the list back to
// life.
it.each([
  ['a refresh', (rows: ODataListBinding) => rows.refresh()],
  [
    'a search',
    (rows: ODataListBinding) =>
      rows.filter(['Note 1', 'Note 2'].map((note) => new Filter('Note', 'EQ', note))),
  ],
  [
    'the next form',
    (rows: ODataListBinding) =>
      void new VBox({ models: rows.getModel() }).bindObject("/Orders('2')"),
  ],
])('what could not even load the metadata begins anew with %s', async (_, tryAgain) => {
  const { model, urls } = open(2);
  const reconnect = loseConnection();
  const items = { path: 'Items', template: new StandardListItem({ title: '{Text}' }) };
  const page = new VBox({
    models: model,
    items: [new Text({ text: '{Note}' }), new List({ items })],
  }).bindObject({ path: "/Orders('1')" });
  const rows = {
    path: '/Orders',
    parameters: { $select: 'Note' },
    template: new StandardListItem({ title: '{Note}' }),
  };
  const list = new List({ models: model, items: rows });
  page.placeAt('content');
  list.placeAt('content');
  await platform.flush();
  // The failure concerned the metadata, on which everything depends. Once the line works, a single
  // attempt at one place must be enough for the other controls too; an error kept for good would
  // leave them empty.
  reconnect();
  tryAgain(list.getBinding('items') as ODataListBinding);
  await platform.flush();

  expect(shown()).toBe('Note 1Item of 1Note 1Note 2');
  expect(urls()).toHaveLength(2);
  page.destroy();
  list.destroy();
});

it('a part of a page that is about another entity asks nothing of the page while this moves on', async () => {
  const { model, urls } = open(2);
  // Spies without replacing the function, so errors are still logged and also counted. The last
  // check wants none of them after the page has lost its record.
  const log = vi.spyOn(Log, 'error');
  const customer = new VBox({ items: [new Text({ text: '{City}' })] }).bindObject('Customer');
  const page = new VBox({ models: model, items: [customer] }).placeAt('content');
  // Customer has a binding of its own below the page. Moving on costs one request per order, two
  // in all, and the text must be that of the second order's customer.
  for (const id of ['1', '2']) {
    page.bindObject({ path: `/Orders('${id}')` });
    await platform.flush();
  }
  expect([shown(), urls().length]).toEqual(['Town 1', 2]);
  page.unbindObject();
  await platform.flush();
  // Without a record the customer has nothing to refer to. It must become empty quietly, with no
  // request and no error for a path that can no longer be resolved.
  expect([shown(), urls().length, log.mock.calls]).toEqual(['', 0, []]);
  page.destroy();
});

it('a timeline shows more when the user wants it', async () => {
  const { model, urls } = open(30);
  const template = new TimelineItem({ title: '{Note}', dateTime: '{Created}' });
  const timeline = new Timeline({
    models: model,
    growingThreshold: 5,
    content: { path: '/Orders', template },
  }).placeAt('content');
  await platform.flush();
  // The first five entries are there before the loop, so the first call makes ten. The last round
  // asks beyond the 30 orders and must leave their number as it is, which Math.min accounts for.
  for (let count = 10; count <= 35; count += 5) {
    timeline._loadMore();
    await platform.flush();
    expect(shown()!.match(/Note \d+2024/g)).toHaveLength(Math.min(count, 30));
  }
  // The second request, for the entries 6 to 10. The order by date comes from the timeline itself,
  // since the binding names no sorter.
  expect(urls()[1]).toBe('GET Orders?$orderby=Created desc&$select=Created,ID,Note&$skip=5&$top=5');

  const reconnect = loseConnection();
  timeline.getBinding('content')!.refresh();
  await platform.flush();
  // A refresh over the dead line brings no data. The timeline must end its busy state on the error
  // as well, not just when entries arrive.
  expect(timeline.getBusy()).toBe(false);
  reconnect();
  timeline.destroy();
});

it('a timeline replaces its filters by others, and waits for nothing when they are the same', async () => {
  const { model } = open(3);
  const template = new TimelineItem({
    title: '{Note}',
    dateTime: '{Created}',
    filterValue: '{Note}',
  });
  const timeline = new Timeline({
    models: model,
    content: { path: '/Orders', template },
    filterList: ['Note 1', 'Note 2'].map((key) => new TimelineFilterListItem({ key, text: key })),
  }).placeAt('content');
  await platform.flush();

  // 'Note 1' is set twice on purpose. The second time the filter is unchanged and need not bring
  // new data, so a timeline that waited for it would stay busy. 'Note 2' then has to replace the
  // former filter, not add to it: both together would find nothing or two entries.
  for (const note of ['Note 1', 'Note 1', 'Note 2']) {
    timeline.setCurrentFilter(note);
    timeline._filters.filterData();
    await platform.flush();
    expect([timeline._getEntries().map((entry) => entry.getTitle()), timeline.getBusy()]).toEqual([
      [note],
      false,
    ]);
  }
  timeline.destroy();
});

it('who renames a customer and asks for more orders at once reads the new name there, too', async () => {
  const { model, store } = openOrders(4, { autoExpandSelect: true });
  const template = new StandardListItem({ title: '{Customer/City}' });
  const items = { path: '/Orders', template };
  const list = new List({ models: model, growing: true, growingThreshold: 2, items });
  list.placeAt('content');
  await platform.flush();
  const network = new HeldNetwork(() => 0);
  press(document.getElementById(list.getId('trigger'))!);
  // The further page is under way when the customers are renamed, so its rows may have been read
  // with the old name.
  await network.letThrough(1);
  for (const { Customer } of store.orders) {
    Customer.City = 'renamed';
  }
  // Asks for the customers of the whole list while it is still growing. The rows of the coming
  // page have to be included, or two of the four titles could keep the former city.
  (list.getBinding('items') as ODataListBinding)
    .getHeaderContext()!
    .requestSideEffects(['Customer'], '$auto');
  await network.finish();
  const titles = list.getItems().map((row) => (row as StandardListItem).getTitle());
  expect(titles).toEqual(Array(4).fill('renamed'));
  list.destroy();
});
