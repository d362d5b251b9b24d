/*
 * Exercises OData operation bindings, whose paths end in "(...)", against a service whose answers
 * a test supplies as handlers in operations. A test binds the operation, sets its parameters,
 * invokes it and flushes the platform, then compares the requests sent with what property
 * bindings, rows and messages show. The helpers finish and openRow carry the waiting and the setup
 * of a bound row. Requests can be checked in two ways: urls() hands out what was sent since its
 * previous call, so calling it also resets the log, while service.requests keeps entries with
 * headers and body.
 */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import Messaging from '../../../../../../src/kaw/ui/core/Messaging.ts';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import { Decimal } from '../../../../../../src/kaw/ui/model/odata/type/Decimal.ts';
import type { ODataContextBinding } from '../../../../../../src/kaw/ui/model/odata/v4/ODataContextBinding.ts';
import { key, type } from '../../../../../support/gestures.ts';
import { openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';

/**
 * The work has already started when flush is called, because arguments are evaluated first. Both
 * are awaited together, since work may need the flush in order to settle. A rejection of work
 * reaches the caller, so tests can wrap this in expect(...).rejects.
 */
async function finish<T>(work: PromiseLike<T>): Promise<T> {
  const [result] = await Promise.all([work, platform.flush()]);
  return result;
}

async function openRow(...args: Parameters<typeof openOrders>) {
  const service = openOrders(...args);
  const list = service.model.bindList('/Orders');
  const [row, other] = await finish(list.requestContexts(0, 2));
  // Drops the request that read the rows, so that a test's own urls() starts with what the test
  // itself causes.
  service.urls();
  return { ...service, list, row: row!, other: other! };
}

it('a function gets its parameters in the URL, and is called again with a refresh', async () => {
  const { model, operations, urls } = openOrders(0);
  // The answer depends on the parameter in the URL: Amount=2 gives '2.2', Amount=10 gives '11'. A
  // result of '11' therefore shows that the new value was really sent.
  operations.Convert = ({ url }) => ({ json: { value: url.includes('10') ? '11' : '2.2' } });
  const call = model.bindContext('/Convert(...)');
  const result = model.bindProperty('value', call.getBoundContext()).initialize();
  const amount = model.bindProperty('Amount', call.getParameterContext()).initialize();

  call.setParameter('Amount', '2').setParameter('To', "'s");
  await platform.flush();
  expect(amount.getValue()).toBe('2');
  await finish(call.invoke());
  expect(result.getValue()).toBe('2.2');
  call.refresh();
  await platform.flush();
  amount.setValue('10');
  // This refresh sends nothing, because a parameter has changed since the last invoke. The log
  // below therefore holds two equal entries, one from invoke and one from the first refresh;
  // Amount=10 goes out only with the next explicit invoke.
  call.refresh();
  await platform.flush();
  // The value 's is written as an OData string literal: its quote is doubled to ''s, then the
  // whole is enclosed in quotes, which gives '''s'.
  const first = "GET Convert(Amount=2,To='''s')";
  expect(urls()).toEqual([first, first]);
  await finish(call.invoke());
  expect([result.getValue(), urls()]).toEqual(['11', ["GET Convert(Amount=10,To='''s')"]]);
});

it('gets what is typed for its parameters, in their types, before its first call too', async () => {
  const { model, operations, service } = openOrders(1, { autoExpandSelect: true });
  operations.Convert = () => ({ json: { value: '1' } });
  operations.Approve = () => ({ json: { ID: '1' } });
  for (const [path, name, text] of [
    ['/Convert(...)', 'Amount', '1,234'],
    ["/Orders('1')/example.Approve(...)", 'Comment', 'fine'],
  ] as const) {
    // The value binding names no type, yet the text '1,234' has to arrive as the number 1234. The
    // relative path $Parameter/... resolves against the operation that bindObject puts on the
    // field, and that same binding is invoked below.
    const field = new Input({ models: model, value: `{$Parameter/${name}}` }).bindObject(path);
    field.placeAt('content');
    await platform.flush();
    field.focus();
    type(text);
    key('ENTER');
    await finish((field.getObjectBinding() as ODataContextBinding).invoke());
    field.destroy();
  }
  // The function carries its parameter in the URL and has no body; the action sends it in the body
  // and leaves the URL bare.
  expect(service.requests.map(({ url, body }) => [url, body])).toEqual([
    ['Convert(Amount=1234)', undefined],
    ["Orders('1')/example.Approve", { Comment: 'fine' }],
  ]);
});

it('does not go out with the former value of a field whose text is no number', async () => {
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, operations, urls } = openOrders(1);
  operations.Convert = () => ({ json: { value: '1' } });
  // With nullable set to false, an empty text is refused just like '-', so both inputs of the loop
  // end in the same error.
  const value = { path: '$Parameter/Amount', type: new Decimal({}, { nullable: false }) };
  const field = new Input({ models: model, value }).bindObject('/Convert(...)');
  field.placeAt('content');
  await platform.flush();
  const call = field.getObjectBinding() as ODataContextBinding;
  const shownMessages = () => Messaging.getMessageModel().getData().length;
  const enter = (text: string) => {
    field.focus();
    field.updateDomValue(text).onChange();
  };

  // A valid value comes first, so that there is a former value which a later invoke could wrongly
  // send.
  enter('5');
  for (const text of ['-', '']) {
    enter(text);
    await expect(finish(call.invoke())).rejects.toThrow('Enter a number');
  }
  // Two refused inputs leave one message, not two, and the field keeps the text as entered instead
  // of returning to '5'.
  expect([urls(), shownMessages(), field.getDOMValue()]).toEqual([[], 1, '']);

  // what the application sets is in view, also where it is the former value
  call.setParameter('Amount', '5');
  expect(field.getDOMValue()).toBe('5');
  await finish(call.invoke());
  // Setting the parameter also removed the message, and the request with 5 is the first one to
  // leave in this test.
  expect([urls(), shownMessages()]).toEqual([['GET Convert(Amount=5)'], 0]);
  field.destroy();
  error.mockRestore();
});

