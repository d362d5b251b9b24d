/*
 * Offers two lookup tables by chart type id: one tells which chart draws a type, in which
 * direction and stacking, the other what a picker shows for it. `withTwins` builds both from the
 * literal rows below on the first call, and the module keeps them for later calls. A classic type
 * and its info twin share one entry object, so a change to an entry would show under both ids.
 */
import LangManager from '../managers/LangManager.ts';
import chartManifest from './chartManifest.ts';
import InfoChartIds from './InfoChartIds.ts';

/** A chart type as a variant of the chart that draws it. */
export interface VariantEntry {
  /**
   * May differ from the type that is looked up: 'viz/100_stacked_bar' is drawn by
   * 'viz/stacked_bar' with the stacking 'full'.
   */
  vizType: string;
  /**
   * Left out, and not set to undefined, where the row names none. The same goes for the stacking.
   */
  vizDirection?: string;
  vizStacking?: string;
}

/** What pickers show of a chart type. */
export interface TypeObject {
  /**
   * The classic id, even when the entry was found under the id of the info twin.
   */
  id: string;
  caption: string;
  icon: string;
  whiteIcon: string;
  greyIcon: string;
}

/**
 * A row that names a stacking but no direction needs undefined in third place to keep the
 * positions.
 */
type Variant = [type: string, vizType: string, vizDirection?: string, vizStacking?: string];

/** Whoever looks for a variant takes the first that fits. */
const VARIANTS: readonly Variant[] = [
  ['viz/stacked_bar', 'viz/stacked_bar', undefined, 'normal'],
  ['viz/100_stacked_bar', 'viz/stacked_bar', undefined, 'full'],
  ['viz/stacked_column', 'viz/stacked_column', undefined, 'normal'],
  ['viz/100_stacked_column', 'viz/stacked_column', undefined, 'full'],
  ['viz/3d_bar', 'viz/3d_column', 'horizontal'],
  ['viz/3d_column', 'viz/3d_column', 'vertical'],
  ['viz/horizontal_line', 'viz/line', 'horizontal'],
  ['viz/line', 'viz/line', 'vertical'],
  ['viz/horizontal_area', 'viz/area', 'horizontal', 'normal'],
  ['viz/100_horizontal_area', 'viz/area', 'horizontal', 'full'],
  ['viz/area', 'viz/area', 'vertical', 'normal'],
  ['viz/100_area', 'viz/area', 'vertical', 'full'],
  ['viz/horizontal_combination', 'viz/combination', 'horizontal'],
  ['viz/combination', 'viz/combination', 'vertical'],
  ['viz/dual_horizontal_line', 'viz/dual_line', 'horizontal'],
  ['viz/dual_line', 'viz/dual_line', 'vertical'],
  ['viz/dual_horizontal_combination', 'viz/dual_combination', 'horizontal'],
  ['viz/dual_combination', 'viz/dual_combination', 'vertical'],
  ['viz/horizontal_boxplot', 'viz/boxplot', 'horizontal'],
  ['viz/boxplot', 'viz/boxplot', 'vertical'],
  ['viz/horizontal_waterfall', 'viz/waterfall', 'horizontal'],
  ['viz/waterfall', 'viz/waterfall', 'vertical'],
];

