/** What a map of a graph shows, in the coordinates of that graph, and how it can be dragged. */
import { RenderManager } from '../../../../../ui/core/RenderManager.ts';
import type { RendererInterface } from '../../../../../ui/core/rendering/RendererInterface.ts';
import dragByFinger from '../../../../../ui/dom/dragByFinger.ts';
import Geometry from '../../../../../ui/dom/Geometry.ts';
import jQuery from '../../../../../ui/dom/jQuery.ts';
import draw from '../drawing/draw.ts';
import type { Graph } from '../Graph.ts';
import type { GraphMap } from '../GraphMap.ts';
import distance from '../graph/distance.ts';

/**
 * Draws a small copy of the graph into the map's content element, with a frame that follows the
 * graph's scroller. `draw` writes the layers and the picture, then attaches listeners and calls
 * `place`, since both need the new elements in the document. Pressing or dragging with the mouse
 * sets the scroll position of the graph; the scroll event then leads back to `place`, which moves
 * the frame. Graph units differ from screen pixels by the zoom in the graph and by the scale in
 * the map.
 */
const CLASS = 'kawSuiteUiCommonsNetworkGraphMap';
const PANNING_CLASS = 'kawSuiteUiCommonsNetworkGraphPanning';
/** Keeps the frame's line inside of the map. */
const MARGIN = 6;

export class MapDrawing {
  readonly #map: GraphMap;
  /**
   * This and the next field hold the elements that were last given listeners, so that a redraw
   * which keeps them adds none twice.
   */
  #scroller: HTMLElement | null = null;
  #svg: HTMLElement | undefined;

  constructor(map: GraphMap) {
    this.#map = map;
  }

