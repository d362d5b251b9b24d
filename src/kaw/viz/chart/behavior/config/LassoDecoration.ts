import type ActionLayer from '../../../framework/interaction/ActionLayer.ts';
import Constants from '../../../framework/interaction/Constants.ts';
import type InteractionService from '../../../framework/interaction/InteractionService.ts';
import type { PolyLineShape, RectShape } from '../../../framework/interaction/shapes.ts';
import type { Box, Point } from '../../components/contracts.ts';
import TimeBand from './lasso/TimeBand.ts';

type Mode = 'lasso' | 'range';

/** What is grabbed. An edge goes by the side on which the rest of the band lies: "right" is the left edge. */
type Direction = 'left' | 'right' | 'drag';

const LASSO_LOOK = {
  fill: 'rgba(64,176,240, 0.4)',
  stroke: 'rgb(64, 176, 240)',
  strokeWidth: '2px',
  pointerEvent: 'none',
};
const BAND_COLOR = 'rgb(102,151,231)';
const BAND_LOOK = { fill: 'rgba(102,151,231, 0.25)', stroke: BAND_COLOR, strokeWidth: '1px' };
const PRESSED_FILL = 'rgba(102,151,231, 0.5)';
/** How far the band reaches beyond the plot, so that its upper and lower strokes are cut off. */
const OVERHANG = 1;

/**
 * Draws the rectangle of a lasso, or the band of a range, which stays when the gesture ends. Points
 * arrive in client coordinates; the shapes lie in the chart's own. The layer knows a shape's element
 * by the record, so the records are changed in place.
 */
export class LassoDecoration {
  _direction: Direction | undefined;
  private readonly _service: InteractionService;
  private readonly _shapeLine: PolyLineShape = {
    points: [],
    width: '0px',
    color: BAND_COLOR,
    pointerEvent: 'none',
  };
  private _shapeModel: RectShape | undefined;
  private _mode: Mode = 'lasso';
  private _startPoint: Point = { x: 0, y: 0 };
  /** Where the band's edges were when the gesture began. */
  private _startEdges = [0, 0];

  constructor(service: InteractionService) {
    this._service = service;
  }

  /** In mode "range", a press on the band or near one of its edges takes hold of that. */
  start(point: Point, mode: unknown): void {
    this._startPoint = this._service.toChart(point);
    this._mode = mode === 'range' ? 'range' : 'lasso';
    this._direction = undefined;

    if (this._mode === 'lasso') {
      this._layer().clear('lasso');
      this._shapeModel = { ...this._startPoint, width: 0, height: 0, ...LASSO_LOOK };
      this._draw();
      return;
    }

    const { x } = this._startPoint;
    const band = this._service.getStatus('rangeSelection') ? this._shapeModel : undefined;
    const plot = TimeBand.plotBox(this._service);
    const reach = Constants.RANGE_SELECTION.OFFSET / this._service.getTransformScaleRatio().x;

    this._service.fireEvent('hideDetail', { mode: 'actionMode' });
    this._direction = band && grabbedPart(band, x, reach);
    if (band && this._direction) {
      this._startEdges = [band.x, band.x + band.width];
    } else if (plot) {
      this._startEdges = [x, x];
      this._layer().clear('range');
      this._showBand(x, 0, plot, x);
    }
  }

  /** The band stays within the plot. */
  moveTo(point: Point): void {
    const shape = this._shapeModel;
    const [from, to] = [this._startPoint, this._service.toChart(point)];
    if (!shape) {
      return;
    }

    if (this._mode === 'lasso') {
      [shape.x, shape.width] = spanOf(from.x, to.x);
      [shape.y, shape.height] = spanOf(from.y, to.y);
    } else {
      this._moveBand(shape, to.x - from.x);
    }
    this._draw();
  }

  end(): void {
    if (this._mode === 'lasso') {
      this._layer().clear('lasso');
    } else if (this._shapeModel) {
      this._shapeModel.fill = BAND_LOOK.fill;
      this._setEdge(undefined);
      this._draw();
    }
  }

  /** Draws the band where the times of "rangeDomain" lie now. */
  rangeRecover(): void {
    const service = this._service;
    const domain = service.getStatus('rangeDomain');

    this._layer().clear();
    const plot = domain && TimeBand.plotBox(service);
    const edges = domain && TimeBand.edgesOf(domain, service);
    if (plot && edges) {
      this._mode = 'range';
      this._showBand(edges[0], edges[1] - edges[0], plot);
    }
  }

  /** The band is darker unless the direction is "up". */
  changeRangeEffect(direction: string | undefined): void {
    if (this._shapeModel && this._mode === 'range') {
      this._shapeModel.fill = direction === 'up' ? BAND_LOOK.fill : PRESSED_FILL;
      this._draw();
    }
  }

  getBoundingClientRect(): Box | undefined {
    return this._shapeModel && this._layer().getBoundingClientRect(this._shapeModel);
  }

  getShapeModel(): Box | undefined {
    return this._shapeModel;
  }

  private _showBand(x: number, width: number, plot: Box, edge?: number): void {
    const [y, height] = [plot.y - OVERHANG, plot.height + 2 * OVERHANG];

    this._shapeModel = { x, y, width, height, ...BAND_LOOK };
    this._service.setStatus('rangeSelection', true);
    this._setEdge(edge);
    this._draw(plot);
  }

  private _moveBand(band: Box, shift: number): void {
    const plot = TimeBand.plotBox(this._service) ?? band;
    const [left, right] = this._startEdges;
    const [first, last] = [plot.x, plot.x + plot.width];

    // as a whole; one that is partly scrolled out of sight does not jump
    if (this._direction === 'drag') {
      const [least, most] = [Math.min(first - left, 0), Math.max(last - right, 0)];
      band.x = left + Math.min(Math.max(shift, least), most);
      return;
    }

    // by one edge, which may pass the other
    const [fixed, held] = this._direction === 'right' ? [right, left] : [left, right];
    const edge = Math.min(Math.max(held + shift, first), last);
    [band.x, band.width] = spanOf(fixed, edge);
    this._setEdge(edge);
  }

  private _setEdge(x: number | undefined): void {
    const { y, height } = this._shapeModel!;

    this._shapeLine.width = x === undefined ? '0px' : '3px';
    this._shapeLine.points = x === undefined ? [] : [y, y + height].map((end) => [x, end]);
  }

  /** New data may end a range while its band is dragged. */
  private _draw(clip?: Box): void {
    if (this._mode === 'range' && !this._service.getStatus('rangeSelection')) {
      return;
    }
    const model = this._layer().createLayer(this._mode);

    if (this._mode === 'range') {
      model.addPolyLine(this._shapeLine);
    }
    model.addRect(this._shapeModel!);
    this._layer().drawLayer(model, clip);
  }

  private _layer(): ActionLayer {
    return this._service._getActionLayer();
  }
}

/** Of two edges in reach the nearer one, and the left one where they are equally near. */
function grabbedPart({ x, width }: Box, pressed: number, reach: number): Direction | undefined {
  const [toLeft, toRight] = [Math.abs(pressed - x), Math.abs(x + width - pressed)];

  if (Math.min(toLeft, toRight) <= reach) {
    return toLeft <= toRight ? 'right' : 'left';
  }
  return pressed > x && pressed < x + width ? 'drag' : undefined;
}

function spanOf(a: number, b: number): [start: number, length: number] {
  return [Math.min(a, b), Math.abs(a - b)];
}

export default LassoDecoration;
