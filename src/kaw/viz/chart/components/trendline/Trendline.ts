import type Selection from '../../../framework/common/svg/Selection.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import SVG from '../../../framework/common/util/SVG.ts';
import type PropertyManager from '../../../framework/property/PropertyManager.ts';
import calcScale from '../../scales/calcScale.ts';
import type { ChartData, ValueItem } from '../../views/ChartData.ts';
import type { Point } from '../contracts.ts';
import type BasePlot from '../plots/BasePlot.ts';
import Parser from './Parser.ts';
import TrendSeries from './TrendSeries.ts';
import type { TrendLine, TrendLineSettings } from './types.ts';

type Lines = readonly (TrendLine | null)[];
type Domains = Partial<Record<'valueAxis' | 'valueAxis2', number[]>>;

const GROUP = 'v-trendline-group';
const { round } = NumberUtils;

/** The trend lines of a plot, and the room that they need on its axes. */
const Trendline = {
  Parser,

  /** None while rules replace the colours of the series, since no line could be told to its series. */
  settingsOf(plotArea: PropertyManager): TrendLineSettings | undefined {
    const isOverridden =
      plotArea.get('dataPointStyle') && plotArea.get('dataPointStyleMode') === 'override';
    return isOverridden ? undefined : plotArea.get<TrendLineSettings | undefined>('trendLine');
  },

  /** One entry for each line that the plot's settings ask for: null where it fails. */
  fit({ _properties: properties, _runtime: runtime }: BasePlot, data: ChartData): Lines {
    return Parser.basic(Trendline.settingsOf(properties), data, {
      invalidity: properties.get('dataPoint.invalidity'),
      timeLevel: runtime.statusManager().get<string[] | undefined>('timeLevels')?.[0],
      utc: Boolean(properties.origin.get('general.showAsUTC')),
    });
  },

  /** Draws the lines into their group, which replaces an earlier one and goes before the child of the class `next`. */
  draw(
    plot: BasePlot,
    parent: Selection | null | undefined,
    next: string,
    endsOf: (line: TrendLine, data: ChartData) => Point[],
  ): void {
    const { _data: data, _properties: properties, _effectManager: effects } = plot;
    const lines = data ? Trendline.fit(plot, data) : [];

    parent?.child(GROUP)?.remove();
    if (!data || !parent || !lines.some(Boolean)) {
      return;
    }
    const settings = Trendline.settingsOf(properties);
    const looks = Parser.color(settings, data, properties.get('seriesStyle'), effects);
    const group = parent.insert('g', parent.child(next), {
      class: GROUP,
      'pointer-events': 'none',
    });

    for (const [index, line] of lines.entries()) {
      if (line) {
        const d = SVG.outputPath(endsOf(line, data).map(({ x, y }) => [round(x), round(y)]));
        group.append('path', { fill: 'none', d, ...looks[index]?.style });
      }
    }
  },

  /** The lowest and the highest value of the lines, for each axis that has any. */
  valueDomains(lines: Lines): Domains {
    const domains: Domains = {};

    for (const { series, raw, fx } of lines.filter((line) => line !== null)) {
      const axis = TrendSeries.seriesAxisId(series);
      domains[axis] = spanOf(domains[axis] ?? [], [fx(raw[0].x), fx(raw[raw.length - 1].x)]);
    }
    return domains;
  },

  /** New items for the value feeds whose domains do not hold their lines; null where all do. */
  updateValueScale(
    lines: Lines,
    ranges: Record<string, number[]>,
    data: ChartData,
    isLineChart: boolean,
  ): Record<string, ValueItem> | null {
    const domains = Trendline.valueDomains(lines);
    let items: Record<string, ValueItem> | null = null;

    for (const axis of ['valueAxis', 'valueAxis2'] as const) {
      const [item, needed] = [data[axis], domains[axis]];
      const [low, high] = item?.scale.getDomain() ?? [];

      if (item && needed && (needed[0] < low || needed[1] > high)) {
        const domain = spanOf([low, high], needed);
        const widened = calcScale(item.scale, ranges[axis], { isLineChart, domain });

        widened.scale.setRange(item.scale.getRange());
        items = Object.assign(items ?? {}, { [axis]: { ...item, ...widened } });
      }
    }
    return items;
  },

  /** Moves the upper end, in place, to the time of the latest forecast. */
  expandTimeAxisDomain(domain: number[], lines: Lines): void {
    const ends = lines.map((line) => (line?.forecast ? line.raw[line.raw.length - 1].x : 0));
    const latest = Math.max(0, ...ends);

    if (domain.length > 1 && latest > 0) {
      domain[1] = latest;
    }
  },

  /** Appends an empty category for each period of the longest forecast. */
  expandCategoryDomain(domain: unknown[], lines: Lines): void {
    const [first] = domain;
    const periods = Math.max(0, ...lines.map((line) => line?.forecast ?? 0));

    for (let period = 0; period < periods; period++) {
      domain.push(Array.isArray(first) ? first.map(() => '') : ['']);
    }
  },
};

function spanOf(some: readonly number[], more: readonly number[]): number[] {
  return [Math.min(...some, ...more), Math.max(...some, ...more)];
}

export default Trendline;
