import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import TypeUtils from '../../../framework/common/util/TypeUtils.ts';
import type { Box, Point } from '../contracts.ts';
import BoxIndex from './BoxIndex.ts';
import type DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import Placement from './Placement.ts';
import placeOnLine, { type LineSurroundings } from './placeOnLine.ts';

type Segment = [from: DrawnPoint, to: DrawnPoint];

const PLATE_OPACITY = 0.85;

/** The lines of one pass over the labels: where they leave room, and which labels they run through. */
export class DrawnLines {
  private readonly _labels: DataLabels;
  private readonly _surroundings: LineSurroundings;
  private readonly _segments = new BoxIndex<Segment>();
  private readonly _bars = new BoxIndex<DrawnPoint>();

  constructor(labels: DataLabels, points: readonly DrawnPoint[]) {
    const byId = new Map(points.map((point) => [point.id, point]));
    this._labels = labels;
    this._surroundings = {
      points: byId,
      isHorizontal: labels._horizontal,
      isTopDown: labels._isReversed,
      plot: labels._getPlotSize(),
    };

    for (const point of points) {
      if (!labels._isMarker(point)) {
        this._bars.add(point.box, point);
      }
      const next = byId.get(String(point.data.next));
      if (next) {
        this._segments.add(Placement.union([point.box, next.box]), [point, next]);
      }
    }
  }

  /**
   * For the label of a marker. Where it would seem that of another, or the edge of the plot pushes it onto its
   * own marker, it goes to the far side if that is free.
   */
  place(label: Label): Point {
    const usual = placeOnLine(label, this._surroundings);
    const opposite = acrossFrom(usual, label);
    const fits = (place: Point) => {
      label.translation = this._labels._forceInner(place, label);
      return !this._labels._seemsOthers(label);
    };

    label.turn = this._turnAt(label);
    label.isAside = !fits(usual) && fits(opposite) && !this._coversLine(label);
    return label.isAside ? opposite : usual;
  }

  /**
   * A marker's label has the colour for the chart's ground, so over a bar it gets a plate to read on. So it does
   * where it lies in a bend of its line, unless labels may overlap: the plate would hide digits of others.
   */
  underlay(labels: readonly Label[]): void {
    const { hideWhenOverlap } = this._labels._settings;

    for (const label of labels) {
      const { ink, box, node, fill, turn } = label;
      const isInBend = turn > 1 && this._coversLine(label);

      if (this._bars.overlaps(ink) || (hideWhenOverlap && isInBend)) {
        node?.insert('rect', node.node.firstChild, {
          x: NumberUtils.round(box.x - 1),
          y: NumberUtils.round(box.y + 1),
          width: NumberUtils.round(box.width + 2),
          height: NumberUtils.round(box.height - 1),
          rx: 2,
          fill: ColorUtils.getDataLabelColor(fill),
          'fill-opacity': PLATE_OPACITY,
        });
      }
    }
  }

  /** Whether a line runs through the label, other than the two pieces at its own marker. */
  strike({ ink, dataPoint }: Label): boolean {
    return this._segments.touches(
      ink,
      (segment) => !segment.includes(dataPoint) && divides(segment, ink),
    );
  }

  /** 2 at a peak, a valley or an end, 1 where a level stretch begins or ends, and 0 along a slope. */
  private _turnAt({ dataPoint, value }: Label): number {
    const { prev, next } = dataPoint.data;
    const steps = [prev, next].flatMap((id) => {
      const neighbour = this._surroundings.points.get(String(id))?.value;
      return TypeUtils.isNumeric(neighbour) ? [Math.sign(Number(neighbour) - value)] : [];
    });
    return steps.length < 2 ? 2 : Math.abs(steps[0] + steps[1]);
  }

  private _coversLine({ ink }: Label): boolean {
    return this._segments.touches(ink, (segment) => divides(segment, ink));
  }
}

/** The place turned round the marker, so off a straight line it remains off it. */
function acrossFrom({ x, y }: Point, { dataPoint, box }: Label): Point {
  const mark = dataPoint.box;
  return {
    x: 2 * (mark.x - box.x) + mark.width - box.width - x,
    y: 2 * (mark.y - box.y) + mark.height - box.height - y,
  };
}

/** Whether the box has corners on both sides of the line through the segment. */
function divides([{ origin: a }, { origin: b }]: Segment, { x, y, width, height }: Box): boolean {
  const sides = [x, x + width].flatMap((cornerX) =>
    [y, y + height].map((cornerY) => (b.x - a.x) * (cornerY - a.y) - (b.y - a.y) * (cornerX - a.x)),
  );
  return Math.min(...sides) < 0 && Math.max(...sides) > 0;
}

export default DrawnLines;
