import Analyzer from '../../../classic/base/utils/log/Analyzer.ts';
import Logger from '../../../framework/common/log/Logger.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import type {
  ChartData,
  ChartFeeding,
  DataPoint,
  SelectionArguments,
  SelectionOptions,
} from '../../common/chartContents.ts';
import FeedItem, { type FeedItemJSON } from '../../common/feeds/FeedItem.ts';
import LangManager from '../../common/managers/LangManager.ts';
import type { Saved } from '../../common/records.ts';
import UIControl, { type Size } from '../../common/UIControl.ts';
import ChartTypeUtil from '../../common/utils/ChartTypeUtil.ts';
import className from '../../common/utils/className.ts';
import IncompleteGhost from '../../common/utils/IncompleteGhost.ts';
import Utils from '../../common/utils/Utils.ts';
import VizUtils from '../../common/utils/VizUtils.ts';
import type { ChangeFlags, Feeding } from '../../runtime/types.ts';
import type VizModel from '../../runtime/VizModel.ts';
import ChartEvent from './ChartEvent.ts';
import type { Area, Zone } from './PropertyZone.ts';
import CssCache from './parts/CssCache.ts';
import type { ChartChanges, ChartOptions, EngineChart } from './parts/createEngineChart.ts';
import createEngineChart from './parts/createEngineChart.ts';
import describeFeeding from './parts/describeFeeding.ts';
import endTypingElsewhere from './parts/endTypingElsewhere.ts';
import failure from './parts/failure.ts';
import TemplateSwitch from './parts/TemplateSwitch.ts';
import titleOfFeeds from './parts/titleOfFeeds.ts';
import ViewLayers, { type NeededSize, type ViewSize } from './parts/ViewLayers.ts';
import type {
  AxisZone,
  ChartCallbacks,
  EngineListener,
  EventMap,
  PropertyChange,
  PropertyRequest,
  ViewOptions,
} from './types.ts';
import WarningView from './WarningView.ts';

/**
 * Draws the chart of a chart control. In place of a chart that has too little to show it draws
 * placeholders, and says what is missing. Each family of chart types has a view of its own, which makes
 * its chart in `_createChartInstance`.
 */
export abstract class View extends UIControl {
  static readonly DEFAULT_VIZ_WIDTH = 600;
  static readonly DEFAULT_VIZ_HEIGHT = 400;
  static {
    className(this, 'kaw.viz.controls.chart.view.View');
  }

  readonly _div: JQuery<HTMLElement>;
  readonly _layers: ViewLayers;
  readonly _chartModelProvider: () => VizModel;
  readonly _helper: ChartCallbacks;
  readonly _libFolderPath: string;
  _options: ChartOptions & ViewOptions;
  _cssCache = new CssCache();
  _chart: EngineChart | null = null;
  _hasChartInstance = false;
  _size: ViewSize = { width: View.DEFAULT_VIZ_WIDTH, height: View.DEFAULT_VIZ_HEIGHT };
  _onEventMap: EventMap = {};

  _enableTrellis = true;
  _enableMorphing = true;
  /** The next chart is to grow out of the present one. */
  _requestMorphing = false;

  readonly _templates = new TemplateSwitch((id) => this._changeTemplate(id));
  private readonly _stopEndingTyping: () => void;
  private readonly _warning: WarningView;
  /** The type with which the user has been told of negative values. */
  private _warnedFor: string | undefined;

  constructor(
    host: JQuery<HTMLElement>,
    options: ViewOptions | undefined,
    libFolderPath: string,
    modelProvider: () => VizModel,
    callbacks: ChartCallbacks,
  ) {
    super(host, options);
    this._div = this._dom$;
    this._options = { ...options } as ChartOptions & ViewOptions;
    this._libFolderPath = libFolderPath;
    this._chartModelProvider = modelProvider;
    this._helper = callbacks;
    this._layers = new ViewLayers(this._div);
    this._warning = new WarningView(this._layers.holder$);
    this._stopEndingTyping = endTypingElsewhere(this._div[0]);
  }

  /** Makes the chart of `_options`, and ends with `_postVizProcess`. */
  abstract _createChartInstance(): void;

