/** What users are told when a service refuses something, and for how long. */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { AnswerRecord } from '../../../../../../platform/Network.ts';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { CustomListItem } from '../../../../../../src/kaw/m/CustomListItem.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { List } from '../../../../../../src/kaw/m/List.ts';
import { Select } from '../../../../../../src/kaw/m/Select.ts';
import { StandardListItem } from '../../../../../../src/kaw/m/StandardListItem.ts';
import { Text } from '../../../../../../src/kaw/m/Text.ts';
import { VBox } from '../../../../../../src/kaw/m/VBox.ts';
import { Item } from '../../../../../../src/kaw/ui/core/Item.ts';
import Messaging from '../../../../../../src/kaw/ui/core/Messaging.ts';
import type { Message } from '../../../../../../src/kaw/ui/core/message/Message.ts';
import { JSONModel } from '../../../../../../src/kaw/ui/model/json/JSONModel.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataContextBinding } from '../../../../../../src/kaw/ui/model/odata/v4/ODataContextBinding.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import type { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import { key, type } from '../../../../../support/gestures.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import type { ServiceRequest } from '../../../../../support/ODataService.ts';
import { openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';

/**
 * Read anew from the message model at each call, so a test sees the messages as they stand at that
 * moment. The model is shared through Messaging and not owned by a test.
 */
const all = (): Message[] => Messaging.getMessageModel().getData();
const told = () => all().map((message) => message.getMessage());
const open = () => openOrders(2, { autoExpandSelect: true });
/**
 * The answer of a service that says no: status 400, with the given object as the `error` member of
 * the body. A `target` in it names the property the message belongs to, which is how a field bound
 * to that property gets marked.
 */
const refuse = (error: object): AnswerRecord => ({ status: 400, json: { error } });
const noComment = refuse({ message: 'Say why', target: 'Comment' });
const noNote = refuse({ message: 'No note', target: 'Note' });

// The refusals that these tests provoke are logged as errors, which would clutter the output.
// Tests that examine the log spy on it once more to get hold of the calls.
beforeEach(() => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
});
// Messages outlive the controls and models of a test. One that stayed behind would be counted by
// the next test, where the expectations on told() assume an empty start.
afterEach(() => {
  Messaging.removeMessages(all());
});

/** The field shows why its value was refused, until the next one is accepted. */
async function correct(field: Input, send: () => unknown = () => {}): Promise<void> {
  // Returns the state of the field and the number of all messages once everything has settled.
  // `send` is for values that are not sent by themselves, and does nothing by default.
  const enter = async (text: string) => {
    field.setValue(text);
    send();
    await platform.flush();
    return [field.getValueState(), told().length];
  };
  // The caller must have exactly two refusals waiting, one for each bad value, so that the third
  // value goes through. The count stays at 1 after the second refusal because its message takes
  // the place of the first; two would mean that old messages pile up.
  expect(await enter('bad')).toEqual(['Error', 1]);
  expect(await enter('still bad')).toEqual(['Error', 1]);
  expect(await enter('good')).toEqual(['None', 0]);
}

it('a field is marked until its change is accepted', async () => {
  const { model, failures } = open();
  const field = new Input({ models: model, value: '{Note}' });
  field.bindObject({ path: "/Orders('1')" });
  await platform.flush();
  // Queued only after the first read has been answered, because the next request to arrive takes
  // the next failure. Pushed earlier, the read would use them up and the changes would be
  // accepted.
  failures.push(noNote, noNote);
  await correct(field);
  field.destroy();
});

it.each<[string, (model: ODataModel) => VBox]>([
  ['list', (models) => new VBox({ models, items: { path: '/Orders', template: new Input() } })],
  ['form', (models) => new VBox({ models, items: new Input({ value: '{Note}' }) })],
  ['value', (models) => new VBox({ models, items: new Input({ value: "{/Orders('1')/Note}" }) })],
])('that a %s could not be read is told once, until it can', async (kind, show) => {
  const { model, failures } = open();
  // Two failures for three rounds: the first and the second page fail to read and leave one
  // message between them, and the third finds the queue empty, reads its data and clears the
  // message.
  failures.push(500, 500);
  for (const count of [1, 1, 0]) {
    const page = show(model);
    // Only the form has a relative path, {Note}, which needs an object to start from. The other
    // two name /Orders themselves.
    if (kind === 'form') {
      page.bindObject("/Orders('1')");
    }
    await platform.flush();
    expect(told()).toHaveLength(count);
    page.destroy();
  }
});

it('the log names what has failed, though the form shows nothing any more', async () => {
  const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, failures } = openOrders(2, { autoExpandSelect: true });
  const field = new Input({ models: model, value: '{Note}' });
  field.bindObject({ path: "/Orders('1')" });
  await platform.flush();
  failures.push(500);
  field.setValue('typed');
  // The field lets go of its record before the change has been answered, so the refusal arrives
  // when no control is bound to it. The log entry must still carry the full path of the property.
  field.unbindObject();
  await platform.flush();
  expect(log.mock.calls.map(([text]) => text)).toEqual(["Failed to update path /Orders('1')/Note"]);
  field.destroy();
});

it('the log names what has failed, and nothing else, though the list has ended', async () => {
  const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, failures } = open();
  const list = new VBox({ models: model, items: { path: '/Orders', template: new Input() } });
  await platform.flush();
  // Requests are held back only from here on, after the list has had its rows. That allows the
  // refresh to be caught halfway: part of it is let through, the list is destroyed, and the rest
  // follows.
  const network = new HeldNetwork(() => 0);
  failures.push(500);
  list.getBinding('items')!.refresh();
  await network.letThrough(1);
  list.destroy();
  await network.finish();
  // Exactly one entry is allowed. Anything the destroyed list logged on its own account, such as a
  // follow-up error from handling the late answer, would make the array longer.
  expect(log.mock.calls.map(([text]) => text)).toEqual([
    expect.stringMatching('^Failed to get contexts for .*/Orders'),
  ]);
});

