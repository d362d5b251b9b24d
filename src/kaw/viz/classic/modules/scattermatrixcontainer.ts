/*
 * Lays out a square matrix of cells, one for each ordered pair of measures, with a title below
 * each chart and a plain name on the diagonal. `splitData` has to come first, because the handler
 * and the names it sets decide the number, size, place and title of the cells. `placeCells` then
 * sizes the charts and settles whether names and titles have room, and `drawCell` follows those
 * two decisions. A cell is just a running number, which `_placeOf` turns into a row and a column.
 */
import Geometry from '../../../ui/dom/Geometry.ts';
import LangManager from '../../framework/common/lang/LangManager.ts';
import MeasuresDataHandler from '../data/handler/MeasuresDataHandler.ts';
import type MultiAxesDataAdapter from '../data/MultiAxesDataAdapter.ts';
import type ElementStyle from '../style/ElementStyle.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import TextUtils from '../util/TextUtils.ts';
import CellContainer from './cells/CellContainer.ts';
import type { ContainerModule } from './contract.ts';
import cornersOf from './util/cornersOf.ts';
import type { PropertyZone } from './util/propertyZone.ts';

const TITLE = 'v-subtitle';
/** Of the height of a chart, what its title may take. */
const LARGEST_TITLE = 1 / 3;
/** Between a title and the edges of its chart, in pixels. */
const TITLE_MARGIN = 5;

/** The main area of a scatter matrix: each measure against each other, and its name where it meets itself. */
export class ScatterMatrixContainer extends CellContainer {
  private _handler: MeasuresDataHandler | null = null;
  /** The names of the measures. */
  private _names: string[] = [];
  private _hasNames = true;
  private _hasTitles = true;

  splitData(data: MultiAxesDataAdapter): number {
    const measures = data.getMeasureValuesGroupDataByIdx(0)?.values ?? [];

    this._handler = new MeasuresDataHandler(data);
    this._names = measures.map(({ col }) => String(col ?? LangManager.get('IDS_ISNOVALUE')));
    // Both orders of a pair count, and so does the diagonal: 3 measures give 9 cells, and none
    // give 0.
    return this._names.length ** 2;
  }

  dataOf(cell: number): MultiAxesDataAdapter {
    return this._handler!.getSubDataAdapterByMeasures(this._placeOf(cell));
  }

  /** Titles stand below all charts, or below none. Without them the names still say what the axes are. */
  placeCells(): void {
    const { width, height } = this._cellSize();
    const boxes = this._cells.map((_, cell) => this._measure(this._titleOf(cell)));
    // The 0 keeps the result finite when there are no cells, as `Math.max` of nothing is
    // -Infinity.
    const [widest, highest] = (['width', 'height'] as const).map((side) =>
      Math.max(0, ...boxes.map((box) => box[side])),
    );

    // One title that is too high hides them all: in cells 90 high, 30 still fits.
    this._hasNames = this._own.plotTitle.visible !== false && highest <= height * LARGEST_TITLE;
    // Width matters only below the charts. A name on the diagonal that is too wide is cut short
    // instead.
    this._hasTitles = this._hasNames && widest <= width;
    for (const [cell, { module, group }] of this._cells.entries()) {
      const { row, col } = this._placeOf(cell);
      module.size({ width, height: height - (this._hasTitles ? highest : 0) });
      group.attr('transform', `translate(${width * col},${height * row})`);
    }
  }

  override drawCell(module: ContainerModule, group: NodeSelection, cell: number): void {
    const { row, col } = this._placeOf(cell);
    const { height } = this._cellSize();

    if (row === col) {
      // The inherited drawing is passed over on the diagonal, so the cell has to be counted here.
      this._countInitialized();
      this._drawTitle(group, this._titleOf(cell), height / 2, this._hasNames);
    } else {
      super.drawCell(module, group, cell);
      this._drawTitle(group, this._titleOf(cell), height, this._hasTitles);
    }
  }

  getPropertyZone(): PropertyZone[] {
    const titles = this._parent?.selectAll(`.${TITLE}`).nodes() ?? [];
    const bound = titles.map((title) => cornersOf(Geometry.boxOf(title)));
    return bound.length > 0 ? [{ name: 'subtitle', bound }] : [];
  }

  private _drawTitle(group: NodeSelection, title: string, bottom: number, isShown: boolean) {
    const { width } = this._cellSize();
    // The box is measured from the baseline, so its `y` is usually negative. With `y` -10, height
    // 13 and bottom 100, the baseline lands at 97 and the box ends exactly at 100.
    const { y, height } = this._measure(title);

    // Only direct children are matched, so texts deeper inside the chart stay untouched.
    group
      .selectAll(`:scope > .${TITLE}`)
      .join('text', isShown ? [title] : [], { class: `${TITLE} viz-matrix-sub-title` })
      .attr('text-anchor', 'middle')
      .attr('x', width / 2)
      .attr('y', bottom - height - y)
      .style('cursor', 'default')
      .call((text) => this._context!.styleManager!.queryDefault(TITLE)!.toAttrs(text))
      .each((text, _index, _group, node) => {
        TextUtils.ellipsis(text, node, width - TITLE_MARGIN, String(this._style()));
      });
  }

  /** Charts are counted row by row. */
  private _placeOf(cell: number): { row: number; col: number } {
    // With 3 names, cell 5 is in row 1 and column 2.
    const count = this._names.length;
    return { row: Math.floor(cell / count), col: cell % count };
  }

  private _titleOf(cell: number): string {
    const { row, col } = this._placeOf(cell);
    // The name of the column comes first: for A and B, row 0 and column 1 read "B - A".
    return row === col ? this._names[row] : `${this._names[col]} - ${this._names[row]}`;
  }

  private _cellSize() {
    // At least one, so that no measures do not lead to a division by zero.
    const count = Math.max(this._names.length, 1);
    return { width: this._width / count, height: this._height / count };
  }

  private _measure(title: string) {
    return TextUtils.measure(title, String(this._style()));
  }

  private _style(): ElementStyle {
    return this._context!.styleManager!.query(TITLE)!;
  }
}

export default ScatterMatrixContainer;
