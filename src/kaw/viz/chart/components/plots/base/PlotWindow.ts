import type { Tuple } from '../../../../framework/chartmodel/types.ts';
import DataUtils from '../../../../framework/common/util/DataUtils.ts';
import type { CategoryItem } from '../../../views/ChartData.ts';
import type { Point } from '../../contracts.ts';
import ZoomUtil, { type WindowBound } from '../../util/ZoomUtil.ts';
import type BasePlot from '../BasePlot.ts';
import directionsOf from '../directionsOf.ts';

/** Category indexes or times. A window that is given by one end only has null for the other. */
export type WindowRange = [start: number | null, end: number | null];

/** Turns the window of the settings into ranges and offsets of one plot. */
export class PlotWindow {
  private readonly _plot: BasePlot;

  constructor(plot: BasePlot) {
    this._plot = plot;
  }

  /** Null without categories or a window. Ends that name no category leave the whole range. */
  getCategoryRange(): WindowRange | null {
    const axis = this._plot._data?.categoryAxis;
    if (!axis?.scale) {
      return null;
    }
    const last = axis.scale.getDomain().length - 1;
    const bounds = ZoomUtil.getZoomRange(this._plot._properties.origin, [0, last], true);
    if (bounds.every((bound) => bound === undefined)) {
      return null;
    }
    const [start, end] = bounds.map((bound) => findCategoryIndexRange(axis, bound));

    if (start && end) {
      return [Math.min(start[0], end[0]), Math.max(start[1], end[1])];
    }
    return start || end ? [start?.[0] ?? null, end?.[1] ?? null] : [0, last];
  }

  /** Null without a time axis or a window. */
  getTimeRange(): WindowRange | null {
    const scale = this._plot._data?.timeAxis?.scale;
    if (!scale) {
      return null;
    }
    const bounds = ZoomUtil.getZoomRange(this._plot._properties.origin, scale.getDomain());
    const [start, end] = bounds.map(ZoomUtil.toTime);
    return start === null && end === null ? null : [start, end];
  }

  /**
   * Scrolls the one given end of the range to its edge of the plot. Where that would show what lies
   * beyond the plot, the range is completed instead, in place, and the answer is false.
   */
  shiftOffsetForIncompleteRange(range: WindowRange, categoryCount: number): boolean {
    const plot = this._plot;
    const { key, side } = directionsOf(plot.isHorizontal()).category;
    const [full, visible] = [plot._realSize[side], plot._size[side]];
    const band = full / categoryCount;
    const [start, end] = range;
    const offset = start === null ? visible - ((end ?? 0) + 1) * band : 0 - start * band;

    if (offset > 0 || visible - offset > full) {
      range[0] ??= 0;
      range[1] ??= categoryCount - 1;
      return false;
    }
    plot._offset[key] = offset;
    return true;
  }

  /** The offset after going on from the given one by a share of what can still be scrolled. */
  getRemainingOffset(offset: Partial<Point> | null | undefined, ratio: number): Partial<Point> {
    const plot = this._plot;
    const { key, side } = directionsOf(plot.isHorizontal()).category;
    const current = offset?.x || offset?.y || 0;

    return { [key]: current - (plot._realSize[side] - plot._size[side] + current) * ratio };
  }
}

/** The first and the last of the categories that share the most leading members with the bound. */
function findCategoryIndexRange(axis: CategoryItem, bound: WindowBound): number[] | undefined {
  if (typeof bound !== 'object' || !bound) {
    return typeof bound === 'number' ? [bound, bound] : undefined;
  }
  const members = new Map(Object.entries(bound));
  const unnamed = axis.metaData.findIndex(({ id }) => members.get(id) === undefined);
  const wanted = axis.metaData
    .slice(0, unnamed < 0 ? undefined : unnamed)
    .map(({ id }) => String(members.get(id)));

  const depths = axis.scale.getDomain().map((category) => depthOf(category, wanted));
  const deepest = depths.reduce((a, b) => Math.max(a, b), 0);
  return deepest > 0 ? [depths.indexOf(deepest), depths.lastIndexOf(deepest)] : undefined;
}

function depthOf(category: Tuple, wanted: readonly string[]): number {
  const differing = wanted.findIndex(
    (member, level) => member !== String(DataUtils.getDimensionValue(category[level])),
  );
  return differing < 0 ? wanted.length : differing;
}

export default PlotWindow;