it('an error that comes as a success is told, and nothing counts as saved', async () => {
  const { model, failures } = open();
  const field = new Input({ models: model, value: '{Note}' });
  field.bindObject({ path: "/Orders('1')" });
  await platform.flush();
  // Unlike the answers from refuse, this one has no failing status. The body alone says that
  // something went wrong, so the model has to look for `error` there before it takes a change as
  // saved.
  const tooLate = { json: { error: { message: 'Too late' } } };
  failures.push(tooLate);
  field.setValue('typed');
  await platform.flush();
  expect([told(), model.hasPendingChanges()]).toEqual([['Too late'], true]);

  // The same answer to a plain read: the promise has to reject with the text of the service,
  // instead of yielding a list without rows.
  failures.push(tooLate);
  const list = model.bindList('/Orders', undefined, [], [], { $$groupId: '$direct' });
  await expect(list.requestContexts()).rejects.toThrow('Too late');
  field.destroy();
});

it('the mere text with which a gateway refuses a request is told', async () => {
  const { model, failures } = open();
  // Here `error` is a string and not an object with a `message`, so the text has to be taken from
  // it directly.
  failures.push({ status: 401, json: { status: 401, error: 'Session expired' } });
  const list = new List({ models: model });
  list.bindItems({ path: '/Orders', template: new StandardListItem({ title: '{Note}' }) });
  await platform.flush();
  expect(told()).toEqual(['Session expired']);
  list.destroy();
});

// Bodies that bend the usual form: `details` that is no array, `error` that is only a flag with
// the text beside it, targets that are null or a number, a long text address that is a number. Two
// of them come with status 200. Each must still yield the text "Try later", and reading the odd
// members must not throw, as the change would otherwise not be kept for the next save.
it.each([
  [400, { error: { message: 'Try later', details: 'The backend did not answer' } }],
  [400, { error: true, message: 'Try later' }],
  [200, { error: true, message: 'Try later' }],
  [200, { message: 'Try later', error: true }],
  [400, { error: { message: 'Try later', target: 'Note', additionalTargets: [null, 7] } }],
  [400, { error: { message: 'Try later', '@Common.longtextUrl': 7 } }],
])(
  'a change stays for the next save where a gateway refuses it with %i, %j',
  async (status, json) => {
    const { model, failures } = openOrders(1, { updateGroupId: 'later' });
    const field = new Input({ models: model, value: '{Note}' }).bindObject("/Orders('1')");
    await platform.flush();
    field.setValue('typed');
    // Pushed after the field has been read and before the save, so the change is what gets
    // refused. Group "later" sends nothing until submitBatch is called.
    failures.push({ status, json });
    await model.submitBatch('later');
    await platform.flush();
    expect([told(), model.hasPendingChanges()]).toEqual([['Try later'], true]);

    // The queue is empty now, so the very same change goes through without being typed again. Its
    // success also removes the message of the refusal.
    await model.submitBatch('later');
    expect([told(), model.hasPendingChanges()]).toEqual([[], false]);
    field.destroy();
  },
);

it('a change stays for the next save where the page fails to show why it was refused', async () => {
  const { model, failures } = openOrders(1, { updateGroupId: 'later' });
  const field = new Input({ models: model, value: '{Note}' }).bindObject("/Orders('1')");
  await platform.flush();
  // A listener on the list of messages stands for a page whose own code breaks while it shows
  // them. It throws whenever the list changes, right in the middle of the model's handling of the
  // refusal.
  const list = Messaging.getMessageModel().bindList('/');
  const fail = vi.fn(() => {
    throw new Error('mine');
  });
  list.attachChange(fail);
  field.setValue('typed');
  failures.push(400);
  await model.submitBatch('later');
  expect([told(), model.hasPendingChanges()]).toEqual([['Refused'], true]);

  await model.submitBatch('later');
  // The listener ran twice, once when the message came and once when it went. The count proves
  // that it did throw in both saves, and that neither was disturbed by it.
  expect([told(), model.hasPendingChanges(), fail.mock.calls.length]).toEqual([[], false, 2]);
  // The message model is not this test's own, so a listener left on it could go on throwing in the
  // tests that follow.
  list.detachChange(fail);
  field.destroy();
});

it('who saves again while a save is under way hears when that has ended', async () => {
  const { model, store, operations } = openOrders(1, { updateGroupId: 'later' });
  const field = new Input({ models: model, value: '{Note}' }).bindObject("/Orders('1')");
  await platform.flush();
  // The answer depends on what is pending at the moment submitBatch resolves. A call that resolved
  // while the first save was still under way would find the change pending and give "Not saved".
  const save = async () => {
    await model.submitBatch('later');
    return model.hasPendingChanges() ? 'Not saved' : 'Saved';
  };
  let again: Promise<string> | undefined;
  // Called while the service is answering the first save, which is when the second one starts. The
  // 20 milliseconds leave the second call ample time to resolve too early, if it did not wait for
  // the first.
  operations.Orders = async (request) => {
    again = save();
    await new Promise((resolve) => setTimeout(resolve, 20));
    return store.respond(request);
  };
  field.setValue('typed');
  // The elements are evaluated in order, so `again` has been set by the time it is read: the first
  // save cannot end before the service has been asked.
  expect([await save(), await again]).toEqual(['Saved', 'Saved']);
  field.destroy();
});

