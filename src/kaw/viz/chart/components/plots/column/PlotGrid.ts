import type Selection from '../../../../framework/common/svg/Selection.ts';
import ValueScale from '../../../scales/ValueScale.ts';
import type { ValueItem } from '../../../views/ChartData.ts';
import type { Size } from '../../contracts.ts';
import GridlineRenderer, { type LineDirection } from '../../renderers/GridlineRenderer.ts';
import type BaseColumnPlot from '../BaseColumnPlot.ts';
import PlotOverlays from '../base/PlotOverlays.ts';

/** The gridlines and the zero line of a plot with categories and values. */
export class PlotGrid {
  private readonly _plot: BaseColumnPlot;

  constructor(plot: BaseColumnPlot) {
    this._plot = plot;
  }

  /** The pixels of the value direction, from the low end of the axis to the high one. */
  rangeOf({ width, height }: Size): number[] {
    return this._plot.isHorizontal() ? [0, width] : [height, 0];
  }

  /** The ticks of the plot's value axis over the range; of two axes the one with more ticks. */
  scaleOver(range: readonly number[]): ValueScale | null {
    const { _data, _options, _valueAxisIndex } = this._plot;
    const isSecondFiner =
      _options.isDualValueAxis &&
      (_data?.valueAxis?.tickHint ?? 0) < (_data?.valueAxis2?.tickHint ?? 0);
    const feed = _data?.[isSecondFiner ? 'valueAxis2' : _valueAxisIndex] as ValueItem | undefined;
    if (!feed?.scale) {
      return null;
    }
    const [start, end] = feed.scale.getRange();

    return new ValueScale(feed.scale.getDomain(), start > end ? range.toReversed() : range)
      .setTickHint(feed.tickHint)
      .setAllowDecimals(feed.scale.getAllowDecimals());
  }

  drawLines(main: Selection, scale: ValueScale): void {
    const { _realSize, _properties, _effectManager } = this._plot;

    GridlineRenderer.drawValueGridline(
      main,
      _realSize.width,
      _realSize.height,
      scale,
      _properties.proxy('gridline'),
      this._direction(),
      _effectManager,
    );
  }

  /** Within the scrolled group, where the data points will lie over it. */
  drawZeroLineBeneath(main: Selection, scale: ValueScale): void {
    this._drawZeroLine(main, this._plot._realSize, scale, false);
  }

  /** In the root, for the unzoomed plot; from there it follows the zoom. */
  drawZeroLineAbove(): void {
    const plot = this._plot;
    const scale = plot._getGridLineScale(this.rangeOf(plot._size));

    if (plot._selection && scale) {
      this._drawZeroLine(plot._selection, plot._size, scale, true);
      this.repositionZeroLine();
    }
  }

  repositionZeroLine(): void {
    PlotOverlays.follow(this._plot, this._plot._selection?.selectAll('.v-zeroline') ?? []);
  }

  private _drawZeroLine(parent: Selection, size: Size, scale: ValueScale, isAbove: boolean): void {
    GridlineRenderer.drawZeroLine(
      parent,
      size.width,
      size.height,
      scale,
      this._plot._properties,
      this._direction(),
      this._plot._getDefaultZeroLineColor(),
      isAbove,
    );
  }

  private _direction(): LineDirection {
    return this._plot.isHorizontal() ? 'vertical' : 'horizontal';
  }
}

export default PlotGrid;
