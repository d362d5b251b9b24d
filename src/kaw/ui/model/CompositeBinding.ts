/**
 * Binds one property to several values, its parts, which may come from different models. It reports
 * a change when a part does, and splits an input of the control into values for its parts.
 */
import Log from '../../base/Log.ts';
import deepEqual from '../../base/util/deepEqual.ts';
import { DataType } from '../base/DataType.ts';
import { declareClass } from '../base/declareClass.ts';
import type { EventHandler } from '../base/EventProvider.ts';
import { SyncPromise } from '../base/SyncPromise.ts';
import type { ContextDetails } from './Binding.ts';
import BindingMode from './BindingMode.ts';
import ChangeReason from './ChangeReason.ts';
import { CompositeType } from './CompositeType.ts';
import { Context } from './Context.ts';
import type { DataState } from './DataState.ts';
import type { MaybeContext, ModelData } from './Model.ts';
import { PropertyBinding } from './PropertyBinding.ts';
import type { SimpleType } from './SimpleType.ts';

export class CompositeBinding extends PropertyBinding {
  static {
    declareClass(this, 'kaw.ui.model.CompositeBinding');
  }

  declare oType: CompositeType | null | undefined;
  /** The parts, which live and die with this binding. */
  declare aBindings: PropertyBinding[];
  /** The values of the parts at the last update. */
  declare aValues: unknown[] | undefined;
  declare aOriginalValues: unknown[] | undefined;
  /** The parts exchange model values with the type, as they are or in their internal format. */
  declare bRawValues: boolean;
  declare bInternalValues: boolean;
  /** No update while the parts are written or moved one by one. */
  declare bPreventUpdate: boolean;
  /** A part has reported a change meanwhile. */
  declare _hasPartChanged: boolean;
  declare _hasPartStateChanged: boolean;
  declare bMultipleModels: boolean;
  /** Attached to the parts while somebody listens to this binding. */
  declare fnChangeHandler: EventHandler | undefined;
  declare fnDataStateChangeHandler: EventHandler | undefined;

  constructor(parts: PropertyBinding[], rawValues?: boolean, internalValues?: boolean) {
    super();
    this.aBindings = parts;
    this.aValues = undefined;
    this.aOriginalValues = undefined;
    this.bRawValues = !!rawValues;
    this.bInternalValues = !!internalValues;
    this.bPreventUpdate = false;
    this._hasPartChanged = false;
    this._hasPartStateChanged = false;

    for (const part of parts) {
      part._composite = this;
    }
    const models = parts.map((part) => part.getModel()).filter((model) => !!model);
    this.bMultipleModels = models.some((model) => model !== models[0]);
  }

  override initialize(): this {
    for (const part of this.aBindings) {
      part.initialize();
      if (this.fnChangeHandler && part._isReadOnce()) {
        part.detachChange(this.fnChangeHandler);
      }
    }
    this._keepValues();
    return super.initialize();
  }

  getBindings(): PropertyBinding[] {
    return this.aBindings;
  }

  override setType(type?: SimpleType | null, internalType?: string): void {
    if (type && !(type instanceof CompositeType)) {
      throw new Error('Only CompositeType can be used as type for composite bindings!');
    }
    super.setType(type, internalType);
    if (!type) {
      return;
    }

    for (const index of type.getPartsIgnoringMessages()) {
      const part = this.aBindings[index];
      if (part?.supportsIgnoreMessages() && part.getIgnoreMessages() === undefined) {
        part.setIgnoreMessages(true);
      }
    }

    this.bRawValues = type.getUseRawValues();
    this.bInternalValues = type.getUseInternalValues();

    const processPartTypes = () =>
      type.processPartTypes(this.aBindings.map((part) => part.getType()));
    processPartTypes();
    for (const index of type.getPartsListeningToTypeChanges()) {
      this.aBindings[index]?.registerTypeChanged(processPartTypes);
    }

    if (this.bRawValues && this.bInternalValues) {
      throw new Error(
        `${type} has both 'bUseRawValues' & 'bUseInternalValues' set to true. Only one of them is allowed to be true`,
      );
    }
  }

