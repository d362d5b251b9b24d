/** Tells which entities a call of a function import is about. */
import Log from '../../../../../base/Log.ts';
import withoutQuery from '../../../../../base/util/withoutQuery.ts';
import type { ModelData } from '../../../Model.ts';
import type { ODataMetadata } from '../../ODataMetadata.ts';
import type { EntityType, FunctionImport } from './types.ts';

const functionPaths = {
  /** The path of the entity, or of the collection, that the parameters name; empty where that is unknown. */
  canonicalPath(
    metadata: ODataMetadata,
    functionImport: FunctionImport,
    parameters: Record<string, unknown>,
  ): string {
    // A return type "Collection(NS.Product)" gives "NS.Product" here. A plain "NS.Product" does
    // not match, so `listOf` stays undefined and marks the result as a single entity.
    const [, listOf] = /^Collection\((.+)\)$/.exec(functionImport.returnType ?? '') ?? [];
    const type = findType(metadata, functionImport, listOf ?? functionImport.returnType);
    if (!type) {
      return '';
    }

    const set = metadata._getEntitySetByType(type);
    const keys = metadata._getKeyPropertyNames(type);
    // Keys are required for a collection too, though its path does not show them.
    if (!set || !keys.length) {
      Log.error(
        set
          ? `Cannot determine keys of the entity type '${type.entityType}' for the function import '${functionImport.name}'`
          : `Cannot determine path of the entity set for the function import '${functionImport.name}'`,
        withoutQuery(metadata.sUrl),
        'kaw.ui.model.odata.ODataMetadata',
      );
      return '';
    }
    // A set "Products" gives "/Products" for a list and "/Products(1)" for a single entity whose
    // one key parameter is 1.
    return `/${set.name}${listOf ? '' : `(${writeKey(keys, parameters)})`}`;
  },
};
export default functionPaths;

/**
 * The first source that resolves to a type wins: the "action-for" extension, then the entity set,
 * then the return type. A name without a known type falls through to the next.
 */
function findType(
  metadata: ODataMetadata,
  { extensions, entitySet }: FunctionImport,
  returnType: string | undefined,
): EntityType | null | undefined {
  const bound = extensions?.find(({ name }) => name === 'action-for')?.value;
  return (
    (bound && metadata._getEntityTypeByName(bound)) ||
    (entitySet && metadata._getEntityTypeByPath(`/${entitySet}`)) ||
    (returnType && metadata._getEntityTypeByName(returnType)) ||
    undefined
  );
}

function writeKey(names: string[], parameters: Record<string, ModelData>): string {
  // Only undefined, null and "" count as missing; 0 and false are written. Values are encoded but
  // not quoted, so strings must arrive as literals with their quotes.
  const given = names.flatMap((name) => {
    const value = parameters[name];
    const isEmpty = value === undefined || value === null || value === '';
    return isEmpty ? [] : [[name, encodeURIComponent(value)]];
  });
  // A single key stands without its name, as "1"; several become "A=1,B=2", in the order of the
  // key.
  return names.length === 1
    ? (given[0]?.[1] ?? '')
    : given.map(([name, value]) => `${name}=${value}`).join(',');
}
