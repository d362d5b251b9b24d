/** Copies a managed object with its children, bindings and listeners. */
import type { BindingInfo } from '../bindingRecords.ts';
import { ManagedMetadata } from '../ManagedMetadata.ts';
import type { ManagedObject } from '../ManagedObject.ts';
import type { PropertyInfo } from '../metadata/PropertyInfo.ts';
import type { Settings } from './applySettings.ts';
import settingsParser from './settingsParser.ts';

export interface CloneOptions {
  /** True by default. */
  cloneChildren?: boolean;
  /** True by default. Without it, the copy has the values that the bindings gave. */
  cloneBindings?: boolean;
}

/**
 * `localIds` are those of all objects copied together: an association that leads to one of them
 * leads to its copy afterwards.
 */
function cloneObject(
  original: ManagedObject,
  idSuffix = ManagedMetadata.uid('clone'),
  localIds?: string[],
  options: CloneOptions = {},
): ManagedObject {
  const { cloneChildren = true, cloneBindings = true } = options;
  const ids = localIds ?? (cloneChildren ? idsBelow(original) : []);
  const metadata = original.getMetadata();
  const isCopied = (name: string) => !(cloneBindings && original.isBound(name));
  const settings: Settings = {
    models: original.oModels,
    bindingContexts: original.oBindingContexts,
  };
  const objects: [PropertyInfo, object][] = [];

  for (const name of Object.keys(original.mProperties)) {
    const property = metadata.getProperty(name);
    const value = original.mProperties[name];
    if (!property || !isCopied(name)) {
      continue;
    }
    if (typeof value === 'object' && value !== null) {
      objects.push([property, value]);
    } else {
      settings[name] = asSetting(value);
    }
  }
  for (const name of Object.keys(original.mAssociations)) {
    if (metadata.getAssociation(name)) {
      const target = original.mAssociations[name];
      const copyOf = (id: string) => (ids.includes(id) ? `${id}-${idSuffix}` : id);
      settings[name] = Array.isArray(target) ? target.map(copyOf) : copyOf(target);
    }
  }
  if (cloneChildren) {
    const copy = (child: any) => child?.clone?.(idSuffix, ids, { cloneBindings }) ?? child;
    for (const [name, content] of publicChildren(original)) {
      if (isCopied(name)) {
        // plain values in a list are taken as they are
        settings[name] = Array.isArray(content) ? content.map(copy) : asSetting(copy(content));
      }
    }
  }

  const ObjectClass: any = metadata.getClass();
  const copy: ManagedObject = new ObjectClass(`${original.getId()}-${idSuffix}`, settings);
  for (const [property, value] of objects) {
    // settings would read a record with a path as a binding
    property.set(copy, value);
  }
  copyListeners(original, copy);
  if (cloneBindings) {
    copyBindings(original, copy);
  }
  return copy;
}
export default cloneObject;

function idsBelow(object: ManagedObject): string[] {
  return [object, ...object.findAggregatedObjects(true, null, true)].map((child) => child.getId());
}

/** Hidden children are a matter of the class, which makes them for each object. */
function publicChildren(object: ManagedObject): [name: string, content: any][] {
  const aggregations = Object.values(object.getMetadata().getAllAggregations());
  return aggregations
    .map(({ name, _forwarder }): [string, any] => [
      name,
      _forwarder ? _forwarder.get(object) : object.mAggregations[name],
    ])
    .filter(([, content]) => content !== undefined && content !== null);
}

/** Settings would read a text with braces as a binding. */
function asSetting(value: unknown): unknown {
  return typeof value === 'string' ? settingsParser.current.escape(value) : value;
}

/** What an object hears from itself, its copy has attached on creation. */
function copyListeners(original: ManagedObject, copy: ManagedObject): void {
  for (const eventId of Object.keys(original.mEventRegistry)) {
    const listeners = original.mEventRegistry[eventId];
    const foreign = listeners.filter((record) => record.oListener !== original);
    if (foreign.length) {
      copy.mEventRegistry[eventId] = [...(copy.mEventRegistry[eventId] ?? []), ...foreign];
    }
  }
}

function copyBindings(original: ManagedObject, copy: ManagedObject): void {
  for (const info of Object.values(original.mObjectBindingInfos)) {
    copy.bindObject(withoutLiveBinding(info));
  }
  for (const [name, info] of Object.entries(original.mBindingInfos)) {
    if (!info.factory) {
      const parts = info.parts?.map((part) => ({ ...part }));
      copy.bindProperty(name, { ...withoutLiveBinding(info), parts });
    }
  }
  for (const [name, info] of Object.entries(original.mBindingInfos)) {
    if (info.factory) {
      // the original destroys a template that it owns, so the copy needs one of its own
      const template =
        info.template && !info.templateShareable ? info.template.clone() : info.template;
      copy.bindAggregation(name, { ...withoutLiveBinding(info), template });
    }
  }
}

function withoutLiveBinding<Info extends Partial<BindingInfo>>(info: Info): Info {
  return {
    ...info,
    binding: undefined,
    aBindings: undefined,
    modelChangeHandler: undefined,
    modelRefreshHandler: undefined,
    dataStateChangeHandler: undefined,
  };
}
