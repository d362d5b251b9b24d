/*
 * Exercises single contexts of the OData V4 model, rows of a list as well as the entity of a form,
 * against a small order service. Many tests take their rows from open, which reads three orders
 * with just the note selected and empties the log of requests, so that a later urls() shows what
 * the test itself caused. The deletion tests build their own model where the state of reading
 * matters, and compare method and If-Match header of what reached the service. With the update
 * group 'changes', changes wait in the client until submitBatch sends them or resetChanges takes
 * them back, so promises of such changes must not be awaited before one of the two.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import { openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';

afterEach(() => {
  // The spies replace methods of the shared Log object. Without this, a muted error log would stay
  // muted in the tests that follow.
  vi.restoreAllMocks();
});

/**
 * The rows hold the key and Note but not Amount, which several expectations below rely on. Without
 * a group ID, updates are sent without a call of submitBatch.
 */
async function open(groupId?: string) {
  const orders = openOrders(3, { autoExpandSelect: true, updateGroupId: groupId });
  const list = orders.model.bindList('/Orders', null, [], [], { $select: 'Note', $count: true });
  const rows = await list.requestContexts();
  // Reading the log empties it, so the request of the list itself does not turn up in the
  // expectations of the tests.
  orders.urls();
  return { ...orders, list, rows, row: rows[0] as Context, header: list.getHeaderContext()! };
}

it('gives what is at hand, and reads what is asked for', async () => {
  const { row, header, urls } = await open();
  const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  // getProperty is synchronous and sends nothing: Amount was not selected, so it is undefined
  // until somebody requests it.
  expect([row.getProperty('Note'), row.getProperty('Amount')]).toEqual(['Note 1', undefined]);
  expect(() => row.getProperty('')).toThrow("Accessed value is not primitive: /Orders('1')");
  expect(await row.requestProperty(['Amount', 'Nothing', 'Note'])).toEqual([
    '1.50',
    undefined,
    'Note 1',
  ]);
  // Note is at hand and Nothing ends as undefined, so of the three paths just Amount leads to a
  // request.
  expect(urls()).toEqual(["GET Orders('1')?$select=Amount"]);
  // The value that was requested later has joined the data of the row, so the synchronous getters
  // now find it too.
  expect(row.getProperty('Amount', true)).toBe('1.50');
  expect(row.getObject()).toMatchObject({ Amount: '1.50', ID: '1', Note: 'Note 1' });
  expect(header.getObject()).toEqual({ '@$zt5.context.isSelected': false, $count: 3 });
  expect(() => header.getObject('Note')).toThrow('Invalid header path: Note');
  expect([warning.mock.calls.length, error.mock.calls.length > 0]).toEqual([0, true]);
});

