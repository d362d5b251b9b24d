/** What the buttons share that show their text only in the overflow area. */
import type { Button } from '../Button.ts';
import type { OverflowToolbarConfig } from './configs.ts';

interface MovingButton extends Button {
  _bInOverflow: boolean | undefined;
}

const iconInToolbar = {
  getConfig(button: MovingButton, propsUnrelatedToSize: string[]): OverflowToolbarConfig {
    return {
      canOverflow: true,
      propsUnrelatedToSize,
      autoCloseEvents: ['press'],
      onBeforeEnterOverflow: () => {
        button._bInOverflow = true;
      },
      onAfterExitOverflow: () => {
        button._bInOverflow = false;
      },
    };
  },

  /** Without an icon there would be nothing to see. */
  getText(button: MovingButton): string {
    return button._bInOverflow || !button._getAppliedIcon() ? button.getText() : '';
  },

  /** In the overflow area, a tooltip doesn't repeat the text. */
  getTooltip(button: MovingButton, tooltip: string): string {
    return button._bInOverflow && tooltip === button.getText() ? '' : tooltip;
  },
};

export default iconInToolbar;
