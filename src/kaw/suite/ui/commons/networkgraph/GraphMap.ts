/*
 * Keeps a miniature in step with a graph that is built, laid out and destroyed independently of
 * it. Setting the association and each rendering of the map both lead to `_follow`, which moves
 * the event handlers from the former graph to the current one. A finished layout leads to a full
 * drawing, while zooming or resizing the graph only places the existing drawing again. `_oGraph`
 * and `_oResizeListener` record what is attached, so that it can be released on a change of graph
 * or on exit.
 */
import '../library.ts';
import { Timers } from '../../../../base/util/Timers.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import { Element } from '../../../../ui/core/Element.ts';
import ResizeHandler from '../../../../ui/core/ResizeHandler.ts';
import type { Graph } from './Graph.ts';
import GraphMapRenderer from './GraphMapRenderer.ts';
import { MapDrawing } from './map/MapDrawing.ts';

/** A graph in miniature, with a frame around what is seen of it. The frame can be dragged. */
export class GraphMap extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.GraphMap', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          title: { type: 'string', group: 'Appearance', defaultValue: '' },
          height: { type: 'kaw.ui.core.CSSSize', group: 'Dimension', defaultValue: '' },
          width: { type: 'kaw.ui.core.CSSSize', group: 'Dimension', defaultValue: '' },
        },
        associations: {
          graph: { type: 'kaw.suite.ui.commons.networkgraph.Graph', multiple: false },
        },
      },
      renderer: GraphMapRenderer,
    });
  }

  declare _timers: Timers;
  declare _drawing: MapDrawing;
  /** The graph whose events the map follows. */
  declare _oGraph: Graph | undefined;
  declare _oResizeListener: string | undefined;

  constructor(...args: Arguments<GraphMap>) {
    super(...args);
  }

  override init(): void {
    this._timers = new Timers();
    this._drawing = new MapDrawing(this);
  }

  override exit(): void {
    this._timers.stopAll();
    // Without this, a graph that outlives the map would go on calling its handlers.
    this._follow(undefined);
  }

  /** The graph itself, not its id. */
  getGraph(): Graph | undefined {
    return Element.getElementById<Graph>(this.getAssociation('graph'));
  }

  setGraph(graph: Graph | string | null): this {
    this.setAssociation('graph', graph, true);
    this._follow(this.getGraph());
    return this;
  }

  /** A view may make the graph after its map. */
  override onBeforeRendering(): void {
    this._follow(this.getGraph());
  }

  /**
   * Rendering the map makes the graph fire nothing, so a graph that is already laid out has to be
   * drawn from here.
   */
  override onAfterRendering(): void {
    if (this._oGraph?._isLayedOut()) {
      this._onGraphReady();
    }
  }

  _follow(graph: Graph | undefined): void {
    // Runs before every rendering, so the same graph must not get the handlers twice.
    if (graph === this._oGraph) {
      return;
    }
    this._stopWatching();
    this._oGraph?.detachGraphReady(this._onGraphReady, this);
    this._oGraph?.detachZoomChanged(this._onZoomChanged, this);
    this._oGraph = graph;
    graph?.attachGraphReady(this._onGraphReady, this);
    graph?.attachZoomChanged(this._onZoomChanged, this);
    // Such a graph may have fired `graphReady` before the handler was attached.
    if (graph?._isLayedOut()) {
      this._onGraphReady();
    }
  }

  /** The graph's own listeners go first. */
  _onGraphReady(): void {
    const frame = this._oGraph?.getFocusDomRef();
    if (!this.getVisible() || !frame) {
      return;
    }
    this._timers.restart('draw', () => this._drawing.draw());
    // The graph becomes ready after each layout; the former listener goes first, so one at most is
    // registered.
    this._stopWatching();
    this._oResizeListener = ResizeHandler.register(frame, () => this._drawing.place());
  }

  _onZoomChanged(): void {
    this._drawing.place();
  }

  _stopWatching(): void {
    if (this._oResizeListener) {
      ResizeHandler.deregister(this._oResizeListener);
      this._oResizeListener = undefined;
    }
  }
}
export default GraphMap;
