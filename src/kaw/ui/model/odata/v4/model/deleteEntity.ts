import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';
import isGone from '../lib/cache/isGone.ts';
import type { ODataModel } from '../ODataModel.ts';
import sameEntity from './sameEntity.ts';

const COMPONENT = 'kaw.ui.model.odata.v4.ODataModel';

/**
 * Deletes an entity by its canonical path, and then tells the bindings, or by its context, whose owner knows
 * what follows. Of a path the ETag is not known, so another change does not keep the entity alive.
 */
async function deleteEntity(
  model: ODataModel,
  entity: string | Context,
  groupId: string,
  rejectsNotFound?: boolean,
): Promise<void> {
  const isPath = typeof entity === 'string';
  const [path, eTag] = isPath
    ? [entity, '*']
    : await SyncPromise.all([
        entity.fetchCanonicalPath(),
        entity.fetchValue('@odata.etag', null, true),
      ]);
  const url = path.slice(1) + _Helper.buildQuery(model.mUriParameters);
  const deletion = model.oRequestor
    .send({
      method: 'DELETE',
      url,
      groupLock: model.lockGroup(groupId, model, true, true),
      headers: { 'If-Match': eTag },
      onCancel: () => {},
    })
    .catch(async (error) => {
      const isDone =
        (isPath && error.status === 412) ||
        (await isGone.afterDeletion(model.oRequestor, error, url));
      if (!isDone || rejectsNotFound) {
        model.reportError(`Failed to delete ${path}`, COMPONENT, error);
        throw error;
      }
    });
  await (isPath
    ? model.oRequestor.deletions
        .untilKeyIsTaken(path.slice(1), deletion)
        .then(() => sameEntity.forget(model, path))
    : deletion);
}
export default deleteEntity;
