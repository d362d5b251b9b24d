import Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import type BaseColumnPlot from '../BaseColumnPlot.ts';
import TimePlotHelper from '../TimePlotHelper.ts';
import type { WrapperConfig } from '../types.ts';

const { BAR_SERIES } = Constants.CSS.CLASS;

/** Columns over time that outnumber the pixels of their plot. They get no nodes, but are strokes of a path. */
const DenseBars = {
  areIn(plot: BaseColumnPlot): boolean {
    const { width } = plot._realSize;
    const count = plot._data?.timeAxis ? TimePlotHelper.getMaxSeriesLength(plot._getSeries()) : 0;

    return width > 0 && count > width;
  },

  /** One path for each series and colour of the shown bars, beneath all else; it replaces the former. */
  draw(plot: BaseColumnPlot, parent: SVGGElement): void {
    const group = new Selection(parent);
    for (const former of group.children(BAR_SERIES)) {
      former.remove();
    }
    const first = parent.firstChild;

    for (const bars of bySeriesAndColor(plot)) {
      const [{ graphic, position }] = bars;
      const { node } = group.insert('path', first, {
        class: BAR_SERIES,
        d: bars.map(strokeOf).join(''),
        fill: 'none',
        stroke: plot._effectManager.register({ fillColor: graphic.fill }),
        'stroke-width': visible(position!.width),
      });
      DataGraphics.setData(node, { color: graphic.fill });
    }
  },
};

export default DenseBars;

function bySeriesAndColor(plot: BaseColumnPlot): Iterable<WrapperConfig[]> {
  const lists = new Map<string, WrapperConfig[]>();

  for (const config of plot.getDataPointInfos()) {
    const { seriesIndex = 0, graphic, position } = config;
    const key = `${seriesIndex} ${graphic.fill}`;

    if (position?.height && plot.getDataPointShape(seriesIndex) === 'bar') {
      const list = lists.get(key) ?? [];
      lists.set(key, list);
      list.push(config);
    }
  }
  return lists.values();
}

function strokeOf({ position }: WrapperConfig): string {
  const { x, y, width, height } = position!;
  return `M${NumberUtils.round(x + width / 2)},${NumberUtils.round(y)}v${visible(height)}`;
}

/** What has any extent gets at least a pixel. */
function visible(extent: number): number {
  return Math.max(NumberUtils.round(extent), 1);
}
