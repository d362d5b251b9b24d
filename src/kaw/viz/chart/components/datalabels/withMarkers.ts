import type { Point } from '../contracts.ts';
import type ColumnDataLabels from './ColumnDataLabels.ts';
import DrawnLines from './DrawnLines.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';

// biome-ignore lint/suspicious/noExplicitAny: mixed-in classes have to take any arguments
type AnyLabels = new (...args: any[]) => ColumnDataLabels;

/** Derives the labels of a combination from those of its columns or bars: it has markers on lines, too. */
function withMarkers<Base extends AnyLabels>(BaseClass: Base) {
  return class extends BaseClass {
    _lines!: DrawnLines;

    override _layOut(points: DrawnPoint[]): Label[] {
      this._lines = new DrawnLines(this, points);
      return super._layOut(points);
    }

    override _computeDataLabelPosition(label: Label): Point {
      return this._isMarker(label.dataPoint)
        ? this._lines.place(label)
        : super._computeDataLabelPosition(label);
    }

    override _afterRender(labels: Label[]): void {
      this._lines.underlay(labels.filter(({ dataPoint }) => this._isMarker(dataPoint)));
    }

    override allowIntersectionCheck(point: DrawnPoint): boolean {
      return this._isMarker(point);
    }
  };
}

export default withMarkers;
