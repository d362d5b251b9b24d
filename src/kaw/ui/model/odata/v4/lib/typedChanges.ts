/** An entity can be changed in several places, each with a copy of it. Of two texts for one field the last counts. */
import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import type { Entity } from './cache/types.ts';

/** What the user has typed into one field. */
export interface TypedChange {
  /** Counts over all places. */
  order: number;
  /** As the server gets it. */
  data: Entity;
}

const typedChanges = {
  /** Gives the older change, of the same entity, what was typed last for the fields that it has. */
  takeLast(older: Entity, changes: TypedChange[]): void {
    for (const { data } of changes.toSorted((one, other) => one.order - other.order)) {
      overwrite(older, data);
    }
  },
};
export default typedChanges;

function overwrite(older: Entity, newer: Entity): void {
  for (const [name, value] of Object.entries(newer)) {
    if (isPlainObject(older[name]) && isPlainObject(value)) {
      overwrite(older[name], value);
    } else if (Object.hasOwn(older, name)) {
      older[name] = value;
    }
  }
}
