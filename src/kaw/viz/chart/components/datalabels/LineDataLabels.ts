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

  /** A label that is on another marker or seems to be its own, or is struck through, would be misread. */
  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    const touchesMarker = this._touchesOthers(points);
    return super.hideConditional(
      labels.filter((label) => !touchesMarker(reachOf(label)) && !this._lines.strike(label)),
      points,
    );
  }
}

export default LineDataLabels;

/** Most labels stand above their markers. One below its own may not stand so above another. */
function reachOf({ ink, dataPoint }: Label): Pick<Label, 'ink' | 'dataPoint'> {
  const isBelow = ink.y > dataPoint.box.y;
  return { dataPoint, ink: isBelow ? { ...ink, height: 1.5 * ink.height } : ink };
}
