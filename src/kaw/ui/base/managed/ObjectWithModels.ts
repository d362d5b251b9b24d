/**
 * Models and binding contexts of a managed object. Each object has its own and sees those of its
 * ancestors: they are handed down in records that are shared as long as nobody adds anything, so an
 * unchanged branch is recognised by its record and left alone.
 */
import assert from '../../../base/assert.ts';
import isEmptyObject from '../../../base/util/isEmptyObject.ts';
import type { Context } from '../../model/Context.ts';
import type { Model } from '../../model/Model.ts';
import { BaseObject } from '../BaseObject.ts';
import type { BindingSupport } from '../bindingSupport.ts';
import changeRound from '../changeRound.ts';
import type { EventHandler } from '../EventProvider.ts';
import type { ManagedObject } from '../ManagedObject.ts';
import bindFixedValues from './bindFixedValues.ts';
import findByModel from './findByModel.ts';
import { ObjectWithChildren } from './ObjectWithChildren.ts';

export interface PropagatedProperties {
  oModels: Record<string, Model>;
  oBindingContexts: Record<string, Context | null>;
  aPropagationListeners: PropagationListener[];
}

/** Called with each object that the propagation reaches. */
export type PropagationListener = (object: ManagedObject) => void;

/** A model and its context by name, everything (true), or the listeners only (false). */
type Scope = string | boolean | undefined;

/** What an object without parent got from it. */
const NOTHING: PropagatedProperties = {
  oModels: {},
  oBindingContexts: {},
  aPropagationListeners: [],
};

const MODEL_CONTEXT_CHANGE = 'modelContextChange';

export interface ObjectWithModels extends BindingSupport {}

// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the binding support is mixed in
export abstract class ObjectWithModels extends ObjectWithChildren {
  static _oEmptyPropagatedProperties = NOTHING;

  static {
    // as long as no model came, nothing is to be updated, and only fixed values can be bound
    Object.assign(this.prototype, {
      updateBindings() {},
      updateBindingContext() {},
      _bindProperty: bindFixedValues,
    });
  }

  /** Models set here; the default model stands under "undefined". */
  declare oModels: Record<string, Model>;
  /** Contexts set here; null blocks the inherited context of that model. */
  declare oBindingContexts: Record<string, Context | null>;
  /** Contexts that the object bindings of this object point to. */
  declare mElementBindingContexts: Record<string, Context | null>;
  /** What the parent handed down. */
  declare oPropagatedProperties: PropagatedProperties;
  /** Listeners that this object adds to what it hands down. */
  declare aPropagationListeners: PropagationListener[];
  /** Aggregations whose children get nothing from here. */
  declare mSkipPropagation: Record<string, boolean>;
  /** While this object takes over what its parent hands down: what the children get after that. */
  declare _following: { what: Scope } | undefined;

  /** Without a model, removes the one of that name. */
  setModel(model: Model | null | undefined, name?: string): this {
    assert(
      !model || BaseObject.isObjectA(model, 'kaw.ui.model.Model'),
      'oModel must be an instance of kaw.ui.model.Model, null or undefined',
    );
    checkModelName(name);

    const key = String(name);
    if ((this.oModels[key] ?? null) === (model || null)) {
      return this;
    }
    if (model) {
      mixInBindingSupport();
      this.oModels[key] = model;
    } else {
      delete this.oModels[key];
      if (!this.getModel(name)) {
        // what an object binding has found there must not be handed down any more
        delete this.mElementBindingContexts[key];
      }
    }
    changeRound.run(() => {
      this.propagateProperties(name);
      if (model) {
        this.updateBindingContext(false, name);
      }
      this.updateBindings(false, name);
      this.fireModelContextChange();
    });
    return this;
  }

  getModel<Kind extends Model = Model>(name?: string): Kind | undefined {
    const model =
      findByModel(this.oModels, name) ?? findByModel(this.oPropagatedProperties.oModels, name);
    return model as Kind | undefined;
  }

  /** Null hides the context of the parent; undefined brings it back. */
  setBindingContext(context: Context | null | undefined, modelName?: string): this {
    checkModelName(modelName);

    const key = String(modelName);
    if (context !== this.oBindingContexts[key] || context?.hasChanged()) {
      if (context === undefined) {
        delete this.oBindingContexts[key];
      } else {
        this.oBindingContexts[key] = context;
      }
      this._announceContext(modelName);
    }
    return this;
  }

