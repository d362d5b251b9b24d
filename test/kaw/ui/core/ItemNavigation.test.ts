/*
 * Drives keyboard navigation over nine paragraphs that stand for a list or a grid of three by
 * three. The navigation is a delegate of the box, so key and mouse events sent to an item bubble
 * up to the box and reach it from there. It moves the real focus and the tab stop, and the tests
 * read both back from the DOM. Each test gets a new list and a new navigation.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { ItemNavigation } from '../../../../src/kaw/ui/core/delegate/ItemNavigation.ts';
import { Box, byId, create, show, startPage } from '../../../support/testControls.ts';

const KEYS: Record<string, number> = {
  PageUp: 33,
  PageDown: 34,
  End: 35,
  Home: 36,
  Left: 37,
  Up: 38,
  Right: 39,
  Down: 40,
};

let navigation: ItemNavigation;
let items: HTMLElement[];

beforeEach(async () => {
  startPage();
  const list = create(Box, 'list');
  await show(list);
  // An element with tabindex -1 can take the focus by script but is passed over by the Tab key.
  byId('list').innerHTML = '<p tabindex="-1"></p>'.repeat(9);
  items = [...byId('list').children] as HTMLElement[];
  navigation = new ItemNavigation(byId('list'), items);
  list.addEventDelegate(navigation);
});

/**
 * Gives -1 when the focus is outside the items, for instance in a field within one.
 */
const focused = () => items.indexOf(document.activeElement as HTMLElement);

/** Presses keys one after the other, given as "Down Ctrl+Home", and answers where the focus is. */
function press(keys: string): number {
  for (const entry of keys.split(' ')) {
    // Reversing puts the key first: "Ctrl+Home" gives Home and Ctrl, while "Down" leaves the
    // modifier undefined.
    const [key, modifier] = entry.split('+').reverse();
    // The active element is read again for each key, since the key before may have moved the
    // focus.
    document.activeElement!.dispatchEvent(
      new KeyboardEvent('keydown', {
        keyCode: KEYS[key],
        ctrlKey: modifier === 'Ctrl',
        altKey: modifier === 'Alt',
        bubbles: true,
      }),
    );
  }
  return focused();
}

describe('ItemNavigation', () => {
  it('lets the Tab key meet one item, the focused or else the selected one', () => {
    // Turns tab index 0 into 1 and -1 into 0, so the string shows the tab stop by its place.
    const tabStops = () => items.map((item) => item.tabIndex + 1).join('');
    expect(tabStops()).toBe('100000000');
    navigation.setSelectedIndex(2);
    expect(tabStops()).toBe('001000000');
    items[4].focus();
    expect([navigation.getFocusedIndex(), tabStops()]).toEqual([4, '000010000']);
    navigation.setItemDomRefs(items.slice(0, 3));
    // Index 4 is beyond the three items that remain, so it falls back to the last.
    expect(navigation.getFocusedIndex()).toBe(2);

    const outOfReach = new ItemNavigation(byId('list'), items, true);
    expect(tabStops()).toBe('000000000');
    outOfReach.setTabIndex0();
    expect(tabStops()).toBe('100000000');
  });

  // With nine items, Up from 0 wraps to 8. With a page size of 3, PageDown goes from 1 to 4 and 7,
  // but from 7 it stops at 8 and does not wrap.
  it.each([
    ['a list', 0, 'Down', 1],
    ['a list, past the end', 0, 'Up', 8],
    ['a list, to its ends', 4, 'End Down Home', 0],
    ['a list, by pages', 1, 'PageDown PageDown', 7],
    ['a list, by pages to the end', 7, 'PageDown', 8],
  ])('moves in %s', (_case, start, keys, expected) => {
    navigation.setPageSize(3);
    items[start].focus();
    expect(press(keys)).toBe(expected);
  });

  // With three columns the middle row is 3 to 5, so Home leads from 4 to 3. Down adds 3: 1, 4, 7.
  // A further step would be 10, beyond the end, so without cycling the focus stays on 7.
  it.each([
    ['down', 1, 'Down Down', 7],
    ['on at the end of a row', 2, 'Right', 3],
    ['to the ends of the row', 4, 'Home', 3],
    ['to the ends of all rows', 4, 'Ctrl+End', 8],
    ['no further than the border', 7, 'Down', 7],
  ])('moves in columns: %s', (_case, start, keys, expected) => {
    navigation.setColumns(3, true).setCycling(false).setHomeEndColumnMode(true, true);
    items[start].focus();
    expect(press(keys)).toBe(expected);
  });

  it('goes on from the focused item when others come or go before it', () => {
    items[3].focus();
    // The focused item moves from index 3 to index 1. Going on from the element, Down leads to
    // items[4]; the old index would lead elsewhere.
    navigation.setItemDomRefs(items.slice(2));
    expect(press('Down')).toBe(4);
    navigation.setItemDomRefs(items);
    expect(press('Down')).toBe(5);
  });

  it('passes over items that cannot take the focus', () => {
    items[1].style.display = 'none';
    items[2].style.visibility = 'hidden';
    items[0].focus();
    expect(press('Down')).toBe(3);
    items[8].style.display = 'none';
    // The last item is hidden, so End settles for the one before it.
    expect(press('End')).toBe(7);
  });

  it('leads to the first item as to any other', () => {
    items[4].focus();
    items[0].innerHTML = '<b></b>';
    items[0].firstChild!.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
    expect(focused()).toBe(0);

    navigation.setSelectedIndex(2);
    navigation.setItemDomRefs(items);
    // The focused index 0 must count as set, although it is falsy; otherwise the selected index 2
    // would get the tab stop.
    expect(items.map((item) => item.tabIndex).indexOf(0)).toBe(0);
  });

  it('tells its moves, and lets listeners take them over', () => {
    const told: string[] = [];
    for (const name of Object.values(ItemNavigation.Events)) {
      navigation.attachEvent(name, (event) => told.push(`${name} ${event.getParameter('index')}`));
    }
    navigation.setCycling(false);
    items[7].focus();
    press('Down Down');
    // Item 8 already has the focus, so this reports FocusAgain and no new move. The second Down
    // before it hit the border, as cycling is off.
    items[8].dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
    expect(told).toEqual([
      'BeforeFocus 7',
      'AfterFocus 7',
      'BeforeFocus 8',
      'AfterFocus 8',
      'BorderReached 8',
      'FocusAgain 8',
    ]);

    // Preventing the default of BeforeFocus cancels the move, so the focus stays on 8.
    navigation.attachEvent('BeforeFocus', (event) => event.preventDefault());
    expect(press('Up')).toBe(8);
  });

  it('leaves keys with disabled modifiers, and those of inner fields, to others', () => {
    items[0].innerHTML = '<input>';
    items[0].focus();
    navigation.setDisabledModifiers({ kawnext: ['alt'] });
    // Alt is disabled and the key is ignored; Ctrl is not in the list and still moves.
    expect(press('Alt+Down')).toBe(0);
    expect(press('Ctrl+Down')).toBe(1);

    const input = items[0].firstChild as HTMLElement;
    input.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
    expect(focused()).toBe(1);
    input.focus();
    press('Down');
    // The key bubbles up from the input, but the navigation leaves it to the field.
    expect(document.activeElement).toBe(input);
  });
});
