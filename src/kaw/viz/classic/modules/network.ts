/*
 * Turns pairs of values into a node-link plot: parsing fills a graph, the layout gives its nodes
 * places, and a picture draws them. Layout and pictures share the one graph object, so it is
 * emptied and refilled, not replaced. Drawing repeats the layout only when data or size has
 * changed. Dragging moves nodes through the same layout, then just places the picture again.
 */
import Geometry from '../../../ui/dom/Geometry.ts';
import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import Constants from '../util/Constants.ts';
import BasicLayout from './network/basicLayout.ts';
import drawShadow from './network/drawShadow.ts';
import Graph, { type GraphNode } from './network/graph.ts';
import looks from './network/looks.ts';
import NetworkPicture from './network/NetworkPicture.ts';
import NodeDrag from './network/NodeDrag.ts';
import BasePlot from './plot/BasePlot.ts';

const SELECTED = Constants.CSS.CLASS.DATAPOINTSELECTED;
/** What links of 20 pixels and charges of -30 need for a node: the side of a square in pixels. */
const ROOM_OF_NODE = 30;

/** Shows which members belong together, as points that are joined by lines. */
export class Network extends BasePlot {
  private readonly _graph = new Graph();
  private readonly _layout = new BasicLayout({ _graph: this._graph });
  /**
   * Looks the picture up at each call, because every full drawing makes a new one.
   */
  private readonly _drag = new NodeDrag(this._layout, () => this._picture?.place(this._width!));
  private _picture: NetworkPicture | null = null;

  override properties(values?: PropertyTree | null): unknown {
    if (values === undefined) {
      return this._props;
    }
    super.properties(values);
    this._props.style = this._props.style === 'enhanced' ? 'enhanced' : 'basic';
    return this;
  }

  parseData(): void {
    const [sources, targets] = this._data!.getAnalysisAxisDataByIdx(0)?.values ?? [];
    if (!sources || !targets) {
      return;
    }

    // Comes before the refill: a timer tick ahead of the next layout would meet nodes without
    // places and links that still hold indexes.
    this._drag.stop();
    this._graph.clear();
    // Rows A–B, B–A and A–A give nodes A (0) and B (1) and one link. A missing value adds neither
    // node nor link, but its partner still becomes a node.
    for (const [row, source] of sources.rows.entries()) {
      const target = targets.rows[row];
      for (const { val: key, ctx, info } of [source, target]) {
        this._graph.addNode({ key, ctx: ObjectUtils.clone(ctx), info: ObjectUtils.clone(info) });
      }
      this._graph.addLink(source.val, target.val);
    }
    this._dataStructureChange = true;
  }

  /** The layout takes long, so it waits for the drawing. */
  makeScales(): void {}

  draw(): [] {
    const { label, draggable, style } = this._props;
    const isEnhanced = style === 'enhanced';
    const shadow = `${this._suffix}-potShadow`;

    if (!(this._width! > 0 && this._height! > 0)) {
      // nodes have a place only where there is room
      return [];
    }
    if (this._dataStructureChange || this._sizeChange) {
      this._layOut();
    }
    drawShadow(this._rootSelection!, shadow, isEnhanced);
    this._picture = new NetworkPicture(this._datashapesgroup!, this._graph, {
      look: this._look,
      hasLabels: label?.visible !== false,
      shadow: isEnhanced ? `url(#${shadow})` : null,
      colorOf: (color) => this.fillOf(color),
      onPress: draggable ? (node) => this._startDrag(node) : null,
    });
    this._picture.place(this._width!);
    // The picture sets no colours when it is built; this paints the default ones.
    this.clear();
    return [];
  }

  fillOf(fillColor: string): string {
    return this._effectManager.register({ fillColor });
  }

  /** Selected nodes stand out with their links, and their neighbours stay as they are. */
  override highlight(elements: Element | readonly Element[], isHover = false): void {
    if (isHover) {
      return;
    }
    // Greys everything first, then paints the exceptions. With node 0 linked to 1 and 2, selecting
    // 0 marks it and its links, returns 1 and 2 to default, and leaves the rest grey.
    this.clear(true);
    for (const element of [elements].flat()) {
      const { index } = DataGraphics.getContext<GraphNode>(element)!;
      this._picture?.paintNodes('SELECTED', [index]);
      this._picture?.paintLinks('SELECTED', index);
      this._picture?.paintNodes('DEFAULT', this._graph.getRelatedNodes(index));
      element.classList.add(SELECTED);
    }
  }

  /** The plot is told what stays selected, and then paints all. */
  override unhighlight(): void {}

  override clear(isGray = false): void {
    const state = isGray ? 'UNSELECTED' : 'DEFAULT';
    this._picture?.paintLinks(state);
    this._picture?.paintNodes(state);
    for (const { classList } of this.marks()) {
      classList.remove(SELECTED);
    }
  }

  override destroy(): void {
    this._drag.stop();
    this._layout.destroy();
    this._graph.clear();
    this._picture = null;
    super.destroy();
  }

  private get _look() {
    return looks[this._props.style as keyof typeof looks];
  }

  /** Links and charges fit the room, so that few nodes fill it too. */
  private _layOut(): void {
    const [width, height] = [this._width!, this._height!];
    const { MARKER_RADIUS, MARKER_OUTLINE_WIDTH_DEFAULT } = this._look;
    const margin = MARKER_RADIUS + MARKER_OUTLINE_WIDTH_DEFAULT;
    const room = Math.sqrt((width * height) / Math.max(this._graph.nodes.length, 1));
    // A 600 by 600 plot with 100 nodes has room 60, so scale 2: links of 40 and charges of -120.
    // The charge takes the square because the push falls with distance.
    const scale = room / ROOM_OF_NODE;

    // Must precede _prepare, which copies distance and charge to each link and node. The margin is
    // capped at half the plot, or the two edges would cross.
    Object.assign(this._layout, {
      _width: width,
      _height: height,
      _radius: Math.min(margin, width / 2, height / 2),
      _linkDistance: 20 * scale,
      _charge: -30 * scale ** 2,
    });
    // Nodes that already have places start from them, so a resize continues the former
    // arrangement.
    this._layout._prepare();
    this._layout._forceDirectedPlacement();
    this._layout.enlarge();
  }

  private _startDrag(node: GraphNode): void {
    const plot = this._rootSelection!.select('.v-bound').node()!;

    this._drag.start(
      node,
      ({ clientX, clientY }) => {
        // Measured at each move, as the plot may shift meanwhile. If 400 units show as 800 pixels,
        // a pointer 200 pixels in gives x = 100.
        const { x, y, width, height } = Geometry.boxOf(plot);
        return {
          x: ((clientX - x) * this._width!) / (width || 1),
          y: ((clientY - y) * this._height!) / (height || 1),
        };
      },
      this._props.relayoutWhenDragging,
    );
  }
}

export default Network;
