/*
 * Checks how F6 and Shift+F6 move the focus from group to group. The page has the group a, the
 * group b with a custom group nested in it, and fields outside any group, which act as a group of
 * their own. Most tests go through press, which focuses a start field, passes a key event straight
 * to the navigation and answers the id of the focused element.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import createEvent from '../../../../src/kaw/ui/events/ControlEvent.ts';
import F6Navigation from '../../../../src/kaw/ui/events/F6Navigation.ts';
import { Box, byId, create, startPage } from '../../../support/testControls.ts';

const GROUP = 'data-kaw-ui-fastnavgroup="true"';
const CUSTOM = 'data-kaw-ui-customfastnavgroup="true"';

/**
 * Key code 117 is F6.
 */
const f6 = (shiftKey = false) => createEvent('keydown', { keyCode: 117, shiftKey });

/** Presses the key and answers what has the focus then. */
function press(start: string, shiftKey = false, settings = {}): string {
  byId(start).focus();
  F6Navigation.handleF6GroupNavigation(f6(shiftKey), settings);
  return document.activeElement!.id;
}

const fields = (...ids: string[]) => ids.map((id) => `<input id="${id}">`).join('');

beforeEach(() => {
  startPage();
  document.body.innerHTML =
    `<div ${GROUP}>${fields('a1', 'a2')}</div>` +
    `<div ${GROUP} id="b">${fields('b1', 'b2')}<div ${CUSTOM} id="custom">${fields('c1', 'c2')}</div></div>` +
    `<p id="rest">${fields('d1', 'd2')}</p>`;
});

describe('F6Navigation', () => {
  // Forward the order is a, b, custom, rest, and then a again. Going back also ends on the first
  // field of a group, not on its last: d2 leads to c1.
  it.each([
    ['a2', false, 'b1'],
    ['b1', false, 'c1'],
    ['c2', false, 'd1'],
    ['d1', false, 'a1'],
    ['b2', true, 'a1'],
    ['d2', true, 'c1'],
    ['a2', true, 'd1'],
  ])('goes from %s (back: %s) to %s, the first field of the group', (start, back, expected) => {
    expect(press(start, back)).toBe(expected);
  });

  it('goes to the first field where there is only one group', () => {
    // The scope holds a single group, so both directions end on its first field, even when the
    // focus is there already.
    const scope = byId('rest');
    expect(press('d2', false, { scope })).toBe('d1');
    expect(press('d2', true, { scope })).toBe('d1');
    expect(press('d1', false, { scope })).toBe('d1');
  });

  it('asks the control of a custom group first', () => {
    // The control has the id of the custom group's element, which ties the two together.
    const control = create(Box, 'custom');
    const asked: any[] = [];
    control.onBeforeFastNavigationFocus = (event: any) => {
      asked.push([event.target.id, event.source.id, event.forward]);
      // Preventing the default leaves the focus where it was, on b2.
      event.preventDefault();
    };
    expect(press('b2')).toBe('b2');
    expect(asked).toEqual([['c1', 'b2', true]]);
  });

  it('consumes the key without moving when asked to, or outside the scope', () => {
    // In the second case the focus is on a1, outside the given scope. The key is consumed in both
    // cases, so the browser does not act on F6 itself.
    for (const settings of [{ skip: true }, { scope: byId('rest') }]) {
      const event = f6();
      byId('a1').focus();
      F6Navigation.handleF6GroupNavigation(event, settings);
      expect([document.activeElement!.id, event.isDefaultPrevented()]).toEqual(['a1', true]);
    }
  });

  it('leaves other keys and events that somebody has handled alone', () => {
    byId('a1').focus();
    // Key code 116 is F5, the neighbour of the expected key.
    const other = createEvent('keydown', { keyCode: 116 });
    const marked = f6();
    marked.setMarked();
    F6Navigation.handleF6GroupNavigation(other);
    F6Navigation.handleF6GroupNavigation(marked);
    expect([other, marked].map((event) => event.isDefaultPrevented())).toEqual([false, false]);
    expect(document.activeElement!.id).toBe('a1');
  });
});
