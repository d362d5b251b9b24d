import type { Point } from '../contracts.ts';
import DrawnLines from './DrawnLines.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import StackedDataLabels from './StackedDataLabels.ts';

/** The labels of stacks with lines over them. One that touches another mark than its own is hidden. */
export class StackedCombinationDataLabels extends StackedDataLabels {
  private _lines!: DrawnLines;

  override _layOut(points: DrawnPoint[]): Label[] {
    this._lines = new DrawnLines(this, points);
    return super._layOut(points);
  }

  override drawZero(point: DrawnPoint): boolean {
    return DrawnLines.isMarker(point);
  }

  override _computeDataLabelPosition(label: Label): Point {
    return DrawnLines.isMarker(label.dataPoint)
      ? this._lines.place(label)
      : super._computeDataLabelPosition(label);
  }

  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    const touchesOthers = this._touchesOthers(points);
    return super.hideConditional(
      labels.filter((label) => !touchesOthers(label) && !this._lines.passesBar(label)),
      points,
    );
  }

  override _clearOf(...stacks: Parameters<StackedDataLabels['_clearOf']>): Label[] {
    return super._clearOf(...stacks).filter((label) => !this._lines.strike(label));
  }
}

export default StackedCombinationDataLabels;
