import type { Point } from '../contracts.ts';
import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import placeOnLine, { type LineSurroundings } from './placeOnLine.ts';

/** The labels of the markers of lines. */
export class LineDataLabels extends DataLabels {
  private _surroundings!: LineSurroundings;

  override _layOut(points: DrawnPoint[]): Label[] {
    this._surroundings = {
      points: new Map(points.map((point) => [point.id, point])),
      isHorizontal: this._horizontal,
      isTopDown: this._properties.origin.get('valueAxis.layout.direction') === 'topDown',
      plotHeight: this._getPlotSize().height,
    };
    return super._layOut(points);
  }

  override _computeDataLabelPosition(label: Label): Point {
    return placeOnLine(label, this._surroundings);
  }
}

export default LineDataLabels;
