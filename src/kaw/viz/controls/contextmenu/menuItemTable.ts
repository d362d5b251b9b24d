/*
 * Decides which menu entries suit a chart type and finds their texts. Callers ask supports with an
 * entry's name or textOf with its key; both end at ENTRIES, whose keys are the names in capitals.
 * Most tests first reduce the type to its basic kind and compare that with the lists above the
 * table, so the lists don't name each variant. Whether the present data or the zone allow an entry
 * is left to the menu items.
 */
import ChartConst from '../common/constants/ChartConst.ts';
import LangManager from '../common/managers/LangManager.ts';
import ChartTypeUtil from '../common/utils/ChartTypeUtil.ts';
import InfoChartIds from '../common/utils/InfoChartIds.ts';

type Type = string | null | undefined;

interface MenuItemEntry {
  name: string;
  /** The key of its text, or one for each state. */
  text: string | Readonly<Record<string, string>>;
  tooltip?: string;
  supports(type: Type): boolean;
}

const GEO: readonly Type[] = [
  ChartConst.TYPE_GEO_BUBBLE,
  ChartConst.TYPE_GEO_CHOROPLETH,
  ChartConst.TYPE_GEO_PIE,
  ChartConst.TYPE_GEO_MAP,
];
/** They have no legend: their data points tell what they are. */
const WITHOUT_LEGEND: readonly Type[] = [
  ChartConst.TYPE_NETWORK,
  ChartConst.TYPE_TREE,
  ChartConst.TYPE_NUMBER,
];
const WITHOUT_LABELS: readonly Type[] = [
  ...WITHOUT_LEGEND,
  ChartConst.TYPE_BOXPLOT,
  ChartConst.TYPE_TAG_CLOUD,
  ChartConst.TYPE_SCATTER_MATRIX,
  ChartConst.TYPE_3D_COLUMN,
  ChartConst.TYPE_3D_BAR,
];
const WITH_SHARES: readonly Type[] = [
  ChartConst.TYPE_PIE,
  ChartConst.TYPE_DONUT,
  ChartConst.TYPE_PIE_WITH_DEPTH,
  ChartConst.TYPE_TREEMAP,
];

/** What the variants of a chart have in common. */
const kindOf = (type: Type): Type => {
  // An info chart's id is translated to the matching chart type first, and any other type passes
  // through unchanged. The lists can then be compared with one form for both.
  const single = ChartTypeUtil.toSingleChartType(InfoChartIds.getVizType(type) ?? type);
  return ChartTypeUtil.getVizType(single);
};
const isChart = (type: Type) =>
  !!type && !ChartTypeUtil.isTable(type) && !ChartTypeUtil.isGeo(type);
/**
 * Makes a test that refuses the listed kinds. A missing type, a table or a geo chart fails in
 * isChart already, before its kind is looked up.
 */
const isNone = (types: readonly Type[]) => (type: Type) =>
  isChart(type) && !types.includes(kindOf(type));

/** By name in capitals: what the entries of the menu are called, and for which charts they serve. */
const ENTRIES = {
  DIRECTION: {
    name: 'direction',
    text: {
      horizontal: 'VIZ_CONTEXTMENU_TO_VERTICAL',
      vertical: 'VIZ_CONTEXTMENU_TO_HORIZONTAL',
    },
    // Any direction found will do, since the entry offers the switch to the other one.
    supports: (type) => !!ChartTypeUtil.getDirection(InfoChartIds.getVizType(type) ?? type),
  },
  STACKING: {
    name: 'stacking',
    text: { normal: 'VIZ_CONTEXTMENU_TO_FULL', full: 'VIZ_CONTEXTMENU_TO_NORMAL' },
    supports: (type) => !!ChartTypeUtil.getStacking(InfoChartIds.getVizType(type) ?? type),
  },
  TITLE: {
    name: 'title',
    text: 'VIZ_CONTEXTMENU_TITLE',
    supports: isNone([ChartConst.TYPE_NUMBER]),
  },
  LEGEND: { name: 'legend', text: 'VIZ_CONTEXTMENU_LEGEND', supports: isNone(WITHOUT_LEGEND) },
  MBCLEGEND: {
    name: 'mbclegend',
    text: 'VIZ_CONTEXTMENU_LEGEND_COLORS',
    supports: (type) => isNone(WITHOUT_LEGEND)(type) && !InfoChartIds.isInfoChart(type),
  },
  DATALABELS: {
    name: 'datalabels',
    text: 'VIZ_CONTEXTMENU_DATALABELS',
    supports: isNone(WITHOUT_LABELS),
  },
  NEGATIVE: {
    name: 'negative',
    text: 'VIZ_CONTEXTMENU_NEGATIVE',
    // Works the other way round from isNone: the kinds listed are the ones that get the entry.
    supports: (type) => WITH_SHARES.includes(kindOf(type)),
  },
  MND: {
    name: 'mnd',
    text: 'VIZ_CONTEXTMENU_MND',
    tooltip: 'VIZ_CONTEXTMENU_MND_TOOLTIP',
    supports: (type) => isChart(type) && !InfoChartIds.isInfoChart(type),
  },
  SETAXISSCALE: {
    name: 'setAxisScale',
    text: 'VIZ_CONTEXTMENU_AXIS_SCALE',
    supports: (type) => isChart(type) && !InfoChartIds.isInfoChart(type),
  },
  COMMENT: {
    name: 'comment',
    text: 'VIZ_CONTEXTMENU_COMMENT',
    supports: (type) => isNone(GEO)(type) && !InfoChartIds.isInfoChart(type),
  },
  CHARTEDITOR: { name: 'charteditor', text: 'VIZ_FRAME_CHART_EDITOR', supports: isChart },
} satisfies Record<string, MenuItemEntry>;

/**
 * The table is checked with satisfies rather than annotated, which keeps its exact keys for this
 * type.
 */
export type MenuItemKey = keyof typeof ENTRIES;

/**
 * Tests own keys, so a name that matches a member every object inherits is not taken for an entry.
 * In supports, "setAxisScale" arrives as SETAXISSCALE, and an unknown name gives undefined and so
 * false.
 */
const entryOf = (key: string): MenuItemEntry | undefined =>
  Object.hasOwn(ENTRIES, key) ? ENTRIES[key as MenuItemKey] : undefined;

const menuItemTable = {
  ...ENTRIES,

  getText: (key: string): string => LangManager.get(key),

  /** Whether an entry of this name is offered for charts of the type. */
  supports: (name: string, type: Type): boolean =>
    entryOf(name.toUpperCase())?.supports(type) ?? false,

  /** The text of an entry, for the present state where it has states. */
  textOf(key: MenuItemKey, state?: string): string {
    // The annotation widens the entry, so its texts can be looked up by any string. A text for a
    // state names the change on offer: "vertical" leads to the key VIZ_CONTEXTMENU_TO_HORIZONTAL.
    const { text }: MenuItemEntry = ENTRIES[key];
    return menuItemTable.getText(typeof text === 'string' ? text : (text[state ?? ''] ?? ''));
  },
};

export default menuItemTable;