  /** Hands the context to the parts of its model, or to those that the details name. */
  override setContext(context?: MaybeContext, details?: ContextDetails): void {
    const isRelevant =
      details?.fnIsBindingRelevant ??
      ((index: number) => !context || this.aBindings[index].getModel() === context.getModel());
    let changed = false;
    let replaced = false;

    // one update for all parts, and none that mixes old and new contexts
    this._hasPartChanged = false;
    this._withoutUpdate(() => {
      this.aBindings.forEach((part, index) => {
        if (isRelevant(index)) {
          const before = part.getContext();
          changed ||= part.isRelative() && Context.hasChanged(before || null, context || null);
          replaced ||= changed && (before || null) !== (context || null);
          part.setContext(context);
        }
      });
    });

    if (!changed && !this._hasPartChanged) {
      return;
    }
    const hadMessages = !!this.oDataState?.getControlMessages().length;
    if (replaced) {
      this._removeValidationMessages();
    }
    if (this.bSuspended) {
      this._isChangeDue = true;
    } else {
      this.checkUpdate(this._hasPartChanged || (replaced && hadMessages));
    }
  }

  // values

  override getValue(): ModelData[] {
    return this.aBindings.map((part) => part.getValue());
  }

  override getOriginalValue(): unknown[] {
    return this.aBindings.map((part) => part.getOriginalValue());
  }

  override getRawValue(): unknown[] {
    return this.aBindings.map((part) => part.getRawValue());
  }

  override getInternalValue(): unknown[] {
    return this.aBindings.map((part) => part.getInternalValue());
  }

  /** The values of the parts as the type wants them; a promise where a part takes its time. */
  getCurrentValues(): ModelData {
    if (this.bRawValues) {
      return this.getRawValue();
    }
    if (this.bInternalValues) {
      return this.getInternalValue();
    }
    const values = this.aBindings.map((part) => part.getExternalValue());
    return values.some(SyncPromise.isThenable) ? SyncPromise.all(values).unwrap() : values;
  }

  /** What the parts will hold after the parsed values are written: absent ones stay as they are. */
  getValidateValues(parsedValues: unknown[]): ModelData {
    return parsedValues.some((value) => value === undefined)
      ? SyncPromise.resolve(this.getCurrentValues()).then((currentValues: unknown[]) =>
          parsedValues.map((value, index) => (value === undefined ? currentValues[index] : value)),
        )
      : parsedValues;
  }

  override getExternalValue(): unknown {
    if (this.sInternalType === 'raw' || this.sInternalType === 'internal') {
      return super.getExternalValue();
    }
    const values = this.getCurrentValues();
    return SyncPromise.isThenable(values)
      ? SyncPromise.resolve(values)
          .then((settled) => this._join(settled as unknown[]))
          .unwrap()
      : this._join(values);
  }

  /** One value for the control, made of those of the parts. */
  _join(values: unknown[]): ModelData {
    if (this.oType) {
      return this._toExternalValue(values);
    }
    if (this.fnFormatter) {
      return this.fnFormatter(...values);
    }
    return this._isListWanted() ? values : values.join(' ');
  }

  _isListWanted(): boolean {
    return !!this.sInternalType && !!DataType.getType(this.sInternalType)?.isArrayType();
  }

  // from the control to the parts

  setRawValue(values: unknown[]): void {
    this._writeParts(values, (part, value) => part._setRawValue(value));
    this._keepValues();
  }

  setInternalValue(values: unknown[]): void {
    this._writeParts(values, (part, value) => part._setInternalValue(value));
    this._keepValues();
  }

  override setValue(values: unknown[]): void {
    this.setRawValue(values);
  }

  override setExternalValue(value: ModelData): unknown {
    if (this.sInternalType === 'raw') {
      this.setRawValue(value);
      return undefined;
    }
    if (this.sInternalType === 'internal') {
      this.setInternalValue(value);
      return undefined;
    }
    if (this.fnFormatter) {
      Log.warning('Tried to use twoway binding, but a formatter function is used');
      return undefined;
    }

    const contexts = this.aBindings.map((part) => part.getContext());
    return this._parse(value)
      .then((values) => this._writeExternalValues(values, contexts))
      .then(() => {
        this._keepValues();
        this._setInvalidValue(undefined);
      })
      .unwrap();
  }

