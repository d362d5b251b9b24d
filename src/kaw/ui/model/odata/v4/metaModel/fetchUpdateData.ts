import { SyncPromise } from '../../../../base/SyncPromise.ts';
import _Helper from '../lib/_Helper.ts';
import type { FetchMetadata, MetadataValue } from '../lib/queryOptions.ts';
import operations, { type Overload } from './operations.ts';

export interface UpdateData {
  /** Where changes of the entity go, from the root of the service. Absent for one that the service lacks. */
  editUrl?: string;
  /** The absolute path of the entity in the data. */
  entityPath: string;
  /** From the entity to the property; empty for the entity itself. */
  propertyPath: string;
}

/** Reads cached data at an absolute path. */
export type ReadValue = (path: string) => PromiseLike<unknown>;

/** A piece of the edit URL: a text, or the key of the entity at a path. */
type Piece = string | { entityPath: string };

/** Where a walk along a path has come to. */
interface Position {
  pieces: Piece[];
  /** The set or singleton whose bindings say to which sets navigation leads. */
  set?: string;
  /** The path from there, through what has no set of its own. */
  bindingPath: string;
  entityPath: string;
  propertyPath: string;
}

/**
 * Finds the entity that holds what the path leads to. Its URL is the shortest that the service knows: that of
 * its own set, wherever navigation has started; only entities that are part of others have no such URL.
 */
function fetchUpdateData(
  path: string,
  fetchMetadata: FetchMetadata,
  readValue: ReadValue,
  withoutEditUrl?: boolean,
): SyncPromise<UpdateData> {
  const segments = path.slice(1).split('/');
  const metaPaths = segments.map((_segment, index) =>
    _Helper.getMetaPath(`/${segments.slice(0, index + 1).join('/')}`),
  );

  return SyncPromise.all([
    fetchMetadata('/'),
    fetchMetadata('/$EntityContainer'),
    ...metaPaths.map((metaPath) => fetchElement(metaPath, fetchMetadata)),
  ]).then(([container, containerName, ...elements]) => {
    const sets = new EntitySets(container ?? {}, containerName);
    let position: Position = { pieces: [], bindingPath: '', entityPath: '', propertyPath: '' };
    for (const [index, segment] of segments.entries()) {
      position = advance(position, segment, elements[index], sets);
    }

    const { entityPath, propertyPath, pieces } = position;
    if (withoutEditUrl) {
      return { entityPath, propertyPath };
    }
    if (pieces.length === 0) {
      throw new Error(`${entityPath}: The service has no entity set for this entity`);
    }
    return readKeys(pieces, readValue).then((editUrl) => ({ editUrl, entityPath, propertyPath }));
  });
}

export default fetchUpdateData;

/** What the container of the service says of its sets and singletons. */
class EntitySets {
  private readonly container: Record<string, MetadataValue>;
  private readonly name: string;

  constructor(container: Record<string, unknown>, name: string) {
    this.container = container;
    this.name = name;
  }

  get(set: string | undefined): MetadataValue {
    return set && Object.hasOwn(this.container, set) ? this.container[set] : undefined;
  }

  /** The set to which navigation leads, unless it lies in another service. */
  getTarget(set: string | undefined, path: string): string | undefined {
    const target: string | undefined = this.get(set)?.$NavigationPropertyBinding?.[path];
    const own = target?.startsWith(`${this.name}/`) ? target.slice(this.name.length + 1) : target;
    return this.get(own) && own;
  }
}

/** Of an operation those overloads that are meant. */
function fetchElement(metaPath: string, fetchMetadata: FetchMetadata): SyncPromise<MetadataValue> {
  return fetchMetadata(metaPath).then((element) =>
    operations.isOperation(element) ? fetchMetadata(`${metaPath}/@$zt5.overload`) : element,
  );
}

function advance(
  position: Position,
  segment: string,
  element: MetadataValue,
  sets: EntitySets,
): Position {
  const [, name = '', predicate = ''] = /^([^(]*)(.*)$/s.exec(segment)!;
  const entityPath = `${position.entityPath}${position.propertyPath && `/${position.propertyPath}`}/${segment}`;
  const key: Piece = predicate && !predicate.startsWith('($uid=') ? predicate : { entityPath };

  if (/^-?\d+$/.test(segment)) {
    return { ...position, entityPath, pieces: [...position.pieces.slice(0, -1), { entityPath }] };
  }
  switch (element?.$kind) {
    case 'EntitySet':
    case 'Singleton':
      return startAt(name, sets, key, entityPath);
    case 'ActionImport':
    case 'FunctionImport':
      return startAt(element.$EntitySet, sets, { entityPath }, entityPath);
    case 'NavigationProperty':
      return navigate(position, name, element, sets, key, entityPath);
  }
  if (operations.isOperation(element)) {
    return startAt(setOfResult(element[0]!, position, sets), sets, { entityPath }, entityPath);
  }
  return { ...position, propertyPath: _Helper.buildPath(position.propertyPath, segment) };
}

/** The path to the result's set begins with the name of the first parameter. */
function setOfResult(
  { $EntitySetPath, $ReturnType }: Overload,
  { set }: Position,
  sets: EntitySets,
): string | undefined {
  const [, navigation] = /^[^/]+\/(.+)$/.exec($EntitySetPath ?? '') ?? [];
  if (navigation) {
    return sets.getTarget(set, navigation);
  }
  return $EntitySetPath || $ReturnType?.$Type === sets.get(set)?.$Type ? set : undefined;
}

function startAt(
  set: string | undefined,
  sets: EntitySets,
  key: Piece,
  entityPath: string,
): Position {
  const isSingleton = sets.get(set)?.$kind === 'Singleton';
  return {
    pieces: set ? [set, ...(isSingleton ? [] : [key])] : [],
    set,
    bindingPath: '',
    entityPath,
    propertyPath: '',
  };
}

function navigate(
  position: Position,
  name: string,
  element: MetadataValue,
  sets: EntitySets,
  key: Piece,
  entityPath: string,
): Position {
  const bindingPath = _Helper.buildPath(position.bindingPath, position.propertyPath, name);
  const target = sets.getTarget(position.set, bindingPath);
  if (target) {
    return startAt(target, sets, key, entityPath);
  }
  const way = `/${_Helper.buildPath(position.propertyPath, name)}`;
  return {
    ...position,
    pieces: [...position.pieces, way, ...(element.$isCollection ? [key] : [])],
    bindingPath,
    entityPath,
    propertyPath: '',
  };
}

/** Nothing when one of the entities is still to be created. */
function readKeys(pieces: Piece[], readValue: ReadValue): SyncPromise<string | undefined> {
  const keys = pieces.map((piece) =>
    typeof piece === 'string'
      ? piece
      : SyncPromise.resolve(readValue(piece.entityPath)).then((entity: unknown) => {
          if (entity && _Helper.hasPrivateAnnotation(entity, 'transient')) {
            return undefined;
          }
          const predicate = entity && _Helper.getPrivateAnnotation(entity, 'predicate');
          if (!predicate) {
            throw new Error(`No key predicate known at ${piece.entityPath}`);
          }
          return predicate as string;
        }),
  );
  return SyncPromise.all(keys).then((texts) =>
    texts.includes(undefined) ? undefined : texts.join(''),
  );
}
