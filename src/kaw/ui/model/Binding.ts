/**
 * Connects something of a managed object to a path of a model. The path is absolute, or relative to
 * a context that may change.
 */
import changeRound from '../base/changeRound.ts';
import { declareClass } from '../base/declareClass.ts';
import { type EventHandler, EventProvider } from '../base/EventProvider.ts';
import ChangeReason from './ChangeReason.ts';
import type { CompositeBinding } from './CompositeBinding.ts';
import { Context } from './Context.ts';
import { DataState } from './DataState.ts';
import type { Model } from './Model.ts';

// biome-ignore lint/suspicious/noExplicitAny: each kind of binding has parameters of its own
export type BindingParameters = Record<string, any>;

export interface ContextDetails {
  detailedReason?: string;
  /** Composite bindings only: whether the part at the index belongs to the context's model. */
  fnIsBindingRelevant?: (index: number) => boolean;
}

export interface ChangeParameters {
  reason: ChangeReason;
  detailedReason?: string;
}

interface DueReport {
  binding: Binding;
  report: () => void;
}

/** What is to be reported after the current task. */
let dueReports: DueReport[] = [];

export abstract class Binding extends EventProvider {
  static {
    declareClass(this, 'kaw.ui.model.Binding', { metadata: { abstract: true } });
  }

  declare oModel: Model | undefined;
  declare sPath: string;
  declare bRelative: boolean;
  declare oContext: Context | null | undefined;
  declare mParameters: BindingParameters | undefined;
  /** A suspended binding does not update. */
  declare bSuspended: boolean;
  /** A change that came while the binding was suspended is reported when it resumes. */
  declare _isChangeDue: boolean;
  declare oDataState: DataState | null;
  declare bIsBeingDestroyed: boolean;
  /** "AggregatedDataStateChange" is scheduled and has not fired yet. */
  declare bFiredAsync: boolean;
  declare _bIgnoreMessages: boolean | undefined;
  /** That of which this one is a part. */
  declare _composite: CompositeBinding | undefined;

  constructor(model?: Model, path = '', context?: Context | null, parameters?: BindingParameters) {
    super();
    this.oModel = model;
    this.sPath = path;
    this.bRelative = !path.startsWith('/');
    this.oContext = context;
    this.mParameters = parameters;
    this.bSuspended = false;
    this._isChangeDue = false;
    this.oDataState = null;
    this.bIsBeingDestroyed = false;
    this.bFiredAsync = false;
    this._composite = undefined;
  }

  /** First evaluation, once the creator has attached its handlers. */
  initialize(): this {
    this._isChangeDue = this.bSuspended;
    return this;
  }

  /** Reports a change if there is one, or in any case when forced. */
  checkUpdate(_force?: boolean): void {}

  /** Asks for the data again. */
  refresh(force?: boolean): void {
    this.checkUpdate(force);
  }

  /** Reads anew what depends on the context, before its change is reported. */
  _readContext(): void {}

  getModel(): Model | undefined {
    return this.oModel;
  }

  getPath(): string | undefined {
    return this.sPath;
  }

  getContext(): Context | null | undefined {
    return this.oContext;
  }

  setContext(context?: Context | null, details?: ContextDetails): void {
    if (!Context.hasChanged(this.oContext || null, context || null)) {
      return;
    }
    if (!this._dependsOnContext()) {
      this.oContext = context;
      return;
    }

    this._removeValidationMessages();
    this.oContext = context;
    this.oDataState?.reset();
    this._readContext();
    this.checkDataState();
    this._reportChange({
      reason: ChangeReason.Context,
      ...(details?.detailedReason && { detailedReason: details.detailedReason }),
    });
  }

  /** Whether another context is a change; where an absolute path says everything it is none. */
  _dependsOnContext(): boolean {
    return true;
  }

  isRelative(): boolean {
    return this.bRelative;
  }

  /** The absolute path; undefined while a relative binding has no context. */
  getResolvedPath(): string | undefined {
    return this.oModel ? this.oModel.resolve(this.sPath, this.oContext) : this.sPath;
  }

