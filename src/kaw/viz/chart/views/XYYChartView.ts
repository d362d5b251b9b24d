import type PropertyManager from '../../framework/property/PropertyManager.ts';
import AxisText from '../components/axis/renderer/AxisText.ts';
import type { Paddings } from '../components/container/UIContainer.ts';
import XYYPlotArea from '../components/plotareas/XYYPlotArea.ts';
import type { TextStyle } from '../components/util/StyleUtils.ts';
import XYChartView from './XYChartView.ts';

/** The view of charts with categories and two value axes. */
export class XYYChartView extends XYChartView {
  override _getDataItems(): readonly string[] {
    return [...super._getDataItems(), 'valueAxis2', 'color2'];
  }

  override _createPlotContainer() {
    return {
      key: 'main',
      module: new XYYPlotArea(this._runtime, { renderType: this._renderType }),
    } as const;
  }

  /** A padding that is too small for the labels of both axes makes room for the larger ones. */
  override changePaddingTop(properties: PropertyManager, paddings: Paddings): void {
    const needed = ['valueAxis', 'valueAxis2'].map((axis) => {
      const style = properties.get<TextStyle | undefined>(`${axis}.label.style`);
      return style ? AxisText.measure('', style).height / 2 : 0;
    });
    const padding = paddings.propertyPaddingTopInPX ?? paddings.propertyPaddingInPX;
    if (typeof padding === 'number' && padding < Math.min(...needed)) {
      paddings.propertyPaddingTopInPX = Math.max(...needed);
    }
  }
}

export default XYYChartView;