  draw(): void {
    const graph = this.#map._oGraph;
    const content = this.#map.getDomRef('content');
    if (!graph || !content) {
      return;
    }
    const rm = new RenderManager();
    // as a further drawing, it has ids of its own
    const options = { mapRender: true, idSufix: `-${this.#map.getId()}`, renderManager: rm };
    const layer = (suffix: string, elements: { _render(settings: typeof options): string }[]) => {
      const attributes = { id: this.#map.getId(suffix), class: `${CLASS}Layer` };
      draw.element(rm, 'div', { attributes, close: false });
      for (const element of elements) {
        element._render(options);
      }
      rm.close('div');
    };
    const isHtml = graph._isUseNodeHtml();
    const nodes = graph.getNodes().filter((node) => !node.isHidden());
    const lines = graph.getLines().filter((line) => !line.isHidden());

    if (graph._isLayedOut()) {
      layer(
        'divgroups',
        graph.getGroups().filter((group) => group._isVisible()),
      );
      layer('divnodes', isHtml ? nodes : []);
      this.#writePicture(rm, graph, () => {
        // Lines come first, so that nodes drawn in the picture cover their ends.
        for (const element of [...lines, ...(isHtml ? [] : nodes)]) {
          element._render(options);
        }
      });
    }
    rm.flush(content, true);
    rm.destroy();
    this.#listen(graph);
    this.place();
  }

  /** Puts the frame around what is seen of the graph, and the layers of the page where the picture is. */
  place(): void {
    const graph = this.#map._oGraph;
    const svg = this.#map.getDomRef('svg');
    const scroller = graph?.getDomRef('scroller');
    const zoom = graph?._fZoomLevel;
    if (!graph || !svg || !scroller || !zoom) {
      return;
    }
    const frame = this.#map.getDomRef('mapNavigator');
    // Scroll pixels divided by zoom give graph units. With scrollLeft 300, zoom 1.5, a view 600
    // wide and a graph 500 wide, x is 200 and the width min(400, 300) = 300.
    const x = Math.max(MARGIN / 2, scroller.scrollLeft / zoom);
    const y = Math.max(MARGIN / 2, scroller.scrollTop / zoom);
    const width = Math.min(scroller.clientWidth / zoom, graph._iWidth - x);
    const height = Math.min(scroller.clientHeight / zoom, graph._iHeight - y);
    for (const [name, value] of Object.entries({ x, y, width, height })) {
      // A view scrolled past the graph's edge would give a negative size, which SVG doesn't allow.
      frame?.setAttribute(name, String(Math.max(value, 0)));
    }

    const size = Geometry.boxOf(svg);
    // Repeats how SVG fits a viewBox by default, whole and centred, so that the HTML layers match
    // the picture. A map of 200 by 100 for a graph of 1000 by 400 has scale 0.2, left 0 and top
    // 10.
    const scale = Math.min(size.width / graph._iWidth, size.height / graph._iHeight);
    const left = Math.floor((size.width - graph._iWidth * scale) / 2);
    const top = Math.floor((size.height - graph._iHeight * scale) / 2);
    distance.mark(svg, scale || 1);
    distance.mark(this.#map.getDomRef('divnodes'), scale || 1);
    // In a map without a size the scale is 0, and the layers keep the transform they have.
    for (const suffix of scale ? ['divgroups', 'divnodes'] : []) {
      const transform = `matrix(${scale}, 0, 0, ${scale}, ${left}, ${top})`;
      this.#map.getDomRef(suffix)?.style.setProperty('transform', transform);
    }
  }

  #writePicture(rm: RendererInterface, graph: Graph, writeElements: () => void): void {
    const { _iWidth: width, _iHeight: height } = graph;
    const attributes = {
      id: this.#map.getId('svg'),
      class: `${CLASS}Svg`,
      viewBox: `0 0 ${width} ${height}`,
      direction: graph._bIsRtl ? 'rtl' : undefined,
      'aria-hidden': 'true',
    };
    const boundary = { class: `${CLASS}Boundary`, x: 0, y: 0, width, height };
    const frame = { id: this.#map.getId('mapNavigator'), class: `${CLASS}Navigator` };

    draw.element(rm, 'svg', { attributes, close: false });
    draw.element(rm, 'rect', { attributes: boundary });
    writeElements();
    draw.element(rm, 'rect', { attributes: frame });
    rm.close('svg');
  }

  #listen(graph: Graph): void {
    const scroller = graph.getDomRef('scroller');
    if (scroller !== this.#scroller) {
      this.#scroller = scroller;
      scroller?.addEventListener('scroll', () => this.place());
    }
    const svg = this.#map.getDomRef('svg');
    if (!svg) {
      return;
    }
    if (svg !== this.#svg) {
      this.#svg = svg;
      dragByFinger(jQuery(svg));
    }
    // New with each draw, so a redraw ends a drag. The mouse handlers below are properties, and
    // assigning them replaces those of the draw before.
    let isDragging = false;
    const end = () => {
      isDragging = false;
      svg.classList.remove(PANNING_CLASS);
    };
    svg.onmousedown = (event) => {
      isDragging = true;
      this.#showPlace(graph, event);
      event.preventDefault();
    };
    svg.onmousemove = (event) => {
      if (isDragging) {
        svg.classList.add(PANNING_CLASS);
        this.#showPlace(graph, event);
      }
    };
    // A button released outside goes unnoticed here, so leaving the map ends the drag too.
    svg.onmouseleave = end;
    svg.onmouseup = end;
  }

  /** Brings what lies under the pointer into the middle of the graph's view. */
  #showPlace(graph: Graph, { clientX, clientY }: MouseEvent): void {
    const boundary = this.#map.getDomRef('svg')?.querySelector(`.${CLASS}Boundary`);
    const scroller = graph.getDomRef('scroller');
    const box = boundary && Geometry.boxOf(boundary);
    if (scroller && box?.width) {
      // View pixels per map pixel. For a graph 1000 wide at zoom 1.5 and a boundary 200 wide it is
      // 7.5; a pointer 100 from the left gives 750, and in a view 600 wide scrollLeft becomes 450.
      const ratio = (graph._iWidth * graph._fZoomLevel) / box.width;
      scroller.scrollLeft = (clientX - box.x) * ratio - scroller.clientWidth / 2;
      scroller.scrollTop = (clientY - box.y) * ratio - scroller.clientHeight / 2;
    }
  }
}
export default MapDrawing;
