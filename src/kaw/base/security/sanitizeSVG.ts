import purify from './purify.ts';

const SVG_NAMESPACE = 'http://www.w3.org/2000/svg';

const PLAIN_ELEMENTS = new Set(
  'svg g path rect circle ellipse line polyline polygon text tspan title desc'.split(' '),
);

/** With escapes, a reference may be meant. */
const REFERENCE = /\\|url\(/i;

/**
 * The markup of a small graphic, without anything that could run code. It is empty unless what remains
 * is plain SVG: shapes and texts inside "svg" elements, which refer to nothing.
 */
function sanitizeSVG(markup: string): string {
  // HTML is let through so that it is noticed
  const body = purify(markup, { USE_PROFILES: { html: true, svg: true } });
  const isPlain =
    [...body.childNodes].every(isGraphicOrBlank) &&
    [...body.querySelectorAll('*')].every(isPlainElement);
  return isPlain ? body.innerHTML.trim() : '';
}

function isGraphicOrBlank(node: Node): boolean {
  return node.nodeType === Node.TEXT_NODE ? !node.textContent?.trim() : node.nodeName === 'svg';
}

function isPlainElement({ namespaceURI, localName, attributes }: Element): boolean {
  return (
    namespaceURI === SVG_NAMESPACE &&
    PLAIN_ELEMENTS.has(localName) &&
    ![...attributes].some(({ value }) => REFERENCE.test(value))
  );
}

export default sanitizeSVG;
