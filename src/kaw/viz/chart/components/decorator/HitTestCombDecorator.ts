import TimeScaleUtil from '../../scales/TimeScaleUtil.ts';
import type { Box } from '../contracts.ts';
import type BasePlot from '../plots/BasePlot.ts';
import type { WrapperConfig } from '../plots/types.ts';
import BoundingBoxUtils from '../util/BoundingBoxUtils.ts';
import HitTestUtils, { type HitArea, type TimeSpan } from '../util/HitTestUtils.ts';

const { inRange, intersects, isInCircle, scaled } = HitTestUtils;

/** Finds the marks of a plot with bars, markers or both without asking the document for their nodes. */
const HitTestCombDecorator = {
  /** In the order of drawing; or all markers first, since they lie on top. A point is one of the content. */
  hitTest(plot: BasePlot, area: HitArea, markersFirst = false): WrapperConfig[] {
    const isBar = ({ seriesIndex = 0 }: WrapperConfig) =>
      plot.getDataPointShape(seriesIndex) === 'bar';
    const isHit = area.width === undefined ? pointTest(area) : rectangleTest(plot, area);
    const hits = plot
      .getDataPointInfos()
      .filter((config) => config.position && isHit(config.position, isBar(config)));

    return markersFirst ? hits.sort((a, b) => Number(isBar(a)) - Number(isBar(b))) : hits;
  },

  /** The ids of the points within the times whose values are on their axes; null without any end. */
  hitTestForRangeSelection(plot: BasePlot, range: TimeSpan): string[] | null {
    if (range.start === undefined && range.end === undefined) {
      return null;
    }
    const { start = Number.NaN, end = Number.NaN } = range;

    return plot.getDataPointInfos().flatMap(({ rawData, dataId }) => {
      const isInTime = inRange(TimeScaleUtil.timeOf(rawData), start, end);
      return isInTime && rawData && dataId !== undefined && isOnAxis(plot, rawData)
        ? String(dataId)
        : [];
    });
  },
};

type Test = (position: Box, isBar: boolean) => boolean;

/** A bar that is thinner than a pixel can still be hit. */
function pointTest({ left, top }: HitArea): Test {
  const point = { x: left, y: top };

  return ({ x, y, width, height }, isBar) => {
    const box = { x, y, width: Math.ceil(width), height: Math.ceil(height) };
    return isBar ? BoundingBoxUtils.contains(box, point) : isInCircle(box, point);
  };
}

/** Markers may reach over the upper and the lower edge, so only the sides of the window cut them off. */
function rectangleTest(plot: BasePlot, given: HitArea): Test {
  const ratio = HitTestUtils.screenRatio(plot);
  const { left, top, width = 0, height = 0 } = given;
  const visible = scaled({ x: -plot._offset.x, y: -plot._offset.y, ...plot._size }, ratio);
  const area = { x: left + visible.x, y: top + visible.y, width, height };

  return (position, isBar) => {
    const box = scaled(isBar ? position : { ...position, width: 0, height: 0 }, ratio);
    const inWindow = isBar ? box : { ...box, y: visible.y };
    return intersects(area, visible) && intersects(box, area) && intersects(inWindow, visible);
  };
}

/** A share or a step of a waterfall is not the value that its axis shows, and is always on it. */
function isOnAxis(plot: BasePlot, item: NonNullable<WrapperConfig['rawData']>): boolean {
  const axis = (item.valueAxis2 ?? null) === null ? 'valueAxis' : 'valueAxis2';
  const [low = 0, high = 0] = plot._data?.[axis]?.scale.getDomain() ?? [];

  return (
    /100|waterfall/.test(plot._options.renderType ?? '') || inRange(Number(item[axis]), low, high)
  );
}

export default HitTestCombDecorator;
