/*
 * Splits data into a grid of charts and heads its rows and columns with axes. `makeAround` creates
 * those axes, `splitData` works out the places and feeds the headers, `placeCells` shares out the
 * room, and `drawAround` draws the headers. `_places` and `_cells` run in parallel, so the same
 * index finds a chart and its place. A single row without headers may get shared scales beside the
 * grid, if that costs no labels. Ranges that charts have in common are gathered by name until new
 * data or options clear them.
 */
import Geometry from '../../../ui/dom/Geometry.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import SVG from '../../framework/common/util/SVG.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import CellDataHandler from '../data/handler/CellDataHandler.ts';
import MultiAxesDataAdapter from '../data/MultiAxesDataAdapter.ts';
import type { LabelColumn, SelectionContext } from '../data/types.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import Constants from '../util/Constants.ts';
import ignite from '../util/ignite.ts';
import type { AxisModule } from './axis/contract.ts';
import CellContainer from './cells/CellContainer.ts';
import CellGrid from './cells/CellGrid.ts';
import SharedScales from './cells/SharedScales.ts';
import type { ContainerModule, Module } from './contract.ts';
import BoundUtil from './util/BoundUtil.ts';
import cornersOf from './util/cornersOf.ts';
import createDimensionalInfoHandler, {
  type ContextGrid,
  type HeaderData,
} from './util/DimensionalInfoHandler.ts';
import type { PropertyZone } from './util/propertyZone.ts';
import arrangeAxes from './xy/arrangeAxes.ts';
import joinAxes from './xy/joinAxes.ts';
import type { AxisName, XYModules } from './xy/modules.ts';

/** How far the values of several plots reach. */
export interface SharedRange {
  min: number;
  max: number;
  hasNoValue?: boolean;
  distinctValuesObj?: Record<string, unknown>;
}

/**
 * The slot of one chart, and the context that picks its data.
 */
interface Place {
  row: number;
  column: number;
  context: SelectionContext;
}

const ABOVE = ['xAxis', 'xAxis2'] as const;
const BESIDE = ['yAxis', 'yAxis2'] as const;
const SMALL_PADDING = 2;
/** Between the last number of a chart and the first of the next, which would read as one. */
const NUMBERS_APART = 8;

/** The main area of a trellis: a chart for each member of some dimensions, which head rows and columns. */
export class TableContainer extends CellContainer {
  private _axes: { [Name in AxisName]?: AxisModule } = {};
  private readonly _axisGroups: Record<string, NodeSelection> = {};
  private readonly _grid = new CellGrid();
  /** Where the charts are, column by column. */
  private _places: Place[] = [];
  private _handler: CellDataHandler | null = null;
  /**
   * By name, the union of all that has been reported since the last clearing.
   */
  private readonly _ranges = new Map<string, SharedRange>();
  private _scales: SharedScales | null = null;

  override modules(): Record<string, Module | Module[]> {
    const cells = super.modules();
    return { ...this._axes, ...cells };
  }

  /** For each name there is an operation that widens a range, and reads it without an argument. */
  override properties(values?: PropertyTree): unknown {
    // Read before the inherited call, which may change it.
    const before = this._own.numberOfDimensionsInColumn;
    const result = super.properties(values);

    if (values) {
      // What was gathered under the former options must not widen the ranges under the new ones.
      this._ranges.clear();
      this._shareRanges();
      for (const [name, axis] of Object.entries(this._axes)) {
        axis.properties(this._propertiesOf(name, false));
      }
      // This number decides how the data are split, so new sizes alone would not do. Before there
      // are cells, there is nothing to split again.
      if (this._cells.length > 0 && this._own.numberOfDimensionsInColumn !== before) {
        this._feed();
      }
    }
    return result;
  }

  override makeAround(): void {
    for (const name of [...ABOVE, ...BESIDE]) {
      const node = this._config!.modules?.[name];
      if (node) {
        const className = Constants.CSS.CLASS.MODULEPREFIX + name;
        const axis = ignite<AxisModule>(node.id!, this._context, className);

        this._axes[name] = axis;
        this._axisGroups[name] = this._parent!.append('g', { class: className });
        axis.properties(this._propertiesOf(name, true));
        this._listen(axis);
      }
    }
  }

