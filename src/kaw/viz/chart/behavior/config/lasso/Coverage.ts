import Geometry from '../../../../../ui/dom/Geometry.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { Box, Point } from '../../../components/contracts.ts';
import type { NodeData } from '../../../components/plots/types.ts';
import BoundingBoxUtils from '../../../components/util/BoundingBoxUtils.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import DataPointNodes from '../DataPointNodes.ts';
import SelectionUtil from '../SelectionUtil.ts';
import Outlines from './Outlines.ts';
import TimeBand from './TimeBand.ts';

/** Which data points a lasso covers. The answers are their ids. */

/** In client coordinates. */
export interface Lasso {
  box: Box;
  start: Point;
}

const { fromBox, intersection, intersects } = BoundingBoxUtils;

const Coverage = {
  /** By their times under a band, by the plot's own test where they have no nodes, else by their boxes. */
  ofPoints({ box }: Lasso, service: InteractionService): string[] {
    const plot = service.getPlot();
    const domain = service.getStatus('rangeSelection') && service.getStatus('rangeDomain');
    const bound = service.getBBox(service.BoxType.PLOT_BOUND_NODE);

    if (plot?.hitTestForRangeSelection && domain) {
      return plot.hitTestForRangeSelection(TimeBand.boundsOf(domain, service)) ?? [];
    }
    if (plot && bound && service.isBigDataMode()) {
      const area = fromBox({ ...box, x: box.x - bound.x, y: box.y - bound.y });
      return plot.hitTest(area).map(({ dataId }) => String(dataId));
    }
    return DataPointNodes.idsOf(dataPointsOf(service).filter(boxTest(box, service)));
  },

  /** A point of an area is also covered where the lasso cuts its part of the area, or starts in it. */
  ofAreas(lasso: Lasso, service: InteractionService, nodes = dataPointsOf(service)): string[] {
    const isBoxCovered = boxTest(lasso.box, service);
    const isPartCovered = areaTest(lasso, service);

    return DataPointNodes.idsOf(nodes.filter((node) => isBoxCovered(node) || isPartCovered(node)));
  },

  /** Where each series has a type of its own: those covered by their boxes first, then those of areas. */
  ofMixedSeries(lasso: Lasso, service: InteractionService): string[] {
    const series = service.getStatusManager().get<{ type?: string }[] | null>('plotArea.series');
    const nodes = dataPointsOf(service);
    const inAreas = nodes.filter(
      (node) => series?.[DataGraphics.getData<NodeData>(node)?.seriesIndex ?? -1]?.type === 'area',
    );
    const byBox = DataPointNodes.idsOf(nodes.filter(boxTest(lasso.box, service)));

    return [...new Set([...byBox, ...Coverage.ofAreas(lasso, service, inAreas)])];
  },

  /** Each id once, and with it all of its period where the chart selects by periods. */
  complete(ids: readonly string[], service: InteractionService): string[] {
    const isByPeriod = service.getProperties().get('interaction.selectByTimeAxisGroup');
    const periods = new Set(isByPeriod ? SelectionUtil.getSelectedPeriods(service, ids) : []);
    const others =
      periods.size > 0
        ? service
            .getDataModel()!
            .getDataPoints((point) => periods.has(BehaviorUtil.getTimeOf(point, service)))
        : [];

    return [...new Set([...ids, ...others.map(({ id }) => String(id))])];
  },
};

function dataPointsOf(service: InteractionService): Element[] {
  return service.getNodes(service.NodeType.DATA_POINT, false);
}

/** Only the part of the lasso that lies over a plot counts: beside it there are points out of sight. */
function boxTest(box: Box, service: InteractionService): (node: Element) => boolean {
  const parts = service
    .getNodes(service.NodeType.PLOT_BOUND_SELECTION, false)
    .flatMap((bound) => intersection(fromBox(box), fromBox(Geometry.boxOf(bound))) ?? []);

  return (node) => parts.some((part) => intersects(part, fromBox(Geometry.boxOf(node))));
}

function areaTest({ box, start }: Lasso, service: InteractionService): (node: Element) => boolean {
  const bound = service.getBBox(service.BoxType.PLOT_BOUND_NODE);
  const visible = bound && intersection(fromBox(box), fromBox(bound));
  if (!bound || !visible) {
    return () => false;
  }
  const outline = Outlines.around(visible);
  const startsInPlot = BoundingBoxUtils.contains(bound, start);
  const offset = service.getPlot()?.getOffset() ?? { x: 0, y: 0 };
  const ratio = service.getTransformScaleRatio();

  return (node) => {
    const path = DataGraphics.getGraphicInfo<{ areaPath?: number[][] }>(node)?.areaPath ?? [];
    const corners = [...path, ...path.slice(0, 1)].map(([x, y]) => ({
      x: bound.x + (x + offset.x) * ratio.x,
      y: bound.y + (y + offset.y) * ratio.y,
    }));
    return Outlines.cross(corners, outline) || (startsInPlot && Outlines.contains(corners, start));
  };
}

export default Coverage;
