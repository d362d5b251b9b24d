import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type { ModuleNode } from '../manifests/types.ts';
import createDispatcher, { type Dispatcher } from '../svg/createDispatcher.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import Constants from '../util/Constants.ts';
import Base from './Base.ts';
import type { Module, ModuleContext, ModuleData, ResolvedModuleManifest } from './contract.ts';
import modules from './Manifest.ts';

/** Whom to ask for a new layout when a module needs another size. */
export interface Charger {
  func: (() => void) | null;
  scope: unknown;
}

/**
 * The base of modules that hold modules. It hands the chart's properties on, and counts who has been
 * drawn: when all have, it raises "initialized" itself.
 */
export class BaseComposition extends Base {
  _context: ModuleContext | null;
  _config: ModuleNode = {};
  _modules: Record<string, Module> = {};
  /** All that the chart has, by category. */
  _properties: PropertyTree = {};
  _charger: Charger = { func: null, scope: null };
  /** How many children say when they have been drawn, and how many have since the last drawing. */
  _count = 0;
  _inits = 0;
  _dispatch = createDispatcher('initialized', 'ready');
  /** The category of the composition itself. */
  _ownProperties: PropertyTree;
  _chartType = '';
  _parentNode: NodeSelection | null = null;
  /** Into which each module is drawn; one that draws nothing has none. */
  _selections: Record<string, NodeSelection | undefined> = {};
  _data: ModuleData = null;

  constructor(manifest: ResolvedModuleManifest, context: ModuleContext) {
    super();
    this._context = context;
    this._ownProperties = manifest.props();
  }

  // Accessors, which read without an argument

  config(node?: ModuleNode): unknown {
    return node ? this._set('_config', node) : this._config;
  }

  parent(selection?: NodeSelection): unknown {
    return selection ? this._set('_parentNode', selection) : this._parentNode;
  }

  data(adapter?: unknown): unknown {
    return adapter === undefined ? this._data : this._set('_data', adapter);
  }

  chartType(id?: string): unknown {
    return id === undefined ? this._chartType : this._set('_chartType', id);
  }

  recharge(charger?: Charger): unknown {
    return charger ? this._set('_charger', charger) : this._charger;
  }

  modules(): Record<string, Module> {
    return this._modules;
  }

  dispatch(): BaseComposition['_dispatch'] {
    return this._dispatch;
  }

  /** Merges what is new into all properties of the chart, and hands each child its part. */
  properties(values?: PropertyTree): unknown {
    if (values === undefined) {
      return this._properties;
    }
    const category = this._config.configure?.propertyCategory;

    ObjectUtils.extendByRepalceArray(true, this._properties, values);
    this._ownProperties = this.getMergedProperties(values);
    if (category) {
      ObjectUtils.extendByRepalceArray(true, this._properties, { [category]: this._ownProperties });
    }
    for (const [alias, child] of Object.entries(this._modules)) {
      this._handProperties(child, this._config.modules?.[alias]);
    }
    return this;
  }

  /** What the composition's own properties are with new ones of the chart. */
  getMergedProperties(values: PropertyTree): PropertyTree {
    const category = this._config.configure?.propertyCategory;
    return ObjectUtils.extendByRepalceArray(
      true,
      {},
      this._ownProperties,
      category ? values[category] : null,
    );
  }

  /** A second call finds nothing left. */
  destroy(): void {
    this._unwireChildren();
    for (const child of Object.values(this._modules)) {
      child.destroy?.();
    }
    this._context?.destroy?.();

    this._modules = {};
    this._selections = {};
    this._properties = {};
    this._ownProperties = {};
    this._charger = { func: null, scope: null };
    this._context = null;
    this._parentNode = null;
    this._data = null;
  }

  /** Listens to the children, once they are there. Whoever makes them anew unwires the former first. */
  _wireChildren(): void {
    for (const events of this._childEvents()) {
      if (events.initialized) {
        events.on('initialized.BaseComposition', () => this._countInitialized());
        this._count += 1;
      }
      if (events.relayout) {
        events.on('relayout.BaseComposition', () => this._charger.func?.call(this._charger.scope));
      }
    }
  }

  _unwireChildren(): void {
    for (const events of this._childEvents()) {
      for (const type of ['initialized', 'relayout'].filter((name) => events[name])) {
        events.on(`${type}.BaseComposition`, null);
      }
    }
    this._count = 0;
  }

  private _countInitialized(): void {
    this._inits += 1;
    if (this._inits === this._count) {
      this._dispatch.initialized();
    }
  }

  private _childEvents(): Dispatcher[] {
    return Object.values(this._modules).flatMap((child) => child.dispatch?.() ?? []);
  }

  /** A container gets all, since it hands them on itself. */
  private _handProperties(child: Module, node: ModuleNode | null | undefined): void {
    const isContainer = modules.get(node?.id ?? '')?.type === Constants.Type.Container;
    const category = node?.configure?.propertyCategory;

    if (isContainer) {
      child.properties?.(this._properties);
    } else if (category) {
      child.properties?.(this._properties[category]);
    }
  }

  private _set<Name extends keyof this>(name: Name, value: this[Name]): this {
    this[name] = value;
    return this;
  }
}

export default BaseComposition;
