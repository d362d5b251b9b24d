/*
 * Draws, updates and finds the area element of one series inside an SVG group. Drawing stamps the
 * element with the series index, and updating looks it up by that index. Both end by writing onto
 * the element and its point nodes the data that depends on neighbouring points, so it follows the
 * latest request.
 */
import Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import type { NodeData, PointNode } from '../plots/types.ts';
import AreaRenderer, {
  type AreaConfig,
  type CustomAreaRenderer,
  type SeriesEnds,
} from '../renderers/AreaRenderer.ts';
import AreaBands from './AreaBands.ts';

export interface AreaRequest {
  seriesIndex: number;
  /** The length of the whole series, of which the points are the visible part. */
  itemCount: number;
  ends: SeriesEnds;
  custom?: CustomAreaRenderer;
  config: AreaConfig;
}

const { AREA, AREA_PATH } = Constants.CSS.CLASS;
const { LEFT, MIDDLE, RIGHT } = Constants.LABEL_POSITION;
const AREA_ID = 'data-area-id';

/** Turns the drawn points of a series into its area, and tells each point where in the area it lies. */
const AreaSeriesUtil = {
  drawArea(group: SVGGElement, request: AreaRequest): void {
    group.appendChild(createArea(request));
  },

  /** In place where the renderer can do that; else the area is drawn afresh. */
  updateArea(group: SVGGElement, request: AreaRequest): void {
    const { custom, config, ends, seriesIndex } = request;
    const area = AreaSeriesUtil.findArea(group, seriesIndex);
    // Stays undefined for a custom renderer without an update of its own, which leads to the
    // replacement below rather than to the default update.
    const update = custom ? custom.update : AreaRenderer.update;

    if (!area) {
      AreaSeriesUtil.drawArea(group, request);
    } else if (update) {
      update(area, { ...config, seriesFirstAndLastDpIdx: ends }, AreaRenderer);
      describe(area, request);
    } else {
      // The area must be a direct child of the group here, or replaceChild throws; the lookup by
      // itself also finds deeper descendants.
      group.replaceChild(createArea(request), area);
    }
  },

  findArea(root: Element, seriesIndex: number): SVGElement | null {
    return root.querySelector(`[${AREA_ID}="${seriesIndex}"]`);
  },
};

function createArea(request: AreaRequest): SVGElement {
  const config = { ...request.config, seriesFirstAndLastNullVDpIdx: request.ends };
  // A custom renderer that answers nothing leaves this series to the default one.
  const area = request.custom?.(config, AreaRenderer) || AreaRenderer.renderer(config);
  new Selection(area).classed(AREA, true).attr(AREA_ID, request.seriesIndex);
  DataGraphics.setDatum(area, config.ctx);
  describe(area, request);
  return area;
}

function describe(area: SVGElement, { config, custom, itemCount }: AreaRequest): void {
  const { points, graphic } = config;
  const dataPoints: PointNode[] = [];

  points.forEach((point, index) => {
    const [before, after] = [points[index - 1], points[index + 1]];
    const data = DataGraphics.getData<NodeData>(point?.dataPoint);
    if (point?.dataPoint && data) {
      const isFirst = index === 0 && itemCount > 1;
      const isLast = index > 0 && index === itemCount - 1;
      // With four items and a gap at index 2, point 0 gets RIGHT, point 1 LEFT because nothing
      // follows it, and point 3 LEFT as the last item, although it is also isolated.
      data.labelPosition =
        isFirst || (after && !before) ? RIGHT : isLast || (before && !after) ? LEFT : MIDDLE;
      data.isIsolate = !before && !after;
      DataGraphics.setGraphicInfo(point.dataPoint, {
        // only a lasso asks for it
        get areaPath() {
          return AreaBands.outlineOfShare(point.position, before?.position, after?.position).flat();
        },
      });
      dataPoints.push(point.dataPoint);
    }
  });

  // A custom renderer may paint in its own colour, so the fill is read back from its path; failing
  // that, the configured colour counts.
  const own = custom && new Selection(area).child(AREA_PATH)?.attr('fill');
  DataGraphics.setData(area, { color: own || graphic.color, dataPoints });
}

export default AreaSeriesUtil;
