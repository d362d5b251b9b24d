/** Services number new rows from the last one that is left, so that one can get the key of another that was just deleted. */
import { afterEach, expect, it, vi } from 'vitest';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { VBox } from '../../../../../../src/kaw/m/VBox.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import { openOrders } from '../../../../../support/openOrders.ts';

// This also runs after a failed case, so a mock left behind there does not reach the next one.
afterEach(() => {
  vi.restoreAllMocks();
});

const deleteRow = (row: Context) => row.delete();

// Each act gets the context of the second row in the first list and the context of the same record
// in the second list. The cases differ only in who starts the deletion: the row itself, its twin,
// or the model by path.
it.each<[string, string, (row: Context, sameInOtherList: Context) => unknown]>([
  ['a record', '/Orders', deleteRow],
  ['a record of another list', '/Orders', (_row, other) => other.delete()],
  ['a record by its path', '/Orders', ({ oModel, sPath }) => oModel.delete(sPath)],
  ['a part that two lists share', 'Items', deleteRow],
])(
  'a new row stays, and what is typed there, though the deletion of %s with its key is answered later',
  async (_what, path, act) => {
    const rows = () => ['1', '2'].map((ID) => ({ ID, Text: ID }));
    const { model, store } = openOrders([{ ID: '1', Items: rows() }, { ID: '2' }], {
      autoExpandSelect: true,
    });
    // The parts are told apart by Text and the orders by Note, so the typed value is looked up
    // under the name that the path calls for.
    const property = path === 'Items' ? 'Text' : 'Note';
    const template = new Input({ value: `{${property}}` });
    // '/Orders' is absolute, while 'Items' is resolved against order 1, to which the page is
    // bound. Both lists of a case therefore show the same records.
    const lists = [1, 2].map(() => new VBox({ items: { path, template } }));
    const page = new VBox({ models: model, items: lists }).bindObject("/Orders('1')");
    const network = new HeldNetwork((below) => below - 1);
    await network.finish();
    const [row, other] = lists.map((list) => list.getItems()[1]!.getBindingContext() as Context);

    // Nothing waits for the deletion here, since it must still be under way when the new row is
    // created.
    act(row!, other!);
    await network.letThrough(1);
    // The new row takes key 2, which the row being deleted had until now.
    const created = (lists[0]!.getBinding('items') as ODataListBinding).create({ ID: '2' }, true);
    await network.letThrough(2);
    // The creation has been answered, but the network still holds something back. Without this
    // check the case could pass although the deletion was answered first.
    expect([created.isTransient(), network.isQuiet]).toEqual([false, false]);
    const field = lists[0]!.getItems()[0] as Input;
    field.setValue('typed');
    await network.finish();

    const saved = path === 'Items' ? store.orders[0]!.Items : store.orders;
    // The store has the new record at its end, while the list shows it on top. A length of 2 means
    // record 1 and the new one.
    expect([saved.at(-1)[property], saved.length]).toEqual(['typed', 2]);
    // The context must be the very object that create returned, not a new one for the same key.
    expect(lists[0]!.getItems().map((item) => item.getBindingContext())[0]).toBe(created);
    expect([field.getValue(), lists[0]!.getItems().length]).toEqual(['typed', 2]);
    page.destroy();
  },
);
