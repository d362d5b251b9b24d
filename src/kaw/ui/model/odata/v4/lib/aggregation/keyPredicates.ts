/** How rows of sums and of trees are known, and what they learn about themselves when they arrive. */
import Log from '../../../../../../base/Log.ts';
import withoutQuery from '../../../../../../base/util/withoutQuery.ts';
import _Helper from '../_Helper.ts';
import type { CollectionCache } from '../cache/CollectionCache.ts';
import type { Entity } from '../cache/types.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { TypeMap } from '../queryOptions.ts';
import type { Aggregation } from './Aggregation.ts';
import nodes from './nodes.ts';

const { LEVEL, NO_DATA } = clientAnnotations;
/**
 * Any other state, such as that of a leaf, finds no entry, and undefined makes setAnnotations
 * remove the expanded flag.
 */
const DRILL_STATES: Record<string, boolean> = { expanded: true, collapsed: false };

export interface DataLevel {
  /** The row that was expanded. */
  group?: Entity;
  groupBy: string[];
  /**
   * An inner array is a path to a nested property, given by its segments.
   */
  properties: (string | string[])[];
  isLeaf: boolean;
  hasSubtotals: boolean;
}

const keyPredicates = {
  calculateKeyPredicate(
    { group, groupBy, properties, isLeaf, hasSubtotals }: DataLevel,
    row: Entity,
    types: TypeMap,
    metaPath: string,
  ): string | undefined {
    // Without a type there is no key to build, and the row stays without annotations.
    if (!(metaPath in types)) {
      return undefined;
    }
    // The group's values must be in the row before the predicate is built, since it may be made of
    // them.
    if (group) {
      for (const property of properties) {
        inherit(group, row, property);
      }
    }
    // A leaf is known by its real key if that can be built; otherwise, and for group rows, the
    // groupBy values identify it.
    const predicate =
      (isLeaf ? _Helper.getKeyPredicate(row, metaPath, types) : undefined) ??
      _Helper.getKeyPredicate(row, metaPath, types, groupBy, true);
    _Helper.setPrivateAnnotation(row, 'predicate', predicate);
    if (!isLeaf) {
      const filter = _Helper.getKeyFilter(row, metaPath, types, groupBy);
      _Helper.setPrivateAnnotation(row, 'filter', filter);
    }
    // Below a group at level 2 the row gets level 3. Properties are passed only without a group,
    // because inherit has already filled them in the other case.
    nodes.setAnnotations(
      row,
      isLeaf ? undefined : false,
      hasSubtotals,
      group ? group[LEVEL] + 1 : 1,
      group ? null : properties,
    );
    return predicate;
  },

  calculateKeyPredicateRH(
    parent: Entity | undefined,
    aggregation: Aggregation,
    node: Entity,
    types: TypeMap,
    metaPath: string,
  ): string | undefined {
    if (!(metaPath in types)) {
      return undefined;
    }
    const predicate = _Helper.getKeyPredicate(node, metaPath, types);
    _Helper.setPrivateAnnotation(node, 'predicate', predicate);
    // Entities at other paths, not being nodes of the tree, need just their predicate.
    if (metaPath !== aggregation.$metaPath) {
      return predicate;
    }

    const { $DistanceFromRoot, $DrillState, $LimitedDescendantCount } = aggregation;
    const drillState = take(node, $DrillState);
    // Below a parent the level is the parent's plus one. Otherwise a distance of 2 gives level 3,
    // and a missing one gives level 1.
    const distance = parent ? undefined : take(node, $DistanceFromRoot);
    const level = parent ? parent[LEVEL] + 1 : Number.parseInt(distance ?? '0', 10) + 1;
    nodes.setAnnotations(node, DRILL_STATES[drillState as string], undefined, level);

    const descendants = Number.parseInt(take(node, $LimitedDescendantCount) ?? '0', 10);
    // Zero is not stored, as countBelow answers 0 for a node without the annotation.
    if (descendants > 0) {
      _Helper.setPrivateAnnotation(node, 'descendants', descendants);
    }
    return predicate;
  },

  /** Empty texts and missing ones give the same key. */
  fixDuplicatePredicate(
    cache: CollectionCache,
    row: Entity,
    predicate: string,
  ): string | undefined {
    // For other predicates the answer is undefined, and row and cache stay untouched.
    if (predicate !== "('')" && !predicate.includes("=''")) {
      return undefined;
    }
    Log.warning(
      `Duplicate key predicate: ${predicate}`,
      withoutQuery(String(cache)),
      'kaw.ui.model.odata.v4.lib._AggregationCache',
    );
    // The closing parenthesis is cut off and put back behind the unique part.
    const unique = `${predicate.slice(0, -1)},$duplicate=${_Helper.uid()})`;
    _Helper.setPrivateAnnotation(row, 'predicate', unique);
    const { $byPredicate = {} } = cache.aElements;
    // The entry is moved only if it is this row's own. If it points to the other row with the same
    // key, that row keeps it.
    if ($byPredicate[predicate] === row) {
      delete $byPredicate[predicate];
      $byPredicate[unique] = row;
    }
    return unique;
  },
};
export default keyPredicates;

function inherit(group: Entity, row: Entity, property: string | string[]): void {
  if (Array.isArray(property)) {
    _Helper.inheritPathValue(property, group, row);
  } else if (!Object.hasOwn(row, property)) {
    row[property] = group[property];
    if (group[property + NO_DATA]) {
      row[property + NO_DATA] = true;
    }
  }
}

/** The value at the path, which leaves the entity. */
function take(entity: Entity, path: string | undefined): string | undefined {
  // The entity is changed: for a/b/DrillState the property is deleted from the object at a/b,
  // which itself remains. Null becomes undefined so that the callers' defaults apply, and numbers
  // become text for parseInt.
  if (!path) {
    return undefined;
  }
  const segments = path.split('/');
  const name = segments.pop()!;
  const owner = _Helper.drillDown(entity, segments);
  const value = owner?.[name];
  if (owner) {
    delete owner[name];
  }
  return value === undefined || value === null ? undefined : String(value);
}