  abstract buildFeedings(
    type: string,
    data: ChartData | null | undefined,
    feeds: Feeding,
  ): ChartFeeding | null;

  // the chart

  create(options?: ChartOptions): void {
    Analyzer.profile('VizControls:chart_control_chartView-create', () => {
      if (!options) {
        return;
      }
      this._options = options;
      this._requestMorphing = true;
      this._templates.drawWith(options.data, () => this._createChartInstance());
      this._raise(ChartEvent.CHANGED_SELECTED_DATA);
    });
  }

  /** Takes over what the record has. */
  update(changes?: ChartChanges | null, keepsMorphing?: boolean): this | undefined {
    return Analyzer.profile('VizControls:chart_control_chartView-update', () =>
      changes ? this._update(changes, keepsMorphing) : undefined,
    );
  }

  data(): ChartData | null | undefined;
  data(dataset: ChartData): this;
  data(...given: [] | [ChartData]) {
    if (given.length === 0) {
      return this._chart ? this._chart.data() : this._options.data;
    }
    this._options.data = given[0];
    const chart = this._requireDescribedChart();
    if (!this._replaceEmptyData(this._options)) {
      this._updateDescription();
    }
    chart.data(this._options.data);
    return this;
  }

  feeding(): ChartFeeding | null | undefined;
  feeding(feeding: ChartFeeding, keepsMorphing?: boolean): this;
  feeding(...given: [] | [ChartFeeding, boolean?]) {
    this._prepareMorphing(given);
    return this._drive('VIZ_CHART_UPDATE_FEEDING_FAILED', (chart) => {
      if (given.length === 0) {
        return chart.feeding();
      }
      chart.feeding(given[0]);
      return this;
    });
  }

  css(): string | null | undefined;
  css(text: string, keepsMorphing?: boolean): this;
  css(...given: [] | [string, boolean?]) {
    if (given.length === 0) {
      return this._chart ? this._chart.css() : this._options.css;
    }
    this._prepareMorphing(given);
    this._updateCssCacheByNewCss(given[0]);
    this._options.css = given[0];
    return this._drive('VIZ_CHART_UPDATE_CSS_FAILED', (chart) => {
      chart.css(given[0]);
      return this;
    });
  }

  properties(): PropertyTree | undefined;
  properties(tree: PropertyTree, keepsMorphing?: boolean): this;
  properties(...given: [] | [PropertyTree, boolean?]) {
    if (given.length === 0) {
      return this._chart ? this._chart.properties() : this._options.properties;
    }
    this._prepareMorphing(given);
    [this._options.properties] = given;
    return this._drive('VIZ_CHART_UPDATE_PROPERTIES_FAILED', (chart) => {
      chart.properties(this._propertiesForEngine(given[0]));
      return this;
    });
  }

  /** For a selector and a property it reads, with a value it writes. */
  cssProperty(...given: [selector: string, property: string, value?: string] | []): unknown {
    const [selector, property, value] = given;
    if (!this._chart || given.length < 2) {
      return this;
    }
    if (given.length === 2) {
      return this._chart.cssProperty(selector!, property!);
    }
    this._cssCache.set(selector!, property!, value!);
    return this._chart.cssProperty(selector!, property!, value);
  }

  selection(options?: SelectionOptions): DataPoint[] | null;
  selection(points: readonly DataPoint[], options?: object): this;
  selection(...given: SelectionArguments): this | DataPoint[] | null;
  selection(...given: SelectionArguments) {
    const { type } = this._options;
    const isSetting = given.length > 1 || Array.isArray(given[0]);

    if (!this._chart) {
      return isSetting ? this._fail('VIZ_CHART_SELECTION_FAILED') : null;
    }
    if (type === 'viz/tree' || ChartTypeUtil.isTable(type)) {
      return null;
    }
    if (!isSetting) {
      return this._chart.selection(...given);
    }
    return Analyzer.profile('VizControls:chart_control_chartView_selection-set', () => {
      this._chart!.selection(...given);
      return this;
    });
  }

