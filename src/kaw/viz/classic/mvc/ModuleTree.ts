/*
 * Builds a chart's top modules from the config of its type and then passes data, properties, size
 * and visibility on to them. `create` has to come first, since the other methods act on what it
 * fills in. `_tops` and `_elements` share their keys, but a module that renders to nothing has no
 * element. `_all` is a flat snapshot that also holds the modules within containers; it is gathered
 * anew when those may have changed, and the wiring works on it.
 */
import type { Size } from '../../../ui/dom/Geometry.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import Analyzer from '../base/utils/log/Analyzer.ts';
import type { ModuleNode } from '../manifests/types.ts';
import type { ChartType } from '../manifests/Viz.ts';
import type { Module, ModuleContext } from '../modules/contract.ts';
import GlobalConstants from '../modules/GlobalConstants.ts';
import manifests from '../modules/Manifest.ts';
import operationsOf from '../modules/operationsOf.ts';
import flattenModules, { type ModuleMap } from '../modules/util/flattenModules.ts';
import NodeSelection from '../svg/NodeSelection.ts';
import Constants from '../util/Constants.ts';
import elementutil from '../util/elementutil.ts';
import ignite from '../util/ignite.ts';
import type { AdapterOrRaw } from './ChartComponent.ts';
import modulePaths from './modulePaths.ts';
import Wiring from './Wiring.ts';

const { DIV, NONE } = GlobalConstants.RenderTo;

/** The modules of one chart. Those at the top are made here; they make those that they hold. */
export class ModuleTree {
  private readonly _config: ChartType;
  private readonly _context: ModuleContext;
  private readonly _container: HTMLElement;
  private readonly _wiring: Wiring;
  private readonly _tops: Record<string, Module> = {};
  private readonly _elements: Record<string, NodeSelection> = {};
  private _all: ModuleMap = {};

  constructor(config: ChartType, context: ModuleContext, container: HTMLElement) {
    this._config = config;
    this._context = context;
    this._container = container;
    this._wiring = new Wiring(config.dependencies ?? {});
  }

  /** What changes the data comes before those who read it. */
  create(data: AdapterOrRaw, properties: PropertyTree, drawn: () => void): void {
    // `dataTransform` goes first: compared with another key it yields 0 - 1 = -1. Other keys yield
    // 0 among themselves and, as the sort is stable, keep the order of the config.
    const nodes = Object.entries(this._config.modules ?? {}).sort(
      ([a], [b]) => Number(b === 'dataTransform') - Number(a === 'dataTransform'),
    );

    for (const [key, node] of nodes) {
      if (node) {
        this._create(key, node, data, properties);
        this._tops[key].dispatch?.()?.initialized?.on('initialized.component', drawn);
      }
    }
    // Only now, as a dependency may join two modules of which one is made after the other.
    this.connect();
  }

  /** By path. Composites make their modules anew with new data and properties. */
  all(): Record<string, Module> {
    return modulePaths.expand(this._all);
  }

  /** The first module that has one of the operations, with the name of that. */
  find(...names: string[]): [module: Module | undefined, name: string] {
    // The order of modules counts before that of names: for `find('a', 'b')` a first module with
    // only `b` wins over a second one with `a`.
    for (const module of Object.values(this.all())) {
      const name = names.find((one) => operationsOf(module)[one]);
      if (name) {
        return [module, name];
      }
    }
    return [undefined, ''];
  }

  /** Into which the chart is drawn. */
  root(): Element | undefined {
    return Object.values(this._elements)[0]?.node() ?? undefined;
  }

  /** A container gets all properties, since it hands them on. */
  properties(properties: PropertyTree): void {
    for (const [key, module] of Object.entries(this._tops)) {
      const category = this._config.modules![key]!.configure?.propertyCategory;

      if (this._isContainer(key)) {
        module.properties?.(properties);
      } else if (category) {
        // Any other module gets just the part of its category, and nothing if it has none.
        module.properties?.(properties[category]);
      }
    }
    // Without this, `all` and `find` would still answer modules that a container has just
    // replaced.
    this._collect();
  }

  data(data: unknown): void {
    this._tops.dataTransform?.data?.(data);
    this.feedContainer(data);
  }

  /** For data that has been transformed in place. */
  feedContainer(data: unknown): void {
    // Only the first container is fed, and only if it can both take data and refresh.
    const key = Object.keys(this._tops).find((name) => this._isContainer(name));
    const container = key ? this._tops[key] : undefined;

    if (container?.data && container.refresh) {
      container.data(data);
      container.refresh();
    }
    // what modules tell each other of the data counts for their sizes too
    this.connect();
  }

