/** What an operation answers, as controls show it and as it takes its place among the other entities. */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { List } from '../../../../../../src/kaw/m/List.ts';
import { StandardListItem } from '../../../../../../src/kaw/m/StandardListItem.ts';
import { Text } from '../../../../../../src/kaw/m/Text.ts';
import { VBox } from '../../../../../../src/kaw/m/VBox.ts';
import Messaging from '../../../../../../src/kaw/ui/core/Messaging.ts';
import type { Message } from '../../../../../../src/kaw/ui/core/message/Message.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import { Sorter } from '../../../../../../src/kaw/ui/model/Sorter.ts';
import type { EntityStore, Row } from '../../../../../support/EntityStore.ts';
import { type } from '../../../../../support/gestures.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import { ODataService } from '../../../../../support/ODataService.ts';
import { METADATA_WITH_ITEMS, openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';

/**
 * Waits for the work and the flush together. To await the work first would hang where its answer
 * comes only through the flush. If the work fails, its error comes out here.
 */
async function finish<T>(work: PromiseLike<T>): Promise<T> {
  const [result] = await Promise.all([work, platform.flush()]);
  return result;
}

it('has what the list of its entity shows, and whoever shows more gets it later', async () => {
  const { model, operations, urls } = openOrders(2, { autoExpandSelect: true });
  // The list knows nothing but Note, and $$inheritExpandSelect below hands just this selection on
  // to the action. The key is added, hence $select=ID,Note in the request.
  const list = model.bindList('/Orders', null, [], [], { $select: 'Note' });
  const [row] = await finish(list.requestContexts(0, 1));
  // The answer says "done", but the store keeps "Note 1". That tells later on whether a text came
  // from the answer or was read from the service.
  operations.Approve = () => ({ json: { '@odata.etag': 'W/"1"', ID: '1', Note: 'done' } });
  const call = model.bindContext('example.Approve(...)', row, { $$inheritExpandSelect: true });
  const answer = await finish(call.invoke());
  expect(urls().at(-1)).toBe("POST Orders('1')/example.Approve?$select=ID,Note");

  // Currency, the city and the items are not part of the answer, so the controls make the model
  // read them after it.
  const text = new Text({ text: '{Note} {Currency} {Customer/City}' });
  const items = new List({
    items: { path: 'Items', template: new StandardListItem({ title: '{Text}' }) },
  });
  const details = new VBox({ models: model, items: [text, items] }).placeAt('content');
  details.setBindingContext(answer);
  await platform.flush();
  // What is read later must not overwrite what the answer said: Note is still "done" beside the
  // values that have just come.
  expect([text.getText(), items.getItems().length]).toEqual(['done EUR Town 0', 1]);
  await finish(answer!.requestRefresh());
  // The refresh reads the entity from the store, which the action never changed, so "Note 1" is
  // back. It has to bring the late properties and the items, too.
  expect([text.getText(), items.getItems().length]).toEqual(['Note 1 EUR Town 0', 1]);

  details.destroy();
  list.destroy();
  call.destroy();
  // Bindings that were made on the way, such as the one for the items, have to be gone with their
  // controls.
  expect(model.getAllBindings()).toEqual([]);
});

// The same attempt is made twice on the same row, so the second has to find and remove the message
// that the first has left.
it.each([
  ['a call', (row: Context) => row.oModel.bindContext('example.Approve(...)', row).invoke()],
  ['a deletion', (row: Context) => row.delete()],
] as [string, (row: Context) => Promise<unknown>][])(
  'the error of %s on a broken link goes once the next try has succeeded',
  async (_, attempt) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, operations } = openOrders(2);
    operations.Approve = () => ({ status: 204 });
    const list = model.bindList('/Orders');
    const [row] = await finish(list.requestContexts(0, 1));
    // As long as this stands, nothing reaches the service: the send itself is rejected, which is
    // not the same as an answer with an error status.
    const lost = vi
      .spyOn(platform.network, 'send')
      .mockRejectedValue(new Error('The line is dead'));
    await expect(finish(attempt(row!))).rejects.toThrow();
    expect(Messaging.getMessageModel().getData()).toHaveLength(1);

    lost.mockRestore();
    await finish(attempt(row!));
    expect(Messaging.getMessageModel().getData()).toEqual([]);
    list.destroy();
  },
);

it('what was refused stays told when the same is done with other parameters', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, operations } = openOrders(0);
  // The parameters of this function are in its URL. From one that ends in XAU') the slice takes
  // the last five characters without the last two, which gives "XAU".
  operations.Convert = ({ url }) =>
    url.includes("'EUR'")
      ? { json: { value: '2' } }
      : { status: 400, json: { error: { code: '1', message: `No rate: ${url.slice(-5, -2)}` } } };
  // A binding of its own for each currency: the messages have to be kept apart by the parameters
  // of the call, though the operation is the same.
  const convert = (currency: string) =>
    model.bindContext('/Convert(...)').setParameter('Amount', '2').setParameter('To', currency);

  for (const currency of ['XAU', 'XTS', 'EUR']) {
    // The refusals are expected and swallowed here, so that the loop goes on to the currency that
    // succeeds.
    await finish(
      convert(currency)
        .invoke()
        .catch(() => {}),
    );
  }
  const messages: Message[] = Messaging.getMessageModel().getData();
  // The success for EUR comes last and must leave the two earlier messages alone, as it says
  // nothing about XAU or XTS.
  expect(messages.map((message) => message.getMessage())).toEqual(['No rate: XAU', 'No rate: XTS']);
});

