import type { Size } from '../../../../ui/dom/Geometry.ts';
import type { Point } from '../../../chart/components/contracts.ts';
import SVG from '../../../framework/common/util/SVG.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import scaleExtent, { type PlaceScale } from '../../svg/scaleExtent.ts';
import type { Stretch } from '../axis/stretchAxis.ts';

export type GestureOrientation = 'horizontal' | 'vertical' | 'both';

export interface PinchStart {
  /** Between the fingers, in the coordinates of the plot. */
  point: Point;
  pinchProperties: { orientation: GestureOrientation };
}

/** The scales of a plot that fingers stretch. Those that show nothing have no length. */
export type StretchableScales = Record<'x' | 'y', readonly PlaceScale[]>;

export interface GesturePlot {
  size(): Size;
  scales(): StretchableScales;
  /** What moves; nothing before the first drawing. */
  shapes(): NodeSelection | null;
  redraw(): void;
  fire(event: 'scale' | 'stretch' | 'stretchEnd', payload?: { scale: number } | Stretch): void;
}

const AXES = ['x', 'y'] as const;
const LENGTHS = { x: 'width', y: 'height' } as const;
/** How many times as long as the plot the drawing can get. */
const LARGEST = 10;
/** A smaller gap at an edge is left. In pixels. */
const LEAST_GAP = 0.5;
/** In milliseconds. */
const SNAP_DURATION = 100;

/**
 * What fingers do to a plot: two of them zoom it, and one moves what has been zoomed. The plot then is a
 * window on a larger drawing. Axes follow by the events.
 */
export class PlotGestures {
  private readonly _plot: GesturePlot;
  private _pinch: PinchStart | null = null;
  private _panPoint: Point | null = null;
  /** Since the pan began. */
  private _hasMoved = false;

  constructor(plot: GesturePlot) {
    this._plot = plot;
  }

  /** Whether there is more of the drawing than the plot shows. */
  isZoomed(): boolean {
    return Object.values(this._farEdges()).some((edge) => edge < -LEAST_GAP);
  }

  // One finger

  panStart(point: Point): void {
    this._panPoint = point;
    this._hasMoved = false;
  }

  /** Keeps the drawing over the whole plot. */
  panMove(point: Point): void {
    const last = this._panPoint ?? point;
    const shapes = this._plot.shapes();
    this._panPoint = point;

    if (!shapes || (point.x === last.x && point.y === last.y)) {
      return;
    }
    if (!shapes.attr('transform')) {
      this._plot.fire('stretch', { offset: { x: 0, y: 0 } });
      return;
    }
    const { x, y } = this._offset();
    const edges = this._farEdges();
    const within = (place: number, edge: number) => Math.min(Math.max(place, edge), 0);
    this._hasMoved = true;
    this._moveTo({
      x: within(x + point.x - last.x, edges.x),
      y: within(y + point.y - last.y, edges.y),
    });
  }

  panEnd(): void {
    this._panPoint = null;
    if (this._hasMoved) {
      this._hasMoved = false;
      this._plot.fire('stretchEnd');
    }
  }

  // Two fingers

  pinchBegan(start: PinchStart): void {
    this._plot.shapes()?.interrupt();
    this._pinch = start;
  }

  /** Zooms by a factor. What lies between the fingers stays there. */
  pinch(wanted: number): void {
    const axes = this._pinchedAxes();
    const factor = this._possible(wanted, axes[0]);

    if (!this._pinch || !this._plot.shapes() || factor === 1) {
      return;
    }
    const { point } = this._pinch;
    const present = this._offset();
    const offset = { x: 0, y: 0 };

    for (const axis of axes) {
      offset[axis] = point[axis] - (point[axis] - present[axis]) * factor;
      for (const scale of this._plot.scales()[axis]) {
        scaleExtent.multiply(scale, factor);
      }
    }
    this._plot.redraw();
    this._plot.fire('scale', { scale: factor });
    this._moveTo(offset);
  }

  /** Slides the drawing back to the edges from which it has come off. */
  pinchEnd(): void {
    const axes = this._pinchedAxes();
    const from = this._offset();
    const to = { ...from };
    const gaps = this._gaps(from);
    this._pinch = null;

    if (!this._plot.shapes() || (gaps.x === 0 && gaps.y === 0)) {
      this._plot.fire('stretchEnd');
      return;
    }
    for (const axis of axes.filter((one) => Math.abs(gaps[one]) > LEAST_GAP)) {
      to[axis] = gaps[axis] < 0 ? 0 : this._farEdges()[axis];
    }
    this._slide(from, to);
  }

  private _slide(from: Point, to: Point): void {
    const shapes = this._plot.shapes()!;

    shapes
      .transition()
      .duration(SNAP_DURATION)
      .tween(() => (progress) => {
        const [x, y] = AXES.map((axis) => from[axis] + (to[axis] - from[axis]) * progress);
        shapes.attr('transform', translate(x, y));
        this._plot.fire('stretch', {
          xTransform: to.x === from.x ? null : translate(x, from.y),
          yTransform: to.y === from.y ? null : translate(from.x, y),
        });
      })
      .done(() => this._plot.fire('stretchEnd'));
  }

  private _moveTo(offset: Point): void {
    this._plot.shapes()!.attr('transform', translate(offset.x, offset.y));
    this._plot.fire('stretch', { offset });
  }

  /** The part of a factor that keeps the drawing as large as the plot, and not much larger. */
  private _possible(factor: number, axis: 'x' | 'y'): number {
    const length = this._plot.size()[LENGTHS[axis]];
    const present = this._lengthOf(axis) / length;
    const next = Math.min(Math.max(present * factor, 1), LARGEST) / present;
    return Number.isFinite(next) ? next : 1;
  }

  private _pinchedAxes(): ('x' | 'y')[] {
    const orientation = this._pinch?.pinchProperties.orientation;
    return AXES.filter((axis) => orientation !== (axis === 'x' ? 'vertical' : 'horizontal'));
  }

  /** Below 0 where the drawing has come off the near edge, above it at the far one. */
  private _gaps(offset: Point): Point {
    const edges = this._farEdges();
    const gap = (axis: 'x' | 'y') =>
      offset[axis] > 0 ? -offset[axis] : Math.max(edges[axis] - offset[axis], 0);
    return { x: gap('x'), y: gap('y') };
  }

  /** Where the drawing starts when it ends with the plot. A small one stays at the start. */
  private _farEdges(): Point {
    const { width, height } = this._plot.size();
    return {
      x: Math.min(width - this._lengthOf('x'), 0),
      y: Math.min(height - this._lengthOf('y'), 0),
    };
  }

  private _lengthOf(axis: 'x' | 'y'): number {
    return this._plot.scales()[axis].map(scaleExtent.lengthOf).find(Boolean) ?? 0;
  }

  private _offset(): Point {
    const shapes = this._plot.shapes()?.node();
    return shapes ? SVG.translationOf(shapes) : { x: 0, y: 0 };
  }
}

function translate(x: number, y: number): string {
  return `translate(${x}, ${y})`;
}

export default PlotGestures;
