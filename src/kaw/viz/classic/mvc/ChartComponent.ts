import Locale from '../../framework/common/locale/Locale.ts';
import type { Listener } from '../../framework/common/util/EventDispatch.ts';
import EventDispatch from '../../framework/common/util/EventDispatch.ts';
import guid from '../../framework/common/util/guid.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import Analyzer from '../base/utils/log/Analyzer.ts';
import FormatManager from '../format/FormatManager.ts';
import type { ModuleNode } from '../manifests/types.ts';
import type { ChartType } from '../manifests/Viz.ts';
import type { Module, ModuleContext } from '../modules/contract.ts';
import GlobalConstants from '../modules/GlobalConstants.ts';
import manifests from '../modules/Manifest.ts';
import Manager from '../style/Manager.ts';
import Sheet from '../style/Sheet.ts';
import createDispatcher from '../svg/createDispatcher.ts';
import NodeSelection from '../svg/NodeSelection.ts';
import Constants from '../util/Constants.ts';
import ignite from '../util/ignite.ts';
import TextUtils from '../util/TextUtils.ts';
import modulePaths, { type ModuleMap } from './modulePaths.ts';
import presentProperties from './presentProperties.ts';
import UIComponent from './UIComponent.ts';
import Wiring from './Wiring.ts';

type Selection = NodeSelection<any, any>;

export interface ChartStart {
  config: ChartType;
  /** The data in the form that the chart's modules read. */
  dataset: any;
  properties: PropertyTree;
  css: string;
  rawData: unknown;
}

export interface SupportedEvents {
  sourceId: string;
  source: object;
  /** From each event to what it tells. */
  evtTypes: object;
}

/**
 * The tree of modules that a chart type names. The component makes and joins them, hands data,
 * properties and styles on to them, draws the chart, and tells when it has been drawn.
 */
export class ChartComponent extends UIComponent {
  /** The class of the chart's element, for which its styles hold. */
  readonly _id = guid();
  readonly _dispatch = createDispatcher('initialized', 'renderComplete', 'dataTruncation');
  _config: ChartType | null = null;
  _data: any = null;
  _properties: PropertyTree = {};
  _rootModules: Record<string, Module> = {};
  _modules: ModuleMap = {};
  /** Into which elements the modules at the top are drawn. */
  _selections: Record<string, Selection> | null = {};
  _root: Selection | null;
  _initialized = false;
  _isInfoChart = false;

  _styleSheets: Sheet[] = [];
  _styleManager: Manager | null = new Manager(this._styleSheets);

  /** What the present drawing is for; missing until the chart has its modules. */
  _updatedStatus?: { initializing: boolean; updating: boolean; resizing: boolean };
  _isInitializing = false;
  _isUpdatingData = false;
  _isUpdatingSize = false;

  private _rawData: unknown;
  private readonly _context: ModuleContext;
  private _wiring: Wiring | null = null;
  private readonly _redraw = { fn: () => this.render() };

  constructor(options: ConstructorParameters<typeof UIComponent>[0]) {
    super(options);
    this.container.classList.add(this._id);
    this._root = NodeSelection.of(this.container);
    this._context = this._createContext();
    Locale.addListener(this._redraw);
    FormatManager.addListener(this._redraw);
  }

  /** Makes the chart. It is not drawn by this. */
  initialize({ config, dataset, properties, css, rawData }: ChartStart): void {
    this._config = config;
    this._data = dataset;
    this._isInfoChart = config.id.startsWith('info/');
    this._rawData = rawData;
    this._wiring = new Wiring(config.dependencies ?? {});

    this._properties = mergeProperties({}, properties);
    this.css(css);
    this._createModules();
    this._updatedStatus = { initializing: false, updating: false, resizing: false };
    this._isInitializing = true;
  }

  // Drawing

  render(): void {
    if (!this._updatedStatus || !this._selections) {
      return;
    }
    this._updatedStatus = {
      initializing: this._isInitializing,
      updating: this._isUpdatingData,
      resizing: this._isUpdatingSize,
    };
    this._isInitializing = false;
    this._isUpdatingData = false;
    this._isUpdatingSize = false;

    this._showRoot();
    Analyzer.profile('Render:layout', () => this._sizeRoot());
    Analyzer.profile('Render:drawing', () => {
      for (const [key, selection] of Object.entries(this._selections!)) {
        selection.call(this._rootModules[key]);
      }
    });
  }

  override doContentResize(): void {
    this._isUpdatingSize = true;
    this.render();
  }

  // Properties, data and styles, which take effect with the next drawing

  /** Without properties the answer is what the modules have now. */
  properties(): PropertyTree;
  properties(properties: PropertyTree): this;
  properties(properties?: PropertyTree): PropertyTree | this {
    if (!properties) {
      return presentProperties(modulePaths.expand(this._modules), this._config!.allProperties());
    }
    this._properties = mergeProperties(this._properties, properties);
    this._handProperties();
    if (properties.dataTransform) {
      this._rootContainer()?.data(this._data);
    }
    this._collectModules();
    return this;
  }