/** From each type that is offered to its icon. Direction and stacking are chosen on top of it. */
const ICONS: Readonly<Record<string, string>> = {
  'viz/bar': 'bar',
  'viz/column': 'column',
  'viz/stacked_bar': 'stacked-bar',
  'viz/stacked_column': 'stacked-column',
  'viz/dual_bar': 'dual-bar',
  'viz/dual_column': 'dual-column',
  'viz/3d_column': '3D-column',
  'viz/line': 'line',
  'viz/area': 'area',
  'viz/combination': 'combination',
  'viz/dual_line': 'dual-line',
  'viz/dual_combination': 'dual-combination',
  'viz/pie': 'pie',
  'viz/donut': 'donut',
  'viz/pie_with_depth': 'pie-with-depth',
  'viz/geobubble': 'geo-bubble',
  'viz/choropleth': 'geo-choropleth',
  'viz/geopie': 'geo-pie',
  'viz/geomap': 'geo-map',
  'viz/scatter': 'scatter',
  'viz/bubble': 'bubble',
  'viz/scatter_matrix': 'scatter-matrix',
  'viz/heatmap': 'heatmap',
  'viz/treemap': 'treemap',
  'viz/ext/table': 'table',
  'viz/ext/crosstab': 'crosstab',
  'viz/radar': 'radar',
  'viz/boxplot': 'boxplot',
  'viz/waterfall': 'waterfall',
  'viz/tagcloud': 'tag-cloud',
  'viz/tree': 'tree',
  'viz/network': 'network',
  'viz/ext/pa/funnel': 'funnel',
  'viz/ext/pa/pc': 'pc',
  'viz/number': 'number',
  'viz/ext/samplesbar': 'viz/ext/samplesbar',
  'viz/ext/flagbar': 'viz/ext/flagbar',
};

/**
 * Captions that come from the language texts. Types not listed here use the name in their
 * manifest.
 */
const CAPTION_KEYS: Readonly<Record<string, string>> = {
  'viz/ext/table': 'VIZ_COMMON_TABLE_TEXT',
  'viz/ext/crosstab': 'VIZ_COMMON_CROSSTAB_TEXT',
};

/**
 * Both stay undefined until their table is first asked for, so importing this module asks for no
 * manifest or text.
 */
let variants: Map<string, VariantEntry> | undefined;
let typeObjects: Map<string, TypeObject> | undefined;

/** Made when first asked for, since both engines must be able to tell of their charts by then. */
const chartTypeTables = {
  ZARN_TYPE_MAPPING: (): ReadonlyMap<string, VariantEntry> =>
    (variants ??= withTwins(VARIANTS, toVariantEntry)),

  // Captions are looked up during the first call and stay as they were then.
  VIZ_TYPE_MAPPING: (): ReadonlyMap<string, TypeObject> =>
    (typeObjects ??= withTwins(Object.entries(ICONS), toTypeObject)),
};

/** The table of all rows, in which the info twin of a type has the same entry. */
function withTwins<Row extends readonly [string, ...unknown[]], Entry>(
  rows: readonly Row[],
  toEntry: (row: Row) => Entry,
): Map<string, Entry> {
  // A map keeps the order of insertion, so going through it meets the rows in the order in which
  // they are written, which matters to those who take the first variant that fits.
  const table = new Map<string, Entry>();

  for (const row of rows) {
    // Made once for each row, before both ids are set, which is what lets the twins share it.
    const entry = toEntry(row);
    const twin = InfoChartIds.getInfoType(row[0]);
    table.set(row[0], entry);
    // A type without an info twin stands in the table under its own id alone.
    if (twin) {
      table.set(twin, entry);
    }
  }
  return table;
}

/**
 * Skips the first member, which serves as the key. `['viz/3d_bar', 'viz/3d_column', 'horizontal']`
 * gives `{ vizType: 'viz/3d_column', vizDirection: 'horizontal' }`.
 */
function toVariantEntry([, vizType, vizDirection, vizStacking]: Variant): VariantEntry {
  return {
    vizType,
    ...(vizDirection && { vizDirection }),
    ...(vizStacking && { vizStacking }),
  };
}

function toTypeObject([id, icon]: [string, string]): TypeObject {
  const key = CAPTION_KEYS[id];
  // The id itself is the last resort, for a type without a manifest or a name in it.
  const caption = key ? LangManager.get(key) : (chartManifest(id)?.name ?? id);
  // The other two icons are derived by suffix: 'bar' gives 'bar-white' and 'bar-grey'.
  return { id, caption, icon, whiteIcon: `${icon}-white`, greyIcon: `${icon}-grey` };
}

export default chartTypeTables;
