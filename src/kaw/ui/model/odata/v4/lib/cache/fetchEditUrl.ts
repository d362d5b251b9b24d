/*
 * Appends the entity path to the cache's resource path and looks up the edit URL for it through
 * the metadata; if that fails, the resource path itself is the answer.
 */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import fetchUpdateData from '../../metaModel/fetchUpdateData.ts';
import type { _Cache } from '../_Cache.ts';
import _Helper from '../_Helper.ts';

/** Where changes of an entity go whose keys are in the path. */
function fetchEditUrl(cache: _Cache, entityPath: string): SyncPromise<string> {
  const resourcePath = _Helper.buildPath(cache.sResourcePath, entityPath);
  const { fetchMetadata } = cache.oRequestor.getModelInterface();
  // Every value that the lookup asks for is undefined.
  const readValue = () => SyncPromise.resolve();
  return fetchUpdateData(`/${resourcePath}`, fetchMetadata, readValue).then(
    ({ editUrl }) => editUrl!,
    () => resourcePath,
  );
}
export default fetchEditUrl;
