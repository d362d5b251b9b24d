/**
 * Keeps the Tab key inside a popup. Sentinels stand before and after its parts; who reaches one is
 * sent on to the other end.
 */
import type { Control } from '../../ui/core/Control.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import Focusable from '../../ui/dom/Focusable.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';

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

  /** Acts only where one of the owner's sentinels gets the focus. Who comes from the owner itself comes in. */
  wrap(
    owner: Control,
    { target, relatedTarget }: ControlEvent,
    parts: Part[],
    fallback: HTMLElement | null,
  ): void {
    const isFirst = target.id === owner.getId('firstfe');
    if (isFirst && relatedTarget !== owner.getDomRef()) {
      (search([...parts].reverse(), Focusable.lastFocusableDomRef) ?? fallback)?.focus();
    } else if (isFirst || target.id === owner.getId('lastfe')) {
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
