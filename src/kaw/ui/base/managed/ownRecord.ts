import type { BindingRecord, ObjectBindingInfo } from '../bindingRecords.ts';

/**
 * The record for a new binding. What callers give may serve several objects or come from another
 * binding, so it is copied without what is alive in it.
 */
function ownRecord<Info extends BindingRecord | ObjectBindingInfo>(given: Info): Info {
  const { parts } = given as BindingRecord;
  return {
    ...given,
    parts: parts?.map((part) => (typeof part === 'string' ? part : { ...part })),
    binding: undefined,
    aBindings: undefined,
    modelChangeHandler: undefined,
    modelRefreshHandler: undefined,
    dataStateChangeHandler: undefined,
    isUneven: undefined,
  };
}
export default ownRecord;
