/**
 * By what a record is known, whatever else the service makes of it: the names and ids that lead to it, as in
 * 'orders["7"].lines["1"]'. An entry of a list is known by the record around that, too, since lines can be numbered anew in
 * each order. A member with an id, such as the customer, is the same in all orders: 'customer["3"]'.
 */
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import idOf from '../../../model/idOf.ts';

export type Place = string;

const recordPlaces = {
  /** All records and lists of the data, which itself has that place. */
  findAll(data: unknown, place: Place): [object, Place][] {
    return [...walk(data, place)];
  },

  /** An entry without an id, and what belongs to it, can be another one as soon as the data comes anew. */
  isLasting(place: Place): boolean {
    return /"\][^[]*$/.test(place);
  },

  /** Whether they differ by more than ids. */
  areTold(places: Place[]): boolean {
    return new Set(places.map((place) => place.replace(/\[.*?\]/g, ''))).size === places.length;
  },

  /** A new record is often handed over with an empty id. */
  keyOf(record: unknown): string | undefined {
    const id = idOf(record) ?? '';
    return id === '' ? undefined : `"${id}"`;
  },
};

export default recordPlaces;

/** What an extension brings can refer to itself. */
function* walk(data: unknown, place: Place, seen = new Set()): Generator<[object, Place]> {
  if (!(Array.isArray(data) || isPlainObject(data)) || seen.has(data)) {
    return;
  }
  seen.add(data);
  yield [data, place];
  for (const [name, member] of Object.entries(data)) {
    const key = recordPlaces.keyOf(member);
    if (Array.isArray(data)) {
      yield* walk(member, `${place}[${key ?? name}]`, seen);
    } else {
      yield* walk(member, key ? `${name}[${key}]` : `${place}.${name}`, seen);
    }
  }
}