  /** Both engines describe their charts themselves, so what a caller gives has no effect, and the log says so. */
  description(...given: [] | [unknown]): this | ReturnType<EngineChart['description']> {
    if (given.length === 0) {
      return this._chart?.description() ?? null;
    }
    return this._drive('VIZ_CHART_DESCRIPTION_FAILED', () => {
      Logger.warn('The description of a chart can only be read.');
      return this;
    });
  }

  action(...given: [name: string, argument?: unknown] | []): unknown {
    return given.length === 0
      ? undefined
      : this._drive('VIZ_CHART_TRIGGER_ACTION_FAILED', (chart) => chart.action(...given));
  }

  /** The saved chart has the properties that were set here, and all style rules that came since. */
  exportViz(options?: object): Saved {
    return this._drive('VIZ_CHART_SERIALIZE_FAILED', (chart) => {
      const saved = chart.toJSON(options);
      this._updateCssOfOptions();
      return { ...saved, properties: this._options.properties, css: this._options.css };
    });
  }

  /** The chart is as large as the view, whatever size it was saved with. */
  loadViz({ size: _, ...saved }: ChartOptions & { size?: unknown }): void {
    this._cssCache = new CssCache();
    this._updateCssCacheByNewCss(saved.css);
    this.create(saved);
  }

  // events of the engine's chart

  on(name: string, handler: EngineListener): this {
    this._onEventMap[name] = handler;
    this._listen('VIZ_CHART_ADD_EVENT_FAILED', (chart) => chart.on(name, handler));
    return this;
  }

  off(name: string): this {
    delete this._onEventMap[name];
    this._listen('VIZ_CHART_REMOVE_EVENT_FAILED', (chart) => chart.off(name));
    return this;
  }

  /** All views of a control share its map, so that listeners outlive them. */
  onEventMap(map: EventMap): this {
    this._onEventMap = map;
    return this;
  }

  // properties and styles, as the controls around the chart ask for them

  /** Styles that nobody has set are as the chart has drawn them. */
  queryProperties({ css }: PropertyRequest = {}): PropertyTree | null | undefined {
    if (!css) {
      return this.properties();
    }
    const [selectors, names] = [[css.selector].flat(), css.properties ?? []];
    const drawn = names
      .map((name) => [name, this._chart?.cssProperty(selectors[0], name)])
      .filter(([, value]) => Utils.isExist(value));
    const styles = { ...Object.fromEntries(drawn), ...this._cssCache.find(selectors, names) };
    return Object.keys(styles).length > 0 ? styles : null;
  }

  updateProperties(change?: PropertyChange | null): void {
    if (change?.css?.selector) {
      const { selector, value = '' } = change.css;
      this._helper.vizCss(CssCache.rulesFor([selector].flat(), value));
    } else if (change && Object.hasOwn(change, 'properties')) {
      this._helper.vizProperties(change.properties!);
    }
  }

  getTitleByFeeding(): string {
    return titleOfFeeds.create(this._chartModelProvider().feedingItems());
  }

  // what the chart control relies on

  hasChartInstance(): boolean {
    return this._hasChartInstance;
  }

  /** False has each change make a new chart. */
  supportUpdate(_type: string): boolean {
    return true;
  }

  /** The properties that a chart of the type understands. */
  getValidProperties(properties: PropertyTree, type: string): PropertyTree {
    const defaults = VizUtils._getDefaultProperties(type);
    const valid = Utils.clone(properties);
    VizUtils._deleteInvalidProperty(valid, defaults);
    return valid;
  }

  resetProperties(properties: PropertyTree, _newType: string): PropertyTree {
    return properties;
  }

  modelChanged(_model: VizModel, _flags: ChangeFlags): void {}

  feedingZone(): Zone[] {
    return this._chart?.feedingZone() ?? [];
  }

  getZoneName(_point?: { x: number; y: number } | null): string | null {
    return null;
  }

  getTitleZone(): Area {
    return [];
  }

  /** Opens the settings of the value axis that the zone names. */
  setAxisScale(_zone?: AxisZone): void {}

  enableTrellis(isEnabled: boolean): void {
    this._enableTrellis = isEnabled;
  }

  enableMorphing(isEnabled?: boolean): boolean {
    this._enableMorphing = isEnabled ?? this._enableMorphing;
    return this._enableMorphing;
  }

