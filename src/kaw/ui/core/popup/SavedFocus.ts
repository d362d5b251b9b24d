/** Saves the focus of the page, so that it can come back when a popup has closed. */
import focusWithoutKeyboard from '../../dom/focusWithoutKeyboard.ts';
import { Element as ControlElement, type FocusInfo } from '../Element.ts';
import elementFocus from '../element/focus.ts';
import focusedElement from '../element/focusedElement.ts';
import focusOwner from '../element/focusOwner.ts';
import FocusMode from '../FocusMode.ts';
import InvisibleRenderer from '../InvisibleRenderer.ts';

export interface PopupFocusInfo {
  /** Id of the focused control, or of the focused element of the document. */
  sFocusId: string;
  oFocusInfo: FocusInfo;
  /** Present when no control owns the focused element. */
  oFocusedElement?: HTMLElement | null;
}

const SavedFocus = {
  getCurrent(): PopupFocusInfo {
    const element = focusOwner.get() as HTMLElement | null;
    const control = focusedElement(element);
    if (control) {
      return { sFocusId: control.getId(), oFocusInfo: control.getFocusInfo() };
    }
    return { sFocusId: element?.id ?? '', oFocusedElement: element, oFocusInfo: {} };
  },

  /** The page does not scroll, and no on-screen keyboard comes. */
  apply(info: PopupFocusInfo | null | undefined): void {
    if (!info) {
      return;
    }
    const control = ControlElement.getElementById(info.sFocusId);
    if (control) {
      focusWithoutKeyboard(control.getFocusDomRef(), () =>
        control.applyFocusInfo({ preventScroll: true, ...info.oFocusInfo }),
      );
      passOnIfHidden(control);
    } else {
      const element = SavedFocus.getElement(info);
      focusWithoutKeyboard(element, () => element?.focus({ preventScroll: true }));
    }
  },

  /** The element that had the focus, as far as it is still there. */
  getElement({ sFocusId, oFocusedElement }: PopupFocusInfo): HTMLElement | null | undefined {
    return (sFocusId ? document.getElementById(sFocusId) : null) ?? oFocusedElement;
  },
};

/** As a button "Approve" that goes, or is disabled, when its dialog is answered: somebody near has the focus. */
function passOnIfHidden(control: ControlElement): void {
  const node = control.getFocusDomRef();
  if (!node || elementFocus.isLeaving(node)) {
    const place = node ?? InvisibleRenderer.getDomRef(control);
    ControlElement.fireFocusFail.call(control, FocusMode.RENDERING_PENDING, null, place);
  }
}

export default SavedFocus;
