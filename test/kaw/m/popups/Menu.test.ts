/*
 * Opens a small menu from the page's opener, drives it with clicks, taps, keys and pointer moves,
 * and compares the rows in the document, the focus and a log of events. Each test gets its menu
 * from `open`, whose items write to the log that it returns, so the order of entries is the order
 * of events. The first suite runs on desktop and on phone; the tests after it look at one form.
 * Rendering follows a call later, so most steps wait for a flush before anything is read.
 */
import { describe, expect, it } from 'vitest';
import { Button } from '../../../../src/kaw/m/Button.ts';
import { Menu } from '../../../../src/kaw/m/Menu.ts';
import { MenuItem } from '../../../../src/kaw/m/MenuItem.ts';
import { MenuItemGroup } from '../../../../src/kaw/m/MenuItemGroup.ts';
import ControlBehavior from '../../../../src/kaw/ui/core/ControlBehavior.ts';
import { type KeyName, key, keyUp, mouse, press, tap } from '../../../support/gestures.ts';
import { flush, focusedId, own, page, record, supplyBoxes, useDevice, wait } from './page.ts';

const ROWS = '.kawUiMnuItmTxt, .kawMMenuLITitle';
/**
 * Reads the whole document, so the rows of an open submenu are included, and an empty array means
 * that no menu is shown.
 */
const texts = () => [...document.querySelectorAll(ROWS)].map((row) => row.textContent);
const rowOf = (text: string) =>
  [...document.querySelectorAll(ROWS)].find((row) => row.textContent === text);

/** a, b (with b1), a hidden one, and the group of x (marked) and y. */
async function open() {
  const log: string[] = [];
  const item = (id: string) => new MenuItem(id, { text: id, press: () => log.push(`press ${id}`) });
  const items = {
    a: item('a'),
    b: item('b').addItem(item('b1')),
    x: item('x').setSelected(true),
    y: item('y'),
  };
  const group = new MenuItemGroup({ itemSelectionMode: 'SingleSelect', items: [items.x, items.y] });
  const menu = own(
    new Menu('m', { items: [items.a, items.b, item('hidden').setVisible(false), group] }),
  );
  menu.attachItemSelected((event) => log.push(`selected ${event.getParameter('item').getId()}`));
  menu.openBy(page.opener, true);
  await flush();
  return { menu, log, ...items };
}

describe.each(['desktop', 'phone'] as const)('on a %s', (kind) => {
  const choose = async (text: string) => {
    (kind === 'phone' ? tap : press)(rowOf(text));
    await flush();
  };
  // The device has to be set before the menu is built and opened, because the menu's form depends
  // on it.
  const start = () => {
    useDevice(kind);
    ControlBehavior.setAnimationMode('none');
    return open();
  };

  it('leads to a sub-item, tells the choice, and starts at the top again', async () => {
    const { menu, log } = await start();
    const closings = record(menu, ['closed']);
    await choose('b');
    await choose('b1');
    // An item that leads to a submenu logs its press alone; one without sub-items logs the menu's
    // selection first, then its press. Going down a level is no closing, so `closed` comes once.
    expect([log, closings]).toEqual([['press b', 'selected b1', 'press b1'], ['closed']]);
    expect([texts(), focusedId()]).toEqual([[], 'opener']);
    menu.openBy(page.opener);
    expect(texts()).toEqual(['a', 'b', 'x', 'y']);
  });

  it('moves the mark within a group that allows one', async () => {
    const { menu, x, y } = await start();
    await choose('y');
    menu.openBy(page.opener);
    // The item ids have one letter, so the first character of a mark's id names its item.
    const marked = [...document.querySelectorAll('[id$="-sel"]')].map((mark) => mark.id[0]);
    expect([x.getSelected(), y.getSelected(), marked]).toEqual([false, true, ['y']]);
  });

  it('shows items that come and go while it is open, and texts as they are', async () => {
    const { menu, log, a, b } = await start();
    // Inserted at 1, between a and b, this item comes first once a is destroyed. Its text goes
    // through the setter, so the braces stay literal. Without b1, b is a choice of its own and
    // logs a selection too.
    menu.insertItem(new MenuItem().setText('{no binding}'), 1);
    a.destroy();
    b.destroyItems();
    await flush();
    expect(texts()).toEqual(['{no binding}', 'b', 'x', 'y']);
    await choose('b');
    expect(log).toEqual(['selected b', 'press b']);
  });

  it('follows the properties of its items; a disabled one cannot be chosen', async () => {
    const { menu, log, a } = await start();
    a.setText('other').setEnabled(false);
    await flush();
    // On a phone the change has closed the menu, so it is opened again before the disabled row is
    // tried.
    expect(menu.isOpen()).toBe(kind === 'desktop');
    menu.openBy(page.opener);
    await choose('other');
    expect([log, menu.isOpen()]).toEqual([[], true]);
  });
});

