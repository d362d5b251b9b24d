/** Binds one value of an entity. What was changed here counts until the server has it. */
import { declareClass } from '../../../base/declareClass.ts';
import { ClientPropertyBinding } from '../../ClientPropertyBinding.ts';
import type { ODataModel } from './ODataModel.ts';

export class ODataPropertyBinding extends ClientPropertyBinding {
  static {
    declareClass(this, 'kaw.ui.model.odata.v2.ODataPropertyBinding');
  }

  declare oModel: ODataModel;

  /** The value on the server. */
  override getOriginalValue(): any {
    return this.oModel.getOriginalProperty(this.sPath, this.oContext);
  }

  /** Messages are about entities, on whatever way the binding reaches them. */
  override getResolvedPath(): string | undefined {
    return (
      this.oModel.resolve(this.sPath, this.oContext, true) ??
      this.oModel.resolve(this.sPath, this.oContext)
    );
  }
}
export default ODataPropertyBinding;
