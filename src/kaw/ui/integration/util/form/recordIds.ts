/**
 * By what the records of a form are known: the ids of those around a value, the outermost first. There is null for one that
 * the data lacks, and undefined for one without an id.
 */
import deepEqual from '../../../../base/util/deepEqual.ts';
import idOf from '../../../model/idOf.ts';
import type { Model } from '../../../model/Model.ts';
import pickedRecords from '../../model/pickedRecords.ts';

/** In place of an id that the next answer may change without bringing another record. */
const ANY = Symbol('any');

const savedRecords = new WeakSet<object>();

const recordIds = {
  /**
   * A part that the user has picked, as the customer of an order, is known by what is around that. Where this has no id, it
   * takes the same request to bring it again, which is `isRepeated`; so it does for a new record that gets its id.
   */
  around(path: string, model: Model, isRepeated = false): unknown[] {
    const ids: unknown[] = [];
    for (const record of findRecords(path, model)) {
      const id = record && idOf(record);
      const isOpen = pickedRecords.has(record)
        ? isRepeated || recordIds.areKnown(ids)
        : isRepeated && id === undefined && savedRecords.has(record);
      ids.push(isOpen ? ANY : id);
    }
    return ids;
  },

  /** Only by that can those without an id get one: else it is the next person of a queue that was empty. */
  markAsSaved(path: string, model: Model): void {
    for (const record of findRecords(path, model).filter(Boolean)) {
      savedRecords.add(Object(record));
    }
  },

  /** Whether they tell that record from others. */
  areKnown(ids: unknown): boolean {
    return Array.isArray(ids) ? ids.some(recordIds.areKnown) : (ids ?? ANY) !== ANY;
  },

  /** A field without data has those of the first record with an id, which can be further out than before. */
  areSame(one: unknown, other: unknown): boolean {
    if (Array.isArray(one) && Array.isArray(other)) {
      const { length } = one.length < other.length ? one : other;
      return one.slice(0, length).every((id, index) => recordIds.areSame(id, other[index]));
    }
    return one === ANY || other === ANY || deepEqual(one ?? null, other ?? null, 100);
  },
};

export default recordIds;

function findRecords(path: string, model: Model) {
  const steps = path.split('/').slice(0, -1);
  return steps.map(
    (_, index) => model.getObject(steps.slice(0, index + 1).join('/') || '/') ?? null,
  );
}
