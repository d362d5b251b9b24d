/** The area of the page in which popups are shown: the window, unless somebody names another one. */
import Reference, { type PopupReference } from './Reference.ts';

let area: PopupReference;

const WithinArea = {
  /** Without an argument it is the window again. */
  set(reference?: PopupReference): void {
    area = reference;
  },

  get(): PopupReference {
    return area;
  },

  /** The area of one popup, where that has its own. */
  getDomRef(own: PopupReference = area): Element | Window {
    return Reference.getElement(own) ?? window;
  },
};

export default WithinArea;
