/** Forms over an OData V2 service whose entity is not there when the user begins. */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { CustomListItem } from '../../../../../../src/kaw/m/CustomListItem.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { List } from '../../../../../../src/kaw/m/List.ts';
import { StandardListItem } from '../../../../../../src/kaw/m/StandardListItem.ts';
import { VBox } from '../../../../../../src/kaw/m/VBox.ts';
import Messaging from '../../../../../../src/kaw/ui/core/Messaging.ts';
import type { Message } from '../../../../../../src/kaw/ui/core/message/Message.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v2/Context.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v2/ODataListBinding.ts';
import { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { key, type } from '../../../../../support/gestures.ts';
import { ProductStore } from '../../../../../support/ProductStore.ts';
import { platform } from '../../../../../support/platform.ts';
import { ScriptedService } from '../../../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../../../support/shopMetadata.ts';

/** A product with a section for its category. */
function openForm(settings = {}) {
  // Many of the cases let requests fail on purpose, so errors written to the log are swallowed
  // here to keep them out of the test output.
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const service = new ScriptedService(shopMetadata);
  const category = service.entity('Categories(7)', { ID: 7, Name: 'Tools' }, { etag: 'W/"7"' });
  // The category is nested in the product, so a read of Products(1) brings both records in one
  // answer. Cases that need the section to send its own request delete this property or replace it
  // with a deferred link first.
  const product = service.entity('Products(1)', { ID: 1, Name: 'Saw', Category: category });
  // These answers are not installed yet: a caller has to run setWorking first. setWorking(true)
  // puts this same object into service.answers again and again, so an entry that a case changes
  // there stays changed after a later setWorking(true). Each openForm builds a new one, so nothing
  // leaks between cases.
  const answers = {
    'GET Products(1)': { d: product },
    'GET Products(1)/Category': { d: category },
    'GET Products(2)': { d: service.entity('Products(2)', { ID: 2, Name: 'Axe' }) },
  };
  const model = new ODataModel(service.url, { defaultBindingMode: 'TwoWay', ...settings });
  // Both fields are bound to the same relative path, Name. What tells them apart is the binding
  // context alone: the second one sits in a section bound to Category, so a section that wrongly
  // fell back to its parent's context would show the product's name.
  const [name, categoryName] = [new Input({ value: '{Name}' }), new Input({ value: '{Name}' })];
  const section = new VBox({ items: [categoryName] }).bindObject('Category');
  const form = new VBox({ models: model, items: [name, section] });
  return {
    service,
    model,
    form,
    fields: [name, categoryName] as const,
    // The order is fixed: the record's name first, then the name in the section. After a good read
    // of Products(1) it gives ['Saw', 'Tools'], and an empty string stands for a field without a
    // value.
    shown: () => [name.getValue(), categoryName.getValue()],
    setWorking(isWorking: boolean) {
      // An outage needs both lines: the scripted answers are emptied and respond gives status 500.
      // Switching back clears respond as well, or the outage would go on.
      service.answers = isWorking ? answers : {};
      service.respond = isWorking ? undefined : () => ({ status: 500 });
    },
    // Binding alone only starts the read. The flush lets the answers arrive, so a caller can check
    // the fields directly afterwards; a case that wants to act before the answer calls bindObject
    // itself.
    async show(path: string) {
      form.bindObject(path);
      await platform.flush();
    },
    // Collects which callbacks of the submit have run by the end of the flush. A list instead of a
    // flag lets an exact comparison such as ['saved'] also catch a callback that runs twice, that
    // runs along with the other one, or that does not run at all.
    async save() {
      const ends: string[] = [];
      const end = (name: string) => () => void ends.push(name);
      model.submitChanges({ success: end('saved'), error: end('failed') });
      await platform.flush();
      return ends;
    },
  };
}

function messagesOf(model: ODataModel): Message[] {
  // The message model is reached through Messaging and not through the OData model, so it can hold
  // messages of other models too. Comparing the processor keeps those out of the result.
  const all = Messaging.getMessageModel().getData() as Message[];
  return all.filter((message) => message.getMessageProcessor() === model);
}

it('what is typed into a form that could not be read is saved once it can', async () => {
  const { service, model, form, fields, shown, setWorking, show, save } = openForm();
  setWorking(false);
  await show('/Products(1)');
  fields[1].setValue('typed');
  await platform.flush();
  // The category has not been read, so its key is unknown and the change is held under the link
  // that leads to it, Products(1)/Category, instead of under Categories(7).
  expect([shown(), model.getPendingChanges()]).toEqual([
    ['', 'typed'],
    { 'Products(1)/Category': { Name: 'typed' } },
  ]);
  // A failed save must keep the pending change and the text in the field, since the user would
  // otherwise have to type it again.
  expect([await save(), shown()]).toEqual([['failed'], ['', 'typed']]);

  // it belongs to its record, wherever the user goes
  await show('/Products(2)');
  // The service is still down, so this record shows nothing of its own either. What matters is
  // that 'typed' does not move along into the section of another record.
  expect(shown()).toEqual(['', '']);
  await show('/Products(1)');
  expect(shown()).toEqual(['', 'typed']);

  setWorking(true);
  // Forgets the requests of the failed attempts, so the MERGE found below can only come from the
  // save that succeeds.
  service.requests.length = 0;
  expect([await save(), model.hasPendingChanges()]).toEqual([['saved'], false]);
  // The change was entered under a link, but it has to be sent to the entity itself and with its
  // ETag. Both are known only from an answer of the service, so the category must have been read
  // before this MERGE was sent.
  expect(service.requests.find(({ method }) => method === 'MERGE')).toMatchObject({
    path: 'Categories(7)',
    headers: { 'if-match': 'W/"7"' },
    data: { Name: 'typed' },
  });
  form.destroy();
});

// The acts get the whole opened form, because one works on the model and the other on the service.
// Deleting respond ends the 500 answers while the answers stay empty, so the service is reachable
// again but has nothing scripted for the record.
it.each<[string, (form: ReturnType<typeof openForm>) => unknown]>([
  ['changes are taken back', ({ model }) => model.resetChanges()],
  ['there is no such record', ({ service }) => delete service.respond],
])('what is typed into a form that could not be read goes when %s', async (_when, act) => {
  const opened = openForm();
  const { model, form, fields, shown, setWorking, show, save } = opened;
  setWorking(false);
  await show('/Products(1)');
  fields[0].setValue('typed');
  await platform.flush();
  expect([shown(), model.hasPendingChanges()]).toEqual([['typed', ''], true]);
  act(opened);
  // The save is needed for the second case, where the change goes only once the service has
  // answered. After resetChanges there is nothing left to submit, and the same check has to hold.
  await save();
  expect([shown(), model.hasPendingChanges()]).toEqual([['', ''], false]);
  form.destroy();
});

it('what another user has changed is in view after a conflict, and the next save works', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const service = new ScriptedService(shopMetadata);
  const store = new ProductStore(service, 1);
  const model = new ODataModel(service.url, { defaultBindingMode: 'TwoWay' });
  const fields = [new Input({ value: '{Name}' }), new Input({ value: '{Price}' })];
  const form = new VBox({ models: model, items: fields }).bindObject('/Products(1)');
  await platform.flush();
  // Another user's change happens on the store directly, behind the model's back. Touching the
  // product afterwards is what makes the next save of the form run into a conflict.
  store.products[0]!.Price = '7';
  store.touch(store.products[0]);
  fields[0]!.setValue('Mine');

  // Two rounds of the same save. In the first the store keeps the name p0 and one message appears;
  // in the second the name Mine arrives and the message is gone. The fields read Mine and 7 in
  // both: the user's own input survives the conflict, while the foreign price comes into view and
  // is not overwritten.
  for (const [name, messages] of [
    ['p0', 1],
    ['Mine', 0],
  ] as const) {
    model.submitChanges();
    await platform.flush();
    expect(store.products[0]).toMatchObject({ Name: name, Price: '7' });
    expect(model.getMessagesByPath('/Products(1)').length).toBe(messages);
    expect(fields.map((field) => field.getValue())).toEqual(['Mine', '7']);
  }
  // A second touch makes the model's knowledge of the record stale again, this time for a
  // deletion: the first try leaves the product in the store, the next one removes it.
  store.touch(store.products[0]);
  for (const count of [1, 0]) {
    // The first deletion is expected to be refused, so its promise needs a handler or the
    // rejection would surface as an unhandled one. The count of products is what gets checked
    // instead.
    (form.getBindingContext() as Context).delete().catch(() => {});
    model.submitChanges();
    await platform.flush();
    expect(store.products.length).toBe(count);
  }
  form.destroy();
});

