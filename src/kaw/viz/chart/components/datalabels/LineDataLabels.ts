import type { Point } from '../contracts.ts';
import DataLabels from './DataLabels.ts';
import DrawnLines from './DrawnLines.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';

/** The labels of the markers of lines. */
export class LineDataLabels extends DataLabels {
  private _lines!: DrawnLines;

  override _layOut(points: DrawnPoint[]): Label[] {
    this._lines = new DrawnLines(this, points);
    return super._layOut(points);
  }

  override _computeDataLabelPosition(label: Label): Point {
    return this._lines.place(label);
  }

  override _isMarker(): boolean {
    return true;
  }

  /** A number along a slope would be read as that of the peak beside it, if that had none. */
  override _compare(a: Label, b: Label): number {
    return a.turn - b.turn;
  }

  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    return super.hideConditional(
      labels.filter((label) => !this._lines.strike(label)),
      points,
    );
  }

  override _afterRender(labels: Label[]): void {
    this._lines.underlay(labels);
  }
}

export default LineDataLabels;
