import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { ViewSettingsItem } from './ViewSettingsItem.ts';

/** A filter page that shows a control of its owner's, who also counts its filters and destroys it. */
export class ViewSettingsCustomItem extends ViewSettingsItem {
  static {
    declareClass(this, 'kaw.m.ViewSettingsCustomItem', {
      metadata: {
        library: 'kaw.m',
        properties: { filterCount: { type: 'int', defaultValue: 0 } },
        associations: { customControl: { type: 'kaw.ui.core.Control' } },
      },
    });
  }

  constructor(...args: Arguments<ViewSettingsCustomItem>) {
    super(...args);
  }
}

export default ViewSettingsCustomItem;
