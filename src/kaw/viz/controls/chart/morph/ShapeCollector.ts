/*
 * Turns the drawn elements of a chart's first SVG into copies that need none of their parents. For
 * each visible element the look is worked out first, from attributes, computed colours and
 * multiplied opacities; the copy then carries that look and the sum of all translations itself.
 * Each copy is also marked with its position and data point, by which ShapeMapper can later pair
 * it with one of another chart. The chart must still be in the document, since computed styles are
 * read, and it is left unchanged.
 */
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import SVG from '../../../framework/common/util/SVG.ts';
import MorphConst from './utils/MorphConst.ts';
import numbers from './utils/numbers.ts';
import SVGShapeMetadata from './utils/SVGShapeMetadata.ts';
import SVGShapeReplacer from './utils/SVGShapeReplacer.ts';
import VizShapesHolder, { type ShapePair } from './vo/VizShapesHolder.ts';

const DRAWN = 'rect, path, line, circle, text, image';
const UNSEEN = 'defs, clipPath, mask, pattern, [visibility="hidden"], [display="none"]';

/** What elements take from those around them. */
const INHERITED = [
  'fill',
  'fill-opacity',
  'stroke',
  'stroke-opacity',
  'stroke-width',
  'stroke-dasharray',
  'shape-rendering',
  'opacity',
  'text-anchor',
  'font-family',
  'font-size',
  'font-style',
  'font-weight',
];

/**
 * Copies the shapes of a drawn chart, each so that it looks alone as it does in the chart. A label is a
 * group with the text in it.
 */
const ShapeCollector = {
  getShapes(chart: Element): VizShapesHolder {
    const holder = new VizShapesHolder();
    const root = chart.querySelector('svg');

    for (const element of root?.querySelectorAll<SVGElement>(DRAWN) ?? []) {
      // The search goes upwards from the element itself, so a shape in a hidden group is left out
      // as well.
      if (!element.closest(UNSEEN)) {
        const look = lookOf(element, root!);
        const isSeen = [look.fill, look.stroke].some(
          (paint) => !/^(none|transparent)$/.test(paint),
        );
        if (isSeen) {
          listOf(element, holder).push({ to: copy(element, look, root!) });
        }
      }
    }
    return holder;
  },
};

export default ShapeCollector;

function listOf(element: Element, holder: VizShapesHolder): ShapePair[] {
  const isText = element.localName === 'text';
  const isWithin = (name: string) => element.closest(`.v-m-${name}`) !== null;

  // Data points are tested first, because they also lie within the plot and would otherwise end up
  // among its lines.
  if (element.closest('.v-datapoint') || (isText && (isWithin('plot') || isWithin('datalabel')))) {
    return holder.plotShapes;
  }
  if (isWithin('plot')) {
    return holder.plotLines;
  }
  const axis = (['xAxis', 'xAxis2', 'yAxis', 'yAxis2'] as const).find(isWithin);
  // Only the texts of an axis are labels; its lines and ticks go to the backgrounds.
  return isText && axis ? holder[`${axis}Labels`] : holder.backgrounds;
}

function lookOf(element: Element, root: Element): Record<string, string> {
  const look: Record<string, string> = {};
  const opacities: number[] = [];

  // Goes from the element up to the root and includes both. The nearest value wins, since a
  // missing attribute gives null, which the next parent may still fill.
  for (let node: Element | null = element; node; node = node === root ? null : node.parentElement) {
    opacities.push(numbers.of(node, 'opacity', 1));
    for (const name of INHERITED) {
      look[name] ??= node.getAttribute(name) as string;
    }
  }
  // Opacity adds up through nesting instead of being replaced: 0.5 within a group of 0.5 gives
  // 0.25.
  const opacity = opacities.reduce((all, one) => all * one);
  const shown = getComputedStyle(element);
  return {
    ...Object.fromEntries(Object.entries(look).filter(([, value]) => value !== null)),
    fill: element.localName === 'line' ? 'none' : paintOf(shown.fill, look.fill ?? '#000000'),
    stroke: paintOf(shown.stroke, look.stroke ?? 'none'),
    ...(opacity < 1 && { opacity: String(opacity) }),
  };
}

