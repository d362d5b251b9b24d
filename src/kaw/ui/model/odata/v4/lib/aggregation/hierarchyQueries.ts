/** What the service is asked for where a list shows a tree: `$apply` with the functions on hierarchies. */
import _Helper from '../_Helper.ts';
import type { MetadataValue, QueryOptions } from '../queryOptions.ts';
import type { Aggregation } from './Aggregation.ts';

/**
 * The hierarchy qualifier is appended directly to this term, while the prefix below serves both
 * the TopLevels function and the annotation terms.
 */
const STANDARD_TERM = '@Org.OData.Aggregation.V1.RecursiveHierarchy#';
const VOCABULARY = 'com.kaw.vocabularies.Hierarchy.v1.';

/**
 * Each name is also a key: with a leading $ on the aggregation, and as it stands or with Property
 * behind it in the annotation.
 */
type ComputedProperty = 'DistanceFromRoot' | 'DrillState' | 'LimitedDescendantCount';

/** Nodes that are shown below their parent, wherever the service has them among its children. */
export interface OutOfPlaceGroup {
  /** Absent for roots. */
  parentPredicate?: string;
  parentFilter?: string;
  nodeFilters: string[];
  nodePredicates: string[];
}

/**
 * The builder writes what it looks up, and the default for expandTo, onto the aggregation it is
 * given. The two callers in this object that reduce the aggregation pass a shallow copy, so these
 * notes do not reach the original.
 */
const hierarchyQueries = {
  /** The top of the tree, or what lies below the nodes that `$$filterBeforeAggregate` selects. */
  buildApply4Hierarchy(
    aggregation: Aggregation,
    queryOptions?: QueryOptions,
    allLevels = false,
  ): QueryOptions {
    const node = findNodeProperty(aggregation, !!queryOptions);
    // Filter and parent filter leave the copied options because they go into $apply. The rest
    // becomes the result, so the caller's object keeps its entries.
    const { $filter, $$filterBeforeAggregate: parentFilter, ...options } = { ...queryOptions };
    const { $path: path = '', hierarchyQualifier: qualifier, search } = aggregation;
    const result: QueryOptions = options;
    const computed: ComputedProperty[] = [];
    let apply = '';

    if (options.$select) {
      // The new array matters beyond removing duplicates: selectComputed pushes into it later, and
      // the caller's $select must not grow with each call.
      result.$select = [...new Set([...options.$select, node])];
      aggregation.$Actions ??= readAnnotation(aggregation, 'RecursiveHierarchyActions');
    }

    const matching = [
      ...($filter ? [`filter(${$filter})`] : []),
      ...(search ? [`search(${search})`] : []),
    ];
    // Matching nodes are kept together with their ancestors, so that the result is still a tree.
    // Filter A and search B give filter(A)/search(B) as the start set, and "keep start" retains
    // the matches themselves.
    if (matching.length > 0) {
      apply += `ancestors($root${path},${qualifier},${node},${matching.join('/')},keep start)/`;
    }

    const { $orderby } = options;
    delete result.$orderby;
    // Children need no computed distance, because their level follows from the parent's. The 1
    // restricts descendants to direct children, and sorting comes after them, whereas for the top
    // levels it has to come before the function.
    if (parentFilter) {
      apply += `descendants($root${path},${qualifier},${node},filter(${parentFilter})`;
      apply += allLevels ? ')' : ',1)';
      apply += $orderby ? `/orderby(${$orderby})` : '';
    } else {
      aggregation.expandTo ??= 1;
      const { expandTo } = aggregation;
      const expandLevels = allLevels ? undefined : aggregation.$ExpandLevels;
      // With expandTo 2 this yields Levels=2. From MAX_SAFE_INTEGER on, or for all levels, the
      // parameter is left out and the depth is unlimited.
      const parameters = [
        `HierarchyNodes=$root${path}`,
        `HierarchyQualifier='${qualifier}'`,
        `NodeProperty='${node}'`,
        ...(allLevels || expandTo >= Number.MAX_SAFE_INTEGER ? [] : [`Levels=${expandTo}`]),
        ...(expandLevels ? [`ExpandLevels=${expandLevels}`] : []),
      ];
      apply += $orderby ? `orderby(${$orderby})/` : '';
      apply += `${VOCABULARY}TopLevels(${parameters.join(',')})`;
      if (allLevels) {
        computed.push('DistanceFromRoot');
      } else if (expandTo > 1 || expandLevels) {
        // With one level and no ExpandLevels neither property is requested: every node is then a
        // root, and a missing distance is read as 0, which gives level 1.
        computed.push('DistanceFromRoot', 'LimitedDescendantCount');
      }
    }

    selectComputed(aggregation, result, [...computed, 'DrillState']);
    result.$apply = apply;
    return result;
  },

  /** The siblings that the service has, whatever the list lets through. */
  dropFilter(
    aggregation: Aggregation,
    queryOptions: QueryOptions,
    parentFilter?: string,
  ): QueryOptions {
    // Dropping $select as well means that no computed properties are added; a caller has to choose
    // its own.
    const { search, ...unfiltered } = aggregation;
    const { $count, $expand, $filter, $orderby, $select, ...options } = queryOptions;
    // A parent filter left over from the options would lead to the children's branch although the
    // caller named no parent.
    delete options.$$filterBeforeAggregate;
    if (parentFilter) {
      options.$$filterBeforeAggregate = parentFilter;
    }
    return hierarchyQueries.buildApply4Hierarchy(unfiltered, options);
  },

  /** Asks where the nodes and their parents are in the list as the service has it. */
  getQueryOptionsForOutOfPlaceNodesRank(
    groups: OutOfPlaceGroup[],
    aggregation: Aggregation,
    firstLevelOptions: QueryOptions,
  ): QueryOptions {
    const { $count, $orderby, ...options } = firstLevelOptions;
    // A parent shared by groups, or itself out of place, is asked for once. Filters P, A, B and P
    // again become three, which is also the $top below. Sorting makes the text independent of the
    // order of the groups.
    const filters = [
      ...new Set(
        groups.flatMap(({ parentFilter, nodeFilters }) => [
          ...(parentFilter ? [parentFilter] : []),
          ...nodeFilters,
        ]),
      ),
    ].sort();
    const { $DistanceFromRoot, $DrillState, $LimitedDescendantCount, $LimitedRank } = aggregation;

    const result: QueryOptions = {
      ...options,
      $filter: filters.join(' or '),
      $select: [$DistanceFromRoot, $DrillState, $LimitedRank, $LimitedDescendantCount].filter(
        (path) => path !== undefined,
      ),
      $top: filters.length,
    };
    // The keys are needed to match the answered rows to nodes and parents by predicate.
    selectKeys(aggregation, result);
    return result;
  },

  /** Asks for the nodes of one parent. */
  getQueryOptionsForOutOfPlaceNodesData(
    { nodeFilters, parentFilter }: OutOfPlaceGroup,
    aggregation: Aggregation,
    queryOptions: QueryOptions,
  ): QueryOptions {
    const { search, $ExpandLevels, ...plain } = aggregation;
    const { $count, $filter, $orderby, ...options } = queryOptions;
    // One level is enough: a group with a parent gets that parent's direct children, a group
    // without one gets the roots. Search and ExpandLevels are gone, as they would change which
    // nodes are found.
    const result = hierarchyQueries.buildApply4Hierarchy(
      { ...plain, expandTo: 1 },
      { ...options, ...(parentFilter && { $$filterBeforeAggregate: parentFilter }) },
    );
    // This filter stands beside $apply and so works on its result. The copy is sorted because sort
    // would otherwise reorder the group's own array.
    result.$filter = [...nodeFilters].sort().join(' or ');
    result.$top = nodeFilters.length;
    // The drill state comes with the rank request, whose row is merged into the node afterwards.
    result.$select = result.$select?.filter((path) => path !== aggregation.$DrillState);
    return result;
  },
};
export default hierarchyQueries;

