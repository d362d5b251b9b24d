import ArrayUtils from '../../../framework/common/util/ArrayUtils.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import metrics from '../../layout/metrics.ts';
import type { Box, Point } from '../contracts.ts';
import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import type { DataLabelOptions, PointData } from './types.ts';

/** By series index; the plot fills it as it draws. */
export type SeriesColors = Readonly<Record<number, { color?: string } | undefined>>;

/** A cut across a band at a place along the categories. */
interface Section {
  at: number;
  from: number;
  to: number;
}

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

  /** Its colour suits its band, so a label that reaches off a steep band could not be read. */
  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    const bands = new Map<number | undefined, Section[]>();

    for (const point of points) {
      const { seriesIndex } = point.data;
      const band = bands.get(seriesIndex) ?? [];

      band.push(...this._sectionsFrom(point));
      bands.set(seriesIndex, band);
    }
    for (const band of bands.values()) {
      band.sort((a, b) => a.at - b.at);
    }
    const staysOnBand = (label: Label) =>
      this.isDataLabelOutOfDataPoint(label) ||
      this._liesWithin(label.ink, bands.get(label.dataPoint.data.seriesIndex)!);

    return super.hideConditional(labels.filter(staysOnBand), points);
  }

  /** It keeps to its band. */
  override _seemsOthers(): boolean {
    return false;
  }

  override isDataLabelOutOfDataPoint({ dataPoint }: Label): boolean {
    return Boolean(dataPoint.data.isIsolate);
  }

  /** A label lies on the area, not on its marker. */
  override _groundOf({ data }: DrawnPoint): PointData {
    return { color: this._seriesColorStyleMap[data.seriesIndex ?? 0]?.color };
  }

  /** At the point, and at the bends between it and the next one. */
  private _sectionsFrom({ data: { position } }: DrawnPoint): Section[] {
    const places = position ? [position, ...(position.bends ?? [])] : [];

    return places.map(({ x, y, width, height }) => {
      const [at, edge, other] = this._horizontal ? [y, x, x - width] : [x, y, y + height];
      return { at, from: Math.min(edge, other), to: Math.max(edge, other) };
    });
  }

  private _liesWithin({ x, y, width, height }: Box, band: Section[]): boolean {
    const [start, length, from, depth] = this._horizontal
      ? [y, height, x, width]
      : [x, width, y, height];
    const [first, last] = [start, start + length].map((end) =>
      ArrayUtils.bisearch(band, end, ({ at }) => at),
    );
    const ends = [sectionBefore(band, first, start), sectionBefore(band, last, start + length)];

    return [...ends, ...band.slice(first, last)].every(
      (section) => from >= section.from - EDGE_MARGIN && from + depth <= section.to + EDGE_MARGIN,
    );
  }
}

/** The cut at a place just before the section of that index. Beyond its ends a band stays as it is there. */
function sectionBefore(band: Section[], index: number, at: number): Section {
  const [before, after] = [band[index - 1], band[index]];
  if (!before || !after) {
    return before ?? after;
  }
  const share = (at - before.at) / (after.at - before.at);
  const mix = (side: 'from' | 'to') => before[side] + share * (after[side] - before[side]);

  return { at, from: mix('from'), to: mix('to') };
}

export default AreaDataLabels;
