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
    return fetchDefinedKeys(type, fetchMetadata).then((keys) => {
      const messages = fetchMetadata(`${metaPath}/${MESSAGES}`);
      messages.caught();
      const annotation = messages.isFulfilled() && messages.getResult();
      // the type itself belongs to the metadata, where it can serve other paths too
      const own = { ...keys, ...(annotation && { [MESSAGES]: annotation }) };
      const known = _Helper.isEmptyObject(own) ? type : Object.assign(Object.create(type), own);
      types[metaPath] = known;

      const owners = (type.$Key ?? [])
        .flatMap((key) => (typeof key === 'string' ? [] : Object.values(key)))
        .map((path) => _Helper.buildPath(metaPath, ...path.split('/').slice(0, -1)));
      return SyncPromise.all(owners.map((path) => fetchType(types, path, fetchMetadata))).then(
        () => known,
      );
    });
  });
}

export default fetchType;

/** The key properties whose types stand for others, with these: literals are written as theirs. */
function fetchDefinedKeys(
  type: StructuredType,
  fetchMetadata: FetchMetadata,
): SyncPromise<StructuredType> {
  const properties = (type.$Key ?? []).flatMap((key) =>
    typeof key === 'string' && type[key] ? [[key, type[key]] as const] : [],
  );
  return SyncPromise.all(
    properties.map(([name, property]) =>
      _Helper
        .fetchValueType(property, fetchMetadata)
        .then((defined) => (defined === property ? [] : [[name, defined] as const])),
    ),
  ).then((defined) => Object.fromEntries(defined.flat()));
}
