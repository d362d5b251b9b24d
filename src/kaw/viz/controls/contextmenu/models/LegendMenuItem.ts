/*
 * Switches the legend of a chart, and with it the size legend of geo and bubble charts. It is
 * offered on either legend as well as for the chart as a whole.
 */
import className from '../../common/utils/className.ts';
import type { ModelProvider, ProxyProvider } from './MenuItem.ts';
import SwitchMenuItem from './SwitchMenuItem.ts';

type Type = string | null | undefined;

const ZONES: readonly unknown[] = ['legend', 'sizeLegend'];

export class LegendMenuItem extends SwitchMenuItem {
  static {
    className(this, 'kaw.viz.controls.contextmenu.models.LegendMenuItem');
  }

  constructor(model: ModelProvider, proxy: ProxyProvider) {
    super('LEGEND', model, proxy);
  }

  override supportPropertyZone(type: Type, zone: Type): boolean {
    return ZONES.includes(zone) || super.supportPropertyZone(type, zone);
  }

  protected override _isShown(type: Type): boolean {
    const { legend, sizeLegend } = this._properties();
    // The size legend counts for geo types alone. There, a legend that is shown beside a size
    // legend with visible: false gives false.
    const isSizeShown = !type?.includes('geo') || !sizeLegend || sizeLegend.visible !== false;
    return legend?.visible !== false && isSizeShown;
  }

  protected override _toggle(): void {
    const { legend, sizeLegend, geomap } = this._properties();
    const type = this._model().type() ?? '';
    let visible = false;
    if (legend || sizeLegend) {
      // A legend without a visible setting counts as shown, so the click hides it. With neither
      // legend present, the first layer of the map decides, and a missing legendVisible there
      // leads to true.
      visible = (legend ?? sizeLegend).visible === false;
    } else if (geomap) {
      visible = !geomap.layers?.[0]?.options?.legendVisible;
    }
    this._proxy().setProperties({
      legend: { visible },
      ...(/geo|bubble/.test(type) && { sizeLegend: { visible } }),
    });
  }
}
export default LegendMenuItem;
