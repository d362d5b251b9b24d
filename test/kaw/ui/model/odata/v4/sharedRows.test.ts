/** Two lists in a form that show the same parts of its record, such as a table and a summary of it. */
import { afterEach, expect, it, vi } from 'vitest';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { VBox } from '../../../../../../src/kaw/m/VBox.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import type { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import type { Row } from '../../../../../support/EntityStore.ts';
import { HastyUser } from '../../../../../support/HastyUser.ts';
import { openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';
import { seeds } from '../../../../../support/seeds.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

/**
 * The texts equal the IDs, so an expected text also tells which row it belongs to. Changes go to
 * the group 'later' and wait there until a test submits or resets them.
 */
function openForm() {
  const orders = openOrders([{ ID: '1', Items: ['a', 'b', 'c'].map((ID) => ({ ID, Text: ID })) }], {
    autoExpandSelect: true,
    updateGroupId: 'later',
  });
  const createList = () =>
    new VBox({
      items: { path: 'Items', template: new Input({ value: '{Text}', placeholder: '{ID}' }) },
    });
  // Both lists bind the relative path Items and get model and record from the form, so they stay
  // empty until the form has a binding context.
  const lists = [createList(), createList()] as const;
  const form = new VBox({ models: orders.model, items: [...lists] });
  return { ...orders, form, lists };
}

const fieldsOf = (list: VBox) => list.getItems() as Input[];
const textsOf = (list: VBox) => fieldsOf(list).map((field) => field.getValue());
const bindingOf = (list: VBox) => list.getBinding('items') as ODataListBinding;
const contextOf = (field: Input | undefined) => field?.getBindingContext() as Context | undefined;
/**
 * The flush is started along with the batch so that its traffic is worked off. A rejected batch
 * does not end the test here; the expectations that follow have to judge the outcome.
 */
const save = (model: ODataModel) =>
  Promise.allSettled([model.submitBatch('later'), platform.flush()]);

it('what is added or deleted in one is so in the other, and both can go on', async () => {
  const { form, lists, model, store } = openForm();
  const [table, summary] = lists;
  const see = () => [textsOf(table), textsOf(summary)];
  form.bindObject("/Orders('1')");
  await platform.flush();

  const created = bindingOf(table).create({ Text: 'new' }, true).created();
  // Index 1 is 'a' here, not 'b': the row just created in the table must already stand at index 0
  // of the summary, with no flush in between. The next expectation relies on this, as it misses
  // 'a' only.
  const deleted = contextOf(fieldsOf(summary)[1])!.delete();
  await platform.flush();
  expect(see()).toEqual(Array(2).fill(['new', 'b', 'c']));
  await save(model);
  await Promise.all([created, deleted]);
  for (const [index, field] of fieldsOf(table).entries()) {
    field.setValue(`text ${index}`);
  }
  await save(model);
  expect(see()).toEqual(Array(2).fill(['text 0', 'text 1', 'text 2']));
  // The store appends the created item, while the lists keep it on top. So 'text 0', typed into
  // the first field, ends up last here.
  expect(store.orders[0]!.Items.map(({ Text }: Row) => Text)).toEqual([
    'text 1',
    'text 2',
    'text 0',
  ]);
  form.destroy();
});

it('a field goes on with a row that is pushed off the page by a new one of the other list', async () => {
  const { form, lists, model, store } = openForm();
  const template = new Input({ value: '{Text}' });
  // With a length of 3 the page is full from the start, so a new first row pushes 'c' out of it.
  const page = new VBox({ items: { path: 'Items', length: 3, template } });
  form.addItem(page).bindObject("/Orders('1')");
  await platform.flush();
  // This field stands outside the form and holds the context of 'c' by itself. It has to stay
  // usable when the page has no row for that context any more.
  const field = new Input({ models: model, value: '{Text}' });
  field.setBindingContext(contextOf(fieldsOf(page)[2]));

  bindingOf(lists[0]).create({ Text: 'new' }, true);
  await platform.flush();
  field.setValue('typed');
  await save(model);
  expect(textsOf(page)).toEqual(['new', 'a', 'b']);
  // 'typed' has replaced 'c', a row that the page no longer shows at this point.
  expect(store.orders[0]!.Items.map(({ Text }: Row) => Text)).toEqual(['a', 'b', 'typed', 'new']);
  field.destroy();
  form.destroy();
});

it('a field goes on with a row of one list when its deletion in the other is taken back', async () => {
  const { form, lists, model, store } = openForm();
  form.bindObject("/Orders('1')");
  await platform.flush();
  const field = new Input({ models: model, value: '{Text}' });
  // The field takes its context from the second list, while the deletion below goes through the
  // first one, so the two have to agree on the row 'b'.
  field.setBindingContext(contextOf(fieldsOf(lists[1])[1]));

  // Nothing has been submitted, so the deletion can still be taken back. Its promise may then
  // reject, and the empty handler keeps that from failing the run.
  contextOf(fieldsOf(lists[0])[1])!
    .delete()
    .catch(() => {});
  await platform.flush();
  model.resetChanges('later');
  await platform.flush();
  field.setValue('typed');
  await save(model);
  expect(lists.map(textsOf)).toEqual(Array(2).fill(['a', 'typed', 'c']));
  expect(store.orders[0]!.Items[1].Text).toBe('typed');
  field.destroy();
  form.destroy();
});

it('new rows stay in view, and deleted ones away, when the record is read for side effects', async () => {
  const { form, lists, model, store } = openForm();
  const see = () => lists.map(textsOf);
  // This is the store's own array, not a copy. Pushing to it later changes the data of the service
  // behind the back of the model.
  const [{ Items: items }] = store.orders as [Row];
  form.bindObject("/Orders('1')");
  await platform.flush();
  bindingOf(lists[0])
    .create({ Text: 'new' }, true)
    .created()!
    .catch(() => {});
  contextOf(fieldsOf(lists[0])[1])!
    .delete()
    .catch(() => {});
  items.push({ ID: 'd', Text: 'by others' });

  // The read goes out in $auto while creation and deletion still wait in 'later'. The service
  // therefore answers with 'a', 'b', 'c' and 'd' and knows nothing of 'new', so the pending
  // changes have to be laid over its answer.
  const read = (form.getBindingContext() as Context).requestSideEffects(['Items'], '$auto');
  await Promise.all([read, platform.flush()]);
  expect(see()).toEqual(Array(2).fill(['new', 'b', 'c', 'by others']));
  model.resetChanges('later');
  await platform.flush();
  // The reset removes 'new' and brings back 'a', but 'by others' came from the service and stays.
  expect(see()).toEqual(Array(2).fill(['a', 'b', 'c', 'by others']));
  form.destroy();
});

it.each(seeds)('both show what is saved, however hasty the user is: %i', async (seed) => {
  const user = new HastyUser(seed);
  const { network, random } = user;
  const { form, lists, model, store } = openForm();
  // A page size of 2 makes the service split the three items over more than one answer; with 1000
  // they fit into one.
  store.maxPageSize = random.pick([2, 1000]);
  const isNew = random.oneIn(3);
  // In the first case the order itself is unsaved. That is why the steps below skip resetChanges
  // for it: a reset would take back the very record that the form shows.
  if (isNew) {
    form.setBindingContext(model.bindList('/Orders').create({ Note: 'new' }, true));
  } else {
    form.bindObject("/Orders('1')");
  }
  await network.finish();

  // There may be no field to pick when a list is empty or cut off from the form, hence the
  // optional calls where this is used.
  const pickField = () => random.pick(fieldsOf(random.pick(lists)));
  await user.act(24, [
    (index) => pickField()?.setValue(`typed ${index}`),
    (index) =>
      bindingOf(random.pick(lists))
        .create({ Text: `new ${index}` }, true, random.oneIn(2))
        .created(),
    () => contextOf(pickField())?.delete(),
    () => model.submitBatch('later'),
    () => !isNew && model.resetChanges('later'),
    () => lists[1].setBindingContext(random.oneIn(2) ? null : undefined),
    () => (form.getBindingContext() as Context).requestSideEffects(['Items'], '$auto'),
  ]);
  // The steps may have left the second list with null, which cuts it off from the form. With
  // undefined it inherits the form's context again, and without this line it could be empty in the
  // comparison.
  lists[1].setBindingContext(undefined);
  // The second round takes along whatever the first one leaves pending.
  for (const _again of [1, 2]) {
    await Promise.all([model.submitBatch('later'), network.finish()]);
  }

  const saved: string[] = store.orders.at(-1)!.Items.map(({ Text }: Row) => Text);
  // New rows may stand at the top or at the end of a list, but the store has its own order, so
  // both sides are sorted. The two lists are then compared unsorted, as they must agree on the
  // order as well.
  expect(textsOf(lists[0]).sort()).toEqual(saved.sort());
  expect([textsOf(lists[1]), model.hasPendingChanges(), user.crashes]).toEqual([
    textsOf(lists[0]),
    false,
    [],
  ]);
  form.destroy();
});

it('both show a line that was added at the end when the page has them read again after the save', async () => {
  const { form, lists, model, store } = openForm();
  const [table, summary] = lists;
  const parameters = { $expand: { Items: true } };
  const template = new Input({ value: '{Note}' });
  const list = new VBox({ models: model, items: { path: '/Orders', parameters, template } });
  await platform.flush();
  const record = contextOf(fieldsOf(list)[0])!;
  form.setBindingContext(record);
  await platform.flush();
  bindingOf(table).create({ Text: 'new' }, true, true);
  await save(model);
  store.touch(store.orders[0]!);
  // Both reads are requested before the flush, so they overlap: one for the Note of all rows, the
  // other for Note and Items of the record that the form shows.
  bindingOf(list).getHeaderContext()!.requestSideEffects(['Note'], '$auto');
  record.requestSideEffects(['Items', 'Note'], '$auto');
  await platform.flush();
  expect([textsOf(table), textsOf(summary)]).toEqual(Array(2).fill(['a', 'b', 'c', 'new']));
  form.destroy();
  list.destroy();
});

it.each([true, false])(
  'what is typed into an empty last line is saved, and all others stay in view (the form shows a row: %s)',
  async (showsRow) => {
    const { form, lists, model, store } = openForm();
    const [table] = lists;
    const parameters = { $count: true, $expand: { Items: true } };
    const template = new Input({ value: '{Note}' });
    const list = new VBox({ models: model, items: { path: '/Orders', parameters, template } });
    await platform.flush();
    // The form either shares the context of the list's row or reads the same order through a
    // binding of its own.
    if (showsRow) {
      form.setBindingContext(contextOf(fieldsOf(list)[0]));
    } else {
      form.bindObject("/Orders('1')");
    }
    await platform.flush();
    // The last argument makes the row inactive: it is in view as an empty line but is not saved
    // until somebody edits it. The refresh that follows must not drop it.
    bindingOf(table).create({}, true, true, true);
    await platform.flush();
    bindingOf(list).refresh();
    await platform.flush();
    expect(lists.map(textsOf)).toEqual(Array(2).fill(['a', 'b', 'c', '']));

    fieldsOf(table)[3]!.setValue('typed');
    await save(model);
    expect(lists.map(textsOf)).toEqual(Array(2).fill(['a', 'b', 'c', 'typed']));
    const saved = store.orders[0]!.Items[3];
    expect(saved).toMatchObject({ Text: 'typed' });
    // what the service has added is in view, too
    expect(lists.map((rows) => fieldsOf(rows)[3]!.getPlaceholder())).toEqual([saved.ID, saved.ID]);
    // The new line belongs to an order and is not an order itself, so the count of the outer list
    // stays at 1.
    expect(bindingOf(list).getHeaderContext()!.getProperty('$count')).toBe(1);
    form.destroy();
    list.destroy();
  },
);
