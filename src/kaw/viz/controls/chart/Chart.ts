import Log from '../../../base/Log.ts';
import jQuery from '../../../ui/dom/jQuery.ts';
import CrosstableDataset from '../../api/data/CrosstableDataset.ts';
import FlatTableDataset from '../../api/data/FlatTableDataset.ts';
import serialization from '../../api/serialization.ts';
import Analyzer from '../../classic/base/utils/log/Analyzer.ts';
import GlobalConfig from '../common/config/GlobalConfig.ts';
import CSSConst from '../common/constants/CSSConst.ts';
import DatasetType from '../common/constants/DatasetType.ts';
import EventTypeConst from '../common/constants/EventTypeConst.ts';
import Event from '../common/events/Event.ts';
import FeedEvent from '../common/events/FeedEvent.ts';
import type AnalysisObject from '../common/feeds/AnalysisObject.ts';
import type FeedItem from '../common/feeds/FeedItem.ts';
import FeedUtils from '../common/feeds/FeedUtils.ts';
import ChartTypeUtil from '../common/utils/ChartTypeUtil.ts';
import className from '../common/utils/className.ts';
import IncompleteGhost from '../common/utils/IncompleteGhost.ts';
import Utils from '../common/utils/Utils.ts';
import VizUtils from '../common/utils/VizUtils.ts';
import VizControlBase from '../common/VizControlBase.ts';
import RuntimeManager from '../runtime/RuntimeManager.ts';
import type { ChangeFlags, ExplicitOptions } from '../runtime/types.ts';
import type VizModel from '../runtime/VizModel.ts';
import VizProxy from '../runtime/VizProxy.ts';
import AxisCaches from './AxisCaches.ts';
import ChartPreHandler from './ChartPreHandler.ts';
import defaultProperties from './defaultProperties.ts';
import dropFeeding from './dropFeeding.ts';
import ViewManager from './ViewManager.ts';
import VizProxyHandler from './VizProxyHandler.ts';
import ChartEvent from './views/ChartEvent.ts';
import InfoChartView from './views/InfoChartView.ts';
import type { ChartOptions } from './views/parts/createEngineChart.ts';
import failure from './views/parts/failure.ts';
import type { View } from './views/View.ts';

type Tree = Record<string, any>;

/** What a host gives a chart to start with, or to go on with. */
export interface VizOptions {
  type?: string;
  /** Null asks for placeholders. */
  data?: any;
  properties?: Tree | null;
  css?: string | null;
  feeds?: FeedItem[] | { value: FeedItem[] } | null;
}

/** What "vizDefinitionChanged" tells. */
interface DefinitionFlags extends ChangeFlags {
  vizPropertiesChanged?: boolean;
  vizCssChanged?: boolean;
  vizTitleChanged?: boolean;
}

const FLAGS = [
  'vizTypeChanged',
  'vizPropertiesChanged',
  'vizCssChanged',
  'feedingItemsChanged',
  'filterChanged',
  'vizTitleChanged',
] as const;

/** These the view's own events become events of the control. */
const OWN_EVENTS = [
  ChartEvent.CHANGED_SELECTED_DATA,
  ChartEvent.SELECT_PROPERTY_ZONE,
  ChartEvent.PROPERTY_ZONES_CHANGED,
];

/**
 * One chart that users compose. It owns the chart's definition, which the controls around it share, and
 * keeps the view that draws the present type. What its own operations change is drawn at once; when
 * another control changes the feeds, it asks its host for data with "feedsChanged".
 */
export class Chart extends VizControlBase {
  static readonly VIZ_TITLE_MODE = { auto: 'auto', manual: 'manual' } as const;

  static {
    className(this, 'kaw.viz.controls.chart.Chart');
  }

  private readonly _layout$: JQuery<HTMLElement>;
  private readonly _preHandler: ChartPreHandler;
  private readonly _proxyHandler = new VizProxyHandler(this);
  /** Listeners of the engine's charts, by names such as "initialized.titleEditor". All views share it. */
  private readonly _onEventMap: Record<string, (event: any) => void> = {};
  private readonly _axes = new AxisCaches();

