import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';

/** The colours under names, as all charts know them. Here what is no colour is always drawn black. */
const NamedColorUtils = { ...NameColorUtils, convertColor: NameColorUtils.resolveColor };

export default NamedColorUtils;
