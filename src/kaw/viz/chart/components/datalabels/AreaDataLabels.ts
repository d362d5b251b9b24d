import ArrayUtils from '../../../framework/common/util/ArrayUtils.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import metrics from '../../layout/metrics.ts';
import type { Box, Point } from '../contracts.ts';
import type { BandPlace } from '../util/AreaBands.ts';
import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import type { DataLabelOptions, PointData } from './types.ts';

/** A series as it is drawn: the colour of its band, and the places between its gaps. */
export interface DrawnArea {
  color: string;
  runs: readonly (readonly BandPlace[])[];
}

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
  private readonly _areas: readonly DrawnArea[];

  /** The plot fills the areas as it draws. */
  constructor(runtime: Runtime, options: DataLabelOptions, areas: readonly DrawnArea[]) {
    super(runtime, options);
    this._areas = areas;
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

  /** Its colour suits its band, or the ground beside a point alone: half on the other it could not be read. */
  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    const bands = this._areas.map(({ runs }) => runs.map((run) => this._sectionsOf(run)));
    const staysOnGround = (label: Label) =>
      this.isDataLabelOutOfDataPoint(label)
        ? !bands.flat().some((band) => this._touches(label.ink, band))
        : bands[label.dataPoint.data.seriesIndex!].some((band) =>
            this._liesWithin(label.ink, band),
          );

    return super.hideConditional(labels.filter(staysOnGround), points);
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
    return { color: this._areas[data.seriesIndex ?? 0]?.color };
  }

  /** At the places, and at the bends between them. */
  private _sectionsOf(run: readonly BandPlace[]): Section[] {
    return run
      .flatMap((place) => [place, ...(place.bends ?? [])])
      .map(({ x, y, width, height }) => {
        const [at, edge, other] = this._horizontal ? [y, x, x - width] : [x, y, y + height];
        return { at, from: Math.min(edge, other), to: Math.max(edge, other) };
      })
      .sort((a, b) => a.at - b.at);
  }

  private _liesWithin(ink: Box, band: Section[]): boolean {
    const { at, from, to, end } = this._spanOf(ink);

    return (
      at >= band[0].at - EDGE_MARGIN &&
      end <= band.at(-1)!.at + EDGE_MARGIN &&
      sectionsBetween(band, at, end).every(
        (section) => from >= section.from - EDGE_MARGIN && to <= section.to + EDGE_MARGIN,
      )
    );
  }

  private _touches(ink: Box, band: Section[]): boolean {
    const { at, from, to, end } = this._spanOf(ink);

    return (
      at < band.at(-1)!.at &&
      end > band[0].at &&
      sectionsBetween(band, at, end).some((section) => from < section.to && to > section.from)
    );
  }

  /** From its first section to the place where it ends along the categories. */
  private _spanOf({ x, y, width, height }: Box): Section & { end: number } {
    return this._horizontal
      ? { at: y, end: y + height, from: x, to: x + width }
      : { at: x, end: x + width, from: y, to: y + height };
  }
}

/** The cuts at two places, and all between them. */
function sectionsBetween(band: Section[], start: number, end: number): Section[] {
  const [first, last] = [start, end].map((place) =>
    ArrayUtils.bisearch(band, place, ({ at }) => at),
  );
  return [
    sectionBefore(band, first, start),
    ...band.slice(first, last),
    sectionBefore(band, last, end),
  ];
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
