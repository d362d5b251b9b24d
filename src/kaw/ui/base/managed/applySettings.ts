/** Applies a settings record, as constructors take it, to a managed object. */

import assert from '../../../base/assert.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import { BaseObject } from '../BaseObject.ts';
import BindingParser from '../BindingParser.ts';
import type { ManagedObject } from '../ManagedObject.ts';
import { AggregationInfo } from '../metadata/AggregationInfo.ts';
import { AssociationInfo } from '../metadata/AssociationInfo.ts';
import accessorsOf from '../metadata/accessorsOf.ts';
import { EventInfo } from '../metadata/EventInfo.ts';
import { PropertyInfo } from '../metadata/PropertyInfo.ts';
import type { SettingInfo } from '../metadata/SettingInfo.ts';
import createChild from './createChild.ts';
import settingsParser from './settingsParser.ts';

// biome-ignore lint/suspicious/noExplicitAny: each class has settings of its own
export type Settings = Record<string, any>;
/** What every managed object takes beside the settings of its class. */
const SPECIAL_SETTINGS = ['id', 'Type', 'models', 'bindingContexts', 'objectBindings'];

/**
 * Models come first, so that bindings find them; then properties, then associations and aggregations,
 * then events, and last the bindings of aggregations: children are made when all that they may depend
 * on is there. Undefined counts as not given.
 */
function applySettings(object: ManagedObject, settings: Settings, scope?: object): void {
  const { models, bindingContexts, objectBindings } = settings;
  if (models) {
    forEachModelName(models, (model, name) => object.setModel(model, name));
  }
  if (bindingContexts) {
    forEachModelName(bindingContexts, (context, name) => object.setBindingContext(context, name));
  }
  if (objectBindings) {
    applyObjectBindings(object, objectBindings);
  }

  const valid = object._classMetadata.getAllSettings();
  const others: SettingInfo[] = [];
  for (const name of Object.keys(settings)) {
    const info = valid[name];
    if (settings[name] === undefined) {
      continue;
    }
    if (info instanceof PropertyInfo) {
      applyProperty(object, info, settings[name], scope);
    } else if (info) {
      others.push(info);
    } else if (!SPECIAL_SETTINGS.includes(name)) {
      assert(
        false,
        `${object.getMetadata().getName()}: the setting "${name}" is unknown and is ignored`,
      );
    }
  }
  if (others.length) {
    applyOthers(object, others, settings, scope);
  }
}
export default applySettings;

function applyOthers(
  object: ManagedObject,
  infos: SettingInfo[],
  settings: Settings,
  scope?: object,
): void {
  const events: EventInfo[] = [];
  const boundAggregations: [name: string, binding: object][] = [];

  for (const info of infos) {
    const value = settings[info.name];
    if (info instanceof EventInfo) {
      events.push(info);
    } else if (info instanceof AssociationInfo) {
      applyAssociation(object, info, value);
    } else if (info instanceof AggregationInfo) {
      const binding = info.multiple && extractBinding(value, scope);
      if (isBindingRecord(binding)) {
        boundAggregations.push([info.name, binding]);
      } else {
        applyAggregation(object, info, value, scope);
      }
    }
  }
  for (const { name, _sMutator } of events) {
    const handler = settings[name];
    accessorsOf(object)[_sMutator](...(Array.isArray(handler) ? handler : [handler]));
  }
  for (const [name, binding] of boundAggregations) {
    object.bindAggregation(name, binding);
  }
}

function applyProperty(
  object: ManagedObject,
  info: PropertyInfo,
  value: unknown,
  scope?: object,
): void {
  const binding = extractBinding(value, scope);
  if (isBindingRecord(binding)) {
    object.bindProperty(info.name, binding);
  } else {
    accessorsOf(object)[info._sMutator](binding ?? value);
  }
}

function applyAggregation(
  object: ManagedObject,
  info: AggregationInfo,
  value: unknown,
  scope?: object,
): void {
  if (info.multiple) {
    for (const entry of [value].flat(Number.POSITIVE_INFINITY)) {
      if (entry !== null && entry !== undefined) {
        accessorsOf(object)[info._sMutator](createChild(entry, info, scope));
      }
    }
    return;
  }

  // an aggregation that also takes plain values can be bound like a property
  const binding = info.altTypes && extractBinding(value, scope);
  if (isBindingRecord(binding)) {
    object.bindProperty(info.name, binding);
  } else {
    const child = binding ?? (Array.isArray(value) ? value[0] : value);
    accessorsOf(object)[info._sMutator](createChild(child, info, scope));
  }
}

function applyAssociation(object: ManagedObject, info: AssociationInfo, value: unknown): void {
  if (!info.multiple) {
    accessorsOf(object)[info._sMutator](value);
    return;
  }
  for (const target of Array.isArray(value) ? value : [value]) {
    accessorsOf(object)[info._sMutator](target);
  }
}

/** A binding record, the plain text that was meant by an escaped one, or nothing. */
function extractBinding(value: unknown, scope?: object): object | string | undefined {
  if (typeof value === 'string') {
    return /[{\\]/.test(value) && !BindingParser._keepBindingStrings
      ? settingsParser.current(value, scope, true)
      : undefined;
  }
  const isRecord =
    isPlainObject(value) && !value.Type && (value.path !== undefined || !!value.parts);
  return isRecord ? value : undefined;
}

function isBindingRecord(binding: unknown): binding is object {
  return typeof binding === 'object';
}

/** One record or path, or a map of them. */
// biome-ignore lint/suspicious/noExplicitAny: one value or a map, as it is given
function applyObjectBindings(object: ManagedObject, bindings: any): void {
  const isSingle = typeof bindings === 'string' || typeof bindings.path === 'string';
  for (const binding of isSingle ? [bindings] : Object.values(bindings)) {
    object.bindObject(binding);
  }
}

/** A single value stands for the default model, a map names the models. */
// biome-ignore lint/suspicious/noExplicitAny: one value or a map, as it is given
function forEachModelName(value: any, apply: (entry: any, modelName?: string) => void): void {
  if (value instanceof BaseObject) {
    apply(value);
    return;
  }
  for (const name of Object.keys(value)) {
    apply(value[name], name === 'undefined' ? undefined : name);
  }
}
