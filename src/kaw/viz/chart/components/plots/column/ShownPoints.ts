/*
 * Matches a new set of items with the points of the pass before, then configures and draws what
 * the window needs. The former series are read from the plot while the new ones are built, and
 * show later walks the series that the plot holds, so these must be in place first. Offsets, sizes
 * and ranges are also read from the plot at each call; this class holds no state but the plot.
 * What has been worked out stays on the points.
 */
import Constants from '../../../../framework/common/util/Constants.ts';
import DataUtils from '../../../../framework/common/util/DataUtils.ts';
import type { Box } from '../../contracts.ts';
import type BaseColumnPlot from '../BaseColumnPlot.ts';
import directionsOf from '../directionsOf.ts';
import DataPointInfo from '../model/DataPointInfo.ts';
import Series, { type PointList } from '../model/Series.ts';
import TimePlotHelper from '../TimePlotHelper.ts';
import type { ConfigOptions, DataPointRenderer, IndexRange, PointNode } from '../types.ts';

/**
 * The way of plots that keep their data points and nodes from pass to pass, and have only those of the
 * visible categories in the document. A point is worked out when it is first shown.
 */
export class ShownPoints {
  private readonly _plot: BaseColumnPlot;

  constructor(plot: BaseColumnPlot) {
    this._plot = plot;
  }

  /** One point for each item. A point, and so its node, is kept as long as its item is the same. */
  initSeries(): Series[] {
    const former = this._plot._series;
    // Ids run on across the series and count the items that exist: [a, null, b] takes 0 and 1, so
    // the next series starts at 2. Once the null is filled, b moves to id 2 and gets a new point
    // although its item is the same.
    let nextId = 0;

    return Array.from(this._plot._getSeries(), (items, seriesIndex) => {
      const series = new Series().setLength(items?.length ?? 0);

      items?.forEach((raw, itemIndex) => {
        if (raw) {
          const id = nextId++;
          const kept = former[seriesIndex]?.getDataPoint(itemIndex);
          // Settled before the reset, which also reaches a former point that is about to be
          // replaced.
          const isSame = kept?.getRawData() === raw && kept.getId() === id;

          kept?.reset();
          series.setDataPoint(
            itemIndex,
            isSame ? kept : new DataPointInfo(seriesIndex, itemIndex, raw, id),
          );
        }
      });
      return series;
    });
  }

  /** Answers the nodes that were drawn, updated or brought back. */
  show(group: SVGGElement): PointNode[] {
    const plot = this._plot;
    const visible = plot._getVisibleRange();
    const mndIndex = this._onlyOneMndIndex();
    const fresh: PointNode[] = [];

    for (const walk = plot.createSeriesIterator(plot._series.length); walk.hasNext(); ) {
      const seriesIndex = walk.next();
      const points = plot._series[seriesIndex]?.getDataPoints();
      const renderer = points && plot._getDataPointRenderer(seriesIndex);
      if (!renderer) {
        continue;
      }
      const range = plot._getDataPointRange(points, visible);
      const seriesStyle = plot.getSeriesDPStyle(seriesIndex);
      const seriesType = plot._seriesType?.[seriesIndex];

      plot._hideDataPoints(points, range);
      // Includes max, which may lie past the end of the list; an index without a point is skipped.
      for (let itemIndex = range.min; itemIndex <= range.max; itemIndex++) {
        const point = points[itemIndex];
        const position = point && plot._getDataPointPosition(point);
        if (!position) {
          continue;
        }
        const isChanged = !point.getData();
        if (isChanged) {
          this._configure(point, position, { itemIndex, seriesType, seriesStyle }, mndIndex);
        }
        plot._dataPointContext.push(point.getConfig()!);

        const node = this._bringUpToDate(point, renderer, isChanged);
        // A changed node counts even if it is in the document already, an unchanged one if it is
        // detached. This is asked before _fileDataPoint is handed the group.
        if (node && (isChanged || !node.parentNode)) {
          fresh.push(node);
        }
        plot._fileDataPoint(point, walk.index(), group);
      }
    }
    return fresh;
  }

