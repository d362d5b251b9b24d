/** The elements of a graph in rows and columns, as they lie, so that keys can lead from one to the next. */
import type { Graph } from '../Graph.ts';
import type { GraphElement } from '../graph/places.ts';
import type { Point } from '../layout/Geometry.ts';

export interface Place {
  row: number;
  column: number;
}

export type Direction = 'left' | 'right' | 'up' | 'down';

interface Placed extends Point {
  element: GraphElement;
}
type Cell = GraphElement | null;

export class Grid {
  /** All of one length. */
  readonly rows: Cell[][];

  constructor(graph: Graph) {
    const placed = findPlaces(graph).toSorted((a, b) => a.y - b.y || a.x - b.x);
    this.rows = arrange(placed);
  }

  get elements(): GraphElement[] {
    return this.rows.flat().filter((cell) => cell !== null);
  }

  at({ row, column }: Place): Cell {
    return this.rows[row]?.[column] ?? null;
  }

  placeOf(element: GraphElement | null | undefined): Place | undefined {
    const row = element ? this.rows.findIndex((cells) => cells.includes(element)) : -1;
    return row < 0 ? undefined : { row, column: this.rows[row].indexOf(element!) };
  }

  /**
   * The next element in a direction. At the end of a row the next row follows, and at the end of a column
   * the next column.
   */
  next(from: Place, direction: Direction): Place | undefined {
    const last = { row: this.rows.length - 1, column: this.rows[0].length - 1 };
    const isForward = direction === 'right' || direction === 'down';
    const [along, across]: ('row' | 'column')[] =
      direction === 'left' || direction === 'right' ? ['column', 'row'] : ['row', 'column'];
    const place = { ...from };

    do {
      place[along] += isForward ? 1 : -1;
      if (place[along] < 0 || place[along] > last[along]) {
        place[along] = isForward ? 0 : last[along];
        place[across] += isForward ? 1 : -1;
      }
      if (place[across] < 0 || place[across] > last[across]) {
        return undefined;
      }
    } while (!this.at(place));
    return place;
  }

  /** The outermost element in the row, or in the column. */
  end(from: Place, direction: Direction): Place {
    const isRow = direction === 'left' || direction === 'right';
    const cells = isRow ? this.rows[from.row] : this.rows.map((row) => row[from.column]);
    const isFull = (cell: Cell) => cell !== null;
    const index =
      direction === 'right' || direction === 'down'
        ? cells.findLastIndex(isFull)
        : cells.findIndex(isFull);
    return isRow ? { row: from.row, column: index } : { row: index, column: from.column };
  }
}
export default Grid;

/** Only what is seen; a line counts from the left and the upper end of its extent. */
function findPlaces(graph: Graph): Placed[] {
  const isSeen = (element: GraphElement) => !element.isHidden() && element.getVisible();
  const nodes = graph
    .getNodes()
    .filter((node) => isSeen(node) && !node._isIgnored() && !node._isInCollapsedGroup());
  const lines = graph
    .getLines()
    .filter((line) => isSeen(line) && !line._isIgnored() && !line._isInCollapsedGroup());
  const groups = graph
    .getGroups()
    .filter((group) => isSeen(group) && !group._isEmpty() && !group._oCollapsedByParent);
  const place = (element: GraphElement, { x, y }: Point) => ({ element, x, y });

  return [
    ...nodes.map((node) => place(node, node._getPosition())),
    ...lines
      .filter((line) => line.getCoordinates().length > 1)
      .map((line) => {
        const points = line._getPoints();
        const x = Math.min(...points.map((point) => point.x));
        return place(line, { x, y: Math.min(...points.map((point) => point.y)) });
      }),
    // groups that no layout has placed are not drawn
    ...(graph._isLayered() ? groups : []).map((group) =>
      place(group, { x: group.getX() ?? 0, y: group.getY() ?? 0 }),
    ),
  ];
}

/** What lies at one height makes a row. Shorter rows begin about where their first element lies. */
function arrange(placed: Placed[]): Cell[][] {
  const rows: Placed[][] = [];
  for (const each of placed) {
    if (rows.at(-1)?.[0].y === each.y) {
      rows.at(-1)!.push(each);
    } else {
      rows.push([each]);
    }
  }
  const columns = Math.max(1, ...rows.map((row) => row.length));
  const left = Math.min(...placed.map(({ x }) => x));
  const right = Math.max(...placed.map(({ x }) => x));
  const step = (right - left) / columns;

  return rows.map((row) => {
    const spare = columns - row.length;
    const isBefore = (index: number) => left + (index + 1) * step < row[0].x;
    let indent = 0;
    while (indent < spare && isBefore(indent)) {
      indent += 1;
    }
    return [
      ...Array<null>(indent).fill(null),
      ...row.map(({ element }) => element),
      ...Array<null>(spare - indent).fill(null),
    ];
  });
}
