/*
 * Takes the points of a scatter plot from layout through drawing to resizing. layOut must come
 * first: it gives each point the position and light configuration that draw and move build on. The
 * plot's _dataPointContext is shared state, cleared and filled by layOut, after which draw
 * replaces the entries of the points it draws with full configurations.
 */
import metrics from '../../../layout/metrics.ts';
import DataPointInfo from '../model/DataPointInfo.ts';
import Series from '../model/Series.ts';
import ProjectionHelper from '../ProjectionHelper.ts';
import type ScatterPlot from '../ScatterPlot.ts';
import type { PointNode, WrapperConfig } from '../types.ts';

/** Lays out, draws and moves the points of a scatter plot, and keeps their configurations findable. */
export class ScatteredPoints {
  private readonly _plot: ScatterPlot;

  constructor(plot: ScatterPlot) {
    this._plot = plot;
  }

  /** Points start with light configurations. A series without any is null. */
  layOut(): (Series | null)[] {
    const plot = this._plot;
    // Runs on across the series and grows only for points that have a position: two series with
    // three and two such points get the ids 0 to 4.
    let nextId = 0;

    plot._dataPointContext.clear();
    // Array.from also visits the holes of a sparse list, which map would skip, so the result has
    // an entry for each series index.
    return Array.from(plot._getSeries(), (items, seriesIndex) => {
      const series = new Series();

      items?.forEach((raw, itemIndex) => {
        const position = raw && plot._getPosition(seriesIndex, itemIndex, raw);
        if (position) {
          const config = this._file(plot._buildLightConfig(raw, position));
          const point = new DataPointInfo(seriesIndex, itemIndex, raw, nextId++);
          series.setDataPoint(itemIndex, point.setPosition(position).configure(config, {}));
        }
      });
      return series.getDataPoints().length > 0
        ? series.setContext(plot._seriesContextOf(seriesIndex))
        : null;
    });
  }

  /** The points are given from the bottom to the top. */
  draw(group: SVGGElement, points: readonly DataPointInfo[]): PointNode[] {
    const plot = this._plot;

    // Has to precede the loop below, which reads the visibility set here.
    if (plot.isBigDataMode()) {
      this._cull(points);
    }
    return points.flatMap((point) => {
      const renderer = plot._getDataPointRenderer(point.getSeriesIndex());
      // The full configuration is built only for points that are drawn; a culled one keeps its
      // light one.
      const node =
        renderer && point.isVisible() ? plot._drawDataPoint(renderer, this._styled(point)) : null;

      // Null is set as well, so that a point no longer drawn does not hold on to an earlier node.
      point.setNode(node);
      return node ? group.appendChild(node) : [];
    });
  }

  /** To where the plot's present size has them. */
  move(): void {
    const plot = this._plot;

    for (const point of plot._pointsFromBottom()) {
      const node = point.getNode();
      const position = plot._getPosition(
        point.getSeriesIndex(),
        point.getItemIndex(),
        point.getRawData(),
      );
      // A point without a position now keeps its former one, and its node is still described
      // again.
      if (position) {
        point.setPosition(position).getConfig()!.data.translate = [position.x, position.y];
      }
      if (node) {
        plot._nodes.describe(node, point);
      }
    }
  }

  private _cull(points: readonly DataPointInfo[]): void {
    const { width, height } = this._plot.getRealSize();
    const board = ProjectionHelper.createPixelBoard(width, height, metrics.SCATTER.BOARD);

    // The points come from bottom to top, so the reversed order lets each meet the board after
    // those that will lie over it. The copy leaves the drawing order untouched.
    for (const point of points.toReversed()) {
      const { graphic, data } = point.getConfig()!;
      const [x, y] = data.translate.map(Math.round);
      // Half of the border lies outside the shape: a width of 10 with a border of 2 gives a radius
      // of 6.
      const radius = Math.round((graphic.width + (graphic.borderWidth ?? 0)) / 2);

      point.setVisible(ProjectionHelper.isAreaVisible(board, graphic, x, y, radius, radius));
    }
  }

  private _styled(point: DataPointInfo): DataPointInfo {
    const raw = point.getRawData();
    const config = this._plot._buildWrapperConfig(raw, point.getPosition()!, raw.dp?.context());

    // Filed under the same id, the full configuration takes the place of the light one.
    point.setConfig(this._file(config));
    point.setData(this._plot._buildData(config));
    return point;
  }

  private _file(config: WrapperConfig): WrapperConfig {
    if (config.dataId !== undefined) {
      this._plot._dataPointContext.set(config.dataId, config);
    }
    return config;
  }
}

export default ScatteredPoints;
