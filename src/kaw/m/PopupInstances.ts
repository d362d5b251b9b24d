/**
 * Knows the popovers and dialogs that are open, so that all of them can be closed when what they belong
 * to goes away. A list counts as a popover while it shows the actions of a swiped row.
 */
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
    for (const popover of [...popovers].reverse()) {
      if ('close' in popover) {
        popover.close();
      } else {
        popover.swipeOut();
      }
    }
  },

  closeAllDialogs(): void {
    for (const dialog of [...dialogs].reverse()) {
      dialog.close();
    }
  },
};

export default PopupInstances;
