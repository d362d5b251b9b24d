/**
 * What the compiler knows of a managed class from its metadata. `npm run types` gives each class a
 * member `$declared`, which exists in the types alone; these are the ways to ask it.
 */
import type { Context } from '../model/Context.ts';
import type { Model } from '../model/Model.ts';
import type { Type } from '../model/Type.ts';
import type {
  AggregationBindingInfo,
  BindingPart,
  ObjectBindingInfo,
  PropertyBindingInfo,
} from './bindingRecords.ts';
import type { Event } from './Event.ts';
import type { EventHandler, EventProvider } from './EventProvider.ts';

interface Described extends EventProvider {
  readonly $declared: { settings: object; events: object };
}

/** The record that the constructor of the class takes. */
export type Settings<Class extends Described> = Class['$declared']['settings'];

/** An id and settings, or settings alone; then the scope of the names in binding texts. */
export type Arguments<Class extends Described> =
  | [id: string | null | undefined, settings?: Settings<Class> | null, scope?: object]
  | [settings?: Settings<Class>, scope?: object];

/** What the listeners of one event of the class receive. */
export type EventOf<
  Class extends Described,
  Name extends keyof Class['$declared']['events'],
> = Event<Class['$declared']['events'][Name] & object, Class>;

/** What every managed object takes beside the settings of its class. */
export interface CommonSettings {
  id?: string;
  models?: ByModelName<Model>;
  bindingContexts?: ByModelName<Context>;
  objectBindings?: ByModelName<ObjectBindingInfo | string>;
}

/** One for the default model, or one for each name. */
type ByModelName<Value> = Value | Record<string, Value>;

/** A text with a binding in it, as "{/title}" or "{= ${count} > 0 }". */
export type BindingText = `${string}{${string}}${string}`;

interface TypeByName {
  type?: Type | string;
  formatOptions?: object;
  constraints?: object;
}

/** The binding of a property as callers write it: types may be names, and parts may be paths. */
export interface PropertyBinding extends Omit<PropertyBindingInfo, 'type' | 'parts'>, TypeByName {
  parts?: (string | (Omit<BindingPart, 'type'> & TypeByName))[];
}

/** A value, or the binding that gives it. */
export type Bindable<Value> = Value | BindingText | PropertyBinding;

/** The children of an aggregation, or the binding that makes them. */
export type Children<Child> =
  Child | (Child | null | undefined)[] | BindingText | (AggregationBindingInfo & { path: string });

/** A handler; or, as a list, what `attach…` takes. */
export type Listener<Fired> =
  | EventHandler<Fired>
  | [handler: EventHandler<Fired>, listener?: object]
  | [data: object | string | number, handler: EventHandler<Fired>, listener?: object];

/** Whoever fires an event may leave out parameters that don't apply. */
export type Given<Parameters> = {
  [Name in keyof Parameters]?: Parameters[Name] | null | undefined;
};
