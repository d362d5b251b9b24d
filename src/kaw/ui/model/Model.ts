/**
 * The base of all models. A model holds data, hands out bindings and contexts, and keeps the
 * bindings up to date that somebody listens to.
 */
import changeRound from '../base/changeRound.ts';
import { declareClass } from '../base/declareClass.ts';
import type { EventHandler } from '../base/EventProvider.ts';
import creation from '../base/managed/creation.ts';
import audiences from '../core/message/audiences.ts';
import type { Message } from '../core/message/Message.ts';
import { MessageProcessor, type MessagesByTarget } from '../core/message/MessageProcessor.ts';
import type { Binding, BindingParameters } from './Binding.ts';
import BindingMode from './BindingMode.ts';
import type { CompositeBinding } from './CompositeBinding.ts';
import { Context } from './Context.ts';
import type { ContextBinding } from './ContextBinding.ts';
import type { Filter } from './Filter.ts';
import type { ListBinding } from './ListBinding.ts';
import type { PropertyBinding } from './PropertyBinding.ts';
import type { Sorter } from './Sorter.ts';
import type { TreeBinding } from './TreeBinding.ts';

/** What a model holds at some path: anything that applications and services put there. */
// biome-ignore lint/suspicious/noExplicitAny: applications and services put anything there
export type ModelData = any;
export type MaybeContext = Context | null | undefined;
export type Filters = Filter | Filter[] | null | undefined;
export type Sorters = Sorter | Sorter[] | null | undefined;

const DEFAULT_SIZE_LIMIT = 1000;

export class Model extends MessageProcessor {
  static {
    declareClass(this, 'kaw.ui.model.Model', { metadata: { abstract: true } });
  }

  declare oData: ModelData;
  declare aBindings: Binding[];
  /** Bindings that go from the list at the next opportunity, all at once. */
  declare oBindingsToRemove: Set<Binding>;
  declare sRemoveTimer: ReturnType<typeof setTimeout> | undefined;
  /** One context for each path. */
  declare mContexts: Record<string, Context>;
  /** Number of entries that list and tree bindings hand out when nobody asks for a length. */
  declare iSizeLimit: number;
  declare sUpdateTimer: ReturnType<typeof setTimeout> | undefined;
  /** Collected for the pending update; undefined while none is pending. */
  declare bForceUpdate: boolean | undefined;
  declare bDestroyed: boolean;

  declare mSupportedBindingModes: Partial<Record<BindingMode, boolean>>;
  declare sDefaultBindingMode: BindingMode;
  declare mUnsupportedFilterOperators: Record<string, boolean>;

  constructor() {
    super();
    this.oData = {};
    this.aBindings = [];
    this.oBindingsToRemove = new Set();
    this.mContexts = {};
    this.iSizeLimit = DEFAULT_SIZE_LIMIT;
    this.bDestroyed = false;
    this.mSupportedBindingModes = { OneWay: true, TwoWay: true, OneTime: true };
    this.sDefaultBindingMode = BindingMode.TwoWay;
    this.mUnsupportedFilterOperators = {};
    audiences.assign(this, creation.ownerId);
  }

  // what concrete models supply, as far as they support it

  getProperty(_path?: string, _context?: MaybeContext): ModelData {
    return this._refuse('getProperty');
  }

  /** True when the path refers to an entry of the data, which then has the value. */
  setProperty(
    _path: string,
    _value: unknown,
    _context?: MaybeContext,
    _asyncUpdate?: boolean,
  ): boolean {
    return this._refuse('setProperty');
  }

  getObject(path?: string, context?: MaybeContext, _parameters?: BindingParameters): ModelData {
    return this.getProperty(path, context);
  }

  bindProperty(
    _path: string,
    _context?: MaybeContext,
    _parameters?: BindingParameters,
  ): PropertyBinding {
    return this._refuse('bindProperty');
  }

  bindList(
    _path: string,
    _context?: MaybeContext,
    _sorters?: Sorters,
    _filters?: Filters,
    _parameters?: BindingParameters,
  ): ListBinding {
    return this._refuse('bindList');
  }

