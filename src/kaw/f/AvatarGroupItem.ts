/*
 * Wraps one avatar control and copies the item's own picture, initials and colour into it before
 * each rendering, along with the sizes that its parent group sets. The group is looked up through
 * the parent each time, so an item that has moved takes the sizes of its new group. The group
 * class is needed here at run time for instanceof, while the group imports this one only as a
 * type.
 */
import { Avatar } from '../m/Avatar.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import { AvatarGroup } from './AvatarGroup.ts';
import AvatarGroupItemRenderer from './AvatarGroupItemRenderer.ts';

/** One avatar of a group, from which it has its size and its colour. */
export class AvatarGroupItem extends Control {
  static {
    declareClass(this, 'kaw.f.AvatarGroupItem', {
      metadata: {
        library: 'kaw.f',
        properties: {
          src: { type: 'kaw.ui.core.URI', group: 'Data', defaultValue: null },
          initials: { type: 'string', group: 'Data', defaultValue: null },
          _backgroundColor: {
            type: 'kaw.m.AvatarColor',
            defaultValue: 'Accent1',
            visibility: 'hidden',
          },
        },
        aggregations: { _avatar: { type: 'kaw.m.Avatar', multiple: false, visibility: 'hidden' } },
      },
      renderer: AvatarGroupItemRenderer,
    });
  }

  constructor(...args: Arguments<AvatarGroupItem>) {
    super(...args);
  }

  declare _avatar: Avatar;

  override init(): void {
    this._avatar = new Avatar(this.getId('avatar'));
    this.setAggregation('_avatar', this._avatar);
  }

  override onBeforeRendering(): void {
    const group = this._getGroup();
    // The inner avatar holds only copies, so one of these values set on it directly is overwritten
    // here.
    this._avatar
      .setSrc(this.getSrc())
      .setInitials(this.getInitials())
      .setBackgroundColor(this.getProperty('_backgroundColor'))
      .setDisplaySize(group?.getAvatarDisplaySize())
      .setCustomDisplaySize(group?.getAvatarCustomDisplaySize())
      .setCustomFontSize(group?.getAvatarCustomFontSize());
  }

  _isFocusable(): boolean {
    const group = this._getGroup();
    // The group's `_updateNavigation` hands over its items under the same condition; the two must
    // agree.
    return !!group?._isInteractive() && group.getGroupType() === 'Individual';
  }

  _getGroup(): AvatarGroup | undefined {
    const parent = this.getParent();
    return parent instanceof AvatarGroup ? parent : undefined;
  }
}
export default AvatarGroupItem;
