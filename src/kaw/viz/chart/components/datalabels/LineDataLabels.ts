import type { Box, Point } from '../contracts.ts';
import BoxIndex from './BoxIndex.ts';
import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import Placement from './Placement.ts';
import placeOnLine, { type LineSurroundings } from './placeOnLine.ts';

type Segment = [from: DrawnPoint, to: DrawnPoint];

/** The labels of the markers of lines. */
export class LineDataLabels extends DataLabels {
  private _surroundings!: LineSurroundings;

  override _layOut(points: DrawnPoint[]): Label[] {
    this._surroundings = {
      points: new Map(points.map((point) => [point.id, point])),
      isHorizontal: this._horizontal,
      isTopDown: this._properties.origin.get('valueAxis.layout.direction') === 'topDown',
      plot: this._getPlotSize(),
    };
    return super._layOut(points);
  }

  override _computeDataLabelPosition(label: Label): Point {
    return placeOnLine(label, this._surroundings);
  }

  /** A label on another marker, or struck through by a line, would be misread. */
  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    const touchesMarker = this._touchesOthers(points);
    const segments = new BoxIndex<Segment>(this._horizontal);

    for (const point of points) {
      const next = this._surroundings.points.get(String(point.data.next));
      if (next) {
        segments.add(Placement.union([point.box, next.box]), [point, next]);
      }
    }
    const isStruck = ({ ink, dataPoint }: Label) =>
      segments.touches(ink, (segment) => !segment.includes(dataPoint) && divides(segment, ink));

    return super.hideConditional(
      labels.filter((label) => !touchesMarker(label) && !isStruck(label)),
      points,
    );
  }
}

/** Whether the box has corners on both sides of the line through the segment. */
function divides([{ origin: a }, { origin: b }]: Segment, { x, y, width, height }: Box): boolean {
  const sides = [x, x + width].flatMap((cornerX) =>
    [y, y + height].map((cornerY) => (b.x - a.x) * (cornerY - a.y) - (b.y - a.y) * (cornerX - a.x)),
  );
  return Math.min(...sides) < 0 && Math.max(...sides) > 0;
}

export default LineDataLabels;