  /** This object sees another context: its bindings follow, and everything below. */
  _announceContext(modelName?: string, skipObjectBinding = false): void {
    changeRound.run(() => {
      this.updateBindingContext(skipObjectBinding, modelName);
      if (!this._following) {
        this.propagateProperties(modelName);
        this.fireModelContextChange();
      } else if (this._following.what !== modelName) {
        this._following.what = true;
      }
    });
  }

  /** The context that relative paths of this object start from. */
  getBindingContext(modelName?: string): Context | null | undefined {
    const context = findByModel(this.mElementBindingContexts, modelName);
    return context === undefined ? this._getBindingContext(modelName) : context;
  }

  /** The same without this object's own object binding, which starts from here itself. */
  _getBindingContext(modelName?: string): Context | null | undefined {
    const context = findByModel(this.oBindingContexts, modelName);
    return context === undefined
      ? findByModel(this.oPropagatedProperties.oBindingContexts, modelName)
      : context;
  }

  /** Models or contexts that this object sees may have changed. */
  fireModelContextChange(): this {
    if (this.hasListeners(MODEL_CONTEXT_CHANGE)) {
      this.fireEvent(MODEL_CONTEXT_CHANGE);
    }
    return this;
  }

  attachModelContextChange(handler: EventHandler, listener?: object): this;
  attachModelContextChange(data: unknown, handler: EventHandler, listener?: object): this;
  attachModelContextChange(...args: unknown[]): this {
    return this.attachEvent(MODEL_CONTEXT_CHANGE, ...(args as [EventHandler, object?]));
  }

  detachModelContextChange(handler: EventHandler, listener?: object): this {
    return this.detachEvent(MODEL_CONTEXT_CHANGE, handler, listener);
  }

  // propagation

  /** The listener is called with this object and everything below it, now and when it is attached. */
  addPropagationListener(listener: PropagationListener): this {
    this.aPropagationListeners.push(listener);
    this.propagateProperties(false);
    this._callPropagationListener(listener);
    return this;
  }

  removePropagationListener(listener: PropagationListener): this {
    const index = this.aPropagationListeners.indexOf(listener);
    if (index >= 0) {
      this.aPropagationListeners.splice(index, 1);
      this.propagateProperties(false);
    }
    return this;
  }

  getPropagationListeners(): PropagationListener[] {
    return [...this.oPropagatedProperties.aPropagationListeners, ...this.aPropagationListeners];
  }

  /** Calls the given listener, or all that reach this object. */
  _callPropagationListener(listener?: PropagationListener): this {
    const listeners = listener ? [listener] : this.getPropagationListeners();
    for (const call of listeners) {
      call(this as unknown as ManagedObject);
    }
    return this;
  }

  /** Hands down what has changed here. */
  propagateProperties(what?: Scope): void {
    const record = this._getPropertiesToPropagate();
    const updateAll = what === true;
    const modelName = what === true || what === false ? undefined : what;
    const listenersOnly = what === false;

    const propagate = (child: unknown) => {
      if (child instanceof ObjectWithModels && getsModelsFrom(this, child)) {
        this._propagateProperties(what, child, record, updateAll, modelName, listenersOnly);
      }
    };
    const children = isEmptyObject(this.mForwardedAggregations)
      ? this.mAggregations
      : { ...this.mAggregations, ...this.mForwardedAggregations };

    for (const name in children) {
      if (this.mSkipPropagation[name]) {
        continue;
      }
      const content = children[name];
      if (Array.isArray(content)) {
        content.forEach(propagate);
      } else {
        propagate(content);
      }
    }
  }

  _propagateProperties(
    what: Scope,
    child: ObjectWithModels,
    record = this._getPropertiesToPropagate(),
    updateAll = what === true,
    modelName = typeof what === 'string' ? what : undefined,
    listenersOnly = what === false,
  ): void {
    const former = child.oPropagatedProperties;
    if (former === record) {
      return;
    }

    child.oPropagatedProperties = record;
    const hasModels = !isEmptyObject(record.oModels);
    if (hasModels) {
      mixInBindingSupport();
    }
    if (listenersOnly) {
      child.propagateProperties(false);
    } else if (hasModels || !isEmptyObject(former.oModels) || !isEmptyObject(child.oModels)) {
      child.propagateProperties(child._followParent(updateAll, modelName));
    } else {
      // without a model, now and before, there is no binding that could follow
      child.propagateProperties(updateAll || modelName);
    }
    if (listenersOnly || updateAll) {
      child._callPropagationListener();
    }
    child.fireModelContextChange();
  }

