import type { ElementsById, NodeElement } from './describeNodes.ts';
import type { Place, Row } from './Matrix.ts';
import orderChildren from './orderChildren.ts';

/** Gives each node a row and the column of its lane. A row follows the first children as far as they go. */
function placeNodes(elements: ElementsById): { rows: Row[]; places: Map<string, Place> } {
  const all = Object.values(elements);
  const width = Math.max(-1, ...all.map(({ lane }) => lane)) + 1;
  const rows = Array.from({ length: Math.max(all.length, 2) }, (): Row => Array(width));
  const places = new Map<string, Place>();
  let row = 0;
  let column = 0;

  const place = (element: NodeElement): void => {
    if (places.has(element.nodeId)) {
      return;
    }
    let isSameRow = true;
    let isLast = true;
    places.set(element.nodeId, { element, row, column });
    rows[row][column++] = element;

    for (const child of orderChildren(element, elements)) {
      if (!places.has(child.nodeId)) {
        isLast = false;
        column = Math.max(column, child.lane);
        place(child);
      } else if (isLast && isSameRow) {
        row++;
        isSameRow = false;
      }
    }
    if (isLast) {
      row += isSameRow ? 1 : 0;
      column = 0;
    }
  };

  for (const root of all.filter(({ parents }) => parents.length === 0)) {
    column = root.lane;
    place(root);
  }
  // nodes that follow each other share a row
  rows.length = Math.max(row, 2);
  return { rows, places };
}

export default placeNodes;
