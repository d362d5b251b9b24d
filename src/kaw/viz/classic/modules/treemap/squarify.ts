import type { Box } from '../../../chart/components/contracts.ts';

/** What is still free of a rectangle, for as much weight as is left. */
type Space = Box & { weight: number };

/**
 * Fills a rectangle with boxes of the given weights, which descend. Row by row along its shorter side: a
 * row takes boxes as long as that makes the longest of them less long. The last box fills what is left.
 */
function squarify(weights: readonly number[], area: Box): Box[] {
  const boxes: Box[] = [];
  let space: Space = { ...area, weight: sum(weights) };
  let row: number[] = [];

  for (const [index, weight] of weights.entries()) {
    const isLast = index === weights.length - 1;

    if (row.length > 0 && (isLast || worstOf([...row, weight], space) >= worstOf(row, space))) {
      boxes.push(...place(row, space));
      space = without(row, space);
      row = [];
    }
    row.push(weight);
  }
  return [...boxes, ...place(row, { ...space, weight: sum(row) })];
}

/** Boxes that share one strip: at the top of the space, or at the left of one that is wider than high. */
function place(row: readonly number[], space: Space): Box[] {
  const { x, y, width, height } = space;
  const weight = sum(row);
  const share = weight / space.weight;
  let before = 0;

  return row.map((own) => {
    const [start, length] = [before / weight, own / weight];
    before += own;
    return isWide(space)
      ? { x, y: y + start * height, width: share * width, height: length * height }
      : { x: x + start * width, y, width: length * width, height: share * height };
  });
}

function without(row: readonly number[], space: Space): Space {
  const { x, y, width, height } = space;
  const weight = space.weight - sum(row);
  const left = weight / space.weight;

  return isWide(space)
    ? { x: x + (1 - left) * width, y, width: left * width, height, weight }
    : { x, y: y + (1 - left) * height, width, height: left * height, weight };
}

/** The longest box of the row: its sides' relation, in thousandths. */
function worstOf(row: readonly number[], space: Space): number {
  return Math.max(
    ...place(row, space).map(({ width, height }) =>
      Math.floor((1000 * Math.max(width, height)) / Math.min(width, height)),
    ),
  );
}

function isWide({ width, height }: Box): boolean {
  return width > height;
}

function sum(weights: readonly number[]): number {
  return weights.reduce((total, weight) => total + weight, 0);
}

export default squarify;
