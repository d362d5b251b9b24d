/*
 * Turns the markup of an svg into plain data: the shapes to draw, the paints they may refer to,
 * and the view box. The top elements are sorted by tag name, with shapes going through partOf and
 * the content of defs through paintsIn. Markup without an svg gives a drawing with no parts and no
 * view box.
 */
import Log from '../../../../../base/Log.ts';
import parseMarkup from '../../../../../ui/dom/parseMarkup.ts';

const SHAPES = ['path', 'circle', 'rect'];
/** What decorations refer to. */
const PAINTS = ['linearGradient', 'radialGradient', 'stop', 'pattern', ...SHAPES];
/** They run code or fetch something. */
const UNSAFE = /^on|href$/i;

export interface DrawnPart {
  tag: string;
  attribute(name: string): string | null;
  /** Of a part that only decorates. */
  style: Record<string, string> | undefined;
  shapeId: string | null;
}

/** A gradient or a pattern, or something inside one. */
export interface Paint {
  tag: string;
  attributes: [name: string, value: string][];
  children: Paint[];
}

export interface Drawing {
  viewBox: string | null;
  parts: DrawnPart[];
  paints: Paint[];
}

/** Takes a drawing apart. Its markup comes from data, so only what makes forms and colours is read. */
function parseDrawing(markup: string): Drawing {
  const root = parseMarkup(markup, document.body).querySelector('svg');
  // Groups are opened one level deep: a path in a g counts like one at the top, while a g within a
  // g stays whole and is logged as unsupported.
  const elements = [...(root?.children ?? [])].flatMap((child) =>
    child.localName === 'g' ? [...child.children] : child,
  );
  const drawing: Drawing = {
    viewBox: root?.getAttribute('viewBox') ?? null,
    parts: [],
    paints: [],
  };
  for (const element of elements) {
    if (SHAPES.includes(element.localName)) {
      drawing.parts.push(partOf(element));
    } else if (element.localName === 'defs') {
      drawing.paints.push(...paintsIn(element));
    } else if (element.localName !== 'title') {
      Log.fatal(`Unsupported node tag name ('${element.localName}')`);
    }
  }
  return drawing;
}

export default parseDrawing;

function partOf(element: Element): DrawnPart {
  // The parsed style lists its properties by name, so "fill: red" becomes { fill: 'red' }. A
  // missing or empty attribute gives undefined instead.
  const { style } = element as SVGElement;
  return {
    tag: element.localName,
    attribute: (name) => element.getAttribute(name),
    style: element.getAttribute('style')
      ? Object.fromEntries([...style].map((name) => [name, style.getPropertyValue(name)]))
      : undefined,
    shapeId: element.getAttribute('data-shape-id'),
  };
}

/**
 * Calls itself to keep the nesting, such as stops in their gradient. An element that PAINTS lacks
 * is dropped with everything inside it.
 */
function paintsIn(parent: Element): Paint[] {
  return [...parent.children]
    .filter((child) => PAINTS.includes(child.localName))
    .map((child) => ({
      tag: child.localName,
      attributes: [...child.attributes]
        .filter(({ name }) => !UNSAFE.test(name) && name !== 'style')
        .map(({ name, value }) => [name, value]),
      children: paintsIn(child),
    }));
}
