/** An entity that a page has in two places that read it apart: in a list, and in a form bound to its path. */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { VBox } from '../../../../../../src/kaw/m/VBox.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import type { Row } from '../../../../../support/EntityStore.ts';
import { key, type } from '../../../../../support/gestures.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import { METADATA_WITH_ITEMS, openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';

/**
 * Changes of this update group wait until submitBatch names it. Tests that want them sent without
 * a save pass '$auto' instead.
 */
const GROUP = 'changes';

/**
 * Builds a list of two orders and a form for the first of them, each with a field for Note and one
 * for Code. The form has an absolute path, so it does not get its data from the list's row. The
 * returned functions look up controls and store values when called, so they follow rows that come
 * and go.
 */
async function openPage(autoExpandSelect = true, updateGroupId = GROUP) {
  const orders = openOrders(2, { autoExpandSelect, updateGroupId });
  const { model, store, urls } = orders;
  const template = new VBox({
    items: [new Input({ value: '{Note}' }), new Input({ value: '{Code}' })],
  });
  const list = new VBox({ models: model, items: { path: '/Orders', template } });
  const form = new VBox({
    models: model,
    items: [new Input({ value: '{Note}' }), new Input({ value: '{Code}' })],
  }).bindObject({ path: "/Orders('1')" });
  list.placeAt('content');
  form.placeAt('content');
  await platform.flush();
  // The requests of opening the page are taken out of the record here, so that later counts start
  // from zero.
  urls();

  const fieldsOf = (box: unknown) => (box as VBox).getItems() as Input[];
  return {
    ...orders,
    list,
    form,
    // This is the row on top at the time of the call. Once order 1 is deleted, that is the row of
    // order 2.
    row: () => fieldsOf(list.getItems()[0]),
    fields: () => fieldsOf(form),
    // The order is first row, second row, form. After order 1 is deleted only two values are left,
    // those of the remaining row and of the form.
    notes: () => [...list.getItems(), form].map((box) => fieldsOf(box)[0]!.getValue()),
    // Reads the first order in the store, which is order 1 only as long as that has not been
    // deleted.
    saved: () => [store.orders[0]!.Note, store.orders[0]!.Code],
    // The flush after the batch lets the page take in what the answer brings about, so callers can
    // check the fields right away.
    async save() {
      await model.submitBatch(GROUP);
      await platform.flush();
    },
    close() {
      list.destroy();
      form.destroy();
    },
  };
}

type Page = Awaited<ReturnType<typeof openPage>>;

/**
 * The inputs of one row or form share their binding context, so the first one is enough to find
 * it.
 */
const contextOf = ([field]: Input[]) => field!.getBindingContext() as Context;

/**
 * Selecting the old text first makes the typed one replace it instead of being added to it, and
 * ENTER hands the value over to the binding.
 */
function enter(input: Input, text: string): void {
  input.focus();
  (input.getFocusDomRef() as HTMLInputElement).select();
  type(text);
  key('ENTER');
}

it('what is saved in one place is in view in the other, and can be changed there', async () => {
  const page = await openPage();
  // The places take turns, so the second and third save each start from a state that was saved
  // from the other place.
  for (const [index, place] of [page.fields, page.row, page.fields].entries()) {
    enter(place()[0]!, `New ${index}`);
    await page.save();
    // The first column is the stored note and the other three are what the page shows. In the
    // round with index 1 this gives New 1, New 1, Note 2, New 1: column 2 is the second row, which
    // must stay as it is.
    expect([page.saved()[0], ...page.notes()]).toEqual(
      [0, 1, 2, 3].map((column) => (column === 2 ? 'Note 2' : `New ${index}`)),
    );
  }
  page.close();
});

it('changes in both places are saved together, or one after the other when they leave at once', async () => {
  const page = await openPage();
  enter(page.fields()[0]!, 'Form');
  // The two places change different properties of the same entity before one save, so neither may
  // push the other's change out.
  enter(page.row()[1]!, 'Row');
  await page.save();
  expect([page.saved(), page.fields()[1]!.getValue()]).toEqual([['Form', 'Row'], 'Row']);

  enter(page.fields()[0]!, 'Again');
  // This batch is not awaited, so the row's change is entered while the form's is still on its way
  // and has to go out in the save that follows.
  const saving = page.model.submitBatch(GROUP);
  enter(page.row()[1]!, 'Too');
  await Promise.all([saving, page.save()]);
  // Pending changes are checked too, as the right values in the store would not show that a change
  // was left waiting.
  expect([page.saved(), page.model.hasPendingChanges()]).toEqual([['Again', 'Too'], false]);
  page.close();
});

