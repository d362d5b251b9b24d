import type Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type { LineConfig, LineOperations } from '../../renderers/LineRenderer.ts';
import type { LinePoint } from '../../util/LineSeriesUtil.ts';
import type BasePlot from '../BasePlot.ts';
import type DataPointInfo from '../model/DataPointInfo.ts';
import type { PointList } from '../model/Series.ts';
import type { IndexRange, NodeData } from '../types.ts';

const SELECTOR = `.${Constants.CSS.CLASS.LIGHT_LINE}`;

/** Keeps the pieces that a selection draws between highlighted points in step with their plot. */
const LightLines = {
  /** Removes those whose ends both lie outside the range. */
  dropOutside(root: Selection, points: PointList, { min, max }: IndexRange): void {
    const lines = root.selectAll(SELECTOR);
    const outside = lines.length > 0 ? byId(points.filter((_, at) => at < min || at > max)) : null;

    for (const line of lines) {
      if (endsOf(line).every((id) => outside?.has(id))) {
        line.remove();
      }
    }
  },

  /** Moves each to the places of its ends; one that has lost an end is removed. */
  follow(plot: BasePlot, root: Selection, update: LineOperations['update'] | undefined): void {
    const lines = root.selectAll(SELECTOR);
    const series = lines.length > 0 ? plot._series : [];
    const all = series.flatMap((one) => one?.getDataPoints() ?? []);
    const drawn = byId(all.filter((point) => point?.getNode()?.parentNode));

    for (const line of lines) {
      const [from, to] = endsOf(line).map((id) => drawn.get(id)?.getNode());
      const [path] = line.children<SVGElement>();

      if (!from || !to) {
        line.remove();
      } else if (path) {
        update?.(path.node, {
          points: endsOf(line).map((id) => placeOf(plot, id)),
          beyond: LightLines.beyond(plot, from, to),
          isHorizontal: plot.isHorizontal(),
        });
      }
    }
  },

  /** Where the line comes from and goes to, around the piece between two nodes. */
  beyond(plot: BasePlot, from: Element, to: Element): LineConfig['beyond'] {
    const [first, last] = [from, to].map((node) => DataGraphics.getData<NodeData>(node));
    return [placeOf(plot, first?.prev), placeOf(plot, last?.next)];
  },
};

function placeOf(plot: BasePlot, id: number | undefined): LinePoint | undefined {
  const place = id === undefined ? undefined : plot.mappingDataPointInfo(id)?.position;
  return place && Object.assign([place.x, place.y] satisfies LinePoint, { id });
}

function endsOf(line: Selection): number[] {
  return ['data-from', 'data-to'].map((name) => Number.parseInt(line.attr(name) ?? '', 10));
}

function byId(points: PointList): Map<unknown, DataPointInfo> {
  return new Map(points.flatMap((point) => (point ? [[point.getDataPointId(), point]] : [])));
}

export default LightLines;
