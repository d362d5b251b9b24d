import type { DrawnElement, Value, Values } from '../../framework/common/svg/Selection.ts';
import Selection from '../../framework/common/svg/Selection.ts';
import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import createNode, { type NodeOf } from './createNode.ts';
import type { Callback, Given, Group } from './groups.ts';
import Motion from './Motion.ts';
import matchData, { type Key, type Match } from './matchData.ts';
import Transition, { type Member } from './Transition.ts';
import valueFor from './valueFor.ts';

/** The data of every group, or what gives each group its own by the datum of its parent. */
// biome-ignore lint/suspicious/noExplicitAny: the caller knows the data of the parent
export type DataOf<T> = readonly T[] | ((parent: any, group: number) => readonly T[]);

/**
 * What classic charts draw with: operations on many nodes at once. Modules are called with a selection
 * of the one node that they draw into.
 *
 * Make one of a node with `NodeSelection.of(node)`. `select` finds one node in each and hands the datum
 * down to it; so do `append` and `insert`. `selectAll` finds a group of nodes in each, however deep they
 * lie; ":scope > .v-bar" finds direct children alone. A value can be given as it is, or as a function
 * that is called on each node with its datum, its index in the group, the group's index in the
 * selection, and the node:
 *
 *     root.selectAll('.v-bar')
 *       .join('rect', bars, { class: 'v-bar' }, (bar) => bar.id)
 *       .attr('x', (bar) => scale(bar.category))
 *       .attr('width', scale.rangeBand());
 *
 * `join` makes exactly one node for each datum, matched by position, or by the key where there is one.
 * The data can be a function of the parent's datum, which joins each group with its own:
 *
 *     root.selectAll('.v-series').join('g', series, { class: 'v-series' })
 *       .selectAll('.v-bar').join('rect', (one) => one.points, { class: 'v-bar' });
 *
 * Where new and old nodes need different care, `data` gives the nodes that stay, with `enter()` for the
 * data without node and `exit()` for the nodes without datum. Entered nodes join the selection:
 *
 *     const bars = root.selectAll('.v-bar').data(points);
 *     bars.exit().remove();
 *     bars.enter().append('rect', { class: 'v-bar', height: 0 });
 *     bars.transition().duration(500).attr('height', (point) => y(point.value));
 *
 * `transition()` moves attributes and styles over time. Its `done` calls once when all nodes have come
 * to rest, whatever interrupted them. Who destroys a chart calls `interrupt()` on its root first.
 *
 * Beside this stand `scale` (ordinal, linear and time) and `createDispatcher` (named events).
 */
export class NodeSelection<E extends DrawnElement = DrawnElement, D = unknown> {
  /** The event that a listener is being told of. */
  static currentEvent: Event | null = null;

  readonly groups: readonly Group<E>[];

  constructor(groups: readonly Group<E>[]) {
    this.groups = groups;
  }

  static of<E extends DrawnElement>(...nodes: E[]): NodeSelection<E> {
    return new NodeSelection([{ parent: null, nodes }]);
  }

  // Finding

  select<C extends DrawnElement = DrawnElement>(selector: string): NodeSelection<C, D> {
    return this._derive((_datum, _index, _group, node) => node.querySelector<C>(selector));
  }

  selectAll<C extends DrawnElement = DrawnElement>(selector: string): NodeSelection<C> {
    const groups = this.nodes().map(
      (node): Group<C> => ({ parent: node, nodes: [...node.querySelectorAll<C>(selector)] }),
    );
    return new NodeSelection(groups);
  }

  /** The nodes that match; the places of the others are left empty. */
  filter(matches: string | Callback<E, D, boolean>): NodeSelection<E, D> {
    return this._derive((datum, index, group, node) => {
      const isIn =
        typeof matches === 'string'
          ? node.matches(matches)
          : matches.call(node, datum, index, group, node);
      return isIn ? node : null;
    });
  }

  /** The first node. */
  node(): E | null {
    for (const { nodes } of this.groups) {
      const first = nodes.find(Boolean);
      if (first) {
        return first;
      }
    }
    return null;
  }

  nodes(): E[] {
    return this.groups.flatMap(({ nodes }) => nodes.filter((node) => node !== undefined));
  }

