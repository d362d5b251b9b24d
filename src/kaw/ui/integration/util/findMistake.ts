import isPlainObject from '../../../base/util/isPlainObject.ts';

const LISTS = new Set([
  ...['items', 'groups', 'rows', 'columns', 'dimensions', 'measures', 'feeds', 'values'],
  ...['actions', 'actionsStrip', 'attributes', 'sideIndicators', 'banner'],
]);

/** These hold what others have defined. */
const FOREIGN = new Set(['data', '$data', 'parameters', 'manifest']);

/** No section of a card is deeper. */
const MAX_DEPTH = 12;

/**
 * An engine says of a record where a list belongs that something "is not iterable", and not what.
 * Answers an error that tells the place, if that is the mistake behind the cause.
 */
function findMistake(cause: unknown, section: object | undefined): Error | undefined {
  const place = cause instanceof TypeError && section && findRecord(section, '/kaw.card');
  return place ? new TypeError(`"${place}" is no list`, { cause }) : undefined;
}

export default findMistake;

function findRecord(owner: object, path: string, depth = 0): string | undefined {
  for (const [name, value] of Object.entries(owner)) {
    const place = `${path}/${name}`;

    if (isPlainObject(value) && LISTS.has(name)) {
      return place;
    }
    const isOpen = typeof value === 'object' && value && !FOREIGN.has(name) && depth < MAX_DEPTH;
    const found = isOpen && findRecord(value, place, depth + 1);
    if (found) {
      return found;
    }
  }
  return undefined;
}
