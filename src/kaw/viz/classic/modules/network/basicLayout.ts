import type Graph from './graph.ts';
import type { GraphNode } from './graph.ts';
import QuadTree, { type Cell, type Visitor } from './QuadTree.ts';

/** A node in the course of the simulation, which has a place by then. */
type Body = GraphNode & Record<'x' | 'y' | 'px' | 'py', number>;

const START_ALPHA = 0.1;
const COOLING = 0.99;
/** With less than that the layout is at rest. */
const LEAST_ALPHA = 0.005;

/**
 * Places the nodes of a graph by forces: links are springs, nodes repel each other, and all are drawn to
 * the middle. There is no chance in it: the same graph gives the same picture.
 */
export class BasicLayout {
  _width = 0;
  _height = 0;
  /** Nodes stay that far away from the edges. */
  _radius = 0;
  _graph: Graph | null = null;
  /** The most steps that are made at once. */
  _maxCount = 100;
  /** How warm the layout is; at 0 it rests. */
  _alpha = START_ALPHA;
  _linkDistance = 20;
  _linkStrength = 1;
  /** Negative ones repel. */
  _charge = -30;
  _gravity = 0.1;
  /** The share of its speed that a node keeps. */
  _friction = 0.9;
  /** Nodes that look smaller than that from afar act as one. */
  _theta = 0.8;
  _distances: number[] = [];
  _strengths: number[] = [];
  _charges: number[] = [];
  /** Is called after each animated step. */
  _tickfn: (() => void) | null = null;

  constructor(settings: Partial<BasicLayout> = {}) {
    Object.assign(this, settings);
  }

  /** Nodes that have a place stay there. */
  _prepare(): void {
    const { nodes = [], links = [] } = this._graph ?? {};
    const nodeOf = (end: number | GraphNode) => (typeof end === 'number' ? nodes[end] : end);

    for (const [index, node] of nodes.entries()) {
      node.index = index;
      node.weight = 0;
    }
    for (const link of links) {
      link.source = nodeOf(link.source);
      link.target = nodeOf(link.target);
      link.source.weight += 1;
      link.target.weight += 1;
    }
    for (const node of nodes) {
      node.x = placeOr(node.x, this._randomStr(node.key, 'x') * this._width);
      node.y = placeOr(node.y, this._randomStr(node.key, 'y') * this._height);
      node.px = placeOr(node.px, node.x);
      node.py = placeOr(node.py, node.y);
    }
    this._distances = links.map(() => this._linkDistance);
    this._strengths = links.map(() => this._linkStrength);
    this._charges = nodes.map(() => this._charge);
    this._alpha = START_ALPHA;
  }

  _forceDirectedPlacement(): void {
    for (let count = 0; count < this._maxCount; count++) {
      this._alpha *= COOLING;
      if (this._alpha <= LEAST_ALPHA) {
        break;
      }
      this._step();
    }
    this._alpha = 0;
  }

  /**
   * Spreads nodes that crowd in the middle, as those around a hub do, until they reach the edges or links
   * get long. The forces grow with them, so that the layout stays at rest.
   */
  enlarge(): void {
    const nodes = (this._graph?.nodes ?? []) as Body[];
    const [x, y] = [this._width / 2, this._height / 2];
    const reach = nodes.reduce(
      (most, node) =>
        Math.max(
          most,
          Math.abs(node.x - x) / (x - this._radius),
          Math.abs(node.y - y) / (y - this._radius),
        ),
      0,
    );
    const scale = Math.min(1 / reach, Math.min(x, y) / this._linkDistance);

    if (scale > 1) {
      for (const node of nodes) {
        node.x = x + (node.x - x) * scale;
        node.y = y + (node.y - y) * scale;
        node.px = node.x;
        node.py = node.y;
      }
      this._distances = this._distances.map((distance) => distance * scale);
      this._charges = this._charges.map((charge) => charge * scale ** 2);
    }
  }

  /** What a timer has to call until it answers true. */
  _tick(): () => boolean {
    return () => {
      this._alpha *= COOLING;
      if (this._alpha < LEAST_ALPHA || !this._graph) {
        this._alpha = 0;
        return true;
      }
      this._step(true);
      this._tickfn?.();
      return false;
    };
  }

