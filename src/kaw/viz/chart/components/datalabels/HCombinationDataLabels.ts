import BarDataLabels from './BarDataLabels.ts';
import type Label from './Label.ts';
import withMarkers from './withMarkers.ts';

/** The labels of a lying combination: a bar's at its end, a marker's beside it. */
export class HCombinationDataLabels extends withMarkers(BarDataLabels) {
  override isDataLabelOutOfDataPoint(label: Label): boolean {
    return this._isMarker(label.dataPoint) || super.isDataLabelOutOfDataPoint(label);
  }
}

export default HCombinationDataLabels;
