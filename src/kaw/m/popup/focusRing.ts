/**
 * Keeps the Tab key inside a popup. Sentinels stand before and after its parts; who reaches one is
 * sent on to the other end.
 */
import type { Control } from '../../ui/core/Control.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import Focusable from '../../ui/dom/Focusable.ts';

type Part = Element | null | undefined;

const focusRing = {
  renderSentinel(rm: RendererInterface, id: string, tabIndex = 0): void {
    rm.openStart('span', id).class('kawUiSkipFocusFail').attr('tabindex', tabIndex);
    rm.accessibilityState({ role: 'none' }).openEnd().close('span');
  },

  /** The first element in the parts that can take the focus. */
  first(parts: Part[]): HTMLElement | undefined {
    return search(parts, Focusable.firstFocusableDomRef);
  },

  /** Acts only where the target is one of the owner's sentinels. */
  wrap(owner: Control, target: Element, parts: Part[], fallback: HTMLElement | null): void {
    if (target.id === owner.getId('firstfe')) {
      (search([...parts].reverse(), Focusable.lastFocusableDomRef) ?? fallback)?.focus();
    } else if (target.id === owner.getId('lastfe')) {
      (focusRing.first(parts) ?? fallback)?.focus();
    }
  },
};

function search(parts: Part[], find: (part: Part) => HTMLElement | null): HTMLElement | undefined {
  for (const part of parts) {
    const found = find(part);
    if (found) {
      return found;
    }
  }
  return undefined;
}

export default focusRing;
