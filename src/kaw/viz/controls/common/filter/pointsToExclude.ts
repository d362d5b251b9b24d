import type { DataPoint } from '../chartContents.ts';

/** The member of a point. */
type Reader = (point: DataPoint) => { value?: unknown };

/**
 * For each dimension the selected points whose members a filter has to leave out. That takes all points of a
 * member away, so only members count that are selected wholly: who excludes a year means the year alone,
 * though its points are of all countries. A dimension that can do without the others does. Where the whole
 * members don't make up the selection, all members count.
 */
function pointsToExclude(
  readers: readonly Reader[],
  selection: readonly DataPoint[],
  drawn: readonly DataPoint[],
): DataPoint[][] {
  const keyOf = (point: DataPoint) => JSON.stringify(readers.map((read) => read(point).value));
  const selected = new Set(selection.map(keyOf));
  const others = drawn.filter((point) => !selected.has(keyOf(point)));

  const whole = readers.map((read) => {
    const kept = new Set(others.map((point) => read(point).value));
    return selection.filter((point) => !kept.has(read(point).value));
  });
  const alone = whole.map((points) => (points.length === selection.length ? points : []));
  const all = readers.map(() => [...selection]);
  const isCovered = (points: DataPoint[][]) => new Set(points.flat()).size === selection.length;
  return [alone, whole].find(isCovered) ?? all;
}

export default pointsToExclude;
