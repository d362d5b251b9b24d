import Selection from '../../../framework/common/svg/Selection.ts';
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import metrics from '../../layout/metrics.ts';
import type { DataPointRenderer, Sector, ShapeConfig } from '../plots/types.ts';

/** An arc whose ends are this close to each other is not drawn reliably in one piece. */
const NEARLY_WHOLE = 2 * Math.PI - 1e-4;

/** Draws one slice around the origin. Its path holds the sector as its data. */
function renderer({ graphic, effectManager }: ShapeConfig): SVGElement {
  const { startAngle = 0, endAngle = 0, innerRadius = 0, outerRadius = 0 } = graphic;
  const isSliver = (endAngle - startAngle) * outerRadius < metrics.PIE.MIN_OUTLINED_ARC;
  const stroke = isSliver ? null : graphic.stroke;
  const sector = { innerRadius, outerRadius, startAngle, endAngle };
  const fill = effectManager?.register({
    drawingEffect: graphic.drawingEffect,
    graphType: 'sector',
    direction: 'vertical',
    radius: outerRadius,
    fillColor: graphic.color,
  });

  const { node } = Selection.create('path', {
    fill: fill ?? ColorUtils.safePaint(graphic.color),
    d: outlineOf(sector),
    stroke: stroke ? ColorUtils.safePaint(stroke) : null,
    'stroke-width': stroke ? graphic.strokeWidth : null,
  });
  DataGraphics.setData(node, sector);
  return node;
}

/** The inner edge runs against the outer one, which leaves the hole unfilled. */
function outlineOf({ innerRadius, outerRadius, startAngle: start, endAngle: end }: Sector): string {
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

const PieRenderer: DataPointRenderer = Object.assign(renderer, { expose: { renderer } });

export default PieRenderer;
