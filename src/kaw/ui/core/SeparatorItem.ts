import { declareClass } from '../base/declareClass.ts';
import { Item } from './Item.ts';

/** Begins a group of entries, with its text as their header. It can't be chosen. */
export class SeparatorItem extends Item {
  static {
    declareClass(this, 'kaw.ui.core.SeparatorItem', { metadata: { library: 'kaw.ui.core' } });
  }
}
export default SeparatorItem;
