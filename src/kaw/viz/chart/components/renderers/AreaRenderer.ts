import type { DataContext } from '../../../framework/chartmodel/types.ts';
import type EffectManager from '../../../framework/common/effect/EffectManager.ts';
import Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type PropertyManager from '../../../framework/property/PropertyManager.ts';
import metrics from '../../layout/metrics.ts';
import AreaBands, { type BandPlace } from '../util/AreaBands.ts';
import type { DrawnPoints } from './SeriesRenderer.ts';

/** The ids of the data points in the first and in the last category. */
export interface SeriesEnds {
  firstIdx?: number;
  lastIdx?: number;
}

/** Custom renderers get this record too. */
export interface AreaConfig {
  graphic: { color: string; opacity: number; drawingEffect?: string };
  points: DrawnPoints;
  effectManager: EffectManager;
  ctx: DataContext | null;
  isHorizontal: boolean;
  propManager: PropertyManager;
  /** The first is given on drawing, the second on an update. */
  seriesFirstAndLastNullVDpIdx?: SeriesEnds;
  seriesFirstAndLastDpIdx?: SeriesEnds;
}

/** An application's renderer of areas; an empty answer leaves the area to the default one. */
export interface CustomAreaRenderer {
  (config: AreaConfig, operations: typeof AreaRenderer): SVGElement | null | undefined;
  update?(node: SVGElement, config: AreaConfig, operations: typeof AreaRenderer): void;
}

/** Draws the band of a series: one outline for each run of points, along their values and back along their bases. */
const AreaRenderer = {
  renderer(config: AreaConfig): SVGElement {
    const area = Selection.create('g');
    area.append('path', { class: Constants.CSS.CLASS.AREA_PATH });
    AreaRenderer.update(area.node, config);
    return area.node;
  },

  update(area: SVGElement, { graphic, points, effectManager, isHorizontal }: AreaConfig): void {
    const { color: fillColor, opacity, drawingEffect } = graphic;
    const direction = isHorizontal ? 'horizontal' : 'vertical';
    new Selection(area).child(Constants.CSS.CLASS.AREA_PATH)?.attrs({
      d: runsOf(points)
        .map((run) => outlineOf(run, isHorizontal))
        .join(''),
      fill: effectManager.register({ fillColor, drawingEffect, direction }),
      'fill-opacity': opacity,
    });
  },

  outlineOf,
  runsOf,
};

/** The places between the gaps of a series. */
function runsOf(points: DrawnPoints): BandPlace[][] {
  const runs: BandPlace[][] = [];
  for (const [index, point] of points.entries()) {
    if (point && points[index - 1]) {
      runs.at(-1)!.push(point.position);
    } else if (point) {
      runs.push([point.position]);
    }
  }
  return runs;
}

/** A point alone would have no area, so it gets a narrow strip. */
function outlineOf(run: BandPlace[], isHorizontal: boolean): string {
  const key = isHorizontal ? 'y' : 'x';
  const places =
    run.length > 1
      ? run
      : [-0.5, 0.5].map((side) => ({
          ...run[0],
          bends: undefined,
          [key]: run[0][key] + side * metrics.AREA.LONE_WIDTH,
        }));
  return AreaBands.outline(places)
    .map((ring) => `M${ring.map((corner) => corner.map(NumberUtils.round)).join('L')}Z`)
    .join('');
}

export default AreaRenderer;