  enablePropertyZone(...given: [] | [unknown]): boolean | this {
    return given.length === 0 ? false : this;
  }

  showLoadingIcon(): void {
    this._layers.loadingIcon$.css({ ...this._size }).show();
  }

  hideLoadingIcon(): void {
    this._layers.loadingIcon$.hide();
  }

  /** The view's own part of a saved chart. */
  save(): unknown {
    return undefined;
  }

  load(_state?: unknown): void {}

  /** Whether the engine draws the data as it is fed. */
  acceptsData(_options: ChartOptions): boolean {
    return true;
  }

  /** The data as the view takes it. */
  copyData(_type: string | null, data: ChartData): ChartData {
    return data;
  }

  FeedsToJSON(feeds: Feeding): unknown {
    return FeedItem.toJSON(feeds);
  }

  FeedsFromJSON(json?: FeedItemJSON[] | FeedItemJSON[][] | null): Feeding | undefined {
    return FeedItem.fromJSON(json as FeedItemJSON[]);
  }

  // size

  override size(): ViewSize;
  override size(size: Size): this;
  override size(size?: Size) {
    if (!size) {
      return { ...this._size };
    }
    this._size = { width: size.width ?? 0, height: size.height ?? 0 };
    this._updateChartSize(true);
    this._layers.placeDescription(this._size);
    this._layers.loadingIcon$.css({ ...this._size });
    return this;
  }

  _updateChartSize(withEngine: boolean): NeededSize {
    const needed = this._getMinSize();
    if (withEngine) {
      this._chart?.size({ width: needed.width, height: needed.height });
    }
    this._layers.resize(this._size, needed);
    return needed;
  }

  /** What the chart needs. A view that is smaller scrolls. */
  _getMinSize(): NeededSize {
    return { ...this._size };
  }

  override destroy(): void {
    this._stopEndingTyping();
    this._templates.destroy();
    this.removeAllEventListeners();
    this._onEventMap = {};
    this._warning.hide();
    this._destroyChartInstance();
    this._div.empty();
  }

  // building blocks of the concrete views

  _createEngineChart(options: ChartOptions): EngineChart {
    const properties = this._propertiesForEngine(options.properties);
    return createEngineChart({ ...options, properties }, this._layers.chart$[0]);
  }

  _propertiesForEngine(properties: PropertyTree = {}): PropertyTree {
    return properties;
  }

  _postVizProcess(_options: ChartOptions): void {
    this._bindExternalEventListener();
    this._hasChartInstance = true;
  }

  /** Gives a new chart the listeners that have waited for it. */
  _bindExternalEventListener(): void {
    for (const [name, handler] of Object.entries(this._onEventMap)) {
      this._chart!.on(name, handler);
    }
  }

  _destroyChartInstance(): void {
    const chart = this._chart;
    if (chart) {
      for (const name of Object.keys(this._onEventMap)) {
        chart.off(name);
      }
      Analyzer.profile('VizControls:destroy_zarn_chart_instance', () => chart.destroy());
      this._chart = null;
      this._hasChartInstance = false;
    }
  }

  /** Without an argument the text says what the chart lacks, if anything. */
  _updateDescription(...given: [] | [string | null]): void {
    this._layers.describe(given.length > 0 ? given[0] : this._missingText(), this._size);
  }

  _updateDescriptionByOptions(options: ChartOptions): void {
    if (!this._replaceEmptyData(options)) {
      this._updateDescription();
      this._updateChartSize(false);
    }
  }

  /** Whether the chart shows data of its own, and no placeholders. */
  get _isFeedsValid(): boolean {
    return this._templates.hasRealData;
  }

  _updateCssCacheByNewCss(css: string | null | undefined): void {
    this._cssCache.addText(css);
  }

  /** Rewrites the rules that the chart has been given, before it is made anew with them. */
  changeStyles(change: (css: string) => string): void {
    const css = change(this._cssCache.toString());
    this._cssCache = new CssCache();
    this._updateCssCacheByNewCss(css);
  }

  _updateCssOfOptions(): void {
    this._options.css = (this._options.css ?? '') + this._cssCache.toString();
  }

  _raise(type: string, data?: unknown): void {
    this._dispatchEvent(new ChartEvent(type, this, data));
  }

