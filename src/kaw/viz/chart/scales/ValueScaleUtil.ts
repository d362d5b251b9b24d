/** What axes, gridlines and plot areas do with value scales: create them, widen them, list their ticks. */
import NumberUtils from '../../framework/common/util/NumberUtils.ts';
import LinearTicks from './LinearTicks.ts';
import perfectTimeTicks from './perfectTimeTicks.ts';
import ScalesFactory from './ScalesFactory.ts';
import type { Extent } from './ScaleTypeHandler.ts';
import ValueDomains from './ValueDomains.ts';
import { ValueScale, type ValueScaleOption } from './ValueScale.ts';

export interface ValueScaleSettings extends ValueScaleOption {
  /** Each fixes its end when it converts to a number, as null does. */
  min?: unknown;
  max?: unknown;
  /** The extent of the data. */
  minMax?: Extent;
  /** An extent of 0 to 0 stays so. */
  allowZeroMinMax?: boolean;
}

type LabelBox = { width: number; height: number } | null | undefined;

const defaultTickHint = 7;

const ValueScaleUtil = {
  /** A scale over the data or the fixed ends, with the range 0 to 1. */
  generateValueScale(
    data: { maximizedDomain?: readonly number[] | null },
    settings?: ValueScaleSettings | null,
  ): ValueScale {
    const { allowZeroMinMax, ...option } = settings ?? {};
    const extent = [option.minMax?.min ?? 0, option.minMax?.max ?? 0];
    const wishes = [Number(option.min), Number(option.max)];
    let fixed = wishes.map(Number.isFinite);
    let domain = extent.map((end, index) => (fixed[index] ? wishes[index] : end));

    if (fixed[0] && domain[0] >= domain[1]) {
      fixed = [false, false];
      domain = [...extent];
    }
    if (!fixed.includes(true) && domain[0] === 0 && domain[1] === 0 && !allowZeroMinMax) {
      domain[1] = 1;
    }

    const Scale = ScalesFactory.getScale(option.type, 'value') ?? ValueScale;
    const { maximizedDomain } = data;
    return new Scale(domain, [0, 1], fixed, { ...option, maximizedDomain }).setAutoDomain(extent);
  },

  /** Widens [lowest, highest] to the sums of each innermost list, each sign apart. */
  getStackedArrayValues(values: unknown, extent: number[]): void {
    if (Array.isArray(values)) {
      const own = [0, 0];
      for (const value of values) {
        ValueScaleUtil.getStackedArrayValues(value, own);
      }
      extent[0] = Math.min(extent[0], own[0]);
      extent[1] = Math.max(extent[1], own[1]);
    } else if (!NumberUtils.isNoValue(values)) {
      extent[Number(values) < 0 ? 0 : 1] += Number(values);
    }
  },

  /** In the mode "layout", writes the stacked extent of the named feeds, or of all, into `range`. */
  prepareValueScaleData(
    data: { values: Record<string, unknown>; range?: Record<string, number[]> },
    mode: string,
    feeds?: readonly string[],
  ): void {
    if (mode !== 'layout') {
      return;
    }
    data.range = {};
    for (const [feed, values] of Object.entries(data.values)) {
      if (!feeds?.length || feeds.includes(feed)) {
        ValueScaleUtil.getStackedArrayValues(values, (data.range[feed] = [0, 0]));
      }
    }
  },

  /** The round values for the scale's tick hint and both ends of its domain, ascending. */
  getTicks(scale: ValueScale): number[] {
    const round = LinearTicks.rounderOf(scale.getDomain());
    const ticks = scale.ticks(scale.getTickHint() || defaultTickHint);
    const [low, high] = LinearTicks.extentOf(scale.getDomain());
    return ticks.length > 0 ? [...new Set([low, ...ticks, high].map(round))] : [];
  },

  getTicksPosition(ticks: readonly number[], scale: ValueScale): number[] {
    return ticks.map((tick) => scale.scale(tick));
  },

  /** Widens the free ends of the domain to ticks, and answers the tick hint. */
  perfectTicks(scale: ValueScale, tickCount?: number): number {
    return ValueDomains.nice(scale, tickCount);
  },

  /** Widens the free ends of a domain of times to whole calendar units. */
  perfectTimeTicks(scale: ValueScale): void {
    perfectTimeTicks(scale, ValueScaleUtil.correctNoValueDomain(scale.getDomain()));
  },

  /** Lets the zero lines of two axes meet, unless one of them has a fixed end. */
  syncTicks(a: ValueScale, b: ValueScale): void {
    if (!a.isFixed() && !b.isFixed()) {
      ValueDomains.sync(a, b);
    }
  },

  correctNoValueDomain([min, max]: readonly unknown[]): [number, number] {
    const start = NumberUtils.isNoValue(min) ? 0 : Number(min);
    return [start, NumberUtils.isNoValue(max) ? start + 1 : Number(max)];
  },

  /**
   * The domain, widened to zero and then so far that the labels of its ends fit within the axis.
   * Labels never get more than half of the axis.
   */
  extendDomainForDataLabel(
    domain: readonly number[],
    range: readonly number[],
    [negativeBox, positiveBox]: readonly LabelBox[],
    isHorizontal: boolean,
  ): [number, number] {
    const [low, high] = [Math.min(domain[0], 0), Math.max(domain[1], 0)];
    const side = isHorizontal ? 'width' : 'height';
    const below = low < 0 ? (negativeBox?.[side] ?? 0) : 0;
    const above = high > 0 ? (positiveBox?.[side] ?? 0) : 0;
    const labels = below + above;
    if (labels === 0) {
      return [low, high];
    }

    const valuePerPixel = (high - low) / Math.max(range[1] - labels, labels);
    return [low - below * valuePerPixel, high + above * valuePerPixel];
  },
};

export default ValueScaleUtil;
