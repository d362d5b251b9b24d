/**
 * Knows the popovers and dialogs that are open, so that all of them can be closed when what they belong
 * to goes away. A list counts as a popover while it shows the actions of a swiped row, and a control in
 * full screen as a dialog.
 */
import { Element } from '../ui/core/Element.ts';
import isWithin from '../ui/core/element/isWithin.ts';

interface Instance {
  /** Where it is no element itself. */
  owner?: Element;
}

interface Closable extends Instance {
  close(): unknown;
}

interface SwipedList extends Instance {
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
    const isOwned = (popup: Instance) => {
      const element = popup.owner ?? popup;
      return element instanceof Element && isWithin(element, owner);
    };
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
