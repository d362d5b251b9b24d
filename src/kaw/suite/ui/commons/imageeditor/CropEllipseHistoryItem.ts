/*
 * Keeps one elliptical crop for the history: centre, radii, and the sizes that SizedHistoryItem
 * adds. The constructor passes the values on with a type check for each, and the getters read them
 * from _values.
 */
import { declareClass } from '../../../../ui/base/declareClass.ts';
import { SizedHistoryItem, type SizeValues } from './history/SizedHistoryItem.ts';

export interface EllipseValues extends SizeValues {
  /** The centre. */
  x: number;
  y: number;
  /** The radii. */
  rx: number;
  ry: number;
}

/** What an ellipse has left of the picture. */
export class CropEllipseHistoryItem extends SizedHistoryItem<EllipseValues> {
  static {
    declareClass(this, 'kaw.suite.ui.commons.imageeditor.CropEllipseHistoryItem');
  }

  /**
   * A radius is not checked against the width and height, which ImageEditor rounds separately.
   */
  constructor(values?: EllipseValues) {
    super(values, {
      x: ['number', 'X must be a number.'],
      y: ['number', 'Y must be a number.'],
      rx: ['number', 'RX value must be a number.'],
      ry: ['number', 'RY value must be a number.'],
      ...SizedHistoryItem.checks,
    });
  }

  getX(): number {
    return this._values.x;
  }

  getY(): number {
    return this._values.y;
  }

  getRx(): number {
    return this._values.rx;
  }

  getRy(): number {
    return this._values.ry;
  }
}
export default CropEllipseHistoryItem;