  bindTree(
    _path: string,
    _context?: MaybeContext,
    _filters?: Filters,
    _parameters?: BindingParameters,
    _sorters?: Sorters,
  ): TreeBinding {
    return this._refuse('bindTree');
  }

  bindContext(
    _path: string,
    _context?: MaybeContext,
    _parameters?: BindingParameters,
  ): ContextBinding {
    return this._refuse('bindContext');
  }

  /** Called when language or formats have changed. */
  _handleLocalizationChange?(): void;

  // paths and contexts

  /** The absolute path, or undefined for a relative path without a context. */
  resolve(path?: string, context?: MaybeContext): string | undefined {
    if (path?.startsWith('/')) {
      return path;
    }
    return context ? context.getPath(path) : undefined;
  }

  getContext(path: string): Context {
    if (!path.startsWith('/')) {
      throw new Error(`Model.getContext: the path "${path}" must start with "/"`);
    }
    return (this.mContexts[path] ??= new Context(this, path));
  }

  setSizeLimit(sizeLimit: number): void {
    this.iSizeLimit = sizeLimit;
  }

  getDefaultBindingMode(): BindingMode {
    return this.sDefaultBindingMode;
  }

  setDefaultBindingMode(mode: BindingMode): this {
    if (!this.isBindingModeSupported(mode)) {
      throw new Error(`Binding mode ${mode} is not supported by ${this}.`);
    }
    this.sDefaultBindingMode = mode;
    return this;
  }

  isBindingModeSupported(mode: BindingMode): boolean {
    return mode in this.mSupportedBindingModes;
  }

  /** Raises an error for filters that the model cannot evaluate. */
  checkFilter(filters: Filters): void {
    for (const filter of [filters ?? []].flat()) {
      const operator = filter.getOperator();
      if (operator && this.mUnsupportedFilterOperators[operator]) {
        throw new Error(
          `Filter instances contain an unsupported FilterOperator: "${operator}" (${this})`,
        );
      }
      this.checkFilter(filter.getFilters());
      this.checkFilter(filter.getCondition());
    }
  }

  // bindings

  /** The bindings that the model keeps up to date. */
  getBindings(): Binding[] {
    this._removePendingBindings();
    return this.aBindings;
  }

  addBinding(binding: Binding): void {
    const { oBindingsToRemove } = this;
    if (!oBindingsToRemove.size || !oBindingsToRemove.delete(binding)) {
      this.aBindings.push(binding);
    }
  }

  /** Whole lists of bindings go at once, so they leave together. */
  removeBinding(binding: Binding): void {
    this.oBindingsToRemove.add(binding);
    this.sRemoveTimer ??= setTimeout(() => this._removePendingBindings());
  }

  _removePendingBindings(): void {
    clearTimeout(this.sRemoveTimer);
    this.sRemoveTimer = undefined;
    if (this.oBindingsToRemove.size) {
      this.aBindings = this.aBindings.filter((binding) => !this.oBindingsToRemove.has(binding));
      this.oBindingsToRemove.clear();
    }
  }

  /**
   * Has all bindings look for changes. Any number of asynchronous requests lead to one update; a
   * synchronous one takes its place.
   */
  checkUpdate(force?: boolean, asynchronous?: boolean): void {
    const forceUpdate = !!(this.bForceUpdate || force);
    if (asynchronous) {
      this.bForceUpdate = forceUpdate;
      this.sUpdateTimer ??= setTimeout(() => this.checkUpdate(this.bForceUpdate));
      return;
    }

    clearTimeout(this.sUpdateTimer);
    this.sUpdateTimer = undefined;
    this.bForceUpdate = undefined;
    this._updateEach((binding) => binding.checkUpdate(forceUpdate));
  }

  /** Of thousands of bindings a change mostly concerns one: the others are best not called at all. */
  _updateEach(
    update: (binding: Binding) => void,
    isConcerned?: (binding: Binding) => boolean,
  ): void {
    changeRound.run(() => this._checkBindings(update, isConcerned));
  }