  /** For another entry than the one that is shown: the parts turn to it, as parsing may need their values. */
  override _setExternalValue(value: ModelData, context: Context): unknown {
    const parts = this.aBindings.filter(
      (part) => part.isRelative() && part.getModel() === context.getModel(),
    );
    const contexts = parts.map((part) => part.getContext());
    this._withoutUpdate(() => {
      for (const part of parts) {
        part.setContext(context);
      }
    });
    try {
      return this.setExternalValue(value);
    } finally {
      this._withoutUpdate(() => {
        parts.forEach((part, index) => {
          part.setContext(contexts[index]);
        });
      });
      this._keepValues();
    }
  }

  /** The values for the parts. The input is kept as invalid value when the type refuses it. */
  _parse(value: unknown): SyncPromise<unknown[]> {
    const { oType: type, sInternalType: internalType } = this;
    if (!type) {
      return SyncPromise.resolve(this._split(value)) as SyncPromise<ModelData[]>;
    }

    return SyncPromise.resolve(type.getParseWithValues() ? this.getCurrentValues() : undefined)
      .then((currentValues) =>
        type.parseValue(value, internalType!, currentValues, this.aBindings.map(isWritten)),
      )
      .then((values: unknown[]) =>
        SyncPromise.resolve(this.getValidateValues(values))
          .then((validateValues) => type.validateValue(validateValues))
          .then(() => values),
      )
      .catch((error) => {
        this._setInvalidValue(value);
        throw error;
      });
  }

  _split(value: unknown): unknown[] {
    if (Array.isArray(value) && this._isListWanted()) {
      return value;
    }
    return typeof value === 'string' ? value.split(' ') : [value];
  }

  /** A part that has moved on to another context is written below the one it had. */
  _writeExternalValues(values: unknown[], contexts: MaybeContext[]): unknown {
    const results: unknown[] = [];
    this._writeParts(values, (part, value, index) => {
      const context = part.getContext() === contexts[index] ? undefined : contexts[index];
      if (this.bRawValues) {
        part._setRawValue(value, context);
      } else if (this.bInternalValues) {
        part._setInternalValue(value, context);
      } else {
        results.push(part._setExternalValue(value, context));
      }
    });
    return results.some(SyncPromise.isThenable) ? SyncPromise.all(results) : undefined;
  }

  /** Absent values are skipped, and parts that only read. */
  _writeParts(
    values: unknown[],
    write: (part: PropertyBinding, value: unknown, index: number) => void,
  ) {
    this._withoutUpdate(() => {
      this.aBindings.forEach((part, index) => {
        if (values[index] !== undefined && isWritten(part)) {
          write(part, values[index], index);
        }
      });
    });
  }

  /** What the control has written, or reads next, is no change that it must hear of. */
  _keepValues(): void {
    this.aOriginalValues = this.getOriginalValue();
    this.aValues = this.getValue();
    this.oDataState?.setValue(this.aValues);
  }

  _withoutUpdate(action: () => void): void {
    this.bPreventUpdate = true;
    try {
      action();
    } finally {
      this._endPrevention();
    }
  }

  _endPrevention(): void {
    this.bPreventUpdate = false;
    if (this._hasPartStateChanged) {
      this._hasPartStateChanged = false;
      this.checkDataState();
    }
  }

  // changes of the parts

  /** From now on, changes of the parts wait for the release, and lead to one update then. */
  hold(): void {
    this._hasPartChanged = false;
    this.bPreventUpdate = true;
  }

  release(): void {
    this._endPrevention();
    if (this._hasPartChanged && !this.bIsBeingDestroyed) {
      this.checkUpdate(true);
    }
  }

  override checkUpdate(force?: boolean): void {
    if (this.bPreventUpdate || (this.bSuspended && !force)) {
      return;
    }
    if (this.bMultipleModels && this.aBindings.some((part) => part.getModel()?.bDestroyed)) {
      return;
    }

    const originalValues = this.getOriginalValue();
    const originalsChanged = force || !deepEqual(this.aOriginalValues, originalValues);
    if (originalsChanged) {
      this.aOriginalValues = originalValues;
      this.oDataState?.setOriginalValue(originalValues);
    }

    const values = this.getValue();
    const valuesChanged = force || !deepEqual(this.aValues, values);
    if (valuesChanged) {
      this.aValues = values;
      this.oDataState?.setValue(values);
      this._fireChange({ reason: ChangeReason.Change });
    }

    if (originalsChanged || valuesChanged) {
      this.checkDataState();
    }
  }