  size(): number {
    return this.nodes().length;
  }

  isEmpty(): boolean {
    return this.node() === null;
  }

  // Making and removing

  /** A new last child of each node. Attributes given here cost less than those written afterwards. */
  append<Tag extends string>(tag: Tag, attributes?: Values): NodeSelection<NodeOf<Tag>, D> {
    return this._derive((_datum, _index, _group, node) => createNode(node, tag, null, attributes));
  }

  /** A new child of each node before the first one that the selector finds in it, or else the last. */
  insert<Tag extends string>(
    tag: Tag,
    before: string,
    attributes?: Values,
  ): NodeSelection<NodeOf<Tag>, D> {
    return this._derive((_datum, _index, _group, node) =>
      createNode(node, tag, node.querySelector(before), attributes),
    );
  }

  remove(): this {
    return this.each((_datum, _index, _group, node) => node.remove());
  }

  // Joining with data

  datum<T = D>(): T | undefined;
  datum<T>(value: Given<E, D, T>): NodeSelection<E, T>;
  datum(...given: [Given<E, D, unknown>?]): unknown {
    if (given.length === 0) {
      return DataGraphics.getContext(this.node());
    }
    return this._write(given[0], (handle, value) => handle.datum(value));
  }

  /** Gives the nodes their data. The answer has them in the order of the data. */
  data<T>(values: DataOf<T>, key?: Key<T>): JoinedSelection<E, T> {
    const matches = this.groups.map(({ parent, nodes }, group) => {
      const own =
        typeof values === 'function' ? values(DataGraphics.getContext(parent), group) : values;
      return { parent, ...matchData(nodes, own, key) };
    });
    return new JoinedSelection(matches);
  }

  /** Exactly one node for each datum, in the order of the data. New ones get the attributes. */
  join<Tag extends string, T>(
    tag: Tag,
    values: DataOf<T>,
    attributes?: Values,
    key?: Key<T>,
  ): NodeSelection<NodeOf<Tag>, T> {
    // biome-ignore lint/suspicious/noExplicitAny: all nodes that are there have been made with the tag
    const joined = (this as NodeSelection<any>).data(values, key);
    joined.exit().remove();
    joined.enter().append(tag, attributes);
    return joined.order();
  }

  /** Moves the nodes of each group within their parent until they follow each other in their order. */
  order(): this {
    for (const { nodes } of this.groups) {
      let next: E | undefined;
      for (const node of nodes.filter((one) => one !== undefined).reverse()) {
        if (next && node.nextElementSibling !== next && node.parentNode === next.parentNode) {
          next.before(node);
        }
        next = node;
      }
    }
    return this;
  }

  // Reading the first node and writing all

  attr(name: string): string | null;
  attr(name: string, value: Given<E, D, Value>): this;
  attr(name: string, ...given: [Given<E, D, Value>?]): this | string | null {
    if (given.length === 0) {
      return this.node()?.getAttribute(name) ?? null;
    }
    return this._write(given[0], (handle, value) => handle.attr(name, value));
  }

  /** Without a value the answer is the style in force, wherever it comes from. */
  style(name: string): string;
  style(name: string, value: Given<E, D, Value>): this;
  style(name: string, ...given: [Given<E, D, Value>?]): this | string {
    if (given.length === 0) {
      const node = this.node();
      return node ? getComputedStyle(node).getPropertyValue(name) : '';
    }
    return this._write(given[0], (handle, value) => handle.style(name, value));
  }

  /** Several classes are separated by blanks. */
  classed(classes: string): boolean;
  classed(classes: string, present: Given<E, D, boolean>): this;
  classed(classes: string, present?: Given<E, D, boolean>): this | boolean {
    if (present === undefined) {
      const node = this.node();
      return node !== null && new Selection(node).classed(classes);
    }
    return this._write(present, (handle, value) => handle.classed(classes, value));
  }

  text(): string;
  text(value: Given<E, D, Value>): this;
  text(...given: [Given<E, D, Value>?]): this | string {
    if (given.length === 0) {
      return this.node()?.textContent ?? '';
    }
    return this._write(given[0], (handle, value) => handle.text(value));
  }

  // Working with the nodes

