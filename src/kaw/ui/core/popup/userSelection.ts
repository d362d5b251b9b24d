/**
 * Which text of the page can be selected. While a modal popup is open, it is only that in the topmost
 * one, in popups above it, and in external content.
 */
import BlockLayer from './BlockLayer.ts';
import ExternalContent from './ExternalContent.ts';
import Stacking from './Stacking.ts';

const SELECTABLE = 'kawUiUserSelectable';
const NOT_SELECTABLE = 'kawUiUserNotSelectable';

const userSelection = {
  /** Marks the page anew after a popup has come, gone or been rendered. What was selected no longer is. */
  update(): void {
    document.getSelection()?.removeAllRanges();
    for (const element of document.querySelectorAll(`.${SELECTABLE}, .${NOT_SELECTABLE}`)) {
      element.classList.remove(SELECTABLE, NOT_SELECTABLE);
    }
    const top = BlockLayer.getTopPopup();
    if (!top) {
      return;
    }

    document.documentElement.classList.add(NOT_SELECTABLE);
    for (const element of ExternalContent.getElements()) {
      element.classList.add(SELECTABLE);
    }
    for (const popup of Stacking.openPopups) {
      const isReachable = popup._iZIndex >= top._iZIndex;
      popup._$(false, true).addClass(isReachable ? SELECTABLE : NOT_SELECTABLE);
    }
  },
};

export default userSelection;