// The act runs after the save of 7 whose answer was lost. The saves list the outcomes of the
// submits that follow, one entry for one submit, and the price is what both the field and the
// store must hold in the end. An empty list means that the act alone has to lead there.
it.each<
  [
    then: string,
    act: (price: Input, store: ProductStore) => unknown,
    saves: string[],
    price: string,
  ]
>([
  ['its user saves again', () => {}, ['saved'], '7'],
  ['its user takes it back', (price) => (price.getModel() as ODataModel).resetChanges(), [], '7'],
  ['its user types the old value', (price) => price.setValue('0'), ['saved'], '0'],
  [
    'its user types the old value while the service is asked',
    (price) => {
      // The order matters: 7 is submitted again first, and the old value is typed before anything
      // of that submit has been answered. With no further save in the list, the store must still
      // end at 0.
      (price.getModel() as ODataModel).submitChanges();
      price.setValue('0');
    },
    [],
    '0',
  ],
  [
    'its user takes it back and saves another one at once',
    (price) => {
      // All three calls run without a pause, so the model cannot have heard from the service
      // between taking 7 back and submitting 8. The new value must neither be refused nor be mixed
      // up with the one whose fate is unknown.
      const model = price.getModel() as ODataModel;
      model.resetChanges();
      price.setValue('8');
      model.submitChanges();
    },
    [],
    '8',
  ],
  [
    'its user types another one, which needs no submit',
    (price) => {
      // With no deferred group left, a change is sent by itself and not held for submitChanges.
      // That is why 8 has to reach the store although this case lists no save.
      (price.getModel() as ODataModel).setDeferredGroups([]);
      price.setValue('8');
    },
    [],
    '8',
  ],
  [
    'others change it, too',
    (_price, { products }) => void (products[0].Price = '8'),
    ['failed', 'saved'],
    '7',
  ],
])(
  'a change that was saved, but whose answer was lost, is neither hidden nor refused when %s',
  async (_then, act, saves, price) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    // With and without batches a lost answer reaches the model in different ways, so the whole
    // course runs once for each.
    for (const useBatch of [true, false]) {
      const service = new ScriptedService(shopMetadata);
      const store = new ProductStore(service, 1);
      const model = new ODataModel(service.url, { defaultBindingMode: 'TwoWay', useBatch });
      const field = new Input({ value: '{Price}' });
      const form = new VBox({ models: model, items: [field] }).bindObject('/Products(1)');
      const save = async () => {
        const ends: string[] = [];
        const end = (name: string) => () => void ends.push(name);
        model.submitChanges({ success: end('saved'), error: end('failed') });
        await platform.flush();
        return ends;
      };
      // The token has to be there before the line is cut. Otherwise the request for it would be
      // among those that fail, and the change might not reach the store at all.
      await model.securityTokenAvailable();
      await platform.flush();
      const { network } = platform;
      // The original function is kept, bound to its object, before the spy takes its place.
      // Calling network.send inside the mock would call the mock again without end.
      const send = network.send.bind(network);
      // The request is carried out first and the error thrown afterwards. So the service has
      // stored the change while the model sees nothing but a failure, which is the state that this
      // test is about.
      const line = vi.spyOn(network, 'send').mockImplementation(async (request) => {
        await send(request);
        throw new Error('The line is dead');
      });
      field.setValue('7');
      // Both halves of that state are confirmed before going on: the save counts as failed, yet
      // the store already has the new price.
      expect([await save(), store.products[0].Price]).toEqual([['failed'], '7']);

      // The line must work again before the act, because some of the acts submit by themselves.
      line.mockRestore();
      act(field, store);
      await platform.flush();
      for (const end of saves) {
        expect(await save()).toEqual([end]);
      }
      expect([field.getValue(), store.products[0].Price]).toEqual([price, price]);
      // Once the outcome has been cleared up, neither a message about the failed save nor a
      // leftover change may remain.
      expect([messagesOf(model), model.hasPendingChanges()]).toEqual([[], false]);
      form.destroy();
    }
  },
);

