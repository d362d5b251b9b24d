/*
 * Checks how an item of the selection details turns its lines, actions and navigation into a list
 * item. Each test calls show, which puts the item's own list item into a real list and renders it,
 * and then reads the result through find. The item and the list are shared variables, replaced by
 * show and destroyed after each test.
 */
import { afterEach, expect, it, vi } from 'vitest';
import Log from '../../../src/kaw/base/Log.ts';
import { List } from '../../../src/kaw/m/List.ts';
import { SelectionDetailsItem } from '../../../src/kaw/m/SelectionDetailsItem.ts';
import { SelectionDetailsItemLine } from '../../../src/kaw/m/SelectionDetailsItemLine.ts';
import type { Settings } from '../../../src/kaw/ui/base/declared.ts';
import { Item } from '../../../src/kaw/ui/core/Item.ts';
import { press } from '../../support/gestures.ts';
import { platform } from '../../support/platform.ts';

let item: SelectionDetailsItem;
let list: List;

async function show(line: Settings<SelectionDetailsItemLine> = {}): Promise<void> {
  item = new SelectionDetailsItem({ lines: [new SelectionDetailsItemLine(line)] });
  list = new List({ items: [item._getListItem()] }).placeAt('content');
  await platform.flush();
}

const find = (selector: string) => list.getDomRef()!.querySelector(selector);

// The item goes first, because its destruction must also take its list item out of the list that
// is still alive.
afterEach(() => {
  item.destroy();
  expect(list.getItems()).toEqual([]);
  list.destroy();
  vi.restoreAllMocks();
});

// The unit is trimmed, joined by a non-breaking space and makes the value bold; a blank unit
// counts as none. Zero is shown as a value, markup stays plain text, and of a date object the time
// comes before the day.
it.each<[Settings<SelectionDetailsItemLine>, string, boolean]>([
  [{ value: 0, unit: ' kg ' }, '0\u00a0kg', true],
  [{ value: '<b>', unit: '  ' }, '<b>', false],
  [{ value: 7, displayValue: 'seven' }, 'seven', false],
  [{ value: { day: '2024-01-31', time: '10:00' } }, '10:00 2024-01-31', false],
  [{ value: { time: '10:00' } }, '10:00', false],
])('shows the line %j', async (line, text, isBold) => {
  await show(line);
  expect([find('.kawMSDItemLineValue')!.textContent, !!find('.kawMSDItemLineBold')]).toEqual([
    text,
    isBold,
  ]);
});

it('warns of a value of another kind', async () => {
  const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
  await show({ value: true });
  expect(find('.kawMSDItemLineValue')!.textContent).toBe('');
  expect(warning.mock.calls[0][0]).toMatch(/^Value 'true' is not supported/);
});

// Scripts, event handlers and foreignObject are cut out while the rest of the drawing stays. An
// outside image, a link, a style element or an outside url() empties the marker altogether, as
// does any input that is not one single svg element. The first row differs only in its trimmed
// spaces and in the end tag that innerHTML writes for the path.
it.each([
  [
    ' <svg><g><path d="M0 0" fill="red"/></g></svg>\n',
    '<svg><g><path d="M0 0" fill="red"></path></g></svg>',
  ],
  [
    '<svg><g><rect onclick="go()"/><script>go()</script></g></svg>',
    '<svg><g><rect></rect></g></svg>',
  ],
  ['<svg><foreignObject><img src="x" onerror="go()"></foreignObject></svg>', '<svg></svg>'],
  ['<svg><g><image href="https://other.example/x"/></g></svg>', ''],
  ['<svg><a href="https://other.example/"><rect/></a></svg>', ''],
  ['<svg><style>@import "x.css";</style></svg>', ''],
  ['<svg><rect fill="url(https://other.example/x)"/></svg>', ''],
  ['<svg></svg><img src="x">', ''],
  ['<div><svg></svg></div>', ''],
  ['text', ''],
])('inserts of the marker %s only plain SVG', async (lineMarker, markup) => {
  await show({ lineMarker });
  expect(find('.kawMSDItemLineMarkerContainer')!.innerHTML).toBe(markup);
});

it('follows what is changed through the facade, and reports presses', async () => {
  const heard: unknown[] = [];
  const action = new Item({ text: 'Open' });
  await show();
  item.attachEvent('_navigate', () => heard.push('navigate'));
  item.attachEvent('_actionPress', (event) => heard.push(event.getParameter('action').getText()));
  const facade = item.getFacade();
  // Navigation is not enabled yet, so this press must leave no entry in heard.
  press(find('.kawMSDItemLine'));

  // Calls on the facade can be chained, and they return the facade rather than the item, which
  // would give access to destroy.
  expect(facade.setEnableNav(true).addAction(action)).toBe(facade);
  expect(facade).not.toHaveProperty('destroy');
  // The button of the new action is in the page only after this rendering.
  await platform.flush();
  press(find('.kawMSDItemActions button'));
  await platform.flush();
  press(find('.kawMSDItemLine'));
  await platform.flush();
  expect(heard).toEqual(['Open', 'navigate']);

  facade.setEnableNav(false).removeAction(action);
  await platform.flush();
  expect([item._getListItem().getType(), find('.kawMSDItemActions')]).toEqual(['Inactive', null]);
});
