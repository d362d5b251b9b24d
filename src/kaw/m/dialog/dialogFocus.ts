/** Where the focus goes when a dialog has opened, and when it reaches one of its ends. */
import { Control } from '../../ui/core/Control.ts';
import { Element as ControlElement } from '../../ui/core/Element.ts';
import isScrolledOut from '../../ui/dom/isScrolledOut.ts';
import opensKeyboard from '../../ui/dom/opensKeyboard.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import type { Dialog } from '../Dialog.ts';
import firstLetters from '../popup/firstLetters.ts';
import focusRing from '../popup/focusRing.ts';

const dialogFocus = {
  /** For what is typed while the dialog comes into sight. */
  letType(dialog: Dialog): void {
    const id = dialog.getInitialFocus();
    const control = ControlElement.getElementById(id);
    const element = id ? control?.getFocusDomRef() : focusRing.first(bodyOf(dialog));
    firstLetters.leadTo(element, dialog.getDomRef());
  },

  /** What is found is kept as the dialog's `initialFocus`. Who is in there already stays. */
  setInitial(dialog: Dialog): void {
    if (firstLetters.findUser(dialog.getDomRef())) {
      return;
    }
    const id = dialog.getInitialFocus();
    const control = ControlElement.getElementById(id);
    if (control instanceof Control && !control.getVisible()) {
      dialog.focus();
      return;
    }

    let element: HTMLElement | null | undefined =
      control?.getFocusDomRef() ?? (id ? document.getElementById(id) : null);
    if (!element) {
      element = findFirst(dialog);
      // a text that fills the dialog is to be read before the first stop, which Tab reaches
      if (element && isScrolledOut(element)) {
        dialog.focus();
        return;
      }
      dialog.setAssociation('initialFocus', element ? element.id || null : dialog.getId(), true);
    }
    if (!element || opensKeyboard(element)) {
      dialog.focus({ preventScroll: true });
      return;
    }
    // a long list that begins in sight would scroll away what stands before it
    focusRing.enter(element, { preventScroll: !isScrolledOut(element) });
  },

  wrap(dialog: Dialog, event: ControlEvent): void {
    const header = dialog.getDomRef()?.querySelector(':scope > .kawMDialogHeader');
    const parts = [header, ...bodyOf(dialog), dialog._footer.get()?.getDomRef()];
    focusRing.wrap(dialog, event, parts, dialog.getDomRef());
  },
};

function findFirst(dialog: Dialog): HTMLElement | null | undefined {
  const buttons = [dialog.getBeginButton(), dialog.getEndButton(), ...dialog.getButtons()];
  return (
    focusRing.first(bodyOf(dialog)) ??
    buttons.find((button) => button?._isPressable())?.getDomRef() ??
    focusRing.first([dialog._footer.get()?.getDomRef()])
  );
}

function bodyOf(dialog: Dialog): (HTMLElement | null | undefined)[] {
  return [dialog.getSubHeader()?.getDomRef(), dialog.getDomRef('cont')];
}

export default dialogFocus;
