import type { EffectManager } from '../effect/EffectManager.ts';
import markerPath from '../svg/markerPath.ts';
import { Selection } from '../svg/Selection.ts';
import ColorUtils from '../util/ColorUtils.ts';

export interface ShapeOptions {
  /** The name of a marker shape. */
  graphType?: string | null;
  rx: number;
  ry: number;
  fillColor?: string | null;
  drawingEffect?: string | null;
  /** "noFill" draws the outline in the fill colour around the colour of the background. */
  patternEffect?: string | null;
  direction?: string;
  bgColor?: string | null;
  borderColor?: string | null;
  borderWidth?: number | string | null;
  opacity?: number | null;
  fillOpacity?: number | null;
}

/** Draws a marker into a path element, centred on the origin, over whatever it showed before. */
function drawGraph(options: ShapeOptions & { node: SVGElement }, effects: EffectManager): void {
  const { node, graphType, rx, ry } = options;
  new Selection(node).attrs({
    d: markerPath({ type: graphType, rx, ry }),
    ...(options.patternEffect === 'noFill' ? outlined(options, effects) : filled(options, effects)),
    opacity: options.opacity,
    'fill-opacity': options.fillOpacity,
  });
}

function outlined({ fillColor, bgColor, borderWidth }: ShapeOptions, effects: EffectManager) {
  return {
    fill: effects.register({ fillColor: bgColor || 'transparent' }),
    stroke: effects.register({ fillColor }),
    'stroke-width': borderWidth || 1,
  };
}

function filled(options: ShapeOptions, effects: EffectManager) {
  const { fillColor, drawingEffect, patternEffect, direction, borderColor, borderWidth } = options;
  const graphType = options.graphType ?? undefined;
  return {
    fill: effects.register({ fillColor, drawingEffect, patternEffect, direction, graphType }),
    stroke: ColorUtils.safePaint(borderColor),
    'stroke-width': borderWidth,
  };
}

export default drawGraph;
