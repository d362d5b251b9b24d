import isPlainObject from '../../base/util/isPlainObject.ts';
import ObjectPath from '../../base/util/ObjectPath.ts';

/**
 * Publishes a value where there is none. A record adds the members that are missing in the one that is
 * there. Records are published as copies, since others may write into them.
 */
function publishMissing(path: string, value: unknown): void {
  const present = ObjectPath.get<unknown>(path);

  if (present === undefined) {
    ObjectPath.set(path, isPlainObject(value) ? { ...value } : value);
  } else if (isPlainObject(present) && isPlainObject(value)) {
    Object.assign(present, { ...value, ...present });
  }
}

export default publishMissing;