// Each way returns the promise of the deletion and not that of a submit, so the test can wait for
// the deletion itself. They differ in when the deletion is asked for and in which group it
// travels, relative to the save of the typed name and the new part.
it.each<[when: string, remove: (model: ODataModel, context: Context) => Promise<unknown>]>([
  [
    'at once',
    (model, context) => {
      const deletion = context.delete();
      model.submitChanges();
      return deletion;
    },
  ],
  [
    'with the save',
    (model, context) => {
      // The deletion joins the group that the changes wait in, so a single submit carries the
      // change, the new part and the deletion of the record they belong to.
      const deletion = context.delete({ groupId: 'changes' });
      model.submitChanges();
      return deletion;
    },
  ],
  [
    'while it is saved',
    (model, context) => {
      // The submit comes first, so the deletion is asked for while the changes are already on
      // their way.
      model.submitChanges();
      return context.delete();
    },
  ],
  [
    'with the save that follows another',
    (model, context) => {
      // The first submit takes the changes; the deletion is put into the same group only
      // afterwards and therefore needs a submit of its own.
      model.submitChanges();
      const deletion = context.delete({ groupId: 'changes' });
      model.submitChanges();
      return deletion;
    },
  ],
  [
    'with another group while it is saved',
    (model, context) => {
      // Both groups have to be named: the call replaces the list of deferred groups, and leaving
      // out 'changes' would send the changes of that group at once. The deletion then goes out
      // with a separate submit while the first is still open.
      model.setDeferredGroups(['changes', 'deletions']);
      model.submitChanges();
      const deletion = context.delete({ groupId: 'deletions' });
      model.submitChanges({ groupId: 'deletions' });
      return deletion;
    },
  ],
])('a record that was changed and has a new part can be deleted %s', async (_when, remove) => {
  const service = new ScriptedService(shopMetadata);
  const store = new ProductStore(service, 1);
  const model = new ODataModel(service.url, { defaultBindingMode: 'TwoWay' });
  const field = new Input({ models: model, value: '{Name}' }).bindObject('/Products(1)');
  await platform.flush();
  field.setValue('typed');
  const context = field.getBindingContext() as Context;
  // The new part hangs on the record that is about to vanish. It must not stay behind as a pending
  // change, which the check of hasPendingChanges at the end would reveal.
  model.createEntry('Parts', { context });
  const deletion = remove(model, context);
  await platform.flush();
  // The flush before lets the requests run. Awaiting the promise then makes the test fail if the
  // deletion was refused, even where the store looks right.
  await deletion;
  expect([store.products, model.hasPendingChanges()]).toEqual([[], false]);
  field.destroy();
});

// The array literals call both functions from left to right in the same turn, and the index picks
// the promise of the deletion: 1 where it is called second, 0 where it is called first.
it.each<[order: string, (type: () => void, remove: () => Promise<void>) => Promise<void>]>([
  ['typed and deleted', (type, remove) => [type(), remove()][1]!],
  ['deleted and typed', (type, remove) => [remove(), type()][0]!],
])('a record whose changes are saved at once can be %s in one go', async (_order, act) => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const service = new ScriptedService(shopMetadata);
  const store = new ProductStore(service, 1);
  const model = new ODataModel(service.url, { defaultBindingMode: 'TwoWay' });
  // The group 'direct' is not a deferred one, so a typed value is sent without submitChanges. This
  // lets the change and the deletion meet within one turn.
  model.setChangeGroups({ '*': { groupId: 'direct' } });
  const field = new Input({ models: model, value: '{Name}' }).bindObject('/Products(1)');
  await platform.flush();
  const { respond } = service;
  /** What the server and the model have after both. */
  const go = async (text: string) => {
    // Handling both outcomes at once turns the result into a word and keeps a refused deletion
    // from becoming an unhandled rejection during the flush.
    const outcome = act(
      () => void field.setValue(text),
      () => (field.getBindingContext() as Context).delete(),
    ).then(
      () => 'deleted',
      () => 'refused',
    );
    await platform.flush();
    return [await outcome, store.products.map(({ Name }) => Name), model.hasPendingChanges()];
  };

  // Only deletions are refused; other requests go on to the handler that was in place before, so
  // the typed name can still be stored.
  service.respond = (request) =>
    request.method === 'DELETE' ? { status: 409 } : respond!(request);
  // When the deletion is refused, the change typed along with it must not be lost: the record
  // stays, and its name is the typed one.
  expect(await go('typed')).toEqual(['refused', ['typed'], false]);
  service.respond = respond;
  expect(await go('again')).toEqual(['deleted', [], false]);
  // The log covers both rounds. The one MERGE belongs to the first, whose name reached the store;
  // 'again' must not be sent, since its record was deleted in that round.
  expect(service.log.filter((line) => line.startsWith('MERGE'))).toHaveLength(1);
  field.destroy();
});

it('a record that nobody has read can be deleted with the second try', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const service = new ScriptedService(shopMetadata);
  const store = new ProductStore(service, 1);
  const model = new ODataModel(service.url);
  // Nothing is bound here, so the model has no data of the product when it is first asked to
  // remove it. The first try leaves it in the store and the second succeeds, without a read by the
  // caller in between.
  for (const left of [1, 0]) {
    model.remove('/Products(1)');
    await platform.flush();
    expect(store.products.length).toBe(left);
  }
});

// The flag isExpanded decides whether the first read brings the category along or just a link to
// it. The status in none is the answer for a link that leads nowhere, and both 404 and 204 must
// empty the section.
it.each([
  { useBatch: true, isExpanded: false, none: 404 },
  { useBatch: false, isExpanded: true, none: 204 },
])(
  'a section shows and changes what its record leads to since that was saved: %o',
  async (settings) => {
    const { service, model, form, fields, shown, setWorking, show, save } = openForm();
    model.setUseBatch(settings.useBatch);
    setWorking(true);
    // the way of a MERGE outside a batch
    service.answers['POST Products(1)'] = { status: 204 };
    // This is the very object that the service answers with, so assigning to its Category changes
    // what later reads of the record return.
    const { d: product } = service.answers['GET Products(1)'] as any;
    const link = { __deferred: { uri: 'Category' } };
    product.Category = settings.isExpanded ? product.Category : link;
    await show('/Products(1)');
    expect(shown()).toEqual(['Saw', 'Tools']);
    // From here on the record tells only the link, whatever the first read brought. The section
    // can then find its new entity only by asking for Products(1)/Category.
    product.Category = link;

    service.answers['GET Products(1)/Category'] = {
      d: service.entity('Categories(8)', { ID: 8, Name: 'Toys' }),
    };
    model.setProperty('/Products(1)/CategoryID', 8);
    await save();
    expect(shown()).toEqual(['Saw', 'Toys']);
    fields[1].setValue('typed');
    // Seeing Toys is not enough: the input must also go to Categories(8), not to the entity that
    // the section showed before.
    expect(Object.keys(model.getPendingChanges())).toEqual(['Categories(8)']);
    model.resetChanges();

    // that is saved while another record is in view
    service.answers['GET Products(1)/Category'] = {
      d: service.entity('Categories(7)', { ID: 7, Name: 'Tools' }),
    };
    model.setProperty('/Products(1)/CategoryID', 7);
    await show('/Products(2)');
    await save();
    // This binds without a flush, unlike show, so the user types before any answer can arrive. The
    // text must stay in the field, and after the flush the change must belong to Categories(7),
    // where the link leads by now.
    form.bindObject('/Products(1)');
    fields[1].setValue('Devices');
    expect(shown()).toEqual(['Saw', 'Devices']);
    await platform.flush();
    expect(Object.keys(model.getPendingChanges())).toEqual(['Categories(7)']);
    model.resetChanges();
    expect(shown()).toEqual(['Saw', 'Tools']);

    // it leads to none
    service.answers['GET Products(1)/Category'] = { status: settings.none };
    model.setProperty('/Products(1)/CategoryID', 0);
    expect([await save(), shown()]).toEqual([['saved'], ['Saw', '']]);
    // A link that leads to none is a regular state and not a failure of the category shown before,
    // so no message may be attached to that one.
    expect(model.getMessagesByPath('/Categories(7)')).toEqual([]);
    // With no entity in the section there is nothing to change. The text must be gone after
    // leaving and coming back, and no pending change may be left under any path.
    fields[1].setValue('for nobody');
    await show('/Products(2)');
    await show('/Products(1)');
    expect([shown(), model.getPendingChanges()]).toEqual([['Saw', ''], {}]);
    // neither is that of a record to which nothing has happened
    expect(messagesOf(model)).toEqual([]);
    form.destroy();
  },
);

