import jQuery from '../../dom/jQuery.ts';
import type { Element as ControlElement } from '../Element.ts';
import type StaticArea from '../StaticArea.ts';
import DESTROYED_PREFIX from './destroyedPrefix.ts';

/**
 * Ends the document node of an element that was destroyed. The node stays where the next rendering
 * of the parent replaces it anyway. Nobody renders for an element without parent, for one that the
 * parent doesn't show or whose invalidation is suppressed, or for a popup, whose node is not within
 * that of its parent: theirs goes at once.
 */
function releaseNode(
  element: ControlElement,
  suppressInvalidate: boolean | string | undefined,
  isShownByParent: boolean,
): void {
  const node = element.getDomRef();
  if (!node) {
    return;
  }
  const keepsDom = suppressInvalidate === 'KeepDom';
  if (!keepsDom && (!isShownByParent || suppressInvalidate || isPopup(node))) {
    jQuery(node).remove();
    return;
  }

  node.removeAttribute('data-kaw-ui-preserve');
  if (!keepsDom) {
    releaseIds(node, element.getId());
  }
}
export default releaseNode;

function isPopup(node: Element): boolean {
  const area = kaw.ui.require<typeof StaticArea>('kaw/ui/core/StaticArea');
  return !!area && node.parentElement?.id === area.STATIC_UIAREA_ID;
}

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
