/*
 * Lets a toggle button tell a toolbar how it may overflow, and adapts its text and tooltip to
 * where it is shown. As in the plain button variant, the decisions are left to `iconInToolbar`.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { OverflowToolbarConfig } from './overflowToolbar/configs.ts';
import iconInToolbar from './overflowToolbar/iconInToolbar.ts';
import { ToggleButton } from './ToggleButton.ts';
import ToggleButtonRenderer from './ToggleButtonRenderer.ts';

/** A toggle button that shows only its icon in a toolbar, and its text too in the overflow area. */
export class OverflowToolbarToggleButton extends ToggleButton {
  static {
    declareClass(this, 'kaw.m.OverflowToolbarToggleButton', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.f.IShellBar', 'kaw.m.IOverflowToolbarContent'],
      },
      renderer: ToggleButtonRenderer,
    });
  }

  constructor(...args: Arguments<OverflowToolbarToggleButton>) {
    super(...args);
  }

  declare _bInOverflow: boolean | undefined;

  getOverflowToolbarConfig(): OverflowToolbarConfig {
    // Compared with the plain button, `pressed` is added to the properties unrelated to size,
    // since toggling changes the state of the button and not its text or icon.
    return iconInToolbar.getConfig(this, ['enabled', 'type', 'accesskey', 'pressed']);
  }

  override _getText(): string {
    return iconInToolbar.getText(this);
  }

  override _getTooltip(): string {
    return iconInToolbar.getTooltip(this, super._getTooltip());
  }
}

export default OverflowToolbarToggleButton;
