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
    const isBelow = (other: Popup) => other === popup || other._iZIndex < popup._iZIndex;
    return Stacking.openPopups.has(popup) && [...Stacking.openPopups].every(isBelow);
  },
};

export default Stacking;
