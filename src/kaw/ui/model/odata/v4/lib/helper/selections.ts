/** Combines, restricts and nests what `$select` and `$expand` of query options ask for. */

import Log from '../../../../../../base/Log.ts';
import isEmptyObject from '../../../../../../base/util/isEmptyObject.ts';
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { BindingParameters } from '../../../../Binding.ts';
import type {
  FetchMetadata,
  MetadataValue,
  QueryOptions,
  StructuredType,
} from '../queryOptions.ts';
import paths from './paths.ts';
import predicates from './predicates.ts';

/** The selected properties by name; true stands for a whole value with all below it. */
export type SelectTree = true | { [name: string]: SelectTree };

const COMPONENT = 'kaw.ui.model.odata.v4.lib._Helper';
const MESSAGES = '@com.kaw.vocabularies.Common.v1.Messages';
const FILTERS = ['$filter', '$$filterBeforeAggregate', '$$filterOnAggregate'] as const;

const selections = {
  buildSelect(selected?: string[]): SelectTree {
    if (!selected || selected.includes('*')) {
      return true;
    }
    // names come from outside, so the tree has no members but theirs
    const tree: { [name: string]: SelectTree } = Object.create(null);
    for (const path of selected) {
      addToTree(tree, paths.withoutCasts(path).split('/'));
    }
    return tree;
  },

  addToSelect(options: QueryOptions, added: string[]): void {
    const selected = (options.$select ??= []);
    for (const path of added) {
      if (!selected.includes(path)) {
        selected.push(path);
      }
    }
  },

  /** Not for options whose missing `$select` means all properties: they get one that holds the keys. */
  selectKeyProperties(options: QueryOptions, type: StructuredType | undefined): void {
    selections.addToSelect(options, predicates.getKeyPaths(type));
  },

  /** Extends the target by what the source asks for. */
  aggregateExpandSelect(target: QueryOptions, source: QueryOptions): void {
    if (source.$select) {
      selections.addToSelect(target, source.$select);
    }
    if (source.$expand) {
      const expanded = (target.$expand ??= {});
      for (const [path, options] of Object.entries(source.$expand)) {
        if (Object.hasOwn(expanded, path) && expanded[path]) {
          selections.aggregateExpandSelect(expanded[path], options ?? {});
        } else {
          expanded[path] = options;
        }
      }
    }
  },

  /** All selected paths, also within what is expanded. */
  convertExpandSelectToPaths(options: QueryOptions): string[] {
    return [
      ...(options.$select ?? []),
      ...Object.entries(options.$expand ?? {}).flatMap(([path, nested]) =>
        selections
          .convertExpandSelectToPaths(nested ?? {})
          .map((nestedPath) => `${path}/${nestedPath}`),
      ),
    ];
  },

  /** Adds to the set those of the paths that are at or below one of the ancestors. */
  addChildrenWithAncestor(list: string[], ancestors: string[], set: Record<string, true>): void {
    for (const path of list.filter((one) => isAtOrBelow(one, ancestors))) {
      set[path] = true;
    }
  },

  isSelected(path: string, options?: QueryOptions): boolean {
    if (!options) {
      return false;
    }
    for (const [expanded, nested] of Object.entries(options.$expand ?? {})) {
      const rest = paths.getRelativePath(path, expanded);
      if (rest) {
        return selections.isSelected(rest, nested ?? {});
      }
    }
    const { $select: selected } = options;
    return (
      !selected ||
      selected.includes('*') ||
      selected.some((ancestor) => paths.hasPathPrefix(path, ancestor))
    );
  },

  /** Follows the path through what is expanded; empty where nothing applies. */
  getQueryOptionsForPath(options: QueryOptions | undefined, path: string): QueryOptions {
    let found = options ?? {};
    let expanded = '';

    for (const segment of paths.getMetaPath(path).split('/').filter(Boolean)) {
      expanded = paths.buildPath(expanded, segment);
      if (Object.hasOwn(found.$expand ?? {}, expanded)) {
        found = found.$expand![expanded] ?? {};
        expanded = '';
      }
    }
    return expanded ? {} : found;
  },

  /**
   * Restricts the options to what has to be read again when the properties at the paths have changed;
   * null when that is nothing. The metadata has to be loaded.
   */
  intersectQueryOptions(
    options: QueryOptions,
    changed: string[],
    fetchMetadata: FetchMetadata,
    metaPath: string,
    prefix = '',
    withMessages?: boolean,
  ): QueryOptions | null {
    if (changed.includes('')) {
      throw new Error('Unsupported empty navigation property path');
    }

    const messagesPath = withMessages
      ? readNow(fetchMetadata, `${metaPath}/${MESSAGES}/$Path`)
      : undefined;
    const $select = intersectSelect(options.$select, changed, messagesPath, (path, from) =>
      isStructural(path, from, fetchMetadata, metaPath),
    );

    const $expand: Record<string, QueryOptions> = {};
    for (const [path, nested] of Object.entries(options.$expand ?? {})) {
      const kept = isAtOrBelow(path, changed)
        ? nested
        : intersectExpanded(path, nested ?? {}, changed, fetchMetadata, metaPath, prefix);
      if (kept !== null) {
        $expand[path] = kept;
      }
    }

    if ($select.length === 0 && isEmptyObject($expand)) {
      return null;
    }
    const result: QueryOptions = { ...options, $select, $expand };
    if (isEmptyObject($expand)) {
      delete result.$expand;
    }
    const owner = readNow(fetchMetadata, metaPath);
    if (owner?.$kind === 'NavigationProperty' && !owner.$isCollection) {
      selections.selectKeyProperties(result, readNow(fetchMetadata, `${metaPath}/`));
    }
    return result;
  },

  /** The options themselves, or a copy when the order or one of the three filters differs. */
  mergeQueryOptions(
    options: QueryOptions | undefined,
    order?: string,
    filters?: (string | undefined)[],
  ): QueryOptions | undefined {
    const changes = Object.entries({
      $orderby: order,
      ...(filters && Object.fromEntries(FILTERS.map((name, index) => [name, filters[index]]))),
    }).filter(([name, value]) => value && value !== options?.[name]);

    return changes.length > 0 ? { ...options, ...Object.fromEntries(changes) } : options;
  },

  /**
   * The options with which a parent reads what a child binding at the path needs; absent when it
   * cannot. The metadata has to be loaded.
   */
  wrapChildQueryOptions(
    parentMetaPath: string,
    childPath: string,
    childOptions: QueryOptions,
    fetchMetadata: FetchMetadata,
    withoutKeys?: boolean,
  ): QueryOptions | undefined {
    if (childPath === '') {
      return childOptions;
    }

    const result: QueryOptions = {};
    let level = result;
    let metaPath = parentMetaPath;
    let pending = '';
    const segments = childPath.split('/');

    for (const [index, segment] of segments.entries()) {
      metaPath = paths.buildPath(metaPath, segment);
      pending = paths.buildPath(pending, segment);
      const kind = segment.endsWith('*') ? 'Property' : readNow(fetchMetadata, metaPath)?.$kind;

      if (kind === 'NavigationProperty') {
        const isLast = index === segments.length - 1;
        const nested = isLast ? childLevel(childOptions, withoutKeys) : {};
        if (!withoutKeys) {
          selections.selectKeyProperties(nested, readNow(fetchMetadata, `${metaPath}/`));
        }
        level.$expand = { [pending]: nested };
        level = nested;
        pending = '';
      } else if (kind !== 'Property' && !(kind && paths.isTypeCast(segment))) {
        return undefined;
      }
    }

    const { $select, $expand, ...others } = childOptions;
    if (pending && !isEmptyObject(others)) {
      Log.error(
        `Failed to enhance query options for auto-$expand/$select as the child binding has query options, but its path '${childPath}' points to a structural property`,
        JSON.stringify(childOptions),
        COMPONENT,
      );
      return undefined;
    }
    if (pending) {
      // all of a collection is read, since not every service can select within one
      const isCollection = !!readNow(fetchMetadata, metaPath)?.$isCollection;
      selections.aggregateExpandSelect(
        level,
        selections.nest(pending, { $select: isCollection ? [] : $select, $expand }),
      );
    }
    if ('$apply' in childOptions) {
      Log.debug(
        `Cannot wrap $apply into $expand: ${childPath}`,
        JSON.stringify(childOptions),
        COMPONENT,
      );
      return undefined;
    }
    return result;
  },

  /** What is selected and expanded of a complex value, as its owner asks for it. */
  nest(path: string, { $select, $expand = {} }: QueryOptions): QueryOptions {
    const expanded = Object.entries($expand).map(([below, nested]) => [`${path}/${below}`, nested]);
    return {
      $select: $select?.length ? $select.map((below) => `${path}/${below}`) : [path],
      ...(expanded.length > 0 && { $expand: Object.fromEntries(expanded) }),
    };
  },

  /** The property at the path, once its type is loaded too; nothing when the path leads to none. */
  fetchPropertyAndType(fetchMetadata: FetchMetadata, metaPath: string): SyncPromise<MetadataValue> {
    return fetchMetadata(metaPath).then((property) => {
      const isProperty =
        property?.$kind === 'Property' ||
        property?.$kind === 'NavigationProperty' ||
        (!!property && paths.isTypeCast(metaPath.slice(metaPath.lastIndexOf('/') + 1)));
      return isProperty
        ? fetchMetadata(`${metaPath}/`).then(() => property)
        : SyncPromise.resolve(undefined);
    });
  },

  /** Whether data is aggregated, and not just shown as a hierarchy. */
  isDataAggregation(parameters?: BindingParameters): boolean {
    const aggregation = parameters?.$$aggregation;
    return !!aggregation && !aggregation.hierarchyQualifier;
  },
};
export default selections;

