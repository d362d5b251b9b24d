import type { Sector } from '../plots/types.ts';

/** An arc whose ends are this close to each other is not drawn reliably in one piece. */
const NEARLY_WHOLE = 2 * Math.PI - 1e-4;

/** The path of a slice around the origin. The inner edge runs against the outer one, which leaves the hole unfilled. */
function sectorOutline({
  innerRadius,
  outerRadius,
  startAngle: start,
  endAngle: end,
}: Sector): string {
  const [outer, inner] = [arc(outerRadius, start, end), arc(innerRadius, end, start)];

  if (end - start > NEARLY_WHOLE) {
    return innerRadius > 0 ? `M${outer}ZM${inner}Z` : `M${outer}Z`;
  }
  return `M${outer}L${innerRadius > 0 ? inner : '0,0'}Z`;
}

/** Its first point and the way from there, in two halves where it is more than half a circle. */
function arc(radius: number, from: number, to: number): string {
  const stops = Math.abs(to - from) > Math.PI ? [(from + to) / 2, to] : [to];
  const turn = `A${rounded(radius)},${rounded(radius)} 0 0,${to > from ? 1 : 0} `;
  const at = (angle: number) =>
    `${rounded(radius * Math.sin(angle))},${rounded(-radius * Math.cos(angle))}`;

  return at(from) + stops.map((angle) => turn + at(angle)).join('');
}

function rounded(pixels: number): number {
  return Math.round(pixels * 1e4) / 1e4;
}

export default sectorOutline;
