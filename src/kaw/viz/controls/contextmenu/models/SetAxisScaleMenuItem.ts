/*
 * Offers the axis scale settings for charts that have value axes. A click passes the zone on to
 * the proxy, which receives no zone when the menu was opened for the whole chart.
 */
import className from '../../common/utils/className.ts';
import VizUtils from '../../common/utils/VizUtils.ts';
import menuItemTable from '../menuItemTable.ts';
import MenuItem, { type ModelProvider, type ProxyProvider } from './MenuItem.ts';

type Type = string | null | undefined;

/** Opens the settings of the value axes, or of the one under the pointer. */
export class SetAxisScaleMenuItem extends MenuItem {
  static {
    className(this, 'kaw.viz.controls.contextmenu.models.SetAxisScaleMenuItem');
  }

  private readonly _model: ModelProvider;

  constructor(model: ModelProvider, proxy: ProxyProvider) {
    super('setAxisScale', menuItemTable.textOf('SETAXISSCALE'));
    this._model = model;
    this.clickHandler((_type, zone) => proxy().setAxisScale(zone));
  }

  isChecked(): boolean {
    return false;
  }

  override supportPropertyZone(type: Type, zone: Type): boolean {
    // Whether a zone is a value axis depends on the chart type, which is taken from the model and
    // not from the argument.
    const isValueAxis = !!zone && VizUtils.isValueAxis(this._model().type(), zone);
    return isValueAxis || super.supportPropertyZone(type, zone);
  }

  /**
   * A missing list of axes counts as an empty one, and both hide the entry.
   */
  override isVisible(): boolean {
    return !!VizUtils.getValueAxis(this._model().type())?.length;
  }
}
export default SetAxisScaleMenuItem;
