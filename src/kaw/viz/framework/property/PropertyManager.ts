import Definitions, { type Attribute, type PropertyDefinition } from './Definitions.ts';
import declareProperties from './declareProperties.ts';
import PropertyNode, { type LeafReader, type PropertyWatcher } from './PropertyNode.ts';

export type { Layer, PropertyDefinition } from './Definitions.ts';
export type { PropertyWatcher } from './PropertyNode.ts';

export interface WatchHandle {
  remove(): void;
}

export interface SerializeOptions {
  /** Decides alone which of the serializable leaves are taken. */
  filter?: (path: string, value: unknown, definition: PropertyDefinition) => boolean;
  /** Takes the leaves that hold a value in this layer; by default the user's. */
  attr?: Attribute;
  all?: boolean;
}

const EFFECTIVE_VALUES: LeafReader = { accepts: () => true, read: Definitions.effective };

/**
 * A tree of settings addressed by dotted paths, or a view of it under a prefix. Each leaf has a stack
 * of layers: customization, user, template, default. Nothing here fails: what names no leaf, or is
 * refused by one, is ignored. Values are stored and answered without being copied.
 *
 * No operation calls another through `this`, so a view that is handed out may have some withdrawn.
 */
export class PropertyManager {
  readonly separator = '.';
  /** The whole tree. */
  readonly origin: PropertyManager;
  /** The tree or view from which this view was made. */
  readonly parentLevel: PropertyManager | undefined;
  private readonly _node: PropertyNode;
  private _mark: number;

  /** Without arguments an empty tree; views come from `proxy`. */
  constructor(parent?: PropertyManager, prefix?: string | null) {
    this.origin = parent?.origin ?? this;
    this.parentLevel = parent;
    this._node = parent?._node.ensure(prefix) ?? new PropertyNode();
    this._mark = parent?._mark ?? 0;
  }

  /**
   * The value of a leaf, from the given layer downward or, with `ownOnly`, of that layer alone. For
   * an inner path a fresh nested record of the leaves below it; undefined where there is none.
   */
  get<T = unknown>(path?: string | null, layer?: Attribute, ownOnly = false): T {
    return read(this._node.find(path), layer, ownOnly) as T;
  }

  getDefault<T = unknown>(path?: string): T {
    return read(this._node.find(path), 'defaultValue', false) as T;
  }

  /** Whether the path is a leaf and, where a layer is named, holds a value in it. */
  has(path?: string, layer?: Attribute): boolean {
    const definition = this._node.find(path)?.definition;
    return definition !== undefined && (!layer || Definitions.holds(definition, layer));
  }

  /**
   * Declares leaves from definitions, plain defaults, or a nested record of both. A default that is
   * null or a record must be written as `{ defaultValue }`. Declaring a leaf again merges into it.
   */
  add(path: string, input?: unknown, asValue?: boolean, mark?: number): void;
  add(inputs: object | null | undefined, asValue?: boolean, mark?: number): void;
  add(first: string | object | null | undefined, ...rest: unknown[]): void {
    const base = this._node;
    const [asValue, mark] = (typeof first === 'string' ? rest.slice(1) : rest) as [
      boolean?,
      number?,
    ];
    const declaration = { asValue: Boolean(asValue), mark: mark ?? this._mark, base };

    if (!first) {
      return;
    }
    if (typeof first === 'string') {
      declareProperties(base.ensure(first), rest[0], declaration);
    } else if (base.parent) {
      declareProperties(base, first, declaration);
    } else {
      for (const key of Object.keys(first)) {
        declareProperties(base.ensure(key), Reflect.get(first, key), declaration);
      }
    }
  }

  /** Declares all that another tree declares, at a small part of the cost. That tree must not change. */
  inherit(model: PropertyManager): void {
    this._node.inherit(model._node);
  }

  /** Writes one leaf, or the leaves that a nested record names. `force` overrides "readonly". */
  set(path: string, value: unknown, force?: boolean, layer?: Attribute): void;
  set(values: object | null | undefined, force?: boolean, layer?: Attribute): void;
  set(first: string | object | null | undefined, ...rest: unknown[]): void {
    write(this._node, first, rest, 'value');
  }

  setDefault(path: string, value: unknown, force?: boolean): void;
  setDefault(values: object | null | undefined, force?: boolean): void;
  setDefault(first: string | object | null | undefined, ...rest: unknown[]): void {
    write(this._node, first, rest, 'defaultValue');
  }