it('can be a list of entities, whose values are shown as their types say', async () => {
  const { failures, model, operations, store } = openOrders(2, { autoExpandSelect: true });
  // A clone, so that what the model does with its answer cannot change the orders in the store.
  operations.Latest = () => ({ json: { value: structuredClone(store.orders) } });
  const template = new Text({ text: '{Note} {Created}' });
  const list = new VBox({ models: model, items: { path: 'value', template } });
  const call = model.bindContext('/Latest(...)');
  // The list is bound before the operation has been called. It stays without rows until the call
  // brings the collection under "value".
  list.setBindingContext(call.getBoundContext()!);
  await finish(call.invoke());
  const texts = () => list.getItems().map((item) => (item as Text).getText());
  expect(texts()).toEqual(['Note 1 Jan 1, 2024', 'Note 2 Jan 2, 2024']);

  // who reads an answer after that would take it for the one to the last question
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  // The next request fails with this status. The rows of the first answer then have to go, and the
  // call after that brings them back.
  failures.push(500);
  await expect(finish(call.invoke())).rejects.toThrow('Refused');
  expect(texts()).toEqual([]);
  await finish(call.invoke());
  expect(texts()).toHaveLength(2);
  list.destroy();
  call.destroy();
});

it('keeps what is selected in its list with the same entity when the next call gives others, too', async () => {
  const { model, operations, store } = openOrders(2);
  operations.Latest = () => ({ json: { value: structuredClone(store.orders) } });
  const template = new StandardListItem({ title: '{Note}' });
  const list = new List({ models: model, mode: 'MultiSelect', items: { path: 'value', template } });
  const call = model.bindContext('/Latest(...)');
  list.setBindingContext(call.getBoundContext()!);
  await finish(call.invoke());
  // Selects the item at index 0, which shows the order with the ID 1.
  list.getItems()[0]!.setSelected(true);

  // The new order comes first, so the selected one moves from index 0 to 1. A selection that
  // stayed with the place would now be on "new".
  store.orders.unshift({ ID: '0', Note: 'new' });
  await finish(call.invoke());
  const selected = list.getSelectedItems().map((row) => (row as StandardListItem).getTitle());
  expect([list.getItems().length, selected]).toEqual([3, ['Note 1']]);
  list.destroy();
  call.destroy();
});

/** A list, and the first of its orders in a form. The action changes that one. */
async function showOrders(rowText: string) {
  const { model, operations, store } = openOrders(2, { autoExpandSelect: true });
  const template = new Text({ text: rowText });
  // The list and the form read the same order through bindings of their own, so an answer that
  // reaches one of them does not reach the other by itself.
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  const form = new Text({ models: model, text: '{Note}' }).bindObject("/Orders('1')");
  await platform.flush();
  const [order] = store.orders;
  // Changes the order in the store and gives it a new etag before a copy of it is answered, so a
  // client that still holds the former etag is out of date.
  operations.Approve = () => {
    order!.Note = 'done';
    store.touch(order!);
    return { json: structuredClone(order) };
  };
  return { model, list, form, order };
}

it('stays in view when a list that was asked for before the call comes after it', async () => {
  const { model, list, form, order } = await showOrders('{Note} {Code}');
  let isLast = false;
  // The function turns the number of waiting requests into a position: 0 is the first, below - 1
  // the last. It looks at isLast each time it is called, so the test can turn the order round
  // midway.
  const network = new HeldNetwork((below) => (isLast ? below - 1 : 0));
  const row = list.getItems()[0]!.getBindingContext() as Context;
  // This read is asked for first and therefore knows nothing of the action. Its answer is to come
  // after that of the call.
  list.getBinding('items')!.refresh();
  await network.letThrough(1);
  isLast = true;
  // Not awaited, as the answer is held back and waiting for it here would block the test.
  model.bindContext('example.Approve(...)', row).invoke();
  await network.letThrough(2);
  isLast = false;
  await network.finish();
  // "done " ends in a blank because Code has no value. An old list that won would show "Note 1"
  // instead.
  expect([(list.getItems()[0] as Text).getText(), form.getText()]).toEqual(['done ', 'done']);
  // The etag has to be the new one, too, or the next change of the row would be refused.
  expect(row.getProperty('@odata.etag')).toBe(order!['@odata.etag']);
  list.destroy();
  form.destroy();
  vi.restoreAllMocks();
});

// Whichever of the two is sent second starts while the first is still unanswered, and has to go
// out with the etag that the first brings about.
it.each([false, true])(
  'comes, as does a change of the entity, while the other is on its way; the call first: %s',
  async (isCallFirst) => {
    // With the group "later" the change waits for submitBatch, while the call goes out through
    // $auto.
    const { model, operations, store } = openOrders(1, { updateGroupId: 'later' });
    const [row] = await finish(model.bindList('/Orders').requestContexts(0, 1));
    const [order] = store.orders;
    operations.Approve = ({ headers }) => {
      // The service refuses a call with an old etag, so a call that did not wait for the change
      // would fail.
      if (headers['if-match'] !== order!['@odata.etag']) {
        return { status: 412 };
      }
      order!.Code = 'DONE';
      store.touch(order!);
      return { json: structuredClone(order) };
    };
    const network = new HeldNetwork(() => 0);
    // Functions, not promises: nothing is sent before the step is called, which leaves the order
    // to isCallFirst.
    const steps = [
      () => Promise.all([row!.setProperty('Note', 'changed'), model.submitBatch('later')]),
      () => model.bindContext('example.Approve(...)', row).invoke('$auto'),
    ];
    const [first, second] = isCallFirst ? steps.reverse() : steps;
    const done = [first!()];
    await network.letThrough(1);
    done.push(second!());
    await network.finish();
    await Promise.all(done);
    // Both sides are compared. The store shows that neither change was refused, the row that
    // neither answer has wiped out what the other brought.
    expect(order).toMatchObject({ Note: 'changed', Code: 'DONE' });
    expect(row!.getObject()).toMatchObject({ Note: 'changed', Code: 'DONE' });
    vi.restoreAllMocks();
  },
);

it('reaches the list when the user has gone on before it comes', async () => {
  const { model, list, form } = await showOrders('{Note}');
  const network = new HeldNetwork(() => 0);
  // The call belongs to the context of the form, not to the row of the list that shows the same
  // order.
  model.bindContext('example.Approve(...)', form.getBindingContext() as Context).invoke();
  await network.letThrough(1);
  // The form lets go of the first order while the answer is on its way. The answer still has to
  // reach the list, but not the form, which shows the second order now.
  form.bindObject("/Orders('2')");
  await network.finish();
  const notes = (list.getItems() as Text[]).map((row) => row.getText());
  expect([...notes, form.getText()]).toEqual(['done', 'Note 2', 'Note 2']);
  list.destroy();
  form.destroy();
  vi.restoreAllMocks();
});

