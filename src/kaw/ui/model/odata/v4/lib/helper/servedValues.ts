/**
 * What the server has for properties while the user changes them: others may have done so too. It is kept beside the
 * cached records, which hold the user's values, and comes into view when the user's change is taken back.
 */
import clientAnnotations from '../clientAnnotations.ts';
import type { Entity } from './predicates.ts';

const byRecord = new WeakMap<Entity, Map<string, unknown>>();

const servedValues = {
  note(record: Entity, name: string, value: unknown): void {
    const served = byRecord.get(record) ?? new Map();
    byRecord.set(record, served.set(name, value));
  },

  /** The fresh record is about to get the user's value from the former one. */
  keep(former: Entity, fresh: Entity, name: string): void {
    if (fresh[name + clientAnnotations.UPDATING]) {
      return;
    }
    const served = Object.hasOwn(fresh, name)
      ? { value: fresh[name] }
      : servedValues.find(former, name);
    if (served) {
      servedValues.note(fresh, name, served.value);
    }
  },

  forget(record: Entity | undefined, name: string): void {
    if (record) {
      byRecord.get(record)?.delete(name);
    }
  },

  /** Nothing where the server has not been asked since the user began. */
  find(record: Entity | undefined, name: string): { value: unknown } | undefined {
    const served = record && byRecord.get(record);
    return served?.has(name) ? { value: served.get(name) } : undefined;
  },
};
export default servedValues;
