import type { Box } from '../../contracts.ts';

/**
 * Divides a box among weights so that the parts come near to squares, after Bruls, Huizing and van
 * Wijk. The answer matches the weights by position; a weight of 0 gets an empty box.
 */
function squarify(weights: readonly number[], box: Box): Box[] {
  const boxes = weights.map(() => ({ ...box, width: 0, height: 0 }));
  const order = [...weights.keys()].filter((index) => weights[index] > 0);
  const total = order.reduce((sum, index) => sum + weights[index], 0);
  const free = { ...box };

  if (!(box.width > 0 && box.height > 0)) {
    return boxes;
  }
  order.sort((a, b) => weights[b] - weights[a]);
  const areas = order.map((index) => (weights[index] / total) * box.width * box.height);

  for (let first = 0; first < areas.length; ) {
    const row = nextRow(areas, first, Math.min(free.width, free.height));
    for (const part of placeRow(row, free)) {
      boxes[order[first++]] = part;
    }
  }
  return boxes;
}

/** Takes areas, which descend, for as long as each makes the row's worst part more square. */
function nextRow(areas: readonly number[], first: number, length: number): number[] {
  const worstRatio = (sum: number, smallest: number) => {
    const square = (sum / length) ** 2;
    return Math.max(areas[first] / square, square / smallest);
  };
  let sum = areas[first];
  let end = first + 1;

  while (
    end < areas.length &&
    worstRatio(sum + areas[end], areas[end]) <= worstRatio(sum, areas[end - 1])
  ) {
    sum += areas[end++];
  }
  return areas.slice(first, end);
}

/** Along the shorter side of the free box, which shrinks by the row. */
function placeRow(row: readonly number[], free: Box): Box[] {
  const [along, length, across, thickness] =
    free.width < free.height
      ? (['x', 'width', 'y', 'height'] as const)
      : (['y', 'height', 'x', 'width'] as const);
  const sum = row.reduce((a, b) => a + b);
  const taken = Math.min(sum / free[length], free[thickness]);
  let start = free[along];

  const parts = row.map((area) => {
    const part = { ...free, [along]: start, [length]: (area / sum) * free[length] };
    part[thickness] = taken;
    start += part[length];
    return part;
  });
  free[across] += taken;
  free[thickness] -= taken;
  return parts;
}

export default squarify;
