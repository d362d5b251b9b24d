/** Reads what the chart control needs from a resolved section, its deprecated keys included. */
import merge from '../../../../base/util/merge.ts';
import cardLog from '../../util/cardLog.ts';
import type { AnalyticalSection, FeedSection, FieldSection } from './AnalyticalSection.ts';
import fontSizes from './fontSizes.ts';

/** The names that are no chart ids. An id, as "stacked_bar" or "dual_line", stands for itself. */
const CHART_TYPES = tableOf({
  Area: 'area',
  Bar: 'bar',
  Bubble: 'bubble',
  Bullet: 'bullet',
  Column: 'column',
  Combination: 'combination',
  Donut: 'donut',
  Heatmap: 'heatmap',
  Line: 'line',
  Pie: 'pie',
  Radar: 'radar',
  Scatter: 'scatter',
  StackedBar: 'stacked_bar',
  StackedColumn: 'stacked_column',
  Treemap: 'treemap',
  Waterfall: 'waterfall',
});
const TITLE_ALIGNMENTS = tableOf({ Left: 'left', Center: 'center', Right: 'right' });
const LEGEND_POSITIONS = tableOf({ Top: 'top', Bottom: 'bottom', Left: 'left', Right: 'right' });
/**
 * Only these two names are known here. Any other alignment gives undefined, as do names missing
 * from the tables above.
 */
const LEGEND_ALIGNMENTS = tableOf({ TopLeft: 'topLeft', Center: 'center' });

const chartSettings = {
  vizType({ chartType }: AnalyticalSection): string {
    // A type that the table lacks passes unchanged, so "Donut" becomes "donut" while "dual_line"
    // stays "dual_line".
    return CHART_TYPES.get(chartType) ?? String(chartType);
  },

  nameOf({ name, label }: FieldSection): string {
    // An empty `name` counts as none, so `label` takes its place too.
    return name || label || '';
  },

  vizProperties(section: AnalyticalSection): Record<string, unknown> {
    const { actions, popover, actionableArea, chartProperties } = section;
    const isOfPoints = actionableArea === 'Chart';
    // Two things must come together: something to fire or open, and points that may be pressed.
    // Actions alone, without "Chart" as the area or an active popover, leave the chart
    // noninteractive.
    const isInteractive = !!(actions || popover) && (isOfPoints || !!popover?.active);
    const defaults = {
      title: { style: { fontWeight: 'normal' }, layout: { respectPlotPosition: false } },
      legend: {},
      legendGroup: { layout: {} },
      plotArea: { window: { start: 'firstDataPoint', end: 'lastDataPoint' } },
      categoryAxis: { title: {} },
      valueAxis: { title: {} },
      interaction: {
        noninteractiveMode: !isInteractive,
        enableKeyboard: isInteractive,
        answersEachPress: isOfPoints && !!actions?.length,
      },
    };
    // The defaults are built anew for each call, so that nothing merged into them can reach
    // another card. The section's own `chartProperties` come last, after the trees of the
    // deprecated keys.
    return fontSizes.toPixels(merge(defaults, ...readDeprecated(section), chartProperties));
  },

  /** Throws for a section that has none. */
  feeds(section: AnalyticalSection): FeedSection[] {
    const { feeds, measureAxis, dimensionAxis, measures = [], dimensions = [] } = section;

    // One of the two keys is enough, and `feeds` is then ignored even if present. The feed of the
    // other key has an undefined `uid`.
    if (measureAxis || dimensionAxis) {
      cardLog.warning(
        '"kaw.card".content.measureAxis and "kaw.card".content.dimensionAxis are deprecated. Use "kaw.card".content.feeds instead',
      );
      // With `measureAxis` "valueAxis" and one measure labelled "Sales", the first feed is { uid:
      // "valueAxis", type: "Measure", values: ["Sales"] }.
      return [
        { uid: measureAxis, type: 'Measure', values: measures.map(chartSettings.nameOf) },
        { uid: dimensionAxis, type: 'Dimension', values: dimensions.map(chartSettings.nameOf) },
      ];
    }
    // An empty list passes. Only a value that is no list throws.
    if (!Array.isArray(feeds)) {
      throw new Error('"kaw.card".content.feeds is mandatory property.');
    }
    return feeds;
  },
};

export default chartSettings;

/**
 * A map finds no inherited names such as "constructor", and can be asked for undefined.
 */
function tableOf(entries: Record<string, string>): Map<unknown, string> {
  return new Map(Object.entries(entries));
}

function readDeprecated({ title, legend, plotArea }: AnalyticalSection): object[] {
  // The keys must be those of the section, since the warning below names them.
  const trees = {
    title: title && {
      title: {
        text: title.text,
        visible: title.visible,
        alignment: TITLE_ALIGNMENTS.get(title.alignment),
      },
    },
    legend: legend && {
      legend: { visible: legend.visible },
      legendGroup: {
        layout: {
          position: LEGEND_POSITIONS.get(legend.position),
          alignment: LEGEND_ALIGNMENTS.get(legend.alignment),
        },
      },
    },
    plotArea: plotArea && {
      plotArea: { dataLabel: plotArea.dataLabel },
      categoryAxis: { title: { visible: plotArea.categoryAxisText?.visible } },
      valueAxis: { title: { visible: plotArea.valueAxisText?.visible } },
    },
  };

  return Object.entries(trees).flatMap(([key, tree]) => {
    if (tree) {
      cardLog.warning(
        `"kaw.card".content.${key} is deprecated. Use "kaw.card".content.chartProperties instead`,
      );
    }
    // The empty list makes `flatMap` drop an absent key, so a section with only `title` and
    // `plotArea` yields two trees.
    return tree ?? [];
  });
}
