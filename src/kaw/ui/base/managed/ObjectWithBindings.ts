/**
 * Binds properties, aggregations and the object itself to model data. The operations here keep the
 * records that say what is bound; the binding support makes live bindings from them as soon as their
 * models are there.
 */

import future from '../../../base/future.ts';
import Log from '../../../base/Log.ts';
import type { Binding } from '../../model/Binding.ts';
import type { ContextBinding } from '../../model/ContextBinding.ts';
import type { Filter } from '../../model/Filter.ts';
import type { Sorter } from '../../model/Sorter.ts';
import type { Type } from '../../model/Type.ts';
import { BaseObject } from '../BaseObject.ts';
import BindingInfo from '../BindingInfo.ts';
import type {
  AggregationBindingInfo,
  BindingFormatter,
  BindingModeName,
  BindingRecord,
  ChildFactory,
  ObjectBindingInfo,
  PropertyBindingInfo,
} from '../bindingRecords.ts';
import type { ManagedObject } from '../ManagedObject.ts';
import type { AggregationForwarder } from '../metadata/AggregationForwarder.ts';
import accessorsOf from '../metadata/accessorsOf.ts';
import creation from './creation.ts';
import findByModel from './findByModel.ts';
import { ObjectWithModels } from './ObjectWithModels.ts';
import ownRecord from './ownRecord.ts';

/** The factory that the caller gave, on the one that runs it for the owner of the bound object. */
const CALLERS_FACTORY = Symbol('factory');

type OwnedFactory = ChildFactory & { [CALLERS_FACTORY]?: ChildFactory };

export abstract class ObjectWithBindings extends ObjectWithModels {
  /** Object bindings by the name of their model. */
  declare mObjectBindingInfos: Record<string, ObjectBindingInfo>;
  /** Id of the component in whose scope the object was created. */
  declare _sOwnerId: string | undefined;
  /** A binding template that nobody owns: whoever needs its id may destroy it. */
  declare _kawui_candidateForDestroy: boolean | undefined;

  // the object itself

  /** Relative paths here and below start at the entry that the path leads to. */
  bindObject(pathOrInfo: string | ObjectBindingInfo, parameters?: Record<string, unknown>): this {
    const info = BindingInfo.createObject(
      typeof pathOrInfo === 'string' ? { path: pathOrInfo, parameters } : ownRecord(pathOrInfo),
    );
    const key = String(info.model);
    const formerContext = this.mElementBindingContexts[key];
    this.unbindObject(info.model, true);
    this.mObjectBindingInfos[key] = info;
    if (BindingInfo.isReady(info, this)) {
      this._bindObject(info);
    }

    // a binding that leads nowhere reports no change, and the former entry would stay on show
    if (formerContext && !info.suspended && !this.mElementBindingContexts[key]) {
      this._announceContext(info.model, true);
    }
    return this;
  }

  /** With `keepContexts`, nobody is told: other bindings and children keep the context they have. */
  unbindObject(modelName?: string, keepContexts?: boolean): this {
    const info = findByModel(this.mObjectBindingInfos, modelName);
    if (info) {
      delete this.mObjectBindingInfos[String(modelName)];
      if (info.binding) {
        this._unbindObject(info, modelName, keepContexts);
      }
    }
    return this;
  }

  bindElement(pathOrInfo: string | ObjectBindingInfo, parameters?: Record<string, unknown>): this {
    return this.bindObject(pathOrInfo, parameters);
  }

  unbindElement(modelName?: string, keepContexts?: boolean): this {
    return this.unbindObject(modelName, keepContexts);
  }

  getObjectBinding(modelName?: string): ContextBinding | undefined {
    return findByModel(this.mObjectBindingInfos, modelName)?.binding as ContextBinding | undefined;
  }

  // properties

