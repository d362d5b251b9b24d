import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import _Helper from '../_Helper.ts';
import type { FetchMetadata, StructuredType, TypeMap } from '../queryOptions.ts';

const MESSAGES = '@com.kaw.vocabularies.Common.v1.Messages';

/**
 * Loads the type at the path into the map: with the types that its keys lie in, and with the annotation that
 * tells where an entity has its messages. Nothing where the path leads to no type.
 */
function fetchType(
  types: TypeMap,
  metaPath: string,
  fetchMetadata: FetchMetadata,
): SyncPromise<StructuredType | undefined> {
  if (Object.hasOwn(types, metaPath)) {
    return SyncPromise.resolve<StructuredType | undefined>(types[metaPath]);
  }
  return fetchMetadata(`${metaPath}/`).then((type: StructuredType | undefined) => {
    if (!type) {
      return undefined;
    }
    const messages = fetchMetadata(`${metaPath}/${MESSAGES}`);
    messages.caught();
    const annotation = messages.isFulfilled() && messages.getResult();
    // the type itself belongs to the metadata, where it can serve other paths too
    const known = annotation
      ? Object.assign(Object.create(type), { [MESSAGES]: annotation })
      : type;
    types[metaPath] = known;

    const aliasedPaths = (type.$Key ?? []).flatMap((key) =>
      typeof key === 'string' ? [] : Object.values(key),
    );
    const owners = aliasedPaths.map((path) =>
      _Helper.buildPath(metaPath, ...path.split('/').slice(0, -1)),
    );
    return SyncPromise.all(owners.map((path) => fetchType(types, path, fetchMetadata))).then(
      () => known,
    );
  });
}

export default fetchType;