it.each(['a field', 'a row', 'a row, as another list shows it,'])(
  'what is being typed into %s of a section that moves on with a save changes no entity',
  async (place) => {
    const { service, model, form, fields, shown, setWorking, show, save } = openForm();
    setWorking(true);
    const template = new CustomListItem({ content: [new Input({ value: '{Name}' })] });
    const list = new List({ items: { path: 'Products', template } });
    (fields[1].getParent() as VBox).addItem(list);
    // Each category gets a single product of its own, Plane for 7 and Ball for 8, so it can be
    // told whether a row has moved on and whether the typed text landed in the new row's entity.
    for (const [id, name] of [
      [7, 'Plane'],
      [8, 'Ball'],
    ]) {
      const results = [service.entity(`Products(${id})`, { ID: id, Name: name })];
      service.answers[`GET Categories(${id})/Products`] = { d: { results } };
    }
    // Focus, typing and blur work on real elements, so the form has to be in the document.
    form.placeAt('content');
    await show('/Products(1)');
    if (place.includes('another list')) {
      // This list reads the same product by an absolute path and does not move with the section.
      // The row's former entity therefore stays in use on the page while the user is typing into
      // the other row.
      form.addItem(new List({ items: { path: '/Categories(7)/Products', template } }));
      await platform.flush();
    }
    const other = service.entity('Categories(8)', { ID: 8, Name: 'Toys' });
    (service.answers['GET Products(1)'] as any).d.Category = other;
    // The answer is a function so that the typing starts in the middle of the save, just when the
    // section asks where its link leads now.
    service.answers['GET Products(1)/Category'] = () => {
      const field = place !== 'a field' ? list.getItems()[0].$().find('input')[0] : fields[1];
      field.focus();
      type('My');
      return { d: other };
    };
    model.setProperty('/Products(1)/CategoryID', 8);
    await save();
    // The rest is typed after the section has moved on, and the blur then completes the input. At
    // this moment the text could be written to either the former or the new entity, and it must
    // reach neither.
    type(' own');
    (document.activeElement as HTMLElement).blur();
    expect([shown(), model.getPendingChanges()]).toEqual([['Saw', 'Toys'], {}]);
    expect(model.getProperty('/Products(8)/Name')).toBe('Ball');
    form.destroy();
  },
);

it('a part of a new record keeps its field and what is being typed, though the answer to the save lacks it', async () => {
  const { service, model, form, save } = openForm({ defaultCountMode: 'None' });
  const template = new CustomListItem({ content: [new Input({ value: '{Text}' })] });
  const list = new List({ items: { path: 'Parts', template } });
  form.addItem(list).placeAt('content');
  // The entry is created only after the metadata has arrived, because the model needs the entity
  // type for it.
  await model.metadataLoaded();
  form.setBindingContext(model.createEntry('/Products'));
  (list.getBinding('items') as ODataListBinding).create({ Text: 'saw' });
  await platform.flush();

  // The element is taken before the save. Comparing it with the active element afterwards shows
  // that the row was not built anew, which would have cost the user focus and text.
  const field = list.getItems()[0].$().find('input')[0];
  const part = service.entity("Parts(Product=1,No='1')", { Product: 1, No: '1', Text: 'saw' });
  // The answer carries no parts, so the list has to read them on its own. Typing inside both
  // answers covers the two moments at which the row could be replaced: 'My ' goes in here and 'old
  // ' during that read, both ahead of 'saw'.
  service.answers['POST Products'] = () => {
    field.focus();
    type('My ');
    return { d: service.entity('Products(1)', { ID: 1 }) };
  };
  service.answers['GET Products(1)/Parts'] = () => {
    type('old ');
    return { d: { results: [part] } };
  };
  await save();
  expect(document.activeElement).toBe(field);
  key('ENTER');
  // The key of the part did not exist before the save. The finished text has to be held under the
  // saved part's key, which shows that the row was taken over from the created entry.
  expect(model.getPendingChanges()).toMatchObject({
    "Parts(Product=1,No='1')": { Text: 'My old saw' },
  });
  form.destroy();
});

// The index picks the field that is typed into, 0 for the record and 1 for the section, and the
// last value is the change that must be pending in the end.
it.each([
  ['a new record', 0, { 'Products(1)': { Name: 'Saw, old' } }],
  ['a part of a new record', 1, { 'Categories(7)': { Name: 'Tools, old' } }],
])(
  'who types on in %s finishes there when the page shows the saved one by its path',
  async (_name, index, changes) => {
    const { service, model, form, fields, setWorking, show, save } = openForm();
    setWorking(true);
    form.placeAt('content');
    await model.metadataLoaded();
    form.setBindingContext(model.createEntry('/Products'));
    await platform.flush();
    const { d: product } = service.answers['GET Products(1)'] as { d: object };
    service.answers['POST Products'] = { d: product };
    await save();
    const tell = vi.fn();
    const field = fields[index];
    field.attachChange(tell);
    field.focus();
    type(', o');
    // The entity is the same one, but the page now reaches it by its path instead of through the
    // created entry's context. The change event must not fire yet, since that would end the input
    // halfway.
    await show('/Products(1)');
    expect(tell).not.toHaveBeenCalled();
    type('ld');
    // Leaving for another record is what finishes the input. The pieces add up to one value, 'Saw'
    // with ', o' and 'ld' giving 'Saw, old', reported by a single change event and kept for the
    // record that was left.
    await show('/Products(2)');
    expect(tell).toHaveBeenCalledOnce();
    expect(model.getPendingChanges()).toMatchObject(changes);
    form.destroy();
  },
);

