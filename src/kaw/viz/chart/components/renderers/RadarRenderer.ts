import type EffectManager from '../../../framework/common/effect/EffectManager.ts';
import Selection from '../../../framework/common/svg/Selection.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type { Point } from '../contracts.ts';

export interface NetConfig {
  graphic: {
    /** These three are of the area. */
    visible?: boolean;
    fill: string | null;
    opacity?: number;
    /** These three are of the line. */
    color: string | null;
    strokeVisible?: boolean;
    strokeWidth?: number;
    drawingEffect?: string;
  };
  /** By category; the net passes over those without a value. */
  points: readonly ({ position: Point } | undefined)[];
  effectManager: EffectManager;
  filterId?: string;
}

/** Draws the closed net of one series of a radar. */
function RadarRenderer({ graphic, points, effectManager, filterId }: NetConfig): SVGPathElement {
  const { round } = NumberUtils;
  const { fill, color, drawingEffect } = graphic;
  const corners = points.flatMap((point) =>
    point ? `${round(point.position.x)},${round(point.position.y)}` : [],
  );

  return Selection.create('path', {
    d: corners.length > 0 ? `M${[...corners, corners[0]].join('L')}` : '',
    fill: effectManager.register({ fillColor: fill, drawingEffect }),
    'fill-opacity': graphic.visible ? graphic.opacity : 0,
    'pointer-events': 'none',
    filter: filterId && `url(#${filterId})`,
    ...(graphic.strokeVisible && {
      stroke: effectManager.register({ fillColor: color }),
      'stroke-width': graphic.strokeWidth,
      'stroke-linejoin': 'round',
    }),
  }).node;
}

export default RadarRenderer;