// Each function makes the answer to a save out of a copy of order 2. The first one ignores the
// copy and sends no body at all.
it.each([
  ['says nothing of the saved entity', () => ({ status: 204 })],
  ['tells of another one instead', (other: Row) => ({ json: { ...other } })],
])(
  'a server that %s changes no other value, and the next save is accepted',
  async (_what, answer) => {
    for (const [first, second] of [
      ['row', 'fields'],
      ['fields', 'row'],
    ] as const) {
      const page = await openPage();
      // The copy has values that are found nowhere else, Other and X, so they would be noticed
      // wherever they turned up on the page.
      page.failures.push(answer({ ...page.store.orders[1]!, Note: 'Other', Code: 'X' }));
      enter(page[first]()[0]!, 'New');
      await page.save();
      // The saved text stays in both places, and the second row keeps Note 2 although the answer
      // may have carried that row's key with another note.
      expect(page.notes()).toEqual(['New', 'Note 2', 'New']);
      // Code was empty from the start, and X from the wrong entity must not fill it.
      expect(page[first]()[1]!.getValue()).toBe('');

      // The next save comes from the other place, which shows that this one too can still send a
      // change that the service accepts.
      enter(page[second]()[0]!, 'Next');
      await page.save();
      expect([page.saved()[0], ...page.notes()]).toEqual(['Next', 'Next', 'Note 2', 'Next']);
      page.close();
    }
  },
);

it('a place that could not be read again shows what has become of the entity meanwhile', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  // The first name is the place whose reading fails, the second the place where the entity is
  // changed meanwhile.
  for (const [read, changed] of [
    ['row', 'fields'],
    ['fields', 'row'],
  ] as const) {
    const page = await openPage();
    // Unlike the outer function of this name, this one takes the name of a place and looks the
    // field up anew, because the deletion below changes which controls there are.
    const contextOf = (place: typeof read) => page[place]()[0]!.getBindingContext() as Context;
    // Asks for data, has the change saved, and only then lets the request for the data go out and
    // fail. The place that was to be read again thus has to learn of the change without an answer
    // of its own.
    const readAgainWhile = async (change: () => void) => {
      const row = contextOf('row');
      // For the list the header context is used, which stands for the whole list rather than for
      // one row.
      const reader = read === 'row' ? row.getList()!.getHeaderContext()! : contextOf('fields');
      // The group 'reads' keeps the request waiting until it is submitted by name. The rejection
      // is expected, so it is swallowed here.
      const reading = reader.requestSideEffects([''], 'reads').catch(() => {});
      await platform.flush();
      change();
      await page.save();
      // The failure is queued after the save, or else it would hit the change instead of the
      // reading.
      page.failures.push(500);
      await Promise.all([page.model.submitBatch('reads'), reading]);
      await platform.flush();
    };

    await readAgainWhile(() => enter(page[changed]()[0]!, 'New'));
    expect([page.saved()[0], ...page.notes()]).toEqual(['New', 'New', 'Note 2', 'New']);
    // The place whose reading failed must be able to save as well, not only show the right text.
    enter(page[read]()[0]!, 'Next');
    await page.save();
    expect([page.saved()[0], ...page.notes()]).toEqual(['Next', 'Next', 'Note 2', 'Next']);

    // who presses "Delete" leaves the field
    (document.activeElement as HTMLElement).blur();
    await readAgainWhile(() => contextOf(changed).delete());
    // One order is left, the list shows only its note, and the form is empty.
    expect([page.store.orders.length, ...page.notes()]).toEqual([1, 'Note 2', '']);
    page.close();
  }
  vi.restoreAllMocks();
});

