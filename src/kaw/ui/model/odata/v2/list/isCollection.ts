/*
 * Decides from the metadata: a nested path needs an association end of multiplicity '*', a
 * top-level one an entity set or a function import that returns one.
 */
import type { ODataMetadata } from '../../ODataMetadata.ts';

/** Whether a list can be bound to the path. */
function isCollection(metadata: ODataMetadata, path: string): boolean {
  const slash = path.lastIndexOf('/');
  // '/A(1)/B' splits at 5 into owner and member; '/A' has its slash at 0.
  if (slash > 0) {
    const owner = metadata._getEntityTypeByPath(path.slice(0, slash));
    const end = owner && metadata._getEntityAssociationEnd(owner, path.slice(slash + 1));
    return end?.multiplicity === '*';
  }
  const name = path.slice(1);
  return (
    !!metadata._findEntitySetByName(name) ||
    metadata
      ._getFunctionImportMetadataByName(name)
      .some(({ entitySet }) => !!entitySet && !!metadata._findEntitySetByName(entitySet))
  );
}

export default isCollection;