it('what a change that is taken back was refused for is no longer told', async () => {
  const { model, failures } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
  const field = new Input({ models: model, value: '{Note}' });
  field.bindObject({ path: "/Orders('1')" });
  await platform.flush();
  failures.push(noNote);
  field.setValue('bad');
  await model.submitBatch('later');
  expect(told()).toEqual(['No note']);
  // The change is dropped without another request. The field returns to the value that was read,
  // "Note 1", and the message goes too, since the value it complained about no longer exists.
  model.resetChanges('later');
  await platform.flush();
  expect([field.getValue(), field.getValueState(), told()]).toEqual(['Note 1', 'None', []]);
  field.destroy();
});

// The same check for a type on one property and for one that joins two. With amount 5 and currency
// EUR the first shows "5.00" and the second "5.00 EUR".
it.each([
  ['number', '{Amount}', '5.00'],
  ['amount', "{parts: ['Amount', 'Currency'], type: 'kaw.ui.model.type.Currency'}", '5.00 EUR'],
])(
  'a text that is no %s goes with the changes that are taken back',
  async (_kind, value, shown) => {
    const { model, store } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
    store.orders[0]!.Amount = '5';
    const field = new Input({ models: model, value }).placeAt('content');
    field.bindObject({ path: "/Orders('1')" });
    // Registering the field with Messaging lets texts that its type cannot parse turn into
    // messages as well, and not only refusals of the service.
    Messaging.registerObject(field, true);
    await platform.flush();
    // Nothing is selected before typing, so "abc" may end up next to the amount that is already
    // there. That is why only a part of the text is compared below.
    field.focus();
    type('abc');
    key('ENTER');
    await platform.flush();
    expect([field.getValue(), field.getValueState()]).toEqual([
      expect.stringContaining('abc'),
      'Error',
    ]);
    model.resetChanges('later');
    await platform.flush();
    // Amount and currency are joined by a non-breaking space, which is turned into a plain one for
    // the comparison. The number has none and passes unchanged.
    const text = field.getValue().replace('\u00a0', ' ');
    expect([text, field.getValueState(), told()]).toEqual([shown, 'None', []]);
    field.destroy();
  },
);

it('a text that is no amount goes with the new record that its user gives up', async () => {
  const { model } = openOrders(1, { autoExpandSelect: true, updateGroupId: 'later' });
  const value = "{parts: ['Amount', 'Currency'], type: 'kaw.ui.model.type.Currency'}";
  const field = new Input({ models: model, value }).placeAt('content');
  Messaging.registerObject(field, true);
  const row = model.bindList('/Orders').create({}, true);
  // The row is given up further down, so the promise of its creation may reject. Without a handler
  // that would surface as an unhandled rejection.
  row.created()!.catch(() => {});
  field.setBindingContext(row);
  await platform.flush();
  field.focus();
  type('abc');
  key('ENTER');
  await platform.flush();
  expect(told()).toHaveLength(1);
  // Once the row is gone, both the rejected text and its message have to go. Neither was ever a
  // value of the row, so removing the row's data alone would not be enough.
  await Promise.all([row.delete(), platform.flush()]);
  expect([field.getValue(), told()]).toEqual(['', []]);
  field.destroy();
});

it('what the application says of a number stays, also after a text that was none', async () => {
  const { model } = openOrders(1, { autoExpandSelect: true, updateGroupId: 'later' });
  const field = new Input({
    models: model,
    value: '{Amount}',
    // The application's own verdict, set whenever the field reports a change. The model's message
    // for "abc" is cleared once "60" is accepted, and that clearing must not wipe out a state
    // which the model did not set.
    change: () => void field.setValueState('Warning').setValueStateText('Above the limit'),
  }).placeAt('content');
  field.bindObject({ path: "/Orders('1')" });
  Messaging.registerObject(field, true);
  await platform.flush();
  field.focus();
  for (const text of ['abc', '60']) {
    // Selects the old text so that typing replaces it. Otherwise the second round would enter
    // something like "abc60", which is no number either.
    field.selectText(0);
    type(text);
    key('ENTER');
    await platform.flush();
  }
  expect([field.getValueState(), field.getValueStateText()]).toEqual([
    'Warning',
    'Above the limit',
  ]);
  field.destroy();
});

it('a change of what others have deleted is given up, and holds back no other', async () => {
  const { model, store, urls } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
  const list = new VBox({
    models: model,
    items: { path: '/Orders', template: new Input({ value: '{Note}' }) },
  });
  await platform.flush();
  // Takes order 1 out of the service's data behind the model's back, as another user would.
  store.orders.shift();
  // The first urls() discards what was requested before, so the result lists the requests of this
  // save alone.
  const save = async () => {
    urls();
    await Promise.all([model.submitBatch('later'), platform.flush()]);
    return urls();
  };
  for (const field of list.getItems() as Input[]) {
    field.setValue('typed');
  }
  // Both changes go out, and the one to order 1 makes the save fail. The model then reads order 1
  // to learn whether it still exists. It does not, so that change is dropped, while the one to
  // order 2 is not stored yet and stays pending.
  expect(await save()).toContain("GET Orders('1')");
  expect([told(), store.orders[0]!.Note]).toEqual([['No order 1'], 'Note 2']);
  // The second save sends the remaining change and nothing for order 1. Had the dead change been
  // kept, every further save would fail along with it.
  expect([await save(), store.orders[0]!.Note]).toEqual([["PATCH Orders('2')"], 'typed']);
  list.destroy();
});