  data(...given: [unknown?]): any {
    if (given.length === 0) {
      return this._data;
    }
    const root = this._rootContainer();

    this._isUpdatingData = true;
    this._data = given[0];
    this._rootModules.dataTransform?.data(this._data);
    this._handProperties();
    if (root?.data && root.refresh) {
      root.data(this._data);
      root.refresh();
    }
    this._collectModules();
    return this;
  }

  /** The whole dataset, which modules read from their context. */
  rawData(dataset: unknown): void {
    this._rawData = dataset;
  }

  /** Reads the style text, with a record for the defaults too, or adds to it. */
  css(text?: string | { withDefaults?: boolean } | null): string | undefined {
    if (typeof text !== 'string') {
      return this._styleManager?.getCurrentCSS(text?.withDefaults) ?? '';
    }
    this._applyStyles(text);
    return undefined;
  }

  /** Writes one declaration, or reads what holds for the elements that a selector names. */
  cssProperty(
    selector: string | { selector: string; style: string; value: unknown },
    style?: string,
  ): string | undefined {
    if (typeof selector === 'string') {
      return this._styleManager?.getCSS(new Sheet(`${selector}{}`, this._id, true), style!);
    }
    this._applyStyles(`${selector.selector}{${selector.style}:${selector.value};}`);
    return undefined;
  }

  // Selection

  getSelectedObjects(options?: unknown): any {
    const [module, name] = this._findOperation('getSelectedObjects', 'getSelection');
    return name === 'getSelection'
      ? module!.getSelection(options)
      : module?.[name](this._data, options);
  }

  setSelectedObjects(selection: unknown, options?: unknown): any {
    const [module, name] = this._findOperation('setSelectedObjects', 'setSelection');
    return name === 'setSelection'
      ? module!.setSelection(selection, options)
      : module?.[name](this._data, selection, options);
  }

  /** Reads or writes which property zone is marked as selected, where a module does that. */
  selectedPropertyZone(...given: unknown[]): any {
    const [module] = this._findOperation('selectedPropertyZone');
    const result = module?.selectedPropertyZone(...given);
    return given.length > 0 ? this : result;
  }

  // Events

  /**
   * Listens to the component, or else to the outermost modules that raise the event. A name has one
   * listener: a second replaces the first.
   */
  attachEvent(name: string, callback: Listener, receiver?: unknown): void {
    const type = EventDispatch.typeOf(name);
    const listener: Listener = (...args) => callback.apply(receiver, args);

    if (type in this._dispatch) {
      this._dispatch.on(name as 'initialized', listener);
      return;
    }
    const heard: string[] = [];
    for (const [path, module] of Object.entries(modulePaths.expand(this._modules))) {
      const events = module.dispatch?.();
      if (events?.[type] && !heard.some((outer) => path.startsWith(`${outer}.`))) {
        events.on(name, listener);
        heard.push(path);
      }
    }
  }

  /** What the modules of the type declare, each before those that it holds. */
  override getSupportedEvents(): any[] {
    return supportedEvents(this._config?.modules);
  }

  override doDestroy(): void {
    const modules = Object.values(modulePaths.expand(this._modules));

    this._root?.interrupt();
    this._root = null;
    this._selections = null;
    this._wiring?.disconnect(this._modules);
    for (const module of Object.values(this._rootModules)) {
      module.dispatch?.()?.initialized?.on('initialized.component', null);
    }
    TextUtils.destroy();
    for (const module of modules) {
      module.destroy?.();
    }
    Locale.removeListener(this._redraw);
    FormatManager.removeListener(this._redraw);
    for (const sheet of this._styleSheets.splice(0)) {
      sheet.destroy();
    }
  }

  // Modules

  private _createContext(): ModuleContext {
    const component = this;
    return {
      styleManager: this._styleManager!,
      get rawData() {
        return component._rawData;
      },
    };
  }

  private _createModules(): void {
    const entries = Object.entries(this._config!.modules ?? {})
      .filter((entry): entry is [string, ModuleNode] => entry[1] !== null)
      .sort(([a], [b]) => Number(b === 'dataTransform') - Number(a === 'dataTransform'));

    for (const [key, node] of entries) {
      this._rootModules[key] = this._createModule(key, node);
    }
    this._collectModules();
    this._connectModules();
  }

