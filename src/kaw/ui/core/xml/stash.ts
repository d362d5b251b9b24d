/** An element with `stashed="true"` gives an invisible stand-in; `unstash` puts the control in its place. */
import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { SyncPromise } from '../../base/SyncPromise.ts';
import type { Control } from '../Control.ts';
import classLoading from '../classLoading.ts';
import StashedControlSupport from '../StashedControlSupport.ts';
import type { ControlClass } from './types.ts';

/** The stand-in is of the control's class, so that it fits the same aggregations. */
function stash(
  controlClass: ControlClass,
  id: string,
  create: (async: boolean) => SyncPromise<ManagedObject[]>,
): ManagedObject {
  if (!('unstash' in controlClass.prototype)) {
    StashedControlSupport.mixInto(controlClass);
  }
  const standIn = new controlClass({ id, visible: false });

  const fnCreate = (sync: boolean) => {
    const insert = findPlace(standIn);
    standIn.destroy();
    const created = create(!sync).then((controls) => {
      insert(controls[0]);
      return controls as Control[];
    });
    return classLoading.deliver(created, !sync);
  };
  StashedControlSupport.createStashedControl({ wrapperId: id, fnCreate });
  return standIn;
}

export default stash;

function findPlace(standIn: ManagedObject): (control: ManagedObject) => void {
  const parent = standIn.getParent();
  const name = standIn.sParentAggregationName;
  if (!parent || !name) {
    return () => {};
  }
  const isList = parent.getMetadata().getManagedAggregation(name)?.multiple;
  const index = isList ? parent.indexOfAggregation(name, standIn) : 0;

  return (control) => {
    // The parent may be gone by the time an async creation ends; the control would then have no
    // owner and is destroyed.
    if (parent.isDestroyed()) {
      control.destroy();
    } else if (isList) {
      parent.insertAggregation(name, control, index);
    } else {
      parent.setAggregation(name, control);
    }
  };
}
