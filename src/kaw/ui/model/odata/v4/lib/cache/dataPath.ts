/** Follows a path into cached data, and reads what was not asked for at first. */

import Log from '../../../../../../base/Log.ts';
import withoutQuery from '../../../../../../base/util/withoutQuery.ts';
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../../Model.ts';
import type { _Cache } from '../_Cache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { Entity, EntityList } from './types.ts';

const { IS_TRANSIENT, NO_DATA } = clientAnnotations;

const dataPath = {
  /** Key predicates are segments of their own: "Items('1')/Name" has three. */
  toSegments(path: string): string[] {
    return path.split('/').flatMap((segment) => {
      const predicateIndex = Math.max(segment.indexOf('('), 0);
      return [segment.slice(0, predicateIndex), segment.slice(predicateIndex)].filter(Boolean);
    });
  },

  /** With `createsOnDemand` an entity that does not exist, so that its place is null, begins to. */
  drillDown(
    cache: _Cache,
    data: unknown,
    path: string,
    groupLock: _GroupLock,
    createsOnDemand = false,
  ): SyncPromise<ModelData> {
    const segments = dataPath.toSegments(cache.withKeysAndCasts(path));
    const walk: Walk = { cache, path, segments, groupLock, createsOnDemand };
    const start: Position = { value: data, index: 0, entityIndex: 0 };

    // what fails below rejects the promise
    return SyncPromise.resolve().then(() => follow(walk, start));
  },
};
export default dataPath;

interface Walk {
  cache: _Cache;
  path: string;
  segments: string[];
  groupLock: _GroupLock;
  createsOnDemand: boolean;
}

interface Position {
  value: ModelData;
  /** The next segment. */
  index: number;
  /** The last entity on the way, and the first segment below it. */
  entity?: Entity;
  entityIndex: number;
}

function follow(walk: Walk, position: Position): ModelData {
  const { segments } = walk;
  let { value, index, entity, entityIndex } = position;

  for (; ; index++) {
    const isCast = index > 0 && _Helper.isTypeCast(segments[index - 1]);
    if (!isCast && isEntity(value, index)) {
      entity = value;
      entityIndex = index;
    }
    if (index === segments.length || value === undefined || value === null) {
      return value;
    }

    const segment = segments[index];
    let next = memberOf(value, segment);
    if (SyncPromise.isThenable(next)) {
      const owner = value;
      const at = { index: index + 1, entity, entityIndex };
      return next.then(() => follow(walk, { ...at, value: memberOf(owner, segment) }));
    }
    if (next === undefined) {
      return readMissing(walk, { value, index, entity, entityIndex });
    }
    if (next === null && walk.createsOnDemand && index === segments.length - 1) {
      next = { [IS_TRANSIENT]: true };
      value[segment] = next;
    }
    value = next;
  }
}

/** What a cache of one entity holds counts even if its key is not known; what is being created has none yet. */
function isEntity(value: ModelData, index: number): boolean {
  return (
    typeof value === 'object' &&
    value !== null &&
    !Array.isArray(value) &&
    (index === 0 ||
      _Helper.hasPrivateAnnotation(value, 'predicate') ||
      value[IS_TRANSIENT] === true)
  );
}

function memberOf(value: ModelData, segment: string): unknown {
  if (segment.startsWith('(')) {
    return (value as EntityList).$byPredicate?.[segment];
  }
  if (segment === '$count' && Array.isArray(value)) {
    return (value as EntityList).$count;
  }
  if (_Helper.isTypeCast(segment)) {
    return value;
  }
  return typeof value === 'object' && Object.hasOwn(value, segment) ? value[segment] : undefined;
}

function readMissing(walk: Walk, position: Position): ModelData {
  const { cache, segments, groupLock } = walk;
  const { value, index, entity, entityIndex } = position;
  const segment = segments[index];

  // an entity of another type than its set says so, and has no properties of types that it does not name
  const isOfOtherType = _Helper.isTypeCast(segments[entityIndex] ?? '') && !entity?.['@odata.type'];
  // rows come and go, and who has shown one may still ask for it
  const hasNone = Array.isArray(value) || value[segment + NO_DATA] || entity?.[IS_TRANSIENT];
  if (hasNone || isOfOtherType) {
    return undefined;
  }

  // a row comes with its collection
  const rowIndex = segments.findIndex((name, at) => at > index && name.startsWith('('));
  const end = rowIndex < 0 ? segments.length : rowIndex;
  const propertyPath = _Helper.buildPath(...segments.slice(entityIndex, end));
  const entityPath = _Helper.buildPath(...segments.slice(0, entityIndex));
  const late = !!entity && cache.fetchLateProperty(groupLock, entity, entityPath, propertyPath);
  if (typeof late === 'object') {
    const names = segments.slice(entityIndex, end).filter((name) => !_Helper.isTypeCast(name));
    return late.then(() =>
      follow(walk, { value: _Helper.drillDown(entity, names), index: end, entity, entityIndex }),
    );
  }
  if (!late && !segment.includes('@') && groupLock.getGroupId() !== '$cached') {
    Log.error(
      `Failed to drill-down into ${walk.path}, invalid segment: ${segment}`,
      withoutQuery(String(cache)),
      'kaw.ui.model.odata.v4.lib._Cache',
    );
  }
  return undefined;
}
