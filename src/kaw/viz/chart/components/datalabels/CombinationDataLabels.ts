import ColumnDataLabels from './ColumnDataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import withMarkers from './withMarkers.ts';

/** The labels of an upright combination: a column's beyond its end, a marker's clear of its line. */
export class CombinationDataLabels extends withMarkers(ColumnDataLabels) {
  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    return super.hideConditional(
      labels.filter((label) => !this._lines.strike(label)),
      points,
    );
  }
}

export default CombinationDataLabels;
