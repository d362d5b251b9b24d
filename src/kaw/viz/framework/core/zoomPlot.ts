import NumberUtils from '../common/util/NumberUtils.ts';
import type PropertyManager from '../property/PropertyManager.ts';
import type { ZoomRules } from './seams.ts';

type Point = Record<'x' | 'y', number>;

export interface ZoomRequest {
  /** By how much the plot grows, or one step. */
  by: number | 'in' | 'out';
  /** What stays in its place, in pixels from the plot's upper left corner; by default that corner. */
  anchor?: Point;
}

const ZOOM = 'plot.transform.scale';
const OFFSET = 'plot.transform.translate';
const STEPS = { in: 1.25, out: 1 / 1.25 };

/** Zooms a plot in the directions and within the limits that it allows. Answers whether it has changed. */
function zoomPlot(
  status: Pick<PropertyManager, 'get' | 'set'>,
  zoomer: ZoomRules | undefined,
  { by, anchor = { x: 0, y: 0 } }: ZoomRequest,
): boolean {
  const before = status.get<Point | null | undefined>(ZOOM);
  if (!before || !zoomer?.enabled()) {
    return false;
  }
  const limits = zoomer.limits();
  const factor = typeof by === 'number' ? by : STEPS[by];
  const offset = status.get<Point>(OFFSET);
  const [zoom, moved] = [{ ...before }, { x: 0, y: 0 }];

  for (const key of ['x', 'y'] as const) {
    // a plot with more categories than fit may begin beyond its limit
    const largest = Math.max(limits[key].max, before[key]);

    zoom[key] = NumberUtils.valueInRange(before[key] * factor, [limits[key].min, largest]);
    moved[key] = anchor[key] + ((offset[key] - anchor[key]) * zoom[key]) / before[key];
  }
  if (zoom.x === before.x && zoom.y === before.y) {
    return false;
  }
  status.set(ZOOM, zoom);
  status.set(OFFSET, moved);
  return true;
}

export default zoomPlot;
