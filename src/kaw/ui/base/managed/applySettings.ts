/** Applies a settings record, as constructors take it, to a managed object. */
import assert from '../../../base/assert.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import { BaseObject } from '../BaseObject.ts';
import BindingParser from '../BindingParser.ts';
import type { ManagedObject } from '../ManagedObject.ts';
import { AggregationInfo } from '../metadata/AggregationInfo.ts';
import { AssociationInfo } from '../metadata/AssociationInfo.ts';
import { EventInfo } from '../metadata/EventInfo.ts';
import { PropertyInfo } from '../metadata/PropertyInfo.ts';
import type { SettingInfo } from '../metadata/SettingInfo.ts';
import createChild from './createChild.ts';
import settingsParser from './settingsParser.ts';

export type Settings = Record<string, any>;
type Apply = (object: any, value: any) => void;

/** Settings that every managed object takes. They come first, so that bindings find their models. */
const SPECIAL_SETTINGS = new Map<string, Apply>([
  ['id', () => {}],
  ['Type', () => {}],
  ['models', applyModels],
  ['bindingContexts', applyBindingContexts],
  ['objectBindings', applyObjectBindings],
]);

/**
 * Properties come first, then associations and aggregations, then events, and last the bindings of
 * aggregations: children are made when all that they may depend on is there.
 */
function applySettings(object: ManagedObject, settings: Settings, scope?: object): void {
  const valid = object.getMetadata().getAllSettings();
  const relations: [SettingInfo, unknown][] = [];
  const events: [EventInfo, unknown][] = [];
  const boundAggregations: [string, any][] = [];

  for (const [name, apply] of SPECIAL_SETTINGS) {
    if (settings[name]) {
      apply(object, settings[name]);
    }
  }

  for (const name of Object.keys(settings)) {
    const info = valid[name];
    if (info instanceof PropertyInfo) {
      applyProperty(object, info, settings[name], scope);
    } else if (info instanceof EventInfo) {
      events.push([info, settings[name]]);
    } else if (info) {
      relations.push([info, settings[name]]);
    } else {
      assert(
        SPECIAL_SETTINGS.has(name),
        () => `${object.getMetadata().getName()}: the setting "${name}" is unknown and is ignored`,
      );
    }
  }

  for (const [info, value] of relations) {
    if (info instanceof AssociationInfo) {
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

  for (const [info, handler] of events) {
    const attach = (object as any)[info._sMutator];
    attach.apply(object, Array.isArray(handler) ? handler : [handler]);
  }

  for (const [name, binding] of boundAggregations) {
    object.bindAggregation(name, binding);
  }
}
export default applySettings;

function applyProperty(object: any, info: PropertyInfo, value: unknown, scope?: object): void {
  const binding = extractBinding(value, scope);
  if (isBindingRecord(binding)) {
    object.bindProperty(info.name, binding);
  } else {
    object[info._sMutator](binding ?? value);
  }
}

function applyAggregation(object: any, info: AggregationInfo, value: any, scope?: object): void {
  if (info.multiple) {
    for (const entry of [value].flat(Number.POSITIVE_INFINITY)) {
      if (entry !== null && entry !== undefined) {
        object[info._sMutator](createChild(entry, info, scope));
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
    object[info._sMutator](createChild(child, info, scope));
  }
}

function applyAssociation(object: any, info: AssociationInfo, value: any): void {
  if (!info.multiple) {
    object[info._sMutator](value);
    return;
  }
  for (const target of Array.isArray(value) ? value : [value]) {
    object[info._sMutator](target);
  }
}

/** A binding record, the plain text that was meant by an escaped one, or nothing. */
function extractBinding(value: any, scope?: object): object | string | undefined {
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

function applyModels(object: any, models: any): void {
  forEachModelName(models, (model, name) => object.setModel(model, name));
}

function applyBindingContexts(object: any, contexts: any): void {
  forEachModelName(contexts, (context, name) => object.setBindingContext(context, name));
}

/** One record or path, or a map of them. */
function applyObjectBindings(object: any, bindings: any): void {
  const isSingle = typeof bindings === 'string' || typeof bindings.path === 'string';
  for (const binding of isSingle ? [bindings] : Object.values(bindings)) {
    object.bindObject(binding);
  }
}

/** A single value stands for the default model, a map names the models. */
function forEachModelName(value: any, apply: (entry: any, modelName?: string) => void): void {
  if (value instanceof BaseObject) {
    apply(value);
    return;
  }
  for (const name of Object.keys(value)) {
    apply(value[name], name === 'undefined' ? undefined : name);
  }
}
