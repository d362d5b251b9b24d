import isPlainObject from '../../../base/util/isPlainObject.ts';

/**
 * A copy of a JSON value in which everything but lists and plain records has gone through `map`.
 * `isLeaf` names the records that are to count as one value.
 */
function mapLeaves(
  value: unknown,
  map: (leaf: unknown) => unknown,
  isLeaf?: (record: object) => boolean,
): unknown {
  if (Array.isArray(value)) {
    return value.map((entry) => mapLeaves(entry, map, isLeaf));
  }
  if (!isPlainObject(value) || isLeaf?.(value)) {
    return map(value);
  }
  return Object.fromEntries(
    Object.entries(value).map(([name, member]) => [name, mapLeaves(member, map, isLeaf)]),
  );
}

export default mapLeaves;
