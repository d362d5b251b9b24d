/** What is open for a row, as a menu or the actions of a swipe, while others change the list. */
import { expect, it } from 'vitest';
import { Button } from '../../../../src/kaw/m/Button.ts';
import { CustomListItem } from '../../../../src/kaw/m/CustomListItem.ts';
import { List } from '../../../../src/kaw/m/List.ts';
import { Menu } from '../../../../src/kaw/m/Menu.ts';
import { MenuItem } from '../../../../src/kaw/m/MenuItem.ts';
import type { Element } from '../../../../src/kaw/ui/core/Element.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { key, mouse, press, swipe } from '../../../support/gestures.ts';
import { flush, own, page, show } from '../popups/page.ts';

/**
 * Gives undefined for an element without a binding context, so a menu item that has lost its row
 * would show up in the results as such.
 */
const nameOf = (element: Element) => element.getBindingContext()?.getProperty('name');

async function openMenu(growing: boolean, open: (row: CustomListItem) => void) {
  const chosen: unknown[] = [];
  const remove = new MenuItem({ text: 'Delete' });
  // The name is read when the item is pressed, not when the menu opens. It therefore tells which
  // entry the menu belongs to after the list has changed.
  remove.attachPress(() => chosen.push(nameOf(remove)));
  const model = new JSONModel(['a', 'b', 'c'].map((name) => ({ name })));
  const template = new CustomListItem({ content: [new Button({ text: '{name}' })] });
  const list = new List({ growing, items: { path: '/', template } });
  list.setContextMenu(new Menu({ items: [remove] })).setModel(model);
  await show(list);
  await flush();
  // Index 1 is the entry "b", on which the tests below rely.
  open(list.getItems()[1] as CustomListItem);
  await flush();

  const change = async (...names: string[]) => {
    const entries: { name: string }[] = model.getData();
    // Known names keep their entry object and only unknown ones get a new one, so the list can
    // tell a moved entry from a new one.
    model.setData(names.map((name) => entries.find((entry) => entry.name === name) ?? { name }));
    await flush();
  };
  return { list, change, chosen };
}

it.each([false, true])(
  'a context menu stays with its entry, and closes when that is gone; growing: %s',
  async (growing) => {
    const { list, change, chosen } = await openMenu(growing, (row) => {
      row.focus();
      mouse('contextmenu', row);
    });
    // "b" moves from index 1 to 2 while the menu is open. Enter must still act on "b", not on "a",
    // which now has its old place.
    await change('new', 'a', 'b', 'c');
    key('ENTER');
    await flush();
    expect([chosen, nameOf(list.getItems()[2]!)]).toEqual([['b'], 'b']);
    expect(document.activeElement).toBe(list.getItems()[2]!.getDomRef());

    mouse('contextmenu', list.getItems()[2]);
    // The menu is open at "b" again, and this time "b" itself goes.
    await change('new', 'a', 'c');
    expect((list.getContextMenu() as Menu).isOpen()).toBe(false);
    expect(document.activeElement).toBe(list.getFocusDomRef());
  },
);

it('a menu gives the focus back to the list when the entry that it was opened at is gone', async () => {
  const menu = own(new Menu({ items: [new MenuItem({ text: 'Copy' })] }));
  const { list, change } = await openMenu(false, (row) => {
    row.getContent()[0]!.focus();
    // This menu is opened at the button inside the row and is not the list's own context menu, so
    // the focus has to find its way back without the list having opened it.
    menu.openBy(row.getContent()[0]!, true);
  });
  await change('a', 'c');
  key('ENTER');
  await flush();
  expect(document.activeElement).toBe(list.getFocusDomRef());
});

it.each([false, true])(
  'the actions of a swiped row are there for no other entry; growing: %s',
  async (growing) => {
    const { list, change } = await openMenu(growing, (row) => row.focus());
    const removed: unknown[] = [];
    const remove = new Button({ text: 'Delete' });
    remove.attachPress(() => list.swipeOut((row) => removed.push(nameOf(row))));
    list.setSwipeContent(remove);
    await flush();

    swipe(list.getItems()[1]!, 'left');
    // The focus leaves the list first, so the actions are not kept by somebody working in them.
    page.opener.focus();
    // Index 1 passes from "b" to "c". Actions left at that place would now delete the wrong entry.
    await change('b', 'c', 'a');
    expect(remove.getDomRef()).toBeNull();

    // the list is rendered while the actions are on their way out
    swipe(list.getItems()[1]!, 'left');
    // The long animation keeps the way out unfinished until after the rendering below.
    list.getDomRef('swp')!.style.animationDuration = '9s';
    press(remove);
    list.invalidate();
    await flush();
    // One entry in the result also shows that the rendering did not run the callback a second
    // time.
    expect(removed).toEqual(['c']);
  },
);