it.each(['before', 'after'])(
  'is in view where the user goes on to another record and comes back %s it comes',
  async (moment) => {
    // $& puts the matched text back, so the new action is placed in front of the first one.
    // EntitySetPath="_it" says that what it returns is in the same set as the item it is called
    // for.
    const metadata = METADATA_WITH_ITEMS.replace(
      '<Action ',
      `<Action Name="Pack" IsBound="true" EntitySetPath="_it">
        <Parameter Name="_it" Type="example.Item"/><ReturnType Type="example.Item"/>
      </Action>$&`,
    );
    const { model, operations, store } = openOrders(2, { autoExpandSelect: true }, metadata);
    const template = new Text({ text: '{Text}' });
    const items = new VBox({ models: model, items: { path: 'Items', template } });
    const [order, other] = await finish(model.bindList('/Orders').requestContexts());
    items.setBindingContext(order!);
    await platform.flush();
    const [item] = store.orders[0]!.Items;
    // The item in the store is changed as well, so "packed" is right whether the view takes it
    // from the answer or reads it again.
    operations.Pack = () => {
      item.Text = 'packed';
      return { json: { ...item } };
    };

    const network = new HeldNetwork(() => 0);
    const row = items.getItems()[0]!.getBindingContext() as Context;
    model.bindContext('example.Pack(...)', row).invoke();
    await network.letThrough(1);
    // The items of the first order leave the view while the answer for one of them is outstanding.
    items.setBindingContext(other!);
    // For "after" the answer comes while the other record is shown; for "before" the first record
    // is back already when it comes.
    if (moment === 'after') {
      await network.finish();
    }
    items.setBindingContext(order!);
    await network.finish();
    expect(items.getItems().map((each) => (each as Text).getText())).toEqual(['packed']);
    items.destroy();
    vi.restoreAllMocks();
  },
);

it('shows after a conflict what somebody else has entered, and the next call is accepted', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, operations, store } = openOrders(1, { autoExpandSelect: true });
  const form = new Text({ models: model, text: '{Note}' }).bindObject("/Orders('1')");
  await platform.flush();
  const order = store.orders[0]!;
  operations.Approve = ({ headers }) =>
    headers['if-match'] === order['@odata.etag']
      ? { json: structuredClone(order) }
      : { status: 412, json: { error: { message: 'Changed by somebody else' } } };
  // Both handlers are attached before the flush, so a refusal is never without one. The result is
  // either "approved" or the message of the error.
  const approve = async () => {
    const action = model.bindContext('example.Approve(...)', form.getBindingContext() as Context);
    const called = action.invoke().then(
      () => 'approved',
      ({ message }) => message,
    );
    await platform.flush();
    return called;
  };
  // Somebody else's change: the store has a new text and a new etag, while the form still holds
  // the old ones.
  order.Note = 'hers';
  store.touch(order);
  // The refusal alone would leave the form with the old etag, and each further call would be
  // refused. Reading the record again brings "hers" and the etag that makes the second call pass.
  expect([await approve(), form.getText()]).toEqual(['Changed by somebody else', 'hers']);
  expect(await approve()).toBe('approved');
  form.destroy();
  vi.restoreAllMocks();
});

it('is shown where several fields of the entity are saved together with the call', async () => {
  // The changes of both fields and the call wait in one group and go out together with
  // submitBatch.
  const settings = { autoExpandSelect: true, updateGroupId: 'later' };
  const { model, operations, store } = openOrders(1, settings);
  const fields = ['{Note}', '{Currency}'].map((value) => new Input({ value }));
  const form = new VBox({ models: model, items: fields }).bindObject("/Orders('1')");
  await platform.flush();
  const [order] = store.orders;
  operations.Approve = () => {
    // Adds to what the store holds at that moment. "typed, approved" can only come about if the
    // change of the field is carried out before the action.
    order!.Note += ', approved';
    store.touch(order!);
    return { json: structuredClone(order) };
  };
  fields[0]!.setValue('typed');
  fields[1]!.setValue('USD');
  model.bindContext('example.Approve(...)', form.getBindingContext() as Context).invoke('later');
  await Promise.all([model.submitBatch('later'), platform.flush()]);
  expect(fields.map((field) => field.getValue())).toEqual(['typed, approved', 'USD']);
  form.destroy();
});

it('belongs to the latest call', async () => {
  const { model, operations } = openOrders(1);
  const [row] = await finish(model.bindList('/Orders').requestContexts(0, 1));
  // The comment becomes the key of the answer, so the path of the returned context tells which
  // call it belongs to.
  operations.Approve = ({ body }) => ({ json: { ID: body.Comment, Note: body.Comment } });
  const call = model.bindContext('example.Approve(...)', row);
  // One binding is called twice without waiting, with another parameter each time. Each request
  // has to carry the value that was set when it was called.
  const answers = ['first', 'second'].map((text) => call.setParameter('Comment', text).invoke());
  const [first, second] = await finish(Promise.all(answers));
  // The first call does not fail; it resolves with undefined, as the context for its answer would
  // be outdated at once by the second.
  expect([first, second!.getPath(), second!.getProperty('Note')]).toEqual([
    undefined,
    "/Orders('second')",
    'second',
  ]);
});

const ROOT = 'https://service.example/music/';
const KEY = `<Key><PropertyRef Name="ID"/></Key>
  <Property Name="ID" Type="Edm.String" Nullable="false"/>`;
/**
 * Songs and Singer are partners of each other. This lets the model ask with the call for the
 * singer of the returned song, and so build a path through the singer that it belongs to.
 */
