import oo from '../../../framework/common/util/oo.ts';

/** How outside code derives its controls from those of the library. */
const OOUtil = { extend: oo.extend };

export default OOUtil;
