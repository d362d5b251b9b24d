/** Puts the new content of a pass into the document, in place of the old one. */
import type { Control } from '../Control.ts';
import ElementRegistry from '../ElementRegistry.ts';
import DESTROYED_PREFIX from '../element/destroyedPrefix.ts';
import FocusHandler from '../FocusHandler.ts';
import PreservedContent from './PreservedContent.ts';
import RenderState from './RenderState.ts';

interface EmptyChildHandler {
  _onChildRerenderedEmpty?(child: Control, oldElement: Element): boolean;
}

const placement = {
  /** Id prefix of elements that stand by for content that is rendered elsewhere or later. */
  STAND_BY: 'kaw-ui-dummy-',

  /** An inline template belongs to the page: it is emptied and never removed. */
  isInlineTemplate(element: Element): boolean {
    return element.hasAttribute('data-kaw-ui-template');
  },

  /** A number is that of the child elements ahead; true means the end, nothing all of the target. */
  insert(content: DocumentFragment, target: Element, position: boolean | number | undefined): void {
    if (typeof position === 'number') {
      const previous = target.children[position - 1];
      if (position <= 0) {
        target.prepend(content);
      } else if (previous) {
        previous.after(content);
      } else {
        target.append(content);
      }
    } else if (position) {
      target.append(content);
    } else {
      target.replaceChildren(content);
    }
  },

  /** Removes what controls had in the document, unless it is kept for them. */
  removeOld(controls: Control[]): void {
    for (const control of controls) {
      remove(RenderState.getOldElement(control));
    }
  },

  /**
   * Removes what is left of elements that were written anew: their controls may have come from
   * another parent, which still shows them. One with another id by now serves somebody else.
   */
  removeReplaced(elements: Map<Element, string>): void {
    for (const [element, id] of elements) {
      if (element.isConnected && element.id === id && !placement.isInlineTemplate(element)) {
        FocusHandler.trackFocusForPreservedElement(element);
        remove(element);
      }
    }
  },

  /** Removes what the pass has written for controls that a hook of another one has destroyed since. */
  removeDestroyed(controls: Control[]): void {
    for (const control of controls.filter((written) => written.isDestroyed())) {
      const id = control.getId();
      document.getElementById(DESTROYED_PREFIX + id)?.remove();
      if (!ElementRegistry.get(id)) {
        document.getElementById(id)?.remove();
      }
    }
  },

  /**
   * Puts the content of a control where its old element is, if that lies in the target. Without
   * content the parent may take the old element over, which then no longer counts as replaced.
   */
  replaceOld(
    control: Control,
    target: Element,
    content: DocumentFragment,
    replaced: Map<Element, string>,
  ): void {
    const old =
      RenderState.getElementInPage(control) ??
      document.getElementById(placement.STAND_BY + control.getId());

    if (!old || old.parentNode !== target) {
      remove(old);
      target.append(content);
    } else if (placement.isInlineTemplate(old)) {
      old.replaceChildren(content);
    } else if (content.hasChildNodes()) {
      old.replaceWith(content);
    } else if (
      (control.getParent() as EmptyChildHandler | null)?._onChildRerenderedEmpty?.(control, old)
    ) {
      replaced.delete(old);
    } else {
      old.remove();
    }
  },
};

function remove(element: Element | null): void {
  if (!element || PreservedContent.isPreservedContent(element)) {
    return;
  }
  if (placement.isInlineTemplate(element)) {
    element.replaceChildren();
  } else {
    element.remove();
  }
}

export default placement;
