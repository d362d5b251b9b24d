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

  isTopmost(popup: Popup): boolean {
    const shown = [...Stacking.openPopups].filter((other) => other._isShown());
    return shown.includes(popup) && shown.every((other) => other._iZIndex <= popup._iZIndex);
  },
};

export default Stacking;