  /** Clears a layer, by default the user's, at and below a path. Watchers are not told. */
  reset(layer: Attribute, withHigherLayers?: boolean): void;
  reset(path?: string, layer?: Attribute, withHigherLayers?: boolean): void;
  reset(first?: string, second?: Attribute | boolean, third?: boolean): void {
    if (Definitions.isAttribute(first)) {
      clear(this._node, first, Boolean(second));
    } else {
      clear(this._node.find(first), typeof second === 'string' ? second : 'value', Boolean(third));
    }
  }

  resetDefault(path?: string): void {
    clear(this._node.find(path), 'defaultValue', false);
  }

  /** Removes one leaf with the watchers of exactly that path. */
  remove(path?: string): void {
    const node = this._node.find(path);
    if (node) {
      node.definition = node.watchers = undefined;
    }
  }

  /** Calls back, within `set`, when the user's value changes at or below the path. */
  watch<T = unknown>(path: string, watcher: PropertyWatcher<T>): WatchHandle;
  watch(watcher: PropertyWatcher<unknown>): WatchHandle;
  watch(first: string | PropertyWatcher, second?: PropertyWatcher): WatchHandle {
    const [node, watcher] =
      typeof first === 'string' ? [this._node.ensure(first), second!] : [this._node, first];
    const watchers = (node.watchers ??= new Set()).add(watcher);
    return { remove: () => void watchers.delete(watcher) };
  }

  /** A view of the same storage that puts the path before every path it is given. */
  proxy(path?: string | null): PropertyManager {
    return new PropertyManager(this, path);
  }

  /** Stores the user's values as they are: no hooks, no conversion, no watchers. */
  load(values: object | null | undefined, path?: string): void {
    for (const [node, value] of this._node.find(path)?.match(values ?? {}) ?? []) {
      node.definition!.value = value;
    }
  }

  /** A nested record of the whole tree, also from a view; by default what the user has set. */
  serialize({ filter, attr = 'value', all }: SerializeOptions = {}): Record<string, unknown> {
    let root = this._node;
    while (root.parent) {
      root = root.parent;
    }
    const values = root.collect({
      accepts(definition, node) {
        if ('serializable' in definition && !definition.serializable) {
          return false;
        }
        return filter
          ? filter(node.path, Definitions.effective(definition), definition)
          : all || Definitions.holds(definition, attr);
      },
      read(definition) {
        // what a customization overrules is not the user's, and comes back with the customization
        const value = Definitions.read(definition, 'value', false);
        return definition.serialize ? definition.serialize(value) : value;
      },
    });
    return values ?? {};
  }

  /** Sets the mark that this view, and views made from it later, stamp on the leaves they add. */
  flag(mark: number): void {
    this._mark = mark;
  }

  /** The full paths of the leaves under this view; while it has a mark, of those that carry it. */
  names(): string[] {
    const paths: string[] = [];
    this._node.forEachLeaf((_definition, node) => {
      if (!this._mark || node.mark === this._mark) {
        paths.push(node.path);
      }
    });
    return paths;
  }

  defaultValueAttr(): 'value' {
    return 'value';
  }

  /** Ends a tree. A view owns nothing, so it has nothing to end. */
  destroy(): void {
    if (!this.parentLevel) {
      this._node.clear();
    }
  }
}

function read(node: PropertyNode | undefined, layer: Attribute | undefined, ownOnly: boolean) {
  if (node?.definition) {
    return Definitions.read(node.definition, layer, ownOnly);
  }
  if (!layer && !ownOnly) {
    return node?.collect(EFFECTIVE_VALUES);
  }
  return node?.collect({
    accepts: (definition) => !ownOnly || Definitions.holds(definition, layer),
    read: (definition) => Definitions.read(definition, layer, ownOnly),
  });
}

function write(
  base: PropertyNode,
  target: string | object | null | undefined,
  rest: unknown[],
  defaultLayer: Attribute,
): void {
  const [force, layer] = (typeof target === 'string' ? rest.slice(1) : rest) as [
    boolean?,
    Attribute?,
  ];
  if (typeof target === 'string') {
    base.find(target)?.write(rest[0], Boolean(force), layer ?? defaultLayer);
    return;
  }
  for (const [node, value] of base.match(target ?? {})) {
    node.write(value, Boolean(force), layer ?? defaultLayer);
  }
}

function clear(node: PropertyNode | undefined, layer: Attribute, withHigherLayers: boolean): void {
  const layers = withHigherLayers ? Definitions.withHigherLayers(layer) : [layer];
  node?.forEachLeaf((definition) => {
    for (const name of layers) {
      delete definition[name];
    }
  });
}

export default PropertyManager;
