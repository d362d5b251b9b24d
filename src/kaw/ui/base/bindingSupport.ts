/**
 * What the data binding adds to every managed object as soon as the first model arrives: it makes
 * live bindings from binding records and keeps properties, children and contexts up to date.
 */
import type { Context } from '../model/Context.ts';
import type {
  AggregationBindingInfo,
  ObjectBindingInfo,
  PropertyBindingInfo,
} from './bindingRecords.ts';

export interface BindingSupport {
  /** Drops bindings whose model went away or changed, makes those that have become possible. */
  updateBindings(updateAll?: boolean, modelName?: string): void;
  /** Gives the bindings of the model (or of all models) their current context. */
  updateBindingContext(skipObjectBinding?: boolean, modelName?: string, updateAll?: boolean): void;
  /** Stores the context that an object binding points to, and hands it down. */
  setElementBindingContext(context: Context | null | undefined, modelName?: string): this;

  _bindObject(info: ObjectBindingInfo): void;
  _unbindObject(info: ObjectBindingInfo, modelName?: string, keepContexts?: boolean): void;
  _bindProperty(name: string, info: PropertyBindingInfo): void;
  _unbindProperty(info: PropertyBindingInfo, name: string): void;
  _bindAggregation(name: string, info: AggregationBindingInfo): void;
  _unbindAggregation(info: AggregationBindingInfo, name: string): void;

  _detachObjectBindingHandlers(info: ObjectBindingInfo): void;
  _detachPropertyBindingHandlers(name: string): void;
  _detachAggregationBindingHandlers(name: string): void;

  /** Copies the value of the binding into the property. */
  updateProperty(name: string): void;
  /** Writes a changed property back through a two-way binding. */
  updateModelProperty(name: string, newValue: unknown, oldValue: unknown): void;
  /** Brings the children in line with the contexts of the binding. */
  updateAggregation(name: string, reason?: string, details?: object): void;
  refreshAggregation(name: string, reason?: string): void;
}
