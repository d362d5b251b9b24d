/*
 * Creates a marker path from a ready outline, choosing fill and stroke by whether the pattern is
 * 'noFill'. The fill goes through the effect manager if there is one, else straight to the paint
 * check, and the node is then marked as drawn by the default renderer.
 */
import Selection from '../../../framework/common/svg/Selection.ts';
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import type { DataPointRenderer, ShapeConfig } from '../plots/types.ts';

/**
 * Replaces the graphic's stroke width on hollow markers, whose ring is the only part in their own
 * colour.
 */
const OUTLINE_WIDTH = 2;

/** Draws a marker from its outline. One without fill shows the background in a ring of its colour. */
function renderer({ graphic, effectManager }: ShapeConfig): SVGElement {
  const isHollow = graphic.pattern === 'noFill';
  const fillColor = isHollow ? graphic.bgColor : graphic.fill;
  const stroke = isHollow ? graphic.fill : graphic.stroke;
  // A hollow marker passes no effects, so its background is registered as a plain colour.
  const effects = isHollow
    ? {}
    : { drawingEffect: graphic.drawingEffect, patternEffect: graphic.pattern };
  const { opacity = 1 } = graphic;
  const translucency = opacity >= 0 && opacity < 1 ? opacity : null;

  const { node } = Selection.create('path', {
    d: graphic.d,
    fill:
      effectManager?.register({ ...effects, fillColor, graphType: graphic.shape }) ??
      ColorUtils.safePaint(fillColor),
    'fill-opacity': translucency,
    'stroke-opacity': translucency,
    stroke: stroke ? ColorUtils.safePaint(stroke) : null,
    'stroke-width': stroke ? (isHollow ? OUTLINE_WIDTH : graphic.strokeWidth) : null,
  });
  DataGraphics.setCustomizationInfo(node, { defaultRenderer: true });
  return node;
}

const PathRenderer: DataPointRenderer = Object.assign(renderer, { expose: { renderer } });

export default PathRenderer;