it('a row that was to be deleted is back when the whole save fails, and goes with the next one', async () => {
  const { model, store } = openOrders(3, { autoExpandSelect: true, updateGroupId: 'later' });
  const list = new VBox({
    models: model,
    items: { path: '/Orders', template: new Input({ value: '{Note}' }) },
  });
  await platform.flush();
  // Order 1 vanishes from the service, so the change typed into the first row makes the first save
  // fail as a whole, including the deletion of the second row.
  store.orders.shift();
  const [first, second] = list.getItems() as Input[];
  first!.setValue('typed');
  for (const notes of [
    ['Note 1', 'Note 2', 'Note 3'],
    ['Note 1', 'Note 3'],
  ]) {
    // In the first round the deletion fails with the save, row 2 comes back and this promise
    // rejects, hence the empty handler. In the second round the change to order 1 has been given
    // up and the deletion succeeds. `second` must have its context again by then for the repeated
    // call to work.
    (second!.getBindingContext() as Context).delete().catch(() => {});
    await Promise.all([model.submitBatch('later'), platform.flush()]);
    expect(list.getItems().map((row) => (row as Input).getValue())).toEqual(notes);
  }
  // Order 1 was taken out by hand and order 2 by the second save. The list still shows "Note 1",
  // as it has not been read again.
  expect(store.orders.map(({ Note }) => Note)).toEqual(['Note 3']);
  list.destroy();
});

it('a new row below what others have deleted is given up, and holds back no other', async () => {
  const { model, store, urls } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
  const items = { path: 'Items', template: new Input({ value: '{Text}' }) };
  const list = new VBox({ models: model, items });
  list.bindObject({ path: "/Orders('1')" });
  const other = new Input({ models: model, value: '{Note}' }).bindObject({ path: "/Orders('2')" });
  await platform.flush();
  store.orders.shift();
  (list.getBinding('items') as ODataListBinding).create({ Text: 'New' });
  other.setValue('typed');
  // The number of POST requests in each save. The first tries to create the item below the
  // vanished order and fails; the second must not try again, and is thereby free to store the
  // change to order 2.
  for (const count of [1, 0]) {
    urls();
    await Promise.all([model.submitBatch('later'), platform.flush()]);
    expect(urls().filter((url) => url.startsWith('POST'))).toHaveLength(count);
  }
  expect([told(), model.hasPendingChanges('later')]).toEqual([['No order 1'], false]);
  // After the shift, order 2 is at index 0. One row is left in the list: the item that had been
  // read before, without the new one.
  expect([store.orders[0]!.Note, list.getItems().length]).toEqual(['typed', 1]);
  list.destroy();
  other.destroy();
});

// Messages in forms that cannot be used: a header that is an object, a list with null or no JSON
// at all, and a body whose `Messages` holds null or is a plain string. The creation itself
// succeeded, and trouble with the messages must not turn it into a failure, or the row could be
// sent twice.
it.each([
  { header: '{"message":"Saved"}' },
  { header: '[null]' },
  { header: 'Saved' },
  { Messages: [null] },
  { Messages: 'Saved' },
])('a new row that the service has taken is saved, though it tells %j', async (told) => {
  vi.spyOn(Log, 'warning').mockImplementation(() => {});
  const { model, store } = open();
  // `told` is the row of the table here and hides the helper of that name, which is why the test
  // ends with all(). The header is split off; whatever else the row has goes into the body.
  const { header, ...members } = told;
  // Taken before the spy is put in place, so the replacement can call the real method without
  // calling itself.
  const { respond } = store;
  vi.spyOn(store, 'respond').mockImplementation((request) => {
    const { json, ...answer } = respond(request);
    const headers = header && { headers: { 'kaw-messages': header } };
    return { ...answer, ...headers, json: { ...(json as object), ...members } };
  });
  const row = (model.bindList('/Orders') as ODataListBinding).create({ ID: '3' }, true);
  await platform.flush();
  expect([row.isTransient(), model.hasPendingChanges(), all()]).toEqual([false, false, []]);
});

it('a field of a new row is marked until the row is accepted', async () => {
  const { model, failures } = open();
  const items = { path: '/Orders', template: new Input({ value: '{Note}' }) };
  const list = new VBox({ models: model, items });
  await platform.flush();
  // One refusal more than correct() needs, because the creation of the row is refused first. Each
  // later change to the field then tries to create the row again.
  failures.push(noNote, noNote, noNote);
  (list.getBinding('items') as ODataListBinding).create();
  await platform.flush();
  await correct(list.getItems()[0] as Input);
  list.destroy();
});

it('a parameter is marked until the action runs', async () => {
  const { model, operations } = open();
  // Two refusals for the two bad values. When they are used up, shift() yields undefined and the
  // action answers with an entity.
  const answers = [noComment, noComment];
  operations.Approve = () => answers.shift() ?? { json: { ID: '1' } };
  const action = model.bindContext("/Orders('1')/example.Approve(...)") as ODataContextBinding;
  const field = new Input({ models: model, value: '{Comment}' });
  field.setBindingContext(action.getParameterContext());
  await platform.flush();
  // Setting a parameter does not call the service, so the action is invoked after each value. A
  // refused call rejects, which is expected here and ignored.
  await correct(field, () => action.invoke().catch(() => {}));
  field.destroy();
});

it('a field is marked also where only the details of the refusal name it, and give no severity', async () => {
  const { model, failures } = open();
  const field = new Input({ models: model, value: '{Note}' }).placeAt('content');
  field.bindObject({ path: "/Orders('1')" });
  await platform.flush();
  // The outer error names no target, only the detail does, and it has no severity. The field must
  // take the detail's text, "Too long", and count it as an error.
  failures.push(
    refuse({ message: 'Not saved', details: [{ message: 'Too long', target: 'Note' }] }),
  );
  field.focus();
  type('bad');
  key('ENTER');
  await platform.flush();
  expect([field.getValueState(), field.getValueStateText()]).toEqual(['Error', 'Too long']);
  field.destroy();
});

