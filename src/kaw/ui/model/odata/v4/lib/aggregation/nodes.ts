/**
 * The rows of a list that shows sums or a tree. Each knows its level, whether it is expanded, and privately where it
 * comes from. A placeholder stands for a row that has not been read: its level is 0 while that is open.
 */
import _Helper from '../_Helper.ts';
import type { CollectionCache } from '../cache/CollectionCache.ts';
import type { Entity } from '../cache/types.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { Aggregation } from './Aggregation.ts';

/** Rows that a collapse has taken out, and where their node was then. */
export interface Spliced extends Array<Entity> {
  $level?: number;
  $rank?: number;
  /** Something has changed since, so that they must be read again. */
  $stale?: boolean;
}

const { IS_EXPANDED, IS_TOTAL, IS_TRANSIENT, LEVEL, NO_DATA, PRIVATE } = clientAnnotations;
const EXPANDED = { [IS_EXPANDED]: true };
const COLLAPSED = { [IS_EXPANDED]: false };

const nodes = {
  getRank: (row: Entity): number | undefined => _Helper.getPrivateAnnotation(row, 'rank'),

  /** How many rows of the first level belong to the node. */
  countBelow: (row: Entity): number => _Helper.getPrivateAnnotation(row, 'descendants', 0),

  getParentCache: (row: Entity): CollectionCache => _Helper.getPrivateAnnotation(row, 'parent'),

  getPredicate: (row: Entity): string => _Helper.getPrivateAnnotation(row, 'predicate'),

  /** Also of a node that the service does not know yet. */
  getCurrentPredicate: (row: Entity): string =>
    nodes.getPredicate(row) ?? _Helper.getPrivateAnnotation(row, 'transientPredicate'),

  /** What the service knows of the entity, without its place in the tree. */
  dataOf(row: Entity): Entity {
    const lasting = Object.entries(row).filter(([name]) => !/^@\$zt5\.(?:_|node\.)/.test(name));
    return Object.fromEntries(lasting);
  },

  /** True for one that was never read, 1 for one that has been. */
  isPlaceholder: (row: Entity): true | 1 | undefined =>
    _Helper.getPrivateAnnotation(row, 'placeholder'),

  createPlaceholder(level: number, rank: number, parent: CollectionCache): Entity {
    const placeholder: Entity = { [LEVEL]: level };
    _Helper.setPrivateAnnotation(placeholder, 'placeholder', true);
    _Helper.setPrivateAnnotation(placeholder, 'rank', rank);
    _Helper.setPrivateAnnotation(placeholder, 'parent', parent);
    return placeholder;
  },

  /** What the row does not have by its kind is marked, so that nobody asks for it. */
  setAnnotations(
    row: Entity,
    isExpanded: boolean | undefined,
    isTotal: boolean | undefined,
    level: number,
    properties?: (string | string[])[] | null,
  ): void {
    setAnnotation(row, IS_EXPANDED, isExpanded);
    setAnnotation(row, IS_TOTAL, isTotal);
    row[LEVEL] = level;
    for (const property of properties ?? []) {
      if (Array.isArray(property)) {
        createMissing(row, property);
      } else if (!Object.hasOwn(row, property)) {
        row[property] = null;
        row[property + NO_DATA] = true;
      }
    }
  },

  /** Answers what the row knew of its place in the list, and leaves it only its key. */
  takePlace(row: Entity): Entity {
    const place: Entity = {};
    for (const name of [IS_EXPANDED, LEVEL, PRIVATE].filter((each) => each in row)) {
      place[name] = row[name];
      delete row[name];
    }
    _Helper.setPrivateAnnotation(row, 'predicate', nodes.getPredicate(place));
    return place;
  },

  // subtotals: the row of an expanded group need not show them

  /** What changes in a group's row when it is expanded. */
  getOrCreateExpandedObject(aggregation: Aggregation, group: Entity): Entity {
    if (aggregation.subtotalsAtBottomOnly === undefined) {
      return EXPANDED;
    }
    const known = _Helper.getPrivateAnnotation<Entity | undefined>(group, 'expanded');
    if (known) {
      return known;
    }
    const collapsed: Entity = { ...COLLAPSED };
    const expanded: Entity = { ...EXPANDED };
    _Helper.setPrivateAnnotation(group, 'collapsed', collapsed);
    _Helper.setPrivateAnnotation(group, 'expanded', expanded);
    const movesDown = aggregation.subtotalsAtBottomOnly;
    nodes.extractSubtotals(aggregation, group, collapsed, movesDown ? expanded : null);
    return expanded;
  },

  getCollapsedObject(group: Entity): Entity {
    return _Helper.getPrivateAnnotation(group, 'collapsed', COLLAPSED);
  },

  extractSubtotals(
    { aggregate = {}, groupLevels = [] }: Aggregation,
    group: Entity,
    collapsed: Entity,
    expanded: Entity | null,
  ): void {
    for (const [alias, { subtotals, unit }] of Object.entries(aggregate)) {
      if (!subtotals) {
        continue;
      }
      collapsed[alias] = group[alias];
      if (expanded) {
        expanded[alias] = null;
      }
      if (unit) {
        collapsed[unit] = group[unit];
        const level = groupLevels.indexOf(unit);
        if (expanded && (level < 0 || level >= group[LEVEL])) {
          expanded[unit] = null;
        }
      }
    }
  },

  removeZT5grand__(total: Entity): void {
    for (const name of Object.keys(total)) {
      if (name.startsWith('ZT5grand__')) {
        total[name.slice('ZT5grand__'.length)] = total[name];
        delete total[name];
      }
    }
  },

  // reading again

  /** What the client knows of the place goes on with the row that has been read for it. */
  beforeOverwritePlaceholder(
    placeholder: Entity,
    row: Entity,
    parent: CollectionCache | undefined,
    rank: number | undefined,
    nodeProperty: string | undefined,
  ): void {
    const kind = nodes.isPlaceholder(placeholder);
    if (!kind) {
      throw new Error('Unexpected element');
    }
    const level = placeholder[LEVEL];
    if (
      nodes.getParentCache(placeholder) !== parent ||
      nodes.getRank(placeholder) !== rank ||
      (level && level !== row[LEVEL])
    ) {
      throw new Error('Wrong placeholder');
    }
    for (const name of ['descendants', 'predicate']) {
      const expected = _Helper.getPrivateAnnotation(placeholder, name);
      if (expected && expected !== _Helper.getPrivateAnnotation(row, name)) {
        throw new Error(`Unexpected structural change: ${name}`);
      }
    }
    nodes.checkNodeProperty(placeholder, row, nodeProperty);

    for (const name of ['cache', 'context', 'spliced']) {
      if (_Helper.hasPrivateAnnotation(placeholder, name)) {
        const value = _Helper.getPrivateAnnotation(placeholder, name);
        _Helper.setPrivateAnnotation(row, name, value);
      }
    }
    if (IS_TRANSIENT in placeholder) {
      row[IS_TRANSIENT] = false;
    }
    if (kind === 1) {
      if (IS_EXPANDED in placeholder !== IS_EXPANDED in row) {
        throw new Error('Not a leaf anymore (or vice versa)');
      }
      if (IS_EXPANDED in placeholder) {
        row[IS_EXPANDED] = placeholder[IS_EXPANDED];
      }
    }
  },

  /** A place that is known to be a node's can't become another's. */
  checkNodeProperty(placeholder: Entity, row: Entity, nodeProperty: string | undefined): void {
    const expected = nodeProperty && _Helper.drillDown(placeholder, nodeProperty);
    if (expected && expected !== _Helper.drillDown(row, nodeProperty)) {
      throw new Error(`Unexpected structural change: ${nodeProperty}`);
    }
  },

  /** What lies below the node must be read again when it is expanded. */
  markSplicedStale(row: Entity): void {
    const spliced = _Helper.getPrivateAnnotation<Spliced | undefined>(row, 'spliced');
    if (spliced) {
      spliced.$stale = true;
    }
  },

  /** The rows that collapses have taken out; without `isDeep` only those that stood below the given ones then. */
  listHidden(rows: Entity[], isDeep = true): Entity[] {
    return rows.flatMap((row) => {
      const spliced = row && _Helper.getPrivateAnnotation<Spliced | undefined>(row, 'spliced');
      return spliced ? [...spliced, ...(isDeep ? nodes.listHidden(spliced) : [])] : [];
    });
  },

  /** The node will not come back with the rows that a collapse has taken out. */
  removeSpliced(rows: Entity[], node: Entity): void {
    for (const row of rows) {
      const spliced = row && _Helper.getPrivateAnnotation<Spliced | undefined>(row, 'spliced');
      const index = spliced?.indexOf(node) ?? -1;
      if (index >= 0) {
        spliced!.splice(index, 1);
      } else if (spliced) {
        nodes.removeSpliced(spliced, node);
      }
    }
  },

  /**
   * Among the rows of one cache, parents before their children. Nothing where rows that have not been read may hide
   * the sibling, -1 where there is none.
   */
  findPreviousSiblingIndex(rows: (Entity | undefined)[], rank: number): number | undefined {
    const level = rows[rank]![LEVEL];
    let hasHole = false;

    for (let index = rank - 1; index >= 0; index--) {
      const row = rows[index];
      if (!row) {
        hasHole = true;
      } else if (row[LEVEL] === level && index + nodes.countBelow(row) === rank - 1) {
        return index;
      } else if (row[LEVEL] <= level) {
        break;
      }
    }
    return hasHole ? undefined : -1;
  },
};
export default nodes;

function setAnnotation(row: Entity, name: string, value: unknown): void {
  if (value === undefined) {
    delete row[name];
  } else {
    row[name] = value;
  }
}

function createMissing(row: Entity, segments: string[]): void {
  let owner = row;
  segments.forEach((name, index) => {
    if (index < segments.length - 1) {
      owner[name] ??= {};
      owner = owner[name];
    } else if (!Object.hasOwn(owner, name)) {
      owner[name] = null;
      owner[name + NO_DATA] = true;
    }
  });
}