  isResolved(): boolean {
    return this.getResolvedPath() !== undefined;
  }

  /** Whether the binding belongs to the model and so survives when an object gets that model. */
  updateRequired(model?: Model | null): boolean {
    return !!model && this.oModel === model;
  }

  suspend(): void {
    this.bSuspended = true;
  }

  resume(): void {
    const force = this._isChangeDue;
    this.bSuspended = false;
    this._isChangeDue = false;
    this.checkUpdate(force);
  }

  isSuspended(): boolean {
    return this.bSuspended;
  }

  // events

  /** The model keeps a binding up to date while somebody listens to its changes. */
  attachChange(handler: EventHandler, listener?: object): this {
    if (!this.hasListeners('change')) {
      this.oModel?.addBinding(this);
    }
    return this.attachEvent('change', handler, listener);
  }

  detachChange(handler: EventHandler, listener?: object): this {
    const listened = this.hasListeners('change');
    this.detachEvent('change', handler, listener);
    if (listened && !this.hasListeners('change')) {
      this.oModel?.removeBinding(this);
    }
    return this;
  }

  _fireChange(parameters: ChangeParameters): void {
    this.fireEvent('change', parameters);
  }

  /** Fires "change" now, or once the binding resumes. */
  _reportChange(parameters: ChangeParameters): void {
    if (this.bSuspended) {
      this._isChangeDue = true;
    } else {
      this._fireChange(parameters);
    }
  }

  attachRefresh(handler: EventHandler, listener?: object): this {
    return this.attachEvent('refresh', handler, listener);
  }

  detachRefresh(handler: EventHandler, listener?: object): this {
    return this.detachEvent('refresh', handler, listener);
  }

  _fireRefresh(parameters: { reason: ChangeReason }): void {
    this.fireEvent('refresh', parameters);
  }

  attachDataRequested(handler: EventHandler, listener?: object): this {
    return this.attachEvent('dataRequested', handler, listener);
  }

  detachDataRequested(handler: EventHandler, listener?: object): this {
    return this.detachEvent('dataRequested', handler, listener);
  }

  fireDataRequested(parameters?: object): void {
    this.fireEvent('dataRequested', parameters);
  }

  attachDataReceived(handler: EventHandler, listener?: object): this {
    return this.attachEvent('dataReceived', handler, listener);
  }

  detachDataReceived(handler: EventHandler, listener?: object): this {
    return this.detachEvent('dataReceived', handler, listener);
  }

  fireDataReceived(parameters?: object): void {
    this.fireEvent('dataReceived', parameters);
  }

  attachDataStateChange(handler: EventHandler, listener?: object): this {
    return this.attachEvent('DataStateChange', handler, listener);
  }

  detachDataStateChange(handler: EventHandler, listener?: object): this {
    return this.detachEvent('DataStateChange', handler, listener);
  }

  /** Fires once after a burst of changes, with the state of that moment. */
  attachAggregatedDataStateChange(handler: EventHandler, listener?: object): this {
    return this.attachEvent('AggregatedDataStateChange', handler, listener);
  }

  detachAggregatedDataStateChange(handler: EventHandler, listener?: object): this {
    return this.detachEvent('AggregatedDataStateChange', handler, listener);
  }

  /** Attaches handlers by the name of their event. */
  attachEvents(events?: Record<string, EventHandler>): this {
    if (!events) {
      return this;
    }
    for (const [name, handler] of Object.entries(events)) {
      if (name === 'change') {
        this.attachChange(handler);
      } else {
        this.attachEvent(name, handler);
      }
    }
    return this;
  }

  detachEvents(events?: Record<string, EventHandler>): this {
    for (const [name, handler] of Object.entries(events ?? {})) {
      if (name === 'change') {
        this.detachChange(handler);
      } else {
        this.detachEvent(name, handler);
      }
    }
    return this;
  }

  // data state

  /** Null once the binding is destroyed. */
  getDataState(): DataState | null {
    if (!this.oDataState && !this.bIsBeingDestroyed) {
      this.oDataState = new DataState();
      this._fillDataState(this.oDataState);
    }
    return this.oDataState;
  }