  /** Joins the modules as the chart's type says. It is done again whenever one of them has changed. */
  connect(): void {
    this._collect();
    this._wiring.connect(this._all);
  }

  resize({ width, height }: Size): void {
    for (const [key, element] of Object.entries(this._elements)) {
      element.attr('width', width).attr('height', height);
      // Width and height attributes size an svg but not a div, which needs them as style.
      if (elementutil.isDIV(element)) {
        element.style('width', `${width}px`).style('height', `${height}px`);
      }
      this._tops[key].width?.(width);
      this._tops[key].height?.(height);
    }
  }

  show(isShown: boolean): void {
    // The first two attributes hide an svg. A div ignores them and needs `hidden`, which an svg is
    // never given here.
    for (const element of Object.values(this._elements)) {
      element
        .attr('visibility', isShown ? null : 'hidden')
        .attr('display', isShown ? null : 'none')
        .attr('hidden', isShown || !elementutil.isDIV(element) ? null : '');
    }
  }

  draw(): void {
    for (const [key, element] of Object.entries(this._elements)) {
      element.call(this._tops[key]);
    }
  }

  destroy(): void {
    // Taken before anything ends, so that modules within containers are destroyed too, not just
    // those at the top.
    const modules = Object.values(this.all());

    this._wiring.disconnect(this._all);
    for (const [key, module] of Object.entries(this._tops)) {
      module.dispatch?.()?.initialized?.on('initialized.component', null);
      this._elements[key]?.interrupt();
    }
    for (const module of modules) {
      module.destroy?.();
    }
  }

  private _create(
    key: string,
    node: ModuleNode,
    data: AdapterOrRaw,
    properties: PropertyTree,
  ): void {
    const { propertyCategory: category = '', properties: own } = node.configure ?? {};
    const className = Constants.CSS.CLASS.MODULEPREFIX + key;
    const element = this._createElement(className, manifests.get(node.id!, true)!.renderto);
    const module = Analyzer.profile('Engine:create_module', () =>
      ignite(node.id!, this._context, className, element?.node()?.nodeName),
    );
    // With `node.data` the module gets an adapter made for it; otherwise it gets the chart's data
    // itself.
    const share = Analyzer.profile('Engine:prepare_data', () =>
      node.data ? data!.createDataAdapterForModule!(node.data) : data,
    );

    Analyzer.profile('Engine:set_data', () => {
      module.chartType?.(this._config.id);
      module.data?.(share);
    });
    module.alias = key;
    this._tops[key] = module;
    if (element) {
      this._elements[key] = element;
    }

    // A container takes the tree of all categories, so the node's own properties are put under its
    // category before the merge. A module without children gets its category's part alone.
    if (node.modules) {
      Analyzer.profile('Engine:initialize_children_set_properties', () => {
        module.container?.(this._container);
        module.parent?.(element);
        module.config?.(node);
        module.properties?.(merge({ [category]: own }, properties));
        module.chartType?.(this._config.id);
        // `connect` is passed unbound, so it has to be called on `scope`. It gathers and wires
        // again what the container has made anew.
        module.recharge?.({ func: this.connect, scope: this });
      });
    } else {
      Analyzer.profile('Engine:set_properties', () =>
        module.properties?.(merge(own, properties[category])),
      );
    }
  }

  /** Charts run from left to right on every page: there, a text that starts at a place stands right of it. */
  private _createElement(className: string, renderto?: string): NodeSelection | undefined {
    // Whatever is neither NONE nor DIV, a missing value included, gets an svg.
    return renderto === NONE
      ? undefined
      : NodeSelection.of(this._container)
          .append(renderto === DIV ? 'div' : 'svg', { class: className })
          .style('direction', 'ltr');
  }

  private _isContainer(key: string): boolean {
    return manifests.get(this._config.modules![key]!.id!)?.type === Constants.Type.Container;
  }

  private _collect(): void {
    const maps = Object.entries(this._tops).map(([key, top]) =>
      flattenModules({ rootKey: key, rootNode: top }),
    );
    this._all = Object.assign({}, ...maps);
  }
}

/**
 * Merges into a new object, so that the trees of the config and the caller are not written to.
 * Later trees win: `{ a: 1, b: 2 }` and then `{ b: 3 }` give `{ a: 1, b: 3 }`.
 */
function merge(...trees: (PropertyTree | null | undefined)[]): PropertyTree {
  return ObjectUtils.extendByRepalceArray(true, {}, ...trees);
}

export default ModuleTree;