  /** The categories of which something lies within the window. */
  visibleRange(): IndexRange {
    const plot = this._plot;
    const count = plot._getCategoryCount();
    if (!plot._needLazyRender()) {
      return { min: 0, max: count };
    }
    const { key, side } = directionsOf(plot.isHorizontal()).category;
    // Scrolling makes the offset negative, hence the absolute value. With 100 categories over 2000
    // pixels, an offset of -430 gives 21 and a bound of 930 gives 46, so categories cut by an edge
    // are included.
    const indexAt = (pixels: number) =>
      Math.floor((Math.abs(pixels) * count) / plot._realSize[side]);

    return { min: indexAt(plot._offset[key]), max: indexAt(plot._visibleBound[key]) };
  }

  /** Reaches to the nearest point beyond each edge of the window, to which a line may lead. */
  widen(points: PointList, { min, max }: IndexRange): IndexRange {
    const plot = this._plot;
    if (plot._data?.timeAxis) {
      return TimePlotHelper.getDataPointRange(points, { min, max });
    }
    const { key } = directionsOf(plot.isHorizontal()).category;
    const last = points.length - 1;
    // Not a number where no point or position exists, which fails both comparisons below; the
    // loops then pass over the empty places. If point 4 starts right at the edge and 3 is empty,
    // min becomes 2.
    const placeOf = (index: number) =>
      (points[index] && plot._getDataPointPosition(points[index])?.[key]) ?? Number.NaN;

    if (min > 0 && placeOf(min) >= -plot._offset[key]) {
      min--;
    }
    while (min > 0 && !points[min]) {
      min--;
    }
    if (max < last && placeOf(max) < plot._visibleBound[key]) {
      max++;
    }
    while (max < last && !points[max]) {
      max++;
    }
    return { min, max };
  }

  /** The indexes that any series needs for the visible range. */
  widestRange(visible: IndexRange): IndexRange {
    const plot = this._plot;
    // Without any points the range stays reversed, so a loop from min to max does not run. Ranges
    // of 3 to 8 and 5 to 12 give 3 to 12.
    let [min, max] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY];

    for (const walk = plot.createSeriesIterator(plot._series.length); walk.hasNext(); ) {
      const points = plot._series[walk.next()]?.getDataPoints();
      if (points?.some(Boolean)) {
        const own = this.widen(points, visible);
        [min, max] = [Math.min(min, own.min), Math.max(max, own.max)];
      }
    }
    return { min, max };
  }

  private _configure(
    point: DataPointInfo,
    position: Box,
    options: ConfigOptions,
    mndIndex: number | undefined,
  ): void {
    const plot = this._plot;
    const raw = point.getRawData();
    let config = point.getConfig();

    // Position and options matter just while the point has no config; an existing one is reused,
    // and its data are built anew.
    if (!config) {
      const context = raw.dp?.context() ?? Constants.NULL_VALUE;
      config = plot._buildWrapperConfig(raw, position, context, options);
      config.horizontal = plot.isHorizontal();
      config.position = position;
      config.seriesIndex = point.getSeriesIndex();
      plot._completeConfig(config, point);

      const isBar = (options.seriesType ?? 'bar') === 'bar' && plot._isSupportBarPathGenerator();
      if (isBar && config.graphic.pattern === 'noFill') {
        config.path = plot._generatePath(config.graphic, config);
      }
    }
    point.configure(config, plot._buildData(config), mndIndex);
  }

  private _bringUpToDate(point: DataPointInfo, renderer: DataPointRenderer, isChanged: boolean) {
    const node = point.getNode();

    // Clearing the reference lets a later pass draw the node again, should the point need one.
    if (!this._plot._hasNode(point)) {
      node?.remove();
      point.setNode(null);
    } else if (!node) {
      point.setNode(this._plot._drawDataPoint(renderer, point));
    } else if (isChanged) {
      this._plot._updateDatapoint(node, renderer, point);
    }
    return point.getNode();
  }

  private _onlyOneMndIndex(): number | undefined {
    const { color, color2 } = this._plot._data ?? {};
    const status = color2 ? undefined : DataUtils.checkMndStatus(color?.metaData, color?.rowArray);
    return status?.isOnlyOneMndValue ? status.mndIndex : undefined;
  }
}

export default ShownPoints;