// The second column is the place where the entity is changed, and it is the other one than the
// place that reads. For the list and its row that is the form, for both kinds of form it is the
// row.
it.each<[string, 'row' | 'fields', (page: Page) => unknown]>([
  ['a list', 'fields', (page) => page.list.getBinding('items')!.refresh()],
  ['a row', 'fields', (page) => contextOf(page.row()).requestRefresh()],
  ['a form', 'row', (page) => contextOf(page.fields()).requestRefresh()],
  ['a new form', 'row', (page) => page.form.unbindObject().bindObject("/Orders('1')")],
])(
  '%s that was asked for before a change or deletion, and comes after it, shows what has become of the entity',
  async (_what, place, read) => {
    // Has the reading start first and end last, with a change or deletion answered in between, and
    // returns the number of orders left together with the notes on the page.
    const overtakenBy = async (change: (context: Context) => unknown) => {
      // With '$auto' the change goes out by itself, so no save has to be timed against the held
      // requests.
      const page = await openPage(true, '$auto');
      let isLast = false;
      // The callback gives 0 at first and, while isLast is set, the highest number under its
      // bound: for a bound of 2 that is 1. This is how the later change overtakes the reading.
      const network = new HeldNetwork((below) => (isLast ? below - 1 : 0));
      // other fields of the entity are asked for once it is gone
      vi.spyOn(Log, 'error').mockImplementation(() => {});
      // Some of these calls return a promise and some do not, so the result is wrapped before a
      // possible rejection is swallowed.
      Promise.resolve(read(page)).catch(() => {});
      // The reading has to get ahead of the change by one step, so that its answer still has the
      // old state.
      await network.letThrough(1);
      isLast = true;
      change(contextOf(page[place]()));
      await network.letThrough(2);
      isLast = false;
      await network.finish();
      // The values are collected before the page is closed, as its controls are destroyed then.
      const seen = [page.store.orders.length, ...page.notes()];
      page.close();
      vi.restoreAllMocks();
      return seen;
    };
    // The late answer still has Note 1, which must not replace New in either place.
    expect(await overtakenBy((context) => context.setProperty('Note', 'New'))).toEqual([
      2,
      'New',
      'Note 2',
      'New',
    ]);
    // The late answer still has the deleted order, which must not come back into the list or the
    // form.
    expect(await overtakenBy((context) => context.delete())).toEqual([1, 'Note 2', '']);
  },
);

it.each([true, false])(
  'a list that is read after a change has what others made of the entity since, with ETags: %s',
  async (hasETags) => {
    const page = await openPage(true, '$auto');
    // This is the store's own object, so setting a property on it is a change by another user that
    // the page knows nothing of.
    const [order] = page.store.orders;
    order!.Code = 'OLD';
    if (!hasETags) {
      // The replacement removes the tag instead of renewing it, so the later call for the other
      // user's change leaves none either. Without tags the page cannot tell from them which state
      // is newer.
      page.store.touch = (row) => {
        delete row['@odata.etag'];
      };
      page.store.orders.forEach(page.store.touch);
    }
    // The list reads again to take in OLD and, in the second case, rows that have no ETag.
    await (page.list.getBinding('items') as ODataListBinding).requestRefresh();
    const network = new HeldNetwork(() => 0);
    contextOf(page.row()).setProperty('Note', 'New');
    // The change is let one step ahead before the list is read, so the list's answer is the newer
    // of the two.
    await network.letThrough(1);
    page.list.getBinding('items')!.refresh();
    order!.Code = 'HERS';
    page.store.touch(order!);
    await network.finish();
    // New is the user's own change and HERS came after it. Keeping everything from the change's
    // answer would leave OLD in the second field.
    expect(page.row().map((field) => field.getValue())).toEqual(['New', 'HERS']);
    page.close();
    vi.restoreAllMocks();
  },
);

