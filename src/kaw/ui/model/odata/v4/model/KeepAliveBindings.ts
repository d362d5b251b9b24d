/**
 * Hands out contexts of entities that no list shows yet. Until a list for the collection comes, a binding of
 * the model's own holds them; the list then takes over its data and its contexts.
 */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { BindingParameters } from '../../../Binding.ts';
import type { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';
import type { AnyBinding } from '../ODataBinding.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';
import type { ODataModel } from '../ODataModel.ts';

/** What the list decides for itself is not among them. */
const PARAMETERS = ['$$groupId', '$$patchWithoutSideEffects', '$$updateGroupId'];

export class KeepAliveBindings {
  /** Those of the model's own. */
  mKeepAliveBindingsByPath: Record<string, ODataListBinding> = Object.create(null);
  private readonly model: ODataModel;

  constructor(model: ODataModel) {
    this.model = model;
  }

  getContext(
    path: string,
    requestsMessages?: boolean,
    parameters: BindingParameters = {},
  ): Context {
    if (!this.model.bAutoExpandSelect) {
      throw new Error('Missing parameter autoExpandSelect');
    }
    if (!path.startsWith('/')) {
      throw new Error(`Not a list context path to an entity: ${path}`);
    }
    for (const name of Object.keys(parameters)) {
      if (/^kaw-(?!valid-)/.test(name) || (name.startsWith('$') && !PARAMETERS.includes(name))) {
        throw new Error(`Invalid parameter: ${name}`);
      }
    }

    const listPath = path.slice(0, _Helper.getPredicateIndex(path));
    const binding =
      this.mKeepAliveBindingsByPath[listPath] ??
      this.findList(listPath, path) ??
      this.create(listPath, parameters);
    return binding.getKeepAliveContext(path, requestsMessages, parameters.$$groupId);
  }

  /** Settles when the data is there that the binding will take over. */
  waitFor(binding: AnyBinding): SyncPromise<unknown> {
    const path = binding.mParameters?.$$getKeepAliveContext && binding.getResolvedPath();
    const temporary = path ? this.mKeepAliveBindingsByPath[path] : undefined;
    return temporary ? temporary.oCachePromise : SyncPromise.resolve();
  }

  release(path: string): ODataListBinding | undefined {
    const binding = this.mKeepAliveBindingsByPath[path];
    delete this.mKeepAliveBindingsByPath[path];
    return binding;
  }

  private findList(listPath: string, path: string): ODataListBinding | undefined {
    const found: ODataListBinding[] = [];
    for (const binding of this.model.getAllBindings()) {
      if (binding.mParameters?.$$getKeepAliveContext) {
        // what it has kept from before would hide the entity as it is now
        binding.removeCachesAndMessages(listPath.slice(1), true);
        const list = binding as ODataListBinding;
        if (list.isKeepAliveBindingFor(listPath)) {
          found.push(list);
        }
      }
    }
    if (found.length > 1) {
      throw new Error(`Multiple bindings with $$getKeepAliveContext for: ${path}`);
    }
    return found[0];
  }

  private create(listPath: string, parameters: BindingParameters): ODataListBinding {
    const binding = this.model.bindList(listPath, null, [], [], parameters);
    this.mKeepAliveBindingsByPath[listPath] = binding;
    return binding;
  }

  destroy(): void {
    for (const path of Object.keys(this.mKeepAliveBindingsByPath)) {
      this.release(path)?.destroy();
    }
  }
}
export default KeepAliveBindings;
