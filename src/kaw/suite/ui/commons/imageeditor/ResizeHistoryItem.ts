/*
 * Records a new picture size as a history entry, passing the values to the sized base class
 * together with that class's own checks.
 */
import { declareClass } from '../../../../ui/base/declareClass.ts';
import { SizedHistoryItem, type SizeValues } from './history/SizedHistoryItem.ts';

/** A new size of the picture. */
export class ResizeHistoryItem extends SizedHistoryItem<SizeValues> {
  static {
    declareClass(this, 'kaw.suite.ui.commons.imageeditor.ResizeHistoryItem');
  }

  constructor(values?: SizeValues) {
    super(values, SizedHistoryItem.checks);
  }
}
export default ResizeHistoryItem;
