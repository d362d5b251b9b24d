/**
 * Others may have changed or deleted the entity that a change needs, and then the change would fail with every save. The
 * answer to a change set names no entity, so that the server is asked for this one, with what is shown below it:
 * the next save is based on what it has now, and the user sees that.
 */
import type { ODataModel } from '../ODataModel.ts';
import type { ErrorInfo, RequestRecord, WireError } from '../requests/types.ts';
import isNotFound from './isNotFound.ts';

function followOthers(
  model: ODataModel,
  request: RequestRecord,
  failure: ErrorInfo,
  error: WireError,
): void {
  const key = request.key ?? request.deletedKey;
  const entity = model._getEntity(key ?? '');
  const created = entity?.__metadata?.created;
  const [, path] = created ? (/^(.+\))\//.exec(created.path) ?? []) : [undefined, `/${key}`];
  const isOutdated = Number(failure.statusCode) === 412;
  // a new entity may have been given up since, while one to delete need not have been read
  const isKnown = !!entity || !!request.deletedKey;
  if (key && isKnown && path && (isOutdated || isNotFound(failure)) && !created?.functionImport) {
    model.read(path, {
      // an answer with messages of its own would end the one that tells of the conflict
      ...(isOutdated && {
        headers: { 'kaw-messages': 'transientOnly' },
        success: () => model._parts.overtaken.acceptAfter(error, key, request),
      }),
      error: (answer) => {
        // the user still has to know what has become of the change, so that its messages stay
        model._parts.changes.dropMissing(key, answer);
      },
    });
    if (isOutdated) {
      model._parts.updates.refreshBelow(key);
    }
  }
}
export default followOthers;
