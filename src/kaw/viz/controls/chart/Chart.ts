/*
 * Takes whole charts, single changes and saved charts, and passes them to helpers: a pre-handler
 * prepares the options, the content applies them, and the views hold what draws the present type.
 * Changes of the definition arrive through the shared model and go to the follower, while
 * questions from other controls arrive as events of the same model and go to the proxy handler.
 * Until a view exists, plain readers answer null or undefined, whereas operations that can't do
 * without one go through requireCreated(). Changes in several steps are bracketed by _inUpdate().
 */
import Analyzer from '../../classic/base/utils/log/Analyzer.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type {
  ChartData,
  ChartFeeding,
  DataPoint,
  SelectionArguments,
  SelectionOptions,
} from '../common/chartContents.ts';
import GlobalConfig from '../common/config/GlobalConfig.ts';
import type Event from '../common/events/Event.ts';
import type AnalysisObject from '../common/feeds/AnalysisObject.ts';
import type FeedItem from '../common/feeds/FeedItem.ts';
import type { Saved, UIConfig } from '../common/records.ts';
import className from '../common/utils/className.ts';
import IncompleteGhost from '../common/utils/IncompleteGhost.ts';
import Utils from '../common/utils/Utils.ts';
import VizControlBase from '../common/VizControlBase.ts';
import type { ChartRequest } from '../runtime/chartRequests.ts';
import RuntimeManager from '../runtime/RuntimeManager.ts';
import type { ChangeFlags, ExplicitOptions } from '../runtime/types.ts';
import type VizModel from '../runtime/VizModel.ts';
import VizProxy from '../runtime/VizProxy.ts';
import ChartContent, { type VizOptions } from './ChartContent.ts';
import ChartPreHandler from './ChartPreHandler.ts';
import ChartViews from './ChartViews.ts';
import DefinitionEvents from './DefinitionEvents.ts';
import DefinitionFollower from './DefinitionFollower.ts';
import defaultProperties from './defaultProperties.ts';
import dropFeeding from './dropFeeding.ts';
import savedCharts from './savedCharts.ts';
import VizProxyHandler from './VizProxyHandler.ts';
import InfoChartView from './views/InfoChartView.ts';
import type { Zone } from './views/PropertyZone.ts';
import type { EngineListener, PropertyRequest } from './views/types.ts';
import type { View } from './views/View.ts';
import type ChartPart from './zones/ChartPart.ts';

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

  private readonly _preHandler: ChartPreHandler;
  /**
   * Created before the constructor has set _views, _content and _follower, so neither this handler
   * nor the next one may reach for those while being built.
   */
  private readonly _proxyHandler = new VizProxyHandler(this);
  private readonly _definition = new DefinitionEvents(this);
  private readonly _views: ChartViews;
  private readonly _content: ChartContent;
  private readonly _follower: DefinitionFollower;

  private _titleMode: string = Chart.VIZ_TITLE_MODE.auto;

  constructor(element: HTMLElement | JQuery<HTMLElement>, uiConfig?: UIConfig | null) {
    super(
      element,
      uiConfig ?? GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_CHART),
    );
    const config = this._uiConfig;
    const model = this._vizModel();

    // Written into the settings themselves, over any path that was given.
    config.libFolderPath = `${GlobalConfig.defaultAssetsRoot()}/common/libs`;
    this._preHandler = new ChartPreHandler({ useInfoChart: config.useInfoChart });
    // The order matters: the content needs the views, and the follower needs both.
    this._views = new ChartViews(this);
    this._content = new ChartContent(this, this._views);
    this._follower = new DefinitionFollower(this, this._views, this._content, this._definition);
    // The registration and the listener outlive the constructor, so destroy() has to undo both,
    // with the same uid and the same three listener arguments.
    RuntimeManager.getRuntime().registerModel(this._uid, model);
    model.addEventListener(VizProxy.EVENT, this._answer, this);
  }

  override destroy(): void {
    this._vizModel().removeEventListener(VizProxy.EVENT, this._answer, this);
    this._views.destroy();
    RuntimeManager.getRuntime().removeModelRef(this._uid);
    // Comes last, as the steps above still use the model and the uid of the base class.
    super.destroy();
  }

  chartModel(): VizModel {
    return this._vizModel();
  }

  /** What draws the present type. */
  view(): View | null {
    return this._views.present;
  }

  // from scratch, or several things at once

  createViz(given?: VizOptions): void {
    if (!given) {
      return;
    }
    Analyzer.profile('VizControls:chart_control_api_createViz', () => {
      // The prepared options are used from here on, not those given.
      const options: VizOptions = this._preHandler.preCreateViz(given);
      this._inUpdate(() => {
        this._content.begin(options);
      });
    });
  }

  vizUpdate(given?: VizOptions): this {
    if (given) {
      Analyzer.profile('VizControls:chart_control_api_vizUpdate', () => {
        // The present type and feeds are read before the update begins, so the pre-handler sees
        // the chart as it was.
        const options: VizOptions = this._preHandler.preVizUpdate(given, {
          type: this.vizType(),
          feeds: this.feeds(),
        });
        this._inUpdate(() => this._content.change(options));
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
  /**
   * A value that is no string is ignored, and the chart is still returned for chaining. Otherwise
   * the type is set in the model, and the chart follows from there.
   */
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

  vizData(): ChartData | null;
  vizData(data: ChartData): this;
  vizData(...given: [] | [ChartData]) {
    if (given.length === 0) {
      return this._view?.data() ?? null;
    }
    const [data] = given;
    Analyzer.profile('VizControls:chart_control_api_vizData_set', () =>
      this._content.changeData(data),
    );
    return this;
  }

  vizCss(): string | null | undefined;
  vizCss(css: string): this;
  vizCss(...given: [] | [string]) {
    if (given.length === 0) {
      return this._view?.css();
    }
    Analyzer.profile('VizControls:chart_control_api_vizCss_set', () => {
      const content = this._content;
      // The CSS is stored before a view is required. Afterwards it is replaced by what the view
      // reports, which may differ from the text given.
      [content.css] = given;
      const view = content.requireCreated('VIZ_CHART_UPDATE_CSS_FAILED');
      view.css(given[0]);
      content.css = view.css();
      this._definition.tell({ vizCssChanged: true });
    });
    return this;
  }

  vizCssProperty(...given: Parameters<View['cssProperty']>): unknown {
    return this._view?.cssProperty(...given);
  }

  vizProperties(): PropertyTree | undefined;
  vizProperties(properties: PropertyTree): this;
  vizProperties(...given: [] | [PropertyTree]) {
    if (given.length === 0) {
      return this._view?.properties();
    }
    const [properties] = given;
    Analyzer.profile('VizControls:chart_control_api_vizProperties_set', () => {
      // The content changes while the events are on hold; then one call tells of it.
      this._definition.hold(() => this._content.changeProperties(properties));
      // For { title: { text: 'Sales' } } both flags are true; for { legend: {} } the title's flag
      // is false. The key alone counts, whatever its value.
      this._definition.tell({
        vizPropertiesChanged: true,
        vizTitleChanged: Object.hasOwn(properties, 'title'),
      });
    });
    return this;
  }

  queryProperties(query?: PropertyRequest): PropertyTree | null | undefined {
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
      // A single space stands for the empty title. Setting "Sales" on placeholders thus writes "
      // ", and setting it again finds " " there already and does nothing. The wanted text is not
      // remembered here.
      const text = this.isFakeChart() ? ' ' : given[0];
      if (title?.text !== text) {
        // the rest of the title is as the type has it, such as hidden, and must not stay for the next one
        this.vizProperties({ title: { text } });
      }
    });
    return this;
  }

  /** In mode "auto" the title follows the feeds. */
  vizTitleMode(): string;
  vizTitleMode(mode: string): this;
  /**
   * Any string is accepted, and the title itself is not touched. The mode is saved with the chart.
   */
  vizTitleMode(...given: [] | [string]) {
    if (given.length === 0) {
      return this._titleMode;
    }
    [this._titleMode] = given;
    return this;
  }

  isFakeChart(): boolean {
    return this._content.isFake;
  }

  // what the user does with the drawn chart

  vizAction(...given: [] | [name: string, parameters?: unknown]): unknown {
    return given.length === 0
      ? undefined
      : this._content.requireCreated('VIZ_CHART_TRIGGER_ACTION_FAILED').action(...given);
  }

  vizSelection(options?: SelectionOptions): DataPoint[] | null;
  vizSelection(points: readonly DataPoint[], options?: object): View | null;
  /**
   * With points given, the answer is the view or null, not the chart, so calls can't be chained as
   * with the other setters.
   */
  vizSelection(...given: SelectionArguments): View | DataPoint[] | null {
    return this._view?.selection(...given) ?? null;
  }

  vizFeedingZone(): Zone[] {
    // Stands outside the try, so that an error about a missing view reaches the caller, while a
    // view that fails to tell its zones gives an empty list.
    const view = this._content.requireCreated('VIZ_CHART_FEEDINGZONE_FAILED');
    try {
      return view.feedingZone();
    } catch {
      return [];
    }
  }

  /** Listens to each chart that the engine draws here. */
  vizOn(name: string, handler: EngineListener): this {
    // The table outlives the present view and holds one handler for a name: a second one replaces
    // the first there.
    this._views.listeners[name] = handler;
    this._view?.on(name, handler);
    return this;
  }

  vizOff(name: string): this {
    delete this._views.listeners[name];
    this._view?.off(name);
    return this;
  }

  getZoneName(point?: { x: number; y: number } | null): string | null {
    return this._view?.getZoneName(point) ?? null;
  }

  selectedPropertyZone(): ChartPart[] {
    return this._proxyHandler.getPropertyZones();
  }

  showLoadingIcon(): void {
    this._view?.showLoadingIcon();
  }

  /**
   * Without a view the chart itself is the answer, even when reading, so callers have to check for
   * a boolean. With a view, enableMorphing() reads, while enableMorphing(undefined) counts as
   * false and switches it off.
   */
  enableMorphing(...given: [] | [unknown]): boolean | this {
    if (!this._view) {
      return this;
    }
    return given.length === 0
      ? this._view.enableMorphing()
      : this._view.enableMorphing(Boolean(given[0]));
  }

  enablePropertyZone(...given: [] | [unknown]): boolean | View | this {
    if (!this._view) {
      return this;
    }
    return given.length === 0
      ? this._view.enablePropertyZone()
      : this._view.enablePropertyZone(Boolean(given[0]));
  }

  override _validateSize(): void {
    this._views.resize();
  }

  // feeds

  /** The feeding that the engine has. */
  feeding(): ChartFeeding | null | undefined {
    return this._view?.feeding();
  }

  /** A list of feed items is fed; anything else reads the feeds as the controls show them. */
  feeds(options?: ExplicitOptions): FeedItem[];
  feeds(feeds: FeedItem[]): this;
  /**
   * An array that fails the check for feed items is ignored without an error.
   */
  feeds(given?: ExplicitOptions | FeedItem[]) {
    if (!Array.isArray(given)) {
      return this._vizModel().explicitFeedingItems(given);
    }
    if (Utils.isArrayOfFeedItem(given)) {
      this._inUpdate(() => {
        // The list is copied, so a later change to the caller's array does not reach the model.
        this._vizModel().feedingItems([...given], this._views.isTrellisEnabled);
        this._content.refresh();
      });
    }
    return this;
  }

  /** Finds places for the objects, beside the present ones if those are kept. Answers all feeds. */
  feedAnalysisObjects(objects: AnalysisObject[], keeps?: boolean): FeedItem[] {
    return this._inUpdate(() => {
      // Only a literal true keeps the present feeds; leaving the argument out counts as false. The
      // result replaces all feeds in the model, so it has to include those that are kept.
      const feeds = dropFeeding.feed(this.vizType() ?? '', this.feeds(), objects, keeps === true);
      this._vizModel().feedingItems(feeds);
      return feeds;
    });
  }

  // saved charts

  save(options?: object): Saved {
    return Analyzer.profile('VizControls:chart_control_api_save', () => {
      const view = this._view;
      return {
        vizInstance: this.exportViz(options),
        feedingItems: view?.FeedsToJSON(this.feeds()),
        type: this.vizType(),
        vizTitleMode: this._titleMode,
        vizView: view?.save(),
        axis: this._content.axes.save(),
      };
    });
  }

  exportViz(options?: object): Saved | undefined {
    return this._view?.exportViz(options);
  }

  load(given: Saved): void {
    Analyzer.profile('VizControls:chart_control_api_load', () => {
      const saved = this._preHandler.preLoadChart(given);
      this._inUpdate(() => {
        // A saved chart without a title mode leaves the present one in force.
        this._titleMode = saved.vizTitleMode ?? this._titleMode;
        this._follower.load(() => {
          // The view for the saved type has to be there first, because it turns the saved feeds
          // back into feed items. Type and feeds then enter the model together.
          this._content.showView(saved.type);
          const feedingItems = this._view!.FeedsFromJSON(saved.feedingItems);
          this._vizModel().load({ type: saved.type, feedingItems });
        });
        if (saved.vizInstance) {
          // The state of the view is restored before the chart is drawn into it.
          this._views.load(saved.vizView);
          this.loadViz(saved.vizInstance);
        }
        // Has to follow loadViz(), which clears the axis settings and would wipe out what is
        // restored here.
        if (saved.axis) {
          this._content.axes.restore(saved.axis);
        }
      });
    });
  }

  /** Draws a chart as the engine has saved it. */
  loadViz(...given: [saved: Saved] | []): void {
    if (given.length !== 1) {
      return;
    }
    const saved = savedCharts.read(given[0]);
    const content = this._content;
    if (saved.type !== this.vizType()) {
      // The model learns of the type before the content is loaded, so that the check below meets
      // the view for the saved type.
      this._follower.load(() => this._vizModel().vizModelChanged({ type: saved.type }));
    }
    if (this._view instanceof InfoChartView && this._uiConfig.forceLeanLayout === true) {
      saved.properties = Utils.updateJSON(saved.properties, savedCharts.LEAN_LAYOUT);
    }
    // What the previous chart left in properties and axes is dropped before the saved content is
    // taken in, or the two would mix.
    content.properties = {};
    content.axes.clear();
    content.take(saved);
    content.load(saved);
  }

  // the definition has changed

  override _onVizModelChanged({ data: flags }: Event<ChangeFlags>): void {
    this._follower.follow(flags);
  }

  private get _view(): View | null {
    return this._views.present;
  }

  /**
   * The finally closes the bracket even if the work throws, and the error still reaches the
   * caller. An update left open would never be matched by its end. The result of the work is
   * handed through.
   */
  _inUpdate<Result>(work: () => Result): Result {
    this._beginUpdateProperty();
    try {
      return work();
    } finally {
      this._endUpdateProperty();
    }
  }

  /**
   * The request comes as an event of the model, so whoever asks needs no reference to the chart.
   */
  private _answer({ data }: Event<ChartRequest>): void {
    this._proxyHandler.response(data);
  }
}
export default Chart;
