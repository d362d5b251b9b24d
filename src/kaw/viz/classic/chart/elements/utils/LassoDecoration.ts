/*
 * Draws a selection rectangle over a chart while the pointer moves. `start` places an empty
 * rectangle, `moveTo` stretches it from the remembered start to the current point, and `end`
 * removes it. Window points are first converted to the host's own coordinates, so that the
 * rectangle fits a scaled chart too.
 */
import Geometry from '../../../../../ui/dom/Geometry.ts';
import type { Point } from '../../../../chart/components/contracts.ts';
import type { DrawnElement } from '../../../../framework/common/svg/Selection.ts';
import UADetector from '../../../../framework/common/util/UADetector.ts';
import scaleOf from '../../../../framework/interaction/scaleOf.ts';
import NodeSelection from '../../../svg/NodeSelection.ts';

const GROUP = 'v-m-action-layer-group';
const OVERLAY = 'position:absolute;left:0px;top:0px;pointer-events:none';
const LOOK = {
  ...{ x: 0, y: 0, width: 0, height: 0 },
  'pointer-events': 'none',
  fill: 'rgba(64,176,240, 0.4)',
  stroke: 'rgb(64, 176, 240)',
  'stroke-width': '2px',
};

/** The rectangle that the user draws over a chart. Points are in the window. */
export class LassoDecoration {
  private _shape: NodeSelection | null = null;
  /** Over a chart of HTML elements. */
  private _overlay: NodeSelection | null = null;
  /**
   * Already in the host's coordinates, unlike the points that come in.
   */
  private _start: Point = { x: 0, y: 0 };

  start(host: Element, point: Point): void {
    const isDrawing = host.namespaceURI === 'http://www.w3.org/2000/svg';
    let canvas: NodeSelection = NodeSelection.of(host as DrawnElement);

    // A lasso that was never ended is cleared first, so two rectangles cannot be left behind.
    this.end();
    if (!isDrawing) {
      // A rectangle needs an SVG parent, so an HTML host gets a layer of its own, which lets
      // pointer events through.
      this._overlay = canvas.append('svg', { width: '100%', height: '100%', style: OVERLAY });
      canvas = this._overlay;
    }
    // In an SVG host the group outlives the lasso and is used again by the next one.
    const group = canvas.select(`.${GROUP}`);
    this._start = localPoint(host, point);
    this._shape = (group.isEmpty() ? canvas.append('g', { class: GROUP }) : group).append('rect', {
      ...LOOK,
      ...this._start,
    });
  }

  moveTo(host: Element, point: Point): void {
    const [start, end] = [this._start, localPoint(host, point)];

    // The user may draw in any direction, but width and height must not be negative. From (100,
    // 50) to (60, 80) this gives x 60, y 50, width 40 and height 30.
    this._shape
      ?.attr('x', Math.min(start.x, end.x))
      .attr('y', Math.min(start.y, end.y))
      .attr('width', Math.abs(end.x - start.x))
      .attr('height', Math.abs(end.y - start.y));
  }

  end(): void {
    this._shape?.remove();
    this._overlay?.remove();
    this._shape = this._overlay = null;
  }

  /** It covers what the lasso does. */
  getNode(): Element | null {
    return this._shape?.node() ?? null;
  }
}

/** There the box of a chart is that of what is drawn in it. */
function localPoint(host: Element, { x, y }: Point): Point {
  const layer = UADetector.isFirefox() ? host.querySelector('.v-eventLayer') : null;
  const origin = Geometry.boxOf(layer ?? host);
  const scale = scaleOf(host);
  // With the origin at 20 and a scale of 2, a window x of 120 becomes 50.
  return { x: (x - origin.x) / scale.x, y: (y - origin.y) / scale.y };
}

export default LassoDecoration;
