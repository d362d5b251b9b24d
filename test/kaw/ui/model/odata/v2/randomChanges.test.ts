/*
 * Plays random series of user actions against a scripted product service whose answers are held
 * back, and checks that list, model and service agree once everything has been answered. The first
 * test works on list bindings with a window of rows, on a network that may also make trouble, and
 * keeps a record of what was typed and which callbacks are due. The second puts a real list with
 * input fields on the page and compares the rendered fields with the store. In both, one generator
 * made from the seed feeds the settings, the network and the steps, so an added or moved draw
 * changes the whole run of a seed.
 */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { CustomListItem } from '../../../../../../src/kaw/m/CustomListItem.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { List } from '../../../../../../src/kaw/m/List.ts';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v2/Context.ts';
import type {
  ListParameters,
  ODataListBinding,
} from '../../../../../../src/kaw/ui/model/odata/v2/ODataListBinding.ts';
import { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { Sorter } from '../../../../../../src/kaw/ui/model/Sorter.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import { ProductStore } from '../../../../../support/ProductStore.ts';
import randomNumbers from '../../../../../support/randomNumbers.ts';
import { ScriptedService } from '../../../../../support/ScriptedService.ts';
import { seeds } from '../../../../../support/seeds.ts';
import { shopMetadata } from '../../../../../support/shopMetadata.ts';

/** A list with the window that its user sees. */
class Viewer {
  start = 0;
  length = 5;
  rows: Context[] = [];
  readonly binding;

  /**
   * The handlers are attached before initialize, so that events it raises already fill the rows.
   * The field show exists by then, since field initializers run before the constructor's body.
   */
  constructor(model: ODataModel, parameters: ListParameters) {
    this.binding = model.bindList('/Products', null, undefined, undefined, parameters);
    this.binding.attachRefresh(this.show).attachChange(this.show).initialize();
  }

  /**
   * An arrow function, because it is handed over as an event handler and still has to find its own
   * viewer. It also has to be called by hand after start or length has been changed, since plain
   * assignments raise no event.
   */
  readonly show = () => {
    this.rows = this.binding.getContexts(this.start, this.length, 3) as Context[];
  };

  /**
   * Reads from the model at the time of the call, so names changed since the last show are seen,
   * while the set of rows stays that of the last show.
   */
  get names(): string[] {
    return this.rows.map((row) => row.getProperty('Name'));
  }
}

it.each(seeds)('loses nothing, whatever fails and comes late: %i', async (seed) => {
  const random = randomNumbers(seed);
  // A value that is given twice is drawn twice as often: pick(true, true, false) is true in two of
  // three cases. The arguments are evaluated first, so a random number inside them is drawn even
  // if another value wins.
  const pick = <T>(...values: T[]): T => values[random(values.length)];
  for (const level of ['error', 'warning'] as const) {
    vi.spyOn(Log, level).mockImplementation(() => {});
  }
  const service = new ScriptedService(shopMetadata);
  const store = new ProductStore(service, random(25));
  store.maxPageSize = pick(3, 10, 1000);
  const network = new HeldNetwork(random);
  network.trouble = pick(0, 3, 8);
  const model = new ODataModel(service.url, {
    useBatch: pick(true, true, false),
    refreshAfterChange: pick(true, false),
    defaultCountMode: pick('Request', 'Inline', 'None', 'Both'),
    sequentializeRequests: pick(true, false, false),
  });
  const viewer = new Viewer(model, {
    operationMode: pick('Default', 'Default', 'Client', 'Auto'),
    threshold: pick(0, 5, 100),
  });
  const second = new Viewer(model, { createdEntitiesKey: 'second' });
  const { binding } = viewer;
  await network.finish();

  // What the user expects to read in a row, by its context. Setting a name again keeps the row's
  // place in the map, so keys and values can be compared as two lists in the same order.
  const typed = new Map<Context, string>();
  // Rows whose deletion was asked for. They may stay in the viewer's rows until the next show, and
  // withRow must not work on them again.
  const deleted = new Set<Context>();
  const calls: { name: string; count: number }[] = [];
  // Enters the call before the operation starts and hands out its counter, so that an answer that
  // never comes is noticed as a count of 0.
  const expectCall = (name: string) => {
    const call = { name, count: 0 };
    calls.push(call);
    return () => {
      call.count += 1;
    };
  };
  // Success and error share one counter: either of them makes it 1, while both together would make
  // it 2 and fail the check at the end.
  const callbacks = (name: string) => {
    const end = expectCall(name);
    return { success: end, error: end };
  };
  const submit = () => model.submitChanges(callbacks('submit'));
  /** A row that the user sees, and that is on the server if that is wanted. */
  const withRow = (work: (row: Context) => void, isSaved = false) => {
    // With no rows the index finds nothing, and the step does nothing.
    const row = viewer.rows[random(viewer.rows.length)];
    if (row && !deleted.has(row) && !(isSaved && row.isTransient())) {
      work(row);
    }
  };

  const steps: ((text: string) => unknown)[] = [
    submit,
    submit,
    (text) => {
      const canBeAtEnd = binding.isLengthFinal();
      // As long as the length isn't final, a row is created only if the first one wasn't created
      // at the end. Creating at the end is tried only with a final length, and then in one of
      // three cases.
      if (canBeAtEnd || !binding.isFirstCreateAtEnd()) {
        typed.set(binding.create({ Name: text }, canBeAtEnd && random(3) === 0), text);
      }
    },
    (text) => typed.set(second.binding.create({ Name: text }), text),
    (text) => {
      // These products go past the lists and aren't entered in typed; only their callbacks are
      // followed.
      const settings = { ...callbacks('create'), groupId: pick(undefined, 'changes') };
      model.create('/Products', { Name: text }, settings);
    },
    (text) => withRow((row) => model.setProperty('Name', text, row) && typed.set(row, text)),
    () =>
      withRow((row) => {
        const end = expectCall('delete');
        // The row is given up before the server has answered. Both outcomes of the promise go to
        // the counter, which also keeps a failed deletion from becoming an unhandled rejection.
        deleted.add(row);
        typed.delete(row);
        row.delete().then(end, end);
      }),
    () =>
      withRow((row) => {
        // Takes the typed name back, so nothing is expected of the row any more. Only saved rows
        // come here, as the last argument of withRow demands.
        model.resetChanges([row.getPath()]);
        typed.delete(row);
      }, true),
    () =>
      withRow((row) => {
        const end = expectCall('side effects');
        const urlParameters = { $expand: 'Category/Products' };
        model.requestSideEffects(row, { urlParameters }).then(end, end);
      }, true),
    () => binding.refresh(),
    () => binding.sort(pick(undefined, new Sorter('Name'), new Sorter('Name', true))),
    () => binding.filter(pick(undefined, undefined, new Filter('ID', 'GT', random(10)))),
    () => pick(binding.suspend, binding.resume, binding.resume).call(binding),
    () => {
      // The window may be empty, since the length can be drawn as 0.
      Object.assign(viewer, { start: pick(0, random(20)), length: random(12) });
      viewer.show();
    },
    () => {
      const handle = model.read('/Products', callbacks('read'));
      // Half of the reads are aborted at once, and these too must call back exactly once. The
      // function is called without its handle, so abort can't rely on this.
      return pick(() => {}, handle.abort)();
    },
    () => store.touch(store.products[random(store.products.length)]),
    () => network.finish(),
  ];
  for (let step = 0; step < 40; step++) {
    // The step's number is in the text, so a wrong name tells which step wrote it.
    await steps[random(steps.length)](`n${step}`);
    await network.letThrough(random(4));

    // Holds after every step, whether the change is unsent, on its way or refused: what was typed
    // stays readable in the model.
    expect([...typed.keys()].map((row) => row.getProperty('Name'))).toEqual([...typed.values()]);
    // where a row moves when it is changed, it may come again with the next page
    const rows = binding.aSorters.length ? [] : viewer.rows;
    // A row that is there twice makes the set smaller: a, b, a gives 2 instead of 3.
    expect(new Set(rows).size).toBe(rows.length);
  }

  network.trouble = 0;
  // A random step may have left the binding suspended, and then it would not follow what comes
  // now.
  binding.resume();
  await network.finish();
  for (let round = 0; round < 3; round++) {
    // others may have changed the same products
    store.products.forEach(({ ID }) => void model.read(`/Products(${ID})`));
    // The reads have to be answered before the submit, so that the changes are sent on top of what
    // the service has now.
    await network.finish();
    submit();
    await network.finish();
  }
  // the answer to a deletion may have been lost
  const left = [...typed].filter(([row]) => store.find(row.getPath()));
  expect(left.map(([row]) => store.find(row.getPath())?.Name)).toEqual(
    left.map(([, name]) => name),
  );
  // A pending change is accepted only for an entity that the store doesn't have.
  expect(Object.keys(model.getPendingChanges()).filter((key) => store.find(key))).toEqual([]);
  // Leaves the calls with a count of 0 or of more than 1, so a failure shows them by name. Submits
  // without any change are in here as well.
  expect(calls.filter(({ count }) => count !== 1)).toEqual([]);
  expect(model.iPendingDeferredRequests).toBe(0);

  for (const list of [viewer, second]) {
    // The window is made wide because names covers only the rows in it, and it's compared with the
    // whole store.
    Object.assign(list, { start: 0, length: 100 });
    list.binding.refresh();
    for (const limit of [0, random(12), random(12)]) {
      const isDescending = random(2) === 1;
      list.binding.filter(new Filter('ID', 'GT', limit)).sort(new Sorter('Name', isDescending));
      await network.finish();
      const names = store.products.filter(({ ID }) => ID > limit).map(({ Name }) => Name);
      // Names are compared as strings, so n10 comes before n2.
      expect(list.names).toEqual(isDescending ? names.sort().reverse() : names.sort());
      expect([list.binding.getLength(), list.binding.isLengthFinal()]).toEqual([
        names.length,
        true,
      ]);
    }
  }
  model.destroy();
});

it.each(seeds)('is shown by a list as the service has it: %i', async (seed) => {
  const random = randomNumbers(seed);
  const pick = <T>(...values: T[]): T => values[random(values.length)];
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const service = new ScriptedService(shopMetadata);
  const store = new ProductStore(service, random(20));
  store.maxPageSize = pick(3, 10, 1000);
  const network = new HeldNetwork(random);
  const model = new ODataModel(service.url, {
    useBatch: pick(true, false),
    refreshAfterChange: pick(true, false),
    defaultCountMode: pick('Request', 'Inline', 'None', 'Both'),
    defaultBindingMode: 'TwoWay',
  });
  const list = new List({
    models: model,
    growing: pick(true, false),
    growingThreshold: 4,
    items: {
      path: '/Products',
      parameters: { operationMode: pick('Default', 'Default', 'Client', 'Auto'), threshold: 100 },
      template: new CustomListItem({ content: [new Input({ value: '{Name}' })] }),
    },
  }).placeAt('content');
  await network.finish();
  const binding = list.getBinding('items') as ODataListBinding;
  const inputs = () => list.getItems().map((item) => (item as CustomListItem).getContent()[0]);
  // Without growing the step does nothing, and the delegate isn't touched.
  const grow = () => list.getGrowing() && list._oGrowingDelegate!.requestNewPage();

  const steps: ((text: string) => unknown)[] = [
    () => model.submitChanges(),
    (text) => binding.create({ Name: text }),
    (text) => (pick(...inputs()) as Input | undefined)?.setValue(text),
    () => {
      // An empty list gives no input to pick, hence the optional calls.
      const row = pick(...inputs())?.getBindingContext() as Context | undefined;
      row?.delete().catch(() => {});
    },
    () => binding.refresh(),
    () => binding.sort(pick(undefined, new Sorter('Name'), new Sorter('ID', true))),
    () => binding.filter(pick(undefined, undefined, new Filter('ID', 'GT', random(10)))),
    grow,
    () => network.finish(),
  ];
  for (let step = 0; step < 30; step++) {
    await steps[random(steps.length)](`n${step}`);
    await network.letThrough(random(4));
  }
  // The last submit isn't awaited here but by the finish after the search below.
  for (let round = 0; round < 3; round++) {
    await network.finish();
    model.submitChanges();
  }

  binding.filter(new Filter('ID', 'GT', random(9))).sort(new Sorter('ID', true));
  await network.finish();
  const limit = binding.aFilters[0].oValue1 as number;
  const names = store.products.filter(({ ID }) => ID > limit).map(({ Name }) => Name);
  // A page has 4 rows: 9 names give the pages 0, 1 and 2, which is enough for the rows beyond the
  // first page.
  for (let page = 0; page < names.length / 4; page++) {
    grow();
    await network.finish();
  }
  // Taken from the document and not from the controls, so that the rendering is checked too. The
  // sorter is descending by ID, which is the store's order reversed.
  const shown = [...document.querySelectorAll<HTMLInputElement>('#content input')];
  expect(shown.map(({ value }) => value)).toEqual(names.reverse());
  expect(model.getPendingChanges()).toEqual({});
  list.destroy();
  model.destroy();
});
