import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type { Size } from '../../../../ui/dom/Geometry.ts';
import type { ChartDataset } from '../../../framework/chartmodel/datasetTypes.ts';
import type { Listener } from '../../../framework/common/util/EventDispatch.ts';
import FunctionUtils from '../../../framework/common/util/FunctionUtils.ts';
import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import config from '../../config.ts';
import type { SelectionObject } from '../../data/handler/RuntimeSelectionDataHandler.ts';
import extensionCore from '../../extapi/core.ts';
import type { PropertyZone } from '../../modules/util/propertyZone.ts';
import ChartApplication, { type ChartChanges } from '../../mvc/ChartApplication.ts';
import type { ChartListener, LaunchOptions } from '../../mvc/ChartApplicationBase.ts';
import type { FeedingZone } from '../../util/feedingZones/types.ts';
import type FlatTableDataset from '../data/FlatTableDataset.ts';
import VizManifests from '../manifest/Viz.ts';
import datasets, { type DataKind, type Feeding } from './datasets.ts';
import savedCharts, { type SavedChart } from './savedCharts.ts';

export interface ChartOptions extends Pick<LaunchOptions, 'template' | 'css' | 'size'> {
  type: string;
  container: HTMLElement;
  /** A dataset of either chart engine, or what else the chart type reads. */
  data?: unknown;
  feeding?: Feeding | null;
  /** The older name of `feeding`. */
  dataFeeding?: Feeding | null;
  properties?: PropertyTree | null;
  /** Another name of `properties`. */
  options?: PropertyTree | null;
  events?: Record<string, ChartListener> | null;
}

/** How a selection is read. */
export interface SelectionOptions {
  withDataCtx?: boolean;
  withInfo?: boolean;
  /** In a form that another chart can take up. */
  toResume?: boolean;
}

export interface ListenerRecord {
  callback: Listener;
  scope?: unknown;
}

/**
 * One classic chart, and the only way to drive it. What is set draws the chart anew; what is read is a
 * copy.
 */
export class VizInstance {
  readonly __className = 'kaw.viz.api.core.VizInstance';
  /** The id of the chart type. */
  type = '';
  app: ChartApplication | null = null;

  _eventsListeners: Record<string, ListenerRecord>;
  _feeding: Feeding | null | undefined;
  /** Whether the chart shows a flat table as a cross table from its first update on. */
  _withFakeFlatTable = false;
  /** Stays as the first data has it. */
  _dataType: DataKind | undefined;
  _data: unknown;
  _usrOptions: Partial<ChartOptions> = {};
  private _description: { type: string; classId?: string } | null = null;

  constructor(listeners: Record<string, ListenerRecord> = {}, feeding?: Feeding | null) {
    this._eventsListeners = listeners;
    this._feeding = feeding;
  }

  /** Draws the chart. The options stay as they are. */
  setApp(options: ChartOptions): void {
    const { type, container, data, properties, template, css, size, events } = options;

    this._usrOptions = options;
    this._initializeViz(data, type);
    config.register({ id: 'isFlatTable', value: this._dataType === 'flatTable' });
    config.register({ id: 'isCrossTable', value: this._dataType === 'crosstable' });

    const shown = this._toShown(options.feeding ?? options.dataFeeding);
    this.app = new ChartApplication({
      holder: container,
      launchOptions: {
        ...{ vizType: type, options: properties, template, css, size, events },
        data: { rawData: datasets.engineSideOf(shown.data) },
        feeding: shown.feeding,
      },
    });
  }

  /** Ignores data of another kind than the chart has, and what is no feeding of such data. */
  update(changes?: ChartChanges | null): this {
    if (!changes) {
      return this;
    }
    const { data, feeding, ...others } = changes;
    const next: ChartChanges = others;
    const hasData = this._checkDataType(data);
    const hasFeeding = feeding === null || this._isFeeding(feeding);
    const newData = hasData ? datasets.take(data as ChartDataset) : this._data;
    const newFeeding = hasFeeding ? feeding : this._feeding;

    if (hasData) {
      next.data = datasets.engineSideOf(newData);
    }
    if (hasFeeding) {
      next.feeding = feeding;
    }
    if (this._withFakeFlatTable) {
      const table = this._convert(newData as FlatTableDataset, newFeeding ?? this._feeding);
      next.data = datasets.engineSideOf(table.data);
      next.feeding = table.feeding;
    }
    this.app!.update(next);

    // only what the chart has taken is kept
    this._data = newData;
    this._feeding = newFeeding;
    return this;
  }

  // Each reads without an argument

  data(): unknown;
  data(data: unknown): this;
  data(...given: [unknown?]): unknown {
    if (given.length === 0) {
      return this._dataType === 'json'
        ? ObjectUtils.clone(this.app!.getDataset())
        : this._data && datasets.copy(this._data as FlatTableDataset);
    }
    if (!this._checkDataType(given[0])) {
      FunctionUtils.error('Wrong Data Type');
    }
    this.update({ data: given[0] });
    for (const [name, { callback, scope }] of Object.entries(this._eventsListeners)) {
      this.on(name, callback, scope);
    }
    return this;
  }

  feeding(): Feeding | null | undefined;
  feeding(feeding: Feeding | null): this;
  feeding(feeding?: Feeding | null): Feeding | null | undefined | this {
    return feeding === undefined ? ObjectUtils.clone(this._feeding) : this.update({ feeding });
  }

  properties(): PropertyTree;
  properties(properties: PropertyTree): this;
  properties(properties?: PropertyTree): PropertyTree | this {
    return properties
      ? this.update({ properties })
      : ObjectUtils.clone(this.app!.getProperties() ?? {});
  }