/** A path that selects a whole value takes the place of those that select parts of it. */
function addToTree(tree: { [name: string]: SelectTree }, [name = '', ...rest]: string[]): void {
  if (rest.length === 0 || rest[0] === '*') {
    tree[name] = true;
    return;
  }
  const subtree = (tree[name] ??= Object.create(null) as SelectTree);
  if (subtree !== true) {
    addToTree(subtree, rest);
  }
}

function intersectSelect(
  selected: string[] | undefined,
  changed: string[],
  messagesPath: string | undefined,
  isStructuralFrom: (path: string, firstChecked: number) => boolean,
): string[] {
  if (changed.includes('*')) {
    // who selects nothing reads all
    return [...new Set([...(selected ?? ['*']), ...(messagesPath ? [messagesPath] : [])])];
  }
  if (!selected || selected.includes('*')) {
    return changed.filter((path) => isStructuralFrom(path, 0));
  }

  const set: Record<string, true> = {};
  selections.addChildrenWithAncestor(changed, selected, set);
  selections.addChildrenWithAncestor(selected, changed, set);
  if (messagesPath && changed.includes(messagesPath)) {
    set[messagesPath] = true;
  }
  return Object.keys(set).filter((path) => isStructuralFrom(path, 1));
}

/** Whether the path leads through properties only, from the given segment on. */
function isStructural(
  path: string,
  firstChecked: number,
  fetchMetadata: FetchMetadata,
  metaPath: string,
): boolean {
  const segments = path.split('/');
  return segments.every(
    (segment, index) =>
      index < firstChecked ||
      segment === '$count' ||
      paths.isTypeCast(segment) ||
      readNow(fetchMetadata, `${metaPath}/${segments.slice(0, index + 1).join('/')}`)?.$kind ===
        'Property',
  );
}

