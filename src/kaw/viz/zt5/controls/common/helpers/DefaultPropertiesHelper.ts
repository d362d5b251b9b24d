/** The properties that the chart control gives each chart type, apart from the colours of the theme. */
import type { PropertyTree } from '../../../../framework/core/options.ts';

const shownTitle = { title: { visible: true } };
const hiddenTitle = { title: { visible: false } };
const shownLine = { axisLine: { visible: true } };

/** Only the titles say which value runs along which axis. */
const twoValues = { valueAxis: shownTitle, valueAxis2: shownTitle };
/** A round plot has room to spare beside it, and none below. */
const round = { legendGroup: { layout: { position: 'right' } } };
const slices = { dataLabel: { visible: true }, dataPoint: { stroke: { visible: true } } };
/** An axis without any format setting would write its numbers as a script does. */
const localNumbers = { label: { unitFormatType: 'FinancialUnits' } };
const shortNumbers = { label: { formatString: 'u' } };

const DefaultPropertiesHelper = {
  /** For every chart type. */
  GENERAL_PROPS: {
    title: { alignment: 'left', style: { fontSize: '14px' } },
    legend: hiddenTitle,
  } as PropertyTree,

  /** By the chart type's name without "info/". */
  SPECIFIC_PROPS: {
    scatter: twoValues,
    bubble: twoValues,
    time_bubble: twoValues,
    // its colours show another measure than its sizes
    treemap: { legend: shownTitle },
    radar: { legendGroup: { layout: { position: 'auto' } } },
    pie: { ...round, plotArea: slices },
    // a ring that is wide enough for its labels
    donut: { ...round, plotArea: { ...slices, innerRadiusRatio: 0.5 } },
  } as Record<string, PropertyTree>,

  /** The look of cards, which have little room and a header that says what is shown. */
  DEFAULT_NORVA_PROPS: {
    ...hiddenTitle,
    categoryAxis: { ...hiddenTitle, axisTick: { visible: false } },
    categoryAxis2: { ...hiddenTitle, axisTick: { visible: false } },
    timeAxis: hiddenTitle,
    valueAxis: { ...hiddenTitle, ...localNumbers },
    valueAxis2: { ...hiddenTitle, ...localNumbers },
    // details are left to a popover or a tooltip control
    interaction: { behaviorType: 'noHoverBehavior' },
  } as PropertyTree,

  /** Coloured lines tell two value axes apart; on a small card, titles would displace their labels. */
  NORVA_DUAL_PROPS: { valueAxis: shownLine, valueAxis2: shownLine } as PropertyTree,

  /** They lie over those of the theme. */
  getExtraProp(applicationSet: string): PropertyTree {
    return applicationSet === 'norva' ? { plotArea: { drawingEffect: 'normal' } } : {};
  },

  /** Outside of cards, large values on an axis are shortened. Shares keep their own format. */
  applyDefaultFormatString(tree: PropertyTree, chartId: string): PropertyTree {
    return chartId.includes('100_')
      ? tree
      : Object.assign(tree, { valueAxis: shortNumbers, valueAxis2: shortNumbers });
  },
};

export default DefaultPropertiesHelper;
