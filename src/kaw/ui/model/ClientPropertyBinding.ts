import { declareClass } from '../base/declareClass.ts';
import type { BindingParameters } from './Binding.ts';
import ChangeReason from './ChangeReason.ts';
import { DataSnapshot } from './DataSnapshot.ts';
import type { MaybeContext, Model, ModelData } from './Model.ts';
import { PropertyBinding } from './PropertyBinding.ts';

/** Binds one value of a model that has its data at hand; also a whole list or record, whose changes it notices too. */
export class ClientPropertyBinding extends PropertyBinding {
  static {
    declareClass(this, 'kaw.ui.model.ClientPropertyBinding');
  }

  declare oModel: Model;
  /** The value that was reported last. */
  declare oValue: unknown;
  /** What it looked like then, when it is more than a plain value. */
  declare _snapshot: DataSnapshot | undefined;

  constructor(model: Model, path: string, context?: MaybeContext, parameters?: BindingParameters) {
    super(model, path, context, parameters);
    this._readContext();
  }

  override getValue(): ModelData {
    return this.oValue;
  }

  override setValue(value: unknown, context: MaybeContext = this.oContext): void {
    if (this.bSuspended || (context === this.oContext && !this._hasChanged(value))) {
      return;
    }
    if (!this._writeValue(value, context)) {
      return;
    }

    if (context === this.oContext) {
      this._keepValue(value);
    }
    this.oModel.firePropertyChange({
      reason: ChangeReason.Binding,
      path: this.sPath,
      context,
      value,
    });
  }

  override _dependsOnContext(): boolean {
    return this.isRelative();
  }

  override checkUpdate(force?: boolean): void {
    if (this.bSuspended && !force) {
      return;
    }
    const value = this._readValue();
    if (force || this._hasChanged(value)) {
      this._keepValue(value);
      this.checkDataState();
      this._fireChange({ reason: ChangeReason.Change });
    }
  }

  override _readContext(): void {
    this._keepValue(this._readValue());
  }

  /** Answers whether the model has taken it. */
  _writeValue(value: unknown, context: MaybeContext): boolean {
    return this.oModel.setProperty(this.sPath, value, context, true);
  }

  _readValue(): unknown {
    return this.oModel.getProperty(this.sPath, this.oContext);
  }

  _hasChanged(value: unknown): boolean {
    return this._snapshot ? !this._snapshot.isUpToDate(value) : !Object.is(value, this.oValue);
  }

  _keepValue(value: unknown): void {
    this.oValue = value;
    this._snapshot =
      value !== null && typeof value === 'object' ? new DataSnapshot(value) : undefined;
    this.oDataState?.setValue(value);
    this.oDataState?.setOriginalValue(value);
  }
}
export default ClientPropertyBinding;
