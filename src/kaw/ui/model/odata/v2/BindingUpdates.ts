/** Has the bindings of a model look for changes, or read their data again. */
import type { Binding } from '../../Binding.ts';
import type { KeySet } from './entities/EntityStore.ts';
import type { ODataContextBinding } from './ODataContextBinding.ts';
import type { ODataListBinding } from './ODataListBinding.ts';
import type { ODataModel } from './ODataModel.ts';
import { ODataPropertyBinding } from './ODataPropertyBinding.ts';

type RefreshingBinding = ODataListBinding & ODataContextBinding;

export class BindingUpdates {
  private readonly model: ODataModel;
  /** Those of the update that is to come; nothing if anything may have changed. */
  private pendingKeys: KeySet | undefined;
  private callbacks: (() => void)[] = [];
  /** Set while bindings go on to another entity, with all that they show below it, as a link leads elsewhere now. */
  isFollowingLink = false;

  constructor(model: ODataModel) {
    this.model = model;
  }

  check(force: boolean, asynchronous: boolean, changedKeys?: KeySet, onlyMetaModel = false): void {
    const { model } = this;
    const isPending = model.sUpdateTimer !== undefined;
    const isForced = force || !!model.bForceUpdate;
    const keys =
      isPending && !this.pendingKeys
        ? undefined
        : changedKeys && { ...this.pendingKeys, ...changedKeys };
    if (asynchronous) {
      this.pendingKeys = keys;
      model.bForceUpdate = isForced;
      model.sUpdateTimer ??= setTimeout(() =>
        model.checkUpdate(model.bForceUpdate, false, this.pendingKeys),
      );
      return;
    }

    clearTimeout(model.sUpdateTimer);
    model.sUpdateTimer = undefined;
    model.bForceUpdate = undefined;
    this.pendingKeys = undefined;
    const callbacks = this.callbacks.splice(0);
    try {
      model._updateEach(
        (binding) => (binding as ODataListBinding).checkUpdate(isForced, keys),
        (binding) =>
          onlyMetaModel && !isPending
            ? model.isMetaModelPath(binding.getPath() ?? '')
            : isForced || !keys || !isOfOthers(binding, keys),
      );
    } finally {
      for (const callback of callbacks) {
        callback();
      }
    }
  }

  /** Runs the function when the bindings have been updated next. */
  after(callback: () => void): void {
    this.callbacks.push(callback);
  }

  /**
   * Has those read again that show one of the entities, or entities of one of the types. Of entities that
   * are deleted or about to be, the server would only say that it has none.
   */
  refresh(keys?: KeySet, entityTypes?: KeySet, force = false, leavingKeys: string[] = []): void {
    const { store } = this.model._parts;
    for (const binding of this.model.getBindings().slice() as Partial<RefreshingBinding>[]) {
      const paths = [binding.getResolvedPath?.(), binding.getBoundContext?.()?.getPath()];
      const owners = paths.map((path) => path?.slice(1).split('/', 1)[0] ?? '');
      if (!owners.some((key) => leavingKeys.includes(key) || store.isRemoved(key))) {
        binding._refresh?.(force, keys, entityTypes);
      }
    }
  }

  /** Has all read again that is shown below an entity, as the lines of an invoice. */
  refreshBelow(key: string): void {
    for (const binding of this.model.getBindings().slice() as Partial<RefreshingBinding>[]) {
      if (binding.getResolvedPath?.()?.startsWith(`/${key}/`)) {
        binding._refresh?.();
      }
    }
  }

  /** For whoever opens a page again or has rows again, since the link or the service may be back. */
  readAfterOutage(): void {
    for (const binding of this.model.getBindings().slice() as Partial<RefreshingBinding>[]) {
      binding._readAfterOutage?.();
    }
    this.model._parts.lostAnswers.readUnchanged();
  }
}
export default BindingUpdates;

function isOfOthers(binding: Binding, changedKeys: KeySet): boolean {
  return binding instanceof ODataPropertyBinding && !binding._mayDependOn(changedKeys);
}
