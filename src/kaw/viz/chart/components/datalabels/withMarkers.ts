import type { Point } from '../contracts.ts';
import BoxIndex from './BoxIndex.ts';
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
      return DrawnLines.isMarker(label.dataPoint)
        ? this._lines.place(label)
        : super._computeDataLabelPosition(label);
    }

    /** Below its marker a label leaves the place to a bar's own, as which it would be read there. */
    override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
      const ofBars = new BoxIndex<Label>();
      for (const label of labels) {
        if (!DrawnLines.isMarker(label.dataPoint)) {
          ofBars.add(label.bounds, label);
        }
      }
      const isTaken = ({ dataPoint, ink, bounds }: Label) =>
        DrawnLines.isMarker(dataPoint) && ink.y > dataPoint.box.y && ofBars.overlaps(bounds);

      return super.hideConditional(
        labels.filter((label) => !this._lines.passesBar(label) && !isTaken(label)),
        points,
      );
    }

    override _afterRender(labels: Label[]): void {
      this._lines.underlay(labels);
    }

    override allowIntersectionCheck(point: DrawnPoint): boolean {
      return DrawnLines.isMarker(point);
    }
  };
}

export default withMarkers;
