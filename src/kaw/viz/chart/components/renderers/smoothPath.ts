import type { Point } from '../../../framework/common/svg/simplifyPoints.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import SVG, { type PathOptions } from '../../../framework/common/util/SVG.ts';

/**
 * A curve through every point. Between two points it stays between their values, so it shows no peak
 * that the data does not have. A gap starts a new stretch.
 */
function smoothPath(options: PathOptions): string {
  const { isHorizontal } = options;
  const stretches: Point[][] = [[]];

  for (const point of SVG.simplifyPoints(options.points, options)) {
    if (point) {
      stretches.at(-1)!.push(isHorizontal ? [point[1], point[0]] : point);
    } else {
      stretches.push([]);
    }
  }
  const write = (along: number, value: number) =>
    (isHorizontal ? [value, along] : [along, value]).map(NumberUtils.round).join(',');
  return stretches.map((points) => curveThrough(points, write)).join('');
}

/** Each point is a place along the line and a value. */
function curveThrough(points: readonly Point[], write: (along: number, value: number) => string) {
  const secants = points
    .slice(1)
    .map(([x, y], index) =>
      x === points[index][0] ? 0 : (y - points[index][1]) / (x - points[index][0]),
    );
  const slopes = points.map((_, index) => {
    const [before = secants[index], after = before] = [secants[index - 1], secants[index]];
    return before * after > 0 ? (2 * before * after) / (before + after) : 0;
  });

  return points
    .map(([x, y], index) => {
      if (index === 0) {
        return `M${write(x, y)}`;
      }
      const [fromX, fromY] = points[index - 1];
      const third = (x - fromX) / 3;
      const leaving = write(fromX + third, fromY + third * slopes[index - 1]);
      return `C${leaving} ${write(x - third, y - third * slopes[index])} ${write(x, y)}`;
    })
    .join('');
}

export default smoothPath;
