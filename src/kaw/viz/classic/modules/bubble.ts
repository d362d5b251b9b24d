/*
 * Places markers by two measures on a pair of value axes, with width and height from two further
 * measures. Parsing reads the points, drops those that a logarithmic x axis can't show, and gives
 * the axes and the size helper their data. Making scales then fits these to the plot and the
 * wanted ends. Drawing filters the points by the current domains, turns them into markers and
 * hands these over from largest to smallest. The kind of the x axis affects which points are read,
 * so changing it means parsing the data again.
 */
import type { PropertyTree } from '../../framework/core/options.ts';
import type { Interval } from '../svg/continuousScale.ts';
import type Transition from '../svg/Transition.ts';
import BaseGesture from './BaseGesture.ts';
import type { RenderOptions } from './plot/BasePlot.ts';
import BubbleDimensions, { type SizeRange, type WidthRange } from './plot/BubbleDimensions.ts';
import bubblePoints, { type BubblePoint } from './plot/bubblePoints.ts';
import drawMarkers, { type Marker } from './plot/drawMarkers.ts';
import type { MarkLook } from './plot/markStates.ts';
import type { StretchableScales } from './plot/PlotGestures.ts';
import ScatterAxis from './plot/ScatterAxis.ts';
import type { DataRange } from './plot/ValueAxis.ts';

const MARKER_SIZE = { least: 4, usual: 10, most: 32 };
const DURATION = 1000;

/** Markers that lie by two measures. Two more can give their width and height. */
export class Bubble extends BaseGesture {
  /** Of x and y. */
  override _valueAxis1 = new ScatterAxis();
  override _valueAxis2 = new ScatterAxis();
  private _points: BubblePoint[] = [];
  /** By the place of a member among the colours. */
  private _colorNumbers: number[] = [];
  private _markerSize = MARKER_SIZE.usual;
  private readonly _dimensions = new BubbleDimensions();

  /** Another kind of axis has other ends. */
  override properties(values?: PropertyTree | null): unknown {
    const result = super.properties(values);
    const { markerSize } = this._props;

    // A size outside 4 to 32, or none at all, leaves the last accepted one in force: 40 after 12
    // keeps 12.
    if (markerSize >= MARKER_SIZE.least && markerSize <= MARKER_SIZE.most) {
      this._markerSize = Number(markerSize);
    }
    // The kind decides which points are kept and whether zero belongs to the ends of x, so the
    // stored data is passed in again instead of only rescaling.
    if (this._data && this._valueAxis1.kind !== this._kindOfX()) {
      this.data(this._data);
    }
    return result;
  }

  parseData(): void {
    const kind = this._kindOfX();
    // A logarithm exists only for positive numbers, so the other points go before any ends or
    // sizes are worked out.
    const points = bubblePoints.read(this._data!).filter(({ x }) => kind !== 'log' || x > 0);

    this._dataStructureChange ||= points.length !== this._points.length;
    this._dataValueChange = true;
    this._points = points;
    this._colorNumbers = bubblePoints.colorNumbers(this._data!);
    this._dimensions.read(points, this._hasMeasure(3));
    this._valueAxis1.kind = kind;
    // Only a linear x axis is stretched to zero. Times from 100 to 200 keep those ends, while
    // linear values would get 0 to 200; y includes zero in every case.
    this._valueAxis1.setDataEnds(...endsOf(points, 'x', kind === 'linear'));
    this._valueAxis2.setDataEnds(...endsOf(points, 'y', true));
  }

  override makeScales(): void {
    const size = { width: this._width!, height: this._height! };
    const { maxPriValue, minPriValue, maxSecValue, minSecValue } = this._props;

    this._valueAxis1.margin = this._valueAxis2.margin = BubbleDimensions.BUBBLE_SCALE;
    this._valueAxis1.wanted = wantedEnds(minPriValue, maxPriValue);
    this._valueAxis2.wanted = wantedEnds(minSecValue, maxSecValue);
    this._valueAxis1.rescale([0, size.width]);
    // Reversed because pixels count downwards, while larger values belong higher up.
    this._valueAxis2.rescale([size.height, 0]);
    this._dimensions.fit(size, this._props, this._markerSize);
  }

  // What axes and legends read, and containers share between plots

  valueAxis1DataRange(range?: DataRange | null): unknown {
    return this.primaryDataRange(range);
  }

  valueAxis2DataRange(range?: DataRange | null): unknown {
    return this.secondDataRange(range);
  }

  valueAxis1Title(title?: unknown): unknown {
    return this.primaryAxisTitle(title);
  }

  valueAxis2Title(title?: unknown): unknown {
    return this.secondAxisTitle(title);
  }

  bubbleWidthDataRange(range?: WidthRange): unknown {
    return this._sizeRange('widths', range);
  }

  bubbleHeightDataRange(range?: SizeRange): unknown {
    return this._sizeRange('heights', range);
  }

  colorPalette(): string[] {
    return this._props.colorPalette;
  }

  shapePalette(): string[] {
    return this._props.shapePalette;
  }

