/**
 * Points to an entity of the model. For one that was made here, it also knows how far that has come:
 * inactive until somebody fills it in, transient until the server has it.
 */
import { declareClass } from '../../../base/declareClass.ts';
import { SyncPromise } from '../../../base/SyncPromise.ts';
import { Context as BaseContext } from '../../Context.ts';
import type { ODataModel } from './ODataModel.ts';

interface Creation {
  isSaved: boolean;
  isInactive: boolean;
  created: Promise<void>;
  settle: { resolve(): void; reject(reason: unknown): void };
  activationStarted: SyncPromise<void>;
  startActivation(): void;
}

interface CreationSettings {
  inactive?: boolean;
  /** The transient entity with whose request it goes. */
  parent?: Context | undefined;
  navigationProperty?: string | undefined;
}

export class Context extends BaseContext {
  static {
    declareClass(this, 'kaw.ui.model.odata.v2.Context');
  }

  declare oModel: ODataModel;
  declare sDeepPath: string;
  declare _creation: Creation | undefined;
  declare private _wasMadeHere: boolean;
  declare _transientParent: Context | undefined;
  declare _deletion: Promise<void> | undefined;
  declare mSubContexts: Record<string, Context | Context[]> | undefined;
  /** The last answer of `getKey`, with the path that it was made from. */
  declare private _key: { path: string; key: string } | undefined;

  constructor(model: ODataModel, path: string, deepPath = path) {
    super(model, path);
    this.sDeepPath = deepPath;
    this._creation = undefined;
    this._wasMadeHere = false;
    this._transientParent = undefined;
    this.mSubContexts = undefined;
    this._deletion = undefined;
    this._key = undefined;
  }

  /** Of the entity. Long lists ask again and again, and look-ups are fast with the same text only. */
  getKey(): string {
    if (this._key?.path !== this.sPath) {
      this._key = { path: this.sPath, key: this.sPath.slice(1) };
    }
    return this._key.key;
  }

  /** The path on which bindings have reached the entity. */
  getDeepPath(): string {
    return this.sDeepPath;
  }

  setDeepPath(deepPath: string): void {
    this.sDeepPath = deepPath;
  }

  /** An updated context stands for another entity, or for more than before. */
  override hasChanged(): boolean {
    return !!this.isUpdated();
  }

  /** Whether a page that goes on to another entity now does so because a link leads there, and not by its user's wish. */
  isBeingLeft(): boolean {
    return this.oModel._parts.updates.isFollowingLink;
  }

  // the entity's making

  startCreation({ inactive = false, parent, navigationProperty }: CreationSettings = {}): void {
    let settle!: Creation['settle'];
    const created = new Promise<void>((resolve, reject) => {
      settle = { resolve, reject };
    });
    // who has asked for it hears of a failure
    created.catch(() => {});
    this._creation = {
      isSaved: false,
      isInactive: inactive,
      created,
      settle,
      ...activation(),
    };
    if (parent && navigationProperty) {
      parent.addSubContext(navigationProperty, this);
      this._transientParent = parent;
    }
  }

  /** Settles when the server has the entity; rejects when it is given up. Nothing for other entities. */
  created(): Promise<void> | undefined {
    return this._creation?.created;
  }

  finishCreation(): void {
    if (this._creation) {
      this._creation.isSaved = true;
      this._creation.settle.resolve();
      this._wasMadeHere = true;
    }
    this._transientParent = undefined;
    this.mSubContexts = undefined;
  }

  abortCreation(reason: unknown): void {
    this._creation?.settle.reject(reason);
  }

  /** From now on it is one like all others. */
  resetCreatedPromise(): void {
    this._creation = undefined;
  }

  /** Whether the server has the entity from here, also when it has long been one like all others. */
  wasMadeHere(): boolean {
    return this._wasMadeHere;
  }

  /** False once it is saved; undefined for an entity that was not made here. */
  isTransient(): boolean | undefined {
    return this._creation && !this._creation.isSaved;
  }

  // activation

  isInactive(): boolean {
    return !!this._creation?.isInactive;
  }

  /** Settles when somebody starts to fill in an inactive entity. */
  fetchActivationStarted(): SyncPromise<void> {
    return this._creation?.activationStarted ?? SyncPromise.resolve();
  }

  startActivation(): void {
    if (this.isInactive()) {
      this._creation!.startActivation();
    }
  }

  /** The entity takes part in submits now. */
  finishActivation(): void {
    if (this.isInactive()) {
      this._creation!.isInactive = false;
      this.oModel._parts.creation.activate(this.sPath.slice(1));
    }
  }

  /** It stays inactive, and the next input starts the activation anew. */
  cancelActivation(): void {
    if (this.isInactive()) {
      Object.assign(this._creation!, activation());
    }
  }

  // entities that were made below a transient one

  hasTransientParent(): boolean {
    return !!this._transientParent;
  }

  /** The new entity with whose request this one goes, or this one. */
  getRequestOwner(): Context {
    return this._transientParent?.getRequestOwner() ?? this;
  }

  addSubContext(navigationProperty: string, context: Context): void {
    const contexts = ((this.mSubContexts ??= {})[navigationProperty] ??= []);
    if (Array.isArray(contexts)) {
      contexts.push(context);
    }
  }

  getSubContexts(): Record<string, Context | Context[]> | undefined {
    return this.mSubContexts;
  }

  /** The keys of the entities below this one, on the next level or on all. */
  getSubContextsAsKey(isDeep?: boolean): string[] {
    return Object.values(this.mSubContexts ?? {})
      .flat()
      .flatMap((context) => [
        context.getPath().slice(1),
        ...(isDeep ? context.getSubContextsAsKey(true) : []),
      ]);
  }

  removeFromTransientParent(): void {
    const siblings = this._transientParent?.mSubContexts ?? {};
    for (const [name, contexts] of Object.entries(siblings)) {
      const rest = [contexts].flat().filter((context) => context !== this);
      if (rest.length) {
        siblings[name] = Array.isArray(contexts) ? rest : contexts;
      } else {
        delete siblings[name];
      }
    }
    this._transientParent = undefined;
  }

  /**
   * Deletes the entity: on the server, when its group is submitted or at once, or only here if the
   * server doesn't have it.
   */
  delete(
    parameters: { groupId?: string; changeSetId?: string; refreshAfterChange?: boolean } = {},
  ): Promise<void> {
    const { oModel: model } = this;
    const { inFlight, subEntities } = model._parts;
    const pending = this.isTransient() && inFlight.whenLanded([this.getRequestOwner().getKey()]);
    if (pending) {
      // the server may have it by then
      return pending
        .then(() => subEntities.findSaved(this))
        .then((context) => context.delete(parameters));
    }
    if (this.isTransient()) {
      return model.resetChanges([this.sPath], false, true).then(() => {});
    }
    if (model._parts.store.isRemoved(this.getKey())) {
      return Promise.resolve();
    }
    // a second tap asks for nothing more, but the entity may come again and be deleted again
    this._deletion ??= new Promise<void>((resolve, reject) => {
      model.remove('', { ...parameters, context: this, success: () => resolve(), error: reject });
    }).finally(() => {
      this._deletion = undefined;
    });
    return this._deletion;
  }
}
export default Context;

function activation(): Pick<Creation, 'activationStarted' | 'startActivation'> {
  let startActivation!: () => void;
  const activationStarted = new SyncPromise<void>((resolve) => {
    startActivation = resolve as () => void;
  });
  return { activationStarted, startActivation };
}
