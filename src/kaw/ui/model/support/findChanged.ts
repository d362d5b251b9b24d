import isPlainObject from '../../../base/util/isPlainObject.ts';

/**
 * The index that an entry has by now although it was changed: of the one with most of the texts and numbers
 * that only it had among its siblings, such as a key. -1 where there is none.
 */
function findChanged(
  entry: unknown,
  siblings: readonly unknown[],
  entries: readonly unknown[],
): number {
  if (!isPlainObject(entry)) {
    return -1;
  }
  const own = Object.entries(entry).filter(
    ([name, value]) =>
      (typeof value === 'number' || (typeof value === 'string' && value)) &&
      siblings.every((other) => other === entry || !has(other, name, value)),
  );
  const counts = entries.map(
    (other) => own.filter(([name, value]) => has(other, name, value)).length,
  );
  const most = Math.max(0, ...counts);
  return most > 0 ? counts.indexOf(most) : -1;
}

function has(entry: unknown, name: string, value: unknown): boolean {
  return isPlainObject(entry) && entry[name] === value;
}

export default findChanged;