it('an action changes its entity, which the row shows, and the answer has a context', async () => {
  const { model, operations, row, service, store } = await openRow(3);
  const note = model.bindProperty('Note', row).initialize();
  operations.Approve = ({ body }) => {
    Object.assign(store.orders[0]!, { Note: body.Comment });
    store.touch(store.orders[0]!);
    // The clone separates the answer from the store. Without it, the later direct write of
    // 'finest' to the store could show up in the client before any request had fetched it.
    return { json: structuredClone({ ...store.orders[0], Items: undefined }) };
  };
  const call = model.bindContext('example.Approve(...)', row);
  call.setParameter('Comment', 'fine').setParameter('Unknown', 1);
  const result = await finish(call.invoke());

  // The answer has the same key as the row, so its context has the row's path and the row's own
  // Note binding shows the new value too.
  expect([note.getValue(), result!.getPath(), result!.getProperty('Note')]).toEqual([
    'fine',
    row.getPath(),
    'fine',
  ]);
  const { body, headers } = service.requests.at(-1)!;
  // Unknown was set but is not sent. The ETag is the one the row was read with, from before the
  // handler touched the order.
  expect([body, headers['if-match']]).toEqual([{ Comment: 'fine' }, 'W/"1"']);

  // the answer is an entity like any other
  result!.setProperty('Note', 'finer');
  await platform.flush();
  expect(store.orders[0]!.Note).toBe('finer');
  store.orders[0]!.Note = 'finest';
  await finish(result!.requestSideEffects(['Note']));
  expect(result!.getProperty('Note')).toBe('finest');
  // The second argument tells invoke to ignore the ETag, which turns the If-Match header into '*'.
  expect(await finish(call.invoke('$auto', true))).toBeDefined();
  expect(service.requests.at(-1)!.headers['if-match']).toBe('*');
});

it('an action that outlives its dialog has not failed, and its row shows the change', async () => {
  const { model, operations, row } = await openRow(1);
  operations.Approve = () => ({ json: { ID: '1', Note: 'done' } });
  const call = model.bindContext('example.Approve(...)', row);
  const running = call.invoke();
  // Yields one microtask turn, so that destroy comes after the call has begun but before the flush
  // in finish. The promise then resolves with undefined instead of rejecting, and the answer still
  // reaches the row.
  await Promise.resolve();
  call.destroy();
  expect([await finish(running), row.getProperty('Note')]).toEqual([undefined, 'done']);
});