it('that others have deleted a record is told once, until the next save, and not for its sections too', async () => {
  const { service, model, form, setWorking, show, save } = openForm();
  setWorking(true);
  await show('/Products(1)');
  model.setProperty('/Products(1)/Name', 'Mine');
  // This replaces the whole set of answers, so nothing is scripted for the reads of the record and
  // its section. Even so, only the record itself may be named in a message, not its category. The
  // original answers come back with setWorking(true).
  service.answers = { 'MERGE Products(1)': { status: 404 } };
  expect(await save()).toEqual(['failed']);
  expect(messagesOf(model).map((message) => message.getTargets())).toEqual([['/Products(1)']]);

  setWorking(true);
  await show('/Products(2)');
  // Moving to another record must not remove the message, because only a later save makes it
  // outdated.
  expect(messagesOf(model)).toHaveLength(1);
  model.setProperty('/Products(2)/Name', 'Mine');
  expect([await save(), messagesOf(model)]).toEqual([['saved'], []]);
  form.destroy();
});

it('that others have deleted a record is told until the next save, also when the same one changes another record, later', async () => {
  const { service, model, form, setWorking, show, save } = openForm({ useBatch: false });
  setWorking(true);
  await show('/Products(2)');
  await show('/Products(1)');
  // Without batches the change of Products(1) is sent as a POST. It gets 404, as does a read of
  // the record, so the model can tell that the record is gone.
  service.answers['POST Products(1)'] = { status: 404 };
  service.answers['GET Products(1)'] = { status: 404 };
  service.answers['POST Products(2)'] = { status: 204 };
  const send = platform.network.send.bind(platform.network);
  let tellOfDeletion = () => {};
  const deletion = new Promise<void>((resolve) => {
    tellOfDeletion = resolve;
  });
  // The answer for Products(2) is held back until shortly after another read has been answered. So
  // within one save the deletion becomes known first and the success for the other record arrives
  // later; that late success must not wipe out the message. By the next save the promise is
  // resolved, and nothing is delayed any more.
  vi.spyOn(platform.network, 'send').mockImplementation(async (request) => {
    const answer = await send(request);
    if (request.url.includes('Products(2)')) {
      await deletion;
    } else if (request.method === 'GET') {
      setTimeout(tellOfDeletion, 10);
    }
    return answer;
  });
  model.setProperty('/Products(1)/Name', 'Mine');
  model.setProperty('/Products(2)/Name', 'Mine');
  await save();
  // The change to the deleted record is dropped as well, since there is nothing left that could
  // take it.
  expect(model.hasPendingChanges()).toBe(false);
  expect(messagesOf(model).map((message) => message.getTargets())).toEqual([['/Products(1)']]);

  model.setProperty('/Products(2)/Name', 'Mine again');
  expect([await save(), messagesOf(model)]).toEqual([['saved'], []]);
  form.destroy();
});

it.each([{}, { canonicalRequests: true }])(
  'what a record leads to leaves its page with it, and comes again with it: %o',
  async (settings) => {
    const { service, model, form, fields, shown, setWorking, show } = openForm(settings);
    const template = new StandardListItem({ title: '{Text}' });
    const parts = new List({ items: { path: 'Parts', template } });
    form.addItem(parts);
    setWorking(true);
    const part = service.entity("Parts(Product=1,No='1')", { Product: 1, No: '1', Text: 'Blade' });
    // Without a Category in the answer, the section has to follow the link by itself when the
    // record is created again.
    const product = service.entity('Products(1)', { ID: 1, Name: 'Saw' });
    // With the default count mode the list also asks for the number of its rows, hence the entry
    // for $count. Other cases with lists set defaultCountMode to None to do without it.
    Object.assign(service.answers, {
      'GET Products(1)/Parts/$count': { body: '1' },
      'GET Products(1)/Parts': { d: [part] },
      'DELETE Products(1)': { status: 204 },
      'POST Products': { d: product },
    });
    await show('/Products(1)');
    const context = form.getBindingContext() as Context;
    // Two rounds show that a record that came back can be deleted and created again just like the
    // first time, through the same context and without binding the form anew.
    for (const count of [1, 2]) {
      await context.delete();
      expect([shown(), parts.getItems()]).toEqual([['', ''], []]);
      // Just the way through the deleted record is closed. The category is an entity of its own
      // and keeps its data in the model.
      expect(model.getProperty('/Products(1)/Category/Name') ?? null).toBe(null);
      expect(model.getProperty('/Categories(7)/Name')).toBe('Tools');

      // nobody is asked for an entity that could take it
      fields[1].setValue('for nobody');
      await platform.flush();
      // The last line of the log is still the deletion, so typing into the empty section has
      // neither created a change nor sent a request.
      expect([model.getPendingChanges(), service.log.at(-1)]).toEqual([{}, 'DELETE Products(1)']);

      // its user wants it back
      model.create('/Products', { ID: 1, Name: 'Saw' });
      // The entry has the same ID and thus the same path, so the form that is still bound there
      // fills itself again, with its section and its list.
      await platform.flush();
      expect([shown(), parts.getItems().length]).toEqual([['Saw', 'Tools'], 1]);
      expect(service.log.filter((line) => line.startsWith('DELETE'))).toHaveLength(count);
    }
    form.destroy();
  },
);

it.each(['/Products(1)', "/Parts(Product=1,No='1')/Whole"])(
  'a section of %s follows its record to another entity also where saves refresh nothing',
  async (path) => {
    const { service, form, fields, shown, setWorking, show, save } = openForm({
      refreshAfterChange: false,
    });
    setWorking(true);
    // The keys of the answers have no leading slash, hence the slice. The record comes without its
    // Category, so the section reads that through its link.
    service.answers[`GET ${path.slice(1)}`] = {
      d: service.entity('Products(1)', { ID: 1, Name: 'Saw' }),
    };
    await show(path);
    const other = service.entity('Categories(8)', { ID: 8, Name: 'Toys' });
    service.answers['MERGE Products(1)'] = { status: 204 };
    service.answers['GET Products(1)/Category'] = { d: other };
    fields[0].setValue('Kite');
    await save();
    expect(shown()).toEqual(['Kite', 'Toys']);

    service.answers['GET Products(1)/Category'] = { status: 500 };
    fields[0].setValue('Ball');
    await save();
    const reads = service.log.filter((line) => line === 'GET Products(1)/Category');
    // Three reads in all: one for opening the form and one for each of the two saves. The failing
    // answer to the last one must not be followed by another try within the same save.
    expect(reads).toHaveLength(3);
    form.destroy();
  },
);

