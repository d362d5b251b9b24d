import type { Point } from '../contracts.ts';
import BarDataLabels from './BarDataLabels.ts';
import DrawnLines from './DrawnLines.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';

/** The labels of a lying combination: a bar's at its end, a marker's beside it. */
export class HCombinationDataLabels extends BarDataLabels {
  private _lines!: DrawnLines;

  override _layOut(points: DrawnPoint[]): Label[] {
    this._lines = new DrawnLines(this, points);
    return super._layOut(points);
  }

  override _computeDataLabelPosition(label: Label): Point {
    return DrawnLines.isMarker(label.dataPoint)
      ? this._lines.place(label)
      : super._computeDataLabelPosition(label);
  }

  override _afterRender(labels: Label[]): void {
    this._lines.underlay(labels);
  }

  override allowIntersectionCheck(point: DrawnPoint): boolean {
    return DrawnLines.isMarker(point);
  }

  override isDataLabelOutOfDataPoint(label: Label): boolean {
    return DrawnLines.isMarker(label.dataPoint) || super.isDataLabelOutOfDataPoint(label);
  }
}

export default HCombinationDataLabels;
