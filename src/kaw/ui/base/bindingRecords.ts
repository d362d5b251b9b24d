/**
 * The records that describe bindings. One record per bound property or aggregation, and one per
 * model name of an object binding; the managed object that is bound owns it.
 *
 * A record is written by the caller (or the binding parser), completed by the bind operations, and
 * carries the live binding and its handlers while there is one.
 */
import type { Binding } from '../model/Binding.ts';
import type { Context } from '../model/Context.ts';
import type { Filter } from '../model/Filter.ts';
import type { Sorter } from '../model/Sorter.ts';
import type { Type } from '../model/Type.ts';
import type { Event } from './Event.ts';
import type { ManagedObject } from './ManagedObject.ts';

export type BindingModeName = 'Default' | 'OneTime' | 'OneWay' | 'TwoWay';

/** Handlers by the name of the binding's event; attached to the live binding while it exists. */
export type BindingEventHandlers = Record<string, (event: Event) => void>;

/** Computes a value from the values of the parts. */
export interface BindingFormatter {
  // biome-ignore lint/suspicious/noExplicitAny: formatters take what they format
  (this: any, ...values: any[]): any;
  /** The pieces of a text with embedded bindings: indexes of parts, and literal texts. */
  textFragments?: (string | number)[] | string;
  /** The first argument is the interface context, the values follow. */
  requiresIContext?: boolean;
}

/** What every binding has in common. */
export interface BindingBase {
  /** Path in the model: absolute ("/items") or relative to the binding context ("title"). */
  path?: string;
  /** Name of the model; absent for the default model. */
  model?: string;
  // biome-ignore lint/suspicious/noExplicitAny: each model has parameters of its own
  parameters?: Record<string, any>;
  events?: BindingEventHandlers;
  /** The binding is created suspended. */
  suspended?: boolean;

  /** The live binding, present while it exists. */
  binding?: Binding;
  modelChangeHandler?: (event: Event) => void;
  dataStateChangeHandler?: (event: Event) => void;
}

/** One value of a property binding: a path in a model, or a fixed value. */
export interface BindingPart {
  path?: string;
  model?: string;
  value?: unknown;
  type?: Type;
  formatter?: BindingFormatter;
  mode?: BindingModeName;
  /** Data type into which the value is converted; "any" leaves it as it is. */
  targetType?: string;
  // biome-ignore lint/suspicious/noExplicitAny: each model has parameters of its own
  parameters?: Record<string, any>;
  events?: BindingEventHandlers;
  suspended?: boolean;
}

/** A bound property. */
export interface PropertyBindingInfo extends BindingBase {
  /** Always there once the record was normalised. */
  parts?: BindingPart[];
  type?: Type;
  formatter?: BindingFormatter;
  mode?: BindingModeName;
  targetType?: string;
  /** A fixed value in place of a path. */
  value?: unknown;
  /** Bindings whose own parts were merged into those here. Their types are at work all the same. */
  mergedParts?: PropertyBindingInfo[];

  /** It names an entry, and the model has given none. */
  isWithoutKey?: boolean;
  /** Above zero: changes of the property are not written back to the model. */
  skipModelUpdate?: number;
  /** Above zero: changes of the binding are not copied into the property. */
  skipPropertyUpdate?: number;
  /** Tells the latest value of the binding from one that took longer. */
  updateCount?: number;
  /** The bindings of the parts, to detach the events of each. */
  aBindings?: Binding[];
}

export type ChildFactory = (id: string, context: Context) => ManagedObject;

/** Whether other bindings may use the template; "undecided" while nobody has said. */
export type TemplateShareable = boolean | 'undecided';

/** A bound aggregation. Its `factory` tells it from a bound property. */
export interface AggregationBindingInfo extends BindingBase {
  /** Cloned once per entry. */
  template?: ManagedObject;
  templateShareable?: TemplateShareable;
  /** Makes the child for one entry; always there once the record was normalised. */
  factory?: ChildFactory;
  // biome-ignore lint/suspicious/noExplicitAny: a sorter makes its groups itself
  groupHeaderFactory?: (group: any) => ManagedObject;
  /** Key of the entries, for extended change detection. */
  key?: string | ((context: Context) => string);
  sorter?: Sorter | Sorter[];
  filters?: Filter | Filter[];
  startIndex?: number;
  length?: number;
  /**
   * The children don't stand for the entries one by one: there are group headers among them, or one
   * could not be made. This holds beyond the end of the binding.
   */
  isUneven?: boolean;
  /** Children have left the places that their ids name. This holds beyond the end of the binding too. */
  isShifted?: boolean;
  /** Whether the user's work on the children would be kept in them alone. */
  holdsInput?: boolean;

  modelRefreshHandler?: (event: Event) => void;
}

/** A managed object that is itself bound to an entry of a model. */
export interface ObjectBindingInfo extends BindingBase {
  path: string;
}

/** Any of the records, where code goes over all of them. */
export type BindingRecord = PropertyBindingInfo & AggregationBindingInfo;
