/*
 * Turns the description of one strip item into a control, chosen by its type, and hands its values
 * over through `applyManifestValues`. Spacers return early; the other kinds also get layout data
 * for the overflow. Classes for spacer, label and link are loaded when such an item first occurs.
 */
import { Button } from '../../../../m/Button.ts';
import { OverflowToolbarButton } from '../../../../m/OverflowToolbarButton.ts';
import { OverflowToolbarLayoutData } from '../../../../m/OverflowToolbarLayoutData.ts';
import type { Control } from '../../../core/Control.ts';
import type { HasPopup } from '../../../core/library.ts';
import type { ActionsStripItem } from '../../manifest.ts';
import applyManifestValues from '../../util/applyManifestValues.ts';

/** The control for an item of an actions strip, as yet without its action. */
function createItem(item: ActionsStripItem): Control {
  if (item.type === 'ToolbarSpacer') {
    const Spacer = kaw.ui.requireSync('kaw/m/ToolbarSpacer');
    return applyManifestValues(new Spacer(), { visible: item.visible });
  }

  // An unknown or missing type falls through to a button.
  const create =
    item.type === 'Label' ? createLabel : item.type === 'Link' ? createLink : createButton;
  const layoutData = applyManifestValues(new OverflowToolbarLayoutData(), {
    group: item.overflowGroup,
    priority: item.overflowPriority,
  });
  // Group and priority belong to the layout data and not to the control, so they are attached here
  // for all three kinds alike.
  return create(item).setLayoutData(layoutData);
}

export default createItem;

function createLabel({ text, tooltip, visible }: ActionsStripItem): Control {
  const Label = kaw.ui.requireSync('kaw/m/Label');
  return applyManifestValues(new Label(), { text, tooltip, visible });
}

function createLink(item: ActionsStripItem): Control {
  const { text, tooltip, icon, visible } = item;
  const Link = kaw.ui.requireSync('kaw/m/Link');
  return applyManifestValues(new Link(), {
    text,
    tooltip,
    icon,
    visible,
    ariaHasPopup: popupOf(item),
  });
}

/** A button that shows only its icon still needs a text for the overflow menu, and a tooltip. */
function createButton(item: ActionsStripItem): Control {
  const { text, tooltip, icon, visible } = item;
  const values = { icon, visible, type: item.buttonType, ariaHasPopup: popupOf(item) };

  // An icon alone is shown if it is preferred or if there is no text. Text and tooltip then stand
  // in for each other: with only the tooltip "Edit", both become "Edit".
  return icon && (item.preferIcon || !text)
    ? applyManifestValues(new OverflowToolbarButton(), {
        ...values,
        text: text || tooltip,
        tooltip: tooltip || text,
      })
    : applyManifestValues(new Button(), { ...values, text, tooltip });
}

function popupOf({ ariaHasPopup, actions }: ActionsStripItem): ActionsStripItem['ariaHasPopup'] {
  // Only the first action is looked at, and a value given in the item overrides the derived one.
  const derived: HasPopup = actions?.[0]?.type === 'ShowCard' ? 'Dialog' : 'None';
  return ariaHasPopup ?? derived;
}
