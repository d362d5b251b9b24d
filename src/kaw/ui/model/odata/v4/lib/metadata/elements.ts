/** Reads the XML elements of metadata documents, whose prefixes and versions of namespaces differ. */
import XMLHelper from '../../../../../util/XMLHelper.ts';

const elements = {
  /** Those with one of the names, or all. */
  childrenOf(element: Element, ...names: string[]): Element[] {
    const children = XMLHelper.childrenOf(element);
    return names.length > 0
      ? children.filter((child) => names.includes(child.localName))
      : children;
  },

  /** The elements along the names. */
  below(element: Element, ...names: string[]): Element[] {
    return names.reduce(
      (found, name) => found.flatMap((parent) => elements.childrenOf(parent, name)),
      [element],
    );
  },

  attribute(element: Element, name: string): string {
    return element.getAttribute(name) ?? '';
  },

  /** The document's root; throws for what is no metadata of the version. */
  rootOf(document: Document, url: string, version: RegExp): Element {
    const root = document.documentElement;
    const isMetadata =
      root?.localName === 'Edmx' && version.test(root.getAttribute('Version') ?? '');
    if (!isMetadata) {
      throw new Error(`No metadata document of the expected version: ${url}`);
    }
    return root;
  },
};
export default elements;
