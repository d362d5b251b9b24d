import isPlainObject from '../../../base/util/isPlainObject.ts';
import ObjectPath from '../../../base/util/ObjectPath.ts';
import Timers from '../../../base/util/Timers.ts';
import Locale from '../../framework/common/locale/Locale.ts';
import Logger from '../../framework/common/log/Logger.ts';
import type { Listener } from '../../framework/common/util/EventDispatch.ts';
import EventDispatch from '../../framework/common/util/EventDispatch.ts';
import guid from '../../framework/common/util/guid.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import type { ExportOptions, PropertyTree } from '../../framework/core/options.ts';
import SvgText from '../../framework/export/SvgText.ts';
import Analyzer from '../base/utils/log/Analyzer.ts';
import BehaviorManager from '../behaviors/BehaviorManager.ts';
import type MultiAxesDataAdapter from '../data/MultiAxesDataAdapter.ts';
import FormatManager from '../format/FormatManager.ts';
import type { ModuleNode } from '../manifests/types.ts';
import type { ChartType } from '../manifests/Viz.ts';
import type { Module, ModuleContext } from '../modules/contract.ts';
import EventManager from '../modules/event/Manager.ts';
import manifests from '../modules/Manifest.ts';
import operationsOf from '../modules/operationsOf.ts';
import createDispatcher from '../svg/createDispatcher.ts';
import NodeSelection from '../svg/NodeSelection.ts';
import TextUtils from '../util/TextUtils.ts';
import ChartPicture from './ChartPicture.ts';
import ChartStyles from './ChartStyles.ts';
import exportDrawing from './exportDrawing.ts';
import ModuleTree from './ModuleTree.ts';
import presentProperties from './presentProperties.ts';
import UIComponent from './UIComponent.ts';

export interface ChartStart {
  config: ChartType;
  /** The data in the form that the chart's modules read. */
  dataset: unknown;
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

/** Only an adapter tells of its data. */
export type AdapterOrRaw = Partial<MultiAxesDataAdapter> | null | undefined;

/** A picture of a chart can't move. */
const STILL = { plotArea: { animation: { dataLoading: false, dataUpdating: false } } };

/**
 * One chart as a component of the user interface. It hands data, properties and styles on to the modules
 * that the chart's type names, has them drawn, and tells when that is done.
 */
export class ChartComponent extends UIComponent {
  /** The class of the chart's element, for which its styles hold. */
  readonly _id = guid();
  readonly _dispatch = createDispatcher('initialized', 'renderComplete', 'dataTruncation');
  _config: ChartType | null = null;
  _data: AdapterOrRaw = null;
  _properties: PropertyTree = {};
  /** The chart has been drawn at least once. */
  _initialized = false;

  private readonly _styles = new ChartStyles(this._id);
  private readonly _eventManager = EventManager().UIComponent(this);
  private readonly _behaviorManager = new BehaviorManager();
  private readonly _timers = new Timers();
  private _tree: ModuleTree | null = null;
  private _picture: ChartPicture | null = null;
  private _rawData: unknown;
  private readonly _redraw = { fn: () => this.render() };

  constructor(options: ConstructorParameters<typeof UIComponent>[0]) {
    super(options);
    this.container.classList.add(this._id);
    Locale.addListener(this._redraw);
    FormatManager.addListener(this._redraw);
  }

  /** Makes the chart. It is not drawn by this. */
  initialize({ config, dataset, properties, css, rawData }: ChartStart): void {
    this._config = config;
    this._data = dataset as AdapterOrRaw;
    this._rawData = rawData;
    this._picture = new ChartPicture(this.container, config.id);
    this._mergeProperties(properties);
    this._styles.add(css);

    const tree = new ModuleTree(config, this._createContext(), this.container);
    tree.create(this._data, this._properties, () => this._drawn());
    this._tree = tree;
  }

  /** All modules of the chart by their paths, such as "root.main.plot". */
  modules(): Record<string, Module> {
    return this._tree?.all() ?? {};
  }

  /** A chart without data is hidden. */
  render(): void {
    const tree = this._tree;

    if (tree) {
      tree.show(this._data?.emptyDataset?.() !== true);
      Analyzer.profile('Render:layout', () => tree.resize(this.size()));
      Analyzer.profile('Render:drawing', () => tree.draw());
    }
  }

  override doContentResize(): void {
    this.render();
  }

  // Properties, data and styles, which take effect with the next drawing

  /** Without properties the answer is what the modules have now. */
  properties(): PropertyTree;
  properties(properties: PropertyTree): this;
  properties(properties?: PropertyTree): PropertyTree | this {
    if (!properties) {
      return presentProperties(this.modules(), this._config!.allProperties());
    }
    this._mergeProperties(properties);
    this._tree?.properties(this._properties);
    if (properties.dataTransform) {
      this._tree?.feedContainer(this._data);
    }
    return this;
  }

  data(): unknown;
  data(data: unknown): this;
  data(...given: [unknown?]): unknown {
    if (given.length === 0) {
      return this._data;
    }
    this._data = given[0] as AdapterOrRaw;
    this._picture?.clear();
    this._mergeProperties({});
    this._tree?.properties(this._properties);
    this._tree?.data(this._data);
    return this;
  }

  /** The whole dataset, which modules read from their context. */
  rawData(dataset: unknown): void {
    this._rawData = dataset;
  }

