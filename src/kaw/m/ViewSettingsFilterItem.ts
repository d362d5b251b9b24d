import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { ViewSettingsItem } from './ViewSettingsItem.ts';

/** A filter page on which any number of values can be chosen. */
export class ViewSettingsFilterItem extends ViewSettingsItem {
  static {
    declareClass(this, 'kaw.m.ViewSettingsFilterItem', {
      metadata: {
        library: 'kaw.m',
        aggregations: { items: { type: 'kaw.m.ViewSettingsItem', multiple: true } },
      },
    });
  }

  constructor(...args: Arguments<ViewSettingsFilterItem>) {
    super(...args);
  }

  /** What is chosen stays so when other values come or go before it. */
  override _holdsUserState(): boolean {
    return true;
  }

  getFilterCount(): number {
    return this.getItems().filter((item) => item.getSelected()).length;
  }
}

export default ViewSettingsFilterItem;
