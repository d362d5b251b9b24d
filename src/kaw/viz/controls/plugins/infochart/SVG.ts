/**
 * Creates SVG elements and finds out how much room their texts take. Texts are measured in one
 * hidden element of the page, which is filled anew for each measurement. Shortening a text
 * measures it repeatedly in this way, so a long text in a narrow space costs many layouts.
 */
const NAMESPACE = 'http://www.w3.org/2000/svg';
const ELLIPSIS = '...';

export type Box = Pick<DOMRect, 'x' | 'y' | 'width' | 'height'>;
export type Style = string | Record<string, unknown>;

let measuring: SVGTextElement | undefined;

/** Makes elements of custom renderers, and measures their texts. */
const SVG = {
  create(tagName: string, reference?: Element | null, before?: boolean): SVGElement {
    const owner = reference?.ownerDocument ?? document;
    // An svg can thus be put into an HTML element, while other tags take over the namespace of
    // their reference.
    const namespace =
      tagName.toLowerCase() === 'svg' || !reference ? NAMESPACE : reference.namespaceURI;
    const element = owner.createElementNS(namespace, tagName) as SVGElement;

    if (before) {
      reference?.before(element);
    } else {
      reference?.append(element);
    }
    return element;
  },

  measureText(text: string | null | undefined, style: Style): Box {
    if (!text) {
      return { width: 0, height: 0, x: 0, y: 0 };
    }
    const element = measuringText();
    // The element still has the style of the text before, so the style is replaced each time.
    element.setAttribute('style', SVG.toCSSText(style));
    element.textContent = text;
    return element.getBBox();
  },

  toCSSText(style: Style): string {
    // An object such as { fill: 'red', 'font-size': null } becomes fill:red; without the empty
    // entry.
    return typeof style === 'string'
      ? style
      : Object.entries(style)
          .filter(([, value]) => value !== null && value !== undefined && value !== '')
          .map(([name, value]) => `${name}:${value};`)
          .join('');
  },

  /** A text that is too long ends with dots. Nothing is answered where not even those fit. */
  createTextNode(
    text: string,
    style: Style,
    measure?: boolean,
    maxWidth?: number,
    maxHeight?: number,
  ): SVGElement | { measure: Box; node: SVGElement } | undefined {
    const shown = maxWidth === undefined ? text : shorten(text, style, maxWidth);
    if (shown === undefined) {
      return undefined;
    }
    const node = SVG.create('text');
    node.setAttribute('style', SVG.toCSSText(style));
    node.textContent = shown;
    // The title keeps the full text within reach of the user when only its start is shown.
    if (shown !== text) {
      SVG.create('title', node).textContent = text;
    }
    if (!measure) {
      return node;
    }
    const box = SVG.measureText(shown, style);
    // The height counts only when a measurement is asked for.
    return maxHeight !== undefined && box.height > maxHeight ? undefined : { measure: box, node };
  },
};

/** One element serves all measurements. */
function measuringText(): SVGTextElement {
  // If the holder was taken out of the page, a new one is made, since a detached text has no
  // layout to measure.
  if (!measuring?.isConnected) {
    const holder = SVG.create('svg');
    holder.setAttribute(
      'style',
      'position:absolute;left:-1000px;top:-1000px;z-index:-9000;width:1px;height:1px',
    );
    document.body.append(holder);
    measuring = SVG.create('text', holder) as SVGTextElement;
  }
  return measuring;
}

function shorten(text: string, style: Style, maxWidth: number): string | undefined {
  const widthOf = (part: string) => SVG.measureText(part, style).width;
  if (widthOf(text) <= maxWidth) {
    return text;
  }
  const room = maxWidth - widthOf(ELLIPSIS);
  // With a maxWidth of 50 and dots 9 wide, the start may take 41. The search goes down from the
  // longest start, so the first that fits is the best. With no room beside the dots it is skipped.
  for (let length = text.length - 1; room > 0 && length > 0; length--) {
    const start = text.slice(0, length);
    if (widthOf(start) <= room) {
      return start + ELLIPSIS;
    }
  }
  return undefined;
}

export default SVG;
