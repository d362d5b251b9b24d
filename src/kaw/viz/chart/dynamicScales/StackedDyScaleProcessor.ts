/*
 * Gives one smallest and one largest number for each value axis. The smallest is sought among the
 * single values of the series, not the stack totals, while the largest comes from the automatic
 * domain of the axis's scale. The second axis counts only if it has a scale.
 */
import DynamicScaleProcessor, {
  type MinMaxTables,
} from '../../framework/scale/DynamicScaleProcessor.ts';
import ValueScale from '../scales/ValueScale.ts';

/** Chooses the scaling factors of stacks: by the smallest single value, and by the top of the axis. */
export class StackedDyScaleProcessor extends DynamicScaleProcessor {
  // biome-ignore format: a list of names
  static readonly CHART_TYPES = [
    'stacked_bar', 'stacked_column', 'dual_stacked_bar', 'dual_stacked_column', 'timeseries_stacked_column',
    'waterfall', 'horizontal_waterfall', 'timeseries_waterfall', 'stacked_waterfall', 'horizontal_stacked_waterfall',
    'stacked_combination', 'horizontal_stacked_combination', 'dual_stacked_combination',
    'dual_horizontal_stacked_combination', 'timeseries_stacked_combination',
  ];

  override getMinMax(): MinMaxTables {
    const [minTable, maxTable] = this._tablesOf('valueAxis');
    if (!this._scales.valueAxis2) {
      return { minTable, maxTable };
    }

    const [minTable2, maxTable2] = this._tablesOf('valueAxis2');
    return { minTable, maxTable, minTable2, maxTable2 };
  }

  private _tablesOf(axis: string): [min: number[], max: number[]] {
    const scale = this._scales[axis];
    const values = this._dataModel
      .series()
      .flat()
      .flatMap((item) => (item && axis in item ? this.cleanValue(item[axis]) : []));
    // Reducing instead of spreading avoids the limit on the number of arguments in long series.
    // Without values the result is 0.
    const smallest = values.reduce((a, b) => Math.min(a, b), values[0] ?? 0);
    const domain = this.cleanRange(scale instanceof ValueScale ? scale.getAutoDomain() : []);
    // A smallest value below zero is raised to 0: -5 and 30 give 0.
    return [[Math.max(smallest, 0)], [Math.max(...domain)]];
  }
}

export default StackedDyScaleProcessor;
