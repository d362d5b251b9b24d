/*
 * Random edits of order items run against a list bound to a simulated server and, side by side,
 * against plain arrays of texts. Steps pick an item from the list, change it there and in
 * PlainOrders, and find its counterpart by its text, so texts have to be unique within an order.
 * The list can be switched to another order at any step, saving or not, and plain.shown has to
 * move along with its context. Once all is saved, view, plain texts and store are compared order
 * by order.
 */
import { afterEach, expect, it, vi } from 'vitest';
import type { Context } from '../../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import { HastyUser } from '../../../../../../support/HastyUser.ts';
import { ListViewer } from '../../../../../../support/ListViewer.ts';
import { createRows, openOrders } from '../../../../../../support/openOrders.ts';
import { seeds } from '../../../../../../support/seeds.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

/**
 * Item IDs repeat in every order, but Text carries the order's ID, so an item that turns up under
 * the wrong order gives itself away by its text.
 */
const ORDERS = createRows(3).map((order) => ({
  ...order,
  Items: ['a', 'b', 'c'].map((letter) => ({ ID: letter, Text: letter + order.ID })),
}));

/** The texts of the items of each order, as the user has left them. */
class PlainOrders {
  shown = 0;
  isSaving = false;
  private orders = ORDERS.map(({ Items }) => Items.map(({ Text }) => Text));
  private saved = structuredClone(this.orders);

  /** Of the order that is shown. */
  get texts(): string[] {
    return this.orders[this.shown]!;
  }

  /** What is changed while the server saves waits for the next time. */
  async save(submitted: Promise<unknown>): Promise<void> {
    // Copied before the wait, so saved becomes what was submitted. A text typed meanwhile is in
    // orders but not in saved, and a later cancel drops it. If the submission fails, saved stays
    // as it was.
    const orders = structuredClone(this.orders);
    this.isSaving = true;
    try {
      await submitted;
      this.saved = orders;
    } finally {
      this.isSaving = false;
    }
  }

  cancel(): void {
    // A copy, because the steps splice and overwrite these arrays in place and would otherwise
    // alter saved too.
    this.orders = structuredClone(this.saved);
  }
}

it.each(seeds)('each order keeps its items, whenever they are saved: %i', async (seed) => {
  const user = new HastyUser(seed);
  const { random, network } = user;
  const { model, store } = openOrders(structuredClone(ORDERS), {
    updateGroupId: 'save',
  });
  // then the items have no request of their own
  const areExpanded = random.oneIn(2);
  const orders = new ListViewer(
    model.bindList('/Orders', null, [], [], areExpanded ? { $expand: 'Items' } : {}),
  );
  await network.finish();
  const list = model.bindList(
    'Items',
    orders.contexts[0],
    [],
    [],
    areExpanded ? {} : { $count: random.oneIn(2) },
  );
  const viewer = new ListViewer(list);
  await network.finish();
  network.losesAnswers = false;
  network.trouble = random.pick([0, 4]);

  const plain = new PlainOrders();
  const textOf = (item: Context): string => item.getProperty('Text');
  const pick = () => random.pick(viewer.contexts as Context[]);
  const steps = {
    show() {
      plain.shown = random.below(ORDERS.length);
      list.setContext(orders.contexts[plain.shown]);
    },
    type(index: number) {
      const item = pick();
      if (item) {
        plain.texts[plain.texts.indexOf(textOf(item))] = `t${index}`;
        return item.setProperty('Text', `t${index}`, undefined, true);
      }
    },
    delete() {
      const item = pick();
      if (item) {
        // Taken now, so that after a failure the text returns to the order it came from, even if
        // another one is shown by then. It returns at the end, not at its old place.
        const { texts } = plain;
        const [text] = texts.splice(texts.indexOf(textOf(item)), 1);
        return item.delete().catch(() => texts.push(text!));
      }
    },
    create(index: number) {
      plain.texts.push(`n${index}`);
      return list.create({ Text: `n${index}` }).created();
    },
    // While a save is running nothing is submitted. Otherwise plain.save copies the texts in the
    // same go as the submission, before anything else can be typed.
    save: () => !plain.isSaving && plain.save(model.submitBatch('save')),
    cancel() {
      if (!plain.isSaving) {
        plain.cancel();
        model.resetChanges('save');
      }
    },
  };
  await user.act(25, Object.values(steps), () => {
    const strangers = list.aContexts.filter(
      (item) => !item?.getPath().startsWith(list.getContext()!.getPath()),
    );
    expect(strangers.map(String)).toEqual([]);
  });

  await user.calmDown();
  // The batch is awaited only after network.finish has let its answer through.
  const submitted = model.submitBatch('save');
  await network.finish();
  await submitted;
  for (const [index, order] of orders.contexts.entries()) {
    plain.shown = index;
    list.setContext(order);
    viewer.show(0);
    await network.finish();
    const texts = viewer.contexts.map((item) => textOf(item as Context)).sort();
    // Sorted, as places are not tracked: plain texts are pushed to the end whatever place the list
    // gives a new item.
    expect(texts).toEqual(plain.texts.sort());
    expect(store.orders[index]!.Items.map(({ Text }: { Text: string }) => Text).sort()).toEqual(
      texts,
    );
  }
  expect([model.hasPendingChanges(), user.crashes]).toEqual([false, []]);
});