it('what a service calls the place of a failure runs nothing that the application has loaded', async () => {
  const pay = vi.fn();
  kaw.ui.define('my/bank', [], { pay });
  // The module has to be loaded for the test to mean anything: only then could a lookup of
  // my.bank.pay find a function to call.
  kaw.ui.requireSync('my/bank');
  const { model, failures } = open();
  // The part after @@ has the form of a function call in a path. In a target it must be treated as
  // mere text, while the message itself is still told.
  failures.push(refuse({ message: 'No', target: 'Note@@my.bank.pay(a=1)' }));
  const list = new List({
    models: model,
    items: { path: '/Orders', template: new StandardListItem() },
  });
  await platform.flush();
  expect(told()).toEqual(['No']);
  expect(pay).not.toHaveBeenCalled();
  list.destroy();
});

it('an error without a text is told by its state', async () => {
  const { model, failures } = open();
  const field = new Input({ models: model, value: '{Note}' });
  field.bindObject({ path: "/Orders('1')" });
  await platform.flush();
  // Neither the error nor its detail has a `message`. Both are told nevertheless, each with a text
  // made from the status, so two messages are expected.
  failures.push(refuse({ code: 'E1', target: 'Note', details: [{ code: 'E2' }] }));
  field.setValue('bad');
  await platform.flush();
  expect(told()).toEqual([
    expect.stringMatching(/^Communication error: 400/),
    expect.stringMatching(/^Communication error: 400/),
  ]);
  field.destroy();
});

it('an answer that was cut off is told as such', async () => {
  const { model } = open();
  // Bound to the network before the spy replaces the method, so the replacement can pass requests
  // on without calling itself.
  const send = platform.network.send.bind(platform.network);
  vi.spyOn(platform.network, 'send').mockImplementation(async (request) => {
    const answer = await send(request);
    const isBatch = request.url.endsWith('$batch');
    // Keeps the first half of a batch answer and leaves other answers whole. slice drops
    // fractions, so a body of 101 characters keeps 50.
    return isBatch ? { ...answer, body: answer.body.slice(0, answer.body.length / 2) } : answer;
  });
  const fields = [1, 2].map((id) => {
    const field = new Input({ models: model, value: '{Note}' });
    field.bindObject({ path: `/Orders('${id}')` });
    return field;
  });
  await platform.flush();
  expect(told()).toContain('The answer of the service was cut off');
  for (const field of fields) {
    field.destroy();
  }
});

it('a list can be read again after its service had nothing to say of a row', async () => {
  const { model, store, failures } = open();
  const template = new Input({ value: '{Note}' });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  await platform.flush();
  const notes = () => list.getItems().map((field) => (field as Input).getValue());

  // as services do where others have deleted the entity
  failures.push({ status: 204 });
  // Asks for the whole entity of the first row again and gets an answer without content. The
  // expectation is attached before the flush so that the rejection has a handler when it comes.
  const reading = (list.getItems()[0].getBindingContext() as Context).requestSideEffects(['']);
  await Promise.all([
    expect(reading).rejects.toThrow("no entity for Orders('1')"),
    platform.flush(),
  ]);
  // The failed read leaves the rows as they were. What follows shows that it does not block the
  // list either: the refresh finds order 1 gone and keeps only "Note 2".
  expect(notes()).toEqual(['Note 1', 'Note 2']);

  store.orders.shift();
  list.getBinding('items')!.refresh();
  await platform.flush();
  expect(notes()).toEqual(['Note 2']);
  list.destroy();
});

it('a form whose entity is deleted is empty, whatever the page around it shows', async () => {
  const { model, urls } = open();
  const items = { path: 'Items', template: new StandardListItem({ title: '{Text}' }) };
  const field = new Input({ value: '{Note}' });
  const form = new VBox({ items: [field, new List({ items })] });
  const page = new VBox({ models: model, items: [form] }).placeAt('content');
  const [row] = await model.bindList('/Orders').requestContexts();
  // The page and the form inside it both stand on order 1, but the form has a binding of its own.
  // When its entity is deleted, the form must not fall back on the context of the page, which
  // would fill the field again.
  page.setBindingContext(row);
  form.bindObject({ path: "/Orders('1')" });
  await platform.flush();
  // Forgets the requests for opening the page. Afterwards only the DELETE may appear; a request
  // for the items would mean that the form went on reading below a deleted order.
  urls();

  await (form.getBindingContext() as Context).delete();
  await platform.flush();
  expect([field.getValue(), urls(), told()]).toEqual(['', ["DELETE Orders('1')"], []]);
  page.destroy();
});

it.each(['refused', 'taken back', 'taken back at once'])(
  'a row and a form are filled again when the deletion of their entity is %s',
  async (how) => {
    const { model, failures } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
    const list = new VBox({
      models: model,
      items: { path: '/Orders', template: new Input({ value: '{Note}' }) },
    }).placeAt('content');
    await platform.flush();
    // Looks up the first row each time, since the row at the top changes: order 2 moves up while
    // order 1 is to be deleted, and order 1 returns to its place afterwards.
    const row = () => list.getItems()[0] as Input;
    const context = row().getBindingContext() as Context;
    const field = new Input({ models: model, value: '{Note}' });
    field.setBindingContext(context);
    context.delete().catch(() => {});
    // In the third case the deletion is taken back before the page has had time to react to it, so
    // the state in between is not checked there.
    if (how !== 'taken back at once') {
      await platform.flush();
      expect([row().getValue(), field.getValue()]).toEqual(['Note 2', '']);
    }

    if (how === 'refused') {
      failures.push(400);
      await model.submitBatch('later');
    } else {
      model.resetChanges('later');
    }
    await platform.flush();
    expect([row().getValue(), field.getValue()]).toEqual(['Note 1', 'Note 1']);
    list.destroy();
    field.destroy();
  },
);

