/** How code from outside derives its classes. */
import oo from '../../../framework/common/util/oo.ts';

export default oo;