/** Without options there is nothing to be asked for yet, so that the name may still be open. */
function findNodeProperty(aggregation: Aggregation, isNeeded: boolean): string {
  if (!aggregation.$NodeProperty && isNeeded) {
    const path = `${aggregation.$metaPath}/${STANDARD_TERM}${aggregation.hierarchyQualifier}`;
    const annotation = readNow(aggregation, path);
    if (annotation) {
      aggregation.$NodeProperty = annotation.NodeProperty.$PropertyPath;
      aggregation.$ParentNavigationProperty =
        annotation.ParentNavigationProperty.$NavigationPropertyPath;
    }
  }
  return aggregation.$NodeProperty ?? '???';
}

function selectComputed(
  aggregation: Aggregation,
  options: QueryOptions,
  names: ComputedProperty[],
): void {
  if (!options.$select) {
    return;
  }
  let annotation: MetadataValue;

  for (const name of names) {
    // A path found once stays on the aggregation. The empty object as fallback keeps the loop from
    // reading missing metadata again for the next name.
    if (!aggregation[`$${name}`]) {
      annotation ??= readAnnotation(aggregation, 'RecursiveHierarchy') ?? {};
      aggregation[`$${name}`] =
        annotation[`${name}Property`]?.$PropertyPath ?? annotation[name]?.$Path;
    }
    const path = aggregation[`$${name}`];
    if (path) {
      options.$select.push(path);
    }
  }
  // The rank is taken to lie beside the drill state if the annotation does not name it:
  // a/b/DrillState gives a/b/LimitedRank, and a path without a slash gives plain LimitedRank.
  // DrillState must therefore have been resolved in the loop before.
  if (annotation && !aggregation.$LimitedRank) {
    const { $DrillState = '' } = aggregation;
    const owner = $DrillState.slice(0, $DrillState.lastIndexOf('/') + 1);
    aggregation.$LimitedRank = annotation.LimitedRank?.$Path ?? `${owner}LimitedRank`;
  }
}

function selectKeys(aggregation: Aggregation, options: QueryOptions): void {
  _Helper.selectKeyProperties(options, readNow(aggregation, `${aggregation.$metaPath}/`));
}

function readAnnotation(aggregation: Aggregation, term: string): MetadataValue {
  const { $metaPath, hierarchyQualifier } = aggregation;
  return readNow(aggregation, `${$metaPath}/@${VOCABULARY}${term}#${hierarchyQualifier}`);
}

/** What is loaded of the metadata. */
function readNow({ $fetchMetadata }: Aggregation, metaPath: string): MetadataValue {
  // Metadata that is still pending or has failed counts as absent; nothing here waits for it.
  const metadata = $fetchMetadata?.(metaPath);
  if (metadata?.isFulfilled()) {
    return metadata.getResult();
  }
  metadata?.caught();
  return undefined;
}