describe('the service hears which state is to be deleted', () => {
  // A GET carries no If-Match header, while the DELETE names the ETag of the state that was read.
  // That is why the GET has to come first: its answer supplies the ETag.
  const GET = ['GET', undefined];
  const DELETE = ['DELETE', 'W/"1"'];
  // Unlike urls(), this does not empty the log, so the result covers the requests since the model
  // was opened.
  const sent = ({ service }: ReturnType<typeof openOrders>) =>
    service.requests.map(({ method, headers }) => [method, headers['if-match']]);

  it.each([true, false])(
    'also from a form that has not read it yet (it has begun: %s)',
    async (hasBegun) => {
      const orders = openOrders(2, { updateGroupId: 'changes' });
      const form = orders.model.bindContext("/Orders('1')");
      // In the second case this is false, which Promise.all below passes through. Nobody has then
      // asked for the entity, and the deletion itself has to bring about the GET.
      const reading = hasBegun && form.requestObject();
      const deletion = form.getBoundContext()!.delete();
      expect(form.getBoundContext()!.isDeleted()).toBe(true);
      // The deletion waits in the group 'changes'. Awaiting it before submitBatch is called would
      // never end, so the three go together.
      await Promise.all([reading, deletion, orders.model.submitBatch('changes')]);
      expect(sent(orders)).toEqual([GET, DELETE]);
      expect(orders.store.orders.length).toBe(1);
    },
  );

  it('and one that was read again meanwhile is back in its list when the user thinks better of it', async () => {
    const { list, row, model, store } = await open('changes');
    // The filter below matches order 2 but not this row, order 1. Being kept alive, the row can
    // still be refreshed and deleted outside the list.
    row.setKeepAlive(true);
    list.filter(new Filter('Note', 'EQ', 'Note 2'));
    await list.requestContexts();
    const reading = row.requestRefresh(undefined, true);
    const deletion = row.delete();
    await Promise.all([reading, platform.flush()]);
    model.resetChanges();
    await expect(deletion).rejects.toMatchObject({ canceled: true });
    list.filter([]);
    // Without the filter the list must show as many rows as the store has. A row lost by the
    // canceled deletion, or one counted twice, would change the length.
    expect((await list.requestContexts()).length).toBe(store.orders.length);
  });

  /** Answers when the new row is on its way to the service. */
  async function startSaving(model: ODataModel) {
    const list = model.bindList('/Orders');
    const created = list.create({ Note: 'new' });
    // The listener has to be in place before submitBatch, or the event could pass unheard.
    const sent = new Promise((resolve) => list.attachCreateSent(resolve));
    const saving = model.submitBatch('changes');
    await sent;
    // The promise is wrapped in an object on purpose of timing: an async function that returned it
    // bare would wait for it, and the caller would get control after the save instead of during
    // it.
    return { created, saving };
  }

  it('unless the user thinks better of it while the entity is being read or saved', async () => {
    const { model, store } = openOrders(2, { updateGroupId: 'changes' });
    const form = model.bindContext("/Orders('1')").getBoundContext()!;
    const { created, saving } = await startSaving(model);

    // The new row comes first, while its POST is under way. The form follows twice, since its
    // deletion can be taken back through the model or through the context itself.
    for (const [context, reset] of [
      [created, () => model.resetChanges()],
      [form, () => model.resetChanges()],
      [form, () => form.resetChanges()],
    ] as const) {
      const deletion = context.delete();
      reset();
      // The mark is gone as soon as the reset returns, before the promise of the deletion has been
      // seen to reject.
      expect(context.isDeleted()).toBe(false);
      await expect(deletion).rejects.toMatchObject({ canceled: true });
    }
    await saving;
    expect(model.hasPendingChanges()).toBe(false);
    // A second submit would send a deletion that was still queued. Two orders plus the new one
    // must leave three.
    await model.submitBatch('changes');
    expect(store.orders.length).toBe(3);
  });

  it('also of a row that is saved just then', async () => {
    const { model, store } = openOrders(2, { updateGroupId: 'changes' });
    const { created, saving } = await startSaving(model);
    const deletion = created.delete();
    // Two orders plus the new one, less its deletion, make two. Three would mean that the deletion
    // got lost when the save ended.
    await Promise.all([saving, deletion, model.submitBatch('changes')]);
    expect(store.orders.length).toBe(2);
  });

  it('and of nothing where a form could not read it, unless it has gone', async () => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    for (const [status, requests] of [
      [500, [GET]],
      [404, [GET, ['DELETE', undefined]]],
    ] as const) {
      const orders = openOrders(2);
      const form = orders.model.bindContext("/Orders('1')");
      // One status is meant for the read and one for a DELETE. After 500 no DELETE goes out and
      // the second status stays unused; after 404 both are used up.
      orders.failures.push(status, status);
      await form.requestObject().catch(() => {});
      const deletion = form.getBoundContext()!.delete();
      // After a 404 the deletion succeeds although the DELETE is answered with 404 too, because an
      // entity that is gone needs no deleting. After a 500 it rejects without a DELETE having been
      // sent.
      await (status === 404 ? deletion : expect(deletion).rejects.toThrow('Refused'));
      // After success the form has no bound context, so the chain yields undefined and then
      // 'gone'. After the refusal the context is back and not marked as deleted.
      expect(form.getBoundContext()?.isDeleted() ?? 'gone').toBe(status === 404 ? 'gone' : false);
      expect(sent(orders)).toEqual(requests);
    }
  });

  it('also of a row that is kept for a form, and whose values have not come', async () => {
    const orders = openOrders(2, { autoExpandSelect: true });
    orders.model.bindList('/Orders', null, [], [], { $$getKeepAliveContext: true });
    const row = orders.model.getKeepAliveContext("/Orders('1')");
    // A single microtask passes before the deletion, so the values of the row are still
    // outstanding. The GET must nevertheless precede the DELETE.
    await Promise.resolve();
    await row.delete();
    expect(sent(orders)).toEqual([GET, DELETE]);
  });
});

