import type { Point } from '../contracts.ts';
import DrawnLines from './DrawnLines.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import Placement from './Placement.ts';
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

  /** Where a marker lies in the middle of a segment, the segment's label is in that of a half. */
  override _computeDataLabelPosition(label: Label): Point {
    const { dataPoint, box } = label;
    if (DrawnLines.isMarker(dataPoint)) {
      return this._lines.place(label);
    }
    const middle = super._computeDataLabelPosition(label);
    const { width, height } = dataPoint.box;
    const quarter = this._horizontal ? { x: width / 4, y: 0 } : { x: 0, y: -height / 4 };
    const places = [0, 1, -1].map((count) => ({
      x: middle.x + count * quarter.x,
      y: middle.y + count * quarter.y,
    }));
    const isFree = ({ x, y }: Point) => {
      const place = { ...box, x: box.x + x, y: box.y + y };
      return Placement.contains(dataPoint.box, place) && !this._lines.hasMarkerAt(place);
    };

    return places.find(isFree) ?? middle;
  }

  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    const touchesOthers = this._touchesOthers(points);
    const isAtOther = (label: Label) =>
      DrawnLines.isMarker(label.dataPoint)
        ? this._lines.passesBar(label)
        : this._lines.hasMarkerAt(label.bounds);

    return super.hideConditional(
      labels.filter((label) => !touchesOthers(label) && !isAtOther(label)),
      points,
    );
  }

  override _clearOf(...stacks: Parameters<StackedDataLabels['_clearOf']>): Label[] {
    return super._clearOf(...stacks).filter((label) => !this._lines.strike(label));
  }
}

export default StackedCombinationDataLabels;