  /** Reads the style text, with a record for the defaults too, or adds to it. */
  css(text?: string | { withDefaults?: boolean } | null): string | undefined {
    if (typeof text !== 'string') {
      return this._styles.text(text?.withDefaults);
    }
    this._styles.add(text);
    return undefined;
  }

  /** Writes one declaration, or reads what holds for the elements that a selector names. */
  cssProperty(
    selector: string | { selector: string; style: string; value: unknown },
    style?: string,
  ): string | undefined {
    if (typeof selector === 'string') {
      return this._styles.valueOf(selector, style!);
    }
    this._styles.add(`${selector.selector}{${selector.style}:${selector.value};}`);
    return undefined;
  }

  /** The chart as SVG text that stands alone, with its styles and its tooltip. */
  exportToSVGString(options?: ExportOptions): string {
    const root = this._tree?.root();

    if (!this._initialized || !root) {
      Logger.warn('cannot export to svg, the viz has not been initialized..');
      return SvgText.EMPTY;
    }
    return exportDrawing(this.container, root, {
      scope: this._id,
      styles: this._styles.text(),
      size: this.size(),
      options,
    });
  }

  // Selection

  /** Where no module answers, the chart's behaviours do: `withDataCtx` and `withInfo` ask them for more. */
  getSelectedObjects(options?: unknown): unknown {
    const [module, name] = this._find('getSelectedObjects', 'getSelection');
    const data = name === 'getSelectedObjects' ? [this._data] : [];
    const { withDataCtx, withInfo, toResume } = isPlainObject(options) ? options : {};

    return module
      ? operationsOf(module)[name]?.(...data, options)
      : this._behaviorManager.apiTrigger('getSelection', withDataCtx, withInfo, toResume);
  }

  setSelectedObjects(selection: unknown, options?: unknown): unknown {
    const [module, name] = this._find('setSelectedObjects', 'setSelection');
    const data = name === 'setSelectedObjects' ? [this._data] : [];
    return module
      ? operationsOf(module)[name]?.(...data, selection, options)
      : this._behaviorManager.apiTrigger('setSelection', selection, options);
  }

  /** Reads or writes which property zone is marked as selected, where a module does that. */
  selectedPropertyZone(...given: unknown[]): unknown {
    const [module] = this._find('selectedPropertyZone');
    const result = module?.selectedPropertyZone?.(...given);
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
    for (const [path, module] of Object.entries(this.modules())) {
      const events = module.dispatch?.();
      if (events?.[type] && !heard.some((outer) => path.startsWith(`${outer}.`))) {
        events.on(name, listener);
        heard.push(path);
      }
    }
  }

  /** What the modules of the type declare, each before those that it holds. */
  override getSupportedEvents(): SupportedEvents[] {
    return supportedEvents(this._config?.modules);
  }

  override doDestroy(): void {
    this._timers.stopAll();
    this._tree?.destroy();
    this._tree = null;
    this._behaviorManager.destroy();
    this._eventManager.destroy();
    this._picture?.clear();
    TextUtils.destroy();
    Locale.removeListener(this._redraw);
    FormatManager.removeListener(this._redraw);
    this._styles.destroy();
  }

  private _createContext(): ModuleContext {
    const component = this;
    return {
      styleManager: this._styles.manager,
      eventManager: this._eventManager,
      behaviorManager: this._behaviorManager,
      get rawData() {
        return component._rawData;
      },
    };
  }

  private _mergeProperties(properties: PropertyTree): void {
    const still = this._picture?.isFor(this._data) ? STILL : {};
    this._properties = mergeProperties(this._properties, properties, still);
  }

  private _find(...names: string[]): [module: Module | undefined, name: string] {
    return this._tree?.find(...names) ?? [undefined, ''];
  }

  /** Listeners hear of a drawing when what has caused it is over. */
  private _drawn(): void {
    const root = this._tree?.root();
    if (root && !this._config?.id.startsWith('info/') && this._data?.emptyDataset?.() !== true) {
      this._behaviorManager.initialize(
        NodeSelection.of(root as SVGElement | HTMLElement),
        this._eventManager,
      );
    }
    this._timers.start(() => {
      this._initialized = true;
      this._dispatch.initialized();
      if (this._config?.id.startsWith('info/')) {
        this._dispatch.renderComplete();
      }
      this._drawPicture();
      setTimeout(() => ObjectPath.get('_kaw_viz_notify_load_complete')?.());
    });
  }

  private _drawPicture(): void {
    const root = this._tree?.root();

    if (root && this._picture?.isFor(this._data)) {
      this._picture.draw(root, this._styles.source(), this.size());
      if (this._picture.isCut(this._data)) {
        this._dispatch.dataTruncation();
      }
    }
  }
}

/** Lists are replaced whole, and so are the styles that a chart has for all other data points. */
function mergeProperties(present: PropertyTree, changes: PropertyTree, more: PropertyTree) {
  const dataPointStyle = changes.plotArea?.dataPointStyle;
  const others = dataPointStyle && !dataPointStyle.others ? { others: null } : undefined;
  const cleared = others && { plotArea: { dataPointStyle: others } };

  return ObjectUtils.extendByRepalceArray(true, {}, present, cleared, changes, more);
}

function supportedEvents(nodes: ModuleNode['modules']): SupportedEvents[] {
  return Object.values(nodes ?? {}).flatMap((node) => {
    const events = node && manifests.get(node.id!)?.events;
    const own = events ? [{ sourceId: node.id!, source: {}, evtTypes: events }] : [];
    return [...own, ...supportedEvents(node?.modules)];
  });
}

export default ChartComponent;
