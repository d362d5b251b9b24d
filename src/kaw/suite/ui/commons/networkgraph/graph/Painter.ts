/** Puts the elements of a graph into the document: first to measure them, then at their places. */
import testLoad from '../../../../../m/imageUtils/testLoad.ts';
import toCssUrl from '../../../../../m/imageUtils/toCssUrl.ts';
import { RenderManager } from '../../../../../ui/core/RenderManager.ts';
import ResizeHandler from '../../../../../ui/core/ResizeHandler.ts';
import type { RendererInterface } from '../../../../../ui/core/rendering/RendererInterface.ts';
import Theming from '../../../../../ui/core/Theming.ts';
import parseMarkup from '../../../../../ui/dom/parseMarkup.ts';
import getText from '../../util/getText.ts';
import draw, { type Attributes } from '../drawing/draw.ts';
import type { ElementBase } from '../ElementBase.ts';
import type { Graph } from '../Graph.ts';
import type { Line } from '../Line.ts';
import type { Node } from '../Node.ts';
import extentOf from './extentOf.ts';

const CLASS = 'kawSuiteUiCommonsNetwork';
const LAYERS = ['divgroups', 'divnodes', 'tooltiplayer'];

export class Painter {
  readonly #graph: Graph;
  #stopWaiting: (() => void) | undefined;
  #isAwaitingTheme = false;
  #loadedImage: string | undefined;
  /** In view until the next picture is drawn. */
  #former: Element | null = null;

  constructor(graph: Graph) {
    this.#graph = graph;
  }

  /** Calls back once texts have their size: with the theme, and where the graph is seen. Then at once. */
  whenMeasurable(action: () => void): void {
    const listener = () => {
      this.stop();
      this.#whenDisplayed(action);
    };
    this.stop();
    this.#stopWaiting = () => Theming.detachApplied(listener);
    this.#isAwaitingTheme = true;
    Theming.attachApplied(listener);
  }

  /** Nothing has been measured in a former theme. */
  isAwaitingTheme(): boolean {
    return this.#isAwaitingTheme;
  }

  stop(): void {
    this.#stopWaiting?.();
    this.#stopWaiting = undefined;
    this.#isAwaitingTheme = false;
  }

  /** Before a rendering empties its place. The elements of the copy are nobody's, and take no input. */
  keepPicture(): void {
    const place = this.#graph.getDomRef('innerscroller');
    if (!place || !this.#graph.getDomRef('networkGraphSvg')) {
      return;
    }
    const picture = place.cloneNode(true) as HTMLElement;
    for (const element of [picture, ...picture.querySelectorAll('[id]')]) {
      element.removeAttribute('id');
      element.removeAttribute('data-kaw-ui');
    }
    picture.setAttribute('inert', '');
    this.#former = picture;
  }

  /** Who watches a graph that changes often sees it all the while. */
  showFormerPicture(): void {
    if (this.#former) {
      this.#graph.getDomRef('innerscroller')?.append(this.#former);
      this.#graph._centerPicture();
      this.#graph._legend.draw();
      this.#graph._viewport.restore();
    }
  }

  forgetPicture(): void {
    this.#former?.remove();
    this.#former = null;
  }

  /** Gives all nodes their size. */
  measure(): void {
    const graph = this.#graph;
    const nodes = graph.getNodes().filter((node) => !node._isIgnored());

    if (graph._isUseNodeHtml()) {
      this.#drawNodesOfPage(nodes);
      for (const node of nodes) {
        node._setupDivDimensions();
      }
      return;
    }
    for (const node of nodes) {
      node._setupWidthAndHeight();
    }
    const svg = createSizingSvg(graph, nodes);
    graph.getDomRef('innerscroller')?.append(svg);
    // as long as nothing is written, the browser lays out all texts only once
    for (const node of nodes) {
      node.calculateSizes();
      node._setupWidthAndHeight();
    }
    svg.remove();
  }

  /** Says that the elements can't be shown. */
  drawFailure(): void {
    this.forgetPicture();
    const error = document.createElement('span');
    error.className = 'kawSuiteNetworkGraphErrorText';
    error.textContent = getText('NETWORK_GRAPH_ERROR');
    this.#graph.getDomRef('scroller')?.append(error);
  }

  /** Calls back at once where there is no image, and also where it can't be had. */
  whenImageLoaded(action: () => void): void {
    const url = this.#graph.getBackgroundImage();
    const end = () => {
      this.stop();
      this.#loadedImage = url;
      action();
    };
    if (url && url !== this.#loadedImage) {
      const image = testLoad.start(url, end, end);
      this.#stopWaiting = () => testLoad.cancel(image);
    } else {
      action();
    }
  }

