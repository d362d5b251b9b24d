/** The rows of a list that has no data of its own: they came with the entity above. */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Context } from '../Context.ts';
import { _GroupLock } from '../lib/_GroupLock.ts';
import _Helper from '../lib/_Helper.ts';
import expandedPages from '../lib/cache/expandedPages.ts';
import nextLinks from '../lib/cache/nextLinks.ts';
import type { EntityList } from '../lib/cache/types.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';

export interface Range {
  start: number;
  length: number;
}

/**
 * Where the service has sent only the first of them, the next page is read when the range needs it. More follow until one
 * brings what the control does not show yet: the entity can have been read again, and begins with its first rows then.
 */
function fetchRowsAbove(
  binding: ODataListBinding,
  owner: Context,
  range: Range,
  groupLock: _GroupLock,
  onDataRequested?: () => void,
): SyncPromise<EntityList> {
  const { start, length } = range;
  const path = binding.sReducedPath ?? binding.sPath;
  const end = start + length;
  const fetchRange = () =>
    owner.fetchValue(path).then((all: EntityList | null | undefined) => {
      if (all === undefined && owner.getList()?.isAwaited(owner)) {
        // they come with the entity, which is on a later page of a list that is being read again
        throw _Helper.createCanceledError(`${binding} waits for ${owner}`);
      }
      const rows: EntityList = (all ?? []).slice(start, end);
      rows.$count = all?.$count;
      return { rows, missing: all ? end - all.length : 0 };
    });

  return fetchRange().then(({ rows, missing }) => {
    const hasEnded = binding.oContext !== owner;
    if (missing <= 0 || hasEnded || groupLock === _GroupLock.$cached) {
      return rows;
    }
    const isNew = rows.some((_row, offset) => !binding.aContexts[start + offset]);
    const reading = owner.withCache((cache, cachePath): SyncPromise<unknown> | undefined => {
      if (!nextLinks.has(cache, cachePath)) {
        return undefined;
      }
      if (isNew) {
        // the control shows these first, and asks again
        return SyncPromise.resolve(Promise.resolve());
      }
      return binding
        .fetchResourcePath(owner)
        .then((resourcePath) =>
          expandedPages.readNext(cache, cachePath, {
            resourcePath: resourcePath!,
            deepResourcePath: binding.getResolvedPath()!.slice(1),
            length: missing,
            groupLock: binding.oModel.oRequestor.getUnlockedAutoCopy(groupLock),
            onDataRequested,
          }),
        )
        .then(() => fetchRowsAbove(binding, owner, range, groupLock, onDataRequested));
    }, path);
    return reading.then(fetchRange).then((range) => range.rows);
  });
}
export default fetchRowsAbove;
