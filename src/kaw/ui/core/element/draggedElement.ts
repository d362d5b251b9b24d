/** The element that the user is dragging. The entry for which it stands was meant, wherever others move that. */
import type { Element } from '../Element.ts';

let dragged: Element | undefined;

const draggedElement = {
  get: (): Element | undefined => dragged,

  set(element: Element | undefined): void {
    dragged = element;
  },

  /** The entry is gone, and the element may stand for another one by now. */
  release(element: Element): void {
    if (dragged === element) {
      dragged = undefined;
    }
  },
};

export default draggedElement;