  private _view: View | null = null;
  private _viewClass: unknown;
  /** That of the engine's present chart. */
  private _engineType: string | null = null;
  private _data: any;
  private _properties: Tree = {};
  private _css: string | null | undefined;

  private _isCreated = false;
  private _isLoadingModel = false;
  private _enableTrellis: boolean;
  private _titleMode: string = Chart.VIZ_TITLE_MODE.auto;
  /** What has changed while "vizDefinitionChanged" is held back. */
  private _heldFlags: DefinitionFlags | null = null;

  constructor(element: HTMLElement | JQuery<HTMLElement>, uiConfig?: Tree | null) {
    super(
      element,
      uiConfig ?? GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_CHART),
    );
    const config = this._uiConfig;
    const model = this._vizModel();

    config.libFolderPath = `${GlobalConfig.defaultAssetsRoot()}/common/libs`;
    this._enableTrellis = config.enableTrellis !== false;
    this._preHandler = new ChartPreHandler({ useInfoChart: config.useInfoChart });
    this._layout$ = jQuery<HTMLElement>('<div></div>')
      .addClass(`${CSSConst.CHART_PREFIX}layout`)
      .appendTo(this._dom$);
    RuntimeManager.getRuntime().registerModel(this._uid, model);
    model.addEventListener(VizProxy.EVENT, this._answer, this);
  }

  override destroy(): void {
    this._vizModel().removeEventListener(VizProxy.EVENT, this._answer, this);
    this._view?.destroy();
    this._view = null;
    RuntimeManager.getRuntime().removeModelRef(this._uid);
    super.destroy();
  }

  chartModel(): VizModel {
    return this._vizModel();
  }

  /** What draws the present type. */
  view(): View | null {
    return this._view;
  }

  // from scratch, or several things at once

  createViz(given?: VizOptions): void {
    if (!given) {
      return;
    }
    Analyzer.profile('VizControls:chart_control_api_createViz', () => {
      const options: VizOptions = this._preHandler.preCreateViz(given);
      this._inUpdate(() => {
        this._engineType = null;
        this._vizModel().type(null);
        this._data = undefined;
        this._css = null;
        this._properties = {};
        this._axes.clear();
        if (options.type) {
          this._updateView(options.type);
        }
        const type = this._takeOptions(options);
        this._isCreated = true;
        this._vizModel().vizModelChanged({ type, feedingItems: feedsOf(options) });
      });
    });
  }

  vizUpdate(given?: VizOptions): this {
    if (given) {
      Analyzer.profile('VizControls:chart_control_api_vizUpdate', () => {
        const options: VizOptions = this._preHandler.preVizUpdate(given);
        this._inUpdate(() => this._applyUpdate(options));
      });
    }
    return this;
  }

  /** The type, the placeholders and the look of a chart that is not fed yet. */
  getDefaultIncompleteOptions(type: string): VizOptions {
    return {
      type,
      data: IncompleteGhost.getDataset(type),
      properties: defaultProperties(this._uiConfig, type),
    };
  }

  // single things

  vizType(): string | null;
  vizType(type: string): this;
  vizType(...given: [] | [string]) {
    if (given.length === 0) {
      return this._vizModel().type();
    }
    if (typeof given[0] === 'string') {
      const [type] = given;
      Analyzer.profile('VizControls:chart_control_api_vizType()_set', () =>
        this._inUpdate(() => this._vizModel().type(type)),
      );
    }
    return this;
  }

  vizData(): any;
  vizData(data: any): this;
  vizData(...given: [] | [any]) {
    if (given.length === 0) {
      return this._view?.data() ?? null;
    }
    const data = this._view?.copyData(this.vizType(), given[0]) ?? given[0];
    Analyzer.profile('VizControls:chart_control_api_vizData_set', () => {
      const needsOther = this._needsOtherTemplate(data);
      this._data = data;
      this._requireCreated('VIZ_CHART_UPDATE_DATA_FAILED');
      if (needsOther || ChartTypeUtil.isTable(this.vizType()) || !this._view?.hasChartInstance()) {
        this._recreate();
      } else {
        this._view.data(data);
      }
    });
    return this;
  }

  vizCss(): string | null | undefined;
  vizCss(css: string): this;
  vizCss(...given: [] | [string]) {
    if (given.length === 0) {
      return this._view?.css();
    }
    Analyzer.profile('VizControls:chart_control_api_vizCss_set', () => {
      [this._css] = given;
      const view = this._requireCreated('VIZ_CHART_UPDATE_CSS_FAILED');
      view.css(given[0]);
      this._css = view.css();
      this._tellDefinition({ vizCssChanged: true });
    });
    return this;
  }

  vizCssProperty(...given: any[]): any {
    return (this._view?.cssProperty as ((...all: any[]) => any) | undefined)?.apply(
      this._view,
      given,
    );
  }

  vizProperties(): Tree | undefined;
  vizProperties(properties: Tree): this;
  vizProperties(...given: [] | [Tree]) {
    if (given.length === 0) {
      return this._view?.properties();
    }
    const [properties] = given;
    Analyzer.profile('VizControls:chart_control_api_vizProperties_set', () => {
      this._heldFlags ??= {};
      try {
        this._applyProperties(properties);
      } finally {
        const held = this._heldFlags;
        this._heldFlags = null;
        if (this._isCreated) {
          this._tellDefinition({
            ...held,
            vizPropertiesChanged: true,
            vizTitleChanged: Object.hasOwn(properties, 'title'),
          });
        }
      }
    });
    return this;
  }

  queryProperties(query?: Tree): any {
    return Analyzer.profile('VizControls:chart_control_api_queryProperties', () =>
      this._view?.queryProperties(query),
    );
  }

  /** While placeholders show, the title stays empty. */
  vizTitle(): string | null;
  vizTitle(text: string): this;
  vizTitle(...given: [] | [string]) {
    const title = this._view?.properties()?.title;
    if (given.length === 0) {
      return title?.text ?? null;
    }
    Analyzer.profile('VizControls:chart_control_api_vizTitle()_set', () => {
      const text = this.isFakeChart() ? ' ' : given[0];
      if (title?.text !== text) {
        this.vizProperties({ title: { ...title, text } });
      }
    });
    return this;
  }

  /** In mode "auto" the title follows the feeds. */
  vizTitleMode(): string;
  vizTitleMode(mode: string): this;
  vizTitleMode(...given: [] | [string]) {
    if (given.length === 0) {
      return this._titleMode;
    }
    [this._titleMode] = given;
    return this;
  }

  isFakeChart(): boolean {
    return VizUtils.hasFakeData(this._data);
  }

  // what the user does with the drawn chart

  vizAction(...given: [] | [name: string, parameters?: unknown]): unknown {
    return given.length === 0
      ? undefined
      : this._requireCreated('VIZ_CHART_TRIGGER_ACTION_FAILED').action(...given);
  }

  vizSelection(...given: unknown[]): any {
    return this._view?.selection(...given) ?? null;
  }

  vizFeedingZone(): any[] {
    const view = this._requireCreated('VIZ_CHART_FEEDINGZONE_FAILED');
    try {
      return view.feedingZone();
    } catch {
      return [];
    }
  }

  /** Listens to each chart that the engine draws here. */
  vizOn(name: string, handler: (event: any) => void): this {
    this._onEventMap[name] = handler;
    this._view?.on(name, handler);
    return this;
  }

  vizOff(name: string): this {
    delete this._onEventMap[name];
    this._view?.off(name);
    return this;
  }

  getZoneName(point?: { x: number; y: number } | null): string | null {
    return this._view?.getZoneName(point) ?? null;
  }

  selectedPropertyZone(): any[] {
    return this._proxyHandler.getPropertyZones();
  }

  showLoadingIcon(): void {
    this._view?.showLoadingIcon();
  }

  enableMorphing(...given: [] | [unknown]): any {
    if (!this._view) {
      return this;
    }
    return given.length === 0
      ? this._view.enableMorphing()
      : this._view.enableMorphing(Boolean(given[0]));
  }

  enablePropertyZone(...given: [] | [unknown]): any {
    if (!this._view) {
      return this;
    }
    return given.length === 0
      ? this._view.enablePropertyZone()
      : this._view.enablePropertyZone(Boolean(given[0]));
  }

  override _validateSize(): void {
    const size = { width: this._dom$.width() ?? 0, height: this._dom$.height() ?? 0 };
    this._layout$.css({ ...size, visibility: 'visible', display: 'block' });
    this._view?.size(size);
  }

  // feeds

  /** The feeding that the engine has. */
  feeding(): any {
    return this._view?.feeding();
  }

  /** A list of feed items is fed; anything else reads the feeds as the controls show them. */
  feeds(options?: ExplicitOptions): FeedItem[];
  feeds(feeds: FeedItem[]): this;
  feeds(given?: ExplicitOptions | FeedItem[]) {
    if (!Array.isArray(given)) {
      return this._vizModel().explicitFeedingItems(given);
    }
    if (Utils.isArrayOfFeedItem(given)) {
      this._inUpdate(() => {
        this._vizModel().feedingItems([...given], this._enableTrellis);
        this._refresh(false);
      });
    }
    return this;
  }

  /** Finds places for the objects, beside the present ones if those are kept. Answers all feeds. */
  feedAnalysisObjects(objects: AnalysisObject[], keeps?: boolean): FeedItem[] {
    return this._inUpdate(() => {
      const feeds = dropFeeding.feed(this.vizType() ?? '', this.feeds(), objects, keeps === true);
      this._vizModel().feedingItems(feeds);
      return feeds;
    });
  }

  // saved charts

  save(options?: object): Tree {
    return Analyzer.profile('VizControls:chart_control_api_save', () => {
      const view = this._view;
      return {
        vizInstance: this.exportViz(options),
        feedingItems: view?.FeedsToJSON(this.feeds()),
        type: this.vizType(),
        vizTitleMode: this._titleMode,
        vizView: view?.save(),
        axis: this._axes.save(),
      };
    });
  }

  exportViz(options?: object): Tree | undefined {
    return this._view?.exportViz(options);
  }

  load(given: Tree): void {
    Analyzer.profile('VizControls:chart_control_api_load', () => {
      const saved = this._preHandler.preLoadChart(given);
      this._inUpdate(() => {
        this._titleMode = saved.vizTitleMode ?? this._titleMode;
        this._loadModel(() => {
          this._updateView(saved.type);
          const feedingItems = this._view!.FeedsFromJSON(saved.feedingItems);
          this._vizModel().load({ type: saved.type, feedingItems });
        });
        if (saved.vizInstance) {
          if (saved.vizView) {
            this._view!.load(saved.vizView, saved.vizInstance.properties);
          }
          this.loadViz(saved.vizInstance);
        }
        if (saved.axis) {
          this._axes.restore(saved.axis);
        }
      });
    });
  }

  /** Draws a chart as the engine has saved it. */
  loadViz(...given: [saved: Tree] | []): void {
    if (given.length !== 1) {
      return;
    }
    const saved: Tree = { ...serialization.migrate(given[0] as any) };
    saved.data = datasetOf(saved.data);
    if (saved.type !== this.vizType()) {
      this._loadModel(() => this._vizModel().vizModelChanged({ type: saved.type }));
    }
    this._properties = {};
    saved.properties = { ...saved.properties, ...this._leanLayout() };
    this._takeOptions(saved);
    saved.properties = this._view!.getValidProperties(
      Utils.updateJSON(defaultProperties(this._uiConfig, saved.type), saved.properties),
      saved.type,
    );
    this._axes.clear();
    this._engineType = saved.type;
    this._isCreated = true;
    this._completeData(saved as ChartOptions);
    this._view!.loadViz(saved as ChartOptions);
  }

  // the definition has changed

  override _onVizModelChanged({ data: flags }: Event<ChangeFlags>): void {
    const type = this.vizType();
    this._tellDefinition(flags);
    if (flags.vizTypeChanged) {
      this._updateView(type);
    }
    if (this._isLoadingModel) {
      return;
    }
    if (flags.vizTypeChanged) {
      this._followType(type);
    }
    if (!this._view) {
      return;
    }
    if (flags.feedingItemsChanged && !ChartTypeUtil.isGeo(type)) {
      this._countColumns(type);
      if (!this._inUpdatingProperty()) {
        this._askForData(type);
        return;
      }
    }
    this._view.modelChanged(this._vizModel(), flags);
    if (flags.extensionValuesChanged) {
      this._followTrellisSetting();
    }
    if ((flags.vizTypeChanged || flags.feedingItemsChanged) && this._mustRecreate()) {
      this._recreate();
    }
  }

  private _followType(type: string | null): void {
    if (!this._inUpdatingProperty() && type) {
      this._properties = this._view?.resetProperties(this._properties, type) ?? this._properties;
    }
    this._axes.applyTo(this._properties, type);
    this._dispatchPropertyEvent(new ChartEvent(ChartEvent.VIZTYPE_CHANGED, this, { type }));
  }

  /** Another control has fed the chart, and only the host has the data for it. */
  private _askForData(type: string | null): void {
    const title = this._view!.getTitleByFeeding().trim();
    if (this._titleMode !== Chart.VIZ_TITLE_MODE.manual) {
      this._properties.title = { ...this._properties.title, text: title };
    }
    this._view!.showLoadingIcon();
    const datasetType = ChartTypeUtil.getDatasetType(type);
    this._dispatchPropertyEvent(
      new FeedEvent(FeedEvent.FEEDS_CHANGED, this, { datasetType, feeds: this.feeds() }),
    );
  }

  private _followTrellisSetting(): void {
    const { feedingPanel } = this._vizModel().extensionValues();
    const isEnabled = feedingPanel?.enableTrellis;
    if (isEnabled !== undefined && isEnabled !== this._enableTrellis) {
      this._enableTrellis = isEnabled;
      this._view!.enableTrellis(isEnabled);
    }
  }

  /** The engine cannot tell which dimensions of a trellis run along the columns. */
  private _countColumns(type: string | null): void {
    if (ChartTypeUtil.isMultipleChart(type)) {
      const feeds = this._vizModel().feedingItems();
      this._properties.multiLayout = {
        ...this._properties.multiLayout,
        numberOfDimensionsInColumn: FeedUtils.getNumberOfDimensionsInColumn(feeds),
      };
    }
  }

  private _tellDefinition(flags: DefinitionFlags): void {
    const joined = Object.fromEntries(
      FLAGS.map((name) => [name, flags[name] === true || this._heldFlags?.[name] === true]),
    );
    if (this._heldFlags) {
      this._heldFlags = joined;
    } else {
      const { VIZ_DEFINITION_CHANGED } = EventTypeConst;
      this._dispatchEvent(new Event(VIZ_DEFINITION_CHANGED, this, joined));
    }
  }

  // the view

  private _updateView(type: string | null): void {
    const viewClass = ViewManager.getViewClass(type);
    if (this._view && this._viewClass === viewClass) {
      return;
    }
    this._view?.destroy();
    this._data = undefined;
    this._viewClass = viewClass;

    const { useBuiltInPropertyZoneInteraction, useDefaultChartSizeForTrellis, libFolderPath } =
      this._uiConfig;
    const view = new viewClass(
      this._layout$,
      { type, useBuiltInPropertyZoneInteraction, useDefaultChartSizeForTrellis },
      libFolderPath,
      () => this._vizModel(),
      this._callbacks(),
    );
    this._view = view;
    view.enableTrellis(this._enableTrellis);
    view.enableMorphing(this._uiConfig.enableMorphing !== false);
    this._listenTo(view);
    view.onEventMap(this._onEventMap);
    view.size({ width: this._dom$.width() ?? 0, height: this._dom$.height() ?? 0 });
    if (type && ChartTypeUtil.isTable(type)) {
      this._data = IncompleteGhost.getDataset(type);
    }
    this._dispatchEvent(new ChartEvent(ChartEvent.VIZ_VIEW_CHANGED, this, { type }));
  }

  private _callbacks() {
    return {
      vizProperties: this.vizProperties.bind(this),
      vizCss: this.vizCss.bind(this),
      vizCssProperty: this.vizCssProperty.bind(this),
      vizOn: this.vizOn.bind(this),
      vizType: this.vizType.bind(this),
      selectedPropertyZone: this.selectedPropertyZone.bind(this),
      vizData: this.vizData.bind(this),
    };
  }

  private _listenTo(view: View): void {
    view.addEventListener(ChartEvent.TITLE_CHANGED, ({ data }) => this.vizTitle(data.text));
    view.addEventListener(ChartEvent.ANALYSIS_DROPPED, ({ data }) => {
      const type = this.vizType() ?? '';
      const feeds = dropFeeding.drop(type, this.feeds(), data.zone, data.analysisObject);
      this._vizModel().feedingItems(feeds, this._enableTrellis);
    });
    for (const type of [ChartEvent.CHART_CHANGED, ChartEvent.CHART_CHANGING]) {
      view.addEventListener(type, (event: Event) => this._dispatchEvent(event));
    }
    for (const type of OWN_EVENTS) {
      view.addEventListener(type, ({ data }) =>
        this._dispatchEvent(new ChartEvent(type, this, data)),
      );
    }
    view.addEventListener(ChartEvent.DISPATCH_PROPERTY_EVENT, ({ data }) =>
      this._dispatchPropertyEvent(data),
    );
  }

  // the engine's chart

  private _applyUpdate(options: VizOptions): void {
    const present = this.vizType();
    if (options.type) {
      this._updateView(options.type);
    }
    let needsOther = 'data' in options && this._needsOtherTemplate(options.data);
    const type = this._takeOptions(options) ?? present;
    if (options.data === null && type && !ChartTypeUtil.isGeo(type)) {
      needsOther = true;
      this._data = IncompleteGhost.getDataset(type);
    }
    const feedingItems = feedsOf(options);

    if (type !== present) {
      this._vizModel().vizModelChanged({ type, ...(feedingItems && { feedingItems }) });
      return;
    }
    if (feedingItems) {
      this._vizModel().vizModelChanged({ feedingItems });
    }
    this._refresh(needsOther || !this._view?.supportUpdate(type ?? ''));
  }

  private _applyProperties(properties: Tree): void {
    const present = this.vizType();
    const type = this._takeOptions({ properties });

    if (type && type !== present) {
      this._inUpdate(() => this._vizModel().type(type));
    }
    const view = this._requireCreated('VIZ_CHART_UPDATE_PROPERTIES_FAILED');
    if (this._mustRecreate() && type !== present) {
      this._recreate();
    } else if (type === present && view.hasChartInstance()) {
      view.properties(view.getValidProperties(this._properties, type ?? ''));
    }
  }

  /** Keeps what the options have, and answers the type that they lead to. */
  private _takeOptions(options: VizOptions): string | null {
    let type = options.type ?? this.vizType();
    if ('css' in options) {
      this._css = options.css;
    }
    if (options.properties) {
      const properties = Utils.clone(options.properties);
      type = type && ChartTypeUtil.updateType(type, properties);
      this._axes.update(type, properties, this._properties);
      if (typeof properties.title?.text === 'string' && properties.title.text !== ' ') {
        properties.title.text = properties.title.text.trim();
      }
      this._properties = Utils.updateJSON(this._properties, properties);
    }
    if (options.data) {
      this._updateView(type);
      this._data = this._view!.copyData(type, options.data);
    }
    return type;
  }

  private _refresh(isForced: boolean): void {
    if (isForced || this._mustRecreate()) {
      this._recreate();
    } else if (this._isCreated) {
      this._updateChart();
    }
  }

  private _mustRecreate(): boolean {
    const type = this.vizType();
    return (
      ChartTypeUtil.isTable(type) || type !== this._engineType || !this._view?.hasChartInstance()
    );
  }

  /** Placeholders have a template of their own. */
  private _needsOtherTemplate(data: any): boolean {
    return VizUtils.hasFakeData(data) !== VizUtils.hasFakeData(this._data);
  }

  private _recreate(): void {
    const [type, view] = [this.vizType(), this._view];
    if (!this._isCreated || !type || !view) {
      return;
    }
    try {
      const properties = Utils.updateJSON(
        defaultProperties(this._uiConfig, type),
        this._properties,
      );
      const options: ChartOptions = {
        type,
        data: this._data,
        css: this._css,
        properties: view.getValidProperties(properties, type),
      };
      this._completeData(options);
      this._engineType = type;
      if (!ChartTypeUtil.isGeo(type)) {
        view.hideLoadingIcon();
      }
      view.create(options);
    } catch (error) {
      this._report(error);
    }
  }

  /** The controls around a chart go on without it. */
  private _report(error: unknown): void {
    if (RuntimeManager.getRuntime()._modelRefs[this._uid] === 1) {
      throw error;
    }
    const text = error instanceof Error ? error.message : String(error);
    Log.error('The chart could not be drawn', text, this.__className);
    this._view?._updateDescription(text);
  }

  private _updateChart(): void {
    const type = this.vizType()!;
    const options: ChartOptions = {
      type,
      data: this._data,
      css: this._css,
      properties: this._view!.getValidProperties(this._properties, type),
    };
    this._completeData(options);
    const { type: _, ...changes } = options;
    this._view!.update(changes);
  }

  /** Adds the feeding, and placeholders where there is nothing to show. */
  private _completeData(options: ChartOptions): void {
    const { type } = options;
    const feeds = this.feeds({ withMND: true });
    const isFake = VizUtils.hasFakeData(options.data);
    const isFed = ChartTypeUtil.isGeo(type) || !FeedUtils.isEmptyFeeds(feeds);

    if (ChartTypeUtil.isTable(type)) {
      options.data = options.data && !isFake ? options.data : IncompleteGhost.getDataset(type);
    } else if (!isFed) {
      const isCrosstable = VizUtils.getDatasetType(options.data) === DatasetType.CrosstableDataset;
      options.data =
        isCrosstable && options.data && !isFake ? options.data : IncompleteGhost.getDataset(type);
    }
    options.feeding =
      isFed || ChartTypeUtil.isTable(type)
        ? this._view!.buildFeedings(type, options.data, feeds)
        : undefined;
    this._data = options.data;
  }

  private _leanLayout(): Tree {
    const hidden = { visible: false };
    const axis = { title: hidden };
    return this._view instanceof InfoChartView && this._uiConfig.forceLeanLayout === true
      ? {
          title: hidden,
          legend: hidden,
          categoryAxis: axis,
          categoryAxis2: axis,
          valueAxis: axis,
          valueAxis2: axis,
        }
      : {};
  }

  private _requireCreated(key: string): View {
    if (!this._isCreated || !this._view) {
      throw failure(key);
    }
    return this._view;
  }

  private _inUpdate<Result>(work: () => Result): Result {
    this._beginUpdateProperty();
    try {
      return work();
    } finally {
      this._endUpdateProperty();
    }
  }

  private _loadModel(work: () => void): void {
    this._isLoadingModel = true;
    try {
      work();
    } finally {
      this._isLoadingModel = false;
    }
  }

  private _answer({ data }: Event): void {
    this._proxyHandler.response(data);
  }
}
export default Chart;

function feedsOf({ feeds }: VizOptions): FeedItem[] | undefined {
  if (feeds === null) {
    return [];
  }
  return Array.isArray(feeds) ? feeds : feeds?.value;
}

/** The dataset of saved data, which says of what kind it is. */
function datasetOf(saved: any): any {
  const { type, val, info } = saved ?? {};
  switch (type) {
    case undefined:
      return saved;
    case DatasetType.CrosstableDataset: {
      const dataset = new CrosstableDataset();
      const infos = val.infos ? [{ type: 'additionalData', info: val.infos }] : info;
      dataset.data(val);
      if (infos) {
        dataset.info(infos);
      }
      return dataset;
    }
    case DatasetType.FlatTableDataset:
      return new FlatTableDataset(val);
    default:
      return val;
  }
}