  bindProperty(
    name: string,
    pathOrInfo: string | PropertyBindingInfo,
    formatterOrType?: BindingFormatter | Type | null,
    mode?: BindingModeName,
  ): this {
    if (!this._classMetadata.getPropertyLikeSetting(name)) {
      throw new Error(`Property "${name}" does not exist in ${this}`);
    }

    const info = BindingInfo.createProperty(
      typeof pathOrInfo === 'string'
        ? fromPath(pathOrInfo, formatterOrType, mode)
        : ownRecord(pathOrInfo),
    );
    if (this.isBound(name)) {
      this.unbindProperty(name, true);
    }
    this.mBindingInfos[name] = info as BindingRecord;
    this._observer?.bindingChange(this, name, 'prepare', info, 'property');
    if (BindingInfo.isReady(info, this)) {
      this._bindProperty(name, info);
    }
    return this;
  }

  unbindProperty(name: string, keepValue?: boolean): this {
    const info = this.mBindingInfos[name];
    if (!info) {
      return this;
    }

    if (info.binding) {
      this._unbindProperty(info, name);
    }
    if (!this._bIsBeingDestroyed) {
      this._observer?.bindingChange(this, name, 'remove', info, 'property');
    }
    delete this.mBindingInfos[name];
    if (!keepValue) {
      this.resetProperty(name);
    }
    return this;
  }

  /** Whether the binding is just now writing the property. */
  isPropertyBeingUpdated(name: string): boolean {
    return !!this.mBindingInfos[name]?.skipModelUpdate;
  }

  // aggregations

  bindAggregation(
    name: string,
    pathOrInfo: string | AggregationBindingInfo,
    templateOrFactory?: ManagedObject | ChildFactory | null,
    sorter?: Sorter | Sorter[],
    filters?: Filter | Filter[],
  ): this {
    const aggregation = this._classMetadata.getAggregation(name);
    if (!aggregation) {
      throw new Error(`Aggregation "${name}" does not exist in ${this}`);
    }
    if (!aggregation.multiple) {
      future.errorThrows(`Binding of single aggregation "${name}" of ${this} is not supported!`);
    }

    const given =
      typeof pathOrInfo === 'string'
        ? { path: pathOrInfo, sorter, filters }
        : ownRecord(pathOrInfo);
    addTemplateOrFactory(given, templateOrFactory);
    rememberOriginalParent(given, this);

    const forwarder = forwarderOfBindings(this, name);
    if (forwarder) {
      const target = forwarder.requireTarget(this);
      target.bindAggregation(forwarder.targetAggregationName, given);
      return this;
    }

    const former = this.mBindingInfos[name];
    if (former) {
      if (former.template === given.template && former.templateShareable === false) {
        // the new binding takes the template over
        former.template = undefined;
      }
      this.unbindAggregation(name);
    }
    if (given.template) {
      this._claimTemplate(name, given);
    }
    const info = BindingInfo.createAggregation(given, aggregation._doesNotRequireFactory);
    this.mBindingInfos[name] = info as BindingRecord;
    if (!info.template && !info.factory) {
      throw new Error(`Missing template or factory function for aggregation ${name} of ${this} !`);
    }
    info.factory = factoryForOwner(info.factory!, this._sOwnerId);
    this._observer?.bindingChange(this, name, 'prepare', info, 'aggregation');
    if (BindingInfo.isReady(info as BindingRecord, this)) {
      this._bindAggregation(name, info);
    }
    return this;
  }

  unbindAggregation(name: string, keepChildren?: boolean): this {
    const forwarder = forwarderOfBindings(this, name);
    if (forwarder) {
      const target = forwarder.getTarget(this);
      target?.unbindAggregation(forwarder.targetAggregationName, keepChildren);
      return this;
    }

    const info = this.mBindingInfos[name];
    if (!info) {
      return this;
    }
    if (info.binding) {
      this._unbindAggregation(info, name);
    }
    if (info.template) {
      if (!info.templateShareable) {
        info.template.destroy();
      } else if (info.templateShareable === 'undecided') {
        leaveTemplate(info.template);
      }
    }
    if (!this._bIsBeingDestroyed) {
      this._observer?.bindingChange(this, name, 'remove', info, 'aggregation');
    }
    delete this.mBindingInfos[name];
    if (!keepChildren) {
      accessorsOf(this)[this._classMetadata.getAggregation(name)!._sDestructor]();
    }
    return this;
  }

