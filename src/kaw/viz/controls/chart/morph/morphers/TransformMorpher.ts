/*
 * Writes one transform for the shown shape, made of translation, rotation and scale, each
 * interpolated between the old and the new shape. Rotation and scale come from the transform
 * attributes. The translation comes from the notes in SVGShapeMetadata, or from the attributes too
 * if the caller asks for local places.
 */
import MorphConst from '../utils/MorphConst.ts';
import numbers from '../utils/numbers.ts';
import SVGShapeMetadata from '../utils/SVGShapeMetadata.ts';
import TransformParser from '../utils/TransformParser.ts';

const { SHAPE_GLOBAL_TRANSLATE_X, SHAPE_GLOBAL_TRANSLATE_Y } = MorphConst;

/** Where a shape lies, and how it is turned and stretched. */
const TransformMorpher = {
  /** Shapes lie where their notes say, or with the flag where their own transforms have them. */
  svg(
    from: Element | null | undefined,
    to: Element | null | undefined,
    display: Element | null | undefined,
    percentage: number,
    isLocal?: boolean,
  ): void {
    if (!from || !to || !display) {
      return;
    }
    const [old, next] = [from, to].map((shape) =>
      TransformParser.parse(shape.getAttribute('transform')),
    );
    const part = (name: 'rotate' | 'translate' | 'scale') => {
      const [start, end] = [old[name], next[name]];
      const values = (end ?? start)?.map((_, index) =>
        numbers.between(start?.[index] ?? 0, end?.[index] ?? 0, percentage),
      );
      // A function that neither transform names gives undefined and is filtered out before the
      // parts are joined.
      return values && `${name}(${values})`;
    };
    const place = () => {
      const [[x, y], [newX, newY]] = [from, to].map(placeOf);
      return TransformMorpher.applyTransform(x, y, newX, newY, percentage);
    };

    // SVG applies the list from right to left: the shape is stretched, then turned, then moved, so
    // the scale does not multiply the translation.
    const parts = [isLocal ? part('translate') : place(), part('rotate'), part('scale')];
    display.setAttribute('transform', parts.filter(Boolean).join(' '));
  },

  applyTransform(x: number, y: number, newX: number, newY: number, percentage: number): string {
    return `translate(${numbers.between(x, newX, percentage)},${numbers.between(y, newY, percentage)})`;
  },
};

export default TransformMorpher;

function placeOf(shape: Element): [x: number, y: number] {
  // A shape without a note counts as lying at 0.
  return [
    SVGShapeMetadata.get(shape, SHAPE_GLOBAL_TRANSLATE_X) ?? 0,
    SVGShapeMetadata.get(shape, SHAPE_GLOBAL_TRANSLATE_Y) ?? 0,
  ];
}
