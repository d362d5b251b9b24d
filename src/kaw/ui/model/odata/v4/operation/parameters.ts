/** The parameters of an operation, as controls are bound to them and applications set them. */

import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../Model.ts';
import type { _GroupLock } from '../lib/_GroupLock.ts';
import _Helper from '../lib/_Helper.ts';
import type { ChangeListener } from '../lib/cache/types.ts';
import type { ODataContextBinding } from '../ODataContextBinding.ts';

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
    operation.bAction = undefined;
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
