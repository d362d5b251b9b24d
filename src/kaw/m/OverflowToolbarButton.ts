/*
 * Lets a button tell a toolbar how it may overflow, and adapts its text and tooltip to where it is
 * shown. The class holds no logic for this: each of its overrides passes the button to
 * `iconInToolbar`, which the toggle variant uses in the same way.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Button } from './Button.ts';
import ButtonRenderer from './ButtonRenderer.ts';
import type { OverflowToolbarConfig } from './overflowToolbar/configs.ts';
import iconInToolbar from './overflowToolbar/iconInToolbar.ts';

/** A button that shows only its icon in a toolbar, and its text too in the overflow area. */
export class OverflowToolbarButton extends Button {
  static {
    declareClass(this, 'kaw.m.OverflowToolbarButton', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.f.IShellBar', 'kaw.m.IOverflowToolbarContent'],
      },
      renderer: ButtonRenderer,
    });
  }

  constructor(...args: Arguments<OverflowToolbarButton>) {
    super(...args);
  }

  declare _bInOverflow: boolean | undefined;

  getOverflowToolbarConfig(): OverflowToolbarConfig {
    return iconInToolbar.getConfig(this, ['enabled', 'type', 'accesskey']);
  }

  override _getText(): string {
    return iconInToolbar.getText(this);
  }

  override _getTooltip(): string {
    // The inherited tooltip is fetched here and handed over, because `super` can be reached only
    // from within the class.
    return iconInToolbar.getTooltip(this, super._getTooltip());
  }
}

export default OverflowToolbarButton;
