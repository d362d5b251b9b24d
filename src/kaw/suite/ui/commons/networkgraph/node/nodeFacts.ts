/** What a node has to show. */
import type { ElementAttribute } from '../ElementAttribute.ts';
import type { Node } from '../Node.ts';

const nodeFacts = {
  // A limit of 0, which means no limit, counts as several lines even for a short title; a limit of
  // 1 doesn't.
  hasMultiLineTitle(node: Node): boolean {
    return !!node.getTitle() && node.getTitleLineSize() !== 1;
  },

  showsImage(node: Node): boolean {
    return !!node.getImage()?.getSrc();
  },

  showsDescription(node: Node): boolean {
    return !!node.getDescription();
  },

  showsAttributes(node: Node): boolean {
    return node._isBox() && nodeFacts.visibleAttributes(node).length > 0;
  },

  visibleAttributes(node: Node): ElementAttribute[] {
    return node.getAttributes().filter((attribute) => attribute.getVisible());
  },

  /** More than a title for the tooltip. */
  hasDetailData(node: Node): boolean {
    // Hidden attributes and those of a circle count here as well, unlike in showsAttributes.
    return !!node.getDescription() || node.getAttributes().length > 0;
  },

  hasDetails(node: Node): boolean {
    return nodeFacts.hasDetailData(node) || !!node.getTitle();
  },

  hasVisibleChildren(node: Node): boolean {
    // A node listed as its own child must not count as something to expand.
    return node.aChildren.some((child) => child !== node && !child._isIgnored());
  },

  /** Whether a press does anything. */
  isInteractive(node: Node): boolean {
    // A built-in button counts once it is allowed and has something to show; the node's own action
    // buttons count without a look at whether they are enabled.
    return (
      (node.getShowExpandButton() && nodeFacts.hasVisibleChildren(node)) ||
      (node.getShowDetailButton() && nodeFacts.hasDetails(node)) ||
      (node.getShowActionLinksButton() && node.getActionLinks().length > 0) ||
      node.getActionButtons().length > 0 ||
      node.hasListeners('press')
    );
  },
};

export default nodeFacts;