  /** Sums up the charges in the cell and their centre. */
  _forceAccumulate(cell: Cell, alpha: number, charges: readonly number[]): void {
    let [x, y] = [0, 0];
    cell.charge = 0;

    for (const quarter of cell.quarters) {
      if (quarter) {
        this._forceAccumulate(quarter, alpha, charges);
        cell.charge += quarter.charge;
        x += quarter.charge * quarter.cx;
        y += quarter.charge * quarter.cy;
      }
    }
    if (cell.point) {
      const point = cell.point as Body;
      if (!cell.isLeaf) {
        // it lies on another one
        point.x += this._randomStr(point.key, 'y') - 0.5;
        point.y += this._randomStr(point.key, 'x') - 0.5;
      }
      cell.pointCharge = alpha * charges[point.index];
      cell.charge += cell.pointCharge;
      x += cell.pointCharge * point.x;
      y += cell.pointCharge * point.y;
    }
    cell.cx = x / cell.charge;
    cell.cy = y / cell.charge;
  }

  /** Pushes the node away from the charges that the visitor comes by. */
  _repulse(one: GraphNode): Visitor {
    const node = one as Body;

    return (cell, x1, _y1, x2) => {
      if (cell.point === node) {
        return false;
      }
      const [dx, dy] = [cell.cx - node.x, cell.cy - node.y];
      const inverse = 1 / Math.hypot(dx, dy);
      const push = (charge: number) => {
        const force = charge * inverse ** 2;
        node.px -= dx * force;
        node.py -= dy * force;
      };

      if ((x2 - x1) * inverse < this._theta) {
        push(cell.charge);
        return true;
      }
      if (cell.point && Number.isFinite(inverse)) {
        push(cell.pointCharge);
      }
      return cell.charge === 0;
    };
  }

  /** From 0 to below 1, by the FNV hash of the text. */
  _randomStr(key: unknown, axis: 'x' | 'y'): number {
    let hash = 0x811c9dc5;
    for (const character of `${key}${axis}${key}`) {
      hash = Math.imul(hash ^ character.codePointAt(0)!, 0x01000193);
    }
    // the last letters have to reach all bits
    hash = Math.imul(hash ^ (hash >>> 15), 0x2c1b3c6d);
    return ((hash ^ (hash >>> 13)) >>> 0) / 2 ** 32;
  }

  destroy(): void {
    this._graph = null;
    this._tickfn = null;
    this._alpha = 0;
  }

  private _step(isAnimated = false): void {
    const nodes = this._graph!.nodes as Body[];

    this._pullLinks();
    this._pullToMiddle(nodes);
    if (this._charge !== 0 && nodes.length > 0) {
      const tree = new QuadTree(nodes);
      this._forceAccumulate(tree.root, this._alpha, this._charges);
      for (const node of nodes.filter(({ fixed }) => !fixed)) {
        tree.visit(this._repulse(node));
      }
    }
    for (const node of nodes) {
      this._move(node, isAnimated);
    }
  }

  /** The node with more links moves less. */
  private _pullLinks(): void {
    for (const [index, link] of this._graph!.links.entries()) {
      const [source, target] = [link.source as Body, link.target as Body];
      const [dx, dy] = [target.x - source.x, target.y - source.y];
      const length = Math.hypot(dx, dy);

      if (length > 0) {
        const force =
          (this._alpha * this._strengths[index] * (length - this._distances[index])) / length;
        const share = source.weight / (target.weight + source.weight);
        target.x -= dx * force * share;
        target.y -= dy * force * share;
        source.x += dx * force * (1 - share);
        source.y += dy * force * (1 - share);
      }
    }
  }

  private _pullToMiddle(nodes: readonly Body[]): void {
    const force = this._alpha * this._gravity;

    for (const node of nodes) {
      node.x += (this._width / 2 - node.x) * force;
      node.y += (this._height / 2 - node.y) * force;
    }
  }

  private _move(node: Body, isAnimated: boolean): void {
    if (node.fixed) {
      node.x = node.px;
      node.y = node.py;
    } else {
      const { x, y } = node;
      node.x += (x - node.px) * this._friction;
      node.y += (y - node.py) * this._friction;
      node.px = x;
      node.py = y;
    }
    if (isAnimated && node.onDrag) {
      node.x = node.eventX!;
      node.y = node.eventY!;
    }
    node.x = within(node.x, this._radius, this._width);
    node.y = within(node.y, this._radius, this._height);
  }
}

function placeOr(place: number | undefined, standard: number): number {
  return Number.isFinite(place) ? place! : standard;
}

function within(place: number, margin: number, length: number): number {
  return Math.max(Math.min(place, length - margin), margin);
}

export default BasicLayout;
