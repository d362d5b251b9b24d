/** Somebody ticks rows, searches, sorts and reads on, and others add and delete entries meanwhile. */
import { afterEach, expect, it, vi } from 'vitest';
import { CheckBox } from '../../../../src/kaw/m/CheckBox.ts';
import { CustomListItem } from '../../../../src/kaw/m/CustomListItem.ts';
import { List } from '../../../../src/kaw/m/List.ts';
import type { ListItemBase } from '../../../../src/kaw/m/ListItemBase.ts';
import { Text } from '../../../../src/kaw/m/Text.ts';
import { Filter } from '../../../../src/kaw/ui/model/Filter.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import type { ListBinding } from '../../../../src/kaw/ui/model/ListBinding.ts';
import type { Model } from '../../../../src/kaw/ui/model/Model.ts';
import { ODataModel } from '../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { Sorter } from '../../../../src/kaw/ui/model/Sorter.ts';
import { Random } from '../../../../tools/steady/Random.ts';
import { press } from '../../../support/gestures.ts';
import { HeldNetwork } from '../../../support/HeldNetwork.ts';
import { openOrders } from '../../../support/openOrders.ts';
import { type Product, ProductStore } from '../../../support/ProductStore.ts';
import { platform } from '../../../support/platform.ts';
import { ScriptedService } from '../../../support/ScriptedService.ts';
import { seeds } from '../../../support/seeds.ts';
import { shopMetadata } from '../../../support/shopMetadata.ts';
import { selectedIn } from './lists.ts';

interface Entry {
  ID: string;
  /** Searches look for it, and the data has "x" selected. */
  Note: string;
  /**
   * Rows of the two-way kind bind to this flag. The OData sources leave it out of what they write,
   * so there the selection can come from the note alone.
   */
  isTicked: boolean;
}

interface Source {
  model: Model;
  path: string;
  /** Has the model read the present entries. */
  refresh(): void;
}

const sources = {
  JSON(entries: Entry[]): Source {
    const model = new JSONModel();
    // The model gets a copy, so a tick that a two-way binding writes into the model does not reach
    // `entries` by itself. `followInput` has to fetch it.
    const refresh = () => model.setData({ Orders: structuredClone(entries) });
    return { model, path: '/Orders', refresh };
  },
  V2(entries: Entry[]): Source {
    const service = new ScriptedService(shopMetadata);
    const { products } = new ProductStore(service, 0);
    const model = new ODataModel(service.url);
    // Here the note travels as `Name` and the ID as a number, which is why the page filters and
    // formats by `Name` for this source.
    const write = ({ ID, Note }: Entry): Product => ({ ID: Number(ID), Name: Note, Price: '0' });
    const refresh = () => {
      // The array is refilled in place, since replacing it would leave the store with the old one.
      products.splice(0, products.length, ...entries.map(write));
      model.refresh();
    };
    return { model, path: '/Products', refresh };
  },
  V4(entries: Entry[]): Source {
    const { model, store } = openOrders([]);
    const refresh = () => {
      store.orders = entries.map(({ ID, Note }) => ({ ID, Note, Items: [] }));
      model.refresh();
    };
    return { model, path: '/Orders', refresh };
  },
};

class Page {
  readonly list: List;
  /** What should be selected. */
  readonly due = new Set<string>();
  /**
   * The source keeps a reference to this very array and reads it at each refresh. Change it in
   * place; a new array assigned here would no longer reach the model.
   */
  private readonly entries: Entry[] = [];
  private readonly source: Source;
  private readonly field: string;
  private readonly random: Random;
  private readonly isSingle: boolean;
  private readonly kind: 'unbound' | 'oneWay' | 'twoWay';
  private created = 0;

  constructor(name: keyof typeof sources, isSingle: boolean, random: Random) {
    this.random = random;
    this.isSingle = isSingle;
    // "unbound" rows know ticks only from the user, "oneWay" rows also read the note, and "twoWay"
    // rows write back. Only the JSON entries carry a flag to write to, so the other sources have
    // "oneWay" twice in the draw instead.
    this.kind = random.pick(['unbound', 'oneWay', name === 'JSON' ? 'twoWay' : 'oneWay']);
    this.field = name === 'V2' ? 'Name' : 'Note';
    this.source = sources[name](this.entries);
    // a row with a box of its own goes along with its entry
    const content = new (random.oneIn(2) ? CheckBox : Text)({ text: '{ID}' });
    const formatter = (note: string) => note === 'x';
    const settings = {
      unbound: {},
      oneWay: { selected: { path: this.field, targetType: 'any', mode: 'OneWay', formatter } },
      twoWay: { selected: '{isTicked}' },
    } as const;
    const template = new CustomListItem({ content, ...settings[this.kind] });
    this.list = new List({
      mode: isSingle ? 'SingleSelectLeft' : 'MultiSelect',
      growing: random.oneIn(2),
      growingThreshold: 3,
      items: { path: this.source.path, template, templateShareable: false },
      models: this.source.model,
    }).placeAt('area');
    // A single "x" among the six gives a bound list one selected entry to start with, which a list
    // for a single selection can still show.
    for (const note of 'yxzyzy') {
      this.create(note);
    }
    this.source.refresh();
  }

