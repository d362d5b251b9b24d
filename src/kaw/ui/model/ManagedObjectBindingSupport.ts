/**
 * The binding half of managed objects, mixed in when the first model arrives. It makes live bindings
 * from binding records, keeps properties and children equal to the model, writes inputs back, and
 * leads every binding to its context as models and contexts come and go.
 */
import assert from '../../base/assert.ts';
import isEmptyObject from '../../base/util/isEmptyObject.ts';
import BindingInfo from '../base/BindingInfo.ts';
import type { BindingPart, BindingRecord, ObjectBindingInfo } from '../base/bindingRecords.ts';
import type { BindingSupport } from '../base/bindingSupport.ts';
import type { ManagedObject } from '../base/ManagedObject.ts';
import findByModel from '../base/managed/findByModel.ts';
import type { Binding } from './Binding.ts';
import { CompositeBinding } from './CompositeBinding.ts';
import { Context } from './Context.ts';
import type { ContextBinding } from './ContextBinding.ts';
import AggregationBindings from './support/AggregationBindings.ts';
import attachDataStateHandler from './support/attachDataStateHandler.ts';
import PropertyBindings from './support/PropertyBindings.ts';

const ManagedObjectBindingSupport: BindingSupport & ThisType<ManagedObject> = {
  ...PropertyBindings,
  ...AggregationBindings,

  // Rebinds whatever the arrival or departure of a model has made outdated, and binds for the
  // first time what has become ready. A stale binding is removed and its record kept, so the same
  // pass can create the new binding from that record.
  updateBindings(updateAll, modelName) {
    // most objects have no bindings, and each model and context that comes or goes asks all of them
    if (isEmptyObject(this.mBindingInfos) && isEmptyObject(this.mObjectBindingInfos)) {
      return;
    }
    const isOutdated = (part: BindingPart, binding: Binding) =>
      (updateAll || part.model === modelName) && !binding.updateRequired(this.getModel(part.model));
    // One outdated part is enough to make a binding with several parts stale. Part and live
    // binding are matched by index, so `parts` and `aBindings` must keep the same order.
    const isStale = (info: BindingRecord) =>
      !!info.binding &&
      (info.parts
        ? info.parts.some((part, index) => isOutdated(part, info.aBindings![index]))
        : isOutdated(info, info.binding));

    // Object bindings come first, since they set the element contexts that the property and
    // aggregation bindings below are resolved against.
    for (const [key, info] of Object.entries(this.mObjectBindingInfos)) {
      const isReady = BindingInfo.isReady(info, this);
      if (isStale(info)) {
        removeBinding(this, key, info);
        // Without a successor the context found by the old binding would stay behind and go on
        // hiding the one of the parent.
        if (!isReady) {
          delete this.mElementBindingContexts[key];
        }
      }
      if (!info.binding && isReady) {
        this._bindObject(info);
      }
    }

    for (const [name, info] of Object.entries(this.mBindingInfos)) {
      if (isStale(info)) {
        const memberType = info.factory ? 'aggregation' : 'property';
        // The observer is told while `info.binding` still exists; `removeBinding` clears it.
        this._observer?.bindingChange(this, name, 'remove', info, memberType);
        removeBinding(this, name, info);
      }
      if (!info.binding && BindingInfo.isReady(info, this)) {
        if (info.factory) {
          this._bindAggregation(name, info);
        } else if (info.parts) {
          // a list binding that was refused for want of a template has neither
          this._bindProperty(name, info);
        }
      }
    }
  },

  updateBindingContext(skipObjectBinding, modelName, updateAll) {
    if (isEmptyObject(this.mBindingInfos) && isEmptyObject(this.mObjectBindingInfos)) {
      return;
    }
    // A single `modelName` of undefined stands for the default model, not for all models.
    for (const name of updateAll ? getModelNames(this) : [modelName]) {
      const objectInfo = findByModel(this.mObjectBindingInfos, name);
      if (!skipObjectBinding && objectInfo && this.getModel(name)) {
        // the other bindings follow when it has found its entry
        moveObjectBinding(this, objectInfo);
      } else {
        // This branch is also taken when an object binding exists but its model is absent, or when
        // the caller asked to skip it.
        moveMemberBindings(this, name);
      }
    }
  },

  setElementBindingContext(context, modelName) {
    assert(
      modelName === undefined ||
        (typeof modelName === 'string' && !/^(undefined|null)?$/.test(modelName)),
      'sModelName must be a string or omitted',
    );

    // The default model is kept under the key "undefined". That is why the assertion refuses
    // "undefined" as a name, along with "null" and the empty text.
    const key = String(modelName);
    const oldContext = this.mElementBindingContexts[key];
    if (Context.hasChanged(oldContext ?? null, context ?? null)) {
      if (context === undefined) {
        delete this.mElementBindingContexts[key];
      } else {
        // null hides the context of the parent: what was shown is gone, and nothing else takes its place
        this.mElementBindingContexts[key] = context;
      }
      this._announceContext(modelName, true);
    }
    return this;
  },

  // Expects the model to be present, which `BindingInfo.isReady` or `getModel` has established for
  // the callers here. The handlers are attached before `initialize`, so a change that fires during
  // it already reaches the element context.
  _bindObject(info) {
    const context = this._getBindingContext(info.model);
    const binding: ContextBinding = this.getModel(info.model)!.bindContext(
      info.path,
      context,
      info.parameters,
    );
    // Suspending has to precede `initialize`, or the binding would start its work first.
    if (info.suspended) {
      binding.suspend();
    }

    info.binding = binding;
    info.modelChangeHandler = () => {
      this.setElementBindingContext(binding.getBoundContext(), info.model);
    };
    binding.attachChange(info.modelChangeHandler);
    binding.attachEvents(info.events);
    attachDataStateHandler(this, info, '');
    binding.initialize();
    hideOtherEntry(this, info);
  },

  // Takes the object binding away along with the context it supplied. With `skipPropagation` the
  // context still goes, but nobody is told of it.
  _unbindObject(info, modelName, skipPropagation) {
    if (info.binding) {
      if (!this._bIsBeingDestroyed) {
        this._detachObjectBindingHandlers(info);
      }
      info.binding.destroy();
      info.binding = undefined;
    }

    // With the own entry gone, the context of the parent applies again.
    delete this.mElementBindingContexts[String(modelName)];
    if (!skipPropagation) {
      this._announceContext(modelName);
    }
  },

  _detachObjectBindingHandlers(info) {
    detachHandlers(info);
    if (info.dataStateChangeHandler) {
      info.binding!.detachAggregatedDataStateChange(info.dataStateChangeHandler);
    }
  },
};
export default ManagedObjectBindingSupport;

