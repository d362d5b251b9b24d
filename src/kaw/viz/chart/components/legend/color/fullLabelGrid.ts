import metrics from '../../../layout/metrics.ts';

const { LEGEND } = metrics;

export interface Grid {
  columnCount: number;
  rowCount: number;
}

export interface GridRoom {
  width: number;
  maxRowCount: number;
  /** What a column takes besides its widest label. */
  miscWidth: number;
  /** A cell is needed for the dots, whatever the grid holds. */
  hasMore: boolean;
}

interface Candidate extends Grid {
  labelWidths: number[];
  shown: number;
  totalRows: number;
  holes: number;
}

/**
 * The grid that shows the most labels of these widths, then the one with the fewest rows, empty cells
 * and columns. Labels are cut only where that makes room for more of them.
 */
function fullLabelGrid(
  widths: readonly number[],
  room: GridRoom,
): Grid & { labelWidths: number[] } {
  const whole = bestGrid(widths, room, () => Number.POSITIVE_INFINITY);
  const cut = bestGrid(widths, room, (columns) =>
    Math.max(Math.floor(room.width / columns - room.miscWidth), LEGEND.SHORTEST_CUT),
  );
  return cut.shown > whole.shown ? cut : whole;
}

/** One column is always possible. */
function bestGrid(
  widths: readonly number[],
  room: GridRoom,
  longestIn: (columns: number) => number,
): Candidate {
  const count = widths.length + (room.hasMore ? 1 : 0);
  const mostColumns = Math.min(count, room.width / room.miscWidth);
  let best = candidateOf(1, widths, count, room);

  for (let columns = 2; columns <= mostColumns; columns++) {
    const longest = longestIn(columns);
    const labels = widths.map((label) => Math.min(label, longest));
    const next = candidateOf(columns, labels, count, room);
    const width = next.labelWidths.reduce((sum, label) => sum + label + room.miscWidth, 0);
    const gain =
      next.shown - best.shown || best.totalRows - next.totalRows || best.holes - next.holes;

    if (width <= room.width && gain > 0) {
      best = next;
    }
  }
  return best;
}

function candidateOf(
  columnCount: number,
  widths: readonly number[],
  count: number,
  { maxRowCount }: GridRoom,
): Candidate {
  const totalRows = Math.ceil(count / columnCount);
  const rowCount = Math.min(totalRows, maxRowCount);
  const cells = Math.max(rowCount * columnCount, 2);
  const shown = cells < count ? cells - 1 : count;
  const labelWidths = Array<number>(columnCount).fill(0);

  widths.slice(0, Math.min(shown, rowCount * columnCount)).forEach((width, index) => {
    labelWidths[index % columnCount] = Math.max(labelWidths[index % columnCount], width);
  });
  const holes = totalRows * columnCount - count;
  return { columnCount, rowCount, labelWidths, shown, totalRows, holes };
}

export default fullLabelGrid;