const METADATA = `<edmx:Edmx Version="4.0" xmlns:edmx="http://docs.oasis-open.org/odata/ns/edmx">
  <edmx:DataServices>
    <Schema Namespace="example" xmlns="http://docs.oasis-open.org/odata/ns/edm">
      <EntityType Name="Singer">${KEY}
        <NavigationProperty Name="Songs" Type="Collection(example.Song)" Partner="Singer"/>
      </EntityType>
      <EntityType Name="Song">${KEY}
        <NavigationProperty Name="Singer" Type="example.Singer" Partner="Songs"/>
      </EntityType>
      <Action Name="Edit" IsBound="true" EntitySetPath="_it">
        <Parameter Name="_it" Type="example.Song"/>
        <ReturnType Type="example.Song"/>
      </Action>
      <EntityContainer Name="Container">
        <EntitySet Name="Singers" EntityType="example.Singer">
          <NavigationPropertyBinding Path="Songs" Target="Songs"/>
        </EntitySet>
        <EntitySet Name="Songs" EntityType="example.Song">
          <NavigationPropertyBinding Path="Singer" Target="Singers"/>
        </EntitySet>
      </EntityContainer>
    </Schema>
  </edmx:DataServices>
</edmx:Edmx>`;

it('is reached through the entity that it belongs to now', async () => {
  platform.network.answer(`${ROOT}$metadata`, { body: METADATA });
  // The song is called from singer A, but the answer says that it belongs to B.
  const draft = { ID: 'draft', Singer: { ID: 'B' } };
  const service = new ODataService(ROOT, ({ method }) => ({
    json: method === 'POST' ? draft : { value: [{ ID: '1' }, { ID: '2' }] },
  }));
  const model = new ODataModel({ serviceUrl: ROOT });
  vi.spyOn(model, 'reportError').mockImplementation(() => {});
  const singer = model.bindContext("/Singers('A')").getBoundContext();
  const songs = model.bindList('Songs', singer, [], [], { $$ownRequest: true });
  const [song, other] = await finish(songs.requestContexts(0, 2));
  const call = model.bindContext('example.Edit(...)', song);

  const answer = await finish(call.invoke());
  expect(answer!.getPath()).toBe("/Singers('B')/Songs('draft')");
  // The key of the singer is requested along with the answer; without it the path could only
  // repeat the singer A of the call.
  expect(service.requests.at(-1)!.url).toMatch('/example.Edit?$expand=Singer($select=ID)');

  // The last argument asks that the returned entity take the place of the song in its list. That
  // cannot be done while the answer belongs to B, as the list has the songs of A.
  const replace = () => finish(call.invoke('$auto', false, undefined, true));
  await expect(replace()).rejects.toThrow('Cannot replace due to changed key predicate');
  // The service answers with this very object, so the next call gets a song of A.
  draft.Singer.ID = 'A';
  const replacement = await replace();
  expect(replacement!.getPath()).toBe("/Singers('A')/Songs('draft')");
  // The replacement stands where the song was, and its neighbour is still the same context.
  expect(songs.getAllCurrentContexts()).toEqual([replacement, other]);
});

it.each(['$auto', 'later'])(
  'what is typed while a draft becomes active goes to the active record, and what was said of the draft leaves: %s',
  async (updateGroupId) => {
    const { model, store, operations } = openOrders(1, { autoExpandSelect: true, updateGroupId });
    const [draft] = store.orders as [Row];
    // The message targets the field Note of the draft, so it has to go when the draft is replaced,
    // not only when somebody reads its messages again.
    draft.Messages = [{ message: 'Too short', numericSeverity: 3, target: 'Note' }];
    operations.Approve = () => {
      // The answer is the order without its parts and its customer, and with no messages. The
      // store then holds nothing but this order, so a change sent to the draft would not arrive.
      const { Items, Customer, ...active }: Row = { ...draft, ID: 'active', Messages: [] };
      store.orders = [active];
      return { json: active };
    };
    const note = new Input({ value: '{Note}' });
    const form = new VBox({ models: model, items: [note] });
    const [context] = await finish(model.bindList('/Orders').requestContexts());
    form.setBindingContext(context);
    await finish(context!.requestObject('Messages'));
    // The message model is shared by all models, so only the messages of this one are counted.
    const messages = () =>
      Messaging.getMessageModel()
        .getData()
        .filter(({ processor }: Message) => processor === model);
    expect(messages()).toHaveLength(1);

    const network = new HeldNetwork(() => 0);
    const call = model.bindContext('example.Approve(...)', context);
    // The last argument makes the returned record take the place of the draft in the list.
    const active = call.invoke('$auto', false, undefined, true);
    await network.letThrough(1);
    // Typed between request and answer: the change is made on the draft, but has to be sent to the
    // record that replaces it.
    note.setValue('typed');
    await network.finish();
    form.setBindingContext(await active);
    // With the group "later" the change goes out only now; the form has been bound to the active
    // record before that.
    await Promise.all([model.submitBatch(updateGroupId), network.finish()]);
    expect([store.orders[0]!.Note, note.getValue(), messages()]).toEqual(['typed', 'typed', []]);
    form.destroy();
  },
);

it('a record can be edited again though the service has refused what was typed while its draft became active', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, store, operations } = openOrders(1, { autoExpandSelect: true });
  // Taken before the spy is put in its place, so that the mock can call the real method without
  // calling itself.
  const { respond } = store;
  vi.spyOn(store, 'respond').mockImplementation((request) =>
    request.method === 'PATCH' ? { status: 403 } : respond(request),
  );
  // Works in both directions: the order '1' becomes "active", and any other becomes "draft".
  operations.Approve = ({ url }) => {
    const { Items, Customer, ...order } = store.orders[0]!;
    const next: Row = { ...order, ID: url.includes("'1'") ? 'active' : 'draft' };
    store.orders = [next];
    return { json: next };
  };
  const [draft] = await finish(model.bindList('/Orders').requestContexts());
  const note = new Input({ value: '{Note}', models: model }).setBindingContext(draft!);
  await platform.flush();
  const approve = (context?: Context) =>
    model.bindContext('example.Approve(...)', context).invoke('$auto', false, undefined, true);

  const network = new HeldNetwork(() => 0);
  const activated = approve(draft!);
  await network.letThrough(1);
  // Each change is refused with 403, so this text stays unsaved and is carried over to the active
  // record.
  note.setValue('typed');
  await network.finish();
  // The second call starts while the refused change may still be pending. That must not keep the
  // record from being edited.
  const edited = approve(await activated);
  await network.finish();
  expect((await edited)?.getPath()).toBe("/Orders('draft')");
  note.destroy();
});

