import type { SyncPromise } from '../../../../base/SyncPromise.ts';
import _Helper from '../lib/_Helper.ts';
import type { Declaration } from '../lib/helper/valueTypes.ts';
import type { FetchMetadata, MetadataValue } from '../lib/queryOptions.ts';

/** What the metadata say of a value. */
export interface Found {
  /** With a type of OData. */
  property: Declaration;
  /** Part of the metadata, where the model type is kept under the key. */
  owner: Declaration;
  typeKey: '$zt5.type' | '$zt5.itemType';
}

/** Finds the declaration of a property or a parameter, of an item of a collection, or of what an operation answers. */
function fetchDeclaration(
  path: string,
  fetchMetadata: FetchMetadata,
): SyncPromise<Found | undefined> {
  const metaPath = _Helper.getMetaPath(path);
  const isItem = /\/-?\d+$/.test(path);

  return fetchMetadata(metaPath)
    .then((element) => (isDeclaration(element) ? element : fetchResult(metaPath, fetchMetadata)))
    .then((owner: Declaration | undefined) => {
      if (!owner) {
        return undefined;
      }
      const { $isCollection, ...item } = owner;
      return _Helper
        .fetchValueType(isItem ? item : owner, fetchMetadata, 'Edm.String')
        .then((property) => ({
          property,
          owner,
          typeKey: isItem && $isCollection ? '$zt5.itemType' : '$zt5.type',
        }));
    });
}

export default fetchDeclaration;

/** Parameters have a name in place of a kind. */
function isDeclaration(element: MetadataValue): boolean {
  return !!element?.$Name || /^(Navigation)?Property$/.test(element?.$kind);
}

/** A single value, or a collection of them, is answered as "value". */
function fetchResult(metaPath: string, fetchMetadata: FetchMetadata): SyncPromise<MetadataValue> {
  const operationPath = metaPath.replace(/\/value$/, '');
  return fetchMetadata(`${operationPath}/@$zt5.overload/0/$ReturnType`);
}
