/*
 * Switches the title of a chart on and off by writing the opposite of what is read.
 */
import className from '../../common/utils/className.ts';
import type { ModelProvider, ProxyProvider } from './MenuItem.ts';
import SwitchMenuItem from './SwitchMenuItem.ts';

export class ShowHideTitleMenuItem extends SwitchMenuItem {
  static {
    className(this, 'kaw.viz.controls.contextmenu.models.ShowHideTitleMenuItem');
  }

  constructor(model: ModelProvider, proxy: ProxyProvider) {
    super('TITLE', model, proxy);
  }

  protected override _isShown(): boolean {
    // A title without a setting counts as shown, so the first click writes visible: false.
    return this._properties().title?.visible !== false;
  }

  protected override _toggle(): void {
    this._proxy().setProperties({ title: { visible: !this._isShown() } });
  }
}
export default ShowHideTitleMenuItem;