it.each([{}, { canonicalRequests: true }])(
  'a section stays with its record when the link by which that was found leads to another: %o',
  async (settings) => {
    const { service, model, form, fields, shown, setWorking, show, save } = openForm(settings);
    setWorking(true);
    const path = "Parts(Product=1,No='1')/Whole";
    service.answers[`GET ${path}`] = service.answers['GET Products(1)'];
    await show(`/${path}`);
    const context = form.getBindingContext();
    // The form keeps the context but gives up the binding that found it. So when the link leads
    // elsewhere, nothing moves the form to Products(2), and it must go on with Products(1).
    form.unbindObject().setBindingContext(context);
    service.answers[`GET ${path}`] = service.answers['GET Products(2)'];
    model.read(`/${path}`);
    await platform.flush();

    const other = { d: service.entity('Categories(8)', { ID: 8, Name: 'Toys' }) };
    // Good answers end once the log has 20 entries, so a section that kept asking would run into a
    // failure. The last two log entries checked below allow for just one read after the MERGE,
    // addressed by the record and not by the link that had once led to it.
    service.answers['GET Products(1)/Category'] = () =>
      service.log.length < 20 ? other : { status: 500 };
    fields[0].setValue('Kite');
    await save();
    expect(shown()).toEqual(['Kite', 'Toys']);
    expect(service.log.slice(-2)).toEqual(['MERGE Products(1)', 'GET Products(1)/Category']);
    form.destroy();
  },
);

it('a section that the server has refused to tell of is no trouble with each save', async () => {
  const { service, model, form, setWorking, show, save } = openForm();
  setWorking(true);
  // The section has to ask for its entity itself, which is what the service then refuses with 403.
  delete (service.answers['GET Products(1)'] as any).d.Category;
  service.answers['GET Products(1)/Category'] = { status: 403 };
  await show('/Products(1)');
  service.log.length = 0;
  model.setProperty('/Products(1)/Name', 'Mine');
  // The save reads the record again but not the section. A refusal will not change with a save, in
  // contrast to an outage such as the 503 in the next test, after which the section is asked for
  // again.
  expect([await save(), service.log]).toEqual([
    ['saved'],
    ['MERGE Products(1)', 'GET Products(1)'],
  ]);
  expect(messagesOf(model)).toEqual([]);
  form.destroy();
});

it.each([{}, { useBatch: false }, { refreshAfterChange: false }])(
  'a section that an outage has kept from being read shows its entity with the next save: %o',
  async (settings) => {
    const { service, model, form, setWorking, shown, show, save } = openForm(settings);
    setWorking(true);
    delete (service.answers['GET Products(1)'] as any).d.Category;
    const section = service.answers['GET Products(1)/Category'];
    service.answers['GET Products(1)/Category'] = { status: 503 };
    // without batches, a service gets a change as this
    service.answers['POST Products(1)'] = { status: 204 };
    await show('/Products(1)');
    expect(shown()).toEqual(['Saw', '']);
    service.answers['GET Products(1)/Category'] = section;
    // The price has nothing to do with the category. Any save that succeeds has to be enough for
    // the section to be read again.
    model.setProperty('/Products(1)/Price', '5');
    expect([await save(), shown()]).toEqual([['saved'], ['Saw', 'Tools']]);
    form.destroy();
  },
);

it('a section that could not be read shows its entity once that comes with the record', async () => {
  const { service, model, form, setWorking, shown, show, save } = openForm();
  setWorking(true);
  const { d: product } = service.answers['GET Products(1)'] as any;
  const { Category } = product;
  delete product.Category;
  // The section's own read fails until the end of the test. So Tools can only appear because the
  // refreshed record brings the category along.
  service.answers['GET Products(1)/Category'] = { status: 500 };
  await show('/Products(1)');
  expect(shown()).toEqual(['Saw', '']);
  product.Category = Category;
  model.setProperty('/Products(1)/Price', '5');
  expect([await save(), shown()]).toEqual([['saved'], ['Saw', 'Tools']]);
  form.destroy();
});

it.each(['Toys', undefined])(
  'a section follows to the entity that others have chosen, when that comes with its record: %s',
  async (Name) => {
    const { service, form, setWorking, shown, fields, show } = openForm();
    setWorking(true);
    const { d: product } = service.answers['GET Products(1)'] as any;
    await show('/Products(1)');
    const former = product.Category;
    // A missing name stands for a record that leads to no category. The section must then have no
    // binding context, which is why the expected path is undefined in that case.
    product.Category = Name ? service.entity('Categories(8)', { ID: 8, Name }) : null;
    form.getObjectBinding()!.refresh();
    await platform.flush();
    expect([shown(), fields[1].getBindingContext()?.getPath()]).toEqual([
      ['Saw', Name ?? ''],
      Name && '/Categories(8)',
    ]);

    product.Category = former;
    form.getObjectBinding()!.refresh();
    await platform.flush();
    expect(shown()).toEqual(['Saw', 'Tools']);
    // One read for opening and one for each refresh. Since the category comes with the record, the
    // section must not send a request of its own.
    expect(service.log).toEqual(Array(3).fill('GET Products(1)'));
    form.destroy();
  },
);

it('a section shows nothing of the former entity where the next one comes in part and cannot be read', async () => {
  const { service, model, form, setWorking, shown, fields, show } = openForm();
  setWorking(true);
  await show('/Products(1)');
  // The new category comes with its key but without a name. The section therefore needs a read,
  // which fails, and it must show an empty field instead of keeping Tools.
  (service.answers['GET Products(1)'] as any).d.Category = service.entity('Categories(8)', {
    ID: 8,
  });
  service.answers['GET Products(1)/Category'] = { status: 500 };
  form.getObjectBinding()!.refresh();
  await platform.flush();
  expect(shown()).toEqual(['Saw', '']);
  fields[1].setValue('typed');
  // The key is known from the record although the rest is not, so the change is held under the new
  // entity itself and not under the link.
  expect(Object.keys(model.getPendingChanges())).toEqual(['Categories(8)']);
  form.destroy();
});

it('a section that was empty reads the first entity that others have chosen, where that comes in part', async () => {
  const { service, model, form, setWorking, shown, show } = openForm();
  setWorking(true);
  const { d: product } = service.answers['GET Products(1)'] as any;
  product.Category = null;
  await show('/Products(1)');
  expect(shown()).toEqual(['Saw', '']);

  const answer = service.answers['GET Products(1)/Category'];
  service.answers['GET Products(1)/Category'] = { status: 500 };
  product.Category = service.entity('Categories(7)', { ID: 7 });
  form.getObjectBinding()!.refresh();
  await platform.flush();
  // A forced update makes the bindings check their data once more while the category is still
  // incomplete. It must not trigger a second read after the failed one; otherwise each update
  // during an outage would ask the service again.
  model.checkUpdate(true);
  await platform.flush();
  expect(service.log.filter((entry) => entry === 'GET Products(1)/Category').length).toBe(1);

  service.answers['GET Products(1)/Category'] = answer;
  model.refresh();
  await platform.flush();
  expect(shown()).toEqual(['Saw', 'Tools']);
  form.destroy();
});