  splitData(data: MultiAxesDataAdapter): number {
    const { numberOfDimensionsInColumn } = this._own;
    const handler = createDimensionalInfoHandler(
      { numberOfDimensionsInColumn },
      data.getAnalysisAxisDataByIdx(0),
    );
    handler.process();

    const grid = handler.getContexts();
    // The grid comes row by row. Turned round, it gives the order of the charts and the contexts
    // for the headers above.
    const columns = Array.from({ length: grid[0]?.length ?? 0 }, (_, column) =>
      grid.map((row) => row[column]),
    );
    // Combinations without a context get no chart, but the others keep their row and column: 2
    // rows and 3 columns with one gap make 5 places.
    this._places = columns.flatMap((contexts, column) =>
      contexts.flatMap((context, row) => (context ? { row, column, context } : [])),
    );
    this._handler = new CellDataHandler(data);
    this._ranges.clear();
    this._grid.count(grid.length, columns.length);
    this._label(BESIDE, handler.getRowDimensionData(), grid);
    this._label(ABOVE, handler.getColumnDimensionData(), columns);
    return this._places.length;
  }

  dataOf(cell: number): MultiAxesDataAdapter {
    return this._handler!.getSubDataAdapter(this._places[cell].context);
  }

  // Drawing

  placeCells(): void {
    const charts = this._cells.map(({ module }) => module);

    // Each layout starts with the charts on their own scales, which also gives the label counts to
    // compare with.
    this._scales?.giveBack(charts);
    this._placeCells();
    if (charts.length > 0 && this._isOneRow()) {
      this._scales ??= new SharedScales(this._context, this._parent!);
      this._shareScales(this._scales, charts);
    }
  }

  /** Unless that would cost names, of the charts or of their categories. */
  private _shareScales(scales: SharedScales, charts: ContainerModule[]): void {
    const [first] = charts;
    // Labels of the first chart's category side and of the headers above. An axis that is missing
    // counts as 0.
    const countNames = () => {
      const { xAxis } = first.modules() as XYModules;
      const axes = [xAxis, ...ABOVE.map((name) => this._axes[name])];
      return axes.map((axis) => axis?.labels?.().count ?? 0);
    };

    // Labels can be counted only once the chart is arranged for its present size.
    first.arrange?.();
    const before = countNames();
    // The second try differs only in `readsUpwards`. If the scales can't be taken, both tries end
    // and the plain layout stays.
    for (const readsUpwards of [false, true]) {
      if (!scales.take(charts, this._width, readsUpwards)) {
        return;
      }
      this._placeCells(scales);
      first.arrange?.();
      // No axis may lose a label: 8 before and 7 now means that the attempt is undone.
      if (countNames().every((count, axis) => count >= before[axis])) {
        scales.follow(first);
        return;
      }
      scales.giveBack(charts);
      this._placeCells();
      first.arrange?.();
    }
  }

  /** With scales beside the grid, in place of the headers of rows. */
  private _placeCells(scales?: SharedScales): void {
    const size = { width: this._width, height: this._height };
    const plot = (scales ? this._grid.headedAbove() : this._grid) as object as Module;
    const modules = { ...this._axes, ...scales?.axes, plot };
    const groups = { ...this._axisGroups, ...scales?.groups, plot: this._plotRoot! };

    // The grid takes part as the plot, so it has its size only after this call. Padding and cells
    // are worked out from that.
    arrangeAxes(modules, groups, size);
    const padding = this._padding();
    this._sizeCells(padding);
    // The charts need a first size before their labels can be looked at. Only the padding at the
    // sides then grows, so a small padding of 2 becomes 8 there.
    if (padding < NUMBERS_APART && this._hasNumbersInRow()) {
      this._sizeCells(padding, NUMBERS_APART);
    }
    BoundUtil.drawBound(this._plotRoot!, this._grid.size().width, this._grid.size().height);
  }

  private _sizeCells(padding: number, sidePadding = padding): void {
    for (const [index, { row, column }] of this._places.entries()) {
      const { module, group } = this._cells[index];
      // The position goes to the group, and what is left is the size of the chart.
      const { x, y, ...own } = this._grid.boxOf(row, column, padding, sidePadding);
      module.size(own);
      group.attr('transform', `translate(${x},${y})`);
    }
  }

  /** Whether the charts have value scales that run towards their neighbours. */
  private _hasNumbersInRow(): boolean {
    // The first chart stands for all, and is arranged so that its labels are up to date.
    const chart = this._cells[0]?.module;
    chart?.arrange?.();
    const { xAxis, xAxis2 } = (chart?.modules() ?? {}) as Partial<XYModules>;
    return [xAxis, xAxis2].some(
      (axis) => axis && !joinAxes.isCategory(axis) && axis.labels?.().areShown,
    );
  }