it('a row that is added below a new entity while this is being saved is saved next', async () => {
  // Three courses for the first save: it succeeds; it is refused; or it succeeds and the text is
  // typed only when the next request for the orders arrives. The outcome must be the same in all
  // of them.
  for (const [isRefused, isSlow] of [
    [false, false],
    [true, false],
    [false, true],
  ]) {
    const { model, store, operations } = openOrders(1, {
      autoExpandSelect: true,
      updateGroupId: 'later',
    });
    const template = new Input({ value: '{Text}' });
    const list = new VBox({ items: { path: 'Items', template } });
    const page = new VBox({ models: model, items: [list] }).placeAt('content');
    const shown = () => list.getItems().map((row) => (row as Input).getValue());
    const orders = model.bindList('/Orders');
    await orders.requestContexts();
    page.setBindingContext(orders.create({ Note: 'New' }));
    await platform.flush();

    const enter = () => (list.getItems()[0] as Input).setValue('Late');
    // Both handlers remove themselves before doing anything else, so each acts on a single request
    // and later ones get the usual answer.
    const readOrder = (request: ServiceRequest) => {
      delete operations.Orders;
      enter();
      return store.respond(request);
    };
    // Runs while the new order is on its way to the service. The item is created at this moment
    // and therefore cannot be part of what was sent; it must not be taken as saved along with its
    // order.
    operations.Orders = (request) => {
      delete operations.Orders;
      (list.getBinding('items') as ODataListBinding).create({ Text: '' });
      if (isSlow) {
        operations.Orders = readOrder;
      } else {
        enter();
      }
      return isRefused ? refuse({ message: 'Not yet' }) : store.respond(request);
    };
    await model.submitBatch('later');
    await platform.flush();
    expect([shown(), model.hasPendingChanges()]).toEqual([['Late'], true]);

    await model.submitBatch('later');
    await platform.flush();
    // The order made here is at index 1, after the one that openOrders provided. Its single item
    // shows that "Late" was stored exactly once.
    expect(store.orders[1]!.Items).toMatchObject([{ Text: 'Late' }]);
    expect([shown(), model.hasPendingChanges(), told()]).toEqual([['Late'], false, []]);
    page.destroy();
  }
});

it('a list whose rows ask for choices tells nothing when it opens with the page', async () => {
  const network = new HeldNetwork(() => 0);
  const { model } = open();
  // Each row of the list brings its own select, which reads /Customers while the rows themselves
  // are still being loaded.
  const choices = new Select({
    selectedKey: '{Place}',
    items: {
      path: '/Customers',
      parameters: { $select: 'City' },
      template: new Item({ key: '{ID}' }),
    },
  });
  const list = new List({
    models: model,
    items: { path: 'Items', template: new CustomListItem({ content: choices }) },
  });
  list.placeAt('content').bindObject("/Orders('1')");
  await network.finish();
  expect([list.getItems().length, told()]).toEqual([1, []]);
  list.destroy();
});

it('a select whose choices are there before the form has been read changes and tells nothing', async () => {
  const network = new HeldNetwork(() => 0);
  const { model, store } = open();
  const template = new Item({ key: '{json>key}', text: '{json>key}' });
  // The model under the key `undefined` serves paths without a prefix, such as {Currency}. The
  // choices come from the JSON model and are present at once, long before the order has been read.
  const select = new Select({
    models: { undefined: model, json: new JSONModel([{ key: 'USD' }, { key: 'EUR' }]) },
    selectedKey: '{Currency}',
    items: { path: 'json>/', template },
  });
  select.bindObject({ path: "/Orders('1')" });
  select.placeAt('content');
  await network.finish();
  // USD is the first choice and EUR the currency of the order. A select that settled on its first
  // choice while the key was still unknown would show USD and write it to the order.
  expect([select.getSelectedKey(), store.orders[0]!.Currency, told()]).toEqual(['EUR', 'EUR', []]);
  select.destroy();
});

// The same two bindings in both orders, because settings are applied in the order in which they
// are written.
it.each([
  { selectedKey: '{Currency}', value: '{Note}' },
  { value: '{Note}', selectedKey: '{Currency}' },
])(
  'a field for a key and its text, bound as %o, changes neither when it shows them',
  async (bindings) => {
    const { model, urls } = openOrders(3, { autoExpandSelect: true });
    const suggestionItems = [new Item({ key: 'EUR', text: 'Euro' })];
    const field = new Input({ models: model, showSuggestion: true, suggestionItems, ...bindings });
    const shown: string[] = [];
    for (const id of [1, 2, 1]) {
      field.bindObject({ path: `/Orders('${id}')` });
      await platform.flush();
      shown.push(field.getValue());
    }
    // The key EUR belongs to a suggestion with the text "Euro". If the key set the text, the field
    // would show "Euro" and send it as a change of the note. Order 1 is shown twice to see that
    // leaving it changed nothing.
    expect(shown).toEqual(['Note 1', 'Note 2', 'Note 1']);
    expect(urls().filter((url) => !url.startsWith('GET'))).toEqual([]);
    field.destroy();
  },
);

