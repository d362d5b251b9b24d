import type { GraphNode } from './graph.ts';

/** A square of the plane. A leaf has one node at most; what does not fit in goes into its quarters. */
export interface Cell {
  isLeaf: boolean;
  /** In a cell with quarters, a node with which another one coincides. */
  point: GraphNode | null;
  quarters: (Cell | undefined)[];

  // what the repulsion notes here: the charges within, and their centre
  charge: number;
  pointCharge: number;
  cx: number;
  cy: number;
}

/** Answers true when it needs none of the quarters. */
export type Visitor = (cell: Cell, x1: number, y1: number, x2: number, y2: number) => boolean;

/** Nodes that are closer than that coincide. */
const LEAST_DISTANCE = 0.01;

/** Finds out quickly which nodes are far away together. */
export class QuadTree {
  readonly root = createCell();
  private readonly _x: number;
  private readonly _y: number;
  private readonly _size: number;

  constructor(nodes: readonly GraphNode[]) {
    const [x, y] = (['x', 'y'] as const).map((axis) => {
      const places = nodes.map((node) => node[axis]!);
      const start = places.reduce((least, place) => Math.min(least, place), places[0] ?? 0);
      const end = places.reduce((most, place) => Math.max(most, place), start);
      return { start, length: end - start };
    });
    this._x = x.start;
    this._y = y.start;
    this._size = Math.max(x.length, y.length);

    for (const node of nodes) {
      this._insert(node);
    }
  }

  /** Goes from the whole to the parts. */
  visit(visitor: Visitor): void {
    function walk(cell: Cell, x: number, y: number, size: number): void {
      if (visitor(cell, x, y, x + size, y + size)) {
        return;
      }
      const half = size / 2;
      for (const [place, quarter] of cell.quarters.entries()) {
        if (quarter) {
          walk(quarter, x + (place % 2) * half, y + (place >> 1) * half, half);
        }
      }
    }
    walk(this.root, this._x, this._y, this._size);
  }

  private _insert(node: GraphNode): void {
    let cell = this.root;
    let [x, y, size] = [this._x, this._y, this._size];

    while (!cell.isLeaf || cell.point) {
      const held = cell.isLeaf ? cell.point : null;
      const half = size / 2;
      const [middleX, middleY] = [x + half, y + half];
      const quarterOf = (one: GraphNode) =>
        Number(one.x! >= middleX) + 2 * Number(one.y! >= middleY);

      cell.isLeaf = false;
      if (held && !doCoincide(held, node)) {
        cell.point = null;
        cell.quarters[quarterOf(held)] = createCell(held);
      }
      const place = quarterOf(node);
      cell.quarters[place] ??= createCell();
      cell = cell.quarters[place];
      x += (place % 2) * half;
      y += (place >> 1) * half;
      size = half;
    }
    cell.point = node;
  }
}

function createCell(point: GraphNode | null = null): Cell {
  return { isLeaf: true, point, quarters: [], charge: 0, pointCharge: 0, cx: 0, cy: 0 };
}

function doCoincide(a: GraphNode, b: GraphNode): boolean {
  return Math.abs(a.x! - b.x!) + Math.abs(a.y! - b.y!) < LEAST_DISTANCE;
}

export default QuadTree;
