/** The control that shows a cell of a table card. The first of its keys that is set decides which. */
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import { Text } from '../../../../m/Text.ts';
import type { Control } from '../../../core/Control.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import cardLog from '../../util/cardLog.ts';
import type { BaseContent } from '../BaseContent.ts';
import iconSettings from '../list/iconSettings.ts';
import type { ColumnSection, LinkSection } from '../list/sections.ts';

type Create = (cell: ColumnSection, content: BaseContent) => Control;

/** A card runs the modules of only those controls that it shows. */
const KINDS: [key: keyof ColumnSection, create: Create][] = [
  ['identifier', createIdentifier],
  ['actions', createLink],
  ['state', createStatus],
  ['value', ({ value }) => new Text({ text: value })],
  ['icon', createAvatar],
  ['progressIndicator', createProgress],
];

const cells = {
  // Brings the older link forms into the shape of actions first, then lets the first matching
  // entry of `KINDS` build the control.
  create(section: ColumnSection, content: BaseContent): Control {
    if (isLinkRecord(section.identifier)) {
      cardLog.warning("Usage of object type for column property 'identifier' is deprecated.");
    } else if (section.url && !section.identifier) {
      // With an identifier there is no such warning, since `withLinkAction` then disregards the
      // `url` of the cell.
      cardLog.warning(
        "Usage of column property 'url' is deprecated. Use card actions for navigation.",
      );
    }
    // This has to come before the search, because it can add `actions`. A cell with `url` and
    // `value` thereby matches 'actions' ahead of 'value' and becomes a link, not a plain text.
    const cell = cells.withLinkAction(section);
    // Zero counts as set, so `{ value: 0 }` shows a 0. Other falsy values are passed over: `{
    // value: '', icon }` goes on to the avatar.
    const [, create] = KINDS.find(([key]) => cell[key] || Object.is(cell[key], 0)) ?? [];
    // A cell with no key set still gets a control, an empty text.
    return create?.(cell, content) ?? new Text();
  },

  /** The older ways to make a cell a link mean a navigation action. */
  withLinkAction(cell: ColumnSection): ColumnSection {
    // An identifier record brings its own `url` and `target`. Any other identifier that is set
    // gives no link, and without one the cell itself is asked.
    const link: LinkSection = isLinkRecord(cell.identifier)
      ? cell.identifier
      : cell.identifier
        ? {}
        : cell;
    const { url, target } = link;
    // The navigation action takes the place of actions that the cell already has. The result is a
    // copy, so the section from the manifest stays unchanged.
    return url
      ? {
          ...cell,
          actions: [{ type: 'Navigation', parameters: { url, ...(target && { target }) } }],
        }
      : cell;
  },
};

/**
 * A binding info is a plain object too, but stands for a value, so it has to be ruled out.
 */
function isLinkRecord(identifier: ColumnSection['identifier']): identifier is LinkSection {
  return isPlainObject(identifier) && !BindingHelper.isBindingInfo(identifier);
}

/**
 * The title comes from `value`; `identifier` has only led to the choice of this control.
 */
function createIdentifier(
  { value, additionalText, actions }: ColumnSection,
  content: BaseContent,
): Control {
  const ObjectIdentifier = kaw.ui.requireSync('kaw/m/ObjectIdentifier');
  const identifier = new ObjectIdentifier({
    title: value,
    text: additionalText,
    titleActive: !!actions,
  });
  if (actions) {
    content.getActions()?.attach({
      area: 'ContentItemDetail',
      actions,
      control: content,
      actionControl: identifier,
      enabledPropertyName: 'titleActive',
      eventName: 'titlePress',
    });
  }
  return identifier;
}

function createLink({ value, actions }: ColumnSection, content: BaseContent): Control {
  const Link = kaw.ui.requireSync('kaw/m/Link');
  const link = new Link({ text: value });
  content.getActions()?.attach({
    area: 'ContentItemDetail',
    actions,
    control: content,
    actionControl: link,
    enabledPropertyName: 'enabled',
  });
  return link;
}

/**
 * As 'state' stands before 'value' in `KINDS`, a value with a state comes here and is the text of
 * the status.
 */
function createStatus({ value, state, showStateIcon, customStateIcon }: ColumnSection): Control {
  const ObjectStatus = kaw.ui.requireSync('kaw/ui/integration/controls/ObjectStatus');
  return new ObjectStatus({ text: value, state, showStateIcon, icon: customStateIcon });
}

function createAvatar({ icon = {} }: ColumnSection, content: BaseContent): Control {
  const Avatar = kaw.ui.requireSync('kaw/m/Avatar');
  // The size is set after the spread, so it wins over a `displaySize` from `iconSettings`.
  return new Avatar({
    ...iconSettings(icon, content),
    displaySize: icon.size || 'XS',
  }).addStyleClass('kawFCardIcon');
}

function createProgress({
  progressIndicator: { percent, text, state } = {},
}: ColumnSection): Control {
  const ProgressIndicator = kaw.ui.requireSync('kaw/m/ProgressIndicator');
  return new ProgressIndicator({ percentValue: percent, displayValue: text, state });
}

export default cells;
