import type { Point } from '../../../chart/components/contracts.ts';
import SVG from '../../../framework/common/util/SVG.ts';

/** Of the height of a line, above and below its letters. */
const LEADING = 0.2;

/** Whether letters of two texts lie on each other, however these are turned. */
function doTextsCross(...texts: [SVGGraphicsElement, SVGGraphicsElement]): boolean {
  const [one, other] = texts.map(cornersOf);

  // texts that are apart have a line between them, along a side of one of them
  return [one, other].every(([first, second, , last]) =>
    [second, last].every((end) => {
      const places = ({ x, y }: Point) => x * (end.x - first.x) + y * (end.y - first.y);
      const [a, b] = [one.map(places), other.map(places)];
      return Math.max(...a) > Math.min(...b) && Math.max(...b) > Math.min(...a);
    }),
  );
}

/** On the screen, one after the other. */
function cornersOf(text: SVGGraphicsElement): Point[] {
  const { a, b, c, d, e, f } = SVG.getTransformToElement(text, text.ownerSVGElement!);
  const { x, y, width, height } = text.getBBox();
  const [top, bottom] = [y + LEADING * height, y + (1 - LEADING) * height];

  return [
    [x, top],
    [x + width, top],
    [x + width, bottom],
    [x, bottom],
  ].map(([left, down]) => ({ x: a * left + c * down + e, y: b * left + d * down + f }));
}

export default doTextsCross;
