import Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import BaseLinePlot from '../../../components/plots/BaseLinePlot.ts';
import LightLines from '../../../components/plots/line/LightLines.ts';
import type { NodeData } from '../../../components/plots/types.ts';
import LineSeriesUtil from '../../../components/util/LineSeriesUtil.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import DataPointNodes from '../DataPointNodes.ts';

const { LIGHT_LINE, LINES_GROUP } = Constants.CSS.CLASS;

/** By the node at which they begin. The plot moves them with their points, and may remove them. */
const pieces = new WeakMap<Element, Selection>();

/** Draws the line between highlighted neighbours at full strength, over the dimmed line of their series. */
const LightLine = {
  /** Draws the pieces towards both neighbours of a point, or removes them. */
  renderLightLine(service: InteractionService, node: Element, isDrawn: boolean): void {
    const [before, after] = [neighbourOf(node, 'prev'), neighbourOf(node, 'next')];

    for (const [from, to] of [
      [node, after],
      [before, node],
    ]) {
      const piece = from && pieces.get(from);

      if (!isDrawn || !from || !to || !DataPointNodes.isHighlighted(from === node ? to : from)) {
        piece?.remove();
      } else if (piece?.node.parentNode !== from.parentNode) {
        draw(service, from, to);
      }
    }
  },
};

/** As a rule it is the next element, which spares a search among all points of the series. */
function neighbourOf(node: Element, side: 'prev' | 'next'): Element | undefined {
  const id = DataGraphics.getData<NodeData>(node)?.[side];
  const sibling = side === 'next' ? node.nextElementSibling : node.previousElementSibling;
  if (id === undefined) {
    return undefined;
  }
  return sibling && DataPointNodes.getDataPointId(sibling) === String(id)
    ? sibling
    : DataPointNodes.findByDataPointId(node.parentElement, id);
}

function draw(service: InteractionService, from: Element, to: Element): void {
  const plot = BehaviorUtil.mainPlot(service);
  const series = new Selection(from as SVGElement).parent();
  const lines = series?.child(LINES_GROUP);
  if (!(plot instanceof BaseLinePlot) || !series || !lines) {
    return;
  }
  const ids = DataPointNodes.idsOf([from, to]);
  const piece = series.insert('g', lines.node.nextSibling, {
    class: LIGHT_LINE,
    'data-from': ids[0],
    'data-to': ids[1],
    'fill-opacity': 1,
    'stroke-opacity': 1,
  });

  piece.node.append(...pathsBetween(plot, from, to));
  pieces.set(from, piece);
}

/** As the plot and its rules draw that part of the line. */
function pathsBetween(plot: BaseLinePlot, from: Element, to: Element): SVGElement[] {
  const operations = plot.getDefaultLineRenderer().expose;
  const style = plot.getSeriesStyle(DataGraphics.getData<NodeData>(from)?.seriesIndex ?? 0);
  const ends = DataPointNodes.idsOf([from, to]).map((id) => {
    const dpConfig = plot.mappingDataPointInfo(id);
    return dpConfig?.position && { dpConfig, position: dpConfig.position, dataPoint: null };
  });
  const segments = LineSeriesUtil.buildLineSegments(ends, {
    semantics: plot._semanticMgr,
    effects: plot._effectManager,
    style,
    keepDashRuns: true,
  });

  return segments.map((segment) => {
    const line = {
      ...LineSeriesUtil.applySegmentGraphic(segment, style.lineWidth, plot.isHorizontal()),
      beyond: LightLines.beyond(plot, from, to),
      ctx: ends[0]?.dpConfig.ctx,
    };
    return plot.getLineRenderer()?.(line, operations) || operations.renderer(line);
  });
}

export default LightLine;
