import type { Size } from '../../../../ui/dom/Geometry.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import type { Interval } from '../../svg/continuousScale.ts';
import type { BubblePoint } from './bubblePoints.ts';
import bubbleSizes, { type SizeScale } from './bubbleSizes.ts';

/** Of absolute values. */
export interface SizeRange {
  min: number;
  max: number;
}

export interface WidthRange extends SizeRange {
  /** Has each value as a key. */
  distinctValuesObj: Record<string, string>;
}

/** The share of the plot that the largest bubble has. */
const BUBBLE_SCALE = 1 / 8;
const NO_RANGE: SizeRange = { min: Number.MAX_VALUE, max: 0 };

/** How wide and how high the bubbles of a plot are. Without a measure for it all have one size. */
export class BubbleDimensions {
  static readonly BUBBLE_SCALE = BUBBLE_SCALE;

  /** Several plots can share them. */
  widths: WidthRange = { ...NO_RANGE, distinctValuesObj: {} };
  heights = NO_RANGE;
  widthOf: SizeScale = () => 0;
  private _heightScale: SizeScale = () => 0;
  private _hasHeights = false;

  /** Points without a width or a height do not count for it. */
  read(points: readonly BubblePoint[], hasHeights: boolean): void {
    const widths = absoluteOf(points.map(({ w }) => w));

    this._hasHeights = hasHeights;
    this.widths = {
      ...rangeOf(widths),
      distinctValuesObj: Object.fromEntries(widths.map((value) => [value, ''])),
    };
    this.heights = hasHeights ? rangeOf(absoluteOf(points.map(({ h }) => h))) : rangeOf(widths);
  }

  /** Works out the sizes for a plot of the size. */
  fit(plot: Size, properties: PropertyTree, markerSize: number): void {
    const { minMarkerSize } = properties;
    const smallest = minMarkerSize > 0 ? Number(minMarkerSize) : null;
    const [widths, heights] = [this.widthBounds(properties), this._heightBounds(properties)];
    const hasWidths = Object.keys(this.widths.distinctValuesObj).length > 0;
    const isGraded = ([least, greatest]: Interval) => least !== greatest || smallest !== null;
    const scaleOf = (bounds: Interval, length: number) =>
      bubbleSizes({ bounds, smallest, largest: length * BUBBLE_SCALE });
    const length = this._hasHeights ? plot.width : Math.min(plot.width, plot.height);

    this.widthOf = hasWidths && isGraded(widths) ? scaleOf(widths, length) : () => markerSize;
    this._heightScale = isGraded(heights) ? scaleOf(heights, plot.height) : () => markerSize;
  }

  /** Bubbles are round unless there is a measure for their height. */
  heightOf({ w, h }: BubblePoint): number {
    return this._hasHeights ? this._heightScale(h) : this.widthOf(w);
  }

  /** The longest side of any bubble. */
  largest(): number {
    return Math.max(this.widthOf(this.widths.max), this._heightScale(this.heights.max));
  }

  widthBounds({ minBubbleWidth = 0, maxBubbleWidth = 0 }: PropertyTree): Interval {
    return boundsOf(this.widths, minBubbleWidth, maxBubbleWidth);
  }

  private _heightBounds({ minBubbleHeight = 0, maxBubbleHeight = 0 }: PropertyTree): Interval {
    return boundsOf(this.heights, minBubbleHeight, maxBubbleHeight);
  }
}

/** Bounds that are both 0 are left to the data. */
function boundsOf({ min, max }: SizeRange, least: number, greatest: number): Interval {
  const given = [Math.abs(least), Math.abs(greatest)];
  return least || greatest ? [Math.min(...given), Math.max(...given)] : [min, max];
}

function absoluteOf(values: readonly (number | null)[]): number[] {
  return values.filter((value) => value !== null).map(Math.abs);
}

function rangeOf(values: readonly number[]): SizeRange {
  return values.reduce(
    ({ min, max }, value) => ({ min: Math.min(min, value), max: Math.max(max, value) }),
    NO_RANGE,
  );
}

export default BubbleDimensions;
