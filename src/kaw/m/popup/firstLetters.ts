/**
 * Who knows a popup types on while it comes into sight. The letters are for its first field, and the focus stays
 * there or wherever the Tab key leads meanwhile.
 */
import isScrolledOut from '../../ui/dom/isScrolledOut.ts';
import opensKeyboard from '../../ui/dom/opensKeyboard.ts';

const TEXT_FIELD = 'input:not([type="checkbox"], [type="radio"]), textarea';

const firstLetters = {
  /** To be called as the popup opens. The focus waits at its root, unless it is elsewhere for a reason. */
  leadTo(element: Element | null | undefined, root: Element | null): void {
    const isInSight = !!element && !opensKeyboard(element) && !isScrolledOut(element);
    if (root && document.activeElement === root && isInSight && element.matches(TEXT_FIELD)) {
      (element as HTMLElement).focus({ preventScroll: true });
    }
  },

  /** What the user has reached in the popup by now. At its root the focus only waits. */
  findUser(root: Element | null): HTMLElement | undefined {
    const { activeElement } = document;
    const isInside = activeElement !== root && root?.contains(activeElement);
    return isInside ? (activeElement as HTMLElement) : undefined;
  },
};

export default firstLetters;
