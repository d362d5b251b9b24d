import ColorUtils from '../../framework/common/util/ColorUtils.ts';
import Constants from '../../framework/common/util/Constants.ts';
import NameColorUtils from '../../framework/common/util/NameColorUtils.ts';
import NumberUtils from '../../framework/common/util/NumberUtils.ts';
import TypeUtils from '../../framework/common/util/TypeUtils.ts';
import type PropertyManager from '../../framework/property/PropertyManager.ts';
import type { IntervalInfo, QuantizeColorSet, ValueInterval } from './QuantizeScale.ts';

export interface QuantizeSettings {
  numOfSegments?: number | null;
  /** Given together, these two go before the palette. */
  startColor?: string | null;
  endColor?: string | null;
  palette?: readonly string[] | null;
  nullColor?: string | null;
  /** The boundaries, where they are not to be computed. */
  legendValues?: readonly unknown[] | null;
}

interface ContextPoint {
  val?: unknown;
  ctx?: { path?: unknown };
}

const { PALETTE, NULL_COLOR, SEGMENTS } = Constants.COLOR.QUANTIZE;
const MAX_SEGMENTS = 100;

/** Cuts the span of a measure into ranges, and colours them. */
const QuantizeScaleUtil = {
  /** What the chart's template and its user say of the scale. */
  readSettings(settings: PropertyManager, name: string): QuantizeSettings {
    if (!settings.getDefault(name)) {
      settings.add(name, { serializable: true, defaultValue: { feed: name, type: 'quantize' } });
    }
    return {
      ...settings.get<QuantizeSettings | undefined>(name, 'templateValue', true),
      ...settings.get<QuantizeSettings | undefined>(name),
    };
  },

  /** Of marks that no measure colours. */
  getMiddleColor(settings: QuantizeSettings): string {
    const { range } = QuantizeScaleUtil.getColorScale(0, 1, false, settings);
    return range[range.length >> 1];
  },

  /** Every right end but the last is open, and the outer ranges reach as far as the data. */
  getColorScale(
    min: number | undefined,
    max: number | undefined,
    hasNoValue: boolean,
    settings: QuantizeSettings = {},
  ): Required<QuantizeColorSet> {
    const bounds = min === undefined || max === undefined ? [] : boundsOf(min, max, settings);
    const last = bounds.length - 2;
    const pairs = (below: number, above: number) =>
      bounds
        .slice(1)
        .map((end, index): [number, number] => [
          index === 0 && min! < bounds[0] ? below : bounds[index],
          index === last && max! > end ? above : end,
        ]);

    const nullColor = NameColorUtils.convertColor(settings.nullColor || NULL_COLOR);
    const domain: ValueInterval[] = pairs(min!, max!);
    const range = colorsOf(domain.length, settings);
    if (hasNoValue) {
      domain.push([]);
      range.push(nullColor);
    }
    return {
      domain,
      domainInfo: domain.map((_, index) => ({ isLeftOpen: false, isRightOpen: index < last })),
      range,
      nullColor,
      legendValues: pairs(-Number.MAX_VALUE, Number.MAX_VALUE),
    };
  },

  getScale(min: number, max: number, numOfSegments: number, startColor: string, endColor: string) {
    const settings = { numOfSegments, startColor, endColor };
    return QuantizeScaleUtil.getColorScale(min, max, false, settings);
  },

  /** Files the path of each point with the first range that holds its value. */
  fillContexts2DomainInfo4MBC<Point extends ContextPoint>(
    set: QuantizeColorSet | null | undefined,
    points: readonly Point[],
    readValue = (point: Point): unknown => point.val,
    readPath = (point: Point): unknown => point.ctx?.path,
  ): void {
    const { domain = [], domainInfo = [] } = set ?? {};

    for (const point of points) {
      const value = readValue(point);
      const info = domainInfo.find((own, index) => holds(domain[index], own, value));
      if (info) {
        (info.dpPaths ??= []).push(readPath(point));
      }
    }
  },

  /** Whether they begin with enough strictly ascending numbers to bound that many ranges. */
  isLegendValuesValid(values: readonly unknown[] | null | undefined, count?: number): boolean {
    if (!values || !count || values.length <= count) {
      return false;
    }
    return values
      .slice(0, count + 1)
      .every(
        (value, index) =>
          TypeUtils.isNumeric(value) && !(Number(value) >= Number(values[index + 1])),
      );
  },
};

function boundsOf(min: number, max: number, settings: QuantizeSettings): number[] {
  const wanted = Math.floor(Number(settings.numOfSegments));
  const count = wanted >= 1 ? Math.min(wanted, MAX_SEGMENTS) : SEGMENTS;

  if (QuantizeScaleUtil.isLegendValuesValid(settings.legendValues, count)) {
    return settings.legendValues!.slice(0, count + 1).map(Number);
  }
  return min < max ? equalBounds(min, max, count) : [min, max];
}

/** Start and step are rounded outwards: to the step's first digit where little is wasted, else its second. */
function equalBounds(min: number, max: number, count: number): number[] {
  const clean = (value: number) => Number(value.toPrecision(15));
  const exact = (max - min) / count;
  const [coarse, fine] = [0, 1].map((digit) => {
    const unit = 10 ** (Math.floor(Math.log10(exact)) - digit);
    const start = Math.floor(clean(min / unit));
    const step = Math.ceil((clean(max / unit) - start) / count);
    return Array.from({ length: count + 1 }, (_, index) => clean((start + index * step) * unit));
  });

  return coarse[count] - coarse[0] - (max - min) < exact ? coarse : fine;
}

/** A palette that is too short is stretched by mixing its neighbours. */
function colorsOf(count: number, { startColor, endColor, palette }: QuantizeSettings): string[] {
  const given = startColor && endColor ? [startColor, endColor] : palette;
  const stops = (given?.length ? given : PALETTE).map((stop) => NameColorUtils.convertColor(stop));

  if (count <= stops.length) {
    return stops.slice(0, count);
  }
  return Array.from({ length: count }, (_, index) => {
    const at = (index * (stops.length - 1)) / (count - 1);
    const from = Math.floor(at);
    return at === from
      ? stops[from]
      : ColorUtils.getMixedColor(stops[from + 1], stops[from], at - from);
  });
}

function holds([start, end]: ValueInterval, info: IntervalInfo, value: unknown): boolean {
  if (start === undefined || end === undefined || NumberUtils.isNoValue(value)) {
    return start === undefined && NumberUtils.isNoValue(value);
  }
  const number = Number(value);
  return (
    (number > Math.min(start, end) && number < Math.max(start, end)) ||
    (number === start && !info.isLeftOpen) ||
    (number === end && !info.isRightOpen)
  );
}

export default QuantizeScaleUtil;
