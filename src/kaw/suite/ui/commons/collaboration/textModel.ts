import { Lib } from '../../../../ui/core/Lib.ts';
import { ResourceModel } from '../../../../ui/model/resource/ResourceModel.ts';

/** The library's texts, for fragments to bind as "i18n". */
const textModel = (): ResourceModel =>
  new ResourceModel({ bundle: Lib.getResourceBundleFor('kaw.suite.ui.commons') });

export default textModel;
