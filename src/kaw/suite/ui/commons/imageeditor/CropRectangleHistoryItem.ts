import { declareClass } from '../../../../ui/base/declareClass.ts';
import { CropHistoryItem } from './history/CropHistoryItem.ts';

/** What a rectangle has left of the picture. */
export class CropRectangleHistoryItem extends CropHistoryItem {
  static {
    declareClass(this, 'kaw.suite.ui.commons.imageeditor.CropRectangleHistoryItem');
  }
}
export default CropRectangleHistoryItem;