it('knows its entity', async () => {
  const { list, row } = await open();
  expect(row.getCanonicalPath()).toBe("/Orders('1')");
  expect(row.getFilter()).toMatchObject({ sPath: 'ID', sOperator: 'EQ', oValue1: '1' });
  row.setSelected(true);
  expect(String(row)).toBe("/Orders('1')[0;selected]");
  const created = list.create({}, true, true, true);
  expect(String(created)).toMatch(/^\/Orders\(\$uid=.*\)\[-1;inactive]$/);
  // The new row is shown behind the three that were read, hence index 3, but in the model it
  // stands first. That moves the first row that was read from model index 0 to 1.
  expect([created.getIndex(), created.getModelIndex(), row.getModelIndex()]).toEqual([3, 0, 1]);
  // The path of an unsaved row holds a $uid instead of a key, so there is nothing a filter could
  // be made from.
  expect(() => created.getFilter()).toThrow('Not a list context path to an entity');
});

it('says that it has ended, or what it belongs to', async () => {
  const { model, list, row } = await open();
  const form = model.bindContext("/Orders('1')");
  const items = model.bindList('Items', form.getBoundContext(), [], [], { $select: 'Text' });
  const [item] = (await items.requestContexts()) as [Context];
  form.destroy();
  expect(() => item.getProperty('Text')).toThrow('The context above has ended');
  // The error is thrown at once and not delivered as a rejected promise, so callers cannot rely on
  // catch alone.
  expect(() => item.requestProperty('Text')).toThrow('The context above has ended');

  list.destroy();
  for (const name of ['getCanonicalPath', 'getGroupId', 'getUpdateGroupId'] as const) {
    expect(() => row[name]()).toThrow("The context has ended: /Orders('1')");
  }
});

