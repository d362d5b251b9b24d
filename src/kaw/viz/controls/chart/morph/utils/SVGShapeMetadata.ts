import type { ShapeMarks } from './MorphConst.ts';

type Marked = Element & { __vizmp__?: Partial<ShapeMarks> };

/** Notes on the elements of a chart, which the document does not see. */
const SVGShapeMetadata = {
  get<Key extends keyof ShapeMarks>(
    element: Element | null | undefined,
    key: Key,
  ): ShapeMarks[Key] | undefined {
    return (element as Marked | null | undefined)?.__vizmp__?.[key];
  },

  set<Key extends keyof ShapeMarks>(element: Element, key: Key, value: ShapeMarks[Key]): void {
    const marked = element as Marked;
    marked.__vizmp__ ??= {};
    marked.__vizmp__[key] = value;
  },

  /** From now on both elements have the same notes. */
  clone<Target extends Element>(target: Target, source: Element): Target {
    (target as Marked).__vizmp__ = (source as Marked).__vizmp__ ??= {};
    return target;
  },
};

export default SVGShapeMetadata;
