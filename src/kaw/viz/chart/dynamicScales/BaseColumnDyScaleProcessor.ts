/*
 * Collects the smallest and largest values of the measures, from which the base class works out
 * scaling factors. The ranges of the main result fill the first pair of tables; a second pair is
 * added only if the data model has a second value axis.
 */
import type { ValueRange } from '../../framework/chartmodel/types.ts';
import {
  DynamicScaleProcessor,
  type MinMaxTables,
} from '../../framework/scale/DynamicScaleProcessor.ts';

/** Chooses the scaling factors of charts whose marks each show one value, by the ranges of the measures. */
export class BaseColumnDyScaleProcessor extends DynamicScaleProcessor {
  static readonly CHART_TYPES = [
    'column',
    'dual_column',
    'bar',
    'dual_bar',
    'line',
    'horizontal_line',
    'dual_line',
    'dual_horizontal_line',
    'timeseries_line',
    'combination',
    'horizontal_combination',
    'dual_combination',
    'dual_horizontal_combination',
    'timeseries_column',
    'timeseries_combination',
    'dual_timeseries_combination',
  ];

  override getMinMax(): MinMaxTables {
    const [minTable, maxTable] = this.chooseMinMaxFromRanges(this._mainResult()?.range);
    const second = this._dataModel.valueAxis2?.();
    if (!second) {
      return { minTable, maxTable };
    }
    const [minTable2, maxTable2] = this.chooseMinMaxFromRanges(second.range);
    return { minTable, maxTable, minTable2, maxTable2 };
  }

  chooseMinMaxFromRanges(
    ranges?: readonly (ValueRange | null | undefined)[],
  ): [number[], number[]] {
    // Missing ranges are dropped without leaving a gap, so table positions may differ from those
    // of the ranges, but a minimum and maximum at one index belong together. No ranges give two
    // empty tables.
    const cleaned = (ranges ?? []).flatMap((range) => (range ? [this.cleanRange(range)] : []));
    return [cleaned.map(([min]) => min), cleaned.map(([, max]) => max)];
  }
}

export default BaseColumnDyScaleProcessor;
