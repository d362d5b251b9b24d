/*
 * Decides which sections the property editor offers for a type of chart. Groups of sections are
 * declared once and combined for each type in ENTRIES, but the Section objects are made at the
 * first call of getAvailableSections and then kept in a table. Types that are not listed get the
 * default entry, a single section.
 */
import LangManager from '../../common/managers/LangManager.ts';
import Section, { type SectionViewClass } from './Section.ts';
import CategoryAxisTitleView from './views/CategoryAxisTitleView.ts';
import CategoryAxisView from './views/CategoryAxisView.ts';
import ChartAreaView from './views/ChartAreaView.ts';
import ChartTitleView from './views/ChartTitleView.ts';
import ColumnDataLabelView from './views/ColumnDataLabelView.ts';
import ColumnDataPointView from './views/ColumnDataPointView.ts';
import DonutDataLabelView from './views/DonutDataLabelView.ts';
import DonutDataPointView from './views/DonutDataPointView.ts';
import DonutPlotAreaView from './views/DonutPlotAreaView.ts';
import LegendView from './views/LegendView.ts';
import LineDataPointView from './views/LineDataPointView.ts';
import LineView from './views/LineView.ts';
import StackedColumnDataLabelView from './views/StackedColumnDataLabelView.ts';
import ValueAxisTitleView from './views/ValueAxisTitleView.ts';
import ValueAxisView from './views/ValueAxisView.ts';
import VizChartView from './views/VizChartView.ts';

/**
 * Making the sections is put off behind a function, so loading this module asks LangManager for no
 * texts.
 */
type Entry = () => Section[];

const DEFAULT = 'default';

/** The sections of a group, in their order. */
function group(
  index: number,
  sections: readonly (readonly [id: string, viewClass: SectionViewClass, text: string])[],
): Entry {
  // The position in the list becomes the itemIndex, so reordering the rows of a group reorders the
  // editor.
  return () =>
    sections.map(([id, viewClass, text], itemIndex) => {
      const caption = LangManager.get(`PROPERTY_EDITOR_SECTION_${text}`);
      return new Section(id, viewClass, caption, index, itemIndex);
    });
}

const chart = group(0, [
  [Section.CHART_AREA, ChartAreaView, 'CHART_AREA'],
  [Section.CHART_TITLE, ChartTitleView, 'CHART_TITLE'],
  [Section.LEGEND, LegendView, 'LEGEND'],
]);

const axes = group(1, [
  [Section.CATEGORY_AXIS, CategoryAxisView, 'CATEGORY_AXIS'],
  [Section.CATEGORY_AXIS_TITLE, CategoryAxisTitleView, 'CATEGORY_AXIS_TITLE'],
  [Section.VALUE_AXIS, ValueAxisView, 'VALUE_AXIS'],
  [Section.VALUE_AXIS_TITLE, ValueAxisTitleView, 'VALUE_AXIS_TITLE'],
]);

/**
 * Columns, lines and slices all have group index 2, as they take the same place in the order and
 * no chart type combines them.
 */
const columns = group(2, [
  [Section.PLOT_AREA, DonutPlotAreaView, 'PLOT_AREA'],
  [Section.COLUMN_DATA_POINT, ColumnDataPointView, 'COLUMNS'],
  [Section.COLUMN_DATA_LABEL, ColumnDataLabelView, 'DATA_LABELS'],
]);

/**
 * The plot area uses the same view class as in the other two groups, though under a different id
 * than for donuts.
 */
const lines = group(2, [
  [Section.PLOT_AREA, DonutPlotAreaView, 'PLOT_AREA'],
  [Section.LINE, LineView, 'LINES'],
  [Section.LINE_DATA_POINT, LineDataPointView, 'MARKERS'],
  [Section.LINE_DATA_LABEL, StackedColumnDataLabelView, 'DATA_LABELS'],
]);

const slices = group(2, [
  [Section.DONUT_PLOT_AREA, DonutPlotAreaView, 'PLOT_AREA'],
  [Section.DONUT_DATA_POINT, DonutDataPointView, 'SLICES'],
  [Section.DONUT_DATA_LABEL, DonutDataLabelView, 'DATA_LABELS'],
]);

/** Classic charts have one section for everything. */
const everything = group(0, [[Section.CHART_AREA, VizChartView, 'CHART']]);

/**
 * Donuts have no axes, so their group indexes go from 0 to 2. That is harmless, since just the
 * order and the changes of index count.
 */
const ENTRIES: Readonly<Record<string, readonly Entry[]>> = {
  'info/column': [chart, axes, columns],
  'info/bar': [chart, axes, columns],
  'info/line': [chart, axes, lines],
  'info/horizontal_line': [chart, axes, lines],
  'info/donut': [chart, slices],
  [DEFAULT]: [everything],
};

/**
 * The factor leaves room for ten items in a group: the last axis section ranks 1 * 10 + 3 = 13,
 * before the plot area with 20. An eleventh item in group 1 would also get 20 and tie with it.
 */
const rankOf = ({ groupIndex, itemIndex }: Section) => groupIndex * 10 + itemIndex;

/**
 * Filled once and never reset, so the captions stay in the language of the first call.
 */
let table: Map<string, Section[]> | undefined;

/** What can be edited of a chart, by its type. */
const VizPropertyZoneMap = {
  /** In the order in which they are offered. */
  getAvailableSections(key: string): Section[] | undefined {
    // The functions run anew for each type, so columns and bars get separate Section objects with
    // equal ids. Compare sections of different types by id and not by identity.
    table ??= new Map(
      Object.entries(ENTRIES).map(([type, entries]) => [type, entries.flatMap((make) => make())]),
    );
    const sections = table.get(key) ?? table.get(DEFAULT);
    // Sorting works in place, hence the copy, which also lets callers change the array without
    // touching the table. The Section objects in it are still shared between calls.
    return sections && [...sections].sort((a, b) => rankOf(a) - rankOf(b));
  },
};

export default VizPropertyZoneMap;
