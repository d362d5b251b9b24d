import TypeUtils from '../../../../framework/common/util/TypeUtils.ts';
import UADetector from '../../../../framework/common/util/UADetector.ts';
import metrics from '../../../layout/metrics.ts';
import type { Size } from '../../contracts.ts';
import ZoomUtil from '../../util/ZoomUtil.ts';
import BarWidthUtils from '../BarWidthUtils.ts';
import type BaseColumnPlot from '../BaseColumnPlot.ts';
import type { WindowRange } from '../base/PlotWindow.ts';
import directionsOf from '../directionsOf.ts';

export interface WidthLimits {
  min: number;
  max: number;
}

/**
 * Settles how long a plot of columns is along its categories, where it is scrolled to at first, and
 * whether its columns are narrower than their slots.
 */
export class ColumnSizing {
  private readonly _plot: BaseColumnPlot;
  /** The width in pixels to which columns are held. */
  private _cap: number | undefined;

  constructor(plot: BaseColumnPlot) {
    this._plot = plot;
  }

  /** Starts from the visible size, so nothing of an earlier size remains. */
  settle(): void {
    const plot = this._plot;
    const range = plot._window.getCategoryRange() ?? plot._window.getTimeRange();
    const hasWindow = () => range && !plot._data?.timeAxis && !ZoomUtil.isRangeIncomplete(range);

    this._cap = undefined;
    this._setLength(this._visibleLength());
    plot._offset = { x: 0, y: 0 };

    if (this._visibleLength() <= 0 || plot._getCategoryCount() === 0) {
      return;
    }
    if (!hasWindow()) {
      this._fitColumns(range);
    }
    // a range with one end that could not be placed has been completed by now
    if (hasWindow()) {
      this._fitWindow(range![0]!, range![1]!);
    }
  }

  /** The share of a band that a column takes while columns are held narrower than their slots. */
  getBarWidth(): number | undefined {
    const plot = this._plot;
    return this._cap && (this._cap * plot._getCategoryCount()) / plot._realSize[this._side()];
  }

  /** The real size at which columns are this wide. */
  sizeFor(columnWidth: number): Size {
    const length = (columnWidth / this._shareOfBand()) * this._plot._getCategoryCount();
    return { ...this._plot._size, [this._side()]: length };
  }

  /** Columns that are too narrow make the plot scroll, where it may; those too wide are held. */
  private _fitColumns(range: WindowRange | null): void {
    const plot = this._plot;
    const count = plot._getCategoryCount();
    const width = this._columnWidth(count);
    const { min, max } = this._limits();
    const isIncomplete = ZoomUtil.isRangeIncomplete(range);
    const mayGrow =
      !plot._properties.origin.get('interaction.noninteractiveMode') &&
      (plot._isInTrellis || isIncomplete || plot._properties.get('isFixedDataPointSize'));

    if (width < min && mayGrow) {
      plot.setRealSize(this.sizeFor(min));
    } else if (width > max) {
      this._cap = max;
    }
    if (range && isIncomplete) {
      plot._window.shiftOffsetForIncompleteRange(range, count);
    }
  }

  /** Fills the visible size with these categories, and with more where columns would be too wide. */
  private _fitWindow(first: number, last: number): void {
    const plot = this._plot;
    const count = plot._getCategoryCount();
    const visible = this._visibleLength();
    const max = this._widestInWindow();
    let length = (visible * count) / (last - first + 1);

    if (this._columnWidth(count) >= max) {
      this._cap = max;
      length = visible;
    } else if (this._columnWidth(last - first + 1) > max) {
      length = this.sizeFor(max)[this._side()];
    }
    this._setLength(length);
    plot._offset[directionsOf(plot.isHorizontal()).category.key] =
      0 - Math.min((first / count) * length, length - visible);
  }

  protected _widestInWindow(): number {
    return this._setting('max');
  }

  /** While that many categories share the visible size. */
  private _columnWidth(categories: number): number {
    return (this._visibleLength() / categories) * this._shareOfBand();
  }

  private _shareOfBand(): number {
    const plot = this._plot;
    return BarWidthUtils.getBarInfo(plot._getColumnCount(), plot._getBarProperties()).barWidth;
  }

  protected _limits(): WidthLimits {
    if (this._plot._isInTrellis) {
      return metrics.BAR.TRELLIS_WIDTHS[UADetector.isMobile() ? 'mobile' : 'desktop'];
    }
    const [min, max] = [this._setting('min'), this._setting('max')];
    return min > max ? this._plot._properties.getDefault('dataPointSize') : { min, max };
  }

  private _setting(end: keyof WidthLimits): number {
    const { _properties } = this._plot;
    const value = _properties.get(`dataPointSize.${end}`);
    return TypeUtils.isNumeric(value) && Number(value) > 0
      ? Number(value)
      : _properties.getDefault(`dataPointSize.${end}`);
  }

  private _setLength(length: number): void {
    this._plot.setRealSize({ [this._side()]: length });
  }

  private _visibleLength(): number {
    return this._plot._size[this._side()];
  }

  private _side(): keyof Size {
    return directionsOf(this._plot.isHorizontal()).category.side;
  }
}

export default ColumnSizing;