  draw(): void {
    const graph = this.#graph;
    const extent = extentOf(graph);
    this.forgetPicture();
    graph._iWidth = extent.width;
    graph._iHeight = extent.height;

    this.#write('divgroups', undefined, (rm) => {
      for (const group of graph.getGroups()) {
        group._render({ renderManager: rm });
      }
    });
    graph.getDomRef('networkGraphSvg')?.remove();
    graph.getDomRef('background')?.remove();
    this.#write('innerscroller', 1, (rm) =>
      graph._renderSvg(graph.getNodes(), graph.getLines(), rm),
    );

    for (const suffix of LAYERS) {
      const layer = graph.getDomRef(suffix);
      layer?.style.setProperty('width', `${graph._iWidth}px`);
      layer?.style.setProperty('height', `${graph._iHeight}px`);
    }
    if (graph._isUseNodeHtml()) {
      graph.getNodes().forEach(placeInPage);
      graph.getDomRef('divnodes')?.style.removeProperty('visibility');
    }
    const elements: ElementBase[] = [
      ...graph.getGroups(),
      ...graph.getLines(),
      ...graph.getNodes(),
    ];
    for (const element of elements) {
      element._afterRenderingBase();
    }
  }

  /** The whole picture. Nodes of the page are not in it. */
  writeSvg(nodes: Node[], lines: Line[], rm: RendererInterface): void {
    const graph = this.#graph;
    const isHtml = graph._isUseNodeHtml();
    const classes = [
      `${CLASS}GraphSvg ${CLASS}GraphNoSelect kawSuiteNetworkGraphSvgMargin`,
      graph._viewport.isZoomedOut() && `${CLASS}GraphZoomedOut`,
      !isHtml && 'kawSuiteNetworkGraphSvgPosition',
    ];
    const attributes = {
      id: graph.getId('networkGraphSvg'),
      class: classes.filter(Boolean).join(' '),
      width: graph._iWidth,
      height: graph._iHeight,
      preserveAspectRatio: 'none',
      'aria-label': getText('NETWORK_GRAPH_SVG_ACCESSIBILITY_LABEL'),
    };
    const part = (name: string, elements: (Node | Line)[]) => {
      const group = { id: graph.getId(name.toLowerCase()), class: `${CLASS}${name}` };
      draw.element(rm, 'g', { attributes: group, close: false });
      for (const element of elements) {
        element._render({ renderManager: rm });
      }
      rm.close('g');
    };

    openSvg(rm, attributes, graph);
    draw.element(rm, 'g', { attributes: { id: graph.getId('svgbody') }, close: false });
    part('Lines', lines);
    if (!isHtml) {
      part('Nodes', nodes);
    }
    rm.close('g');
    rm.close('svg');
    writeBackground(graph, rm);
  }

  #whenDisplayed(action: () => void): void {
    const frame = this.#graph.getFocusDomRef();
    if (!frame || !ResizeHandler.hasLayout || frame.getClientRects().length > 0) {
      action();
      return;
    }
    const id = ResizeHandler.register(frame, () => {
      this.stop();
      action();
    });
    this.#stopWaiting = () => ResizeHandler.deregister(id);
  }

  #drawNodesOfPage(nodes: Node[]): void {
    const graph = this.#graph;
    const layer = graph.getDomRef('divnodes');
    // they lie on each other, and stay so where the layout fails
    layer?.style.setProperty('visibility', 'hidden');
    if (graph._iNodeMaxWidth) {
      layer?.style.setProperty('width', `${graph._iNodeMaxWidth + 50}px`);
    }
    graph._bMainRender = true;
    try {
      this.#write('divnodes', undefined, (rm) => {
        for (const node of nodes) {
          node._render({ sizeDetermination: true, renderManager: rm });
        }
      });
    } finally {
      graph._bMainRender = false;
    }
  }

  /** In place of what the part holds, at its end, or after that many elements. */
  #write(
    suffix: string,
    at: true | number | undefined,
    drawing: (rm: RenderManager) => void,
  ): void {
    const target = this.#graph.getDomRef(suffix);
    if (target) {
      const rm = new RenderManager();
      drawing(rm);
      rm.flush(target, true, at);
      rm.destroy();
    }
  }
}
export default Painter;

/** Nobody sees it. */
function createSizingSvg(graph: Graph, nodes: Node[]): Element {
  const markup = draw.on(null, (rm) => {
    const attributes = {
      id: graph.getId('sizesvg'),
      class: `${CLASS}GraphSvg ${CLASS}GraphSizeSvg`,
    };
    openSvg(rm, attributes, graph);
    for (const node of nodes) {
      node._render({ sizeDetermination: true, renderManager: rm });
      rm.close('g');
    }
    rm.close('svg');
  });
  return parseMarkup(markup, document.body).firstElementChild!;
}

function openSvg(rm: RendererInterface, attributes: Attributes, graph: Graph): void {
  const direction = graph._bIsRtl ? 'rtl' : undefined;
  draw.element(rm, 'svg', { attributes: { ...attributes, direction }, close: false });
}

/** Below everything else, and as large as the picture. */
function writeBackground(graph: Graph, rm: RendererInterface): void {
  const image = graph.getBackgroundImage();
  if (image) {
    const style = draw.styleText({
      width: `${graph._iWidth}px`,
      height: `${graph._iHeight}px`,
      'background-image': toCssUrl(image),
    });
    const id = graph.getId('background');
    draw.element(rm, 'div', { attributes: { id, class: `${CLASS}GraphBackground`, style } });
  }
}

/** What a collapsed group stands for was there only to be measured. */
function placeInPage(node: Node): void {
  const { x, y } = node._getPosition();
  if (node._isInCollapsedGroup()) {
    node.getDomRef()?.remove();
  }
  node.getDomRef()?.style.setProperty('left', `${x}px`);
  node.getDomRef()?.style.setProperty('top', `${y}px`);
}
