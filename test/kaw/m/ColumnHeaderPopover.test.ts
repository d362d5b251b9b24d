/*
 * Checks how a column header popover lets the user pick a property, either at once or from a list.
 * Each test calls open, which fills the shared opener, popover and list of choices, then presses
 * through use and reads the page back. The clean-up destroys what open created, so every test has
 * to call it.
 */
import { afterEach, expect, it } from 'vitest';
import { Button } from '../../../src/kaw/m/Button.ts';
import { ColumnHeaderPopover } from '../../../src/kaw/m/ColumnHeaderPopover.ts';
import { ColumnPopoverSelectListItem } from '../../../src/kaw/m/ColumnPopoverSelectListItem.ts';
import { Item } from '../../../src/kaw/ui/core/Item.ts';
import { press, type Target } from '../../support/gestures.ts';
import { platform } from '../../support/platform.ts';

let opener: Button;
let popover: ColumnHeaderPopover;
let chosen: unknown[];

/** An item for each text, with a key for each of its letters. */
async function open(...choices: string[]): Promise<void> {
  chosen = [];
  const items = choices.map(
    (keys) =>
      new ColumnPopoverSelectListItem({
        items: [...keys].map((key) => new Item({ key, text: key.toUpperCase() })),
        action: (event) => chosen.push(event.getParameter('property')),
      }),
  );
  opener = new Button({ text: 'Column' }).placeAt('content');
  await platform.flush();
  popover = new ColumnHeaderPopover({ items }).openBy(opener);
  await platform.flush();
}

async function use(target: Target): Promise<void> {
  press(target);
  await platform.flush();
}

const rows = () => [...document.querySelectorAll('.kawMSLI')];
const state = () => [
  rows()
    .map((row) => row.textContent)
    .join(''),
  [...document.querySelectorAll('[aria-pressed]')]
    .map((button) => button.getAttribute('aria-pressed'))
    .join(),
];

afterEach(() => {
  popover.destroy();
  opener.destroy();
});

it.each([
  ['', null],
  ['a', 'a'],
])('chooses at once from the keys "%s"', async (keys, key) => {
  await open(keys, 'xy');
  // The second entry shows its list first, so that the choice made by the first entry has a list
  // to clear away. An entry without keys reports null and one with a single key reports that key,
  // both without a list to choose from.
  await use(popover._buttons[1]);
  await use(popover._buttons[0]);
  expect([chosen, popover._getPopover().isOpen(), popover._oShownCustomContent]).toEqual([
    [key],
    false,
    null,
  ]);
});

it('shows one list at a time, and starts anew at each opening', async () => {
  await open('ab', 'xy');
  expect(state()).toEqual(['', 'false,false']);
  for (const [index, ...expected] of [
    [0, 'AB', 'true,false'],
    [0, '', 'false,false'],
    [0, 'AB', 'true,false'],
    [1, 'XY', 'false,true'],
  ] as const) {
    await use(popover._buttons[index]);
    expect(state()).toEqual(expected);
  }
  await use(rows()[1]);
  expect([chosen, popover._getPopover().isOpen()]).toEqual([['y'], false]);

  popover.openBy(opener);
  await platform.flush();
  // The list of X and Y was showing when the popover closed, yet the same popover reopens with
  // none.
  expect(state()).toEqual(['', 'false,false']);
});