  override suspend(): void {
    super.suspend();
    for (const part of this.aBindings) {
      part.suspend();
    }
  }

  override resume(): void {
    for (const part of this.aBindings) {
      part.resume();
    }
    super.resume();
  }

  override attachChange(handler: EventHandler, listener?: object): this {
    if (!this.fnChangeHandler) {
      const onPartChange: EventHandler = (event) => {
        if (this.bSuspended) {
          return;
        }
        const part: PropertyBinding = event.getSource();
        if (part._isReadOnce()) {
          part.detachChange(onPartChange);
        }
        if (part !== this.aBindings[0] && this._hasRefusedNumber()) {
          return;
        }
        this._hasPartChanged = true;
        this.checkUpdate(true);
      };
      this.fnChangeHandler = onPartChange;
      this._forEachPart((part) => part.attachChange(onPartChange));
    }
    return this.attachEvent('change', handler, listener);
  }

  /** A refused amount stays to be corrected while its currency is picked, as does a date with its time zone. */
  _hasRefusedNumber(): boolean {
    return !!this.oType?._isForFirstPart() && this.oDataState?.getInvalidValue() !== undefined;
  }

  override detachChange(handler: EventHandler, listener?: object): this {
    this.detachEvent('change', handler, listener);
    const { fnChangeHandler } = this;
    if (fnChangeHandler && !this.hasListeners('change')) {
      this._forEachPart((part) => part.detachChange(fnChangeHandler));
      this.fnChangeHandler = undefined;
    }
    return this;
  }

  override attachDataStateChange(handler: EventHandler, listener?: object): this {
    this._listenToDataStates();
    return super.attachDataStateChange(handler, listener);
  }

  override detachDataStateChange(handler: EventHandler, listener?: object): this {
    super.detachDataStateChange(handler, listener);
    return this._stopListeningToDataStates();
  }

  override attachAggregatedDataStateChange(handler: EventHandler, listener?: object): this {
    this._listenToDataStates();
    return super.attachAggregatedDataStateChange(handler, listener);
  }

  override detachAggregatedDataStateChange(handler: EventHandler, listener?: object): this {
    super.detachAggregatedDataStateChange(handler, listener);
    return this._stopListeningToDataStates();
  }

  _listenToDataStates(): void {
    if (!this.fnDataStateChangeHandler) {
      const onPartDataStateChange: EventHandler = (event) => {
        const part: PropertyBinding = event.getSource();
        if (part.getBindingMode() === BindingMode.OneTime) {
          part.detachDataStateChange(onPartDataStateChange);
        }
        if (this.bPreventUpdate) {
          this._hasPartStateChanged = true;
        } else {
          this.checkDataState();
        }
        // it has been taken over; the next event tells of the next change
        part.getDataState()?.changed(false);
      };
      this.fnDataStateChangeHandler = onPartDataStateChange;
      this._forEachPart((part) => part.attachDataStateChange(onPartDataStateChange));
    }
  }

  _stopListeningToDataStates(): this {
    const { fnDataStateChangeHandler } = this;
    if (
      fnDataStateChangeHandler &&
      !this.hasListeners('DataStateChange') &&
      !this.hasListeners('AggregatedDataStateChange')
    ) {
      this._forEachPart((part) => part.detachDataStateChange(fnDataStateChangeHandler));
      this.fnDataStateChangeHandler = undefined;
    }
    return this;
  }

  _forEachPart(callback: (part: PropertyBinding) => void): void {
    this.aBindings.forEach(callback);
  }

  /** Parts have paths, this binding has none. */
  override checkDataState(): void {
    this._checkDataState();
  }

  /** Shows the messages of the parts as its own. */
  override _checkDataStateMessages(dataState: DataState): void {
    dataState.setModelMessages(
      this.aBindings.flatMap((part) => part.getDataState()?.getModelMessages() ?? []),
    );
  }

  override destroy(): void {
    if (this.bIsBeingDestroyed) {
      return;
    }
    super.destroy();
    for (const part of this.aBindings) {
      part.destroy();
    }
  }
}
export default CompositeBinding;

function isWritten(part: PropertyBinding): boolean {
  return part.getBindingMode() === BindingMode.TwoWay;
}