describe('a change', () => {
  it('of the context is taken back when the server refuses it', async () => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { failures, row } = await open();
    failures.push(500);
    const change = row.setProperty('Note', 'New');
    // The new value shows before the server has answered. The refusal further down has to restore
    // the old one and leave nothing pending.
    expect(row.getProperty('Note')).toBe('New');
    await expect(change).rejects.toThrow('Refused');
    expect([row.getProperty('Note'), row.hasPendingChanges()]).toEqual(['Note 1', false]);
  });

  it('can be for the client alone', async () => {
    const { row, urls } = await open();
    // With null as the group the value changes in the client and no PATCH is sent, as the empty
    // log below confirms. The selection of a row is likewise the client's own affair.
    await row.setProperty('Note', 'New', null);
    await row.setProperty('@$zt5.context.isSelected', true);
    expect([row.getProperty('Note'), row.isSelected(), urls()]).toEqual(['New', true, []]);
  });

  it('of an entity that is being created follows it', async () => {
    const { list, store, urls } = await open();
    const created = list.create({ Note: 'a' }, true);
    const typing = new Promise<void>((resolve) => {
      // Resolving with the promise of setProperty makes typing wait for that change as well. The
      // row has no key yet at this moment, so the PATCH must be held back until the POST has
      // supplied 'new4'.
      list.attachCreateSent(() => resolve(created.setProperty('Note', 'b')));
    });
    await typing;
    expect([created.getProperty('Note'), store.orders[3]]).toMatchObject(['b', { Note: 'b' }]);
    expect(urls()).toEqual(['POST Orders', "PATCH Orders('new4')"]);
  });

  it('waits until the application submits its group', async () => {
    const { model, row, rows, list, store, urls } = await open('changes');
    const work = [
      row.setProperty('Note', 'New'),
      rows[1]!.delete(),
      list.create({ Note: 'a' }).created(),
    ];
    expect([model.hasPendingChanges('changes'), urls()]).toEqual([true, []]);
    // A refresh would put the waiting changes at risk, so it is refused as long as there are some.
    expect(() => list.refresh()).toThrow('Cannot refresh due to pending changes');
    await model.submitBatch('changes');
    await Promise.all(work);
    await platform.flush();
    expect(store.orders.map(({ Note }) => Note)).toEqual(['New', 'Note 3', 'a']);

    // These changes are canceled by the reset below. Their rejections are caught here because an
    // unhandled one would fail the test run.
    rows[2]!.delete().catch(() => {});
    row.setProperty('Note', 'Never').catch(() => {});
    const created = list.create({ Note: 'b' });
    created.created()!.catch(() => {});
    model.resetChanges();
    // The reset does not finish synchronously for the list, so the check is repeated until nothing
    // is pending.
    await vi.waitFor(() => expect(list.hasPendingChanges()).toBe(false));
    const notes = (await list.requestContexts()).map((each) => each.getProperty('Note'));
    // In the list the created row keeps its place at the top, whereas the store has it at the end.
    // The canceled change, deletion and new row have left no trace.
    expect(notes).toEqual(['a', 'New', 'Note 3']);
  });
});

// These calls have to throw synchronously; a rejected promise would not satisfy toThrow. It looks
// for the text anywhere in the message, so a case may give just the beginning.
it.each<[string, (fixture: Awaited<ReturnType<typeof open>>) => unknown]>([
  ['Not a primitive value', ({ row }) => row.setProperty('Note', {})],
  ['Must not delete twice: ', ({ row }) => [row.delete('later'), row.delete()]],
  ["Cannot delete /Orders('1')[0]", ({ row }) => row.delete(null)],
  ['Cannot reset: /Orders', ({ header }) => header.resetChanges()],
  ['Unsupported header context: /Orders', ({ header }) => header.requestRefresh()],
  ['Missing edm:(Navigation)PropertyPath expressions', ({ row }) => row.requestSideEffects([])],
  [
    'Not an edm:(Navigation)PropertyPath expression: "a*b"',
    ({ row }) => row.requestSideEffects(['a*b']),
  ],
  [
    "Path must start with '/example.Container/': /Other/Orders",
    ({ row }) => row.requestSideEffects(['/Other/Orders']),
  ],
  ['Cannot replace with ', ({ row, rows }) => row.replaceWith(rows[1]!)],
  ['Not expandable: ', ({ row }) => row.expand()],
])('refuses with %s', async (message, call) => {
  const fixture = await open();
  expect(() => call(fixture)).toThrow(message);
});

it('says at once that the parts which came with a record are read again through that', async () => {
  const { model } = openOrders(1, { autoExpandSelect: true });
  const order = model.bindContext("/Orders('1')", undefined, { $expand: { Items: true } });
  await order.requestObject();
  // The items came with the order's own request through $expand, so this list has no request of
  // its own through which a part could be read again.
  const [part] = await model.bindList('Items', order.getBoundContext()!).requestContexts();
  expect(() => part!.requestSideEffects(['Text'], '$auto')).toThrow('Not a context binding: ');
});
