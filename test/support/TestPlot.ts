import BaseComponent from '../../src/kaw/viz/chart/components/BaseComponent.ts';
import type { Point, Size } from '../../src/kaw/viz/chart/components/contracts.ts';
import type { Plot, PlotOptions } from '../../src/kaw/viz/chart/components/plotareas/Plot.ts';
import XYPlotFactory from '../../src/kaw/viz/chart/components/plots/XYPlotFactory.ts';
import type { ChartData } from '../../src/kaw/viz/chart/views/ChartData.ts';
import type Selection from '../../src/kaw/viz/framework/common/svg/Selection.ts';
import startEngine from '../../src/kaw/viz/startEngine.ts';

/** The least that a plot area takes for a plot: it draws its bound, and keeps what it is told. */
export class TestPlot extends BaseComponent<ChartData, PlotOptions> implements Plot {
  private _offset: Point = { x: 0, y: 0 };

  /** Puts it in the place of these render types' plots. */
  static install(...renderTypes: string[]): void {
    startEngine();
    for (const renderType of renderTypes) {
      XYPlotFactory.registerClazz(renderType, TestPlot);
    }
  }

  isHorizontal(): boolean {
    return this._options.isHorizontal ?? false;
  }

  /** With a fixed size of data points, each category takes 50 pixels. */
  override getPreferredSize(): Size {
    if (this._properties.get('isFixedDataPointSize')) {
      const side = this.isHorizontal() ? 'height' : 'width';
      const needed = 50 * (this._data?.categoryAxis?.rowArray.length ?? 0);
      this.setRealSize({ [side]: Math.max(needed, this._size[side]) });
    }
    return this.getRealSize();
  }

  override render(selection: Selection): void {
    super.render(selection);
    selection.ensure('rect', 'v-plot-bound').attrs({ ...this._size, fill: '#eef3f8' });
  }

  getOffset(): Point {
    return this._offset;
  }

  override setOffset(offset: Partial<Point>): void {
    this._offset = { ...this._offset, ...offset };
  }

  getRemainingPlotOffset(_offset: unknown, ratio: number): Partial<Point> {
    return { x: (this._size.width - this._realSize.width) * ratio };
  }

  update(): void {}

  _getDpPlotNode(): Selection | null {
    return this._parent;
  }
}
