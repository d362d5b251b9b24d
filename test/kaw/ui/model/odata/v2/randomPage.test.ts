/** A list of products with inputs, a form, and the parts of a product, whose user does not wait for the server. */
import { expect, it } from 'vitest';
import { CustomListItem } from '../../../../../../src/kaw/m/CustomListItem.ts';
import { Input } from '../../../../../../src/kaw/m/Input.ts';
import { List } from '../../../../../../src/kaw/m/List.ts';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v2/Context.ts';
import type { ODataListBinding } from '../../../../../../src/kaw/ui/model/odata/v2/ODataListBinding.ts';
import { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { Sorter } from '../../../../../../src/kaw/ui/model/Sorter.ts';
import { key, press, type } from '../../../../../support/gestures.ts';
import { HastyUser } from '../../../../../support/HastyUser.ts';
import { ProductStore } from '../../../../../support/ProductStore.ts';
import { ScriptedService } from '../../../../../support/ScriptedService.ts';
import { seeds } from '../../../../../support/seeds.ts';
import { shopMetadata } from '../../../../../support/shopMetadata.ts';

/**
 * Relies on the input being the first content of a row, as the template in showList has it.
 */
const inputsOf = (list: List) =>
  list.getItems().map((row) => (row as CustomListItem).getContent()[0] as Input);
const textsOf = (list: List) => inputsOf(list).map((input) => input.getValue());

/** A growing list, with what its user does to it. */
function showList(model: ODataModel, path: string, value: string) {
  const template = new CustomListItem({ content: [new Input({ value })] });
  const list = new List({
    models: model,
    growing: true,
    growingThreshold: 4,
    items: { path, template },
  }).placeAt('content');
  // Gives the ID of the trigger, or false while it isn't shown; grow needs the ID to press it.
  const trigger = () => list._oGrowingDelegate!.isTriggerShown() && list.getId('trigger');
  return {
    list,
    // Looked up at every call and not kept, so the caller gets the binding that the list has now.
    binding: () => list.getBinding('items') as ODataListBinding,
    canGrow: () => !!trigger(),
    // Does nothing without a trigger, so it can be drawn as a step at any time.
    grow: () => trigger() && press(trigger() as string),
  };
}

/**
 * Where saved rows and a count that leaves them out come in an unlucky order; in the first one the user types into a
 * form whose product can't be read.
 */
const UNLUCKY = [44, 55, 127, 151, 524, 1147];

it.each([...seeds, ...UNLUCKY])(
  'in the end it shows what the server has, and that has what was typed: %i',
  async (seed) => {
    const user = new HastyUser(seed);
    const { network, random } = user;
    // Set before the model exists, so that its first requests already run under these rules.
    Object.assign(network, { losesAnswers: false, sendsPages: true });
    const service = new ScriptedService(shopMetadata);
    const store = new ProductStore(service, 5 + random.below(12));
    store.maxPageSize = random.pick([3, 1000]);
    const model = new ODataModel(service.url, {
      useBatch: random.pick([true, true, false]),
      refreshAfterChange: random.pick([true, true, false]),
      defaultCountMode: random.pick(['Request', 'Inline', 'None']),
      defaultBindingMode: 'TwoWay',
    });
    const products = showList(model, '/Products', '{Name}');
    // The path is relative: the list has no parts until show gives it a product as context.
    const parts = showList(model, 'Parts', '{Text}');
    const form = new Input({ models: model, value: '{Name}' }).placeAt('content');
    await network.finish();
    // Set only after the first products have been loaded, so every run starts from a filled page.
    network.trouble = random.pick([0, 6]);

    /** By row, and with the product above it. */
    const typed = new Map<Context, { text: string; owner?: Context }>();
    // Rows that the user has deleted with success. They are added to the rows in the list, so that
    // a wanted deletion doesn't look like a loss.
    let gone = 0;
    // The number of rows, with the deleted ones, that the list must not fall below; 0 while
    // nothing can be expected.
    let most = 0;
    let isSearching = false;
    let hasSearchFailed = false;
    let needsRefresh = false;
    // The latest answer decides: a success after a failure makes the refresh at the end needless.
    parts.binding().attachDataReceived((event) => {
      needsRefresh = !!event.getParameter('error');
    });
    // The undefined in front gives the draw something to take when the list is empty, and lets a
    // step now and then do nothing.
    const pickPart = () => random.pick([undefined, ...inputsOf(parts.list)]);
    const pick = () => random.pick([undefined, ...inputsOf(products.list)]);
    const show = (row: Context) => parts.list.setBindingContext(row);
    const addPart = (text: string) => {
      // A part can only be added while the product above it has data. The owner is kept with the
      // part, since the list may show another product later.
      const owner = parts.list.getBindingContext() as Context | undefined;
      if (owner?.getObject()) {
        const row = parts.binding().create({ Text: text }, parts.binding().isLengthFinal());
        typed.set(row, { text, owner });
      }
    };
    const search = (ask: (binding: ODataListBinding) => void) => {
      // A search may find fewer rows, so the old minimum is dropped. The handler is attached
      // before the search is asked for, in order not to miss its answer.
      most = 0;
      isSearching = true;
      products.binding().attachEventOnce('dataReceived', (event) => {
        isSearching = false;
        hasSearchFailed = !!event.getParameter('error');
      });
      ask(products.binding());
    };
    /** Into a field that the user need not leave. */
    const enter = (input: Input | undefined, text: string, owner?: Context) => {
      // An input that isn't rendered has no field, and then nothing is typed or recorded.
      const field = input?.getFocusDomRef() as HTMLInputElement | undefined;
      if (input && field) {
        field.focus();
        // The selected text is replaced by what is typed; without this the new text would be added
        // to the old one.
        field.select();
        // the row of a part may have another context by now
        for (const [row, { text: former }] of typed) {
          if (former === field.value) {
            typed.delete(row);
          }
        }
        type(text);
        // The form is bound to an object and may have no context yet, so its context is made from
        // the path. The inputs in rows have no such binding and use the context of their row.
        const path = input.getObjectBinding()?.getResolvedPath();
        typed.set(path ? model.getContext(path) : (input.getBindingContext() as Context), {
          text,
          owner,
        });
        // In the other half of the cases the text stays in the field until the focus leaves it.
        if (random.oneIn(2)) {
          key('ENTER');
        }
      }
    };
    const enterPart = (input: Input | undefined, text: string) =>
      enter(input, text, parts.list.getBindingContext() as Context);
    const steps: ((index: number) => unknown)[] = [
      () => model.submitChanges(),
      () => model.submitChanges(),
      products.grow,
      products.grow,
      parts.grow,
      (index) => enter(pick(), `typed${index}`),
      (index) => enter(pick(), `typed${index}`),
      () => {
        const row = pick()?.getBindingContext() as Context | undefined;
        // Binds by path, so the form reads the product on its own and doesn't share the row's
        // context.
        return row && form.bindObject(row.getPath());
      },
      (index) => form.getBindingContext()?.getObject() && enter(form, `form${index}`),
      (index) => {
        const text = `new${index}`;
        typed.set(products.binding().create({ Name: text }), { text });
      },
      (index) => {
        const text = `set${index}`;
        const row = products.binding().create({ Name: text });
        typed.set(row, { text });
        // Has to come before the parts are added, because addPart takes the product from the
        // list's context.
        show(row);
        // Gives three to five parts: for seed 55 the remainder is 1, so a to d are added. Their
        // letters ascend, which the check of the order at the end relies on.
        for (const name of ['a', 'b', 'c', 'd', 'e'].slice(0, 3 + (seed % 3))) {
          addPart(`${name} of ${index}`);
        }
      },
      () => {
        const row = pick()?.getBindingContext() as Context | undefined;
        return row && show(row);
      },
      (index) => addPart(`part${index}`),
      (index) => enterPart(pickPart(), `text${index}`),
      (index) => enterPart(pickPart(), `text${index}`),
      async () => {
        const row = pick()?.getBindingContext() as Context | undefined;
        // A failed deletion throws here, so the row is neither counted as gone nor taken out of
        // typed.
        await row?.delete();
        if (row) {
          gone += 1;
          typed.delete(row);
        }
      },
      () => search((binding) => binding.filter(new Filter('ID', 'GT', random.below(6)))),
      () => search((binding) => binding.sort(new Sorter('ID', random.oneIn(2)))),
      () => products.binding().refresh(),
    ];
    const isRed = (input: Input) => input.getValueState() === 'Error';
    if (seed % 5 === 0) {
      store.refusedWord = 'bad';
      // Corrects the first refused product or form and the first refused part. Without a red field
      // enter gets undefined and does nothing.
      const mend = (index: number) => {
        enter([...inputsOf(products.list), form].find(isRed), `mended${index}`);
        enterPart(inputsOf(parts.list).find(isRed), `mended part${index}`);
      };
      steps.push(
        (index) => enter(pick(), `bad${index}`),
        (index) => enter(pick(), `bad${index}`),
        (index) => enterPart(pickPart(), `bad${index}`),
        ...[mend, mend, mend],
      );
    }
    const deletedByOthers: string[] = [];
    if (seed % 3 === 0) {
      steps.push(() => {
        // An index behind the last product removes nothing: with 10 products, 20 of the 30 draws
        // leave the store as it is.
        const deleted = store.products.splice(random.below(30), 1);
        deletedByOthers.push(...deleted.map(({ ID }) => `/Products(${ID})`));
      });
    }
    if (seed % 4 === 0) {
      // the form's product is on its way, or can't be read, and others work on it
      const open = () => {
        const product = random.pick(store.products);
        return product && form.bindObject(`/Products(${product.ID})`);
      };
      // Typing may come before the form has its data, but only for a product that the store still
      // has.
      const write = (index: number) =>
        store.find(form.getObjectBinding()?.getResolvedPath() ?? '') &&
        enter(form, `early${index}`);
      const changeByOthers = () => {
        const product = random.pick(store.products);
        // Only the price is changed, so the names that the user has typed remain the expected
        // ones.
        Object.assign(product ?? {}, { Price: '7' });
        store.touch(product);
      };
      steps.push(open, write, open, write, write, changeByOthers, changeByOthers);
    }
    await user.act(30, steps, () => {
      // With 8 rows the minimum becomes 8. After a deletion by the user it is 7 + 1, which is
      // enough; if a row vanished by itself, 7 would fail.
      const count = products.list.getItems().length + gone;
      if (!network.isQuiet) {
        return;
      }
      expect(count + deletedByOthers.length).toBeGreaterThanOrEqual(most);
      // found rows wait for who is typing into one of the former, and a moment longer
      const areFound =
        products.list.getItems().length <= products.binding()._getContexts(0, 1000).length;
      most = isSearching || hasSearchFailed || !areFound ? 0 : count;
    });

    // Leaving the field hands over a text that was typed without ENTER; it has to happen before
    // things calm down, so that its request is still sent.
    (document.activeElement as HTMLElement).blur();
    await user.calmDown();
    // found rows wait for a press where somebody has been typing
    await new Promise((resolve) => setTimeout(resolve, 450));
    if (hasSearchFailed || deletedByOthers.length) {
      // Asking again with the same filters repeats a search that failed, and lets the list notice
      // what others have deleted.
      products.binding().filter(products.binding().aFilters);
    }
    if (needsRefresh) {
      parts.binding().refresh();
    }
    for (let round = 0; round < 6; round++) {
      model.submitChanges();
      await network.finish();
      for (const [key, { Name = '', Text = '' }] of Object.entries(model.getPendingChanges())) {
        // What is still refused gets a new text, which the next round submits. A pending text of a
        // part is recognized by its Text, anything else is taken as a product's Name.
        if (`${Name}${Text}`.includes('bad')) {
          model.setProperty(`/${key}/${Text ? 'Text' : 'Name'}`, 'mended');
        }
      }
    }
    for (const list of [products, parts]) {
      // The bound of 20 pages ends the loop even if the trigger stays.
      for (let page = 0; list.canGrow() && page < 20; page++) {
        // the first page fails, and the user asks for it again
        network.trouble = page === 0 ? 20 : 0;
        list.grow();
        await network.finish();
      }
      network.trouble = 0;
    }
    // Without a filter the limit is 0.
    const limit = (products.binding().aFilters[0]?.oValue1 as number) ?? 0;
    const names = store.products.filter(({ ID }) => ID > limit).map(({ Name }) => Name);
    // Both sides are sorted, since only the content counts here and not the place of created rows.
    expect(textsOf(products.list).sort()).toEqual(names.sort());
    const shown = form.getBindingContext()?.getPath();
    expect(form.getValue()).toBe((shown && store.find(shown)?.Name) ?? '');
    expect(service.log.filter((line) => line.includes("('id-"))).toEqual([]);
    const ownerPath = parts.list.getBindingContext()?.getPath() ?? '';
    const owner = store.find(ownerPath)?.ID;
    const own = store.parts.filter(({ Product }) => Product === owner).map(({ Text }) => Text);
    const made = own.filter((text) => text.includes(' of '));
    // The parts that were added to a new product in one go must be stored in the order of their
    // letters.
    expect(made).toEqual(made.toSorted());
    // Others remove only the product from the store and leave its parts there, so the two lists
    // can't be compared then.
    if (!deletedByOthers.includes(ownerPath)) {
      expect(textsOf(parts.list).sort()).toEqual(own.sort());
    }
    const saved = [
      ...store.products.map(({ Name }) => Name),
      ...store.parts.map(({ Text }) => Text),
    ];
    // For a product the owner is the row itself. A part is only wanted if its product still has
    // data, and neither is wanted if others have deleted the product.
    const wanted = [...typed].flatMap(([row, { text, owner = row }]) =>
      (owner === row || owner.getObject()) && !deletedByOthers.includes(owner.getPath())
        ? [{ text }]
        : [],
    );
    const isLost = ({ text }: { text: string }) => !saved.includes(text) && !text.startsWith('bad');
    expect(wanted.filter(isLost)).toEqual([]);
    expect(model.getPendingChanges()).toEqual({});
    expect([...inputsOf(products.list), ...inputsOf(parts.list), form].filter(isRed)).toEqual([]);
    expect(user.crashes).toEqual([]);

    products.list.destroy();
    parts.list.destroy();
    form.destroy();
    model.destroy();
  },
);