it('a section shows the first entity to which its record leads, where saves refresh nothing', async () => {
  const { service, model, form, setWorking, shown, show, save } = openForm({
    refreshAfterChange: false,
  });
  setWorking(true);
  service.answers['MERGE Products(1)'] = { status: 204 };
  (service.answers['GET Products(1)'] as any).d.Category = null;
  await show('/Products(1)');
  expect(shown()).toEqual(['Saw', '']);
  // Nothing reads the record again after this save, and the last thing the model heard was that
  // there is no category. The section has to ask through the link itself, because the record's
  // data would leave it empty.
  model.setProperty('/Products(1)/CategoryID', 7);
  await save();
  model.checkUpdate(true);
  expect(shown()).toEqual(['Saw', 'Tools']);
  form.destroy();
});

it.each([{}, { canonicalRequests: true }])(
  'a field whose path follows links changes the entity in view, on whichever way that has come: %o',
  async (settings) => {
    const { service, model, form, setWorking, show } = openForm(settings);
    setWorking(true);
    const { d: product } = service.answers['GET Products(1)'] as any;
    const part = service.entity("Parts(Product=1,No='1')", { Product: 1, No: '1', Whole: product });
    service.answers["GET Parts(Product=1,No='1')"] = { d: part };
    const field = new Input({ value: '{Whole/Category/Name}' });
    form.addItem(field);
    await show("/Parts(Product=1,No='1')");
    expect(field.getValue()).toBe('Tools');

    const link = { __deferred: { uri: `${service.url}/Products(1)/Category` } };
    // The order counts: undefined follows null, so the record tells just a link after it has led
    // to none, and the field must stay empty. Games then shows that the field recovers once the
    // entity comes along again.
    for (const Name of ['Toys', null, undefined, 'Games']) {
      // a list that doesn't ask for it tells only how to read it
      const unread = Name === null ? null : link;
      product.Category = Name ? service.entity('Categories(8)', { ID: 8, Name }) : unread;
      // The record is read by its own path, while the field reaches the category through the part
      // and its Whole. Both ways end at the same entity, so the field has to follow.
      model.read('/Products(1)');
      await platform.flush();
      expect(field.getValue()).toBe(Name ?? '');
      field.setValue('typed');
      // The change belongs to the entity at the end of the path. Where that is missing or not
      // read, there must be none, not one on the product or the part.
      expect(Object.keys(model.getPendingChanges())).toEqual(Name ? ['Categories(8)'] : []);
      model.resetChanges();
    }
    form.destroy();
  },
);

it.each([{}, { refreshAfterChange: false }, { useBatch: false }])(
  'a section shows the entity to which its record leads again, after it has led to none: %o',
  async (settings) => {
    const { service, model, form, setWorking, shown, show, save } = openForm(settings);
    setWorking(true);
    service.answers['POST Products(1)'] = { status: 204 };
    await show('/Products(1)');
    const category = service.answers['GET Products(1)/Category'];
    delete (service.answers['GET Products(1)'] as any).d.Category;
    service.answers['GET Products(1)/Category'] = { status: 404 };
    model.setProperty('/Products(1)/Price', '5');
    // The 404 empties the section without a message, and it must not be remembered as final: the
    // next save has to ask again and find Tools.
    expect([await save(), shown(), messagesOf(model)]).toEqual([['saved'], ['Saw', ''], []]);

    service.answers['GET Products(1)/Category'] = category;
    model.setProperty('/Products(1)/CategoryID', 7);
    expect([await save(), shown()]).toEqual([['saved'], ['Saw', 'Tools']]);
    form.destroy();
  },
);

it('a section that leads to none is read once with each save, though its user has typed there', async () => {
  const { service, model, form, fields, setWorking, show, save } = openForm();
  setWorking(true);
  delete (service.answers['GET Products(1)'] as any).d.Category;
  // The status turns from 404 to 500 once the log has 20 entries, so a section that asked over and
  // over would not get the same answer forever. The check below expects exactly one read for the
  // save.
  service.answers['GET Products(1)/Category'] = () => ({
    status: service.log.length < 20 ? 404 : 500,
  });
  await show('/Products(1)');
  fields[1].setValue('typed');
  await platform.flush();
  service.log.length = 0;
  model.setProperty('/Products(1)/Price', '5');
  await save();
  expect(service.log.filter((line) => line.endsWith('/Category'))).toHaveLength(1);
  form.destroy();
});

it.each([{}, { refreshAfterChange: false }])(
  'a section follows each link on its way: %o',
  async (settings) => {
    const { service, model, form, setWorking, shown, show, save } = openForm(settings);
    setWorking(true);
    const path = "Parts(Product=1,No='1')";
    service.answers[`GET ${path}`] = { d: service.entity(path, { Product: 1, No: '1' }) };
    service.answers[`GET ${path}/Whole`] = service.answers['GET Products(1)'];
    service.answers[`GET ${path}/Whole/Category`] = service.answers['GET Products(1)/Category'];
    const [, section] = form.getItems();
    // The form is bound to a part here, so the section has to take two links to get to a category.
    section.bindObject('Whole/Category');
    // This box makes the model read the product, so the change to /Products(1)/Price has an entity
    // to work on. The form's own record, the part, is not changed; the section must move because
    // an entity in the middle of its way was saved.
    form.addItem(new VBox().bindObject('Whole'));
    await show(`/${path}`);
    const other = service.entity('Categories(8)', { ID: 8, Name: 'Toys' });
    service.answers[`GET ${path}/Whole/Category`] = { d: other };
    model.setProperty('/Products(1)/Price', '5');
    // The first field is empty because a part has no Name in its answer.
    expect([await save(), shown()]).toEqual([['saved'], ['', 'Toys']]);
    form.destroy();
  },
);

it('a section for a value of several parts changes it before and after saves, and when all is read again', async () => {
  const { service, model, form, setWorking, show, save } = openForm();
  setWorking(true);
  const { d: product } = service.answers['GET Products(1)'] as any;
  product.Size = { Width: 3 };
  const width = new Input({ value: '{Width}' });
  form.addItem(new VBox({ items: [width] }).bindObject('Size'));
  await show('/Products(1)');
  model.setProperty('/Products(1)/Name', 'Mine');
  await save();
  model.refresh();
  await platform.flush();
  width.setValue('7');
  // Such a value has no key, so the change belongs to the product, nested under Size, and not to
  // an entity of its own. The typed text '7' arrives as the number 7.
  expect(model.getPendingChanges()).toMatchObject({ 'Products(1)': { Size: { Width: 7 } } });
  model.resetChanges();

  form.unbindObject();
  // The second entry has no Size at all. The field is empty then, but typing must still work, with
  // the value created inside the entry.
  for (const properties of [{ Size: { Width: 8 } }, {}]) {
    const created = model.createEntry('/Products', { properties })!;
    form.setBindingContext(created);
    expect(width.getValue()).toBe(properties.Size ? '8' : '');
    width.setValue('9');
    expect(created.getProperty('Size/Width')).toBe(9);
  }
  form.destroy();
});