  /** Does the work with the chart. What goes wrong is thrown as a text that begins with that of the key. */
  _drive<Result>(key: string, work: (chart: EngineChart) => Result): Result {
    if (!this._chart) {
      return this._fail(key);
    }
    try {
      return work(this._chart);
    } catch (error) {
      return this._fail(key, error);
    }
  }

  _fail(key: string, ...error: [] | [unknown]): never {
    throw failure(key, ...error);
  }

  private _update(changes: ChartChanges, keepsMorphing?: boolean): this {
    this._requestMorphing ||= !keepsMorphing;
    this._updateCssCacheByNewCss(changes.css);
    for (const [name, value] of Object.entries(changes)) {
      Object.assign(this._options, value && { [name]: value });
    }
    const chart = this._requireDescribedChart();

    try {
      this._warnOfNegativeValues(changes, chart.description()?.type);
      this._updateDescription();
      const present = { ...this._options };
      const isEmpty = this._replaceEmptyData(present);
      const shown: ChartChanges = {
        ...changes,
        ...(isEmpty && { data: present.data, feeding: null }),
      };
      this._updateChartSize(true);
      if (shown.properties) {
        shown.properties = this._propertiesForEngine(shown.properties);
      }
      chart.update(shown);
    } catch (error) {
      this._failWithDescription(error);
    }
    return this;
  }

  /** Once, until the data is without them or the type is another: each refresh may bring some. */
  private _warnOfNegativeValues({ data, properties }: ChartChanges, type?: string): void {
    if (!data || !type || properties?.plotArea?.showNegativeValues === true) {
      return;
    }
    const warnedFor = VizUtils.hasNegativeMeasureValue(data, type) ? type : undefined;
    if (warnedFor && warnedFor !== this._warnedFor) {
      this._warning.show();
    }
    this._warnedFor = warnedFor;
  }

  /** Data that has nothing for the type gives way to placeholders, which do not show. */
  private _replaceEmptyData(options: ChartOptions): boolean {
    const isEmpty =
      ChartTypeUtil.isEmptyData(options.type, options.data) || VizUtils.hasNoMembers(options.data);

    if (isEmpty && this._chart) {
      this._raise(ChartEvent.CHART_CHANGING);
      this._raise(ChartEvent.CHANGED_SELECTED_DATA);
      this._requestMorphing = false;
    }
    if (isEmpty) {
      this._updateDescription(LangManager.get('VIZ_CHART_NO_DATA_MATCHES_YOUR_FILTER'));
      options.data = IncompleteGhost.getDataset(options.type);
    }
    this._layers.chart$.css('opacity', isEmpty ? '0' : '');
    return isEmpty;
  }

  private _missingText(): string | null {
    if (!this._enableTrellis && ChartTypeUtil.isMultipleChart(this._options.type)) {
      return LangManager.get('VIZ_CHART_TRELLIS_DISABLED_WARN');
    }
    if (!this._isFeedsValid) {
      return describeFeeding(this._options, this._chartModelProvider().feedingItems());
    }
    return VizUtils.hasNoRows(this._options.data)
      ? LangManager.get('VIZ_CHART_NO_DATA_MATCHES_YOUR_FILTER')
      : null;
  }

  private _prepareMorphing(given: readonly unknown[]): void {
    this._requestMorphing ||= given.length > 0 && !given[1];
  }

  private _requireDescribedChart(): EngineChart {
    return this._chart ?? this._failWithDescription();
  }

  private _failWithDescription(...error: [] | [unknown]): never {
    const text = failure('VIZ_CHART_UPDATE_CHART_FAILED', ...error);
    this._updateDescription(text);
    throw text;
  }

  private _listen(key: string, work: (chart: EngineChart) => unknown): void {
    if (this._chart) {
      this._drive(key, work);
    }
  }

  /** The user has chosen another template for all charts. */
  private _changeTemplate(id: string): void {
    if (this._templates.templateFor(this._options.data) === id) {
      this._requestMorphing = true;
      this._createChartInstance();
      this._raise(ChartEvent.CHANGED_SELECTED_DATA);
    }
  }
}
export default View;
