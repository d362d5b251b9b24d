/**
 * Binds one value. The type and the formatter of the binding convert it for the control; the type
 * also leads back to the model.
 */
import Log from '../../base/Log.ts';
import { declareClass } from '../base/declareClass.ts';
import { SyncPromise } from '../base/SyncPromise.ts';
import { Binding, type BindingParameters } from './Binding.ts';
import BindingMode from './BindingMode.ts';
import type { Context } from './Context.ts';
import type { DataState } from './DataState.ts';
import type { Model, ModelData } from './Model.ts';
import type { SimpleType } from './SimpleType.ts';

// biome-ignore lint/suspicious/noExplicitAny: a function of the application, which knows what the parts hold
export type Formatter = (...values: any[]) => any;

export abstract class PropertyBinding extends Binding {
  static {
    declareClass(this, 'kaw.ui.model.PropertyBinding', { metadata: { abstract: true } });
  }

  declare oType: SimpleType | null | undefined;
  /**
   * Data type of the control's property; the markers "raw" and "internal" exchange the model value
   * as it is, or in the internal format of the type.
   */
  declare sInternalType: string | undefined;
  declare fnFormatter: Formatter | null | undefined;
  declare sMode: BindingMode;
  /** Whether the user is in the field that shows the value. Fields say so. */
  declare isTypedInto: (() => boolean) | undefined;
  /** Hook: the user begins to type over the value in view, or has done with it. */
  _followTyping?(isTyping: boolean): void;
  /** The value names an entry. */
  declare _isForKey: boolean | undefined;
  declare _typeChanged: (() => void) | undefined;

  constructor(
    model?: Model,
    path?: string,
    context?: Context | null,
    parameters?: BindingParameters,
  ) {
    super(model, path, context, parameters);
    this.sMode = model?.getDefaultBindingMode() ?? BindingMode.TwoWay;
  }

  abstract getValue(): ModelData;

  /** Writes the value into the model, below another context than the present one if it is given. */
  abstract setValue(value: unknown, context?: Context | null): void;

  /** The value without any conversion by the model. */
  getOriginalValue(): unknown {
    return this.getValue();
  }

  setType(given?: SimpleType | null, internalType?: string): void {
    const type = this._isForKey && given?.forKeys ? given.forKeys() : given;
    const changed = this.oType !== type;
    this.oType = type;
    this.sInternalType = internalType;
    if (changed) {
      this._typeChanged?.();
    }
  }

  getType(): SimpleType | null | undefined {
    return this.oType;
  }

  registerTypeChanged(callback: () => void): void {
    this._typeChanged = callback;
  }

  /** Whether the type checks what is written to the model. */
  hasValidation(): boolean {
    return !!this.oType;
  }

  setFormatter(formatter?: Formatter | null): void {
    this.fnFormatter = formatter;
  }

  getFormatter(): Formatter | null | undefined {
    return this.fnFormatter;
  }

  getBindingMode(): BindingMode {
    return this.sMode;
  }

  setBindingMode(mode: BindingMode): void {
    this.sMode = mode;
  }

  /** A one-time binding is done with its model as soon as there is a value. */
  _isReadOnce(): boolean {
    return this.sMode === BindingMode.OneTime && (this.getValue() ?? undefined) !== undefined;
  }

  /** The value for the control, or a promise for it where the type takes its time. */
  getExternalValue(): unknown {
    switch (this.sInternalType) {
      case 'raw':
        return this.getRawValue();
      case 'internal':
        return this.getInternalValue();
      default:
        return this._toExternalValue(this.getValue());
    }
  }

  _toExternalValue(value: unknown): unknown {
    const format = (formatted: unknown) =>
      this.fnFormatter ? this.fnFormatter(formatted) : formatted;
    const typed = this.oType ? this.oType.formatValue(value, this.sInternalType!) : value;

    return this.fnFormatter && SyncPromise.isThenable(typed)
      ? SyncPromise.resolve(typed).then(format).unwrap()
      : format(typed);
  }

  /** Null where there is none: only what is yet to come is undefined. */
  getRawValue(): unknown {
    return this.getValue() ?? null;
  }

  /** The value in the internal format of the type: the date behind a text, for instance. */
  getInternalValue(): unknown {
    const value = this.getValue();
    return this.oType ? this.oType.getModelFormat().parse(value) : value;
  }

  /**
   * Takes a value of the control: parses and checks it and writes it into the model, at once or,
   * where the type takes its time, when the promise that it answers is settled. Raises the type's
   * errors, and keeps the input as invalid value then.
   */
  setExternalValue(value: unknown): unknown {
    switch (this.sInternalType) {
      case 'raw':
        return this._setRawValue(value);
      case 'internal':
        return this._setInternalValue(value);
      default:
        return this._setExternalValue(value);
    }
  }

  _setRawValue(value: unknown, context?: Context | null): void {
    this.setValue(value, context);
  }

  _setInternalValue(value: unknown, context?: Context | null): void {
    this.setValue(this.oType ? this.oType.getModelFormat().format(value) : value, context);
  }

  _setExternalValue(value: unknown, context?: Context | null): unknown {
    if (this.fnFormatter) {
      Log.warning('Tried to use twoway binding, but a formatter function is used');
      return undefined;
    }

    const { oType: type, sInternalType: internalType } = this;
    const target = context ?? this.oContext;
    if (!type) {
      this.setValue(value, target);
      return undefined;
    }
    return SyncPromise.resolve()
      .then(() => type.parseValue(value, internalType!))
      .then((parsed) => SyncPromise.resolve(type.validateValue(parsed)).then(() => parsed))
      .then(
        (parsed) => {
          // the model keeps its own way to write a key
          if (target !== this.oContext || !type.isSameKey?.(parsed, this.getValue())) {
            this.setValue(parsed, target);
          }
          this._setInvalidValue(undefined);
        },
        (error) => {
          this._setInvalidValue(value);
          throw error;
        },
      )
      .unwrap();
  }

  _setInvalidValue(value: unknown): void {
    this.getDataState()?.setInvalidValue(value);
    this.checkDataState();
  }

  override _fillDataState(dataState: DataState): void {
    dataState.setValue(this.getValue());
    dataState.setOriginalValue(this.getOriginalValue());
    dataState.changed(false);
    super._fillDataState(dataState);
  }
}
export default PropertyBinding;
