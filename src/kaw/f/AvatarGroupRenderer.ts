/*
 * Draws the shown items and, if some are left over, the more button after them. It only reads the
 * group's state: the count and the automatic width come from the measuring that followed an
 * earlier rendering, so the first run shows all items.
 */
import writeTooltip from '../m/shared/writeTooltip.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { AvatarGroup } from './AvatarGroup.ts';

const CSS_CLASS = 'kawFAvatarGroup';

const AvatarGroupRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, group: AvatarGroup): void {
    // Both lists come from one cut, so an item is either drawn or counted as hidden.
    const shown = group._getShownItems();
    const hidden = group.getItems().slice(shown.length);

    rm.openStart('div', group)
      .class(CSS_CLASS)
      .class(CSS_CLASS + group.getGroupType());
    rm.class(CSS_CLASS + group.getAvatarDisplaySize());
    rm.class(hidden.length ? `${CSS_CLASS}ShowMore` : '');
    rm.class(group._isInteractive() ? '' : `${CSS_CLASS}NonInteractive`);
    rm.style('width', group._hasAutoWidth ? 'auto' : '');
    if (group.getGroupType() === 'Group') {
      // With 12 items of which 4 are shown, the text gets 4 and 8.
      const label = group._getText('AVATARGROUP_NUMBER_OF_AVATARS', shown.length, hidden.length);
      rm.attr('role', 'button').accessibilityState({ label });
      writeTooltip(rm, group);
    }
    if (group.getAvatarDisplaySize() === 'Custom') {
      for (const name of ['height', 'min-width', 'line-height']) {
        rm.style(name, group.getAvatarCustomDisplaySize());
      }
      rm.style('font-size', group.getAvatarCustomFontSize());
    }
    rm.openEnd();
    for (const item of shown) {
      rm.renderControl(item);
    }
    if (hidden.length) {
      rm.renderControl(group._oShowMoreButton);
    }
    rm.close('div');
  },
};

export default AvatarGroupRenderer;
