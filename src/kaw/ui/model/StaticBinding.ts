/** Stands for a fixed value where other parts of a binding come from models. */

import { declareClass } from '../base/declareClass.ts';
import BindingMode from './BindingMode.ts';
import type { ModelData } from './Model.ts';
import { PropertyBinding } from './PropertyBinding.ts';

export class StaticBinding extends PropertyBinding {
  static {
    declareClass(this, 'kaw.ui.model.StaticBinding');
  }

  declare vValue: unknown;

  constructor(value: unknown) {
    super();
    this.vValue = value;
    this.sMode = BindingMode.OneTime;
  }

  override getPath(): undefined {
    return undefined;
  }

  override getModel(): undefined {
    return undefined;
  }

  override getContext(): undefined {
    return undefined;
  }

  /** It depends on no model, so no change of models ends it. */
  override updateRequired(): boolean {
    return true;
  }

  override getValue(): ModelData {
    return this.vValue;
  }

  /** The value stays as it is. */
  override setValue(): void {}
}
export default StaticBinding;
