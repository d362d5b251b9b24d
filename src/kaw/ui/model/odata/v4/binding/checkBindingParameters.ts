/** What the parameters of a binding that begin with "$$" may be; the others are query options. */
import type { BindingParameters } from '../../../Binding.ts';
import OperationMode from '../../OperationMode.ts';
import _Helper from '../lib/_Helper.ts';

interface Checked {
  bRelative: boolean;
  oOperation?: object;
}

/** Throws for the parameter, with the beginning of the usual message. */
type Check = (
  value: unknown,
  message: string,
  binding: Checked,
  parameters: BindingParameters,
) => void;

const CHECKS: Record<string, Check> = {
  // Any value passes here; the checks for $$separate and $$getKeepAliveContext decide whether it
  // goes together with them.
  $$aggregation() {},
  $$canonicalPath: mustBeTrue,
  $$clearSelectionOnFilter: mustBeTrue,
  $$getKeepAliveContext: checkKeepAlive,
  $$groupId: checkGroupId,
  $$ignoreMessages: mustBeBoolean,
  $$inheritExpandSelect: checkInheritance,
  $$noPatch: mustBeTrue,
  $$operationMode(value) {
    if (value !== OperationMode.Server) {
      throw new Error(`Unsupported operation mode: ${value}`);
    }
  },
  $$ownRequest: mustBeTrue,
  $$patchWithoutSideEffects: mustBeTrue,
  $$separate(_value, _message, _binding, { $$aggregation }) {
    if ($$aggregation) {
      throw new Error('Cannot combine $$aggregation and $$separate');
    }
  },
  $$sharedRequest: mustBeBoolean,
  $$updateGroupId: checkGroupId,
};

/** The names are those that the kind of binding knows. */
function checkBindingParameters(
  binding: Checked,
  parameters: BindingParameters,
  names: readonly string[],
): void {
  // Parameters are checked in the order of the object's own keys and the first failure throws, so
  // later ones stay unexamined.
  for (const [name, value] of Object.entries(parameters)) {
    if (!name.startsWith('$$')) {
      continue;
    }
    if (!names.includes(name)) {
      throw new Error(`Unsupported binding parameter: ${name}`);
    }
    // A name can be in the caller's list and still have no entry in the table; without this test
    // the call below would end in a bare TypeError.
    if (!Object.hasOwn(CHECKS, name)) {
      throw new Error(`Unknown binding-specific parameter: ${name}`);
    }
    const message = `Unsupported value for binding parameter '${name}': `;
    CHECKS[name](value, message, binding, parameters);
  }
}

export default checkBindingParameters;

function mustBeTrue(value: unknown, message: string): void {
  // The comparison is strict, so false is refused as well: $$noPatch with false gives "Unsupported
  // value for binding parameter '$$noPatch': false". Such a parameter is switched off by leaving
  // it out.
  if (value !== true) {
    throw new Error(message + value);
  }
}

function mustBeBoolean(value: unknown, message: string): void {
  if (typeof value !== 'boolean') {
    throw new Error(message + value);
  }
}

function checkGroupId(value: unknown, message: string): void {
  _Helper.checkGroupId(value, false, message);
}

function checkKeepAlive(
  value: unknown,
  message: string,
  { bRelative }: Checked,
  parameters: BindingParameters,
): void {
  // An absolute binding gets past this without $$ownRequest.
  if (bRelative && !parameters.$$ownRequest) {
    throw new Error('$$getKeepAliveContext requires $$ownRequest in a relative binding');
  }
  // For $$canonicalPath and $$sharedRequest presence alone counts, so even $$sharedRequest with
  // false is a conflict, whereas $$aggregation is left to isDataAggregation. With several
  // conflicts the first in this order is named.
  const other = ['$$aggregation', '$$canonicalPath', '$$sharedRequest'].find((name) =>
    name === '$$aggregation' ? _Helper.isDataAggregation(parameters) : name in parameters,
  );
  if (other) {
    throw new Error(`Cannot combine $$getKeepAliveContext and ${other}`);
  }
  // Comes last, so that a conflict is reported even if the value is wrong too.
  mustBeTrue(value, message);
}

function checkInheritance(
  value: unknown,
  message: string,
  { oOperation }: Checked,
  { $expand }: BindingParameters,
): void {
  mustBeBoolean(value, message);
  // This holds for false as well, since only the type of the value has been tested so far.
  if (!oOperation) {
    throw new Error(
      'Unsupported binding parameter $$inheritExpandSelect: binding is not an operation binding',
    );
  }
  if ($expand) {
    throw new Error(
      'Must not set parameter $$inheritExpandSelect on a binding which has a $expand binding parameter',
    );
  }
}
