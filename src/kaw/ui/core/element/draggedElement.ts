/** The element that the user is dragging. The entry for which it stands was meant, wherever others move that. */
import type { Element } from '../Element.ts';
import isWithin from './isWithin.ts';

let dragged: Element | undefined;

const draggedElement = {
  get: (): Element | undefined => dragged,

  set(element: Element | undefined): void {
    dragged = element;
  },

  /** The entry is gone, and the element may stand for another one by now, as may all that is in it. */
  release(element: Element): void {
    if (dragged && isWithin(dragged, element)) {
      dragged = undefined;
    }
  },
};

export default draggedElement;
