/** Moves and zooms a graph as the user drags, turns the wheel, or spreads two fingers. */
import getText from '../../util/getText.ts';
import type { Graph } from '../Graph.ts';
import type { Point } from '../layout/Geometry.ts';
import Utils from '../Utils.ts';

interface WheelSettings extends Point {
  deltaY: number;
  /** The alert that names the Ctrl key. */
  div: HTMLElement | null;
  ctrl: boolean;
}

interface Pinch {
  distance: number;
  /** Zooming follows only some of the many moves. */
  moves: number;
}

const PANNING_CLASS = 'kawSuiteUiCommonsNetworkGraphPanning';
/** Whatever can be pressed. From everywhere else, the graph can be dragged. */
const PRESSABLE =
  '.kawSuiteUiCommonsNetworkNode, .kawSuiteUiCommonsNetworkGraphDivNode, .kawSuiteUiCommonsNetworkLine, .kawSuiteUiCommonsNetworkLineActionButtons';
/**
 * The fifth move zooms by the change since the last step, and then counting starts again.
 */
const MOVES_PER_STEP = 5;

export class Gestures {
  readonly #graph: Graph;
  /**
   * Set only while the graph is being dragged, so moves without a press do nothing.
   */
  #lastPoint: Point | undefined;
  #pinch: Pinch | undefined;
  #scroller: HTMLElement | null = null;
  /**
   * One signal serves all listeners of a scroller, so a single abort removes them together.
   */
  #listening: AbortController | undefined;

  constructor(graph: Graph) {
    this.#graph = graph;
  }

  /** Each scroller gets its listeners once. */
  listen(): void {
    const scroller = this.#graph.getDomRef('scroller');
    if (!scroller || scroller === this.#scroller) {
      return;
    }
    // Has to come before the new controller is stored, or it would abort that one and leave the
    // old scroller's listeners in place.
    this.end();
    this.#scroller = scroller;
    this.#listening = new AbortController();
    const { signal } = this.#listening;
    // The wheel and touchmove handlers call preventDefault, which a passive listener would ignore.
    const active = { passive: false, signal };
    const drag = ({ clientX: x, clientY: y }: MouseEvent) => this.#drag({ x, y });
    scroller.addEventListener('mousedown', (event) => this.#startDragging(event), { signal });
    scroller.addEventListener('mousemove', drag, { signal });
    scroller.addEventListener('mouseup', () => this.#endDragging(), { signal });
    scroller.addEventListener('mouseleave', () => this.#endDragging(), { signal });
    scroller.addEventListener('wheel', (event) => this.#turnWheel(event), active);
    scroller.addEventListener('touchstart', (event) => this.#startPinch(event), { signal });
    scroller.addEventListener('touchmove', (event) => this.#movePinch(event), active);
  }

  /** The graph of a new row may take over the scroller. */
  end(): void {
    this.#listening?.abort();
  }

  /** Answers whether the graph was zoomed; else the page scrolls. */
  wheel({ x, y, deltaY, div, ctrl }: WheelSettings): boolean {
    const graph = this.#graph;
    const interval: number = graph.getProperty('_smoothWheelZoom');
    // Ctrl zooms even where wheel zoom is turned off.
    if (!graph.getEnableWheelZoom() && !ctrl) {
      return false;
    }
    div?.style.setProperty('opacity', '0');
    // Turning the wheel up gives a negative deltaY. The sign is changed so that a positive value
    // means the same here as fingers moving apart in #movePinch.
    const zoom = () => graph._zoom({ point: { x, y }, deltaY: -deltaY });
    // Wrapping anew for each event still throttles, because Utils keeps one timer for all callers.
    // A dropped call also answers true, so the page doesn't scroll between two steps.
    (interval > 0 ? Utils.throttle(zoom, interval) : zoom)();
    return true;
  }

  #turnWheel(event: WheelEvent): void {
    const graph = this.#graph;
    const div = graph.getDomRef('ctrlalert');
    const { clientX: x, clientY: y, deltaY, ctrlKey: ctrl } = event;
    if (!graph.getEnableZoom()) {
      return;
    }
    // When the wheel is refused, the event keeps its default and the page scrolls, while the alert
    // names the key to hold.
    if (this.wheel({ x, y, deltaY, div, ctrl })) {
      event.preventDefault();
    } else if (div) {
      div.textContent = getText('NETWORK_GRAPH_CTRL_ALERT');
      div.style.opacity = '1';
      graph._timers.restart('ctrlAlert', () => div.style.setProperty('opacity', '0'), 1000);
    }
  }

  #startDragging(event: MouseEvent): void {
    const target = event.target as Element;
    // A press on the scroller itself, as on its scroll bars, starts no drag; one on a node or a
    // line is left to that element.
    if (event.button === 0 && target !== this.#scroller && !target.closest(PRESSABLE)) {
      this.#lastPoint = { x: event.clientX, y: event.clientY };
      // Keeps the browser from selecting text or dragging an image meanwhile.
      event.preventDefault();
    }
  }

  #drag({ x, y }: Point): void {
    const scroller = this.#scroller;
    if (this.#lastPoint && scroller) {
      scroller.classList.add(PANNING_CLASS);
      // The content follows the pointer: a move of 10 pixels to the right lowers scrollLeft by 10.
      // As the last point is replaced each time, only the difference between two moves counts.
      scroller.scrollTop -= y - this.#lastPoint.y;
      scroller.scrollLeft -= x - this.#lastPoint.x;
      this.#lastPoint = { x, y };
    }
  }

  #endDragging(): void {
    this.#lastPoint = undefined;
    this.#scroller?.classList.remove(PANNING_CLASS);
  }

  #startPinch({ touches }: TouchEvent): void {
    // A third finger ends the pinch, as does a new touch with one.
    this.#pinch = touches.length === 2 ? { distance: distanceOf(touches), moves: 0 } : undefined;
  }

  #movePinch(event: TouchEvent): void {
    const { touches } = event;
    const pinch = this.#pinch;
    if (touches.length !== 2 || !pinch) {
      return;
    }
    event.preventDefault();
    pinch.moves += 1;
    if (pinch.moves === MOVES_PER_STEP) {
      const distance = distanceOf(touches);
      const [p, q] = touches;
      const point = { x: (p.clientX + q.clientX) / 2, y: (p.clientY + q.clientY) / 2 };
      // Fingers that go from x 100 and 200 to 90 and 220 at the same height are 130 apart instead
      // of 100, so deltaY is 30 around x 155.
      this.#graph._zoom({ point, deltaY: distance - pinch.distance });
      this.#pinch = { distance, moves: 0 };
    }
  }
}
export default Gestures;

function distanceOf([p, q]: TouchList): number {
  return Math.hypot(p.clientX - q.clientX, p.clientY - q.clientY);
}
