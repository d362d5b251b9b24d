import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import IconPool from '../ui/core/IconPool.ts';
import { MenuButton } from './MenuButton.ts';
import MenuButtonRenderer from './MenuButtonRenderer.ts';

/** A menu button that shows only its icon in a toolbar, and its text too in the overflow area. */
export class OverflowToolbarMenuButton extends MenuButton {
  static {
    declareClass(this, 'kaw.m.OverflowToolbarMenuButton', {
      metadata: { library: 'kaw.m' },
      renderer: MenuButtonRenderer,
    });
  }

  constructor(...args: Arguments<OverflowToolbarMenuButton>) {
    super(...args);
  }

  declare _bInOverflow: boolean | undefined;

  /** Without an icon there would be nothing to see. */
  override _getShownText(text: string): string {
    return this._bInOverflow || !this.getIcon() ? text : '';
  }

  override _getShownTooltip(): string {
    const tooltip = super._getShownTooltip();
    if (this._bInOverflow) {
      return tooltip === this.getText() ? '' : tooltip;
    }
    const icon = IconPool.getIconInfo(this.getIcon());
    return tooltip || icon?.text || icon?.name || '';
  }
}

export default OverflowToolbarMenuButton;
