/**
 * Lanes beside each other, whose nodes share one grid of rows. "Across" counts from lane to lane, and
 * "along" from row to row.
 */
import type { Graph } from '../../Graph.ts';
import type { Group } from '../../Group.ts';
import type { Node } from '../../Node.ts';
import axes, { type Axis } from '../axes.ts';
import type { Point } from '../Geometry.ts';
import MEASURES from './MEASURES.ts';
import stackNodes from './stackNodes.ts';

const { SPACING, BEFORE_ROWS, AFTER_ROWS, COLLAPSED, EMPTY } = MEASURES;

export interface Lane {
  group: Group;
  /** Each in the row of its index. */
  nodes: Node[];
  /** While all lanes are expanded. */
  start: number;
  size: number;
  /** As they are shown. */
  shownStart: number;
  shownSize: number;
}

export interface Cell {
  lane: number;
  row: number;
}

interface Row {
  start: number;
  size: number;
}

export class LaneGrid {
  readonly across: Axis;
  readonly along: Axis;
  /** The whole graph is going to be turned over, but the nodes in it are not. */
  readonly isUpsideDown: boolean;
  /** Those without nodes come last, so that nothing is led around them. */
  readonly lanes: Lane[];
  readonly rows: Row[];
  readonly #cells = new Map<Node, Cell>();

  constructor(graph: Graph) {
    const orientation = graph.getOrientation();
    this.isUpsideDown = orientation === 'BottomTop';
    this.across = this.isUpsideDown || orientation === 'TopBottom' ? 'y' : 'x';
    this.along = axes.other(this.across);
    this.lanes = this.#createLanes(graph);
    this.rows = this.#createRows();
    this.#placeNodes();
  }

  cellOf(node: Node): Cell {
    return this.#cells.get(node)!;
  }

  point(across: number, along: number): Point {
    return this.across === 'x' ? { x: across, y: along } : { x: along, y: across };
  }

  /** How long all lanes are. */
  get length(): number {
    const { start, size } = this.rows.at(-1) ?? { start: BEFORE_ROWS, size: 0 };
    return start + size + AFTER_ROWS;
  }

  /** Has collapsed lanes give their room to those behind them. */
  showLanes(): void {
    for (const { group, nodes, shownStart, shownSize } of this.lanes) {
      const middle = shownStart + shownSize / 2;
      for (const node of nodes) {
        axes.move(node, this.across, middle - axes.size(node, this.across) / 2);
      }
      axes.move(group, this.across, shownStart);
      axes.move(group, this.along, 0);
      axes.resize(group, this.across, shownSize);
      axes.resize(group, this.along, this.length);
    }
  }

  /** From a place across expanded lanes to that across the lanes as they are shown. */
  toShown(place: number): number {
    const { start, size, shownStart, shownSize } =
      this.lanes.findLast((lane) => place > lane.start) ?? this.lanes[0];
    return shownStart + ((place - start) * shownSize) / size;
  }

  #createLanes(graph: Graph): Lane[] {
    const groups = graph.getGroups().filter((group) => !group._isIgnored());
    const sorted = groups.toSorted((a, b) => (a.getKey()! < b.getKey()! ? -1 : 1));
    const stacks = stackNodes(graph, sorted);
    const filled = sorted.filter((group) => stacks.get(group)!.length > 0);
    const empty = sorted.filter((group) => !filled.includes(group));
    let [start, shownStart] = [0, 0];

    return [...filled, ...empty].map((group) => {
      const nodes = stacks.get(group)!;
      const widths = nodes.map((node) => axes.size(node, this.across));
      const size = Math.max(...widths, group.getMinWidth() || (nodes.length ? 0 : EMPTY)) + SPACING;
      const shownSize = group.getCollapsed() ? COLLAPSED : size;
      const lane = { group, nodes, start, size, shownStart, shownSize };
      start += size;
      shownStart += shownSize;
      return lane;
    });
  }

  #createRows(): Row[] {
    const count = Math.max(0, ...this.lanes.map(({ nodes }) => nodes.length));
    let start = BEFORE_ROWS;

    return Array.from({ length: count }, (_row, index) => {
      const nodes = this.lanes.flatMap((lane) => lane.nodes[index] ?? []);
      const row = { start, size: Math.max(...nodes.map((node) => axes.size(node, this.along))) };
      start += row.size + SPACING;
      return row;
    });
  }

  /** In the middle of their lane and row, while all lanes are expanded. */
  #placeNodes(): void {
    for (const [lane, { nodes, ...acrossCell }] of this.lanes.entries()) {
      for (const [row, node] of nodes.entries()) {
        this.#cells.set(node, { lane, row });
        node._iGroupIndex = lane;
        axes.move(node, this.across, middleOf(acrossCell) - axes.size(node, this.across) / 2);
        axes.move(node, this.along, middleOf(this.rows[row]) - axes.size(node, this.along) / 2);
      }
    }
  }
}
export default LaneGrid;

function middleOf({ start, size }: Row): number {
  return start + size / 2;
}
