import DataUtils from '../../../../framework/common/util/DataUtils.ts';
import type BasePlot from '../BasePlot.ts';
import DataPointInfo from '../model/DataPointInfo.ts';
import Series from '../model/Series.ts';
import type { PointNode, RawSeries } from '../types.ts';

/**
 * The way of plots that draw each data point once: all points are laid out first, and each leaves its
 * series when it gets a node. One that the plot does not draw yet waits for a later scroll.
 */
const PendingPoints = {
  /** Points without a position are left out and take no id. */
  layOut(plot: BasePlot): Series[] {
    const all = plot._getSeries();
    const mndIndex = plot._properties.get('dataLabel.visible') ? onlyOneMndIndex(plot, all) : -1;
    const laidOut: Series[] = [];
    let nextId = 0;

    for (const walk = plot.createSeriesIterator(all.length); walk.hasNext(); ) {
      const seriesIndex = walk.next();

      all[seriesIndex]?.forEach((raw, itemIndex) => {
        const series = (laidOut[seriesIndex] ??= new Series());
        const position = raw && plot._getPosition(seriesIndex, itemIndex, raw);
        if (position) {
          const config = plot._buildWrapperConfig(raw, position, raw.dp?.context(), {
            seriesIndex,
          });
          const point = new DataPointInfo(seriesIndex, itemIndex, raw, nextId++);

          point.setPosition(position).configure(config, plot._buildData(config), mndIndex);
          series.setDataPoint(itemIndex, point);
        }
      });
    }
    return laidOut;
  },

  /** Answers the nodes that this call has drawn. */
  draw(plot: BasePlot, group: SVGGElement): PointNode[] {
    const drawn: PointNode[] = [];

    plot._series = plot._series.map((series) =>
      series?.getDataPoints().some(Boolean) ? series : null,
    );
    if (!plot._series.some(Boolean)) {
      plot._series = [];
    }
    plot._series.forEach((series, seriesIndex) => {
      const renderer = series && plot._getDataPointRenderer(seriesIndex);
      if (!renderer) {
        return;
      }
      series.getDataPoints().forEach((point, itemIndex) => {
        if (!point) {
          return;
        }
        const node = plot._drawDataPoint(renderer, point);

        plot._fileDataPoint(point.setNode(node), seriesIndex, group);
        if (node) {
          drawn.push(node);
          series.setDataPoint(itemIndex, null);
        }
      });
    });
    return drawn;
  },
};

/** The place of the measure's name among the colour members where all series share it, else -1. */
function onlyOneMndIndex({ _data, _isInTrellis }: BasePlot, all: RawSeries): number {
  const firsts = all.map((series) => series?.find(Boolean)).filter((item) => !!item);
  const feed = firsts[0]?.color ? _data?.color : _data?.color2;
  const members = firsts.map(({ color, color2 }) => color ?? color2 ?? []);

  return _isInTrellis ? -1 : DataUtils.checkMndStatus(feed?.metaData, members).mndIndex;
}

export default PendingPoints;