  override drawAround(): void {
    for (const [name, axis] of Object.entries(this._axes)) {
      this._axisGroups[name].datum(axis.data()).call(axis);
    }
    const [first] = this._cells;
    const plot = first?.group.select(':scope > .v-m-plot').node();
    if (plot) {
      // The offset of the plot in its chart and that of the chart in the grid add up, so that the
      // shared scales line up with the plot.
      this._scales?.render(SVG.translationOf(plot).y + SVG.translationOf(first.group.node()!).y);
    }
  }

  // What others ask for

  infoForSizeLegend(): { space: number; number: number; plotHeight: number } {
    const [cell] = this._cells;
    const columns = this._grid.secondCategoryScale().domain().length;
    const { space = 0 } = cell?.module.infoForSizeLegend?.() ?? {};

    // All width that plots don't get: of 600, with a grid of 500 and 3 columns that each use 20,
    // it is 100 + 60 = 160.
    return {
      space: cell ? this._width - this._grid.size().width + space * columns : 0,
      number: columns,
      plotHeight: cell?.module.height() ?? 0,
    };
  }

  getPropertyZone(): PropertyZone[] {
    const bound = this._plotRoot?.select(':scope > .v-bound').node();
    return bound ? [{ name: 'mainPlot', bound: [cornersOf(Geometry.boxOf(bound))] }] : [];
  }

  override destroy(): void {
    for (const axis of Object.values(this._axes)) {
      axis.destroy();
    }
    this._axes = {};
    this._scales?.giveBack([]);
    this._scales = null;
    super.destroy();
  }

  /** Of which nothing heads the row. */
  private _isOneRow(): boolean {
    const isHeaded = BESIDE.some((name) => this._axes[name]?.labels?.().areWanted);
    return this._grid.categoryScale().domain().length === 1 && !isHeaded;
  }

  /** Small charts need their room. */
  private _padding(): number {
    const { cellPadding, paddingThreshold } = this._own;
    const { width, height } = this._grid.boxOf(0, 0, 0);
    // Measured on the first cell without padding. With a padding of 10 and a threshold of 0.1, a
    // cell of 200 by 80 allows only 8, so the small padding is used.
    const isTooMuch = cellPadding > Math.min(width, height) * paddingThreshold;
    return isTooMuch ? SMALL_PADDING : cellPadding;
  }

  /** The labels of a header know the members of their charts. */
  private _label(names: readonly AxisName[], { values }: HeaderData, contexts: ContextGrid): void {
    // Relies on headers and contexts having the same order: rows of the grid for the axes beside
    // it, columns for those above.
    const columns = values.map((column) => ({
      ...column,
      rows: column.rows.map((row, index) => ({ ...row, contexts: contexts[index] })),
    }));
    const adapter = new MultiAxesDataAdapter();
    adapter.addAnalysisAxis({ index: 0, values: columns as object[] as LabelColumn[] });

    for (const name of names) {
      this._axes[name]?.data(adapter);
    }
  }

  /** What the chart type gives an axis counts only when that is made. */
  private _propertiesOf(name: string, isNew: boolean): PropertyTree {
    const { propertyCategory, properties } = this._config!.modules![name]!.configure ?? {};
    const values = propertyCategory ? this._tree[propertyCategory] : this._tree;
    // Gathered in a new object, so that the default below does not end up in the shared options.
    const own = ObjectUtils.extendByRepalceArray(true, {}, isNew ? properties : null, values);

    // Fills in only what is missing, so an explicit `false` stays.
    own.hideTitleFirst ??= this._tree.general?.layout?.hideAxisTitleFirst ?? true;
    return own;
  }

  private _shareRanges(): void {
    // The option may be missing, a single name or a list.
    for (const name of [this._own.mergeDataRange ?? []].flat()) {
      Object.assign(this, {
        [`${name}DataRange`]: (...given: [SharedRange?]) => {
          // The number of arguments decides, not their value: a call with `undefined` is no
          // reading, and changes nothing.
          if (given.length === 0) {
            return this._ranges.get(name);
          }
          this._widen(name, given[0]);
          return undefined;
        },
      });
    }
  }

  private _widen(name: string, range?: SharedRange): void {
    const present = this._ranges.get(name);

    if (range) {
      // From 0 to 50, a report of -10 to 30 makes it -10 to 50. Once a value was missing,
      // `hasNoValue` stays set.
      this._ranges.set(name, {
        ...range,
        min: Math.min(range.min, present?.min ?? range.min),
        max: Math.max(range.max, present?.max ?? range.max),
        ...((range.hasNoValue || present?.hasNoValue) && { hasNoValue: true }),
        ...(range.distinctValuesObj && {
          distinctValuesObj: { ...present?.distinctValuesObj, ...range.distinctValuesObj },
        }),
      });
    }
  }
}

export default TableContainer;
