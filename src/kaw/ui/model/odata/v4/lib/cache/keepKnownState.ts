/**
 * A form can show more of a record than its list reads. Where its user changes the record, the next row of the list
 * doesn't tell whether others have changed that, too. So the record keeps the state in which it was read, and the server
 * refuses what comes next: then all of it is read.
 */
import type { _Cache } from '../_Cache.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { Entity } from './types.ts';

/** Of what the row lacks, all of the known record stays in view, or only what the user is changing. */
function keepKnownState(
  { mLateQueryOptions: late, mQueryOptions: { $select } }: _Cache,
  known: Entity,
  row: Entity,
  stays: 'all' | 'changes',
): void {
  const etag = known['@odata.etag'];
  if (!etag || !$select || !late?.$select) {
    return;
  }
  const suffix = stays === 'all' ? '' : clientAnnotations.UPDATING;
  const isUnread = _Helper
    .getMissingPropertyPaths(row, { $select: late.$select })
    .some(
      (path) =>
        !$select.includes(path) &&
        _Helper.drillDown(known, _Helper.withoutCasts(path) + suffix) !== undefined,
    );
  if (isUnread) {
    row['@odata.etag'] = etag;
  }
}
export default keepKnownState;
