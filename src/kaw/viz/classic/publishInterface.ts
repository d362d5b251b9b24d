import ObjectPath from '../../base/util/ObjectPath.ts';
import MetadataFactory from '../vizservices/common/metadata/MetadataFactory.ts';
import publicInterface from './publicInterface.ts';
import publishMissing from './publishMissing.ts';

/**
 * Keeps the engine's interfaces under `__kaw_v2`, and adds to `kaw.viz` what the other engine has not
 * published there. That has to be there before.
 */
function publishInterface(): void {
  const own = {};

  for (const [name, value] of Object.entries(publicInterface)) {
    publishMissing(`kaw.viz.${name}`, value);
    ObjectPath.set(name, value, own);
  }
  Object.assign(globalThis, { __kaw_v2: own });
  MetadataFactory.forgetUnknown();
}

export default publishInterface;
