import type { Control } from '../../../ui/core/Control.ts';

const KEY = Symbol();

/** Kept for callers that ask for a legend apart from its chart: charts place their legends themselves. */
export class ResponsiveLegend {
  readonly _oLegendControl: Control;

  private constructor(legend: Control, key: symbol) {
    if (key !== KEY) {
      throw new Error('A ResponsiveLegend is made by createInstance');
    }
    this._oLegendControl = legend;
  }

  static createInstance(legend: Control): ResponsiveLegend {
    return new ResponsiveLegend(legend, KEY);
  }

  show(): void {}

  hide(): void {}

  setOpenBy(_control: Control): void {}
}

export default ResponsiveLegend;
