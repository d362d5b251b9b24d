/*
 * Translates an item template into one flat settings object for a list item. Title and description
 * may be a plain value, a binding or a section of their own, so they are first brought to one
 * record shape. The icon goes through `iconSettings`, whose avatar names are then mapped to the
 * icon properties of the list item, and each attribute becomes a status control of its own.
 */
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type { Settings } from '../../../base/declared.ts';
import type { ListContentItem } from '../../controls/ListContentItem.ts';
import type { ObjectStatus } from '../../controls/ObjectStatus.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import type { BaseContent } from '../BaseContent.ts';
import iconSettings from './iconSettings.ts';
import type { ItemSection, StatusSection, TextSection } from './sections.ts';

/** The settings of the list item for an item template, but for its chart and its actions. */
function itemSettings(item: ItemSection, content: BaseContent): Settings<ListContentItem> {
  const { info } = item;
  const description = toRecord(item.description);
  const icon = item.icon && iconSettings(item.icon, content);

  return {
    title: toRecord(item.title).value,
    description: description.value,
    descriptionVisible: description.visible,
    highlight: item.highlight,
    highlightText: item.highlightText,

    hasInfo: !!info,
    info: info?.value,
    infoState: info?.state,
    infoVisible: info?.visible,
    showInfoStateIcon: info?.showStateIcon,
    customInfoStatusIcon: info?.customStateIcon,

    icon: icon?.src,
    iconAlt: icon?.tooltip,
    iconDisplayShape: icon?.displayShape,
    iconFitType: icon?.imageFitType,
    iconVisible: icon?.visible,
    iconInitials: icon?.initials,
    iconSize: icon?.displaySize,
    iconBackgroundColor: icon?.backgroundColor,

    attributesLayoutType: item.attributesLayoutType,
    attributes: item.attributes?.map(createAttribute),
  };
}

function toRecord(text: ItemSection['title']): TextSection {
  return isRecord(text) ? text : { value: text };
}

function isRecord(text: ItemSection['title']): text is TextSection {
  // A binding info is a plain object as well. Without the second check, `{ path: 'Name' }` would
  // pass for a section, and its missing `value` would leave the line empty.
  return isPlainObject(text) && !BindingHelper.isBindingInfo(text);
}

function createAttribute({
  value,
  state,
  visible,
  showStateIcon,
  customStateIcon,
}: StatusSection): ObjectStatus {
  // Runs once for each attribute, so an item without attributes doesn't ask for the class.
  const Status = kaw.ui.requireSync('kaw/ui/integration/controls/ObjectStatus');
  return new Status({
    text: value,
    state,
    emptyIndicatorMode: 'On',
    visible,
    showStateIcon,
    icon: customStateIcon,
  });
}

export default itemSettings;
