/*
 * Keeps the size before and after an edit as plain numbers, and offers the checks for all four so
 * that a subclass can spread them into its own, as the crop entry does beside x and y.
 */
import { HistoryItem } from '../HistoryItem.ts';

export interface SizeValues {
  width: number;
  height: number;
  oldWidth: number;
  oldHeight: number;
}

/** An edit after which the picture has another size. */
export abstract class SizedHistoryItem<Values extends SizeValues> extends HistoryItem<Values> {
  static readonly checks: Record<keyof SizeValues, [type: string, message: string]> = {
    width: ['number', 'Width must be a number.'],
    height: ['number', 'Height value must be a number.'],
    oldWidth: ['number', 'Old width value must be a number.'],
    oldHeight: ['number', 'Old height value must be a number.'],
  };

  getWidth(): number {
    return this._values.width;
  }

  getHeight(): number {
    return this._values.height;
  }

  getOldWidth(): number {
    return this._values.oldWidth;
  }

  getOldHeight(): number {
    return this._values.oldHeight;
  }

  /**
   * Only the new size is handed on for comparing; the old one has no say.
   */
  override compare(other: HistoryItem): boolean {
    return this._compare(other, ['getWidth', 'getHeight']);
  }
}
export default SizedHistoryItem;
