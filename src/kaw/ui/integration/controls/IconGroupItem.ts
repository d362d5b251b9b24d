import '../library.ts';
import { AvatarGroupItem } from '../../../f/AvatarGroupItem.ts';
import AvatarGroupItemRenderer from '../../../f/AvatarGroupItemRenderer.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';

/** An avatar of a group that carries a card action of its own. The group tells it of a press. */
export class IconGroupItem extends AvatarGroupItem {
  static {
    declareClass(this, 'kaw.ui.integration.controls.IconGroupItem', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: { enabled: { type: 'boolean', defaultValue: true } },
        events: { press: {} },
      },
      renderer: AvatarGroupItemRenderer,
    });
  }

  constructor(...args: Arguments<IconGroupItem>) {
    super(...args);
  }
}

export default IconGroupItem;
