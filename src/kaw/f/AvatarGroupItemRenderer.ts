/*
 * Writes the item's box around its inner avatar. The size class is read from that avatar, so the
 * item's onBeforeRendering must have copied the group's size before.
 */
import writeTooltip from '../m/shared/writeTooltip.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { AvatarGroupItem } from './AvatarGroupItem.ts';

const AvatarGroupItemRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, item: AvatarGroupItem): void {
    rm.openStart('div', item).class('kawFAvatarGroupItem');
    rm.class(`kawFAvatarGroupItem${item._avatar.getDisplaySize()}`);
    if (item._isFocusable()) {
      rm.attr('tabindex', 0);
    }
    writeTooltip(rm, item);
    rm.openEnd().renderControl(item._avatar).close('div');
  },
};

export default AvatarGroupItemRenderer;
