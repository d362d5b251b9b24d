import type Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import type { LineOperations } from '../../renderers/LineRenderer.ts';
import type DataPointInfo from '../model/DataPointInfo.ts';
import type { PointList } from '../model/Series.ts';
import type { IndexRange } from '../types.ts';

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
  follow(
    root: Selection,
    allPoints: () => PointList,
    isHorizontal: boolean,
    update: LineOperations['update'] | undefined,
  ): void {
    const lines = root.selectAll(SELECTOR);
    const drawn = byId(
      lines.length > 0 ? allPoints().filter((point) => point?.getNode()?.parentNode) : [],
    );

    for (const line of lines) {
      const points = endsOf(line).map((id) => {
        const place = drawn.get(id)?.getPosition();
        return place && Object.assign([place.x, place.y], { id });
      });
      const [path] = line.children<SVGElement>();

      if (!points.every(Boolean)) {
        line.remove();
      } else if (path) {
        update?.(path.node, { points, isHorizontal });
      }
    }
  },
};

function endsOf(line: Selection): number[] {
  return ['data-from', 'data-to'].map((name) => Number.parseInt(line.attr(name) ?? '', 10));
}

function byId(points: PointList): Map<unknown, DataPointInfo> {
  return new Map(points.flatMap((point) => (point ? [[point.getDataPointId(), point]] : [])));
}

export default LightLines;
