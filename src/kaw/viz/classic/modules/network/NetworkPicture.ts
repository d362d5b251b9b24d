import type { Box, Point } from '../../../chart/components/contracts.ts';
import type { DrawnElement } from '../../../framework/common/svg/Selection.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import Constants from '../../util/Constants.ts';
import TextUtils from '../../util/TextUtils.ts';
import type Graph from './graph.ts';
import type { GraphLink, GraphNode } from './graph.ts';
import labelSides from './labelSides.ts';
import type { NetworkLook } from './looks.ts';

/** What a part looks like: when nothing is selected, when it is, and when others are. */
export type State = 'DEFAULT' | 'SELECTED' | 'UNSELECTED';

/** After the layout. */
type PlacedNode = GraphNode & Point;
type PlacedLink = GraphLink & Record<'source' | 'target', PlacedNode>;

export interface NetworkOptions {
  look: NetworkLook;
  hasLabels: boolean;
  /** The filter for selected nodes. */
  shadow: string | null;
  colorOf(color: string): string;
  /** Is told when a pointer goes down on a node. */
  onPress: ((node: GraphNode) => void) | null;
}

const { DATAPOINT } = Constants.CSS.CLASS;
/** With the index of a node: a class of that, and of all its links. */
const OF_NODE = 'NODE_';
const FONT = {
  size: '12px',
  weight: 'normal',
  family: "'Open Sans', Arial, Helvetica, sans-serif",
};

/** The points and lines of one drawing. */
export class NetworkPicture {
  private readonly _options: NetworkOptions;
  private readonly _nodes: NodeSelection<DrawnElement, PlacedNode>;
  private readonly _links: NodeSelection<DrawnElement, PlacedLink>;
  private readonly _graph: Graph;
  /** By the index of the node. */
  private readonly _labelBoxes: Box[];

  /** Takes over what the group has. */
  constructor(group: NodeSelection, graph: Graph, options: NetworkOptions) {
    const [links, nodes] = ['v-network-links', 'v-network-nodes'].map((name) =>
      group.selectAll(`:scope > .${name}`).join('g', [null], { class: name }),
    );

    this._options = options;
    this._graph = graph;
    this._links = this._drawLinks(links, graph.links as PlacedLink[]);
    this._nodes = this._drawNodes(nodes, graph.nodes as PlacedNode[]);
    this._labelBoxes = graph.nodes.map(({ val }) =>
      TextUtils.fastMeasure(String(val), FONT.size, FONT.weight, FONT.family),
    );
  }

  /** Moves all to where the nodes are, in a plot of that width. */
  place(width: number): void {
    const { MARKER_RADIUS: radius, LABEL_OFFSET_X_DEFAULT: offset } = this._options.look;
    const sides = this._options.hasLabels
      ? labelSides(this._graph.nodes as PlacedNode[], {
          ...{ width, radius, offset },
          labelWidths: this._labelBoxes.map((box) => box.width),
          labelHeight: this._labelBoxes[0]?.height,
        })
      : [];

    this._nodes.attr('transform', ({ x, y }) => `translate(${x},${y})`);
    this._nodes
      .select('text')
      .attr('display', ({ index }) => (sides[index] ? null : 'none'))
      .attr('text-anchor', ({ index }) => sides[index])
      .attr('x', ({ index }) => (sides[index] === 'end' ? -2 * offset : 0));
    for (const end of ['x1', 'y1', 'x2', 'y2'] as const) {
      this._links.attr(end, ({ source, target }) => linkEnds(source, target, radius)[end]);
    }
  }

  /** All nodes, unless some are named by their indexes. */
  paintNodes(state: State, indexes?: readonly number[]): void {
    const { look, colorOf, shadow } = this._options;
    const nodes = indexes
      ? this._nodes.filter(({ index }) => indexes.includes(index))
      : this._nodes;

    nodes
      .select('circle')
      .attr('fill', colorOf(look[`MARKER_COLOR_${state}`]))
      .attr('stroke', colorOf(look[`MARKER_OUTLINE_COLOR_${state}`]))
      .attr('stroke-width', look[`MARKER_OUTLINE_WIDTH_${state}`])
      .attr('filter', state === 'SELECTED' ? shadow : null);
    nodes
      .select('text')
      .attr('dx', look[`LABEL_OFFSET_X_${state}`])
      .attr('fill', colorOf(look[`LABEL_COLOR_${state}`]));
  }

  /** All links, or those of a node. */
  paintLinks(state: State, ofNode?: number): void {
    const { look, colorOf } = this._options;
    const links = ofNode === undefined ? this._links : this._links.filter(`.${OF_NODE}${ofNode}`);

    links.attr('stroke', colorOf(look[`LINE_COLOR_${state}`]));
  }

  private _drawLinks(group: NodeSelection, links: PlacedLink[]) {
    return group
      .selectAll(':scope > line')
      .join('line', links)
      .attr('class', ({ source, target }) =>
        ['v-network-link', OF_NODE + source.index, OF_NODE + target.index].join(' '),
      );
  }

  private _drawNodes(group: NodeSelection, all: PlacedNode[]) {
    const { look, onPress } = this._options;
    const { y, height } = TextUtils.fastMeasure('M', FONT.size, FONT.weight, FONT.family);
    const nodes = group.selectAll(':scope > g').data(all);

    nodes.exit().remove();
    const added = nodes.enter().append('g');
    added.append('circle');
    added.append('text', {
      y: -y - height / 2,
      'font-size': FONT.size,
      'font-weight': FONT.weight,
      'font-family': FONT.family,
      'pointer-events': 'none',
    });

    nodes.select('circle').attr('r', look.MARKER_RADIUS);
    nodes.select('text').text(({ val }) => val);
    return (
      nodes
        .attr('class', ({ index }) => `v-network-node ${DATAPOINT} ${OF_NODE}${index}`)
        .classed('v-draggable', Boolean(onPress))
        .on('pointerdown.network', onPress && ((_event, node) => onPress(node)))
        // a browser would scroll the page with the finger
        .on('touchstart.network', onPress && ((event) => event.preventDefault()))
    );
  }
}

/** From the edge of one circle to that of the other; those that touch have no line. */
function linkEnds(source: Point, target: Point, radius: number) {
  const [dx, dy] = [target.x - source.x, target.y - source.y];
  const distance = Math.hypot(dx, dy);

  if (distance <= 2 * radius) {
    return { x1: 0, y1: 0, x2: 0, y2: 0 };
  }
  const [x, y] = [(dx * radius) / distance, (dy * radius) / distance];
  return { x1: source.x + x, y1: source.y + y, x2: target.x - x, y2: target.y - y };
}

export default NetworkPicture;
