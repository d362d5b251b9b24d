/** A list that is searched, sorted, grown and typed into, while others add rows to it. */
import { afterEach, expect, it, vi } from 'vitest';
import { CustomListItem } from '../../../../../../src/kaw/m/CustomListItem.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { List } from '../../../../../../src/kaw/m/List.ts';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import { Sorter } from '../../../../../../src/kaw/ui/model/Sorter.ts';
import { press, type } from '../../../../../support/gestures.ts';
import { HastyUser } from '../../../../../support/HastyUser.ts';
import { createRows, openOrders } from '../../../../../support/openOrders.ts';
import { seeds } from '../../../../../support/seeds.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

const CURRENCIES = ['EUR', 'USD', 'JPY'];

// in the last one a row leaves under the user's hands while the list is read twice
it.each([...new Set([...seeds, 13])])(
  'shows all that was searched for, with what was typed: %i',
  async (seed) => {
    // The user and the data draw from one random source, so a seed repeats the run with the same
    // rows, limits and steps.
    const user = new HastyUser(seed);
    const { network, random } = user;
    const rows = createRows(4 + random.below(30)).map((row) => ({
      ...row,
      Currency: random.pick(CURRENCIES),
    }));
    const { model, store } = openOrders(rows, { autoExpandSelect: true });
    // With three rows to a page, a growing step of four does not fit into one answer.
    store.maxPageSize = random.pick([3, 1000]);
    const list = new List({
      models: model,
      growing: true,
      growingThreshold: 4,
      items: {
        path: '/Orders',
        parameters: { $count: random.oneIn(2) },
        template: new CustomListItem({ content: new Input({ value: '{Note}' }) }),
      },
    }).placeAt('content');
    const binding = list.getBinding('items') as ODataListBinding;
    await network.finish();
    // after that the entity is another one than the client knows
    network.losesAnswers = false;
    network.trouble = random.pick([0, 4]);

    // These three are the test's own record of what should be seen: the currency searched for
    // last, the rows added by others, and the last text typed into a row by its key.
    let wanted: string | undefined;
    const added = new Set<string>();
    const typed = new Map<string, string>();
    /** While a list is read its contexts know no data, but they keep their paths. */
    const shown = () =>
      list.getItems().map((item) => {
        const [input] = (item as CustomListItem).getContent() as [Input];
        return { id: /'(.*)'/.exec(item.getBindingContext()!.getPath())![1]!, input };
      });
    // Without a currency the search covers every row. The currency is looked up in the store,
    // where it stays known while the list is being read.
    const isWanted = (id: string) =>
      !wanted || store.orders.find(({ ID }) => ID === id)!.Currency === wanted;
    const search = (currency?: string) => {
      binding.filter(currency ? new Filter('Currency', 'EQ', currency) : []);
      wanted = currency;
    };
    /** The row into which the user was typing last. */
    let current: string | undefined;
    // Pressing the trigger ends the typing, so `typeOn` has nothing to continue until a row is
    // typed into again.
    const more = () => {
      current = undefined;
      press(document.getElementById(list.getId('trigger'))!);
    };
    // The object's values become the steps, so growing is listed twice under two names to give it
    // more weight.
    const steps = {
      search: () => search(random.pick([undefined, ...CURRENCIES])),
      more,
      moreAgain: more,
      sort: () => binding.sort(random.pick([[], [new Sorter('Currency', random.oneIn(2))]])),
      readAgain: () => binding.refresh(),
      type(index: number) {
        const row = random.pick(shown());
        if (row) {
          const field = row.input.getFocusDomRef() as HTMLInputElement;
          field.focus();
          // With the old text selected, typing replaces it, and `typed` can record the new text
          // without knowing the former one.
          field.select();
          type(`typed ${index}`);
          typed.set(row.id, `typed ${index}`);
          current = row.id;
        }
      },
      typeOn() {
        // The row is found by the focused element. It must also be the row typed into last,
        // otherwise the plus would be added to a text that `typed` may not know.
        const row = shown().find(({ input }) => input.getFocusDomRef() === document.activeElement);
        if (row && row.id === current) {
          type('+');
          typed.set(row.id, `${typed.get(row.id)}+`);
        }
      },
      addByOthers(index: number) {
        const [row] = createRows(1);
        added.add(`x${index}`);
        // The row goes to the front, which shifts the others: a page that skips three rows would
        // then begin with one the client already has.
        store.orders.unshift({ ...row, ID: `x${index}`, Currency: random.pick(CURRENCIES) });
      },
    };
    await user.act(20, Object.values(steps), () => {
      const ids = shown().map(({ id }) => id);
      // A key that is shown twice makes the set shorter than the list of keys, so the comparison
      // fails.
      expect(ids).toEqual([...new Set(ids)]);
      // who types into a former row finishes there, and also sees it a moment longer where a refresh has failed
      if (network.isQuiet && !binding.hasUnseenRows && !binding.bReadFailed) {
        expect(ids.filter((id) => !isWanted(id))).toEqual([]);
      }
    });

    await user.calmDown();
    // Leaving the field hands over the last text, and removing the sorting restores the order of
    // the store, on which the comparison below relies.
    (document.activeElement as HTMLElement).blur();
    binding.sort([]);
    // Changes that were refused during the steps are sent once more. The promise is awaited after
    // the network is finished, since it depends on those answers.
    const submitted = model.submitBatch('$auto');
    await network.finish();
    await submitted;
    // found rows wait for a press where somebody has been typing
    await new Promise((resolve) => setTimeout(resolve, 450));
    // With no row in view there may be nothing to grow from, so the last search is repeated to
    // read the list from its start.
    if (shown().length === 0) {
      search(wanted);
      await network.finish();
    }
    for (let length = 0; length < store.orders.length; length += 4) {
      more();
      await network.finish();
    }
    const isOld = ({ id }: { id: string }) => !added.has(id);
    // The typed text takes precedence over the store, so a text that was lost on both sides is
    // noticed too. Rows added by others are left out of both sides, since the list may not have
    // read them.
    const expected = store.orders
      .filter(({ ID }) => isWanted(ID))
      .map(({ ID, Note }) => ({ id: ID, text: typed.get(ID) ?? Note }));
    expect(
      shown()
        .filter(isOld)
        .map(({ id, input }) => ({ id, text: input.getValue() })),
    ).toEqual(expected.filter(isOld));
    // This also covers rows that the last search hides: what was typed into them must have reached
    // the server.
    expect(store.orders.filter(({ ID, Note }) => Note !== (typed.get(ID) ?? Note))).toEqual([]);
    expect([model.hasPendingChanges(), user.crashes]).toEqual([false, []]);
    list.destroy();
  },
);
