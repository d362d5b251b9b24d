/**
 * Who knows a popup types on while it comes into sight. The keys are for its first field or choice, and the focus
 * stays there or wherever the Tab key leads meanwhile.
 */
import isScrolledOut from '../../ui/dom/isScrolledOut.ts';
import opensKeyboard from '../../ui/dom/opensKeyboard.ts';
import focusRing from './focusRing.ts';

/** None that a second Enter would press. */
const FIELD = 'input:not([type="checkbox"]), textarea, [role="combobox"], [role="radio"]';

const firstLetters = {
  /** To be called as the popup opens. The focus waits at its root, unless it is elsewhere for a reason. */
  leadTo(element: Element | null | undefined, root: Element | null): void {
    const isInSight = !!element && !opensKeyboard(element) && !isScrolledOut(element);
    if (root && document.activeElement === root && isInSight && element.matches(FIELD)) {
      focusRing.enter(element as HTMLElement, { preventScroll: true });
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
