/** The parameters of an operation, as controls are bound to them and applications set them. */

import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../Model.ts';
import { PropertyBinding } from '../../../PropertyBinding.ts';
import type { _GroupLock } from '../lib/_GroupLock.ts';
import _Helper from '../lib/_Helper.ts';
import type { ChangeListener } from '../lib/cache/types.ts';
import type { ODataContextBinding } from '../ODataContextBinding.ts';
import type { ODataParentBinding } from '../ODataParentBinding.ts';
import type { ODataPropertyBinding } from '../ODataPropertyBinding.ts';

const ROOT = '$Parameter';

const parameters = {
  set(binding: ODataContextBinding, name: string, value: unknown): void {
    const { oOperation: operation } = binding;
    if (!operation) {
      throw new Error(`The binding must be deferred: ${binding.sPath}`);
    }
    if (!name) {
      throw new Error('Missing parameter name');
    }
    if (value === undefined) {
      throw new Error(`Missing value for parameter: ${name}`);
    }
    const old = operation.mParameters[name];
    operation.mParameters[name] = value;
    _Helper.informAll(operation.mChangeListeners, name, old, value);
    for (const field of findFields(binding, name)) {
      field.resetInvalidDataState();
    }
    operation.bAction = undefined;
  },

  /**
   * Takes over once more what could not be read in the fields: the service would get what stood there before. Answers
   * nothing where there is no such text.
   */
  readAgain(binding: ODataContextBinding): Promise<unknown> | undefined {
    const readings = findFields(binding).flatMap((field) => {
      const input = [field, field._composite].find(
        (each) => each?.oDataState?.getInvalidValue() !== undefined,
      );
      return input ? async () => input.setExternalValue(input.oDataState!.getInvalidValue()) : [];
    });
    return readings.length > 0 ? Promise.all(readings.map((read) => read())) : undefined;
  },

  /** What a control has entered. Nothing for a path that leads to no parameter. */
  change(
    binding: ODataContextBinding,
    path: string,
    value: unknown,
    groupLock?: _GroupLock | null,
  ): SyncPromise<void> | undefined {
    const { oOperation: operation } = binding;
    const relativePath = operation && _Helper.getRelativePath(path, ROOT);
    if (relativePath === undefined) {
      return undefined;
    }
    const change = _Helper.makeUpdateData(relativePath.split('/'), value);
    _Helper.updateAll(operation!.mChangeListeners, '', operation!.mParameters, change);
    operation!.bAction = undefined;
    groupLock?.unlock();
    return SyncPromise.resolve();
  },

  isParameter(path: string): boolean {
    return _Helper.hasPathPrefix(path, ROOT);
  },

  read(
    { oOperation }: ODataContextBinding,
    path: string,
    listener?: ChangeListener | null,
  ): ModelData {
    const relativePath = _Helper.getRelativePath(path, ROOT);
    if (!relativePath || !oOperation) {
      return undefined;
    }
    _Helper.registerChangeListener(oOperation, relativePath, listener);
    return _Helper.drillDown(oOperation.mParameters, relativePath) ?? null;
  },
};
export default parameters;

/** Those that are bound to a parameter, or to what lies in it. */
function findFields(binding: ODataContextBinding, name = ''): ODataPropertyBinding[] {
  const path = _Helper.buildPath(binding.getResolvedPath(), ROOT, name);
  const findBelow = (parent: ODataParentBinding): ODataPropertyBinding[] =>
    parent
      .getDependentBindings()
      .flatMap((each) =>
        each instanceof PropertyBinding
          ? (each as ODataPropertyBinding)
          : findBelow(each as ODataParentBinding),
      );
  return findBelow(binding).filter((field) =>
    _Helper.hasPathPrefix(field.getResolvedPath()!, path),
  );
}
