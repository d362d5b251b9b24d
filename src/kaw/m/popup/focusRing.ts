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

  /** Where the Tab key comes to first in the parts: a step input begins with a button that only the mouse reaches. */
  first(parts: Part[]): HTMLElement | undefined {
    return findStop(parts, true) ?? search(parts, Focusable.firstFocusableDomRef);
  },

  last(parts: Part[]): HTMLElement | undefined {
    const backwards = [...parts].reverse();
    return findStop(backwards, false) ?? search(backwards, Focusable.lastFocusableDomRef);
  },

  /** As the Tab key does: what is typed takes the place of a field's text, and doesn't come before it. */
  enter(element: HTMLElement | null | undefined, options?: FocusOptions): void {
    const isThere = element === document.activeElement;
    element?.focus(options);
    if (!isThere && element?.matches('input')) {
      (element as HTMLInputElement).select();
    }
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
      focusRing.enter(focusRing.last(parts) ?? fallback);
    } else if (isFirst || target.id === owner.getId('lastfe')) {
      focusRing.enter(focusRing.first(parts) ?? fallback);
    }
  },
};

function findStop(parts: Part[], forward: boolean): HTMLElement | undefined {
  return search(
    parts,
    (part) => part && Focusable.findTabbable(part, { scope: part, forward }).element,
  );
}

function search(
  parts: Part[],
  find: (part: Part) => HTMLElement | null | undefined,
): HTMLElement | undefined {
  for (const part of parts) {
    const found = find(part);
    if (found) {
      return found;
    }
  }
  return undefined;
}

export default focusRing;
