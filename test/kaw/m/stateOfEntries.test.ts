/** What the user does to an entry stays with it when others come or go, where no model keeps it. */
import { expect, it } from 'vitest';
import { CheckBox } from '../../../src/kaw/m/CheckBox.ts';
import { Column } from '../../../src/kaw/m/Column.ts';
import { ColumnListItem } from '../../../src/kaw/m/ColumnListItem.ts';
import { ComboBox } from '../../../src/kaw/m/ComboBox.ts';
import { DatePicker } from '../../../src/kaw/m/DatePicker.ts';
import { HBox } from '../../../src/kaw/m/HBox.ts';
import { IconTabBar } from '../../../src/kaw/m/IconTabBar.ts';
import { IconTabFilter } from '../../../src/kaw/m/IconTabFilter.ts';
import { List } from '../../../src/kaw/m/List.ts';
import { MessageStrip } from '../../../src/kaw/m/MessageStrip.ts';
import { Panel } from '../../../src/kaw/m/Panel.ts';
import { RadioButton } from '../../../src/kaw/m/RadioButton.ts';
import { RadioButtonGroup } from '../../../src/kaw/m/RadioButtonGroup.ts';
import { SegmentedButton } from '../../../src/kaw/m/SegmentedButton.ts';
import { SegmentedButtonItem } from '../../../src/kaw/m/SegmentedButtonItem.ts';
import { StandardListItem } from '../../../src/kaw/m/StandardListItem.ts';
import { Table } from '../../../src/kaw/m/Table.ts';
import { Text } from '../../../src/kaw/m/Text.ts';
import { VBox } from '../../../src/kaw/m/VBox.ts';
import type { Control } from '../../../src/kaw/ui/core/Control.ts';
import { DragInfo } from '../../../src/kaw/ui/core/dnd/DragInfo.ts';
import { DropInfo } from '../../../src/kaw/ui/core/dnd/DropInfo.ts';
import { JSONModel } from '../../../src/kaw/ui/model/json/JSONModel.ts';
import { mouse, press } from '../../support/gestures.ts';
import { platform } from '../../support/platform.ts';
import { show } from '../../support/testControls.ts';
import './list/lists.ts';

/**
 * The root of the model is itself the array of entries.
 */
const path = '/';
const text = '{name}';
const box = () => new CheckBox({ text });

const table = (cell: Control, growing = false) =>
  new Table({
    growing,
    columns: new Column(),
    items: { path, template: new ColumnListItem({ cells: cell }) },
  });

/**
 * Each value is a factory, so that every case gets a control of its own, and the key becomes the
 * title of the test. In each of them one template is repeated for every entry.
 */
const CONTROLS: Record<string, () => Control> = {
  'ticks in a box': () => new VBox({ items: { path, template: new HBox({ items: box() }) } }),
  'ticks in a table': () => table(box()),
  'ticks in a growing table': () => table(box(), true),
  'segments in a table': () => {
    // The first segment of each row is blank and the second bears the name. Pressing C therefore
    // chooses the second one, and a row that falls back to its blank segment does not show up
    // among the marked names.
    const items = ['', text].map((name) => new SegmentedButtonItem({ text: name }));
    return table(new SegmentedButton({ items }));
  },
  'open panels': () =>
    new VBox({ items: { path, template: new Panel({ expandable: true, headerText: text }) } }),
  'radio buttons': () =>
    new RadioButtonGroup({ buttons: { path, template: new RadioButton({ text }) } }),
  tabs: () => new IconTabBar({ items: { path, template: new IconTabFilter({ text }) } }),
  segments: () =>
    new SegmentedButton({ items: { path, template: new SegmentedButtonItem({ text }) } }),
};

const PRESSED = '[role=checkbox], [role=radio], [role=tab], [role=option], [aria-expanded]';
/**
 * join() puts commas between the parts, which makes one selector that matches any of the three
 * states.
 */
const MARKED = ['checked', 'selected', 'expanded'].map((state) => `[aria-${state}=true]`).join();