it.each([true, false])(
  'a list that hides drafts shows what has become of its record when the draft is active: while it is read again %s',
  async (isReading) => {
    const { model, store, operations } = openOrders(2, { autoExpandSelect: true });
    const { respond } = store;
    // The store never contains the draft. Requests that name it are answered here, while the list
    // itself gets the two active orders.
    vi.spyOn(store, 'respond').mockImplementation((request) =>
      decodeURIComponent(request.url).includes("'draft'")
        ? { json: { value: [{ ID: 'draft', Note: 'typed' }] } }
        : respond(request),
    );
    operations.Approve = ({ url }) => {
      const isDraft = url.includes("'draft'");
      // The first call answers with a draft of the first order and leaves the store alone. The
      // second changes the stored order and returns it under its own ID; spreading false into
      // Object.assign adds nothing in the other case.
      const [{ Items, Customer, ...order }] = store.orders as [Row];
      Object.assign(store.orders[0]!, isDraft && { Note: 'changed' });
      return { json: isDraft ? { ...order, Note: 'changed' } : { ...order, ID: 'draft' } };
    };
    const template = new StandardListItem({ title: '{Note}' });
    const list = new List({ models: model, growing: true, items: { path: '/Orders', template } });
    list.placeAt('content');
    await platform.flush();
    const approve = (context: Context) =>
      finish(
        model.bindContext('example.Approve(...)', context).invoke('$auto', false, undefined, true),
      );

    const [row] = list.getItems();
    const draft = (await approve(row!.getBindingContext() as Context))!;
    // The next answer for the list lacks the draft. Without this, the refresh would drop its
    // context, and there would be nothing left to call the action for.
    draft.setKeepAlive(true);
    list.getBinding('items')!.refresh();
    await platform.flush();
    // This refresh is not awaited, so the action below is called while the list is being read.
    if (isReading) {
      list.getBinding('items')!.refresh();
    }
    const active = await approve(draft);
    await platform.flush();
    const titles = list.getItems().map((item) => (item as StandardListItem).getTitle());
    expect(titles).toEqual(['changed', 'Note 2']);
    // The context that the call returns has to be the one of the row. Two contexts for one order
    // would drift apart with the next change.
    expect(active).toBe(list.getItems()[0]!.getBindingContext());
    list.destroy();
  },
);

it('a new draft becomes active in its list though that was read again while its user was typing', async () => {
  const { model, store, operations } = openOrders(1, { autoExpandSelect: true });
  const template = new Text({ text: '{Note}' });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  const note = new Input({ value: '{Note}', models: model }).placeAt('content');
  await platform.flush();
  const rows = list.getBinding('items') as ODataListBinding;
  const draft = rows.create({ ID: 'draft', Note: '' });
  note.setBindingContext(draft);
  await platform.flush();
  // The text goes into the focused field and is not yet a value of the draft, as the field passes
  // it on when it loses the focus.
  note.focus();
  type('typed');
  // The refresh comes while the text exists nowhere but in the field.
  rows.refresh();
  await platform.flush();

  // Leaving the field hands the typed text to the draft, after the list has been read again.
  (document.activeElement as HTMLElement).blur();
  await platform.flush();
  operations.Approve = () => {
    const order = store.orders.find(({ ID }) => ID === 'draft')!;
    // The order in the store is renamed itself, and its answer leaves out the parts and the
    // customer. The draft does not exist any more afterwards.
    const { Items, Customer, ...active }: Row = Object.assign(order, { ID: 'active' });
    return { json: active };
  };
  const call = model.bindContext('example.Approve(...)', draft);
  const active = await finish(call.invoke('$auto', false, undefined, true));
  expect(rows.getCurrentContexts()).toContain(active);
  expect(list.getItems().map((row) => (row as Text).getText())).toEqual(['Note 1', 'typed']);
  list.destroy();
  note.destroy();
});

it.each(['before', 'behind'])(
  'a list that shows a draft %s its record has that once, as it is now, when the draft is active',
  async (place) => {
    const { model, store, operations } = openOrders(3, { autoExpandSelect: true });
    // The record is the order 1, its draft the order 3. Both are rows of the same list.
    const [record, , draft] = store.orders as [Row, Row, Row];
    // Turned round, the orders are 3, 2, 1, so the draft stands before its record.
    if (place === 'before') {
      store.orders.reverse();
    }
    // The draft leaves the store, and its record gets the text. The answer thus has the key of an
    // order that the list already shows in another row.
    operations.Approve = () => {
      store.orders.splice(store.orders.indexOf(draft), 1);
      record.Note = draft.Note;
      const { Items, Customer, ...active } = record;
      return { json: active };
    };
    const template = new StandardListItem({ title: '{Note}' });
    const items = { path: '/Orders', parameters: { $count: true }, template };
    const list = new List({ models: model, items }).placeAt('content');
    await platform.flush();
    const rows = list.getItems() as StandardListItem[];
    const row = rows.find((each) => each.getTitle() === 'Note 3')!;
    const call = model.bindContext('example.Approve(...)', row.getBindingContext() as Context);

    const active = await finish(call.invoke('$auto', false, undefined, true));
    await platform.flush();
    const titles = list.getItems().map((item) => (item as StandardListItem).getTitle());
    // Three rows become two. With the draft behind, they are "Note 3", "Note 2"; with the draft
    // before, "Note 2", "Note 3". A row too many would mean that the record is shown twice.
    expect(titles).toEqual(store.orders.map(({ Note }) => Note));
    // The length has to go down with the rows, or the list would expect one more entity than there
    // is.
    expect([titles.length, active!.getProperty('Note')]).toEqual([
      list.getBinding<ODataListBinding>('items')!.getLength(),
      'Note 3',
    ]);
    list.destroy();
  },
);

