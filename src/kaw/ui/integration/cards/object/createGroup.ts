/*
 * Builds the box for one group of an object card. A title comes first, then the controls of the
 * items in their order: a label and the value from `createValue`, or a single row with an avatar
 * when the item has an icon. Values from the manifest are set through `applyManifestValues`, and
 * the visibility of the group is set on the finished box.
 */
import type { Avatar } from '../../../../m/Avatar.ts';
import { HBox } from '../../../../m/HBox.ts';
import { Label } from '../../../../m/Label.ts';
import { Text } from '../../../../m/Text.ts';
import { VBox } from '../../../../m/VBox.ts';
import type { Control } from '../../../core/Control.ts';
import applyManifestValues from '../../util/applyManifestValues.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import iconSettings from '../list/iconSettings.ts';
import type { IconSection } from '../list/sections.ts';
import type { ObjectContent } from '../ObjectContent.ts';
import createValue from './createValue.ts';
import type { GroupSection, ObjectItem } from './sections.ts';

/** The column of a group: its title, and the label and the value of each item. */
function createGroup(section: GroupSection, content: ObjectContent): VBox {
  const { title, titleMaxLines, visible, items = [] } = section;
  const group = new VBox({ renderType: 'Bare' }).addStyleClass('kawFCardObjectGroup');

  if (title) {
    // A line limit that is missing or 0 becomes one line.
    const text = applyManifestValues(new Text(), { text: title, maxLines: titleMaxLines || 1 });
    group.addItem(text.addStyleClass('kawFCardObjectItemTitle kawMTitle kawMTitleStyleAuto'));
    group.addStyleClass('kawFCardObjectGroupWithTitle');
  }
  for (const control of items.flatMap((item) => createItem(item, content))) {
    group.addItem(control);
  }
  return applyManifestValues(group, { visible });
}

export default createGroup;

/** Label and value, or the one row in which they stand beside their icon. */
function createItem(item: ObjectItem, content: ObjectContent): Control[] {
  const label = item.label ? createLabel(item) : undefined;
  // The label is made first and handed on, since input fields link it to their control.
  const value = createValue(item, content, label);
  if (value && !value.isA('kaw.m.Image')) {
    value.addStyleClass('kawFCardObjectItemValue');
  }
  // Either may be missing: an item can lack a label, and a list item without a template has no
  // value.
  const pair = [label, value].filter((control) => control !== undefined);
  if (!item.icon) {
    return pair;
  }

  const box = new VBox({ renderType: 'Bare', justifyContent: 'Center', items: pair });
  const row = new HBox({
    renderType: 'Bare',
    items: [createAvatar(item.icon, content), box.addStyleClass('kawFCardObjectItemPairContainer')],
  }).addStyleClass('kawFCardObjectItemLabel');
  // The row takes the visibility of the item too, or the avatar would stay when label and value
  // are hidden.
  return [applyManifestValues(row, { visible: item.visible })];
}

/** Hidden for as long as it has no text. */
function createLabel({ label, visible, labelWrapping, showColon }: ObjectItem): Label {
  // A missing flag counts as true, and a text that is null, undefined or empty hides the label. So
  // a bound label without data gives false, and turns to true once its text arrives, unless the
  // flag is false.
  const isShown = (flag: unknown, text: unknown) => !!(flag ?? true) && (text ?? '') !== '';
  return applyManifestValues(new Label().addStyleClass('kawFCardObjectItemLabel'), {
    text: label,
    visible: BindingHelper.formattedProperty([visible, label], isShown),
    wrapping: labelWrapping,
    showColon,
  });
}

function createAvatar(icon: IconSection, content: ObjectContent): Avatar {
  const avatar = new (kaw.ui.requireSync('kaw/m/Avatar'))();
  // The size stands after the spread settings so that it wins: an icon without a size gets "XS"
  // here.
  return applyManifestValues(avatar.addStyleClass('kawFCardObjectItemAvatar kawFCardIcon'), {
    ...iconSettings(icon, content),
    displaySize: icon.size || 'XS',
  });
}
