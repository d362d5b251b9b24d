import { declareClass } from '../base/declareClass.ts';
import ChangeReason from './ChangeReason.ts';
import { ContextBinding } from './ContextBinding.ts';

/** Knows the context of its entry as soon as it is initialised. */
export class ClientContextBinding extends ContextBinding {
  static {
    declareClass(this, 'kaw.ui.model.ClientContextBinding');
  }

  override initialize(): this {
    this.checkUpdate(!this.bSuspended);
    return super.initialize();
  }

  /** The entry is another one only with another context, which reports itself. */
  override checkUpdate(force?: boolean): void {
    if (force) {
      this._readContext();
      this._fireChange({ reason: ChangeReason.Context });
    }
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