it('a list that was asked for before a change of what its rows lead to, and comes after it, shows the change', async () => {
  const { model, store, operations } = openOrders(1, { autoExpandSelect: true });
  const { Customer: customer } = store.orders[0]!;
  // The change is merged into the customer that the order in the store refers to, so an order read
  // later would have the new city as well.
  operations.Customers = ({ body }) => ({ json: Object.assign(customer, body) });
  const list = new VBox({
    models: model,
    items: { path: '/Orders', template: new Input({ value: '{Customer/City}' }) },
  });
  await platform.flush();
  let isLast = false;
  const network = new HeldNetwork((below) => (isLast ? below - 1 : 0));
  const [field] = list.getItems() as Input[];
  list.getBinding('items')!.refresh();
  await network.letThrough(1);
  isLast = true;
  // The row is an order, but the changed value belongs to the customer it leads to. The late
  // answer of the list therefore has to be corrected below the order, not on it.
  contextOf([field!]).setProperty('Customer/City', 'New');
  await network.letThrough(2);
  isLast = false;
  await network.finish();
  expect([customer.City, (list.getItems()[0] as Input).getValue()]).toEqual(['New', 'New']);
  list.destroy();
  vi.restoreAllMocks();
});

// The function gives the context for the second change. In the second case it first submits the
// group, so the change of Note goes out in a batch of its own and that of Code in the next.
it.each([
  ['from two places', (page: Page) => contextOf(page.fields())],
  [
    'from one place in two saves',
    (page: Page) => {
      page.model.submitBatch(GROUP);
      return contextOf(page.row());
    },
  ],
])(
  'a form that was asked for before changes %s went out together shows both',
  async (_places, findNext) => {
    const page = await openPage();
    page.store.orders[0]!.Code = 'OLD';
    let isLast = false;
    const network = new HeldNetwork((below) => (isLast ? below - 1 : 0));
    // This binding belongs to neither the list nor the form, and it selects both properties that
    // are about to be changed.
    const other = page.model.bindContext("/Orders('1')", undefined, { $select: 'Note,Code' });
    // The promise is kept and awaited only at the end, because its answer is held back until the
    // changes are through.
    const reading = other.requestObject();
    await network.letThrough(1);
    isLast = true;
    contextOf(page.row()).setProperty('Note', 'New');
    findNext(page).setProperty('Code', 'NEW');
    page.model.submitBatch(GROUP);
    await network.letThrough(2);
    isLast = false;
    await network.finish();
    const { '@odata.etag': eTag } = page.store.orders[0]!;
    // The ETag has to be the store's latest too. New values with an old tag would make the next
    // change from here a conflict.
    expect(await reading).toMatchObject({ Note: 'New', Code: 'NEW', '@odata.etag': eTag });
    other.destroy();
    page.close();
    vi.restoreAllMocks();
  },
);

it.each(['change', 'deletion'])(
  'a %s is in view in a list that comes back to the record that it had shown before',
  async (change) => {
    const { model, store, operations } = openOrders(
      2,
      { autoExpandSelect: true },
      METADATA_WITH_ITEMS,
    );
    const [first] = store.orders;
    // The key has a space and parentheses, characters that also matter in the path of an entity,
    // so matching records by their path is put to the test too.
    first!.Items[0].ID = 'left (1)';
    // Answers for the parts under their own address. A deletion empties the array, a change is
    // merged into the part, and a read has no body, so it gets the part as it is.
    operations.Items = ({ method, body }) => {
      first!.Items = method === 'DELETE' ? [] : [{ ...first!.Items[0], ...body }];
      return method === 'DELETE' ? { status: 204 } : { json: { value: first!.Items } };
    };
    const open = (path: string) =>
      new VBox({ models: model, items: { path, template: new Input({ value: '{Text}' }) } });
    // The first list has a relative path and shows nothing until it gets an order as context. The
    // second reads the parts on its own.
    const [parts, all] = [open('Items'), open('/Items')];
    const orders = model.bindList('/Orders');
    const [contexts] = await Promise.all([orders.requestContexts(), platform.flush()]);
    // The list passes through both orders and stays at the second, so it has shown the parts of
    // the first and left them.
    for (const order of contexts) {
      parts.setBindingContext(order);
      await platform.flush();
    }
    // The part is changed through the other list, while the first one is showing another order.
    const item = contextOf(all.getItems() as Input[]);
    const changed = change === 'change' ? item.setProperty('Text', 'changed') : item.delete();
    await Promise.all([changed, platform.flush()]);
    // Going back may bring up what the list had read earlier, which is out of date by now.
    parts.setBindingContext(contexts[0]!);
    await platform.flush();
    const texts = (parts.getItems() as Input[]).map((field) => field.getValue());
    expect(texts).toEqual(change === 'change' ? ['changed'] : []);
    parts.destroy();
    all.destroy();
  },
);