async function showEntries(control: Control, names: string) {
  // Each time entries are made, C gets the next number: 1 at first, then 2 and so on. Its data
  // thus differs at every change while its name stays, and the state has to follow it all the
  // same.
  let stock = 0;
  const entriesOf = (word: string) =>
    [...word].map((name) => (name === 'C' ? { name, stock: ++stock } : { name }));
  const model = new JSONModel(entriesOf(names));
  await show(control.setModel(model));
  // The query runs anew at each call, since a change may have replaced the elements.
  const find = (selector: string) => [...control.getDomRef()!.querySelectorAll(selector)];
  return {
    model,
    press(name: string) {
      // The first pressable element whose text contains the name is taken, so the names in a test
      // must not contain one another.
      press(find(PRESSED).find((node) => node.textContent!.includes(name)));
      // a row in which the user works would stay anyway
      (document.activeElement as HTMLElement).blur();
    },
    // Each marked element is reduced to the first letter of its text. A blank one yields an empty
    // list, which flatMap drops.
    getMarked: () => find(MARKED).flatMap((node) => node.textContent!.trim()[0] ?? []),
    // The same entries arrive either in a new model or as new data of the old one. The latter
    // reaches only the model that was set first, so a test keeps to one way throughout.
    async change(present: string, isModelNew = false) {
      if (isModelNew) {
        control.setModel(new JSONModel(entriesOf(present)));
      } else {
        model.setData(entriesOf(present));
      }
      await platform.flush();
    },
  };
}

/**
 * Each control appears twice, once for each way in which its data can change.
 */
const cases = Object.keys(CONTROLS).flatMap((name) =>
  [false, true].map((is) => [name, is] as const),
);
it.each(cases)('%s; new model: %s', async (name, isModelNew) => {
  const entries = await showEntries(CONTROLS[name]!(), 'ABCD');
  entries.press('C');
  // The changes build on one another. C moves from index 2 to 3 when N comes in before it, to 2
  // when A goes, and to 1 when the order is turned round, so a state that stuck to the position
  // would be found out.
  for (const present of ['ABNCD', 'BNCD', 'DCBN']) {
    await entries.change(present, isModelNew);
    expect(entries.getMarked(), present).toEqual(['C']);
  }
});

it.each([
  [
    'boxes',
    () => new VBox({ items: { path: 'parts', template: box(), templateShareable: false } }),
  ],
  [
    'a list',
    () => {
      const template = new StandardListItem({ title: text });
      return new List({
        mode: 'MultiSelect',
        items: { path: 'parts', template, templateShareable: false },
      });
    },
  ],
])('a tick in the parts of an order, in %s, when others come before the order', async (_, make) => {
  // order(2) holds the parts A2 and B2. The names differ between orders, so the expected one tells
  // both the part and its order.
  const order = (id: number) => ({ id, parts: ['A', 'B'].map((name) => ({ name: name + id })) });
  const model = new JSONModel([1, 2].map(order));
  const control = new VBox({ items: { path, template: new VBox({ items: make() }) } });
  await show(control.setModel(model));
  // The boxes stand in the order A1, B1, A2, B2, so index 2 is A2. Once order 0 has come first,
  // the same part is at index 4.
  press(control.getDomRef()!.querySelectorAll('[role=checkbox]')[2]!);
  (document.activeElement as HTMLElement).blur();
  model.setData([0, 1, 2].map(order));
  await platform.flush();
  const marked = [...control.getDomRef()!.querySelectorAll(MARKED)];
  // In a list the marked element may lack the title, so the text is read from the row around it;
  // in a plain box the element itself has it.
  const names = marked.map((node) => (node.closest('li') ?? node).textContent!.trim());
  expect(names).toEqual(['A2']);
  control.destroy();
});

it('who closes the message of an entry still sees those of the others', async () => {
  const control = table(new MessageStrip({ text, showCloseButton: true }));
  const entries = await showEntries(control, 'ABC');
  // Index 1 is the close button of B.
  press(control.getDomRef()!.querySelectorAll('.kawMMsgStrip button')[1]!);
  (document.activeElement as HTMLElement).blur();
  // N is new and shows its message although B, closed before, once stood near its place. In the
  // second step the order is turned round, and B stays closed.
  for (const [present, expected] of [
    ['NABC', 'NAC'],
    ['CBA', 'CA'],
  ] as const) {
    await entries.change(present);
    const strips = [...control.getDomRef()!.querySelectorAll('.kawMMsgStripMessage')];
    expect(strips.map((strip) => strip.textContent!.trim()).join('')).toBe(expected);
  }
});