  private _createModule(key: string, node: ModuleNode): Module {
    const { renderto } = manifests.get(node.id!, true)!;
    const className = Constants.CSS.CLASS.MODULEPREFIX + key;
    const selection = this._createElement(className, renderto);
    const module = Analyzer.profile('Engine:create_module', () =>
      ignite(node.id!, this._context, className, selection?.node()?.nodeName),
    );
    const data = Analyzer.profile('Engine:prepare_data', () =>
      node.data ? this._data.createDataAdapterForModule(node.data) : this._data,
    );

    if (selection) {
      this._selections![key] = selection;
    }
    Analyzer.profile('Engine:set_data', () => {
      module.chartType?.(this._config!.id);
      module.data?.(data);
    });
    module.dispatch?.()?.initialized?.on('initialized.component', () => this._rootInitialized());
    module.alias = key;

    const { propertyCategory: category = '', properties } = node.configure ?? {};
    if (node.modules) {
      Analyzer.profile('Engine:initialize_children_set_properties', () => {
        module.container?.(this.container);
        module.parent?.(selection);
        module.config(node);
        module.properties(mergeProperties({ [category]: properties }, this._properties));
        module.chartType?.(this._config!.id);
        module.recharge?.({ func: this._connectModules, scope: this });
      });
    } else {
      Analyzer.profile('Engine:set_properties', () =>
        module.properties?.(mergeProperties(properties ?? {}, this._properties[category])),
      );
    }
    return module;
  }

  private _createElement(className: string, renderto = 'SVG'): Selection | undefined {
    const { DIV, NONE } = GlobalConstants.RenderTo;
    const tag = renderto === DIV ? 'div' : 'svg';
    return renderto === NONE ? undefined : this._root!.append(tag, { class: className });
  }

  /** Composites make their modules anew with new data and properties. */
  private _collectModules(): void {
    const maps = Object.entries(this._rootModules).map(([key, module]) =>
      modulePaths.flatten(key, module),
    );
    this._modules = Object.assign({}, ...maps);
  }

  private _connectModules(): void {
    this._collectModules();
    this._wiring?.connect(this._modules);
  }

  /** A container gets all properties, since it hands them on. */
  private _handProperties(): void {
    for (const [key, module] of Object.entries(this._rootModules)) {
      const node = this._config!.modules![key]!;

      if (manifests.get(node.id!)?.type === Constants.Type.Container) {
        module.properties(this._properties);
      } else if (node.configure?.propertyCategory) {
        module.properties?.(this._properties[node.configure.propertyCategory]);
      }
    }
  }

  /** The first module that has one of the operations, with the name of that. */
  private _findOperation(...names: string[]): [module: Module | undefined, name: string] {
    for (const module of Object.values(modulePaths.expand(this._modules))) {
      const name = names.find((one) => module[one]);
      if (name) {
        return [module, name];
      }
    }
    return [undefined, ''];
  }

  private _rootContainer(): Module | undefined {
    const key = Object.keys(this._rootModules).find(
      (name) => manifests.get(this._config!.modules![name]!.id!)?.type === Constants.Type.Container,
    );
    return key ? this._rootModules[key] : undefined;
  }

  // Drawing

  /** A chart without data is hidden. */
  private _showRoot(): void {
    const isEmpty = this._data?.emptyDataset?.() === true;

    for (const selection of Object.values(this._selections!)) {
      selection
        .attr('visibility', isEmpty ? 'hidden' : null)
        .attr('display', isEmpty ? 'none' : null);
    }
  }

  private _sizeRoot(): void {
    const { width, height } = this.size();

    for (const [key, selection] of Object.entries(this._selections!)) {
      selection.attr('width', width).attr('height', height);
      this._rootModules[key].width?.(width);
      this._rootModules[key].height?.(height);
    }
  }

  /** Listeners hear of a drawing when what has caused it is over. */
  private _rootInitialized(): void {
    setTimeout(() => {
      if (!this._root) {
        return;
      }
      this._initialized = true;
      this._dispatch.initialized();
      if (this._isInfoChart) {
        this._dispatch.renderComplete();
      }
      setTimeout(() => (globalThis as any)._kaw_viz_notify_load_complete?.());
    });
  }

  private _applyStyles(text: string): void {
    const sheet = new Sheet(text, this._id);

    this._styleManager?.applyCSS(sheet);
    this._styleSheets.push(sheet);
  }
}

/** A new list of styles for the other data points replaces the present one. */
function mergeProperties(present: PropertyTree, changes: PropertyTree | undefined): PropertyTree {
  const dataPointStyle = changes?.plotArea?.dataPointStyle;
  const base =
    dataPointStyle && !dataPointStyle.others
      ? ObjectUtils.extend(true, {}, present, { plotArea: { dataPointStyle: { others: null } } })
      : present;
  return ObjectUtils.extend(true, {}, base, changes);
}

function supportedEvents(nodes: ModuleNode['modules']): SupportedEvents[] {
  return Object.values(nodes ?? {}).flatMap((node) => {
    const events = node && manifests.get(node.id!)?.events;
    const own = events ? [{ sourceId: node.id!, source: {}, evtTypes: events }] : [];
    return [...own, ...supportedEvents(node?.modules)];
  });
}

export default ChartComponent;