  /** Whether the binding of the aggregation is one of a tree. Classes with trees say so. */
  isTreeBinding(_name: string): boolean {
    return false;
  }

  /** The template is in use again, so it is no longer left over. */
  _claimTemplate(name: string, info: AggregationBindingInfo): void {
    const template = info.template!;
    if (template._kawui_candidateForDestroy) {
      Log.warning(
        "A binding template that is marked as 'candidate for destroy' is reused in a binding. " +
          "You can use 'templateShareable:true' to fix this issue for all bindings that are affected " +
          `(The template is used in aggregation '${name}' of object '${this.sId}'). ` +
          "For more information, see documentation under 'Aggregation Binding'.",
      );
      takeTemplateBack(template);
    }
    info.templateShareable ??= 'undecided';
  }

  // queries

  /** Whether there is a binding record, be the binding alive or waiting for its model. */
  isBound(name: string): boolean {
    return !!this.getBindingInfo(name);
  }

  getBindingInfo(name: string): BindingRecord | undefined {
    const forwarder = forwarderOfBindings(this, name);
    return forwarder
      ? forwarder.getTarget(this)?.getBindingInfo(forwarder.targetAggregationName)
      : this.mBindingInfos[name];
  }

  /** The live binding. */
  getBinding<Kind extends Binding = Binding>(name: string): Kind | undefined {
    return this.getBindingInfo(name)?.binding as Kind | undefined;
  }

  getBindingPath(name: string): string | undefined {
    const info = this.getBindingInfo(name);
    return info && (info.path ?? info.parts?.[0]?.path);
  }
}
export default ObjectWithBindings;

function fromPath(
  path: string,
  formatterOrType: BindingFormatter | Type | null | undefined,
  mode: BindingModeName | undefined,
): PropertyBindingInfo {
  const type = BaseObject.isObjectA(formatterOrType, 'kaw.ui.model.Type')
    ? (formatterOrType as Type)
    : undefined;
  const formatter =
    typeof formatterOrType === 'function' ? (formatterOrType as BindingFormatter) : undefined;
  return { parts: [{ path, type, mode }], formatter };
}

function addTemplateOrFactory(
  info: AggregationBindingInfo,
  templateOrFactory: ManagedObject | ChildFactory | null | undefined,
): void {
  if (templateOrFactory instanceof ObjectWithBindings) {
    info.template = templateOrFactory as ManagedObject;
  } else if (typeof templateOrFactory === 'function') {
    info.factory = templateOrFactory;
  }
}

function rememberOriginalParent(info: object, object: ObjectWithBindings): void {
  (info as Record<symbol, unknown>)[BindingInfo.OriginalParent] ??= object;
}

/** Nobody says whether the template is still needed: it lives on while somebody holds it. */
function leaveTemplate(template: ManagedObject): void {
  for (const object of withAllBelow(template)) {
    if (!object.getParent()) {
      object._kawui_candidateForDestroy = true;
    }
    object.loosen();
  }
}

function takeTemplateBack(template: ManagedObject): void {
  for (const object of withAllBelow(template)) {
    object._kawui_candidateForDestroy = undefined;
    object.register();
  }
}

function withAllBelow(template: ManagedObject): ManagedObject[] {
  return [template, ...template.findAggregatedObjects(true, null, true)];
}

function forwarderOfBindings(
  object: ObjectWithBindings,
  name: string,
): AggregationForwarder | undefined {
  const forwarder = object._classMetadata.getAggregationForwarder(name);
  return forwarder?.forwardBinding ? forwarder : undefined;
}

/** Children made for bound entries belong to the owner of the bound object. */
function factoryForOwner(factory: OwnedFactory, ownerId: string | undefined): OwnedFactory {
  const callersFactory = factory[CALLERS_FACTORY] ?? factory;
  const ownedFactory: OwnedFactory = (id, context) =>
    creation.runWithOwner(() => callersFactory(id, context), ownerId);
  ownedFactory[CALLERS_FACTORY] = callersFactory;
  return ownedFactory;
}