it('a tick that takes its entry away leaves none on the next one', async () => {
  // The handler uses entries, which is assigned one line later; that works because it runs only on
  // a press. It takes B away while the tick on B is still being handled, and C moves up into that
  // position.
  const control = table(new CheckBox({ text, select: () => entries.change('ACD') }));
  const entries = await showEntries(control, 'ABCD');
  entries.press('B');
  // press() does not wait for the change that the handler starts, so the rendering is awaited
  // here.
  await platform.flush();
  expect(entries.getMarked()).toEqual([]);
  expect(control.getDomRef()!.textContent).not.toContain('B');
});

/**
 * The name is read from the binding context at the moment of the drop. It tells which entry the
 * dragged control stands for then, not which it stood for at the start.
 */
function dropping(dropped: unknown[]) {
  return [
    new DragInfo({ sourceAggregation: 'items' }),
    new DropInfo({
      targetAggregation: 'items',
      drop: (event) =>
        dropped.push(
          event.getParameter('draggedControl')!.getBindingContext()!.getProperty('name'),
        ),
    }),
  ];
}

// C is dragged in each case. It stays the dragged one when N comes in before it, and when C itself
// is gone no drop is reported.
it.each([
  ['ABCD', ['C']],
  ['NABCD', ['C']],
  ['ABD', []],
])('what is dragged when the data becomes %s', async (present, expected) => {
  const dropped: unknown[] = [];
  const items = { path, template: new VBox({ items: new Text({ text }) }) };
  const box = new VBox({ dragDropConfig: dropping(dropped), items });
  const entries = await showEntries(box, 'ABCD');
  mouse('dragstart', box.getItems()[2]!.getDomRef()!);
  await entries.change(present);
  // The target is looked up again, since the change may have put another control first.
  mouse('drop', box.getItems()[0]!.getDomRef()!);
  expect(dropped).toEqual(expected);
});

it('what is dragged from a shelf that others remove does not become a part of the next shelf', async () => {
  const dropped: unknown[] = [];
  const parts = { path: 'parts', template: new VBox({ items: new Text({ text }) }) };
  const shelf = new VBox({ dragDropConfig: dropping(dropped), items: parts });
  const shelves = new VBox({ items: { path, template: shelf } });
  // Both parts have the id 1, so only the shelf around them tells A1 from B1.
  const [first, second] = ['A', 'B'].map((id) => ({ id, parts: [{ id: 1, name: `${id}1` }] }));
  const model = new JSONModel([first, second]);
  await show(shelves.setModel(model));
  // After the change this finds the part of the second shelf, which has become the first.
  const getPart = () => (shelves.getItems()[0] as VBox).getItems()[0]!.getDomRef()!;
  mouse('dragstart', getPart());
  model.setData([second]);
  await platform.flush();
  mouse('drop', getPart());
  expect(dropped).toEqual([]);
});

// In these controls the user leaves nothing behind that the data does not hold, so there is no
// state to keep with an entry and the control may serve another one.
it.each([
  ['a field whose date is bound', () => new DatePicker({ dateValue: '{day}' })],
  ['a field whose key is bound', () => new ComboBox({ selectedKey: '{name}' })],
  ['a panel that never closes', () => new Panel({ headerText: text })],
  ['a message that never closes', () => new MessageStrip({ text })],
  ['a list without a selection', () => new List({ items: new StandardListItem({ title: text }) })],
])('%s goes on to another entry', async (_, create) => {
  const box = new VBox({ items: { path, template: create() } });
  const entries = await showEntries(box, 'AB');
  const children = box.getItems();
  await entries.change('XY');
  // X and Y share no name with A and B, yet the controls made for the old entries have to survive,
  // which shows that they were used again.
  expect(children.filter((child) => child.isDestroyed())).toEqual([]);
});