it('what was typed last is saved, in whichever place', async () => {
  const page = await openPage();
  // The same property is typed three times in two places without a save in between, so the order
  // of typing decides, not the order of the places.
  for (const [first, second] of [
    [page.row, page.fields],
    [page.fields, page.row],
  ] as const) {
    enter(first()[0]!, 'First');
    enter(second()[0]!, 'Second');
    enter(first()[0]!, 'Last');
    await page.save();
    expect([page.saved()[0], ...page.notes()]).toEqual(['Last', 'Last', 'Note 2', 'Last']);
  }
  page.close();
});

it('what was typed last is saved also when the first save meets a conflict', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  for (const [first, second] of [
    ['row', 'fields'],
    ['fields', 'row'],
  ] as const) {
    // The steps are what happens between the first conflict and the last save: nothing, a change
    // of the other property, or a second conflict.
    for (const lastStep of ['save', 'change more', 'save twice'] as const) {
      const page = await openPage();
      // The order gets a new state behind the page's back, so the first save is refused.
      page.store.touch(page.store.orders[0]!);
      enter(page[first]()[0]!, 'First');
      enter(page[second]()[0]!, 'Last');
      await page.save();
      if (lastStep === 'change more') {
        enter(page[first]()[1]!, 'More');
      } else if (lastStep === 'save twice') {
        // Another outside change makes the second save fail as well, and only the third one gets
        // through. Last must outlive both refusals.
        page.store.touch(page.store.orders[0]!);
        await page.save();
      }
      await page.save();
      expect([page.saved()[0], ...page.notes()]).toEqual(['Last', 'Last', 'Note 2', 'Last']);
      page.close();
    }
  }
  vi.restoreAllMocks();
});

it('a text that was refused does not come after a newer one of the other place', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const page = await openPage(true, '$auto');
  // With '$auto' the text goes out at once and meets this failure, which leaves First as a refused
  // change of the form.
  page.failures.push(500);
  enter(page.fields()[0]!, 'First');
  await platform.flush();
  enter(page.row()[0]!, 'Last');
  await platform.flush();
  // The form shows Last too, although its own refused text was First.
  expect(page.notes()).toEqual(['Last', 'Note 2', 'Last']);
  // A further change in the form would be the occasion to send the refused one along. The store
  // must end up with Last and More, and nothing may be left waiting.
  enter(page.fields()[1]!, 'More');
  await platform.flush();
  expect([page.saved(), page.model.hasPendingChanges()]).toEqual([['Last', 'More'], false]);
  vi.restoreAllMocks();
  page.close();
});

it('what another user has changed since one place was read is not overwritten from there', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const page = await openPage();
  const { store } = page;
  store.orders[0]!.Code = 'Hers';
  store.touch(store.orders[0]!);
  // Only the form is read again. From here on it knows of Hers, while the row still has the old
  // Code.
  await (page.form.getBindingContext() as Context).requestRefresh();

  // the service answers with the new state alone
  page.failures.push({ status: 204, headers: { etag: store.orders[0]!['@odata.etag'] } });
  enter(page.fields()[0]!, 'Form');
  await page.save();
  // The row has taken over the note that the form saved, but the answer had no body, so it could
  // not learn of the new Code from it.
  expect(page.notes()[0]).toBe('Form');
  // The row must send the state it has really seen. Taking over the tag of the form's save would
  // let Mine replace a value that was never in view there.
  enter(page.row()[1]!, 'Mine');
  await page.save();
  expect(store.orders[0]!.Code).toBe('Hers');
  vi.restoreAllMocks();
  page.close();
});