it('what is typed into a field before its value has come is saved', async () => {
  const network = new HeldNetwork(() => 0);
  const { model, store } = open();
  const field = new Input({ models: model, value: '{Note}' });
  field.bindObject({ path: "/Orders('1')" });
  // Stops short of the answer that holds the note, so the text is typed into a field that is still
  // empty. The value that arrives later must not overwrite it.
  await network.letThrough(3);
  field.setValue('typed');
  await network.finish();
  expect([field.getValue(), store.orders[0]!.Note, told()]).toEqual(['typed', 'typed', []]);
  field.destroy();
});

it.each([
  ['when it is opened', 0],
  ['when it is opened, nor when it is read again', 1],
])(
  'what is typed into a form that could not be read %s is saved once it can',
  async (_when, reads) => {
    const { model, store, failures } = openOrders(1, {
      autoExpandSelect: true,
      updateGroupId: 'later',
    });
    const [amount, note] = ['Amount', 'Note'].map((name) => new Input({ value: `{${name}}` }));
    const form = new VBox({ models: model, items: [amount!, note!] });
    const shown = () => [amount!.getValue(), note!.getValue()];
    const save = async () => {
      // Both outcomes are turned into words at once. The handler for a failure is thus in place
      // before the flush, during which the promise may reject.
      const saved = model.submitBatch('later').then(
        () => 'saved',
        () => 'failed',
      );
      await platform.flush();
      return saved;
    };
    // Enough failures to last through the first save: three, and a fourth for the refresh where
    // there is one. The second save is the first to find the service working.
    failures.push(...Array(reads).fill(500), 500, 500, 500);
    form.bindObject("/Orders('1')");
    await platform.flush();
    if (reads) {
      form.getObjectBinding()!.refresh();
      await platform.flush();
    }

    amount!.setValue('1,234.5');
    await platform.flush();
    // "1,234.5" is formatted as "1,234.50" although the record has never been read. The note stays
    // empty, as its value is still unknown.
    expect([shown(), told(), model.hasPendingChanges()]).toEqual([
      ['1,234.50', ''],
      ['Refused'],
      true,
    ]);
    expect([await save(), shown(), model.hasPendingChanges('later')]).toEqual([
      'failed',
      ['1,234.50', ''],
      true,
    ]);

    // Now the record can be read, the change is applied to it and the note appears. The service
    // gets the plain "1234.5" without the separator.
    expect([await save(), shown(), store.orders[0]!.Amount]).toEqual([
      'saved',
      ['1,234.50', 'Note 1'],
      '1234.5',
    ]);
    expect([told(), model.hasPendingChanges()]).toEqual([[], false]);
    form.destroy();
  },
);

it.each<[string, (model: ODataModel, field: Input) => unknown]>([
  ['while it is in view', (model) => model.resetChanges('later')],
  [
    'when another record is shown',
    async (model, field) => {
      field.bindObject("/Orders('2')");
      await platform.flush();
      model.resetChanges('later');
    },
  ],
])('what is typed into a field that could not be read can be taken back %s', async (_when, act) => {
  const { model, failures } = openOrders(2, { autoExpandSelect: true, updateGroupId: 'later' });
  const field = new Input({ models: model, value: '{Note}' });
  failures.push(500, 500, 500);
  field.bindObject("/Orders('1')");
  await platform.flush();
  field.setValue('typed');
  await platform.flush();
  expect([field.getValue(), model.hasPendingChanges()]).toEqual(['typed', true]);
  await act(model, field);
  await platform.flush();
  // What the field shows in the end depends on the record in view, so the test only makes sure
  // that the typed text is gone.
  expect([field.getValue() === 'typed', model.hasPendingChanges()]).toEqual([false, false]);
  field.destroy();
});

it.each([true, false])(
  'what is typed into a form whose record is gone holds back no other change, in view: %s',
  async (isInView) => {
    const { model, store, failures } = openOrders(2, { updateGroupId: 'later' });
    const field = new Input({ models: model, value: '{Note}' });
    failures.push(500, 500, 500);
    field.bindObject("/Orders('1')");
    await platform.flush();
    field.setValue('typed');
    await platform.flush();
    store.orders.shift();
    // Drops whatever failures are left. From here on the service truthfully answers that order 1
    // does not exist, instead of failing with 500.
    failures.length = 0;
    if (!isInView) {
      field.bindObject("/Orders('2')");
      await platform.flush();
    }

    const save = () => Promise.all([model.submitBatch('later'), platform.flush()]);
    // This save is the one that tells: it rejects because the record cannot be read, and gives the
    // change up at the same time. The next save has nothing left of it and must go through.
    await expect(save()).rejects.toThrow('could not be read');
    expect([field.getValue(), model.hasPendingChanges()]).toEqual([
      isInView ? '' : 'Note 2',
      false,
    ]);
    await save();
    field.destroy();
  },
);

