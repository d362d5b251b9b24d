import type { Series } from '../../../../framework/chartmodel/types.ts';
import type BaseColumnPlot from '../BaseColumnPlot.ts';

export type DataShape = 'bar' | 'line';

/** Which measures of a combination are bars and which lines, as its settings say. */
export class DataShapes {
  private readonly _plot: BaseColumnPlot;

  constructor(plot: BaseColumnPlot) {
    this._plot = plot;
  }

  /** All series of a measure share its shape. One without items takes no room as a column. */
  of(series: Series): DataShape {
    const { mndKey = 'valueAxis', mndIdx = 0 } = series.spec ?? {};
    return (series.some(Boolean) && this._listOf(mndKey)[mndIdx]) || 'line';
  }

  /** Tells the legend the marker of each measure. */
  attachMarkManager(): void {
    const plot = this._plot;
    const marks = plot._runtime.markManager();
    const markers = { line: plot._getMarkerShape(), bar: plot._getLegendMarkerShape() };
    const lists = plot._getValueAxisIds().map((axis) => this._listOf(axis));
    marks.lock();
    marks.setMode('combination');
    marks.setShape(
      lists.map((list) => list.map((shape) => markers[shape])),
      markers.line,
    );
    marks.setSeriesShape(lists);
  }

  private _listOf(axis: string): DataShape[] {
    const { _properties } = this._plot;
    const path = `dataShape.${axis === 'valueAxis2' ? 'secondary' : 'primary'}Axis`;
    const list: unknown[] =
      [_properties.get(path), _properties.getDefault(path)].find(Array.isArray) ?? [];
    return list.map((shape) => (shape === 'bar' ? 'bar' : 'line'));
  }
}

export default DataShapes;
