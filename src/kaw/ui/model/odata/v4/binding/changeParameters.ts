/*
 * Checks a map of changed parameters against a binding, collects the accepted ones in a copy and
 * hands the result over in a single applyParameters call. On the way the changes are reduced to
 * one reason, where Filter outranks Sort and Sort outranks Change. The checks made here all come
 * before that call, so the binding keeps its former parameters when one of them throws.
 */
import type { BindingParameters } from '../../../Binding.ts';
import type ChangeReason from '../../../ChangeReason.ts';
import _Helper from '../lib/_Helper.ts';
import type { ODataParentBinding } from '../ODataParentBinding.ts';

/**
 * Sets, replaces and, where the new value is absent, removes query options. Nothing changes when one is refused. What
 * could not be read may be asked for again.
 */
function changeParameters(
  binding: ODataParentBinding & { bReadFailed?: boolean },
  changes: BindingParameters,
): void {
  binding.checkTransient();
  if (!changes) {
    throw new Error('Missing map of binding parameters');
  }
  const current = binding.mParameters ?? {};
  // The loop deletes and assigns on this shallow copy, so an error at the third name leaves no
  // trace of the first two in mParameters.
  const parameters = { ...current };
  const changedNames: string[] = [];
  let reason: ChangeReason | undefined;

  for (const [name, value] of Object.entries(changes)) {
    if (name.startsWith('$$')) {
      if (!binding.isUnchangedParameter(name, value)) {
        throw new Error(`Unsupported parameter: ${name}`);
      }
    } else if (value !== current[name] || binding.bReadFailed) {
      checkAutomatic(binding, name, value);
      reason = reasonFor(name, reason);
      changedNames.push(name);
      if (value === undefined) {
        delete parameters[name];
      } else {
        parameters[name] = _Helper.clone(value);
      }
    }
  }

  // Without a reason no query option needs to be applied, so pending changes do not matter and
  // applyParameters is not called.
  if (reason) {
    // only a list takes changes along to what it reads with other parameters
    const isHeld = binding.isA('kaw.ui.model.ListBinding')
      ? binding.hasHeldChanges()
      : binding.hasPendingChanges(true);
    if (isHeld) {
      throw new Error('Cannot change parameters due to pending changes');
    }
    binding.applyParameters(parameters, reason, changedNames);
  }
}

export default changeParameters;

function checkAutomatic(binding: ODataParentBinding, name: string, value: unknown): void {
  if (binding.oModel.bAutoExpandSelect && (name === '$expand' || name === '$select')) {
    const [after, before] = [value, binding.mParameters?.[name]].map((each) =>
      JSON.stringify(each),
    );
    throw new Error(
      `Cannot change ${name} parameter in auto-$expand/$select mode: ${after} !== ${before}`,
    );
  }
}

function reasonFor(name: string, former: ChangeReason | undefined): ChangeReason {
  if (name === '$filter' || name === '$search') {
    return 'Filter';
  }
  // Given $orderby and then $filter, the reason goes from Sort to Filter; in the other order it
  // stays Filter.
  if (name === '$orderby' && former !== 'Filter') {
    return 'Sort';
  }
  return former ?? 'Change';
}