it.each(['later', '$auto'])(
  'what is typed into a form that could not be read waits for its record in group %s',
  async (updateGroupId) => {
    const { model, store, failures } = openOrders(2, { autoExpandSelect: true, updateGroupId });
    const open = () => new Input({ models: model, value: '{Note}' }).placeAt('content');
    // Reassigned further down. The helpers read the variable at each call, so they work on the new
    // field after that.
    let field = open();
    const show = async (id: string) => {
      field.bindObject(`/Orders('${id}')`);
      await platform.flush();
      return [field.getValue(), model.hasPendingChanges()];
    };
    // Opens a record while the service fails and types without ENTER, so the text is still only in
    // the field when the test moves on. The rest of the queue is emptied so that later reads
    // succeed.
    const typeInVain = async (id: string, text: string) => {
      failures.push(500, 500, 500);
      await show(id);
      field.focus();
      type(text);
      failures.length = 0;
    };
    const save = () => Promise.all([model.submitBatch(updateGroupId), platform.flush()]);
    // With "later" a change stays pending until the save. With "$auto" it is sent without one, so
    // nothing is pending once a record has been shown.
    const isWaiting = updateGroupId === 'later';

    await typeInVain('1', 'typed');
    expect(await show('2')).toEqual(['Note 2', isWaiting]);
    expect(await show('1')).toEqual(['typed', isWaiting]);
    await save();
    await typeInVain('2', 'typed, too');
    // Leaving the field hands its text to the model. The field is then destroyed, and a new one
    // must still find the text, which therefore has to be kept with the record and not with the
    // control.
    (document.activeElement as HTMLElement).blur();
    await platform.flush();
    field.destroy();
    field = open();
    expect(await show('1')).toEqual(['typed', isWaiting]);
    expect(await show('2')).toEqual(['typed, too', isWaiting]);
    await save();
    expect(store.orders.map(({ Note }) => Note)).toEqual(['typed', 'typed, too']);
    expect(await show('2')).toEqual(['typed, too', false]);
    field.destroy();
  },
);

it('the log tells why a list does not grow where the service always answers with its first rows', async () => {
  const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
  const { model, store } = openOrders(4);
  const { respond } = store;
  // A service that ignores the position it is asked for: $skip is cut from the address, so a
  // request for rows 2 and 3 is answered with rows 0 and 1 again.
  vi.spyOn(store, 'respond').mockImplementation((request) =>
    respond({ ...request, url: request.url.replace(/\$skip=\d+/, '') }),
  );
  const list = model.bindList('/Orders');
  await Promise.all([list.requestContexts(0, 2), platform.flush()]);
  expect(warning).not.toHaveBeenCalled();
  await Promise.all([list.requestContexts(2, 2), platform.flush()]);
  // The first window is correct and gives no cause for a warning. The second repeats rows that are
  // known already, and one argument of the warning must be "Orders".
  expect(warning.mock.calls[0]).toContain('Orders');
});

it.each([
  ['is there once it can', 0, ['Added', 'Item of 1'], []],
  ['leaves with a message while that fails', 500, [], ['Refused']],
])(
  'a row that is added below a record that could not be read %s',
  async (_, status, rows, messages) => {
    const { model, failures } = openOrders(1, { autoExpandSelect: true, updateGroupId: 'later' });
    const template = new Input({ value: '{Text}' });
    const list = new VBox({ models: model, items: { path: 'Items', template } });
    list.placeAt('content');
    // The first entry fails the opening of the list. The second meets the read that follows the
    // new row: 0 lets it pass, 500 refuses it again.
    failures.push(500, status);
    list.bindObject("/Orders('1')");
    await platform.flush();
    expect(told()).toEqual(['Refused']);

    (list.getBinding('items') as ODataListBinding).create({ Text: 'Added' });
    await platform.flush();
    const shown = list.getItems().map((row) => (row as Input).getValue());
    // When the read succeeds, the new row stands above the one from the service. When it fails,
    // the new row goes as well, and the message says why.
    expect([shown, told()]).toEqual([rows, messages]);
    list.destroy();
  },
);

it('a page that gives each table an empty last line does not ask for ever for a record that could not be read', async () => {
  const { model, failures, service } = openOrders(1, { autoExpandSelect: true });
  const template = new Input({ value: '{Text}' });
  const list = new VBox({ models: model, items: { path: 'Items', template } });
  failures.push(500);
  list.bindObject("/Orders('1')");
  await platform.flush();

  // The call has to throw at once instead of starting another read. A page that adds such a line
  // whenever a read ends would otherwise cause a failing request, add a line again, and so on
  // without end.
  const addLine = () => (list.getBinding('items') as ODataListBinding).create({}, true, true, true);
  expect(addLine).toThrow();
  await platform.flush();
  expect(service.requests).toHaveLength(1);
  list.destroy();
});

it('a list that is answered with nothing has no rows', async () => {
  const { model, operations } = openOrders(1);
  // Status 204 comes without a body. That counts as an empty list and is no failure.
  operations.Orders = () => ({ status: 204 });
  expect(await model.bindList('/Orders').requestContexts()).toEqual([]);
});

it('a page goes on reading after somebody was typing into a new part of a record that others have deleted', async () => {
  const { model, store } = openOrders(2, { autoExpandSelect: true });
  const template = new Text({ text: '{Note}' });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  const item = new Input({ value: '{Text}' });
  const parts = new VBox({ models: model, items: { path: 'Items', template: item } });
  parts.placeAt('content');
  await platform.flush();
  const rows = list.getBinding('items') as ODataListBinding;
  store.orders.shift();
  // The order is already gone from the service but still in the rows of the list, so the parts
  // hang on a record whose items can be neither read nor added to.
  parts.setBindingContext(rows.getCurrentContexts()[0]);
  await platform.flush();

  const saved = (parts.getBinding('items') as ODataListBinding).create({ Text: '' }).created()!;
  saved.catch(() => {});
  // Waits for one timer only and not for a full flush, so the typing starts before everything
  // about the new row has been settled.
  await new Promise((resolve) => setTimeout(resolve));
  parts.getItems()[0]!.focus();
  type('typed');
  await platform.flush();
  rows.refresh();
  await platform.flush();
  // The row that could not be saved must not stand in the way of the refresh: the list is read
  // again and shows only the order that is left.
  expect(list.getItems().map((row) => (row as Text).getText())).toEqual(['Note 2']);
  list.destroy();
  parts.destroy();
});
