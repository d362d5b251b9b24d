/*
 * Draws stacked areas as shares of their category's total. The percentage scale holds one total at
 * a time, so `_total` must set it before a value is scaled; `_getPosition` and `_completeConfig`
 * therefore both call it first. The same call tells whether a value counts, and one that does not
 * is stacked as zero and loses its context.
 */
import type { SeriesItem } from '../../../framework/chartmodel/types.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import PercentageValueScale from '../../scales/PercentageValueScale.ts';
import ValueScale from '../../scales/ValueScale.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { Box } from '../contracts.ts';
import AreaPercentageDataLabels from '../datalabels/AreaPercentageDataLabels.ts';
import AreaPlot from './AreaPlot.ts';
import DataHandler, { type StackHandler } from './DataHandler.ts';
import hasField from './hasField.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import type { NodeData, WrapperConfig } from './types.ts';

/** Bands that together fill the value axis. A negative value shows only in a category without positive ones. */
export class PercentageAreaPlot extends AreaPlot {
  /** A field of the data has the name under which contexts otherwise get their share. */
  private _isPercentageTaken = false;

  override setData(data: ChartData): this {
    this._isPercentageTaken = hasField(data, 'percentage');
    return super.setData(data);
  }

  override _getDataHandler(): Record<string, StackHandler> {
    // With a percentage asked for, the first argument has no effect. In the resulting stack the
    // values -2, 3 and 4 leave a total of 7, as the 3 replaces the negative total.
    return { valueAxis: DataHandler.getStackHandler(false, true) };
  }

  /** There is no zero line. */
  override _drawGridlines(main: Selection): void {
    // A scale of its own from 0 to 1 places the lines; only the tick hint comes from the axis of
    // the data.
    const scale = new ValueScale([0, 1], this._grid.rangeOf(this._realSize));
    this._grid.drawLines(main, scale.setTickHint(this._data?.valueAxis?.tickHint));
  }

  override _getPosition(seriesIndex: number, itemIndex: number, raw: SeriesItem): Box | null {
    // The zero goes into a copy, so the raw item keeps its value. Adding 0 leaves the stack's
    // total as it was.
    const counted = this._total(itemIndex, raw) ? raw : { ...raw, valueAxis: 0 };
    return super._getPosition(seriesIndex, itemIndex, counted);
  }

  override _completeConfig(config: WrapperConfig, point: DataPointInfo): void {
    const raw = point.getRawData();
    if (!this._total(point.getItemIndex(), raw)) {
      // Returns before any share is set, so `percentageValue` in the node data stays without one
      // from here.
      config.ctx = Constants.NULL_VALUE;
      return;
    }

    // Relies on the total that the check above has just given to the scale.
    config.percentage = this._data?.valueAxis?.scale.scale(raw.valueAxis);
    // A data field of the same name keeps its value in the context; the share still reaches the
    // node data through `config.percentage`.
    if (config.ctx && typeof config.ctx === 'object' && !this._isPercentageTaken) {
      config.ctx.percentage = config.percentage;
    }
  }

  override _buildData(config: WrapperConfig): NodeData {
    return { ...super._buildData(config), percentageValue: config.percentage };
  }

  protected override _getLabelsClass(): typeof AreaPercentageDataLabels {
    return AreaPercentageDataLabels;
  }

  /** Has the scale measure against the total of the category, and answers whether the item counts. */
  private _total(itemIndex: number, { valueAxis }: SeriesItem): boolean {
    const { categorySum, scale } = this._data?.valueAxis ?? {};
    const total = categorySum?.[itemIndex] ?? 0;
    if (scale instanceof PercentageValueScale) {
      scale.total(total);
    }
    // With a total of 7 a value of -2 does not count; with a total of -5 it does. A null or
    // missing value is not below zero, and so counts.
    return !(Number(valueAxis) < 0 && total > 0);
  }
}

export default PercentageAreaPlot;