  each(work: Callback<E, D, unknown>): this {
    this.groups.forEach(({ nodes }, group) => {
      nodes.forEach((node, index) => {
        if (node) {
          work.call(node, DataGraphics.getContext(node) as D, index, group, node);
        }
      });
    });
    return this;
  }

  /** Hands the selection to a function or a module, and goes on with it. */
  call<A extends unknown[]>(work: (selection: this, ...args: A) => unknown, ...args: A): this {
    work(this, ...args);
    return this;
  }

  /** Listens under a name, "type" or "type.namespace". A node has one listener of a name; null removes it. */
  on<T extends Event = Event>(
    name: string,
    listener: ((event: T, datum: D, node: E) => void) | null,
    capture = false,
  ): this {
    return this.each((_datum, _index, _group, node) => {
      const call = (event: T) => {
        const outer = NodeSelection.currentEvent;
        NodeSelection.currentEvent = event;
        try {
          listener!(event, DataGraphics.getContext(node) as D, node);
        } finally {
          NodeSelection.currentEvent = outer;
        }
      };
      new Selection(node).on(name, listener && call, capture);
    });
  }

  transition(): Transition<E, D> {
    const members: Member<E, D>[] = [];
    this.each((datum, index, group, node) => members.push({ node, datum, index, group }));
    return new Transition(members);
  }

  /** Ends the transitions of the nodes and of all in them where they are. */
  interrupt(): this {
    Motion.interrupt(new Set(this.nodes()));
    return this;
  }

  private _write<V>(
    value: Given<E, D, V>,
    write: (handle: Selection<E>, value: V) => unknown,
  ): this {
    return this.each((datum, index, group, node) => {
      write(new Selection(node), valueFor(value, datum, index, group, node));
    });
  }

  /** At most one node for each, at the same place, with the same datum. */
  private _derive<C extends DrawnElement>(find: Callback<E, D, C | null>): NodeSelection<C, D> {
    const groups = this.groups.map(
      ({ parent, nodes }): Group<C> => ({ parent, nodes: new Array(nodes.length) }),
    );

    this.each((datum, index, group, node) => {
      const found = find.call(node, datum, index, group, node);
      if (found) {
        groups[group].nodes[index] = found;
        if (datum !== undefined) {
          DataGraphics.setDatum(found, datum);
        }
      }
    });
    return new NodeSelection(groups);
  }
}

type GroupMatch<E, D> = Match<E, D> & { parent: Element | null };

/** The nodes that stay, with those that came and went. */
class JoinedSelection<E extends DrawnElement, D> extends NodeSelection<E, D> {
  private readonly _matches: readonly GroupMatch<E, D>[];

  constructor(matches: readonly GroupMatch<E, D>[]) {
    super(matches.map(({ parent, present }) => ({ parent, nodes: present })));
    this._matches = matches;
  }

  /** The data without node. What is appended for them becomes part of this selection. */
  enter(): Newcomers<E, D> {
    return new Newcomers(this._matches);
  }

  /** The nodes without datum; they still hold their former one. */
  exit(): NodeSelection<E> {
    return new NodeSelection(
      this._matches.map(({ parent, surplus }) => ({ parent, nodes: surplus })),
    );
  }
}

class Newcomers<E extends DrawnElement, D> {
  private readonly _matches: readonly GroupMatch<E, D>[];

  constructor(matches: readonly GroupMatch<E, D>[]) {
    this._matches = matches;
  }

  /** A node for each datum, before the node of the next datum that has one, or else the last child. */
  append<Tag extends string>(tag: Tag, attributes?: Values): NodeSelection<NodeOf<Tag>, D> {
    const groups = this._matches.map(({ parent, present, missing }) => {
      const nodes: (NodeOf<Tag> | undefined)[] = new Array(present.length);
      let next: Element | null = null;

      for (let index = present.length - 1; index >= 0; index--) {
        if (missing.has(index)) {
          const node = createNode(parent!, tag, next, attributes);
          DataGraphics.setDatum(node, missing.get(index));
          nodes[index] = node;
          present[index] = node as DrawnElement as E;
        }
        next = present[index] ?? next;
      }
      return { parent, nodes };
    });
    return new NodeSelection(groups);
  }
}

export default NodeSelection;
