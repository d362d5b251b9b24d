/*
 * Builds the SVG node for one data point, either a plain circle or a path shaped by drawGraph, and
 * flags both as default-rendered. The two branches share the same range-checked opacities.
 */
import drawGraph from '../../../framework/common/mark/drawGraph.ts';
import Selection from '../../../framework/common/svg/Selection.ts';
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type { DataPointRenderer, ShapeConfig } from '../plots/types.ts';

const DEFAULT_OPACITY = 0.8;

/** Draws a marker or a bubble around the origin. Among very many, circles are plain elements. */
function renderer({ graphic, isBigData, effectManager }: ShapeConfig): SVGElement {
  const { width, height, fill, shape, borderColor, borderWidth } = graphic;
  const opacity = opacityOf(graphic.opacity, DEFAULT_OPACITY);
  const fillOpacity = opacityOf(graphic.fillOpacity, 1);

  // This branch bypasses the effect manager, so drawing effect, pattern and background colour have
  // no influence here. The radius comes from the width alone, and a transparent fill also drops
  // the border and opacities.
  if (shape === 'circle' && isBigData) {
    const { node } = Selection.create('circle', {
      fill: ColorUtils.safePaint(fill),
      r: NumberUtils.round(width / 2),
      ...(fill !== 'transparent' && {
        'stroke-width': borderWidth,
        stroke: ColorUtils.safePaint(borderColor),
        opacity,
        'fill-opacity': fillOpacity,
      }),
    });
    DataGraphics.setCustomizationInfo(node, { defaultRenderer: true });
    return node;
  }

  const { node } = Selection.create('path');
  // Unlike the circle above, this needs an effectManager from the caller; the assertion only
  // quiets the type checker.
  drawGraph(
    {
      node,
      graphType: shape,
      rx: width / 2,
      ry: height / 2,
      direction: 'vertical',
      fillColor: fill,
      drawingEffect: graphic.drawingEffect,
      patternEffect: graphic.pattern,
      bgColor: graphic.bgColor,
      borderColor,
      borderWidth,
      opacity,
      fillOpacity,
    },
    effectManager!,
  );
  DataGraphics.setCustomizationInfo(node, { defaultRenderer: true });
  return node;
}

/**
 * Replaces rather than clamps: 1.5 with fallback 0.8 gives 0.8, while 0 and 1 stay. Undefined
 * stays undefined and does not get the fallback.
 */
function opacityOf(given: number | undefined, fallback: number): number | undefined {
  return given !== undefined && (given < 0 || given > 1) ? fallback : given;
}

const ScatterRenderer: DataPointRenderer = Object.assign(renderer, { expose: { renderer } });

export default ScatterRenderer;
