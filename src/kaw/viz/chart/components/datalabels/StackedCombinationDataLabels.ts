/*
 * Lets the drawn lines place the labels of markers, while a segment's label looks for a free place
 * around its middle. The same lines later strike out totals, so they are rebuilt for each layout.
 */
import type { Point } from '../contracts.ts';
import DrawnLines from './DrawnLines.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import StackedDataLabels from './StackedDataLabels.ts';

/** The labels of stacks with lines over them. */
export class StackedCombinationDataLabels extends StackedDataLabels {
  private _lines!: DrawnLines;

  override _layOut(points: DrawnPoint[]): Label[] {
    // The base layout ends in _clearOf, which reads the lines, so they have to be set first.
    this._lines = new DrawnLines(this, points);
    return super._layOut(points);
  }

  override drawZero(point: DrawnPoint): boolean {
    return this._isMarker(point);
  }

  /** Where a marker lies near the middle of a segment, the segment's label takes the next place off it. */
  override _computeDataLabelPosition(label: Label): Point {
    const { dataPoint } = label;
    if (this._isMarker(dataPoint)) {
      return this._lines.place(label);
    }
    const middle = super._computeDataLabelPosition(label);
    const { width, height } = dataPoint.box;
    // An eighth of the segment: at a height of 80 the tries lie 10 up, 10 down, 20 up and so on to
    // 30 down.
    const step = this._horizontal ? { x: width / 8, y: 0 } : { x: 0, y: -height / 8 };
    const places = [0, 1, -1, 2, -2, 3, -3].map((count) => ({
      x: middle.x + count * step.x,
      y: middle.y + count * step.y,
    }));
    const isFree = (place: Point) => {
      // The checks take only the label, so each try is written on it. If none is free, the last
      // try stays there and only the returned value holds the middle.
      label.translation = place;
      return !this.isDataLabelOutOfDataPoint(label) && !this._seemsOthers(label);
    };

    return places.find(isFree) ?? middle;
  }

  override _clearOf(...stacks: Parameters<StackedDataLabels['_clearOf']>): Label[] {
    return super._clearOf(...stacks).filter((label) => !this._lines.strike(label));
  }
}

export default StackedCombinationDataLabels;
