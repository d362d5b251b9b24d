import Constants from '../../../framework/common/util/Constants.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import metrics from '../../layout/metrics.ts';
import type { Point } from '../contracts.ts';
import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import type { DataLabelOptions, PointData } from './types.ts';

/** By series index; the plot fills it as it draws. */
export type SeriesColors = Readonly<Record<number, { color?: string } | undefined>>;

const EDGE_MARGIN = 2;
const { LEFT, RIGHT } = Constants.LABEL_POSITION;

/** The labels of areas: in the middle of each point's band, and inwards at the ends of a run. */
export class AreaDataLabels extends DataLabels {
  private readonly _seriesColorStyleMap: SeriesColors;

  constructor(runtime: Runtime, options: DataLabelOptions, seriesColors: SeriesColors = {}) {
    super(runtime, options);
    this._seriesColorStyleMap = seriesColors;
  }

  override _layOut(points: DrawnPoint[]): Label[] {
    this._ignoreEmptyDataLabel = Boolean(this._settings.hideWhenOverlap);
    return super._layOut(points);
  }

  override drawZero(): boolean {
    return !this._settings.hideWhenOverlap;
  }

  override _computeDataLabelPosition({ dataPoint, box }: Label): Point | undefined {
    const { box: mark, data } = dataPoint;
    const side = this._horizontal ? 'width' : 'height';
    const band = data.position?.[side] ?? 0;
    // the narrow strip of a point alone has its label beside it
    const along = this._horizontal ? box.height : box.width;
    const reach = 0.5 + (data.isIsolate ? metrics.AREA.LONE_WIDTH / (along || 1) : 0);
    const isAfter = data.labelPosition === RIGHT || data.isIsolate;
    const inwards = data.labelPosition === LEFT ? -reach : isAfter ? reach : 0;
    const centre = { x: mark.x + mark.width / 2, y: mark.y + mark.height / 2 };

    if (this._settings.hideWhenOverlap && box[side] > Math.abs(band)) {
      return undefined;
    }
    if (this._horizontal) {
      const x = centre.x - band / 2 - (box.x + box.width / 2);
      return { x: x < 0 ? EDGE_MARGIN : x, y: centre.y - box.y + (inwards - 0.5) * box.height };
    }
    const { height } = this._getPlotSize();
    const y = centre.y + mark.height + band / 2 - (box.y + box.height);
    return {
      x: centre.x - box.x + (inwards - 0.5) * box.width,
      y: y > height ? height - EDGE_MARGIN : y,
    };
  }

  override isDataLabelOutOfDataPoint({ dataPoint }: Label): boolean {
    return Boolean(dataPoint.data.isIsolate);
  }

  /** A label lies on the area, not on its marker. */
  override _groundOf({ data }: DrawnPoint): PointData {
    return { color: this._seriesColorStyleMap[data.seriesIndex ?? 0]?.color };
  }
}

export default AreaDataLabels;
