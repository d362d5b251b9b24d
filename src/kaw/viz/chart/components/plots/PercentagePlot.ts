import type { SeriesItem } from '../../../framework/chartmodel/types.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import PercentageValueScale from '../../scales/PercentageValueScale.ts';
import ValueScale from '../../scales/ValueScale.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { Box } from '../contracts.ts';
import type DataLabels from '../datalabels/DataLabels.ts';
import PercentageDataLabels from '../datalabels/PercentageDataLabels.ts';
import DataHandler, { type StackHandler } from './DataHandler.ts';
import hasField from './hasField.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import StackedColumnPlot from './StackedColumnPlot.ts';
import type { NodeData, WrapperConfig } from './types.ts';

/**
 * Stacks that each fill the value axis, so that a segment shows its share of the category. Negative
 * values are shown only in a category that has no positive ones.
 */
export class PercentagePlot extends StackedColumnPlot {
  override _isPercent = true;
  /** A field of the data has the name under which contexts otherwise get their share. */
  private _isPercentageTaken = false;

  override setData(data: ChartData): this {
    this._isPercentageTaken = hasField(data, 'percentage');
    return super.setData(data);
  }

  override _getDataLabels(name: string, runtime: Runtime): DataLabels | null {
    return new PercentageDataLabels(runtime, { name, horizontal: this.isHorizontal() });
  }

  override _getDataHandler(): Record<string, StackHandler> {
    return this._byValueAxis(DataHandler.getPercentageStackHandler);
  }

  /** There is no zero line. */
  override _drawGridlines(main: Selection): void {
    const scale = new ValueScale([0, 1], this._grid.rangeOf(this._realSize));
    this._grid.drawLines(main, scale.setTickHint(this._data?.valueAxis?.tickHint));
  }

  override _getPosition(seriesIndex: number, itemIndex: number, raw: SeriesItem): Box | null {
    return this._total(itemIndex, raw) ? super._getPosition(seriesIndex, itemIndex, raw) : null;
  }

  /** Whether the item is drawn. Its scale then measures against the total of its category. */
  _total(itemIndex: number, raw: SeriesItem): boolean {
    const axis = axisOf(raw);
    const { categorySum, scale } = this._data?.[axis] ?? {};
    const total = categorySum?.[itemIndex] ?? 0;

    if (Number(raw[axis]) < 0 && total > 0) {
      return false;
    }
    if (scale instanceof PercentageValueScale) {
      scale.total(total);
    }
    return true;
  }

  override _completeConfig(config: WrapperConfig, point: DataPointInfo): void {
    const raw = point.getRawData();
    const axis = axisOf(raw);

    super._completeConfig(config, point);
    if (axis in raw && this._total(point.getItemIndex(), raw)) {
      config.percentage = Math.abs(this._data?.[axis]?.scale.scale(raw[axis]) ?? 0);
      if (config.ctx && typeof config.ctx === 'object' && !this._isPercentageTaken) {
        config.ctx.percentage = config.percentage;
      }
    }
  }

  override _buildData(config: WrapperConfig): NodeData {
    return { ...super._buildData(config), percentageValue: config.percentage };
  }
}

function axisOf(raw: SeriesItem): 'valueAxis' | 'valueAxis2' {
  return 'valueAxis2' in raw ? 'valueAxis2' : 'valueAxis';
}

export default PercentagePlot;
