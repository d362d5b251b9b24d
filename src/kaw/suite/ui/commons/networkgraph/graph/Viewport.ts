/** What is seen of a graph: how large, which part of it, and the gestures that change this. */
import { InvisibleMessage } from '../../../../../ui/core/InvisibleMessage.ts';
import Geometry from '../../../../../ui/dom/Geometry.ts';
import getText from '../../util/getText.ts';
import type { Graph } from '../Graph.ts';
import type { Point } from '../layout/Geometry.ts';
import distance from './distance.ts';
import places, { type GraphElement } from './places.ts';

export interface ZoomSettings {
  /** Stays where it is on the screen; by default, the middle of what is seen. */
  point?: Point;
  /** Below 0, a step out; else a step in. */
  deltaY?: number;
  zoomLevel?: number;
}

const LEVELS = [0.05, 0.1, 0.15, 0.2, 0.25, 0.33, 0.5, 0.67, 0.8, 0.9, 1, 1.1, 1.25, 1.5, 2, 3, 4];
const LAYERS = ['divgroups', 'divnodes', 'tooltiplayer'];

export class Viewport {
  readonly #graph: Graph;
  #scrolled: Point | undefined;

  constructor(graph: Graph) {
    this.#graph = graph;
  }

  // zoom

  isZoomedOut(): boolean {
    return distance.isZoomedOut(this.#graph._fZoomLevel);
  }

  getText(): string {
    return `${Math.round(this.#graph._fZoomLevel * 100)}%`;
  }

  zoom({ point, deltaY = 0, zoomLevel }: ZoomSettings): void {
    const graph = this.#graph;
    const { scroller } = this.#elements;
    const anchor = point ?? (scroller ? centerOf(scroller) : { x: 0, y: 0 });
    const before = this.toGraph(anchor);

    graph._fZoomLevel = Math.max(zoomLevel ?? nextLevel(graph._fZoomLevel, deltaY < 0 ? -1 : 1), 0);
    this.apply();
    const after = this.toGraph(anchor);
    if (scroller) {
      scroller.scrollLeft += (before.x - after.x) * graph._fZoomLevel;
      scroller.scrollTop += (before.y - after.y) * graph._fZoomLevel;
    }
    graph._toolbar.showZoom();
    graph.fireZoomChanged();
  }

  /** Gives the drawing the size that the zoom level asks for. */
  apply(): void {
    const graph = this.#graph;
    const { svg } = this.#elements;
    const zoom = graph._fZoomLevel;
    const [width, height] = [graph._iWidth * zoom, graph._iHeight * zoom].map(Math.round);

    if (svg && !svg.hasAttribute('viewBox')) {
      svg.setAttribute('viewBox', `0 0 ${graph._iWidth} ${graph._iHeight}`);
    }
    svg?.setAttribute('width', String(width));
    svg?.setAttribute('height', String(height));
    distance.mark(svg, zoom);
    distance.mark(graph.getDomRef('divnodes'), zoom);
    const background = graph.getDomRef('background');
    background?.style.setProperty('width', `${width}px`);
    background?.style.setProperty('height', `${height}px`);
    for (const layer of LAYERS) {
      graph.getDomRef(layer)?.style.setProperty('transform', zoom === 1 ? '' : `scale(${zoom})`);
    }
  }

  /** The largest level at which all is seen. */
  fit(): void {
    const graph = this.#graph;
    const { scroller } = this.#elements;
    if (!scroller?.clientWidth || !scroller.clientHeight || !graph._iWidth || !graph._iHeight) {
      return;
    }
    const ratio = Math.min(
      scroller.clientHeight / graph._iHeight,
      scroller.clientWidth / graph._iWidth,
    );
    const zoomLevel = LEVELS.findLast((level) => level <= ratio) ?? LEVELS[0];
    this.zoom({ zoomLevel });
    const percentage = String(Math.round(zoomLevel * 100));
    const text = getText('NETWORK_GRAPH_ZOOMTOFIT_ANNOUNCEMENT', [percentage]);
    InvisibleMessage.getInstance().announce(text, 'Assertive');
  }

  // places

  /** From a point in the window to one in the unzoomed graph. */
  toGraph({ x, y }: Point): Point {
    const { svg } = this.#elements;
    const { _iWidth, _iHeight } = this.#graph;
    const box = svg ? Geometry.boxOf(svg) : { x: 0, y: 0, width: 0, height: 0 };
    const [across, down] = [_iWidth / (box.width || _iWidth), _iHeight / (box.height || _iHeight)];
    return { x: (x - box.x) * across, y: (y - box.y) * down };
  }

  /**
   * Before a rendering takes the picture away, and the place in it with that, and whenever it is scrolled, as
   * a tab takes it away unasked. While hidden, the place is unknown.
   */
  readonly remember = (): void => {
    const { scroller, svg } = this.#elements;
    if (scroller && svg && svg.getClientRects().length > 0) {
      this.#scrolled = { x: scroller.scrollLeft, y: scroller.scrollTop };
    }
  };

  /** The user finds the same place again, or at first the beginning of the graph. */
  restore(): void {
    const { scroller } = this.#elements;
    if (scroller && this.#scrolled) {
      scroller.scrollLeft = this.#scrolled.x;
      scroller.scrollTop = this.#scrolled.y;
    } else {
      this.ensureOnScreen(this.#graph.getNodes().find((node) => node.getDomRef()));
    }
    scroller?.addEventListener('scroll', this.remember);
  }

  /** Brings the element into the middle. A collapsed group stands for what is in it. */
  scrollTo(element: GraphElement): void {
    this.#center(places.middleOf(places.shownFor(element)), true, true);
  }

  /** Scrolls only as far as it is needed. */
  ensureOnScreen(element: GraphElement | null | undefined): void {
    const { scroller } = this.#elements;
    const zoom = this.#graph._fZoomLevel;
    if (!element || !scroller?.clientWidth || !zoom) {
      return;
    }
    const [left, top] = [scroller.scrollLeft / zoom, scroller.scrollTop / zoom];
    const right = left + scroller.clientWidth / zoom;
    const bottom = top + scroller.clientHeight / zoom;
    if (!element._isOnScreen(left, right, top, bottom)) {
      const point = places.referenceOf(element);
      this.#center(point, point.x < left || point.x > right, point.y < top || point.y > bottom);
    }
  }

  #center({ x, y }: Point, isAcross: boolean, isDown: boolean): void {
    const { scroller } = this.#elements;
    const zoom = this.#graph._fZoomLevel;
    if (scroller && isAcross) {
      scroller.scrollLeft = x * zoom - scroller.clientWidth / 2;
    }
    if (scroller && isDown) {
      scroller.scrollTop = y * zoom - scroller.clientHeight / 2;
    }
  }

  get #elements(): { scroller: HTMLElement | null; svg: Element | null } {
    const graph = this.#graph;
    return { scroller: graph.getDomRef('scroller'), svg: graph.getDomRef('networkGraphSvg') };
  }
}
export default Viewport;

/** From a level, the next one; from in between, the nearest in that direction. */
function nextLevel(zoom: number, direction: -1 | 1): number {
  const next =
    direction > 0 ? LEVELS.find((level) => level > zoom) : LEVELS.findLast((level) => level < zoom);
  return next ?? (direction > 0 ? LEVELS.at(-1)! : LEVELS[0]);
}

function centerOf(element: Element): Point {
  const { x, y, width, height } = Geometry.boxOf(element);
  return { x: x + width / 2, y: y + height / 2 };
}