it.each([
  ['before', false],
  ['after', false],
  ['before', true],
  ['after', true],
  ['with its last change on the way, before', false],
])(
  'a draft becomes active in its form though the list, read again %s the service has done it, has it below "More" now; kept alive: %s',
  async (moment, isKeptAlive) => {
    const settings = { autoExpandSelect: true, groupId: '$direct', updateGroupId: '$auto' };
    const { model, store, operations } = openOrders(3, settings);
    const template = new StandardListItem({ title: '{Note}' });
    // Sorted by Note with two rows to a page, the list starts with "Note 1" and "Note 2". Once the
    // first is called "renamed" it sorts behind "Note 3" and falls off the page.
    const items = { path: '/Orders', template, sorter: new Sorter('Note') };
    const list = new List({ models: model, growing: true, growingThreshold: 2, items });
    const note = new Input({ value: '{Note}', models: model });
    list.placeAt('content');
    await platform.flush();
    const draft = list.getItems()[0]!.getBindingContext() as Context;
    draft.setKeepAlive(isKeptAlive);
    note.setBindingContext(draft);
    note.setValue('renamed');
    // For the last case the change is not flushed, so it is still on its way when the action is
    // called.
    const isSaving = moment.startsWith('with');
    if (!isSaving) {
      await platform.flush();
    }

    let answer = () => {};
    // Holds the answer of the action until the test calls answer(), so that the list can be read
    // again in between.
    const mayAnswer = new Promise<void>((resolve) => {
      answer = resolve;
    });
    const activate = () => {
      const { Items, Customer, ...order } = store.orders[0]!;
      store.orders[0] = { ...order, ID: 'active' };
    };
    operations.Approve = async () => {
      // For "after" the service has already renamed the order when the list is read, and the draft
      // is gone. In the other cases it is still there under its old ID.
      if (moment === 'after') {
        activate();
      }
      await mayAnswer;
      if (moment !== 'after') {
        activate();
      }
      return { json: store.orders[0] };
    };
    // who presses the button right behind the last key has the list read before that change is answered
    const network = new HeldNetwork((count) => (isSaving ? count - 1 : 0));
    const call = model.bindContext('example.Approve(...)', draft);
    const active = call.invoke('$auto', false, undefined, true);
    if (isSaving) {
      await network.letThrough(1);
      list.getBinding('items')!.refresh();
    }
    await network.finish();
    // Two refreshes while the call is unanswered: the draft is in neither page, but must outlive
    // both, as its form and the call still need it.
    for (let time = 0; time < 2; time++) {
      list.getBinding('items')!.refresh();
      await network.finish();
    }
    answer();
    await network.finish();
    // a page may do so before its form goes on
    list.getBinding('items')!.refresh();
    await network.finish();
    note.setBindingContext(await active);
    await network.finish();
    const titles = list.getItems().map((item) => (item as StandardListItem).getTitle());
    // The form shows the active record, though the list holds only the two orders that come first.
    expect([note.getValue(), ...titles]).toEqual(['renamed', 'Note 2', 'Note 3']);
    expect(note.getBindingContext()!.getPath()).toBe("/Orders('active')");
    list.getBinding('items')!.refresh();
    await network.finish();
    // The context of the draft has ended and has no binding any more, while the form is still
    // served by its successor.
    expect([note.getValue(), draft.getBinding()]).toEqual(['renamed', undefined]);

    // each refresh would read it along for good
    note.setBindingContext(undefined);
    for (let time = 0; time < 2; time++) {
      list.getBinding('items')!.refresh();
      await network.finish();
    }
    // The active record takes over the setting of the draft. What kept it through the refreshes
    // for the sake of its form must not leave it kept alive where nobody asked for that.
    expect((await active)!.isKeepAlive()).toBe(isKeptAlive);
    list.destroy();
    note.destroy();
  },
);

it('a new record stays in its form when the list is read again, also where its number has not been read', async () => {
  const settings = { autoExpandSelect: true, groupId: '$direct' };
  const { model, store, service } = openOrders(3, settings);
  // With two orders to a page the third is not in the answer for the list, so its context depends
  // on being read by itself.
  store.maxPageSize = 2;
  service.listen("GET Orders('3')");
  const { respond } = store;
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  // The request that asks for nothing but the key of this order fails. The form must get its text
  // all the same.
  vi.spyOn(store, 'respond').mockImplementation((request) =>
    request.url.endsWith("('3')?$select=ID") ? { status: 503 } : respond(request),
  );
  const list = model.bindList('/Orders');
  const note = new Input({ value: '{Note}', models: model });
  note.setBindingContext(list.getKeepAliveContext("/Orders('3')"));
  await platform.flush();
  expect(note.getValue()).toBe('Note 3');

  store.orders[2]!.Note = 'changed';
  list.refresh();
  await platform.flush();
  expect(note.getValue()).toBe('changed');
  note.destroy();
});

it('a record can be typed into after an action was pressed twice at once', async () => {
  const { model, store, operations } = openOrders(1, { autoExpandSelect: true });
  // The answer has neither an etag nor a Note. Two such answers, one after the other, must leave
  // the order in a state in which it can be changed.
  operations.Approve = () => ({ json: { ID: '1' } });
  const [order] = await finish(model.bindList('/Orders').requestContexts());
  const approve = () => model.bindContext('example.Approve(...)', order).invoke();
  await finish(Promise.all([approve(), approve()]));
  await finish(order!.setProperty('Note', 'typed'));
  expect(store.orders[0]!.Note).toBe('typed');
});

