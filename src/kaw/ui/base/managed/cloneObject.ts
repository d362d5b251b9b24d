/** Copies a managed object with its children, bindings and listeners. */
import type { BindingInfo } from '../bindingRecords.ts';
import { ManagedMetadata } from '../ManagedMetadata.ts';
import type { ManagedObject } from '../ManagedObject.ts';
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
  { cloneChildren = true, cloneBindings = true }: CloneOptions = {},
): ManagedObject {
  const ids = localIds ?? (cloneChildren ? idsBelow(original) : []);
  const isRebound = (name: string) => cloneBindings && original.isBound(name);
  const metadata = original.getMetadata();
  const settings: Record<string, any> = {};

  for (const [name, value] of Object.entries(original.mProperties)) {
    if (metadata.getProperty(name) && !isRebound(name)) {
      settings[name] = asSetting(value);
    }
  }
  for (const [name, target] of Object.entries(original.mAssociations)) {
    if (metadata.getAssociation(name)) {
      const copyOf = (id: string) => (ids.includes(id) ? `${id}-${idSuffix}` : id);
      settings[name] = Array.isArray(target) ? target.map(copyOf) : copyOf(target);
    }
  }
  if (cloneChildren) {
    for (const { name, _forwarder } of Object.values(metadata.getAllAggregations())) {
      const content = _forwarder ? _forwarder.get(original) : original.mAggregations[name];
      if (content !== undefined && content !== null && !isRebound(name)) {
        const copy = (child: any) => child?.clone?.(idSuffix, ids, { cloneBindings }) ?? child;
        // plain values in a list are taken as they are
        settings[name] = Array.isArray(content) ? content.map(copy) : asSetting(copy(content));
      }
    }
  }

  const ObjectClass = metadata.getClass() as unknown as new (
    id: string,
    settings: Record<string, any>,
  ) => ManagedObject;
  const copy = new ObjectClass(`${original.getId()}-${idSuffix}`, {
    models: original.oModels,
    bindingContexts: original.oBindingContexts,
    ...settings,
  });

  for (const [eventId, listeners] of Object.entries(original.mEventRegistry)) {
    // what an object hears from itself, its copy has attached on creation
    const foreign = listeners.filter((record) => record.oListener !== original);
    if (foreign.length) {
      copy.mEventRegistry[eventId] = [...(copy.mEventRegistry[eventId] ?? []), ...foreign];
    }
  }
  if (cloneBindings) {
    copyBindings(original, copy);
  }
  return copy;
}
export default cloneObject;

function idsBelow(object: ManagedObject): string[] {
  return [object, ...object.findAggregatedObjects(true, null, true)].map((child) => child.getId());
}

/** Settings would read a text with braces as a binding. */
function asSetting(value: unknown): unknown {
  return typeof value === 'string' ? settingsParser.current.escape(value) : value;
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
