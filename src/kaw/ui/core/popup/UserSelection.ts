/**
 * Which texts of the page users can select. While modal popups are open, that is only the text in the
 * topmost of them, in popups above it and in external content.
 */
import type { Popup } from '../Popup.ts';
import BlockLayer from './BlockLayer.ts';
import ExternalContent from './ExternalContent.ts';
import Stacking from './Stacking.ts';

const SELECTABLE = 'kawUiUserSelectable';
const NOT_SELECTABLE = 'kawUiUserNotSelectable';

const UserSelection = {
  /** Marks the page as the open popups want it. */
  update(): void {
    const top = BlockLayer.getTopPopup();

    mark(document.documentElement, top && NOT_SELECTABLE);
    for (const element of ExternalContent.getElements()) {
      mark(element, top && SELECTABLE);
    }
    for (const popup of Stacking.openPopups) {
      const isBelow = top && popup._iZIndex < top._iZIndex;
      mark(popup._root.get(), isBelow ? NOT_SELECTABLE : top && SELECTABLE);
    }
  },

  /** The popup has closed. */
  release(popup: Popup): void {
    mark(popup._root.get(), undefined);
    UserSelection.update();
  },

  /** A field with the focus keeps its caret: without one, Chromium scrolls back to it at the next press. */
  clear(): void {
    if (!document.activeElement?.matches('input, textarea, [contenteditable]')) {
      document.getSelection()?.removeAllRanges();
    }
  },
};

/** Without a mark, an element is like what is around it. */
function mark(element: Element | null, name: string | undefined): void {
  element?.classList.remove(SELECTABLE, NOT_SELECTABLE);
  if (name) {
    element?.classList.add(name);
  }
}

export default UserSelection;
