/**
 * Rows of a collection that the server is still to hear of: new ones, and those that are to be deleted. Their requests
 * know the list that they are in.
 */
import type { EntityList } from '../cache/types.ts';
import clientAnnotations from '../clientAnnotations.ts';
import changes, { type ChangeListeners } from './changes.ts';
import type { Entity } from './predicates.ts';
import records from './records.ts';

const { IS_DELETED, IS_INACTIVE, IS_TRANSIENT } = clientAnnotations;

const unsavedRows = {
  has(list?: EntityList): list is EntityList {
    return !!list && (list.some(isNew) || !!list.$deleted?.length);
  },

  /** Gives the list the rows that the server has answered. New ones stay in front, and deleted ones away. */
  update(listeners: ChangeListeners, path: string, list: EntityList, answer: EntityList): void {
    const created = list.filter(isNew);
    const rows: Entity[] = [...created];
    const deleted = new Map(
      (list.$deleted ?? []).map((deletion) => [deletion.predicate, deletion]),
    );
    const found = [];

    for (const row of answer) {
      const predicate: string = records.getPrivateAnnotation(row, 'predicate');
      const deletion = deleted.get(predicate);
      if (deletion) {
        row[IS_DELETED] = true;
        found.push(Object.assign(deletion, { index: rows.length, created: false }));
        deleted.delete(predicate);
      } else {
        rows.push(row);
      }
    }
    for (const deletion of deleted.values()) {
      // others have deleted it too
      deletion.index = undefined;
    }

    const byPredicate: Record<string, Entity> = { ...answer.$byPredicate };
    for (const row of created) {
      byPredicate[records.getPrivateAnnotation<string>(row, 'transientPredicate')] = row;
    }
    list.splice(0, list.length, ...rows);
    list.$byPredicate = byPredicate;
    list.$tail = undefined;
    list.$created = created.length;
    // their requests take themselves out of this very list of deletions
    list.$deleted?.splice(0, list.$deleted.length, ...deleted.values(), ...found);
    const active = created.filter((row) => !row[IS_INACTIVE]).length;
    const count = answer.$count === undefined ? undefined : answer.$count - found.length + active;
    changes.setCount(listeners, path, list, count);
  },
};
export default unsavedRows;

function isNew(row: Entity | undefined): boolean {
  return row?.[IS_TRANSIENT] === true;
}
