import type { ODataMetadata } from '../../ODataMetadata.ts';
import type { EntitySet, EntityType } from './types.ts';

/** What a path addresses, from the root of the service on. Segments with a key end in "()". */
export class ResourcePath {
  /** Nothing where the path leads elsewhere than to entities. */
  readonly type: EntityType | undefined;
  readonly isCollection: boolean;
  /** Where the path starts with it and goes no further. */
  readonly entitySet: EntitySet | undefined;

  constructor(metadata: ODataMetadata, segments: string[]) {
    // the number of entities is a question to their collection
    const path = segments.at(-1) === '$count' ? segments.slice(0, -1) : segments;
    const [first = '', ...navigation] = path;
    const root = findRoot(metadata, first);
    let type = root.type;
    let isCollection = root.isCollection;

    for (const segment of navigation) {
      const { name, hasKey } = split(segment);
      const end = type && metadata._getEntityAssociationEnd(type, name);
      type = (end && metadata._getEntityTypeByName(end.type)) || undefined;
      isCollection = end?.multiplicity === '*' && !hasKey;
    }
    this.type = type;
    this.isCollection = !!type && isCollection;
    this.entitySet = navigation.length ? undefined : root.entitySet;
  }
}
export default ResourcePath;

function findRoot(metadata: ODataMetadata, segment: string) {
  const { name, hasKey } = split(segment);
  const set = metadata._findEntitySetByName(name);
  if (set) {
    const type = metadata._getEntityTypeByName(set.entityType) ?? undefined;
    return { type, isCollection: !hasKey, entitySet: set };
  }

  const [functionImport] = metadata._getFunctionImportMetadataByName(name);
  const { entitySet = '', returnType = '' } = functionImport ?? {};
  const [, list, typeName = returnType] = /^(Collection)\((.+)\)$/.exec(returnType) ?? [];
  const target = metadata._findEntitySetByName(entitySet);
  const type =
    (typeName && metadata._getEntityTypeByName(typeName)) ||
    (target && metadata._getEntityTypeByName(target.entityType)) ||
    undefined;
  return { type, isCollection: !!list, entitySet: target };
}

function split(segment: string): { name: string; hasKey: boolean } {
  const hasKey = segment.endsWith('()');
  return { name: hasKey ? segment.slice(0, -2) : segment, hasKey };
}
