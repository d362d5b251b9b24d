import TypeUtils from '../../../framework/common/util/TypeUtils.ts';
import type { FeedValueCell, SelectionContext } from '../../data/types.ts';

type Member = FeedValueCell['val'];

export interface GraphNode {
  key: Member;
  val: Member;
  /** Of each place in the data where it comes up. */
  ctx: SelectionContext[];
  info: FeedValueCell['info'][];

  // what the layout adds
  index: number;
  /** How many links end here. */
  weight: number;
  x?: number;
  y?: number;
  /** Where it was before; the difference is its speed. */
  px?: number;
  py?: number;
  /** It stays where it was before. */
  fixed?: boolean;
  /** It follows the pointer, which is here. */
  onDrag?: boolean;
  eventX?: number;
  eventY?: number;
}

/** By the indexes of its nodes, until the layout puts the nodes themselves there. */
export interface GraphLink {
  source: number | GraphNode;
  target: number | GraphNode;
}

/** Nodes, each with a name of its own, and which of them belong together. */
export class Graph {
  nodes: GraphNode[] = [];
  links: GraphLink[] = [];
  /** From the text of a key to the node's index. */
  nodesMap = new Map<string, number>();
  /** By node, the indexes of those that are linked to it. */
  linksMap: number[][] = [];

  clear(): this {
    this.nodes = [];
    this.links = [];
    this.nodesMap.clear();
    return this;
  }

  /** A node that is there already gets the new context and info beside its own. */
  addNode({ key, ctx, info }: Pick<FeedValueCell, 'ctx' | 'info'> & { key: Member }): this {
    if (this.isNoValue(key)) {
      return this;
    }
    const present = this.nodes[this._indexOf(key)];
    if (present) {
      present.ctx.push(ctx);
      present.info.push(info);
      return this;
    }

    const index = this.nodes.length;
    this.nodes.push({ key, val: key, ctx: [ctx], info: [info], index, weight: 0 });
    this.nodesMap.set(String(key), index);
    this.linksMap[index] = [];
    return this;
  }

  /** Nodes are linked once, whatever the direction, and never to themselves. */
  addLink(sourceKey: Member, targetKey: Member): this {
    const [source, target] = [this._indexOf(sourceKey), this._indexOf(targetKey)];

    if (source >= 0 && target >= 0 && source !== target && !this.hasLink(source, target)) {
      this.links.push({ source, target });
      this.setLinksMap(source, target);
    }
    return this;
  }

  getRelatedNodes(index: number): number[] {
    return this.linksMap[index];
  }

  hasNode(key: Member): boolean {
    return this._indexOf(key) >= 0;
  }

  hasLink(one: number, other: number): boolean {
    return this.linksMap[one].includes(other);
  }

  setLinksMap(one: number, other: number): void {
    this.linksMap[one].push(other);
    this.linksMap[other].push(one);
  }

  isNoValue(value: unknown): value is null | undefined {
    return !TypeUtils.isExist(value);
  }

  private _indexOf(key: Member): number {
    return this.isNoValue(key) ? -1 : (this.nodesMap.get(String(key)) ?? -1);
  }
}

export default Graph;
