/** The items of an object card that show one control for each entry of a list. */
import type { Control } from '../../../core/Control.ts';
import applyManifestValues from '../../util/applyManifestValues.ts';
import iconSettings from '../list/iconSettings.ts';
import type { IconSection } from '../list/sections.ts';
import type { ObjectContent } from '../ObjectContent.ts';
import type { ObjectItem } from './sections.ts';

/**
 * Both methods return undefined for an item without a template; `createValue` passes that on, and
 * `createGroup` then leaves out the value.
 */
const listItems = {
  icons(item: ObjectItem, content: ObjectContent): Control | undefined {
    const { template, size } = item;
    if (!template) {
      return undefined;
    }
    const AvatarGroup = kaw.ui.requireSync('kaw/f/AvatarGroup');
    const Avatar = kaw.ui.requireSync('kaw/ui/integration/controls/IconGroupItem');

    const group = new AvatarGroup({
      groupType: 'Individual',
      // The group receives the press and passes it to the avatar that was hit, which carries the
      // actions. Presses on other parts, or on a disabled avatar, do nothing.
      press(event) {
        const avatar = event.getParameter('eventSource');
        if (avatar instanceof Avatar && avatar.getEnabled()) {
          avatar.firePress();
        }
      },
    }).setProperty('_interactive', !!template.actions);
    // Disabled, so it shows that there are more icons but can't be pressed.
    group._oShowMoreButton.setType('Transparent').setEnabled(false);

    // Just these three settings are used. The size is set on the group for its avatars together,
    // and a template without an icon is read as an empty section.
    const { src, initials, tooltip } = iconSettings((template.icon ?? {}) as IconSection, content);
    const avatar = applyManifestValues(new Avatar(), { src, initials, tooltip });
    content._attachItemActions(avatar, template.actions);
    // The avatar is the template that the binding clones for each entry, so its values and actions
    // are set before this call.
    content._lists.bind(item, group, 'items', avatar);
    return applyManifestValues(group, { avatarDisplaySize: size || 'XS' });
  },

  buttons(item: ObjectItem, content: ObjectContent): Control | undefined {
    if (!item.template) {
      return undefined;
    }
    const { icon, text, tooltip, visible, actions } = item.template;
    const Toolbar = kaw.ui.requireSync('kaw/m/OverflowToolbar');
    const Button = kaw.ui.requireSync('kaw/m/Button');

    const toolbar = new Toolbar({ style: 'Clear' }).addStyleClass('kawUiIntCardObjectButtonGroup');
    // Text and tooltip stand in for each other: a template with only the tooltip "Call" gives a
    // button that also has "Call" as its text.
    const button = applyManifestValues(new Button({ type: 'Transparent' }), {
      icon: content._formatSource(icon),
      text: text || tooltip,
      tooltip: tooltip || text,
      visible,
    });
    content._attachItemActions(button, actions);
    // Besides binding the buttons, this records the toolbar as the owner of the list, from which
    // `describeItem` later gets the entry paths.
    content._lists.bind(item, toolbar, 'content', button);
    return toolbar;
  },
};

export default listItems;
