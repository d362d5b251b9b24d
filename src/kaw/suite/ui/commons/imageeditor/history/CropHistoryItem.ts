import { SizedHistoryItem, type SizeValues } from './SizedHistoryItem.ts';

export interface CropValues extends SizeValues {
  x: number;
  y: number;
}

/** What a crop has left of the picture, by the rectangle around it. */
export abstract class CropHistoryItem extends SizedHistoryItem<CropValues> {
  constructor(values?: CropValues) {
    super(values, {
      x: ['number', 'X must be a number.'],
      y: ['number', 'Y must be a number.'],
      ...SizedHistoryItem.checks,
    });
  }

  getX(): number {
    return this._values.x;
  }

  getY(): number {
    return this._values.y;
  }
}
export default CropHistoryItem;