/** A draft, and the field of its part. */
async function openDraft(updateGroupId = '$auto') {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const settings = { autoExpandSelect: true, updateGroupId };
  const { model, store, operations, failures } = openOrders(1, settings);
  // In the store the part stays with the renamed order, so its text can be checked afterwards. The
  // answer says nothing about the parts.
  operations.Approve = () => {
    const { Customer, ...draft } = store.orders[0]!;
    store.orders = [{ ...draft, ID: 'active' }];
    return { json: { ...store.orders[0], Items: undefined } };
  };
  const parts = new VBox({
    models: model,
    items: { path: 'Items', template: new Input({ value: '{Text}' }) },
  });
  const [draft] = await finish(model.bindList('/Orders').requestContexts());
  parts.setBindingContext(draft);
  await platform.flush();
  // Calls the action for the draft and lets the answer take its place. Nothing is awaited here, so
  // that a test can act while the call is on its way.
  const activate = () =>
    model.bindContext('example.Approve(...)', draft).invoke('$auto', false, undefined, true);
  // The ID tells whether the draft has become active, the text whether the change of the part got
  // there before.
  const saved = () => [store.orders[0]!.ID, store.orders[0]!.Items[0].Text];
  const field = parts.getItems()[0] as Input;
  return { model, store, operations, failures, parts, field, activate, saved };
}

it.each([1, 2])(
  'a draft becomes active with what was typed into its part, though the link had failed %d times',
  async (times) => {
    const { model, failures, parts, field, activate, saved } = await openDraft();
    // With 1, the change fails and is sent again along with the first activation. With 2, that
    // second try fails as well.
    failures.push(...Array(times).fill(503));
    field.setValue('typed');
    await platform.flush();

    // While the text cannot be saved, the action must not be carried out: the call is rejected,
    // and the order still has the ID 1.
    if (times > 1) {
      await expect(finish(activate())).rejects.toThrow();
      expect(saved()[0]).toBe('1');
    }
    await finish(activate());
    expect(saved()).toEqual(['active', 'typed']);
    expect(model.hasPendingChanges()).toBe(false);
    parts.destroy();
  },
);

/** As some services do, gives the draft a new state with each change of its parts. */
function touchWithParts(store: EntityStore): Row {
  const [draft] = store.orders;
  const { respond } = store;
  // The draft is touched after the answer to the change has been made. The client has to learn the
  // new etag by some other way before it can act on the draft.
  vi.spyOn(store, 'respond').mockImplementation((request) => {
    const answer = respond(request);
    if (request.method === 'PATCH') {
      store.touch(draft!);
    }
    return answer;
  });
  return draft!;
}

it.each(['$auto', 'later'])(
  'a draft becomes active with what is typed into its part right before, which gives it a new state: group %s',
  async (updateGroupId) => {
    const { model, store, operations, parts, field, activate, saved } =
      await openDraft(updateGroupId);
    const draft = touchWithParts(store);
    const approve = operations.Approve!;
    // Wraps the action, so that it refuses any call that does not carry the present etag of the
    // draft.
    operations.Approve = (request) =>
      request.headers['if-match'] === draft['@odata.etag'] ? approve(request) : { status: 412 };

    const network = new HeldNetwork(() => 0);
    field.setValue('typed');
    // In this group the change does not go out by itself. It is submitted first, so that it is
    // ahead of the call.
    if (updateGroupId === 'later') {
      model.submitBatch(updateGroupId);
      await network.letThrough(0);
    }
    const activated = activate();
    await network.finish();
    await activated;
    expect(saved()).toEqual(['active', 'typed']);
    parts.destroy();
  },
);

it.each([
  ['action', 'right after'],
  ['action', 'during'],
  ['action', 'as the page reads the record after'],
  ['action', 'while the page reads the record after'],
  ['deletion', 'right after'],
  ['deletion', 'during'],
  ['deletion', 'as the page reads the record after'],
  ['deletion', 'while the page reads the record after'],
])(
  'a service that gives a record a new state with its parts accepts its %s %s a change of one',
  async (change, moment) => {
    const { model, store, operations, parts, field } = await openDraft();
    const record = parts.getBindingContext() as Context;
    // The customer has to be requested before the part is changed.
    const draft = touchWithParts(store);
    // with a new state, the customer is read as well
    await finish(record.requestProperty(['Note', 'Customer/City']));
    // Stays true for a deletion, as the action is not called then; what counts there is that the
    // order has left the store.
    let isUpToDate = true;
    operations.Approve = ({ headers }) => {
      isUpToDate = headers['if-match'] === draft['@odata.etag'];
      return { json: { ...draft, Items: undefined } };
    };

    const network = new HeldNetwork(() => 0);
    field.setValue('typed');
    // The moments combine these three steps. "while" takes all of them, "as the page reads" only
    // the side effects, "during" only the last one, and "right after" none, so that the call
    // follows the typing at once.
    if (moment.startsWith('while')) {
      await network.finish();
    }
    if (moment.includes('reads')) {
      record.requestSideEffects(['Note'], '$auto');
    }
    if (/^(while|during)/.test(moment)) {
      await network.letThrough(0);
    }
    const approve = () => model.bindContext('example.Approve(...)', record).invoke();
    const done = change === 'deletion' ? record.delete() : approve();
    await network.finish();
    await done;
    expect(store.orders).toEqual(change === 'deletion' ? [] : [draft]);
    expect(isUpToDate).toBe(true);
    parts.destroy();
  },
);

it('an action that waits for a part goes out as it was called, also if its record can not be read', async () => {
  const { model, operations, failures, parts, field } = await openDraft();
  let sent: unknown;
  operations.Approve = ({ body }) => {
    sent = body;
    return { status: 204 };
  };
  // The first entry lets the change of the part through; the second makes the reading of the
  // record after it fail. The action must go out nevertheless.
  failures.push(0, 503);
  field.setValue('typed');
  const call = model.bindContext('example.Approve(...)', parts.getBindingContext() as Context);
  const done = call.setParameter('Comment', 'Fine').invoke();
  // Set after the call but before its request is sent. The request must have the parameter as it
  // was when invoke was called.
  call.setParameter('Comment', null);
  await finish(done);
  expect(sent).toEqual({ Comment: 'Fine' });
  parts.destroy();
});

