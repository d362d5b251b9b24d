import type { Point } from '../contracts.ts';
import ColumnDataLabels from './ColumnDataLabels.ts';
import DrawnLines from './DrawnLines.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';

/** The labels of an upright combination: a column's beyond its end, a marker's clear of its line. */
export class CombinationDataLabels extends ColumnDataLabels {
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

  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    return super.hideConditional(
      labels.filter((label) => !this._lines.strike(label)),
      points,
    );
  }
}

export default CombinationDataLabels;
