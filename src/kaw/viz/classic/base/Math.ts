/** The mathematics under the module name by which chart extensions ask for it. */
import Maths from '../../framework/common/util/Math.ts';

export default Maths;