describe('the popup menu', () => {
  // The focus starts on a. Two steps down reach x, since the hidden item is passed over; a step up
  // from a wraps to y. Escape in a submenu closes that level alone and returns to b, while on the
  // top level it closes the menu.
  it.each<[KeyName[], string, number]>([
    [['ARROW_DOWN', 'ARROW_DOWN'], 'x', 1],
    [['ARROW_UP'], 'y', 1],
    [['PAGE_DOWN', 'ARROW_DOWN'], 'a', 1],
    [['END', 'PAGE_UP', 'ARROW_LEFT'], 'a', 1],
    [['ARROW_DOWN', 'ARROW_RIGHT'], 'b1', 2],
    [['ARROW_DOWN', 'ENTER', 'ESCAPE'], 'b', 1],
    [['ARROW_DOWN', 'ARROW_RIGHT', 'ARROW_LEFT', 'ESCAPE'], 'opener', 0],
    [['SPACE'], 'opener', 0],
  ])('after %j has the focus on %s, with %i menus open', async (keys, id, count) => {
    await open();
    // A release of Enter whose press came before the menu was there must choose nothing; choosing
    // a here would close the menu before the row's keys are sent.
    keyUp('ENTER');
    for (const name of keys) {
      key(name);
      await flush();
    }
    expect([focusedId()?.split('-')[0], document.querySelectorAll('.kawUiMnu').length]).toEqual([
      id,
      count,
    ]);
  });

  it('opens a submenu under a pointer that rests, and closes on a press outside unless prevented', async () => {
    const { menu } = await open();
    mouse('mousemove', rowOf('b'));
    mouse('mousemove', rowOf('a'));
    await wait(330);
    expect(texts()).not.toContain('b1');
    mouse('mousemove', rowOf('b'));
    await wait(330);
    mouse('mousedown', rowOf('b1'));
    // Holds for one closing only, so the first press outside leaves the submenu open and the
    // second closes everything.
    menu.attachEventOnce('beforeClose', (event) => event.preventDefault());
    mouse('mousedown', document.body);
    expect(texts()).toContain('b1');
    mouse('mousedown', document.body);
    expect([texts(), focusedId()]).toEqual([[], '']);
  });

  it('names a submenu as its own only while that is in the page', async () => {
    await open();
    const owned = () =>
      [...document.querySelectorAll('[aria-owns]')].map(
        (row) => document.getElementById(row.getAttribute('aria-owns')!)?.textContent,
      );
    // A reference to an absent element would show up as undefined, so an empty array means that no
    // row has the attribute at all.
    expect(owned()).toEqual([]);
    key('ARROW_DOWN');
    key('ARROW_RIGHT');
    expect(owned()).toEqual(['b1']);
    key('ARROW_LEFT');
    expect(owned()).toEqual([]);
  });

  it('shows copies of end content that follow their source', async () => {
    const { a } = await open();
    const button = new Button('end');
    a.addEndContent(button);
    button.setText('Later');
    await flush();
    key('ARROW_RIGHT');
    expect(document.activeElement?.textContent).toBe('Later');
    button.destroy();
    await flush();
    expect(document.querySelector('.kawUiMnuEndContent')).toBeNull();
  });

  it.each([
    [100, 100, '100px', '100px'],
    [1000, 700, '800px', '550px'],
  ])('as a context menu at %i, %i stays in the window', async (clientX, clientY, left, top) => {
    const { menu } = await open();
    // These sizes give the second row its result: 1000 - 200 = 800 and 700 - 150 = 550, which puts
    // the menu's far corner at the pointer.
    supplyBoxes({ 'm-popup': { width: 200, height: 150 } });
    menu.openAsContextMenu(new MouseEvent('contextmenu', { clientX, clientY }), page.opener);
    expect(menu._getMenu()?.getDomRef()?.style).toMatchObject({ left, top });
  });
});

it('moves with the arrows while Meta is held, and leaves the key its effect', async () => {
  await open();
  const event = key('ARROW_DOWN', undefined, { metaKey: true });
  expect([document.activeElement?.textContent, event.defaultPrevented]).toEqual(['b', false]);
});

it('is named on a phone by its title, else by its opener', async () => {
  useDevice('phone');
  const { menu } = await open();
  const nameOf = () =>
    document.getElementById(
      document.querySelector('.kawMDialog')!.getAttribute('aria-labelledby')!,
    )!.textContent;
  expect(nameOf()).toBe('Open');
  menu.close();
  await flush();
  menu.setTitle('Order').openBy(page.opener);
  await flush();
  expect(nameOf()).toBe('Order');
});

it('starts at the top on a phone when it was closed on the way to a sub-page', async () => {
  useDevice('phone');
  const { menu } = await open();
  // Animations are not switched off here as they are in `start`, so one flush can leave the move
  // to b's page unfinished when the menu closes.
  tap(rowOf('b'));
  await flush();
  menu.close();
  await flush();
  menu.openBy(page.opener);
  expect(texts()).toEqual(['a', 'b', 'x', 'y']);
});