type AnyInfo = BindingRecord | ObjectBindingInfo;

/** The end of the binding takes back its messages, so the object listens to them until then. */
function removeBinding(object: ManagedObject, key: string, info: AnyInfo): void {
  const binding = info.binding!;
  // The data state is read before `destroy`, while the binding still has it.
  object.refreshDataState?.(key, binding.getDataState());

  detachHandlers(info);
  binding.destroy();
  // An empty `binding` is what makes `updateBindings` bind the record anew.
  info.binding = undefined;
  info.modelChangeHandler = undefined;
  info.dataStateChangeHandler = undefined;
  (info as BindingRecord).modelRefreshHandler = undefined;
}

/**
 * Must run while `info.binding` is still set, as the handlers are detached from that very binding.
 */
function detachHandlers(info: AnyInfo): void {
  const binding = info.binding!;
  const { modelRefreshHandler } = info as BindingRecord;

  binding.detachChange(info.modelChangeHandler!);
  binding.detachEvents(info.events);
  if (modelRefreshHandler) {
    binding.detachRefresh(modelRefreshHandler);
  }
}

/** Names of all models that the object sees; the default model has none. */
function getModelNames({ oModels, oPropagatedProperties }: ManagedObject): (string | undefined)[] {
  const names: (string | undefined)[] = [];
  for (const models of [oModels, oPropagatedProperties.oModels]) {
    for (const key in models) {
      // A model set on the object itself wins over an inherited one of the same name, so each name
      // appears once: own models a and b with inherited b and c give a, b, c.
      if (models === oModels || !Object.hasOwn(oModels, key)) {
        names.push(key === 'undefined' ? undefined : key);
      }
    }
  }
  return names;
}

function moveObjectBinding(object: ManagedObject, info: ObjectBindingInfo): void {
  const { binding } = info;
  if (!binding) {
    object._bindObject(info);
    return;
  }
  const context = object._getBindingContext(info.model);
  // An unchanged context leaves the binding alone.
  if (Context.hasChanged(binding.getContext() ?? null, context ?? null)) {
    binding.setContext(context);
    hideOtherEntry(object, info);
  }
}

/** What the parent shows must not stand there for an entry that is still to come. */
function hideOtherEntry(object: ManagedObject, info: ObjectBindingInfo): void {
  const key = String(info.model);
  const binding = info.binding as ContextBinding;
  const inherited = object._getBindingContext(info.model);
  // Nothing is hidden if the object already has an entry of its own, even null, if the binding is
  // suspended, or if it resolves to the very path that the parent shows.
  if (
    inherited &&
    object.mElementBindingContexts[key] === undefined &&
    !binding.isSuspended() &&
    binding.getResolvedPath() !== inherited.getPath()
  ) {
    // Written directly, because `setElementBindingContext` treats undefined and null as equal when
    // it compares.
    object.mElementBindingContexts[key] = null;
    object._announceContext(info.model, true);
  }
}

function moveMemberBindings(object: ManagedObject, modelName: string | undefined): void {
  const context = object.getBindingContext(modelName);
  // A part with a fixed value depends on no context. Its model may be undefined too, so without
  // the second check it would pass for a part of the default model.
  const isOfModel = (part: BindingPart) => part.model === modelName && part.value === undefined;

  for (const [name, info] of Object.entries(object.mBindingInfos)) {
    const { binding, parts } = info;
    // Records without a live binding are left to `updateBindings`.
    if (!binding) {
      continue;
    }
    const isConcerned = parts ? parts.some(isOfModel) : isOfModel(info);

    if (parts && binding instanceof CompositeBinding) {
      if (isConcerned) {
        // Only the parts of this model get the context: with parts of models a and b, a move in b
        // concerns index 1 alone.
        binding.setContext(context, { fnIsBindingRelevant: (index) => isOfModel(parts[index]) });
      }
    } else if (isConcerned) {
      binding.setContext(context);
    } else {
      continue;
    }
    object.updateFieldHelp?.(name);
  }
}