it('the entity that an action answers can take the place of the row', async () => {
  const { list, model, operations, row, store } = await openRow(3);
  operations.Approve = () => ({ json: { ID: 'copy', Note: 'copied' } });
  const call = model.bindContext('example.Approve(...)', row);
  // The fourth argument asks for the row to be replaced by the returned entity. As the key
  // differs, a new context takes index 0 of the list.
  const copy = await finish(call.invoke(undefined, false, undefined, true));
  expect([copy!.getPath(), copy!.getProperty('Note'), list.getCurrentContexts()]).toEqual([
    "/Orders('copy')",
    'copied',
    [],
  ]);
  expect(list.getAllCurrentContexts()[0]).toBe(copy);

  const { ID, Note } = store.orders[1]!;
  operations.Approve = () => ({ json: { ID, Note } });
  const second = list.getAllCurrentContexts()[1]!;
  const same = model.bindContext('example.Approve(...)', second);
  // Here the answer has the key of the row itself, so replacing yields the very same context
  // object, which toBe checks by identity.
  expect(await finish(same.invoke(undefined, false, undefined, true))).toBe(second);
});

it('also while the list is read anew', async () => {
  const { list, model, operations, row } = await openRow(3);
  row.setKeepAlive(true);
  operations.Approve = () => ({ json: { ID: 'copy', Note: 'copied' } });
  const copied = model
    .bindContext('example.Approve(...)', row)
    .invoke(undefined, false, undefined, true);
  // The refresh starts while the action is still running. The copy keeps its data and takes over
  // the row's keep-alive state, while the list shows '1' and '2' because the handler never adds
  // the copy to the store.
  list.refresh();
  const [copy, rows] = await finish(Promise.all([copied, list.requestContexts(0, 2)]));
  expect([copy!.getProperty('Note'), copy!.isKeepAlive()]).toEqual(['copied', true]);
  expect(rows.map((each) => each.getProperty('ID'))).toEqual(['1', '2']);
});

it('what was typed into the answer of an action is taken back together with its deletion', async () => {
  const { model, operations, row } = await openRow(2, { updateGroupId: 'later' });
  operations.Approve = () => ({ json: { ID: 'copy', Note: 'copied' } });
  // The explicit '$auto' sends the action at once, whereas the edit and the deletion below wait in
  // the update group 'later'.
  const copy = await finish(model.bindContext('example.Approve(...)', row).invoke('$auto'));
  const note = model.bindProperty('Note', copy!).initialize();
  note.setValue('typed');
  const deletion = copy!.delete();
  await platform.flush();
  // One reset discards both waiting changes: the deletion rejects as canceled, and Note falls back
  // from 'typed' to the answered 'copied'.
  model.resetChanges('later');
  await expect(deletion).rejects.toMatchObject({ canceled: true });
  expect(note.getValue()).toBe('copied');
});

it('an action with warnings runs again if the user agrees', async () => {
  const { model, operations, row, service } = await openRow(1);
  // While the Prefer header is present the handler answers 412 with a warning; the repeated
  // request comes without it and succeeds.
  operations.Approve = ({ headers }) =>
    headers.prefer
      ? {
          status: 412,
          headers: { 'preference-applied': 'handling=strict' },
          json: {
            error: {
              message: 'Warnings',
              details: [{ code: 'W', message: 'Sure?', target: '_it/Note' }],
            },
          },
        }
      : { json: { ID: '1', Note: 'done' } };
  const call = model.bindContext('example.Approve(...)', row);
  const agree = vi.fn(async () => true);
  await finish(call.invoke('$auto', false, agree));
  const [[messages]] = agree.mock.calls as unknown as [[any[]]];
  // The target '_it/Note' is relative to the operation's binding parameter, so it is reported as
  // the Note of the row.
  expect(messages.map((each) => [each.getMessage(), each.getTargets()])).toEqual([
    ['Sure?', ["/Orders('1')/Note"]],
  ]);
  expect(row.getProperty('Note')).toBe('done');

  // Empties the log in place, so the count below covers this call alone: one strict request and no
  // repetition after the refusal.
  service.requests.splice(0);
  await expect(finish(call.invoke('$auto', false, async () => false))).rejects.toMatchObject({
    message: 'Action canceled due to strict handling',
    canceled: true,
  });
  expect(service.requests).toHaveLength(1);
});

