/*
 * Keeps numbers between two ends, with its state and setters inherited. What it adds is the saved
 * form, and clone goes through that form too, so state that is written but not read, or the
 * reverse, is lost in copies.
 */
import className from '../utils/className.ts';
import AbstractFilter, { type FilterJSON } from './AbstractFilter.ts';
import RangeFilter from './RangeFilter.ts';

export class NumericRangeFilter extends RangeFilter<number> {
  static {
    className(this, 'kaw.viz.controls.common.filter.NumericRangeFilter');
  }

  constructor(objectId: string, objectName: string) {
    super(AbstractFilter.NUMERIC_RANGE_TYPE, objectId, objectName);
  }

  static fromJSON(json: FilterJSON): NumericRangeFilter {
    // Ends that the JSON lacks become null, which is no end.
    return new NumericRangeFilter(json.filteredObjectId, json.filteredObjectName)._readRange(
      json,
      json.minValue,
      json.maxValue,
    );
  }

  override toJSON(): FilterJSON {
    return {
      ...super.toJSON(),
      minValue: this.getMin(),
      maxValue: this.getMax(),
      excludeNull: this.isExcludeNull(),
    };
  }

  override clone(): NumericRangeFilter {
    return NumericRangeFilter.fromJSON(this.toJSON());
  }
}
export default NumericRangeFilter;
