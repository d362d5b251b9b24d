/** Binds a managed object to an entry of a model: what lies below it becomes relative to the entry. */
import { declareClass } from '../base/declareClass.ts';
import { Binding, type BindingParameters } from './Binding.ts';
import type { Context } from './Context.ts';
import type { MaybeContext, Model } from './Model.ts';

export class ContextBinding extends Binding {
  static {
    declareClass(this, 'kaw.ui.model.ContextBinding', { metadata: { abstract: true } });
  }

  declare oElementContext: Context | null;

  constructor(model: Model, path: string, context?: MaybeContext, parameters?: BindingParameters) {
    super(model, path, context, parameters);
    this.oElementContext = null;
  }

  /** The context of the entry; null while there is none. */
  getBoundContext(): Context | null {
    return this.oElementContext;
  }

  /**
   * The user types before the entry is there. A model that can keep the text until then leads to the place of the
   * entry. The context is the one from which the binding starts.
   */
  _expectEntry(_context?: MaybeContext): void {}
}
export default ContextBinding;