it('a failed call leaves no lock, and tells which parameter was wrong', async () => {
  const { model, operations, row, urls } = await openRow(1);
  const report = vi.spyOn(model, 'reportError').mockImplementation(() => {});
  operations.Approve = () => ({
    status: 400,
    json: { error: { message: 'Too short', target: 'Comment' } },
  });
  const call = model.bindContext('example.Approve(...)', row);
  // The service names just 'Comment'; the error carries the full path of that parameter, where a
  // bound field can find it.
  await expect(finish(call.invoke())).rejects.toMatchObject({
    error: { target: `${row.getPath()}/example.Approve(...)/$Parameter/Comment` },
  });
  expect(report.mock.calls[0]![0]).toBe(`Failed to invoke ${row.getPath()}/example.Approve(...)`);

  urls();
  await finish(row.requestRefresh());
  // The refresh can send its request only if the failed call no longer holds back its group.
  expect(urls()).toHaveLength(1);
});

it.each([
  ['example.Nothing(...)', 'Unknown operation: '],
  ['Customer(...)', 'Unknown operation: '],
  ['example.Twice(...)', 'Expected a single overload, but found 2 for '],
])('refuses to call %s', async (path, message) => {
  const { model, row } = await openRow(1);
  vi.spyOn(model, 'reportError').mockImplementation(() => {});
  const call = model.bindContext(path, row);
  // The full path follows the prefix, for example "Unknown operation:
  // /Orders('1')/example.Nothing(...)".
  await expect(finish(call.invoke())).rejects.toThrow(`${message}${row.getPath()}/${path}`);
});

it('tells an action of the list from that of a row with the same name', async () => {
  const { list, model, operations, row, service } = await openRow(1);
  operations.Pay = ({ url }) => ({
    json: url.includes('(') ? { value: '2.5' } : { ID: '1', Note: 'paid' },
  });
  const ofRow = model.bindContext('example.Pay(...)', row).setParameter('Amount', '2.5');
  // The header context stands for the collection as a whole, so the URL has no key predicate. The
  // handler tells the two calls apart by the "(" that only the row's URL contains, and each
  // overload accepts its own parameter.
  const ofList = model.bindContext('example.Pay(...)', list.getHeaderContext());
  ofList.setParameter('Day', '2024-07-05');
  await finish(Promise.all([ofRow.invoke('$auto'), ofList.invoke('$auto')]));
  expect(service.requests.slice(-2).map(({ body }) => body)).toEqual([
    { Amount: '2.5' },
    { Day: '2024-07-05' },
  ]);
  const [amount, note] = [ofRow, ofList].map((call) => call.getBoundContext()!);
  expect([amount!.getProperty('value'), note!.getProperty('Note')]).toEqual(['2.5', 'paid']);
});

it('calls nothing for a row that is being deleted, or has left its list', async () => {
  const { list, model, other, row, urls } = await openRow(3);
  const approve = (context: typeof row) =>
    model.bindContext('example.Approve(...)', context).invoke();
  const deletion = row.delete();
  // The refusal is thrown synchronously while the deletion is still pending, hence a function
  // passed to expect rather than a rejected promise.
  expect(() => approve(row)).toThrow('Invoke for deleted context not allowed');
  await finish(deletion);
  // The filter drops other from the list, while row is already gone through its deletion; both
  // must be refused alike.
  list.filter(new Filter('Note', 'EQ', 'Note 3'));
  await finish(list.requestContexts());

  for (const gone of [row, other]) {
    expect(() => approve(gone)).toThrow('The context has ended');
  }
  await platform.flush();
  expect(urls().filter((url) => url.includes('Approve'))).toEqual([]);
});

it('says at once what cannot be called', async () => {
  const { list, model, row } = await openRow(1);
  const created = list.create({ Note: 'new' });
  // Each call must throw synchronously. The loop runs without an await, because created has to
  // remain transient until its case is checked. The operations x and y need not exist, as these
  // refusals come before any lookup by name.
  const refusals: [() => unknown, string][] = [
    [() => model.bindContext('/Orders').invoke(), 'The binding must be deferred: /Orders'],
    [() => model.bindContext('x(...)').invoke(), 'Unresolved binding: x(...)'],
    [() => model.bindContext('/Clear(...)').setParameter('', 1), 'Missing parameter name'],
    [
      () => model.bindContext('x(...)', created).invoke(),
      'Invoke for transient context not allowed',
    ],
    [
      () => model.bindContext('/Clear(...)').invoke('$auto', false, undefined, true),
      'Cannot replace when operation is not relative',
    ],
    [
      () =>
        model.bindContext('y(...)', model.bindContext('x(...)', row).getBoundContext()).invoke(),
      'Nested deferred operation bindings not supported',
    ],
  ];
  for (const [call, message] of refusals) {
    expect(call).toThrow(message);
  }
  // Lets the pending creation go out before the test ends.
  await platform.flush();
});