  /** Answers what the children have to follow after that: all of it once more has changed here. */
  _followParent(updateAll: boolean, modelName?: string): Scope {
    const outer = this._following;
    const following = { what: updateAll || modelName };
    this._following = following;
    const isToMove = hasBindingsToMove(this as unknown as ManagedObject);
    try {
      this.updateBindings(updateAll, modelName);
      if (isToMove) {
        this.updateBindingContext(false, modelName, updateAll);
      }
    } finally {
      this._following = outer;
    }
    return following.what;
  }

  _getPropertiesToPropagate(): PropagatedProperties {
    const { oPropagatedProperties: inherited, aPropagationListeners: listeners } = this;
    const hasModels = !isEmptyObject(this.oModels);
    const hasContexts =
      !isEmptyObject(this.oBindingContexts) || !isEmptyObject(this.mElementBindingContexts);
    if (!hasModels && !hasContexts && !listeners.length) {
      return inherited;
    }

    return {
      oModels: hasModels ? { ...inherited.oModels, ...this.oModels } : inherited.oModels,
      oBindingContexts: hasContexts
        ? {
            ...inherited.oBindingContexts,
            ...this.oBindingContexts,
            ...this.mElementBindingContexts,
          }
        : inherited.oBindingContexts,
      aPropagationListeners: listeners.length
        ? [...inherited.aPropagationListeners, ...listeners]
        : inherited.aPropagationListeners,
    };
  }

  override _onAttached(): void {
    const { oParent, aDeclaringParents, sParentAggregationName } = this;
    const { parent, aggregationName } = aDeclaringParents?.[0] ?? {
      parent: oParent!,
      aggregationName: sParentAggregationName,
    };
    const isLeftOut = !!aggregationName && parent.mSkipPropagation[aggregationName];
    parent._propagateProperties(true, this, isLeftOut ? NOTHING : undefined);
  }

  /**
   * Bindings end after the current task only: an object that is taken out is often put elsewhere at
   * once, and its bindings may have to request their data anew.
   */
  override _onDetached(): void {
    if (this.oPropagatedProperties === NOTHING) {
      return;
    }
    this.oPropagatedProperties = NOTHING;
    Promise.resolve().then(() => {
      if (this.oPropagatedProperties === NOTHING && !this._bIsBeingDestroyed) {
        this.propagateProperties(this._followParent(true));
        this.fireModelContextChange();
      }
    });
  }
}
export default ObjectWithModels;

/**
 * Whether bindings may have to go on to other contexts. Those of properties and children that are still
 * to be made begin in the right ones, but the help for a field has to hear of them.
 */
function hasBindingsToMove(object: ManagedObject): boolean {
  const { mBindingInfos, mObjectBindingInfos } = object;
  for (const name in mBindingInfos) {
    if (mBindingInfos[name].binding) {
      return true;
    }
  }
  return !isEmptyObject(mObjectBindingInfos) || !!object.updateFieldHelp;
}

/** Forwarded children belong to the object that declares their aggregation, not to the inner one. */
function getsModelsFrom(parent: ObjectWithModels, child: ObjectWithModels): boolean {
  return !child.aDeclaringParents || child.aDeclaringParents[0].parent === (parent as object);
}

function checkModelName(name: unknown): void {
  assert(
    name === undefined || (typeof name === 'string' && !/^(undefined|null)?$/.test(name)),
    'sName must be a string or omitted',
  );
}

let hasBindingSupport = false;

/** The binding internals depend on managed objects, so they join them when they are needed first. */
function mixInBindingSupport(): void {
  if (!hasBindingSupport) {
    hasBindingSupport = true;
    Object.assign(
      ObjectWithModels.prototype,
      kaw.ui.requireSync<BindingSupport>('kaw/ui/model/ManagedObjectBindingSupport'),
    );
  }
}
