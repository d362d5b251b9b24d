import { declareClass } from '../../../../base/declareClass.ts';
import { ClientPropertyBinding } from '../../../ClientPropertyBinding.ts';

/** Binds a fact of the metadata. The parameter `scope` holds functions that the path can name. */
export class MetaPropertyBinding extends ClientPropertyBinding {
  static {
    declareClass(this, 'kaw.ui.model.odata.v4.metaModel.MetaPropertyBinding');
  }

  override _readValue(): unknown {
    return this.oModel.getObject(this.sPath, this.oContext, this.mParameters);
  }
}
export default MetaPropertyBinding;
