import type { IntervalInfo, ValueInterval } from '../../chart/scales/QuantizeScale.ts';
import QuantizeScaleUtil from '../../chart/scales/QuantizeScaleUtil.ts';
import type { OrdinalScale } from '../svg/ordinalScale.ts';
import scale from '../svg/scale.ts';

export interface ColoringOptions {
  numberOfTicks?: number | null;
  startColor?: string | null;
  endColor?: string | null;
  /** Of data points without a value. */
  nullColor?: string | null;
  /** The boundaries, where they are not to be computed. */
  legendValues?: readonly unknown[] | null;
  /** Goes before the way from one colour to another. */
  colorPalette?: readonly string[] | null;
}

/**
 * Gives each range of values its colour. Ranges ascend; the empty one, for points without a value, is
 * the last. An outer range without an end has the largest number there, or its negative.
 */
export interface RangeColorScale extends OrdinalScale<string> {
  domain(): ValueInterval[];
  domain(ranges: readonly unknown[]): this;
  /** What is known of each range. */
  domainInfo: (IntervalInfo & { isAscending: boolean })[];
}

/** Colours data points by the range in which their value lies. */
const MeasureBasedColoring = {
  /** Without any value, the smallest is given as greater than the largest. */
  getColorScale(
    min: number,
    max: number,
    hasNoValue: boolean,
    { numberOfTicks, colorPalette, startColor, endColor, ...others }: ColoringOptions = {},
  ): RangeColorScale {
    const hasValues = min <= max;
    const set = QuantizeScaleUtil.getColorScale(
      hasValues ? min : undefined,
      hasValues ? max : undefined,
      hasNoValue,
      {
        ...others,
        numOfSegments: numberOfTicks,
        ...(colorPalette?.length ? { palette: colorPalette } : { startColor, endColor }),
      },
    );
    const ranges: ValueInterval[] = [
      ...set.legendValues,
      ...set.domain.slice(set.legendValues.length),
    ];
    const domainInfo = set.domainInfo.map((info) => ({ ...info, isAscending: true }));

    return Object.assign(scale.ordinal<string>().domain(ranges).range(set.range), {
      domainInfo,
    }) as RangeColorScale;
  },

  getScale(
    min: number,
    max: number,
    numberOfTicks: number,
    startColor: string,
    endColor: string,
  ): RangeColorScale {
    const options = { numberOfTicks, startColor, endColor };
    return MeasureBasedColoring.getColorScale(min, max, false, options);
  },

  /** Notes the path of each data point at the first range that holds its value. */
  fillContexts2DomainInfo4MBC<Point extends object>(
    colors: RangeColorScale | null | undefined,
    points: readonly Point[],
    readValue?: (point: Point) => unknown,
    readPath?: (point: Point) => unknown,
  ): void {
    const set = colors && { domain: colors.domain(), domainInfo: colors.domainInfo };
    QuantizeScaleUtil.fillContexts2DomainInfo4MBC(set, points, readValue, readPath);
  },
};

export default MeasureBasedColoring;
