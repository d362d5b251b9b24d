/*
 * Bends one path into another by turning both into equally many cubic curves and interpolating
 * their numbers. The matching depends on the two texts alone, so it is cached, and only the
 * interpolation runs anew for each percentage. An interpolated path is written in curves even at
 * 100 percent.
 */
import Cache from '../utils/Cache.ts';
import MorphConst from '../utils/MorphConst.ts';
import numbers from '../utils/numbers.ts';
import pathCurves from '../utils/pathCurves.ts';
import SVGShapeMetadata from '../utils/SVGShapeMetadata.ts';
import type { ShapeMorpher } from './ShapeMorpher.ts';

const FIRST_COMMAND = /[achlmqstvz][^achlmqstvz]*/i;

const cachedMatch = Cache.func(pathCurves.match);

/** What a path runs along. */
const PathMorpher = {
  svg(from, to, display, percentage) {
    const next = to?.localName === 'path' ? (to.getAttribute('d') ?? '') : '';
    if (!display || next.length < 2 || (from && from.localName !== 'path')) {
      return;
    }
    if (SVGShapeMetadata.get(to, MorphConst.MORPHER_DISABLE_PATH)) {
      display.setAttribute('d', next);
      return;
    }
    // For a new path M10,20L30,40 the old one is M10,20, so its curve grows out of that point.
    const start = FIRST_COMMAND.exec(next)?.[0] ?? 'M0,0';
    const old = from?.getAttribute('d') || start;
    display.setAttribute('d', PathMorpher.getPercentagePath(old, next, percentage));
  },

  getPercentagePath(
    old: string | null | undefined,
    next: string | null | undefined,
    percentage: number,
  ): string {
    if (!old || !next) {
      return '';
    }
    const [from, to] = cachedMatch(old, next);
    // Builds new arrays, since the cached strokes serve later percentages too.
    const at = (one: number[], other: number[]) =>
      one.map((number, index) => numbers.between(number, other[index], percentage));

    return pathCurves.toPath({
      start: at(from.start, to.start),
      curves: from.curves.map((curve, index) => at(curve, to.curves[index])),
    });
  },
} satisfies ShapeMorpher & Record<string, unknown>;

export default PathMorpher;
