import type { Point } from '../../../framework/common/svg/simplifyPoints.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import SVG from '../../../framework/common/util/SVG.ts';
import type { LineConfig } from './LineRenderer.ts';

/**
 * A curve through every point. Between two points it stays between their values, so it shows no peak
 * that the data does not have. A gap starts a new stretch.
 */
function smoothPath(options: LineConfig): string {
  const { isHorizontal, beyond = [] } = options;
  const turned = (point: Point): Point => (isHorizontal ? [point[1], point[0]] : point);
  const [before, after] = beyond.map((point) => (point ? [turned(point)] : []));
  const stretches: Point[][] = [[]];

  for (const point of SVG.simplifyPoints(options.points, options)) {
    if (point) {
      stretches.at(-1)!.push(turned(point));
    } else {
      stretches.push([]);
    }
  }
  const write = (along: number, value: number) =>
    (isHorizontal ? [value, along] : [along, value]).map(NumberUtils.round).join(',');

  return stretches
    .map((points) => curveThrough(points, slopesOf(points, before, after), write))
    .join('');
}

/** One for each point; those around them only count towards the slopes at the ends. */
function slopesOf(own: readonly Point[], leading: Point[] = [], trailing: Point[] = []): number[] {
  const points = [...leading, ...own, ...trailing];
  const secants = points
    .slice(1)
    .map(([x, y], index) =>
      x === points[index][0] ? 0 : (y - points[index][1]) / (x - points[index][0]),
    );

  return own.map((_, place) => {
    const index = place + leading.length;
    const [before = secants[index], after = before] = [secants[index - 1], secants[index]];
    return before * after > 0 ? (2 * before * after) / (before + after) : 0;
  });
}

/** Each point is a place along the line and a value. */
function curveThrough(
  points: readonly Point[],
  slopes: readonly number[],
  write: (along: number, value: number) => string,
): string {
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
