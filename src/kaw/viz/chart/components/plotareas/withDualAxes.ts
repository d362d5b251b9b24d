import type { ChartData } from '../../views/ChartData.ts';
import DualAxes from './DualAxes.ts';
import type { PlotOptions } from './Plot.ts';
import type XYPlotArea from './XYPlotArea.ts';
import type { ValueAxisPlace } from './XYPlotArea.ts';

// biome-ignore lint/suspicious/noExplicitAny: mixed-in classes have to take any arguments
type AnyPlotArea = new (...args: any[]) => XYPlotArea;

/** Gives a plot area a second value axis, opposite the first. */
function withDualAxes<Base extends AnyPlotArea>(BaseClass: Base) {
  return class extends BaseClass {
    // biome-ignore lint/suspicious/noExplicitAny: mixed-in classes have to take any arguments
    constructor(...args: any[]) {
      super(...args);
      DualAxes.arrange(this);
    }

    override setData(data: ChartData): this {
      super.setData(data);
      DualAxes.applyColors(this, data);
      return this;
    }

    override _getPlotOptions(): PlotOptions {
      return { isDualValueAxis: true };
    }

    override _getValueAxisPlaces(): ValueAxisPlace[] {
      return DualAxes.placesIn(this);
    }
  };
}

export default withDualAxes;
