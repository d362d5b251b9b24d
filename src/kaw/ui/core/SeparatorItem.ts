import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Item } from './Item.ts';

/** Begins a group of entries, with its text as their header. It can't be chosen. */
export class SeparatorItem extends Item {
  static {
    declareClass(this, 'kaw.ui.core.SeparatorItem', { metadata: { library: 'kaw.ui.core' } });
  }

  constructor(...args: Arguments<SeparatorItem>) {
    super(...args);
  }
}
export default SeparatorItem;
