/** What becomes of the document node of an element that is destroyed. */
import jQuery from '../../dom/jQuery.ts';
import type { Element as ControlElement } from '../Element.ts';

const DESTROYED_PREFIX = 'kaw-ui-destroyed-';

const nodeRemoval = {
  /**
   * Whether the node goes with the element. It stays where the next rendering of the parent replaces
   * it anyway; nobody renders for an element without parent, or one whose invalidation is suppressed.
   */
  isAtOnce(suppressInvalidate: boolean | string | undefined, hadNoParent: boolean): boolean {
    return suppressInvalidate !== 'KeepDom' && (hadNoParent || suppressInvalidate === true);
  },

  apply(
    element: ControlElement,
    suppressInvalidate: boolean | string | undefined,
    hadNoParent: boolean,
  ): void {
    const node = element.getDomRef();
    if (!node) {
      return;
    }
    if (nodeRemoval.isAtOnce(suppressInvalidate, hadNoParent)) {
      jQuery(node).remove();
      return;
    }

    node.removeAttribute('data-kaw-ui-preserve');
    if (suppressInvalidate !== 'KeepDom') {
      releaseIds(node, element.getId());
    }
  },
};
export default nodeRemoval;

/** New elements may take the id before the node is gone. */
function releaseIds(node: Element, id: string): void {
  node.id = DESTROYED_PREFIX + id;
  const prefix = `${id}-`;
  // the document remembers every selector, so it gets one without the id
  for (const part of node.querySelectorAll('[id]')) {
    if (part.id.startsWith(prefix)) {
      part.id = DESTROYED_PREFIX + part.id;
    }
  }
}
