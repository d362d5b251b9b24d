import type { Point } from '../../chart/components/contracts.ts';
import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import UADetector from '../../framework/common/util/UADetector.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type { PlotPoint, SeriesGroups } from '../data/handler/splitMeasureValuesGroups.ts';
import type { Interval } from '../svg/continuousScale.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import type Transition from '../svg/Transition.ts';
import axisSeries from './plot/axisSeries.ts';
import type { RenderOptions } from './plot/BasePlot.ts';
import drawMarkers from './plot/drawMarkers.ts';
import type { MarkLook } from './plot/markStates.ts';
import markStates from './plot/markStates.ts';
import reveal from './plot/reveal.ts';
import SeriesPlot from './plot/SeriesPlot.ts';
import ValueAxis from './plot/ValueAxis.ts';

/** What a marker is bound to. */
export interface LinePoint extends PlotPoint {
  valueAxis: 0 | 1;
  /** Its category. */
  x: number;
  /** The place of its series among those of its value axis. */
  y: number;
  fillColor?: string;
}

const MARKER_SIZE = { smallest: 4, largest: 32 };
const DURATION = 1000;
const GRAY = 0.4;
/** Between two markers, as a share of their size. */
const LEAST_ROOM = 0.25;

/** The base of plots that join the values of a series across the categories, and mark each of them. */
export abstract class BaseLine extends SeriesPlot {
  /** First the series of the first value axis, then those of the second. */
  _seriesData: LinePoint[][] = [];
  /** In the last drawing. */
  private _showedMarkers = true;

  /** The marker size that takes the place of one that is too small or too large. */
  abstract get usualMarkerSize(): number;
  /** What is drawn of a point, along the values. */
  abstract spanOf(point: LinePoint): readonly number[];
  /** Where the marker of a point stands; a point without value has none. */
  abstract placeOf(point: LinePoint): Point | null;
  /** Draws what joins the markers, moving from what was there if there is a duration. */
  abstract drawSeries(group: NodeSelection, duration?: number): Transition[];
  /** Draws what stays bright around the selected points while the rest is grey. */
  abstract drawBright(group: NodeSelection, selected: ReadonlySet<LinePoint>): void;

  override properties(values?: PropertyTree | null): unknown {
    const result = super.properties(values);
    const { marker } = this._props;

    if (values !== undefined && !isWithin(marker.size, MARKER_SIZE)) {
      marker.size = this.usualMarkerSize;
    }
    return result;
  }

  arrange(groups: SeriesGroups): [Interval, Interval] {
    const [first, second] = axisSeries
      .of(groups)
      .map((series, valueAxis) =>
        series.map((points, y) =>
          points.map(
            (point, x): LinePoint => Object.assign(point, { valueAxis: valueAxis as 0 | 1, x, y }),
          ),
        ),
      );
    const headroom = this.isPercentage() ? 0 : ValueAxis.FOR_MARKERS;

    this._valueAxis1.headroom = this._valueAxis2.headroom = headroom;
    this._seriesData = [...first, ...second];
    return [this.stack(first), this.stack(second)];
  }

  /** Takes in the series of a value axis, and answers how far they reach from zero. */
  stack(series: readonly LinePoint[][]): Interval {
    return axisSeries.endsOf(series.flat());
  }

  shapePalette(): string[] {
    return [this._props.marker.shape].flat();
  }

  strokeOf(place: number): string {
    return this._effectManager.register({ fillColor: this.colorOf(place), graphType: 'line' });
  }

  /** The middle of its category, across the values. */
  middleOf({ x }: LinePoint): number {
    return this._categoryScale(x) + this._categoryScale.rangeBand() / 2;
  }

  fillOf(fillColor: string, graphType = this.shapePalette()[0]): string {
    const { drawingEffect, orientation } = this._props;
    return this._effectManager.register({
      drawingEffect,
      fillColor,
      direction: orientation,
      graphType,
    });
  }

