/*
 * Checks which entry of a bound list a press counts for when the rows change between two fast
 * presses or in the middle of one. Each test renders a list over a JSON model, sends mouse or
 * touch events to the button or switch that is in place at that moment, and flushes so that the
 * list follows the model. The outcome is read from the changed rows or from the recorded calls. A
 * press must count for the entry it was meant for, even if its data has changed, but not for
 * another one that has moved into its place.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { Button } from '../../../../src/kaw/m/Button.ts';
import { CustomListItem } from '../../../../src/kaw/m/CustomListItem.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { List } from '../../../../src/kaw/m/List.ts';
import { Switch } from '../../../../src/kaw/m/Switch.ts';
import { Filter } from '../../../../src/kaw/ui/model/Filter.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import type { ListBinding } from '../../../../src/kaw/ui/model/ListBinding.ts';
import { Sorter } from '../../../../src/kaw/ui/model/Sorter.ts';
import { mouse, press, type Target, touch, type } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';

interface Row {
  key?: string;
  count: number;
}
type Change = (rows: Row[], pressed: Row) => Row[];

/**
 * Rows are compared by identity, so exactly the pressed one goes, even if another has the same
 * count.
 */
const remove: Change = (rows, pressed) => rows.filter((row) => row !== pressed);
/**
 * The pressed row is replaced by a copy, so the list cannot recognise it by its object.
 */
const raise: Change = (rows, pressed) =>
  rows.map((row) => (row === pressed ? { ...row, count: row.count + 1 } : row));
/**
 * The key is made from the current length: two rows add 'new 2', then three add 'new 3', so keys
 * do not repeat.
 */
const raiseAndAdd: Change = (rows, pressed) => [
  ...raise(rows, pressed),
  { key: `new ${rows.length}`, count: 0 },
];

// With removal, [0, 1, 2] becomes [1, 2] and the second press must spare the row 1 that moved up.
// With raising, both presses count for the first row: [1, 2] becomes [2, 2], where two rows look
// the same, and then [3, 2]. The grouped case gives all rows one group, as none has that property.
it.each([
  ['spares the next row of a list', undefined, remove, [0, 1, 2], [1, 2]],
  ['spares the next row of a group', new Sorter('group', false, true), remove, [0, 1, 2], [1, 2]],
  ['counts for a row that has changed', undefined, raise, [1, 1], [3, 1]],
  ['counts for a row that has become equal to another', undefined, raise, [1, 2], [3, 2]],
  [
    'counts for a row that has changed as others came',
    undefined,
    raiseAndAdd,
    [1, 5],
    [3, 5, 0, 0],
  ],
])('%s when the first of two fast presses has changed the rows', async (...values) => {
  const [, sorter, change, counts, expected] = values;
  // Only the case that adds rows gets keys; in the others the count is all there is to tell rows
  // apart.
  const toRow = (count: number, index: number) =>
    change === raiseAndAdd ? { key: `old ${index}`, count } : { count };
  const model = new JSONModel({ rows: counts.map(toRow) });
  const button = new Button({
    press: (event) => {
      const pressed = event.getSource().getBindingContext()!.getObject() as Row;
      model.setProperty('/rows', change(model.getProperty('/rows'), pressed));
    },
  });
  const template = new CustomListItem({ content: button });
  const list = new List({ models: model, items: { path: '/rows', sorter, template } });
  list.placeAt('content');
  await platform.flush();

  const { elementFromPoint } = document;
  onTestFinished(() => void (document.elementFromPoint = elementFromPoint));
  // Looked up anew for each event, since an update may have put another button in first place.
  const getButton = () => list.getDomRef()!.querySelector('button')!;
  document.elementFromPoint = getButton;
  // the presses stay fast where the machine is slow
  vi.spyOn(Event.prototype, 'timeStamp', 'get').mockReturnValue(1000);
  // The rows are rendered after the first press, so the second one meets the changed list at the
  // same place.
  for (const detail of [1, 2]) {
    for (const type of ['mousedown', 'mouseup', 'click']) {
      mouse(type, getButton().id, { clientX: 20, detail });
    }
    await platform.flush();
  }
  expect(model.getProperty('/rows').map((row: Row) => row.count)).toEqual(expected);
});

it.each([
  ['before its release, as when that leaves the text of a filter', false],
  ['before it begins, where the document has not followed yet', true],
])('spares the entry that comes under a press %s', async (_when, isEarly) => {
  const model = new JSONModel({ rows: [{ id: 1 }, { id: 2 }, { id: 3 }] });
  const pressed: unknown[] = [];
  const kept: boolean[] = [];
  const button = new Button({
    press: (event) => pressed.push(event.getSource().getBindingContext()!.getProperty('id')),
  });
  const template = new CustomListItem({ content: button });
  const list = new List({ models: model, items: { path: '/rows', template } });
  list.placeAt('content');
  await platform.flush();

  // In the first round entry 3 takes the place of entry 1 during the press and must be spared. In
  // the second round entry 3 stays first and only gains a count, so the press is valid. That is
  // why 3 is recorded once.
  for (const rows of [[{ id: 3 }], [{ id: 3, count: 1 }, { id: 4 }]]) {
    const getId = () => list.getDomRef()!.querySelector('button')!.id;
    // Changes the model without a flush: the page still shows the old entry when the mouse goes
    // down.
    if (isEarly) {
      model.setProperty('/rows', rows);
    }
    // Preventing the default of mousedown keeps the browser from moving the focus. That is
    // expected only where the entry was already outdated as the press began.
    kept.push(mouse('mousedown', getId(), { detail: 1 }).defaultPrevented);
    model.setProperty('/rows', rows);
    await platform.flush();
    mouse('mouseup', getId(), { detail: 1 });
    mouse('click', getId(), { detail: 1 });
  }
  expect(pressed).toEqual([3]);
  // from the focus
  expect(kept).toEqual([isEarly, false]);
});

/**
 * Sends the touch events alone, without the mouse events that may follow on a device.
 */
const tapOnce = (target: Target) => {
  touch('touchstart', target);
  touch('touchend', target);
};

it.each([
  ['finger', Button, tapOnce],
  ['finger', Switch, tapOnce],
  ['mouse', Switch, press],
])(
  'spares the entry that a filter brings under the %s by which its text is left',
  async (...values) => {
    const [, Type, pressOn] = values;
    const model = new JSONModel({ rows: [{ name: 'Lake' }, { name: 'Hill' }] });
    const changed = vi.fn();
    const control =
      Type === Button
        ? new Button({ press: changed })
        : new Switch({ state: '{isOpen}', change: changed });
    const template = new CustomListItem({ content: control });
    const list = new List({ models: model, items: { path: '/rows', template } });
    const search = new Input({
      // Runs when the text is left after a change, and so in the middle of the press that takes
      // the focus away.
      change: (event) =>
        (list.getBinding('items') as ListBinding).filter([
          new Filter('name', 'EQ', event.getParameter('value')),
        ]),
    });
    search.placeAt('content');
    list.placeAt('content');
    await platform.flush();

    search.focus();
    type('Hill');
    // Presses the control of 'Lake', the first entry. Leaving the field filters the list down to
    // 'Hill', which then lies under the same press, and neither entry may react.
    pressOn((list.getItems()[0] as CustomListItem).getContent()[0]);
    await platform.flush();
    expect([list.getItems().length, changed.mock.calls]).toEqual([1, []]);
  },
);
