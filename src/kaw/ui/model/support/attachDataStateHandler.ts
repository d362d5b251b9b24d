import type { BindingBase } from '../../base/bindingRecords.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';

/** Tells the object of the messages of a new binding, now and later, if it wants to know them. */
function attachDataStateHandler(object: ManagedObject, info: BindingBase, name: string): void {
  const binding = info.binding!;
  if (!object.refreshDataState) {
    info.dataStateChangeHandler = undefined;
    return;
  }

  info.dataStateChangeHandler = () => {
    const dataState = binding.getDataState();
    if (dataState) {
      object.refreshDataState!(name, dataState);
    }
  };
  binding.attachAggregatedDataStateChange(info.dataStateChangeHandler);
  binding.checkDataState();
}

export default attachDataStateHandler;
