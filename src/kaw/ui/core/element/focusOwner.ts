/** Who has the focus, or gets it back when what covers them is gone. */
import Focusable from '../../dom/Focusable.ts';
import type { Element as ControlElement } from '../Element.ts';
import ElementRegistry from '../ElementRegistry.ts';
import Stacking from '../popup/Stacking.ts';
import focusedElement from './focusedElement.ts';
import isWithin from './isWithin.ts';

/** What had the focus when the layer over a busy control took it, by that layer. */
const owners = new WeakMap<Element, Element>();

const focusOwner = {
  /** The node that has the focus, or gets it back when no busy layer covers it any more. */
  get(focused = document.activeElement): Element | null {
    let node = focused;
    while (node && owners.has(node)) {
      node = owners.get(node)!;
    }
    return node;
  },

  remember(layer: Element, owner: Element): void {
    owners.set(layer, owner);
  },

  /** Such a layer has the focus only meanwhile. */
  isLayer(node: EventTarget | null | undefined): boolean {
    return owners.has(node as Element);
  },

  /** The element in which the focus is, and those to which it goes back when popups close. */
  getElements(): ControlElement[] {
    const waiting = getReturns().map(({ sFocusId }) => ElementRegistry.get(sFocusId));
    return [focusedElement(focusOwner.get()), ...waiting].filter(
      (element): element is ControlElement => !!element,
    );
  },

  /**
   * No other element of a list gets the focus that one has or waits for. A popup over the list keeps it,
   * and gives it to the list itself.
   */
  release(element: ControlElement): void {
    const returns = getReturns().filter(({ sFocusId }) => {
      const owner = ElementRegistry.get(sFocusId) as ControlElement | undefined;
      return !!owner && isWithin(owner, element);
    });
    const list = element.getParent() as ControlElement | null;
    const canRest = Focusable.isFocusable(list?.getFocusDomRef?.());
    for (const info of returns) {
      info.sFocusId = canRest ? list!.getId() : '';
      info.oFocusInfo = { ofLostEntry: true };
    }
    if (!returns.length || list?.getDomRef?.()?.contains(focusOwner.get())) {
      kaw.ui.require('kaw/ui/core/FocusHandler')?.release();
    }
  },
};

/** Of the popup that opened last first. */
function getReturns() {
  return [...Stacking.openPopups].reverse().flatMap((popup) => popup._oPreviousFocus ?? []);
}

export default focusOwner;
