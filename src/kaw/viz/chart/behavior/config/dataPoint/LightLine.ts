import Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import BaseLinePlot from '../../../components/plots/BaseLinePlot.ts';
import type { NodeData, WrapperConfig } from '../../../components/plots/types.ts';
import LineSeriesUtil, { type LineStyle } from '../../../components/util/LineSeriesUtil.ts';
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

  /** The paths of a series' line through these points, as the plot and its rules would draw them. */
  pathsThrough(
    plot: BaseLinePlot,
    configs: readonly (WrapperConfig | undefined)[],
    style: LineStyle,
  ): SVGElement[] {
    const operations = plot.getDefaultLineRenderer().expose;
    const points = configs.map(
      (dpConfig) =>
        dpConfig?.position && { dpConfig, position: dpConfig.position, dataPoint: null },
    );
    const rules = {
      semantics: plot._semanticMgr,
      effects: plot._effectManager,
      style,
      keepDashRuns: true,
    };

    return LineSeriesUtil.buildLineSegments(points, rules).map((segment) => {
      const line = {
        ...LineSeriesUtil.applySegmentGraphic(segment, style.lineWidth, plot.isHorizontal()),
        ctx: configs[0]?.ctx,
      };
      return plot.getLineRenderer()?.(line, operations) || operations.renderer(line);
    });
  },
};

/** As a rule it is the next element, which spares a search among all points of the series. */
function neighbourOf(node: Element, side: 'prev' | 'next'): Element | undefined {
  const id = DataGraphics.getData<Record<typeof side, number | undefined>>(node)?.[side];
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
  const style = plot.getSeriesStyle(DataGraphics.getData<NodeData>(from)?.seriesIndex ?? 0);
  const ends = ids.map((id) => plot.mappingDataPointInfo(id));
  const piece = series.insert('g', lines.node.nextSibling, {
    class: LIGHT_LINE,
    'data-from': ids[0],
    'data-to': ids[1],
    'fill-opacity': 1,
    'stroke-opacity': 1,
  });

  piece.node.append(...LightLine.pathsThrough(plot, ends, style));
  pieces.set(from, piece);
}

export default LightLine;