it('an action waits for the last state of its record that the page is reading', async () => {
  const { model, store, operations, parts } = await openDraft();
  const record = parts.getBindingContext() as Context;
  let state: string | undefined;
  operations.Approve = ({ headers }) => {
    state = headers['if-match'];
    return { status: 204 };
  };
  const network = new HeldNetwork(() => 0);
  // Each round gives the record a new etag and starts a read for it. The action is then called
  // with an etag that has been outdated twice.
  for (let time = 0; time < 2; time++) {
    store.touch(store.orders[0]!);
    record.requestSideEffects(['Note'], '$auto');
    await network.letThrough(1);
  }
  model.bindContext('example.Approve(...)', record).invoke();
  await network.finish();
  // Waiting for the first read alone would send the etag of the first round.
  expect(state).toBe(store.orders[0]!['@odata.etag']);
  parts.destroy();
});

it('a draft that is read for side effects while it becomes active is not reported as lost', async () => {
  const { parts, activate } = await openDraft();
  const draft = parts.getBindingContext() as Context;
  const network = new HeldNetwork(() => 0);
  const activated = activate();
  await network.letThrough(0);
  // The read names the draft, which the store may have renamed by the time it is carried out. That
  // it is not found then is no loss, as its successor has taken over.
  const reading = draft.requestSideEffects(['Note'], '$auto');
  await network.finish();
  await Promise.all([activated, reading]);
  // openDraft has replaced Log.error with a mock, so an entry would not be seen otherwise.
  expect(Log.error).not.toHaveBeenCalled();
  parts.destroy();
});

it('a draft does not become active before what is typed into its part has arrived', async () => {
  const { failures, parts, field, activate, saved } = await openDraft();
  const network = new HeldNetwork(() => 0);
  // The change is on its way when the action is called, and fails only after that.
  failures.push(503);
  field.setValue('typed');
  await network.letThrough(0);
  // The expectation is attached before the network goes on, so the rejection does not come without
  // a handler.
  const refused = expect(activate()).rejects.toThrow('pending changes');
  await network.finish();
  await refused;
  // The text is still pending after the failure. The second call sends it once more and goes ahead
  // when it has arrived.
  const activated = activate();
  await network.finish();
  await activated;
  expect(saved()).toEqual(['active', 'typed']);
  parts.destroy();
});

it.each([
  [true, 'ends'],
  [false, 'ends'],
  [true, 'goes on to another record'],
  [false, 'goes on to another record'],
])(
  'an action is not called, and says so, whose binding meanwhile (replaces its record: %s) %s',
  async (replacesParent, change) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, urls } = openOrders(2);
    const [row, other] = await finish(model.bindList('/Orders').requestContexts());
    const network = new HeldNetwork(() => 0);
    // A change under way makes the action wait, which opens the time in which its binding can end
    // or move on.
    const saving = row!.setProperty('Note', 'typed');
    await network.letThrough(0);
    const call = model.bindContext('example.Approve(...)', row);
    const refused = expect(call.invoke('$auto', false, undefined, replacesParent)).rejects.toThrow(
      'its binding has ended',
    );
    // Either way the action must not go out later for a record that its binding no longer stands
    // for.
    if (change === 'ends') {
      call.destroy();
    } else {
      call.setContext(other);
    }
    await network.finish();
    await Promise.all([saving, refused]);
    // The rejection alone would not prove this: no request for the action may have been sent.
    expect(urls().filter((url) => url.startsWith('POST'))).toEqual([]);
  },
);

it('a form hears when others have deleted its record, also the one that has taken the place of the first', async () => {
  const { model, store, operations } = openOrders(2, { autoExpandSelect: true });
  operations.Approve = () => {
    const { Items, Customer, ...order } = store.orders[0]!;
    store.orders[0] = { ...order, ID: 'active' };
    return { json: store.orders[0] };
  };
  const list = model.bindList('/Orders');
  const [draft] = await finish(list.requestContexts());
  const close = vi.fn();
  // The callback was given for the draft, but has to pass to the record that replaces it.
  draft!.setKeepAlive(true, close);
  const refresh = () => finish(list.requestRefresh());

  await finish(
    model.bindContext('example.Approve(...)', draft).invoke('$auto', false, undefined, true),
  );
  // The draft is no longer in the store, yet this must not count as a deletion, as the active
  // record is there in its place.
  await refresh();
  expect(close).not.toHaveBeenCalled();
  // Now the active record is deleted. Two refreshes follow to show that the form hears of it once
  // and not with each read.
  store.orders.shift();
  await refresh();
  await refresh();
  expect(close).toHaveBeenCalledOnce();
  list.destroy();
});

it('a draft takes texts though its list was being read again when it was made, and could not be', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const settings = { autoExpandSelect: true, groupId: '$direct', updateGroupId: '$auto' };
  const { model, store, operations } = openOrders(2, settings);
  const template = new StandardListItem({ title: '{Note}' });
  const list = new List({ models: model, items: { path: '/Orders', template } }).placeAt('content');
  const note = new Input({ value: '{Note}', models: model });
  await platform.flush();

  let fail = () => {};
  const mayFail = new Promise<void>((resolve) => {
    fail = resolve;
  });
  // The reading of the list hangs until fail() is called, and then ends with 503. Other requests
  // for orders go to the store as usual, so changes are still saved.
  operations.Orders = async (request) => {
    if (request.method !== 'GET') {
      return store.respond(request);
    }
    await mayFail;
    return { status: 503 };
  };
  operations.Approve = () => {
    const { Items, Customer, ...order } = store.orders[0]!;
    store.orders.push({ ...order, ID: 'draft' });
    return { json: store.orders.at(-1) };
  };
  // Not awaited: the list is still being read when the draft is made and takes the place of its
  // row.
  list.getBinding('items')!.refresh();
  const row = list.getItems()[0]!.getBindingContext() as Context;
  const call = model.bindContext('example.Approve(...)', row);
  note.setBindingContext(await call.invoke('$auto', false, undefined, true));
  // The failed read must not undo the replacement or leave the draft unable to take changes.
  fail();
  await platform.flush();
  note.setValue('typed');
  await platform.flush();
  // The store shows that the text was sent to the draft, the field that it was not put back.
  expect([store.orders.at(-1)!.Note, note.getValue()]).toEqual(['typed', 'typed']);
  list.destroy();
  note.destroy();
});
