/**
 * What the user has made of a tree: which nodes are expanded or collapsed unlike the others, and which ones are shown
 * at the top of their parent's children although the service has them elsewhere. It outlives reading the tree again.
 */

import _Helper from '../_Helper.ts';
import type { Entity } from '../cache/types.ts';
import type { OutOfPlaceGroup } from './hierarchyQueries.ts';
import nodes from './nodes.ts';

interface Expansion {
  nodeId: unknown;
  filter: string;
  /** How many levels below the node are shown; null for all. */
  levels: number | null;
  /** What a collapse has taken the place of; absent `levels` for what the service does by itself. */
  before?: { levels?: number | null };
}

interface OutOfPlaceNode {
  filter: string;
  /** Both are absent for a root. */
  parentPredicate?: string;
  parentFilter?: string;
}

export class TreeState {
  private readonly nodeProperty: () => string;
  private readonly getKeyFilter: (node: Entity) => string;
  private readonly expansions = new Map<string, Expansion>();
  private readonly outOfPlace = new Map<string, OutOfPlaceNode>();

  constructor(nodeProperty: () => string, getKeyFilter: (node: Entity) => string) {
    this.nodeProperty = nodeProperty;
    this.getKeyFilter = getKeyFilter;
  }

  /** Expanding a node that was collapsed before shows again what was below it. */
  expand(node: Entity, levels = 1): void {
    const predicate = nodes.getPredicate(node);
    const before = levels === 1 ? this.expansions.get(predicate)?.before : undefined;
    if (before && before.levels === undefined) {
      this.expansions.delete(predicate);
    } else {
      const shown = levels >= Number.MAX_SAFE_INTEGER ? null : levels;
      this.set(node, { levels: before ? before.levels! : shown });
    }
  }

  /** With `all` nothing below is expanded any more when the node is; `isNested` tells of the nodes there. */
  collapse(node: Entity, all = false, isNested = false): void {
    const predicate = nodes.getPredicate(node);
    const known = this.expansions.get(predicate);
    if (isNested) {
      this.expansions.delete(predicate);
    } else {
      const before = known ? { levels: known.levels } : {};
      this.set(node, { levels: 0, ...(!all && { before }) });
    }
  }

  delete(node: Entity): void {
    this.deleteExpandInfo(node);
    this.deleteOutOfPlace(nodes.getPredicate(node));
  }

  reset(): void {
    this.expansions.clear();
    this.outOfPlace.clear();
  }

  /** Takes back what is done to the nodes until the answer is called. */
  remember(...changing: Entity[]): () => void {
    const states = changing.map(nodes.getPredicate).map((predicate) => ({
      predicate,
      expansion: this.expansions.get(predicate),
      place: this.outOfPlace.get(predicate),
    }));
    return () => {
      for (const { predicate, expansion, place } of states) {
        restore(this.expansions, predicate, expansion);
        restore(this.outOfPlace, predicate, place);
      }
    };
  }

  getExpandLevels(): string | undefined {
    const levels = [...this.expansions.values()].map((each) => ({
      NodeID: each.nodeId,
      Levels: each.levels,
    }));
    return levels.length > 0 ? JSON.stringify(levels) : undefined;
  }

  /** Of the nodes of which something is remembered. */
  getExpandFilters(accepts: (predicate: string) => boolean): string[] {
    return [...this.expansions]
      .filter(([predicate]) => accepts(predicate))
      .map(([, { filter }]) => filter);
  }

  deleteExpandInfo(node: Entity): void {
    this.expansions.delete(nodes.getPredicate(node));
  }

  // out of place

  setOutOfPlace(node: Entity, parent?: Entity): void {
    // the latest comes first
    this.deleteOutOfPlace(nodes.getPredicate(node));
    this.outOfPlace.set(nodes.getPredicate(node), {
      filter: this.getKeyFilter(node),
      ...(parent && {
        parentPredicate: nodes.getPredicate(parent),
        parentFilter: this.getKeyFilter(parent),
      }),
    });
  }

  getOutOfPlaceCount(): number {
    return this.outOfPlace.size;
  }

  getOutOfPlacePredicates(): string[] {
    return [...this.outOfPlace.keys()];
  }

  getOutOfPlace(predicate: string): OutOfPlaceNode | undefined {
    return this.outOfPlace.get(predicate);
  }

  getOutOfPlaceGroupedByParent(): OutOfPlaceGroup[] {
    const groups = new Map<string | undefined, OutOfPlaceGroup>();
    for (const [predicate, { filter, parentPredicate, parentFilter }] of this.outOfPlace) {
      const group = groups.get(parentPredicate) ?? {
        ...(parentPredicate && { parentPredicate, parentFilter }),
        nodeFilters: [],
        nodePredicates: [],
      };
      group.nodeFilters.push(filter);
      group.nodePredicates.push(predicate);
      groups.set(parentPredicate, group);
    }
    return [...groups.values()];
  }

  deleteOutOfPlace(predicate: string): void {
    this.outOfPlace.delete(predicate);
  }

  resetOutOfPlace(): void {
    this.outOfPlace.clear();
  }

  private set(node: Entity, expansion: Pick<Expansion, 'levels' | 'before'>): void {
    const predicate = nodes.getPredicate(node);
    if (!predicate) {
      // the service does not know the node yet
      return;
    }
    this.expansions.set(predicate, {
      nodeId: _Helper.drillDown(node, this.nodeProperty()),
      filter: this.getKeyFilter(node),
      ...expansion,
    });
  }
}
export default TreeState;

function restore<Value>(map: Map<string, Value>, key: string, value: Value | undefined): void {
  if (value === undefined) {
    map.delete(key);
  } else {
    map.set(key, value);
  }
}
