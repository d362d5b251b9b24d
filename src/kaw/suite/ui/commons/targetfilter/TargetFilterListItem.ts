import { StandardListItem } from '../../../../m/StandardListItem.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import '../library.ts';

/** A value in a list of a target filter. */
export class TargetFilterListItem extends StandardListItem {
  static {
    declareClass(this, 'kaw.suite.ui.commons.targetfilter.TargetFilterListItem', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          key: { type: 'string', group: 'Data', defaultValue: '' },
          /** Of the quadrant. */
          index: { type: 'int', group: 'Data', defaultValue: 0 },
        },
      },
      renderer: 'kaw.m.StandardListItemRenderer',
    });
  }

  constructor(...args: Arguments<TargetFilterListItem>) {
    super(...args);
  }

  /** Hears of every change of the selection, also of those that fire nothing. */
  declare _onSelected: ((item: this, isSelected: boolean) => void) | undefined;

  override informSelectedChange(isSelected: boolean): void {
    super.informSelectedChange(isSelected);
    this._onSelected?.(this, isSelected);
  }
}
export default TargetFilterListItem;
