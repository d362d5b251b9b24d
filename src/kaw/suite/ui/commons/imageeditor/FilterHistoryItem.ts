/*
 * Keeps one colour filter for the history as a function name, an amount and its unit. It inherits
 * compare, which answers false, so two equal filters still count as different edits.
 */
import { declareClass } from '../../../../ui/base/declareClass.ts';
import { HistoryItem } from './HistoryItem.ts';

export interface FilterValues {
  /** The name of a CSS filter function. */
  type: string;
  value: number;
  unit: string;
}

/** A change of the colours. */
export class FilterHistoryItem extends HistoryItem<FilterValues> {
  static {
    declareClass(this, 'kaw.suite.ui.commons.imageeditor.FilterHistoryItem');
  }

  /**
   * Without values, all three checks fail and are reported, but the entry is still made.
   */
  constructor(values?: FilterValues) {
    super(values, {
      type: ['string', 'Filter type must be a string.'],
      value: ['number', 'Filter value must be a number.'],
      unit: ['string', 'Filter unit must be a string.'],
    });
  }

  getType(): string {
    return this._values.type;
  }

  getValue(): number {
    return this._values.value;
  }

  getUnit(): string {
    return this._values.unit;
  }
}
export default FilterHistoryItem;