it('the sections of rows are not read again when another row is created', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const service = new ScriptedService(shopMetadata);
  const Category = service.entity('Categories(7)', { ID: 7, Name: 'Tools' });
  const toRow = (ID: number) => service.entity(`Products(${ID})`, { ID, Name: 'Saw', Category });
  service.answers['GET Products'] = { d: { results: [1, 2, 3].map(toRow) } };
  service.answers['POST Products'] = { d: toRow(4) };
  const model = new ODataModel(service.url, { defaultCountMode: 'None' });
  const template = new VBox().bindObject('Category');
  const list = new VBox({ models: model }).bindAggregation('items', {
    path: '/Products',
    parameters: { expand: 'Category' },
    template,
    templateShareable: false,
  });
  await platform.flush();
  // The first read of the rows is done, and its requests are dropped, so the log will show just
  // what the creation causes.
  service.log.length = 0;
  model.createEntry('/Products');
  model.submitChanges();
  await platform.flush();
  // Query strings are cut off for the comparison. The exact list rules out a read of the category
  // for any of the rows, whose sections already have their data through the expand.
  expect(service.log.map((line) => line.replace(/\?.*/, ''))).toEqual([
    'POST Products',
    'GET Products',
  ]);
  list.destroy();
});

it('a section of a new record waits until that is saved', async () => {
  const { service, model, form, fields, shown, setWorking, save } = openForm();
  setWorking(true);
  await model.metadataLoaded();
  service.answers['POST Products'] = { d: service.entity('Products(1)', { ID: 1, Name: 'Saw' }) };
  form.setBindingContext(model.createEntry('/Products', { properties: { Name: 'New' } })!);
  fields[1].setValue('for nobody');
  await platform.flush();
  // The record has no key yet, so there is no address to read a category from. The log stays
  // empty, and what was typed into the section is not kept.
  expect([shown(), service.log]).toEqual([['New', ''], []]);
  await save();
  expect(shown()).toEqual(['Saw', 'Tools']);
  form.destroy();
});

/**
 * A login page comes as an HTML answer without an error status, so the failure has to be
 * recognized by what is sent and not by a status code.
 */
const LOGIN = { headers: { 'content-type': 'text/html' }, body: 'Log in' };

// The failure is the first answer to the read of the choices, and the last column lists the titles
// after the next record has been shown.
it.each([
  ['once an outage may be over', { status: 503 }, ['Tools']],
  ['once its user may have logged in again', { status: 401 }, ['Tools']],
  ['once its user may have seen the page for that', LOGIN, ['Tools']],
  ['but not where its user may not see them', { status: 403 }, []],
])(
  'the choices of a page are read again with its next record %s',
  async (_when, failure, texts) => {
    const { service, form, setWorking, show } = openForm({ defaultCountMode: 'None' });
    setWorking(true);
    const template = new StandardListItem({ title: '{Name}' });
    const choices = new List({ items: { path: '/Categories', template } });
    form.addItem(choices);
    service.answers['GET Categories'] = failure;
    await show('/Products(1)');
    const tools = service.entity('Categories(7)', { ID: 7, Name: 'Tools' });
    // The service could answer from now on, but the list is bound to an absolute path and does not
    // change with the record. The successful read of the next record is what must bring on the
    // second try.
    service.answers['GET Categories'] = { d: { results: [tools] } };

    await show('/Products(2)');
    expect(choices.getItems().map((item) => (item as StandardListItem).getTitle())).toEqual(texts);
    form.destroy();
  },
);

it('the choices of a form that follows rows are read again when these are back after an outage', async () => {
  const { service, model, form, setWorking } = openForm({ defaultCountMode: 'None' });
  const template = new StandardListItem({ title: '{Name}' });
  const choices = new List({ items: { path: '/Categories', template } });
  form.addItem(choices);
  const rows = new List({
    models: model,
    items: { path: '/Products', template: template.clone() },
  });
  setWorking(false);
  await platform.flush();
  setWorking(true);
  const product = service.entity('Products(1)', { ID: 1, Name: 'Saw' });
  const tools = service.entity('Categories(7)', { ID: 7, Name: 'Tools' });
  service.answers['GET Products'] = { d: { results: [product] } };
  service.answers['GET Categories'] = { d: { results: [tools] } };

  rows.getBinding('items')!.refresh();
  await platform.flush();
  // There is no flush after this line, so the choices must already have been read again when the
  // refresh of the rows succeeded. Just giving the form a context would leave no time for a
  // request.
  form.setBindingContext(rows.getItems()[0].getBindingContext());
  expect(choices.getItems().map((item) => (item as StandardListItem).getTitle())).toEqual([
    'Tools',
  ]);
  rows.destroy();
  form.destroy();
});

it('the parts of a deleted record are not asked for after an outage', async () => {
  const { service, model, form, setWorking, show } = openForm({ defaultCountMode: 'None' });
  setWorking(true);
  form.addItem(new List({ items: { path: 'Parts', template: new StandardListItem() } }));
  service.answers['GET Products(1)/Parts'] = { status: 503 };
  service.answers['DELETE Products(1)'] = { status: 204 };
  await show('/Products(1)');
  await (form.getBindingContext() as Context).delete();
  service.log.length = 0;
  // A second form reads another record with success, which is the moment when reads that failed
  // with 503 are tried again. The parts must be left out, because the record they belong to is
  // gone.
  const next = new VBox({ models: model }).bindObject('/Products(2)');
  await platform.flush();
  expect(service.log).toEqual(['GET Products(2)']);
  next.destroy();
  form.destroy();
});

it('a section does not show and change the record around it while its own is not there', async () => {
  const { service, model, form, fields, shown, setWorking, show } = openForm();
  setWorking(true);
  service.answers['GET Products(1)/Category'] = { status: 500 };
  (service.answers['GET Products(1)'] as any).d.Category = { __deferred: { uri: 'Category' } };
  await show('/Products(1)');
  expect(shown()).toEqual(['Saw', '']);
  fields[1].setValue('typed');
  // The pending change is held under the link and not under Products(1). Otherwise the text meant
  // for the category would have become the name of the product.
  expect([shown(), Object.keys(model.getPendingChanges())]).toEqual([
    ['Saw', 'typed'],
    ['Products(1)/Category'],
  ]);
  form.destroy();
});
