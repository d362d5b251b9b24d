import type { DrawnElement, ElementOf, Values } from '../../framework/common/svg/Selection.ts';
import Selection from '../../framework/common/svg/Selection.ts';

/** The element that a tag makes: an SVG element where SVG has the tag, but for "div" and "span". */
export type NodeOf<Tag extends string> = Tag extends keyof SVGElementTagNameMap
  ? SVGElementTagNameMap[Tag]
  : Tag extends keyof HTMLElementTagNameMap
    ? HTMLElementTagNameMap[Tag]
    : ElementOf<Tag>;

/** A new child before the given one, or the last. In an HTML element all tags but "svg" are HTML. */
function createNode<Tag extends string>(
  parent: Element,
  tag: Tag,
  next?: Element | null,
  attributes?: Values,
): NodeOf<Tag> {
  const isMarkup = tag !== 'svg' && parent.namespaceURI !== Selection.SVG_NAMESPACE;
  const child: Selection = isMarkup
    ? new Selection(document.createElement(tag)).attrs(attributes ?? {})
    : Selection.create(tag, attributes);

  (next?.parentElement ?? parent).insertBefore(child.node, next ?? null);
  return child.node as DrawnElement as NodeOf<Tag>;
}

export default createNode;
