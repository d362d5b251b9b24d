import { declareClass } from '../../../../ui/base/declareClass.ts';
import { CropHistoryItem } from './history/CropHistoryItem.ts';

/** What a shape of the user's own has left of the picture. */
export class CropCustomShapeHistoryItem extends CropHistoryItem {
  static {
    declareClass(this, 'kaw.suite.ui.commons.imageeditor.CropCustomShapeHistoryItem');
  }
}
export default CropCustomShapeHistoryItem;