  /** True reads the engine's own styles, too. */
  css(withDefaults?: boolean): string;
  css(text: string): this;
  css(given?: string | boolean): string | this {
    return typeof given === 'string'
      ? this.update({ css: given })
      : (this.app!.css({ withDefaults: given === true }) ?? '');
  }

  cssProperty(selector: string, style: string): unknown;
  cssProperty(selector: string, style: string, value: unknown): this;
  cssProperty(...given: unknown[]): unknown {
    const [selector, style, value] = given as [string, string, unknown];

    switch (given.length) {
      case 2:
        return ObjectUtils.clone(this.app!.cssProperty(selector, style));
      case 3:
        return this.update({ cssProperty: ObjectUtils.clone({ selector, style, value }) });
      default:
        return undefined;
    }
  }

  size(): Size;
  size(size: Partial<Size> & { auto?: boolean }): this;
  size(size?: Partial<Size> & { auto?: boolean }): Size | this {
    return size ? this.app!.size(size) && this : this.app!.size();
  }

  template(): string | null {
    return this.app!.template();
  }

  // What the user does

  /** A list selects these data points; anything else reads, and is taken for options. */
  selection(options?: SelectionOptions): SelectionObject[];
  selection(points: readonly unknown[], options?: object): unknown;
  selection(...given: [selectionOrOptions?: unknown, options?: unknown]): unknown {
    return Array.isArray(given[0])
      ? this.app!.setSelectedObjects(...(given as [unknown, unknown?]))
      : this.app!.getSelectedObjects(given[0]);
  }

  /** Does what an extension has registered under the name, with the chart's main module. */
  action(name: string, ...given: [argument?: unknown]): unknown {
    const path = extensionCore._actionMap[name]?.split('.') ?? [];
    let owner: unknown;
    let member: unknown = this.app!.controller?.rootUIComponent?.modules()['root.main'];

    for (const step of path) {
      owner = member;
      member = (owner as Record<string, unknown> | null | undefined)?.[step];
    }
    const result = owner && typeof member === 'function' ? member.apply(owner, given) : undefined;
    return Array.isArray(result) || isPlainObject(result)
      ? JSON.parse(JSON.stringify(result))
      : result;
  }

  /** The name is an event's type, or "type.namespace"; a second listener under it replaces the first. */
  on(name: string, callback: ListenerRecord['callback'], scope?: unknown): this {
    this._eventsListeners[name] = { callback, scope };
    this._listen(name, callback, scope);
    return this;
  }

  off(name: string): this {
    if (Object.hasOwn(this._eventsListeners, name)) {
      this._listen(name, FunctionUtils.noop);
      delete this._eventsListeners[name];
    }
    return this;
  }

  // What is known of the chart

  description(): { type: string; classId?: string } | null {
    const controller = this.app?.controller;

    if (controller) {
      const { _vizType: type, rootUIComponent } = controller;
      this._description ??= { type, ...(rootUIComponent && { classId: rootUIComponent.id }) };
    }
    return this._description;
  }

  /** Where the parts of the chart are on the screen. */
  propertyZone(): PropertyZone[] | undefined {
    return this.app!.getPropertyZone();
  }

  /** Where fields can be dropped, and which feeds take them there. */
  feedingZone(): FeedingZone[] | undefined {
    return this.app!.getAllFeedingZone();
  }

  /** The chart as a picture that stands alone. */
  exportToSVGString(options?: { width?: number; height?: number }): string {
    return this.app!.exportToSVGString(options);
  }

  /** The chart as it is saved. `emptyDataset` leaves out the values. */
  toJSON(options?: { emptyDataset?: boolean }, withDefaultStyles?: boolean): SavedChart {
    return savedCharts.write(this, options, withDefaultStyles);
  }

  destroy(): void {
    this.app?.destroy();
  }

  // Data

  _initializeViz(data: unknown, type: string): void {
    this._dataType = datasets.kindOf(data);
    this._data = data && datasets.take(data as ChartDataset);
    this._withFakeFlatTable =
      this._dataType === 'flatTable' && !(typeof type === 'string' && type.startsWith('info/'));
  }

  /** Whether the value is of the kind of data that the chart has. */
  _checkDataType(data: unknown): boolean {
    return Boolean(data) && datasets.kindOf(data) === this._dataType;
  }

  /** What the chart's type can draw of the first data. */
  private _toShown(feeding: Feeding | null | undefined) {
    if (!VizManifests.get(this.type)[0].legacyDataAdapter) {
      return { data: this._data, feeding };
    }
    if (this._dataType === 'flatTable') {
      return this._convert(this._data as FlatTableDataset, feeding);
    }
    return this._dataType === 'crosstable' && feeding && !Array.isArray(feeding)
      ? FunctionUtils.error('Binding Not Match')
      : { data: this._data, feeding };
  }

  private _convert(table: FlatTableDataset, feeding: Feeding | null | undefined) {
    return datasets.toCrosstable(VizManifests.get(this.type)[0], table, feeding);
  }

  private _isFeeding(feeding: unknown): boolean {
    const isRecord = isPlainObject(feeding);

    switch (this._dataType) {
      case 'flatTable':
        return isRecord;
      case 'crosstable':
        return Array.isArray(feeding);
      default:
        return isRecord || Array.isArray(feeding);
    }
  }

  private _listen(name: string, callback: ListenerRecord['callback'], scope?: unknown): void {
    this.app!.controller?.rootUIComponent?.attachEvent(name, callback, scope);
  }
}

export default VizInstance;