function intersectExpanded(
  path: string,
  options: QueryOptions,
  changed: string[],
  fetchMetadata: FetchMetadata,
  metaPath: string,
  prefix: string,
): QueryOptions | null {
  const below = paths.stripPathPrefix(path, changed);
  const expandedPath = `${metaPath}/${path}`;

  if (below.length === 0) {
    return null;
  }
  if (readNow(fetchMetadata, expandedPath)?.$isCollection) {
    throw new Error(`Unsupported collection-valued navigation property ${expandedPath}`);
  }
  return selections.intersectQueryOptions(
    options,
    below,
    fetchMetadata,
    expandedPath,
    paths.buildPath(prefix, path),
  );
}

function isAtOrBelow(path: string, ancestors: string[]): boolean {
  return ancestors.some((ancestor) => path === ancestor || path.startsWith(`${ancestor}/`));
}

function childLevel(options: QueryOptions, isShared?: boolean): QueryOptions {
  return isShared
    ? options
    : { ...options, ...(options.$select && { $select: [...options.$select] }) };
}

/** What is loaded of the metadata; what is not yet there counts as missing. */
function readNow(fetchMetadata: FetchMetadata, metaPath: string): MetadataValue {
  const metadata = fetchMetadata(metaPath);
  if (metadata.isFulfilled()) {
    return metadata.getResult();
  }
  metadata.caught();
  return undefined;
}
