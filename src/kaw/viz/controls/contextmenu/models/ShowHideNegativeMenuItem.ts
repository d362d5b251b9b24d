/*
 * Switches the display of negative values through a property of the plot area. The entry is
 * offered while the dataset holds a negative measure value, which is looked up each time the menu
 * is built.
 */
import className from '../../common/utils/className.ts';
import VizUtils from '../../common/utils/VizUtils.ts';
import type { ModelProvider, ProxyProvider } from './MenuItem.ts';
import SwitchMenuItem from './SwitchMenuItem.ts';

/** For charts of shares, in which values below zero have no place. */
export class ShowHideNegativeMenuItem extends SwitchMenuItem {
  static {
    className(this, 'kaw.viz.controls.contextmenu.models.ShowHideNegativeMenuItem');
  }

  constructor(model: ModelProvider, proxy: ProxyProvider) {
    super('NEGATIVE', model, proxy);
  }

  override isVisible(): boolean {
    return VizUtils.hasNegativeMeasureValue(this._proxy().getDataset(), this._model().type() ?? '');
  }

  protected override _isShown(): boolean {
    // A missing setting counts as off, so the first click writes true.
    return this._properties().plotArea?.showNegativeValues === true;
  }

  protected override _toggle(): void {
    this._proxy().setProperties({ plotArea: { showNegativeValues: !this._isShown() } });
  }
}
export default ShowHideNegativeMenuItem;
