/*
 * Checks where focus goes when it reaches one of the two guard elements around a popup's content
 * and footer. The first guard leads to the end of the chain, the last one to its start, each
 * falling back to the other part if one is empty.
 */
import { beforeEach, expect, it } from 'vitest';
import { Popup } from '../../../../../src/kaw/ui/core/Popup.ts';
import { platform } from '../../../../support/platform.ts';
import { Box, byId, create, startPage } from '../../../../support/testControls.ts';

beforeEach(() => {
  startPage();
  document.body.insertAdjacentHTML(
    'beforeend',
    ['first', 'a', 'b', 'c', 'last'].map((id) => `<input id="${id}">`).join(''),
  );
});

it.each([
  ['first', 'ab', 'c', 'c'],
  ['first', 'ab', '', 'b'],
  ['last', 'ab', 'c', 'a'],
  ['last', '', 'bc', 'b'],
  ['a', 'ab', 'c', ''],
  ['first', '', '', ''],
])(
  'from "%s" of content "%s" and footer "%s" to "%s"',
  async (target, content, footer, expected) => {
    new Popup().focusTabChain({
      event: { target: byId(target) },
      that: create(Box, 'dialog'),
      $FocusablesContent: [...content].map(byId),
      $FocusablesFooter: [...footer].map(byId),
      firstFocusable: 'first',
      lastFocusable: 'last',
    });
    await platform.flush();
    // An empty id means that no input got the focus.
    expect(document.activeElement!.id).toBe(expected);
  },
);
