import { SyncPromise } from '../../../../base/SyncPromise.ts';
import _Helper from '../lib/_Helper.ts';
import type { FetchMetadata } from '../lib/queryOptions.ts';
import operations from './operations.ts';

export interface UpdateData {
  /** Where changes of the entity go, from the root of the service. Absent for one that the service lacks. */
  editUrl?: string;
  /** The absolute path of the entity in the data. */
  entityPath: string;
  /** From the entity to the property; empty for the entity itself. */
  propertyPath: string;
}

/** Reads cached data at an absolute path. */
export type ReadValue = (path: string) => PromiseLike<any>;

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
    ...metaPaths.map((metaPath) => fetchMetadata(metaPath)),
  ]).then(([container, ...elements]) => {
    let position: Position = {
      pieces: [],
      bindingPath: '',
      entityPath: '',
      propertyPath: '',
    };
    for (const [index, segment] of segments.entries()) {
      position = advance(position, segment, elements[index], container);
    }

    const { entityPath, propertyPath, pieces } = position;
    if (withoutEditUrl) {
      return { entityPath, propertyPath };
    }
    return readKeys(pieces, readValue).then((editUrl) => ({ editUrl, entityPath, propertyPath }));
  });
}

export default fetchUpdateData;

function advance(position: Position, segment: string, element: any, container: any): Position {
  const [, name = '', predicate = ''] = /^([^(]*)(.*)$/s.exec(segment)!;
  const entityPath = `${position.entityPath}${position.propertyPath && `/${position.propertyPath}`}/${segment}`;
  const key: Piece = predicate && !predicate.startsWith('($uid=') ? predicate : { entityPath };

  if (/^-?\d+$/.test(segment)) {
    return { ...position, entityPath, pieces: [...position.pieces.slice(0, -1), { entityPath }] };
  }
  switch (element?.$kind) {
    case 'EntitySet':
    case 'Singleton':
      return startAt(name, container, key, entityPath);
    case 'ActionImport':
    case 'FunctionImport':
      return startAt(element.$EntitySet, container, { entityPath }, entityPath);
    case 'NavigationProperty':
      return navigate(position, name, element, container, key, entityPath);
  }
  if (operations.isOperation(element)) {
    return { ...position, entityPath, propertyPath: '' };
  }
  return { ...position, propertyPath: _Helper.buildPath(position.propertyPath, segment) };
}

function startAt(
  set: string | undefined,
  container: any,
  key: Piece,
  entityPath: string,
): Position {
  const isSingleton = set && container?.[set]?.$kind === 'Singleton';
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
  element: any,
  container: any,
  key: Piece,
  entityPath: string,
): Position {
  const bindingPath = _Helper.buildPath(position.bindingPath, position.propertyPath, name);
  const bindings = position.set ? container?.[position.set]?.$NavigationPropertyBinding : undefined;
  const target: string | undefined = bindings?.[bindingPath];
  // a target can be named with its container
  const set = target?.split('/').pop();

  if (set && container?.[set]) {
    return startAt(set, container, key, entityPath);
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
      : SyncPromise.resolve(readValue(piece.entityPath)).then((entity: any) => {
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
    texts.length === 0 || texts.includes(undefined) ? undefined : texts.join(''),
  );
}
