import type { PreferredSize } from '../layout/types.ts';

const NO_PLACE: PreferredSize = { minWidth: 0, maxWidth: 0, minHeight: 0, maxHeight: 0 };

/** What the parts of a legend agree on. */
const constants = {
  NO_PLACE,
  /** The value of the range for data points without one. */
  NO_VALUE: 'N/A',
  /** How far each level of members is moved in, in pixels. */
  INDENT: 10,
};

export default constants;
