/*
 * Keeps for the history in which directions a picture was mirrored. The two flags are independent;
 * with both set, the result equals a half turn.
 */
import { declareClass } from '../../../../ui/base/declareClass.ts';
import { HistoryItem } from './HistoryItem.ts';

export interface FlipValues {
  vertical: boolean;
  horizontal: boolean;
}

/** The picture in a mirror. */
export class FlipHistoryItem extends HistoryItem<FlipValues> {
  static {
    declareClass(this, 'kaw.suite.ui.commons.imageeditor.FlipHistoryItem');
  }

  /**
   * Both flags must be given: a missing one is reported, not taken as false.
   */
  constructor(values?: FlipValues) {
    super(values, {
      vertical: ['boolean', 'Vertical must be a boolean.'],
      horizontal: ['boolean', 'Horizontal value must be a bolean.'],
    });
  }

  getVertical(): boolean {
    return this._values.vertical;
  }

  getHorizontal(): boolean {
    return this._values.horizontal;
  }
}
export default FlipHistoryItem;
