/** Copies a managed object with its children, bindings and listeners. */

import BindingInfo from '../BindingInfo.ts';
import { ManagedMetadata } from '../ManagedMetadata.ts';
import type { ManagedObject } from '../ManagedObject.ts';
import type { PropertyInfo } from '../metadata/PropertyInfo.ts';
import type { Settings } from './applySettings.ts';
import type { Child } from './ObjectWithChildren.ts';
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
  const isCopied = (name: string) => !(cloneBindings && original.isBound(name));
  const settings: Settings = {
    models: original.oModels,
    bindingContexts: original.oBindingContexts,
  };
  const objectValues = addProperties(settings, original, isCopied);
  addAssociations(settings, original, (id) => (ids.includes(id) ? `${id}-${idSuffix}` : id));
  if (cloneChildren) {
    const copyChild = (child: Child) => child.clone?.(idSuffix, ids, { cloneBindings }) ?? child;
    addChildren(settings, original, isCopied, copyChild);
  }

  // biome-ignore lint/suspicious/noExplicitAny: the class of the original, whichever it is
  const ObjectClass: any = original.getMetadata().getClass();
  const copy: ManagedObject = new ObjectClass(`${original.getId()}-${idSuffix}`, settings);
  for (const property of objectValues) {
    property.set(copy, original.mProperties[property.name]);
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

/** Answers the properties to set later: settings would read a record with a path as a binding. */
function addProperties(
  settings: Settings,
  { _classMetadata, mProperties }: ManagedObject,
  isCopied: (name: string) => boolean,
): PropertyInfo[] {
  const objectValues: PropertyInfo[] = [];
  for (const name of Object.keys(mProperties)) {
    const property = _classMetadata.getProperty(name);
    if (property && isCopied(name)) {
      if (typeof mProperties[name] === 'object') {
        objectValues.push(property);
      } else {
        settings[name] = asSetting(mProperties[name]);
      }
    }
  }
  return objectValues;
}

function addAssociations(
  settings: Settings,
  { _classMetadata, mAssociations }: ManagedObject,
  copyId: (id: string) => string,
): void {
  for (const name of Object.keys(mAssociations)) {
    if (_classMetadata.getAssociation(name)) {
      const target = mAssociations[name];
      settings[name] = Array.isArray(target) ? target.map(copyId) : copyId(target);
    }
  }
}

/** Hidden children are not copied: the class makes them for each object. */
function addChildren(
  settings: Settings,
  original: ManagedObject,
  isCopied: (name: string) => boolean,
  copyChild: (child: unknown) => unknown,
): void {
  const aggregations = original._classMetadata.getAllAggregations();
  for (const name in aggregations) {
    const { _forwarder } = aggregations[name];
    const content = _forwarder ? _forwarder.get(original) : original.mAggregations[name];
    if (content !== undefined && content !== null && isCopied(name)) {
      // plain values in a list are taken as they are
      settings[name] = Array.isArray(content)
        ? content.map(copyChild)
        : asSetting(copyChild(content));
    }
  }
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
    copy.bindObject(info);
  }
  for (const name of Object.keys(original.mBindingInfos)) {
    if (!original.mBindingInfos[name].factory) {
      copy.bindProperty(name, original.mBindingInfos[name]);
    }
  }
  const aggregations = original._classMetadata.getAllAggregations();
  for (const name in aggregations) {
    // the record may be with the object that holds the children
    const info = aggregations[name]._forwarder
      ? original.getBindingInfo(name)
      : original.mBindingInfos[name];
    if (info?.factory) {
      // the original destroys a template that it owns, so the copy needs one of its own; whether any
      // other is still needed when the copy goes is no question, since the original has it
      const templateShareable = !!info.templateShareable;
      const template = templateShareable ? info.template : info.template?.clone();
      copy.bindAggregation(name, {
        ...info,
        template,
        templateShareable,
        [BindingInfo.OriginalParent]: copy,
      });
    }
  }
}