  /** What explains the sizes: up to three values, the largest first, and their scale. */
  sizeLegend() {
    const [min, max] = this._dimensions.widthBounds(this._props);
    const count = Object.keys(this._dimensions.widths.distinctValuesObj).length;
    // Indexed by the number of distinct widths, with three or more sharing the last list. Bounds
    // of 10 and 50 with five distinct widths give 50, 30 and 10; a single width gives just the
    // largest.
    const values = [[], [max], [max, min], [max, (max + min) / 2, min]];

    return {
      bubbleScale: BubbleDimensions.BUBBLE_SCALE,
      space: 0,
      scale: (value: number) => this._dimensions.widthOf(value),
      data: values[Math.min(count, values.length - 1)],
      title: this._data && bubblePoints.measureOf(this._data, 2)?.col,
      hasHeightFeed: this._hasMeasure(3),
    };
  }

  countCategories(): number {
    return 0;
  }

  override stretchableScales(): StretchableScales {
    return { x: [this._valueAxis1.scale], y: [this._valueAxis2.scale] };
  }

  // Drawing

  fillOf(fillColor: string, graphType = this.shapePalette()[0]): string {
    const { drawingEffect } = this._props;
    return this._effectManager.register({ drawingEffect, fillColor, graphType });
  }

  override get markLook(): MarkLook {
    return { effects: this._effectManager, border: '#FFFFFF' };
  }

  override get overhang(): number {
    // A marker on the edge of the plot reaches half its size beyond it: a largest size of 20 gives
    // 11.
    return this._dimensions.largest() / 2 + 1;
  }

  /** New markers come out of the corner of the plot. Small ones lie on top. */
  draw(options: RenderOptions): Transition[] {
    // Filtering comes first, so points that are left out get no colour or shape written to them.
    // Sorting by falling area draws a marker of 10 by 10 after, and so over, one of 40 by 40.
    const markers = this._points
      .filter((point) => this._isShown(point))
      .map((point) => this._markerOf(point))
      .sort((a, b) => b.width * b.height - a.width * a.height);
    const isAnimated = this.isAnimated(options);

    // The key is built from the context paths, so a marker is recognised even when new sizes
    // change its place in the order. Duration and origin are passed only when the drawing is
    // animated.
    return drawMarkers(this._datashapesgroup!, markers, {
      key: ({ ctx }) => JSON.stringify(ctx.map((context) => context?.path)),
      look: this.markLook,
      isNew: this.isNewDrawing(),
      ...(isAnimated && { duration: DURATION, origin: { x: 0, y: this._height! } }),
    });
  }

  override destroy(): void {
    this._points = [];
    super.destroy();
  }

  private _markerOf(point: BubblePoint): Marker<BubblePoint> {
    const [colors, shapes] = [this.colorPalette(), this.shapePalette()];
    // An index without a colour number counts as 0, and numbers beyond the palette start over: 7
    // with five colours takes the one at index 2.
    const color = colors[(this._colorNumbers[point.colorIndex] ?? 0) % colors.length];
    const shape = shapes[point.shapeIndex % shapes.length];

    // Written to the parsed point itself, which the marker carries along, and renewed whenever the
    // point is drawn.
    point.colorValue = color;
    point.shapeValue = shape;
    if (this._valueAxis1.kind === 'time') {
      point.timeMeasure = 0;
    }
    return {
      point,
      shape,
      x: this._valueAxis1.scale(point.x),
      y: this._valueAxis2.scale(point.y),
      width: this._dimensions.widthOf(point.w),
      height: this._dimensions.heightOf(point),
      fill: this.fillOf(color, shape),
    };
  }

  /** Those beyond a range that is fixed are left out. */
  private _isShown({ x, y, w, h }: BubblePoint): boolean {
    // A missing width or height counts as 0 and so doesn't hide the point. Negative ones hide it
    // only when showNegativeValues is exactly false.
    const isPositive = (w ?? 0) >= 0 && (h ?? 0) >= 0;
    const lies = (value: number, { scale }: ScatterAxis) => {
      const [first, last] = scale.domain();
      return value >= first && value <= last;
    };
    return (
      (isPositive || this._props.showNegativeValues !== false) &&
      lies(x, this._valueAxis1) &&
      lies(y, this._valueAxis2)
    );
  }

  private _kindOfX(): ScatterAxis['kind'] {
    const { timeBased, xScaleType } = this._props;
    // Time takes precedence, so a logarithmic setting has no effect while timeBased is on.
    return timeBased ? 'time' : xScaleType === 'log' ? 'log' : 'linear';
  }

  private _hasMeasure(group: number): boolean {
    return Boolean(this._data && bubblePoints.measureOf(this._data, group));
  }

  private _sizeRange(name: 'widths' | 'heights', range?: SizeRange): unknown {
    if (range === undefined) {
      return this._dimensions[name];
    }
    // The scales are brought up to date straight away, so that a range shared from outside reaches
    // the sizes.
    Object.assign(this._dimensions, { [name]: range });
    this._updateScales();
    return this;
  }
}

function endsOf(points: readonly BubblePoint[], name: 'x' | 'y', withZero: boolean): Interval {
  const values = [...(withZero ? [0] : []), ...points.map((point) => point[name])];
  // Seeding with the first value keeps zero out unless it was asked for: 5 and 9 give 5 to 9, or 0
  // to 9 with zero. No values give 0 and 0.
  const [first = 0] = values;
  return values.reduce<Interval>(
    ([least, most], value) => [Math.min(least, value), Math.max(most, value)],
    [first, first],
  );
}

function wantedEnds(least = 0, greatest = 0): Interval | null {
  // Null stands for no wish, as when both ends are left out. A positive lower end is pulled down
  // to zero: 5 and 20 give 0 to 20, while -5 and 20 stay.
  return greatest > least ? [Math.min(least, 0), greatest] : null;
}

export default Bubble;
