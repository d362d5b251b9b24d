import type Selection from '../../../../framework/common/svg/Selection.ts';
import NameColorUtils from '../../../../framework/common/util/NameColorUtils.ts';
import WaterFallTypeScale from '../../../scales/WaterFallTypeScale.ts';
import lineDashOf from '../../util/lineDashOf.ts';
import type BaseColumnPlot from '../BaseColumnPlot.ts';
import directionsOf from '../directionsOf.ts';
import type DataPointInfo from '../model/DataPointInfo.ts';

/** A line that runs along the categories, between two places in pixels, at a level of the values. */
export interface LinkSegment {
  from: number;
  to: number;
  level: number;
}

const { CHANGE, SUBTOTAL } = WaterFallTypeScale;

/** The thin lines that lead the eye from the end of one bar of a waterfall to the start of the next. */
const LinkLines = {
  /** Each visible step reaches halfway to its neighbours, and a subtotal also underlines the bars that it spans. */
  overCategories(plot: BaseColumnPlot): LinkSegment[] {
    const { key, side } = directionsOf(plot.isHorizontal()).category;
    const count = plot._getCategoryCount();
    const pitch = plot._realSize[side] / count;
    const { min, max } = plot._getVisibleRange();
    const segments: LinkSegment[] = [];

    for (let index = min; index <= max; index++) {
      const points = stepAt(plot, index);
      if (points.length === 0) {
        continue;
      }

      const box = points[0].getPosition()!;
      const [from, to, half] = [box[key], box[key] + box[side], (pitch - box[side]) / 2];
      const items = points.map((point) => point.getRawData());
      const { base, waterfallType: [type] = [] } = items[0];
      const start = Number(base);
      const end = items.reduce((level, one) => level + Number(one.total) - Number(one.base), start);
      const kind = WaterFallTypeScale.kindOf(type);

      if (index > 0) {
        segments.push({ from: from - half, to, level: kind === CHANGE ? start : end });
      }
      if (index < count - 1) {
        segments.push({ from, to: to + half, level: end });
      }
      if (kind === SUBTOTAL) {
        segments.push({
          from: from - pitch * Math.min(WaterFallTypeScale.childrenOf(type), index),
          to,
          level: start,
        });
      }
    }
    return segments;
  },

  /** One path on whole pixels. */
  draw(plot: BaseColumnPlot, group: Selection, segments: readonly LinkSegment[]): void {
    const { color, size, type } = plot._properties.get<{
      color: string;
      size: number;
      type: string;
    }>('linkline');
    const pieces = segments.map(({ from, to, level }) => {
      const [start, end, at] = [from, to, LinkLines.pixelOf(plot, level)].map(Math.round);
      return plot.isHorizontal() ? `M${at},${start}V${end}` : `M${start},${at}H${end}`;
    });

    if (pieces.length > 0) {
      const { dash, linecap } = lineDashOf(type, size);
      group.append('path', {
        class: 'v-link-line',
        d: pieces.join(''),
        fill: 'none',
        stroke: plot._effectManager.register({ fillColor: NameColorUtils.convertColor(color) }),
        'stroke-width': size,
        'stroke-dasharray': dash,
        'stroke-linecap': linecap,
        'shape-rendering': 'crispEdges',
        'pointer-events': 'none',
      });
    }
  },

  pixelOf(plot: BaseColumnPlot, level: number): number {
    const share = plot._data!.valueAxis!.scale.scale(level);
    return plot.isHorizontal() ? share * plot._realSize.width : (1 - share) * plot._realSize.height;
  },
};

/** The drawn segments of a category, from the base on. */
function stepAt({ _series }: BaseColumnPlot, index: number): DataPointInfo[] {
  return _series.toReversed().flatMap((series) => {
    const point = series?.getDataPoint(index);
    return point?.getPosition() ? point : [];
  });
}

export default LinkLines;
