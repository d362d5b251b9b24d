import ControlBehavior from '../ui/core/ControlBehavior.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import Device from '../ui/Device.ts';
import type { ActionSheet } from './ActionSheet.ts';
import getText from './shared/getText.ts';
import writeTooltip from './shared/writeTooltip.ts';

const ActionSheetRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, sheet: ActionSheet): void {
    const buttons = sheet._getAllButtons();
    const visible = buttons.filter((button) => button.getVisible());
    rm.openStart('div', sheet).class('kawMActionSheet');
    rm.class(visible.some((button) => button.getIcon()) ? 'kawMActionSheetMixedButtons' : '');
    writeTooltip(rm, sheet);
    rm.accessibilityState({ role: 'presentation' }).openEnd();

    for (const button of buttons) {
      rm.renderControl(button);
      if (ControlBehavior.isAccessibilityEnabled() && button.getVisible()) {
        const position = getText(
          'ACTIONSHEET_BUTTON_INDEX',
          visible.indexOf(button) + 1,
          visible.length,
        );
        rm.renderControl(sheet._positionTexts.get(button)?.setText(position));
      }
    }
    if (Device.system.phone && sheet.getShowCancelButton()) {
      rm.renderControl(sheet._getCancelButton());
    }
    rm.close('div');
  },
};

export default ActionSheetRenderer;