  /** Answers which of the rows are selected, and which should be. */
  compare(): [shown: string, due: string] {
    // Only rows that the list has now are compared. An ID in `due` may be hidden by a search or
    // wait below the growing threshold, and it has to show as selected once its row is back.
    const ids = this.list.getItems().map(idOf);
    return [selectedIn(this.list), ids.filter((id) => this.due.has(id)).join(' ')];
  }

  step(): void {
    // This must come before any step that refreshes the source: the model's data are then replaced
    // by `entries`, and ticks not yet fetched would be lost.
    this.followInput();
    const { list, random } = this;
    const rows = list.getItems();
    const binding = list.getBinding<ListBinding>('items')!;
    const note = random.pick(['x', 'y', 'z']);
    // One of these runs per call. Ticking is listed three times to make it more likely, and the
    // row is drawn inside the function, so nothing is drawn for a step that is not taken.
    const steps = [
      () => this.tick(random.pick(rows)),
      () => this.tick(random.pick(rows)),
      () => this.tick(random.pick(rows)),
      () => binding.filter(random.oneIn(2) ? [] : new Filter(this.field, 'EQ', note)),
      () => binding.sort(new Sorter('ID', random.oneIn(2))),
      () => this.create(this.isSingle ? 'y' : note),
      () => this.remove(),
      () => list.getGrowing() && list.requestItems(),
      () => this.tickAll(rows, random.oneIn(2)),
    ];
    random.pick(steps)();
  }

  private tick(row: ListItemBase | undefined): void {
    // A search may have left no rows to pick from.
    if (row) {
      // Pressing the selected row of a single selection leaves it selected, while in a multiple
      // selection it turns the tick off. This is worked out before `due` is cleared or changed.
      const isDue = this.isSingle || !this.due.has(idOf(row));
      if (this.isSingle) {
        this.due.clear();
      }
      this.due[isDue ? 'add' : 'delete'](idOf(row));
      press(row.getModeControl());
    }
  }

  private tickAll(rows: ListItemBase[], selected: boolean): void {
    if (!this.isSingle) {
      // Just the rows shown at this moment change in `due`; entries without a row keep what they
      // had.
      for (const row of rows) {
        this.due[selected ? 'add' : 'delete'](idOf(row));
      }
      this.list[selected ? 'selectAll' : 'removeSelections']();
    }
  }

  private create(Note: string): void {
    this.created += 1;
    // The first ID is 10. A run adds few enough entries for two digits to suffice, so sorting the
    // IDs as text or as numbers gives the same order.
    const entry = { ID: String(this.created + 9), Note, isTicked: Note === 'x' };
    this.entries.splice(this.random.below(this.entries.length + 1), 0, entry);
    // An unbound list does not look at the data, so there an "x" selects nothing.
    if (entry.isTicked && this.kind !== 'unbound') {
      this.due.add(entry.ID);
    }
    this.source.refresh();
  }

  /** But not the pick: then the data may tell of another one. */
  private remove(): void {
    const index = this.random.below(this.entries.length);
    // With no entries left the lookup falls back to an empty object, and the missing ID ends the
    // step.
    const { ID } = this.entries[index] ?? {};
    if (ID && !(this.isSingle && this.due.has(ID))) {
      this.due.delete(ID);
      this.entries.splice(index, 1);
      this.source.refresh();
    }
  }

  /** Others know what has been ticked in the data. */
  private followInput(): void {
    if (this.kind === 'twoWay') {
      // The entries are swapped for copies within the same array, because the source holds on to
      // it. The count of 100 is above what a run can create, so no old entry stays behind.
      this.entries.splice(0, 100, ...structuredClone(this.source.model.getProperty('/Orders')));
    }
  }
}

const idOf = (row: ListItemBase): string =>
  (row as CustomListItem).getContent()[0].getProperty('text');

afterEach(() => {
  vi.restoreAllMocks();
});

it.each(
  (['JSON', 'V2', 'V4'] as const).flatMap((name) =>
    seeds.flatMap((seed) => [true, false].map((isSingle) => ({ name, seed, isSingle }))),
  ),
)('what is selected stays so: $name, $seed, one: $isSingle', async ({ name, seed, isSingle }) => {
  // Page, steps and network draw from this one generator. An added or dropped draw anywhere
  // changes everything that follows for the same seed.
  const random = new Random(seed, 1);
  const page = new Page(name, isSingle, random);
  // The first rows are loaded before the network is held back, so that the steps have rows to work
  // on.
  await platform.flush();
  const network = new HeldNetwork((below) => random.below(below));
  for (let count = 0; count < 8; count += 1) {
    // A draw of 2 makes three steps, and a draw of 0 still makes one.
    for (let step = random.below(3); step >= 0; step -= 1) {
      page.step();
      await network.letThrough(random.below(3));
    }
    // In between, answers may be outstanding and list and data may differ. The comparison holds
    // only when all of them are in and the rendering is done.
    await network.finish();
    await platform.flush();
    const [shown, due] = page.compare();
    expect(shown).toBe(due);
  }
  page.list.destroy();
});
