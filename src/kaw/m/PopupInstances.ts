/**
 * Knows the popovers and dialogs that are open, so that all of them can be closed when what they belong
 * to goes away. A list counts as a popover while it shows the actions of a swiped row.
 */
import { Element } from '../ui/core/Element.ts';
import isWithin from '../ui/core/element/isWithin.ts';

interface Closable {
  close(): unknown;
}

interface SwipedList {
  swipeOut(): unknown;
}

type PopoverInstance = Closable | SwipedList;

const popovers = new Set<PopoverInstance>();
const dialogs = new Set<Closable>();

const PopupInstances = {
  addPopoverInstance(popover: PopoverInstance): void {
    popovers.add(popover);
  },

  removePopoverInstance(popover: PopoverInstance): void {
    popovers.delete(popover);
  },

  addDialogInstance(dialog: Closable): void {
    dialogs.add(dialog);
  },

  removeDialogInstance(dialog: Closable): void {
    dialogs.delete(dialog);
  },

  /** The ones opened last close first. */
  closeAllPopovers(): void {
    closeAll(popovers);
  },

  closeAllDialogs(): void {
    closeAll(dialogs);
  },

  /** What is open of an element, and of all inside. */
  closeAllOf(owner: Element): void {
    const isOwned = (popup: object) => popup instanceof Element && isWithin(popup, owner);
    closeAll([...dialogs, ...popovers].filter(isOwned));
  },
};

export default PopupInstances;

function closeAll(popups: Iterable<PopoverInstance>): void {
  for (const popup of [...popups].reverse()) {
    if ('close' in popup) {
      popup.close();
    } else {
      popup.swipeOut();
    }
  }
}
