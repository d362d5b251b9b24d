/**
 * The model of a card's data. It fires one "change" after all changes of a turn, also where the new
 * data equals the old: those who wait for an answer learn that it has come.
 */
import { declareClass } from '../../base/declareClass.ts';
import type { PropertyBinding } from '../../model/PropertyBinding.ts';
import { FormDataModel } from './FormDataModel.ts';

export class ObservableModel extends FormDataModel {
  static {
    declareClass(this, 'kaw.ui.integration.model.ObservableModel');
  }

  /** Notices what has been changed in place. */
  declare _rootBinding: PropertyBinding | undefined;
  declare _changeTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(data?: object | string | null) {
    super(data);
    this._rootBinding = this.bindProperty('/', this.getContext('/'));
    this._rootBinding.attachChange(() => this._reportChange());
  }

  override destroy(): void {
    this._rootBinding?.destroy();
    this._rootBinding = undefined;
    clearTimeout(this._changeTimer);
    super.destroy();
  }

  override _reportChange(): void {
    clearTimeout(this._changeTimer);
    this._changeTimer = setTimeout(() => {
      this._changeTimer = undefined;
      this.fireEvent('change');
    }, 0);
  }

  /** Whether bindings have data already of which no "change" has told. */
  isChangeDue(): boolean {
    return this._changeTimer !== undefined;
  }
}

export default ObservableModel;
