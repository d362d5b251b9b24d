import type { Box } from '../contracts.ts';
import type BaseColumnPlot from '../plots/BaseColumnPlot.ts';
import type { WrapperConfig } from '../plots/types.ts';

/** A point, or with both sides a rectangle: in pixels of the screen from the corner of the plot. */
export interface HitArea {
  left: number;
  top: number;
  width?: number;
  height?: number;
}

/** A marker is hit from this far. */
const MARKER_RADIUS = 4;

/** Finds the marks of a plot with bars and markers without asking the document for their nodes. */
const HitTestCombDecorator = {
  /** In the order of drawing; or all markers first, since they lie on top. A point is one of the content. */
  hitTest(plot: BaseColumnPlot, area: HitArea, markersFirst = false): WrapperConfig[] {
    const isBar = ({ seriesIndex = 0 }: WrapperConfig) => plot._seriesType?.[seriesIndex] === 'bar';
    const ratio = screenRatioOf(plot);
    const isHit =
      area.width === undefined ? pointTest(area, ratio) : rectangleTest(plot, area, ratio);
    const hits = plot._dataPointContext.filter(
      (config) => config.position && isHit(config.position, isBar(config)),
    );

    return markersFirst ? hits.sort((a, b) => Number(isBar(a)) - Number(isBar(b))) : hits;
  },
};

type Test = (position: Box, isBar: boolean) => boolean;

/** 1 unless the page scales the chart. */
function screenRatioOf(plot: BaseColumnPlot): number {
  const bound = plot._selection?.child('v-plot-bound');
  return (bound?.node.getBoundingClientRect().width ?? 0) / plot._size.width || 1;
}

function pointTest({ left, top }: HitArea, ratio: number): Test {
  const point = { x: left, y: top, width: 0, height: 0 };

  return ({ x, y, width, height }, isBar) =>
    isBar
      ? intersects(
          scaled({ x, y, width: Math.ceil(width), height: Math.ceil(height) }, ratio),
          point,
        )
      : Math.hypot(x * ratio - left, y * ratio - top) <= MARKER_RADIUS;
}

/** Markers may reach over the upper and the lower edge, so only the sides of the window cut them off. */
function rectangleTest(plot: BaseColumnPlot, given: HitArea, ratio: number): Test {
  const { left, top, width = 0, height = 0 } = given;
  const origin = { x: -plot._offset.x, y: -plot._offset.y };
  const area = { x: left + origin.x, y: top + origin.y, width, height };
  const visible = { ...scaled({ ...origin, ...plot._size }, ratio), ...origin };

  return (position, isBar) => {
    const box = scaled(isBar ? position : { ...position, width: 0, height: 0 }, ratio);
    const inWindow = isBar ? box : { ...box, y: visible.y };
    return intersects(area, visible) && intersects(box, area) && intersects(inWindow, visible);
  };
}

function scaled({ x, y, width, height }: Box, ratio: number): Box {
  return { x: x * ratio, y: y * ratio, width: width * ratio, height: height * ratio };
}

function intersects(a: Box, b: Box): boolean {
  return (
    a.x <= b.x + b.width && b.x <= a.x + a.width && a.y <= b.y + b.height && b.y <= a.y + a.height
  );
}

export default HitTestCombDecorator;