  override get overhang(): number {
    return this._props.marker.size / 2 + 1;
  }

  override isPart(): boolean {
    const isLeftOut = (point: LinePoint) => this.axisOf(point).leavesOut(this.spanOf(point));
    return super.isPart() || this._seriesData.flat().some(isLeftOut);
  }

  override get markLook(): MarkLook {
    return { effects: this._effectManager, isHidden: !this.showsMarkers() };
  }

  /** A finger needs something to aim at. Markers that lie on each other would hide what joins them. */
  showsMarkers(): boolean {
    const { marker, drawingEffect } = this._props;
    const isCrowded = this._categoryScale?.rangeBand() < marker.size * LEAST_ROOM;

    return !isCrowded && (marker.visible || (UADetector.isMobile() && drawingEffect !== 'glossy'));
  }

  draw(options: RenderOptions): Transition[] {
    const isNew = this.isNewDrawing();
    const isAnimated = this.isAnimated(options);
    const duration = isAnimated && !isNew ? DURATION : undefined;
    const hasNewLook = isNew || this._showedMarkers !== this.showsMarkers();

    if (isNew) {
      this.dim(false);
    }
    const movements = this.drawSeries(this._layer('v-lines')!, duration);
    this._layer('v-bright');
    movements.push(...this._drawMarkers(hasNewLook, duration));
    this._showedMarkers = this.showsMarkers();
    this._showSelected();

    return isAnimated && isNew ? [...movements, this._reveal()] : movements;
  }

  override highlight(nodes: Element | readonly Element[], isHover = false): void {
    super.highlight(nodes, isHover);
    this._showSelected();
  }

  override unhighlight(
    nodes: Element | readonly Element[],
    isStillSelected = false,
    isNoneSelected = false,
  ): void {
    super.unhighlight(nodes, isStillSelected, isNoneSelected);
    this._showSelected();
  }

  override clear(isGray = false): void {
    super.clear(isGray);
    this.dim(isGray);
    this._showSelected();
  }

  /** Greys out what joins the markers. */
  dim(isGray: boolean): void {
    this._layer('v-lines')?.attr('opacity', isGray ? GRAY : null);
  }

  override destroy(): void {
    this._seriesData = [];
    super.destroy();
  }

  private _layer(name: string): NodeSelection | undefined {
    return this._datashapesgroup
      ?.selectAll(`:scope > .${name}`)
      .join('g', [this._data], { class: name });
  }

  private _drawMarkers(isNew: boolean, duration: number | undefined): Transition[] {
    const shapes = this.shapePalette();
    const { size } = this._props.marker;
    const markers = this._seriesData.flatMap((points, place) => {
      const color = this.colorOf(place);
      const shape = shapes[place % shapes.length];
      const fill = this.fillOf(color, shape);

      return points.flatMap((point) => {
        const position = this.placeOf(point);
        point.fillColor = color;
        return position ? { point, ...position, shape, width: size, height: size, fill } : [];
      });
    });

    return drawMarkers(this._layer('v-markers')!, markers, {
      key: ({ valueAxis, x, y }) => [valueAxis, x, y].join(),
      look: this.markLook,
      isNew,
      duration,
    });
  }

  private _showSelected(): void {
    const selected = this.marks()
      .filter(markStates.isSelected)
      .map((node) => DataGraphics.getContext<LinePoint>(node)!);
    const bright = this._layer('v-bright');

    if (bright) {
      this.drawBright(bright, new Set(selected));
    }
  }

  private _reveal(): Transition {
    return reveal(this._rootSelection!, this._datashapesgroup!, {
      width: this._width!,
      height: this._height!,
      direction: this.direction,
      overhang: this.overhang,
      suffix: this._suffix,
      duration: DURATION,
    });
  }
}

function isWithin(value: unknown, { smallest, largest }: typeof MARKER_SIZE): boolean {
  return Number(value) >= smallest && Number(value) <= largest;
}

export default BaseLine;
