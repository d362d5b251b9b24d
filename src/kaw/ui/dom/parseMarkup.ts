const SVG = 'http://www.w3.org/2000/svg';

/** Whether what is written inside a node belongs to an SVG picture. */
function isInsideSvg(node: Node): boolean {
  const { namespaceURI, localName } = node as Element;
  return namespaceURI === SVG && localName !== 'foreignObject';
}

/**
 * Turns markup into nodes, as they would arise inside the given node. They can be looked at and
 * changed before they reach the document.
 */
function parseMarkup(markup: string, inside: Node): DocumentFragment {
  const template = document.createElement('template');
  if (!isInsideSvg(inside)) {
    template.innerHTML = markup;
    return template.content;
  }
  template.innerHTML = `<svg>${markup}</svg>`;
  const picture = template.content.firstChild!;
  picture.replaceWith(...picture.childNodes);
  return template.content;
}

export default parseMarkup;
