/*
 * Turns the cells of a measure into a colour scale by ranges. The constructor finds the least and
 * greatest value, has a scale built from them, and passes its domain and colours to a second one,
 * which answers colour lookups. The check of legend items needs neither, as each item carries its
 * own bounds.
 */
import QuantizeScale from '../../../chart/scales/QuantizeScale.ts';
import type { ValueCell } from '../../data/types.ts';
import MeasureBasedColoring, { type RangeColorScale } from '../../util/MeasureBasedColoring.ts';
import NumberUtils from '../../util/NumberUtils.ts';
import constants from '../legend/constants.ts';
import type { LegendLabel } from '../legend/types.ts';

/** How a plot wants its ranges. */
export interface RangeProperties {
  startColor?: string;
  endColor?: string;
  colorPalette?: readonly string[] | null;
  /** Of what has no value. */
  emptycolor?: string | null;
  colornumber?: number | null;
  legendValues?: readonly unknown[] | null;
}

/** Colours values by the ranges in which they lie. */
export class RangeColors {
  /** For the legend. Each range knows its data points. */
  readonly scale: RangeColorScale;
  private readonly _colors: QuantizeScale;

  constructor(cells: readonly ValueCell[], properties: RangeProperties) {
    const { startColor, endColor, colorPalette, emptycolor, colornumber, legendValues } =
      properties;
    // Cells without a value drop out, so a list shorter than the cells tells the scale below that
    // some are empty.
    const values = cells.flatMap(({ val }) => (NumberUtils.isNoValue(val) ? [] : val!));
    // Without any values the start values remain, and min is then greater than max.
    const min = values.reduce((a, b) => Math.min(a, b), Number.MAX_VALUE);
    const max = values.reduce((a, b) => Math.max(a, b), -Number.MAX_VALUE);

    this.scale = MeasureBasedColoring.getColorScale(min, max, values.length < cells.length, {
      ...{ startColor, endColor, colorPalette, legendValues },
      nullColor: emptycolor,
      numberOfTicks: colornumber,
    });
    MeasureBasedColoring.fillContexts2DomainInfo4MBC(this.scale, cells);

    const domain = this.scale.domain();
    const range = domain.map(this.scale);
    // An empty last entry of the domain stands for no value, so the last colour is its colour.
    const nullColor = domain.at(-1)?.length === 0 ? range.at(-1)! : null;
    this._colors = new QuantizeScale({
      domain,
      range,
      domainInfo: this.scale.domainInfo,
      nullColor,
    });
  }

  /** Whether an item of the legend stands for the value too. */
  static covers({ val, ctx }: LegendLabel, value: unknown): boolean {
    const isEmpty = NumberUtils.isNoValue(value);
    // If either side is empty both must be, and the bounds are not read.
    if (val === constants.NO_VALUE || isEmpty) {
      return val === constants.NO_VALUE && isEmpty;
    }
    const { startValue, endValue, isLeftOpen, isRightOpen } = ctx.ranges!;
    const number = value as number;

    // From 10 to 20 with only isLeftOpen set, 10 is out, but 15 and 20 are in.
    return (
      (number > startValue! && number < endValue!) ||
      (number === startValue && !isLeftOpen) ||
      (number === endValue && !isRightOpen)
    );
  }

  colorOf(value: number | null): string {
    return this._colors.scale(value);
  }
}

export default RangeColors;
