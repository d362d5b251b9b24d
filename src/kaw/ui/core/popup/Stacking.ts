/** Which popups are open, and which of them lies above the others. */
import type { Popup } from '../Popup.ts';

/** Leaves room for the layer between a modal popup and everything below it. */
const STEP = 10;

let lastZIndex = 100;

const Stacking = {
  /** From the start of opening until closing is complete. */
  openPopups: new Set<Popup>(),

  /** Higher than everything before. */
  getNextZIndex(): number {
    lastZIndex += STEP;
    return lastZIndex;
  },

  /** Whether an element is about to disappear with its popup. What else counts as inside, as the opener, stays. */
  isClosing(element: Element): boolean {
    return [...Stacking.openPopups].some(
      (popup) => !popup._isShown() && popup._root.get()?.contains(element),
    );
  },

  isTopmost(popup: Popup): boolean {
    const shown = [...Stacking.openPopups].filter((other) => other._isShown());
    return shown.includes(popup) && shown.every((other) => other._iZIndex <= popup._iZIndex);
  },
};

export default Stacking;
