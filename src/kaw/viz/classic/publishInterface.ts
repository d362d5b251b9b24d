import isPlainObject from '../../base/util/isPlainObject.ts';
import ObjectPath from '../../base/util/ObjectPath.ts';
import MetadataFactory from '../vizservices/common/metadata/MetadataFactory.ts';
import publicInterface from './publicInterface.ts';

/**
 * Keeps the engine's interfaces under `__kaw_v2`, and adds to `kaw.viz` what the other engine has not
 * published there. That has to be there before.
 */
function publishInterface(): void {
  const own = {};

  for (const [name, value] of Object.entries(publicInterface)) {
    addMissing(`kaw.viz.${name}`, value);
    ObjectPath.set(name, value, own);
  }
  Object.assign(globalThis, { __kaw_v2: own });
  MetadataFactory.forgetUnknown();
}

/** Records are published as copies, since others may write into them. */
function addMissing(path: string, value: unknown): void {
  const present = ObjectPath.get<unknown>(path);

  if (present === undefined) {
    ObjectPath.set(path, isPlainObject(value) ? { ...value } : value);
  } else if (isPlainObject(present) && isPlainObject(value)) {
    Object.assign(present, { ...value, ...present });
  }
}

export default publishInterface;