  /** A composite binding updates once, after the last of its parts, however many have changed. */
  _checkBindings(
    update: (binding: Binding) => void,
    isConcerned: (binding: Binding) => boolean = () => true,
  ): void {
    let composite: CompositeBinding | undefined;

    const turnTo = (next: CompositeBinding | undefined) => {
      const previous = composite;
      composite = next;
      if (previous && previous !== next) {
        changeRound.attempt(this, () => previous.release());
      }
      if (next && previous !== next) {
        next.hold();
      }
    };
    for (const binding of this.getBindings().slice()) {
      if (!isConcerned(binding)) {
        continue;
      }
      turnTo(binding._composite);
      // an earlier one may have removed it, as lists do with the bindings of their rows
      if (!binding.bIsBeingDestroyed) {
        changeRound.attempt(this, () => update(binding));
      }
    }
    turnTo(undefined);
  }

  /** The same as `checkUpdate`, for callers that have changed the data in place. */
  updateBindings(force?: boolean): void {
    this.checkUpdate(force);
  }

  /** Has all bindings read their data again, and what is bound follow in any case. */
  refresh(_force?: boolean): void {
    this.checkUpdate(true);
  }

  // messages

  override setMessages(messages: MessagesByTarget): void {
    super.setMessages(messages);
    for (const binding of this.getBindings().slice()) {
      binding.checkDataState();
    }
  }

  getMessages(context: Context): Message[] {
    return this.getMessagesByPath(context.getPath());
  }

  /** The messages whose target is the path, or with `prefixMatch` begins with it. */
  getMessagesByPath(path: string, prefixMatch?: boolean): Message[] {
    if (!prefixMatch) {
      return this.mMessages?.[path] ?? [];
    }
    const messages = Object.entries(this.mMessages ?? {})
      .filter(([target]) => target.startsWith(path))
      .flatMap(([, list]) => list);
    return [...new Set(messages)];
  }

  // events

  attachRequestSent(handler: EventHandler, listener?: object): this {
    return this.attachEvent('requestSent', handler, listener);
  }

  detachRequestSent(handler: EventHandler, listener?: object): this {
    return this.detachEvent('requestSent', handler, listener);
  }

  fireRequestSent(parameters?: object): this {
    this.fireEvent('requestSent', parameters);
    return this;
  }

  /** Fires once for each request, after success and after failure. */
  attachRequestCompleted(handler: EventHandler, listener?: object): this {
    return this.attachEvent('requestCompleted', handler, listener);
  }

  detachRequestCompleted(handler: EventHandler, listener?: object): this {
    return this.detachEvent('requestCompleted', handler, listener);
  }

  fireRequestCompleted(parameters?: object): this {
    this.fireEvent('requestCompleted', parameters);
    return this;
  }

  attachRequestFailed(handler: EventHandler, listener?: object): this {
    return this.attachEvent('requestFailed', handler, listener);
  }

  detachRequestFailed(handler: EventHandler, listener?: object): this {
    return this.detachEvent('requestFailed', handler, listener);
  }

  fireRequestFailed(parameters?: object): this {
    this.fireEvent('requestFailed', parameters);
    return this;
  }

  /** Fires for each value that a binding writes into the model. */
  attachPropertyChange(handler: EventHandler, listener?: object): this {
    return this.attachEvent('propertyChange', handler, listener);
  }

  detachPropertyChange(handler: EventHandler, listener?: object): this {
    return this.detachEvent('propertyChange', handler, listener);
  }

  firePropertyChange(parameters?: object): this {
    this.fireEvent('propertyChange', parameters);
    return this;
  }

  override destroy(): void {
    super.destroy();
    clearTimeout(this.sRemoveTimer);
    clearTimeout(this.sUpdateTimer);
    this.sRemoveTimer = undefined;
    this.sUpdateTimer = undefined;
    this.bForceUpdate = undefined;
    this.oBindingsToRemove.clear();
    this.oData = {};
    this.aBindings = [];
    this.mContexts = {};
    this.bDestroyed = true;
  }

  _refuse(operation: string): never {
    throw new Error(`${this} does not support "${operation}"`);
  }
}
export default Model;
