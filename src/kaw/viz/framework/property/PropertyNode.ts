import isForbiddenName from '../../../base/util/isForbiddenName.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import Definitions, { type Attribute, type PropertyDefinition } from './Definitions.ts';

// biome-ignore lint/suspicious/noExplicitAny: each property has values of its own kind
export type PropertyWatcher<T = any> = (value: T, oldValue: T, path: string) => void;

/** Charts read the same few hundred paths over and over; those of settings from outside have no end. */
const splitPaths = new Map<string, readonly string[]>();
const PATHS_KEPT = 5000;

/**
 * One name in a property tree. It is a leaf while it has a definition, and a leaf may have leaves
 * below it. Nodes are never taken out of the tree, so views may keep them:
 * a node without a leaf at or below it counts as not there.
 */
export class PropertyNode {
  readonly name: string;
  readonly parent: PropertyNode | null;
  definition: PropertyDefinition | undefined = undefined;
  mark = 0;
  watchers: Set<PropertyWatcher> | undefined = undefined;
  private _children: Map<string, PropertyNode> | undefined = undefined;
  /** A node whose children this one is to have copies of, as soon as somebody looks below it. */
  private _model: PropertyNode | undefined = undefined;

  constructor(name = '', parent: PropertyNode | null = null) {
    this.name = name;
    this.parent = parent;
  }

  get path(): string {
    return this.parent?.parent ? `${this.parent.path}.${this.name}` : this.name;
  }

  /** The node at a dotted path below this one; the empty path is this node. */
  find(path?: string | null): PropertyNode | undefined {
    if (!path) {
      return this;
    }
    const child = this._below()?.get(path);
    if (child) {
      return child;
    }

    let node: PropertyNode | undefined = this;
    for (const name of namesIn(path)) {
      node = node?._below()?.get(name);
    }
    return node;
  }

  /** As `find`, creating what is missing. A name that could reach a prototype leads off the tree. */
  ensure(path?: string | null): PropertyNode {
    let node: PropertyNode = this;
    for (const name of namesIn(path ?? '')) {
      node = node._child(name);
    }
    return node;
  }

  /** Declares the leaves of a model, which must never change. Branches that nobody visits cost nothing. */
  inherit(model: PropertyNode): void {
    const isVisited = this._below() !== undefined;

    if (model.definition) {
      this.definition = Object.assign(this.definition ?? {}, model.definition);
    }
    this._model = model._children && model;
    // a view may hold one of the nodes below already
    if (isVisited) {
      this._below();
    }
  }

  /** Visits this node if it is a leaf, then every leaf below it. */
  forEachLeaf(visit: (definition: PropertyDefinition, node: PropertyNode) => void): void {
    if (this.definition) {
      visit(this.definition, this);
    }
    this._below()?.forEach((child) => void child.forEachLeaf(visit));
  }

  /** Pairs the members of a nested record with the leaves that they name; others are dropped. */
  match(values: object, matches: [PropertyNode, unknown][] = []): [PropertyNode, unknown][] {
    for (const key of Object.keys(values)) {
      const value: unknown = Reflect.get(values, key);
      const node = key ? this.find(key) : undefined;
      if (node?.definition) {
        matches.push([node, value]);
      } else if (node && isPlainObject(value)) {
        node.match(value, matches);
      }
    }
    return matches;
  }

  /**
   * A fresh nested record of the accepted leaves below this node, or undefined when there is none.
   * A leaf below a leaf lands in a copy of the upper value.
   */
  collect(reader: LeafReader, upperValue?: unknown): Record<string, unknown> | undefined {
    const children = this._below();
    if (!children) {
      return undefined;
    }
    let record: Record<string, unknown> | undefined;

    for (const child of children.values()) {
      const { definition } = child;
      const accepted = definition !== undefined && reader.accepts(definition, child);
      const value = accepted ? reader.read(definition) : undefined;
      const below = child.collect(reader, value);

      if (accepted || below) {
        record ??= isPlainObject(upperValue) ? { ...upperValue } : {};
        record[child.name] = below ?? value;
      }
    }
    return record;
  }

  /** Writes a leaf. Only the user's layer passes the `set` hook and tells the watchers. */
  write(value: unknown, force: boolean, layer: Attribute): void {
    const { definition } = this;
    if (!definition || (definition.readonly && !force)) {
      return;
    }
    if (layer !== 'value') {
      const stored = Definitions.isLayer(layer) ? Definitions.convert(definition, value) : value;
      (definition as Record<Attribute, unknown>)[layer] = stored;
      return;
    }

    const oldValue = Definitions.effective(definition);
    const checked = definition.set ? definition.set(value, definition) : value;
    const newValue = Definitions.convert(definition, checked);
    definition.value = newValue;

    const unchanged = newValue === oldValue || Object.is(newValue, oldValue);
    if (!unchanged && !('customizeValue' in definition)) {
      this._notify(newValue, oldValue);
    }
  }

  /** Drops everything at and below this node. */
  clear(): void {
    this.definition = this.watchers = this._model = undefined;
    this._children?.forEach((child) => void child.clear());
  }

  private _below(): Map<string, PropertyNode> | undefined {
    const model = this._model;

    if (model) {
      this._model = undefined;
      for (const child of model._children!.values()) {
        this._child(child.name).inherit(child);
      }
    }
    return this._children;
  }

  private _child(name: string): PropertyNode {
    let child = this._below()?.get(name);
    if (!child) {
      child = new PropertyNode(name, this);
      if (!isForbiddenName(name)) {
        (this._children ??= new Map()).set(name, child);
      }
    }
    return child;
  }

  private _notify(value: unknown, oldValue: unknown): void {
    for (let node: PropertyNode | null = this; node; node = node.parent) {
      // a copy, since a watcher may attach others; one that was detached meanwhile is not called
      for (const watcher of node.watchers ? [...node.watchers] : []) {
        if (node.watchers?.has(watcher)) {
          watcher(value, oldValue, this.path);
        }
      }
    }
  }
}

export interface LeafReader {
  accepts(definition: PropertyDefinition, node: PropertyNode): boolean;
  read(definition: PropertyDefinition): unknown;
}

export default PropertyNode;

function namesIn(path: string): readonly string[] {
  let names = splitPaths.get(path);
  if (!names) {
    if (splitPaths.size >= PATHS_KEPT) {
      splitPaths.clear();
    }
    splitPaths.set(path, (names = path ? path.split('.') : []));
  }
  return names;
}
