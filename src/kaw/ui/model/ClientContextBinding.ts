import { declareClass } from '../base/declareClass.ts';
import ChangeReason from './ChangeReason.ts';
import { ContextBinding } from './ContextBinding.ts';

/** Knows the context of its entry as soon as it is initialised. */
export class ClientContextBinding extends ContextBinding {
  static {
    declareClass(this, 'kaw.ui.model.ClientContextBinding');
  }

  override initialize(): this {
    this._readContext();
    this._fireChange({ reason: ChangeReason.Context });
    return this;
  }

  override _dependsOnContext(): boolean {
    return this.isRelative();
  }

  override _readContext(): void {
    const path = this.getResolvedPath();
    this.oElementContext = path === undefined ? null : this.oModel!.getContext(path);
  }
}
export default ClientContextBinding;
