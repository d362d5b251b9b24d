/*
 * Records a rotation as a history entry: the base class gets the values with a check that the
 * angle is a number, and the getter reads it back.
 */
import { declareClass } from '../../../../ui/base/declareClass.ts';
import { HistoryItem } from './HistoryItem.ts';

export interface RotateValues {
  /** Clockwise. */
  degrees: number;
}

/** A turn of the picture. */
export class RotateHistoryItem extends HistoryItem<RotateValues> {
  static {
    declareClass(this, 'kaw.suite.ui.commons.imageeditor.RotateHistoryItem');
  }

  constructor(values?: RotateValues) {
    super(values, {
      degrees: ['number', 'Degrees must be a number.'],
    });
  }

  getDegrees(): number {
    return this._values.degrees;
  }
}
export default RotateHistoryItem;