it('a deletion empties the other place too, and what was typed there is sent to nobody', async () => {
  // The first flag says whether the row or the form deletes, the second whether the text is typed
  // in the other place only after that.
  for (const [isRow, isTypedLater] of [
    [true, false],
    [true, true],
    [false, false],
  ]) {
    const page = await openPage();
    // The fields and the context are taken before the steps, since row() would give the second
    // order's row once the first one is gone.
    const other = isRow ? page.fields() : page.row();
    const context = (isRow ? page.row() : page.fields())[0]!.getBindingContext() as Context;
    const steps = [() => enter(other[0]!, 'Lost'), () => context.delete()];
    for (const step of isTypedLater ? steps.reverse() : steps) {
      step();
    }
    await page.save();

    expect([page.list.getItems().length, page.fields()[0]!.getValue()]).toEqual([1, '']);
    // The typed text must not stay behind as a pending change, as there is no entity left that it
    // could be saved to.
    expect([page.model.hasPendingChanges(), page.store.orders.length]).toEqual([false, 1]);
    page.close();
  }
});

it.each([
  ['what is shown', true],
  ['all', false],
])(
  'after a conflict the change of another user is in view, and the next try is accepted: reads %s',
  async (_what, autoExpandSelect) => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    for (const place of ['row', 'fields'] as const) {
      const page = await openPage(autoExpandSelect);
      const { store, model, urls } = page;
      store.orders[0]!.Code = 'Hers';
      store.touch(store.orders[0]!);
      enter(page[place]()[0]!, 'Mine');
      await page.save();
      // The typed text stays in its field, while the other field already shows what the other user
      // wrote.
      expect(page[place]().map((field) => field.getValue())).toEqual(['Mine', 'Hers']);
      // The store has not taken Mine, and the change is still pending. The two requests are the
      // most that the refusal may cost the page.
      expect([page.saved(), urls().length, model.hasPendingChanges()]).toEqual([
        ['Note 1', 'Hers'],
        2,
        true,
      ]);

      // Nothing is typed again: the change that was kept is sent once more and now starts from the
      // state with Hers.
      await page.save();
      expect([page.saved(), model.hasPendingChanges()]).toEqual([['Mine', 'Hers'], false]);

      store.touch(store.orders[0]!);
      // The first deletion is refused because of the new state, so the count stays at 2. The
      // second one is accepted and leaves 1.
      for (const count of [2, 1]) {
        const context = page[place]()[0]!.getBindingContext() as Context;
        // The first of the two promises is rejected, which is expected here.
        context.delete().catch(() => {});
        await page.save();
        expect([store.orders.length, page.list.getItems().length]).toEqual([count, count]);
      }
      page.close();
    }
    vi.restoreAllMocks();
  },
);

it('who gives up a change after a conflict sees what the other user has written', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  for (const place of ['row', 'fields'] as const) {
    const page = await openPage();
    const { store, model } = page;
    Object.assign(store.orders[0]!, { Note: 'Hers' });
    store.touch(store.orders[0]!);
    enter(page[place]()[0]!, 'Mine');
    await page.save();
    // A second text after the conflict makes sure that giving up does not merely lead back to the
    // first one.
    enter(page[place]()[0]!, 'Mine too');
    model.resetChanges(GROUP);
    await platform.flush();
    // The field falls back to Hers and not to Note 1, the value it had before the user typed.
    expect([page[place]()[0]!.getValue(), page.saved()[0]]).toEqual(['Hers', 'Hers']);
    page.close();
  }
});

it('a change that is refused gives way to the one before it, which still waits to be saved', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const page = await openPage();
  const row = contextOf(page.row());
  // This change waits in the page's group until it is reset at the end. The reset may reject its
  // promise, hence the catch.
  row.setProperty('Note', 'Mine').catch(() => {});
  page.store.orders[0]!.Note = 'Hers';
  page.store.touch(page.store.orders[0]!);
  // Reads the note again while Mine is waiting, so Hers becomes the value underneath it.
  await row.requestSideEffects(['Note'], '$auto');
  page.failures.push(500);
  // The same property is now changed in another group, which sends it at once and is refused.
  await expect(row.setProperty('Note', 'Refused', '$auto')).rejects.toThrow();
  // The refused text gives way to Mine, which was never sent, and not to the value from the
  // service.
  expect(page.notes()[0]).toBe('Mine');
  page.model.resetChanges(GROUP);
  // With Mine gone too, the value that was read in between appears, not Note 1 from the beginning.
  expect(page.notes()[0]).toBe('Hers');
  page.close();
});
