import MorphConst from './utils/MorphConst.ts';
import SVGShapeMetadata from './utils/SVGShapeMetadata.ts';
import SVGShapeReplacer from './utils/SVGShapeReplacer.ts';
import type VizShapesHolder from './vo/VizShapesHolder.ts';
import type { ShapePair } from './vo/VizShapesHolder.ts';

/** Says which shapes of the old chart those of a new one grow out of. */
const ShapeMapper = {
  /**
   * A label was where the same words were, and a data point where it was itself. Where the data points
   * are others they share the old ones in their order: a chart with more of them splits those. Among all others, such as grid lines, each follows
   * the one of the same kind and number.
   */
  map(shapes: VizShapesHolder, old: VizShapesHolder): void {
    mapLabels(shapes.allByOrder(), old.allByOrder());
    mapPoints(shapes.plotShapes.filter(isShape), old.plotShapes.filter(isShape));

    for (const name of ['backgrounds', 'plotLines'] as const) {
      const before = groupBy(old[name].filter(isShape), kindOf);
      for (const pair of shapes[name].filter(isShape)) {
        join(pair, before.get(kindOf(pair))?.shift()?.to);
      }
    }
  },
};

export default ShapeMapper;

function mapLabels(pairs: readonly ShapePair[], old: readonly ShapePair[]): void {
  const textOf = ({ to }: ShapePair) => to!.textContent;
  const before = groupBy(
    old.filter((pair) => !isShape(pair)),
    textOf,
  );
  for (const pair of pairs.filter((one) => !isShape(one))) {
    pair.from = before.get(textOf(pair))?.shift()?.to;
  }
}

function mapPoints(pairs: readonly ShapePair[], old: readonly ShapePair[]): void {
  const pointOf = ({ to }: ShapePair) => SVGShapeMetadata.get(to, MorphConst.DATA_POINT)!;
  const before = groupBy(old, pointOf);
  const isSame = old.length === pairs.length && pairs.every((pair) => before.has(pointOf(pair)));

  for (const [index, pair] of pairs.entries()) {
    const other = isSame
      ? before.get(pointOf(pair))!.shift()
      : old[Math.floor((index * old.length) / pairs.length)];
    join(pair, other?.to);
  }
}

function groupBy(pairs: readonly ShapePair[], keyOf: (pair: ShapePair) => string) {
  const groups = new Map<string, ShapePair[]>();
  for (const pair of pairs) {
    groups.set(keyOf(pair), [...(groups.get(keyOf(pair)) ?? []), pair]);
  }
  return groups;
}

function kindOf({ to }: ShapePair): string {
  return to!.getAttribute('class') ?? '';
}

function isShape({ to }: ShapePair): boolean {
  return to!.localName !== 'g';
}

/** Rectangles stay what they are among themselves. Anything else is on its way as a path. */
function join(pair: ShapePair, from: Element | undefined): void {
  const isStable = !from || [pair.to, from].every((shape) => shape?.localName === 'rect');
  pair.from = isStable ? from : asPath(from);
  pair.to = isStable ? pair.to : asPath(pair.to!);
}

function asPath(shape: Element): Element {
  return SVGShapeReplacer.replaceToPath(shape) ?? shape;
}
