/*
 * Checks in which order the shared registry closes popovers, and that dialogs wait for a call of
 * their own.
 */
import { expect, it } from 'vitest';
import PopupInstances from '../../../src/kaw/m/PopupInstances.ts';

it('closes what is open, the last one first, and ends the swipe of a list', () => {
  const closed: string[] = [];
  const createPopover = (name: string) => ({
    close() {
      closed.push(name);
      // The entry removes itself while closeAllPopovers is still at work, so that loop must cope
      // with a registry that shrinks under it.
      PopupInstances.removePopoverInstance(this);
    },
  });
  PopupInstances.addPopoverInstance(createPopover('first'));
  PopupInstances.addPopoverInstance({ swipeOut: () => closed.push('list') });
  PopupInstances.addPopoverInstance(createPopover('last'));
  PopupInstances.addDialogInstance({ close: () => closed.push('dialog') });

  PopupInstances.closeAllPopovers();
  expect(closed).toEqual(['last', 'list', 'first']);
  PopupInstances.closeAllDialogs();
  expect(closed.at(-1)).toBe('dialog');
});