/**
 * The theme's style sheet may give another colour than the attribute. Between a gradient and a colour there
 * is nothing, so its first colour stands for it.
 */
function paintOf(shown: string, paint: string): string {
  // Only opaque computed colours match. Gradients, none and rgba values fall through to the
  // attribute.
  if (/^rgb\(/.test(shown)) {
    return shown;
  }
  const [, id] = /^url\(["']?#([^"')]+)/.exec(paint) ?? [];
  const stop = id ? document.getElementById(id)?.querySelector('stop') : null;
  return stop?.getAttribute('stop-color') ?? paint;
}

function copy(element: SVGElement, look: Record<string, string>, root: Element): Element {
  const isText = element.localName === 'text';
  // A text keeps its own transform inside the new group, so only the translations of its parents
  // are summed here. Any other shape has its transform overwritten below and must count its own.
  const place = isText ? { x: 0, y: 0 } : SVG.translationOf(element);
  for (let node = element.parentElement; node && node !== root; node = node.parentElement) {
    const { x, y } = SVG.translationOf(node);
    place.x += x;
    place.y += y;
  }

  let shape: SVGElement;
  if (isText) {
    shape = SVG.createSVGNode('g');
    shape.append(withoutLook(element));
  } else {
    // This may move the place, so it has to run before the place is written to the transform and
    // metadata.
    shape = standalone(element, place);
  }
  for (const [name, value] of Object.entries(look)) {
    shape.setAttribute(name, value);
  }
  shape.setAttribute('transform', `translate(${place.x},${place.y})`);
  SVGShapeMetadata.set(shape, MorphConst.SHAPE_GLOBAL_TRANSLATE_X, place.x);
  SVGShapeMetadata.set(shape, MorphConst.SHAPE_GLOBAL_TRANSLATE_Y, place.y);
  const point = DataGraphics.getContext<{ ctx?: unknown }>(element);
  // Shapes without a data point all get the string "null", so the mark is a string in either case.
  SVGShapeMetadata.set(shape, MorphConst.DATA_POINT, JSON.stringify(point?.ctx ?? null));
  return shape;
}

/**
 * The id goes because the original stays in the document. The look goes because an attribute left
 * on a text would win over the one on its group.
 */
function withoutLook(element: SVGElement): SVGElement {
  const bare = element.cloneNode(true) as SVGElement;
  for (const name of ['id', 'clip-path', ...INHERITED]) {
    bare.removeAttribute(name);
  }
  return bare;
}

/** A line begins at its own place, so that it can grow out of it. */
function standalone(element: SVGElement, place: { x: number; y: number }): SVGElement {
  const bare = withoutLook(element);
  const at = (name: string) => numbers.of(element, name);

  switch (element.localName) {
    case 'line': {
      // A line from 10,20 to 10,80 moves its place by 10,20 and then runs from 0,0 to 0,60.
      const [x, y] = [at('x1'), at('y1')];
      place.x += x;
      place.y += y;
      for (const [name, value] of Object.entries({
        x1: 0,
        y1: 0,
        x2: at('x2') - x,
        y2: at('y2') - y,
      })) {
        bare.setAttribute(name, String(value));
      }
      return bare;
    }
    case 'circle': {
      const [x, y, r] = [at('cx'), at('cy'), at('r')];
      // Two half arcs, since an arc that ends where it starts draws nothing. With centre 10,10 and
      // radius 4 they go from 6,10 to 14,10 and back.
      const d = `M${x - r},${y}A${r},${r} 0 1,0 ${x + r},${y}A${r},${r} 0 1,0 ${x - r},${y}Z`;
      return SVGShapeReplacer.replace(bare, 'path', { d }, true)!;
    }
    default: {
      // Counts the subpaths: "M0,0L1,1M2,2L3,3" has two and sets the mark, while a rectangle has
      // no path data and counts as 0.
      const strokes = element.getAttribute('d')?.match(/m/gi)?.length ?? 0;
      SVGShapeMetadata.set(bare, MorphConst.MORPHER_DISABLE_PATH, strokes > 1);
      return bare;
    }
  }
}