  /** Gives a new data state what the binding knows already. */
  _fillDataState(dataState: DataState): void {
    if (!this._bIgnoreMessages) {
      this._checkDataStateMessages(dataState, this.getResolvedPath());
    }
  }

  /** Reports the data state if it has changed; with a map of paths, only if it holds this one. */
  checkDataState(changedPaths?: Record<string, unknown>): void {
    this._checkDataState(this.getResolvedPath(), changedPaths);
  }

  _checkDataState(path?: string, changedPaths?: Record<string, unknown>): void {
    const concerned = !changedPaths || (path !== undefined && path in changedPaths);
    const dataState = concerned && this._isDataStateNeeded() && this.getDataState();
    if (!dataState) {
      return;
    }

    if (!this.getIgnoreMessages()) {
      this._checkDataStateMessages(dataState, path);
    }
    if (dataState.changed()) {
      this._reportDataState(dataState);
    }
  }

  /** Most bindings live without a data state: nobody asks for it. */
  _isDataStateNeeded(): boolean {
    return (
      !!this.oDataState ||
      this.hasListeners('DataStateChange') ||
      this.hasListeners('AggregatedDataStateChange')
    );
  }

  _reportDataState(dataState: DataState): void {
    if (this.hasListeners('DataStateChange')) {
      this.fireEvent('DataStateChange', { dataState });
    }

    if (this.bIsBeingDestroyed) {
      this._fireAggregatedDataStateChange(dataState);
    } else if (this.hasListeners('AggregatedDataStateChange') && !this.bFiredAsync) {
      this.bFiredAsync = true;
      reportSoon(this, () => {
        if (this.bFiredAsync) {
          this._fireAggregatedDataStateChange(dataState);
        }
      });
    }
  }

  /** For those who can't wait until the current task has ended. */
  _reportDataStateNow(): void {
    if (this.bFiredAsync && this.oDataState) {
      this._fireAggregatedDataStateChange(this.oDataState);
    }
  }

  _fireAggregatedDataStateChange(dataState: DataState): void {
    this.bFiredAsync = false;
    this.fireEvent('AggregatedDataStateChange', { dataState });
    dataState.changed(false);
  }

  /** Brings the messages of the model into the data state. */
  _checkDataStateMessages(dataState: DataState, path?: string): void {
    dataState.setModelMessages(path ? this.oModel?.getMessagesByPath(path) : undefined);
  }

  /** Undefined while nobody has decided. */
  getIgnoreMessages(): boolean | undefined {
    return this._bIgnoreMessages;
  }

  setIgnoreMessages(ignoreMessages: boolean): void {
    this._bIgnoreMessages = ignoreMessages;
  }

  supportsIgnoreMessages(): boolean {
    return true;
  }

  /** The messages about an input end with the value that it was meant for. */
  _removeValidationMessages(): void {
    const messages = this.oDataState?.getControlMessages();
    if (messages?.length) {
      kaw.ui.require('kaw/ui/core/Messaging')?.removeMessages(messages, true);
    }
  }

  override destroy(): void {
    if (this.bIsBeingDestroyed) {
      return;
    }
    this.bIsBeingDestroyed = true;

    if (this.hasListeners('change')) {
      this.oModel?.removeBinding(this);
    }
    const dataState = this.oDataState;
    if (dataState) {
      this._removeValidationMessages();
      dataState.setModelMessages();
      if (dataState.changed()) {
        this.fireEvent('DataStateChange', { dataState });
        this._fireAggregatedDataStateChange(dataState);
      }
      this.oDataState = null;
    }
    super.destroy();
  }
}
export default Binding;

/** One timer is for all: where a list is sorted, thousands of bindings have something to report. */
function reportSoon(binding: Binding, report: () => void): void {
  dueReports.push({ binding, report });
  if (dueReports.length === 1) {
    setTimeout(() => {
      const reports = dueReports;
      dueReports = [];
      changeRound.run(() => {
        for (const due of reports) {
          changeRound.attempt(due.binding, due.report);
        }
      });
    });
  }
}
