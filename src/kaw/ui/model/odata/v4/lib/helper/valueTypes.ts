/** The types of single values that a service declares itself: definitions on top of others, and enumerations. */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { FetchMetadata, MetadataValue } from '../queryOptions.ts';

/** A property, a parameter or a result. */
export interface Declaration {
  $Type?: string;
  $isCollection?: boolean;
  [member: string]: MetadataValue;
}

const valueTypes = {
  /**
   * The declaration with the type that a definition stands for, and its facets. An enumeration keeps its name,
   * with which URLs write its members, unless another type is given for it.
   */
  fetchValueType(
    declaration: Declaration,
    fetchMetadata: FetchMetadata,
    enumerationType?: string,
  ): SyncPromise<Declaration> {
    const { $Type: name } = declaration;
    if (!name || name.startsWith('Edm.')) {
      return SyncPromise.resolve(declaration);
    }
    return fetchMetadata(`/${name}`).then((type) => {
      switch (type?.$kind) {
        case 'TypeDefinition': {
          const { $kind, $UnderlyingType, ...facets } = type;
          return { ...facets, ...declaration, $Type: $UnderlyingType };
        }
        case 'EnumType':
          return enumerationType ? { ...declaration, $Type: enumerationType } : declaration;
        default:
          return declaration;
      }
    });
  },
};
export default valueTypes;
