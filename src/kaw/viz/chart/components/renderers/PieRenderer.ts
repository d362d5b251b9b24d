/*
 * Creates the path of one slice from its angles and radii, with a fill from the effect manager or,
 * failing that, the plain colour. The same sector record feeds the outline and the node's data, so
 * the two agree when drawn.
 */
import Selection from '../../../framework/common/svg/Selection.ts';
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import metrics from '../../layout/metrics.ts';
import type { DataPointRenderer, ShapeConfig } from '../plots/types.ts';
import sectorOutline from './sectorOutline.ts';

/** Draws one slice around the origin. Its path holds the sector as its data. */
function renderer({ graphic, effectManager }: ShapeConfig): SVGElement {
  const { startAngle = 0, endAngle = 0, innerRadius = 0, outerRadius = 0 } = graphic;
  // Angle in radians times radius is the length of the outer arc: 0.01 at radius 100 is 1 pixel.
  // Slices below the limit lose their stroke, which would otherwise take up much of their narrow
  // shape.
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
    d: sectorOutline(sector),
    stroke: stroke ? ColorUtils.safePaint(stroke) : null,
    'stroke-width': stroke ? graphic.strokeWidth : null,
  });
  DataGraphics.setData(node, sector);
  return node;
}

const PieRenderer: DataPointRenderer = Object.assign(renderer, { expose: { renderer } });

export default PieRenderer;
