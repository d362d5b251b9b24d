/*
 * Switches the data labels of a chart on and off. Reading and writing both ask the model for the
 * present type, so they agree on where the setting lies.
 */
import className from '../../common/utils/className.ts';
import InfoChartIds from '../../common/utils/InfoChartIds.ts';
import type { ModelProvider, ProxyProvider } from './MenuItem.ts';
import SwitchMenuItem from './SwitchMenuItem.ts';

/** The engine of info charts has the labels of data below the plot area. */
export class DataLabelMenuItem extends SwitchMenuItem {
  static {
    className(this, 'kaw.viz.controls.contextmenu.models.DataLabelMenuItem');
  }

  constructor(model: ModelProvider, proxy: ProxyProvider) {
    super('DATALABELS', model, proxy);
  }

  protected override _isShown(): boolean {
    const { dataLabel, plotArea } = this._properties();
    // Labels count as hidden unless visible is exactly true. With no setting at all, the first
    // toggle therefore writes visible: true.
    return (this._isInfoChart() ? plotArea?.dataLabel : dataLabel)?.visible === true;
  }

  protected override _toggle(): void {
    const dataLabel = { visible: !this._isShown() };
    this._proxy().setProperties(this._isInfoChart() ? { plotArea: { dataLabel } } : { dataLabel });
  }

  private _isInfoChart(): boolean {
    return InfoChartIds.isInfoChart(this._model().type());
  }
}
export default DataLabelMenuItem;
