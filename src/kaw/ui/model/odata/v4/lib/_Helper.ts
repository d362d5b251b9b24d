/** What all parts of the V4 model share: functions without state, from the files in helper/. */

import changes from './helper/changes.ts';
import creations from './helper/creations.ts';
import errors from './helper/errors.ts';
import groupIds from './helper/groupIds.ts';
import literals from './helper/literals.ts';
import messages from './helper/messages.ts';
import paths from './helper/paths.ts';
import predicates from './helper/predicates.ts';
import queryStrings from './helper/queryStrings.ts';
import records from './helper/records.ts';
import selections from './helper/selections.ts';
import serverAnnotations from './helper/serverAnnotations.ts';
import values from './helper/values.ts';
import valueTypes from './helper/valueTypes.ts';

/**
 * The order of the spreads matters, not that of the imports: if two files had the same name, the
 * later spread would win without an error, so `valueTypes` beats all others and
 * `serverAnnotations` none. A new function therefore needs a name that is unique across all these
 * files.
 */
const _Helper = {
  ...serverAnnotations,
  ...errors,
  ...changes,
  ...creations,
  ...groupIds,
  ...literals,
  ...messages,
  ...paths,
  ...predicates,
  ...queryStrings,
  ...records,
  ...selections,
  ...values,
  ...valueTypes,
};
export default _Helper;
