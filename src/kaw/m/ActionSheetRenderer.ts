/*
 * Writes an action sheet as one div holding its buttons in the order the sheet hands them out,
 * followed on phones by the cancel button. Each button goes through renderEntry, which adds a text
 * with its position when accessibility is enabled. Both methods read the same list from the sheet,
 * so order and numbering agree.
 */
import ControlBehavior from '../ui/core/ControlBehavior.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import Device from '../ui/Device.ts';
import type { ActionSheet } from './ActionSheet.ts';
import type { Button } from './Button.ts';
import getText from './shared/getText.ts';
import writeTooltip from './shared/writeTooltip.ts';

const ActionSheetRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, sheet: ActionSheet): void {
    const buttons = sheet._getAllButtons();
    // An icon on a hidden button does not count, as nobody sees it beside the others.
    const hasIcons = buttons.some((button) => button.getVisible() && button.getIcon());
    rm.openStart('div', sheet).class('kawMActionSheet');
    rm.class(hasIcons ? 'kawMActionSheetMixedButtons' : '');
    writeTooltip(rm, sheet);
    rm.accessibilityState({ role: 'presentation' }).openEnd();

    for (const button of buttons) {
      ActionSheetRenderer.renderEntry(rm, sheet, button);
    }
    ActionSheetRenderer.renderCancelButton(rm, sheet);
    rm.close('div');
  },

  /** With its position for screen readers. */
  renderEntry(rm: RendererInterface, sheet: ActionSheet, entry: Button): void {
    rm.renderControl(entry);
    if (ControlBehavior.isAccessibilityEnabled() && entry.getVisible()) {
      // Hidden buttons are not numbered: with A, a hidden B and C, the entry C gets position 2 of
      // 2.
      const visible = sheet._getAllButtons().filter((button) => button.getVisible());
      const position = getText(
        'ACTIONSHEET_BUTTON_INDEX',
        visible.indexOf(entry) + 1,
        visible.length,
      );
      rm.renderControl(sheet._positionTexts.get(entry)?.setText(position));
    }
  },

  renderCancelButton(rm: RendererInterface, sheet: ActionSheet): void {
    if (Device.system.phone && sheet.getShowCancelButton()) {
      rm.renderControl(sheet._getCancelButton());
    }
  },
};

export default ActionSheetRenderer;
