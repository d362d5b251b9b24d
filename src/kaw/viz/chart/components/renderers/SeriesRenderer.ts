import SVG from '../../../framework/common/util/SVG.ts';
import type { Box } from '../contracts.ts';
import type { PointNode, WrapperConfig } from '../plots/types.ts';

export interface DrawnPoint {
  position: Box;
  dpConfig: WrapperConfig;
  dataPoint: PointNode | null;
}

/** By item index, with gaps. */
export type DrawnPoints = (DrawnPoint | undefined)[];

/** Draws what joins the points of a series. It may answer a layer; higher layers lie on top. */
export type SeriesCallback = (group: SVGGElement, points: DrawnPoints, index: number) => unknown;

/** Collects the data points of each series in a group, and has the shapes of whole series drawn. */
export class SeriesRenderer {
  protected _series: DrawnPoints[] = [];
  protected _seriesGroup: SVGGElement[] = [];
  private readonly _renderFn: SeriesCallback | undefined;
  private readonly _updateFn: SeriesCallback | undefined;

  constructor(renderFn?: SeriesCallback, updateFn?: SeriesCallback) {
    this._renderFn = renderFn;
    this._updateFn = updateFn;
  }

  /** Begins with new groups. */
  init(seriesCount: number): void {
    this._series = [];
    this._seriesGroup = Array.from({ length: seriesCount }, () => SVG.create('g'));
  }

  /** Forgets the points; the groups keep their nodes. */
  resetDataPoints(): void {
    this._series = [];
  }

  addDataPoint(
    seriesIndex: number,
    itemIndex: number,
    dpConfig: WrapperConfig,
    position: Box,
    node: PointNode | null,
  ): void {
    if (node) {
      this._seriesGroup[seriesIndex].appendChild(node);
    }
    this.updateDataPoint(seriesIndex, itemIndex, dpConfig, position, node);
  }

  updateDataPoint(
    seriesIndex: number,
    itemIndex: number,
    dpConfig: WrapperConfig,
    position: Box,
    dataPoint: PointNode | null,
  ): void {
    (this._series[seriesIndex] ??= [])[itemIndex] = { position, dpConfig, dataPoint };
  }

  /** Appends the groups of all series, or of the given ones, by layer and then by index. */
  render(parent: Element, seriesSubset?: readonly number[]): void {
    const layered = this._seriesGroup.flatMap((group, index) =>
      seriesSubset?.includes(index) === false
        ? []
        : { group, layer: this._renderSeries(group, this._series[index] ?? [], index) },
    );
    for (const { group } of layered.sort((a, b) => a.layer - b.layer)) {
      parent.appendChild(group);
    }
  }

  update(): void {
    this._series.forEach((points, index) => {
      this._updateSeries(this._seriesGroup[index], points, index);
    });
  }

  protected _updateSeries(group: SVGGElement, points: DrawnPoints, index: number): void {
    if (points.length > 0) {
      this._updateFn?.(group, points, index);
    }
  }

  protected _renderSeries(group: SVGGElement, points: DrawnPoints, index: number): number {
    const layer = points.length > 0 && this._renderFn?.(group, points, index);
    return typeof layer === 'number' ? layer : 0;
  }
}

export default SeriesRenderer;
