import jQuery from '../../dom/jQuery.ts';
import type { Element as ControlElement } from '../Element.ts';
import ElementRegistry from '../ElementRegistry.ts';
import DESTROYED_PREFIX from './destroyedPrefix.ts';

/**
 * Ends the document node of an element that was destroyed. The node stays where the next rendering
 * of the parent replaces it anyway. Nobody renders for an element without parent, for one that the
 * parent doesn't show or whose invalidation is suppressed, or for a popup, whose node is not within
 * that of its parent: theirs goes at once.
 *
 * `shownBy` is the parent that the element had, if that shows it.
 */
function releaseNode(
  element: ControlElement,
  suppressInvalidate: boolean | string | undefined,
  shownBy: ControlElement | null,
): void {
  const node = element.getDomRef();
  if (!node || (shownBy?._bIsBeingDestroyed && shownBy.getDomRef?.()?.contains(node))) {
    // it ends with the node of the parent
    return;
  }
  const keepsDom = suppressInvalidate === 'KeepDom';
  if (!keepsDom && (!shownBy || suppressInvalidate || isPopup(node))) {
    jQuery(node).remove();
  } else {
    releaseMarks(node, element.getId(), !keepsDom);
  }
}
export default releaseNode;

function isPopup(node: Element): boolean {
  const area = kaw.ui.require('kaw/ui/core/StaticArea');
  return !!area && node.parentElement?.id === area.STATIC_UIAREA_ID;
}

/**
 * Nothing here is to be preserved any more, and new elements may take the ids before the nodes are
 * gone. What belongs to elements that live on stays as it is.
 */
function releaseMarks(node: Element, ownerId: string, releaseIds: boolean): void {
  if (ElementRegistry.get(ownerId)) {
    return;
  }
  node.removeAttribute('data-kaw-ui-preserve');
  if (releaseIds && (node.id === ownerId || node.id.startsWith(`${ownerId}-`))) {
    node.id = DESTROYED_PREFIX + node.id;
  }
  for (let child = node.firstElementChild; child; child = child.nextElementSibling) {
    releaseMarks(child, child.getAttribute('data-kaw-ui') ?? ownerId, releaseIds);
  }
}
