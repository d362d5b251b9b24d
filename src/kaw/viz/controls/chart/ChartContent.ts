import Log from '../../../base/Log.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type { ChartData } from '../common/chartContents.ts';
import DatasetType from '../common/constants/DatasetType.ts';
import type FeedItem from '../common/feeds/FeedItem.ts';
import FeedUtils from '../common/feeds/FeedUtils.ts';
import type { Saved } from '../common/records.ts';
import ChartTypeUtil from '../common/utils/ChartTypeUtil.ts';
import IncompleteGhost from '../common/utils/IncompleteGhost.ts';
import Utils from '../common/utils/Utils.ts';
import VizUtils from '../common/utils/VizUtils.ts';
import RuntimeManager from '../runtime/RuntimeManager.ts';
import AxisCaches from './AxisCaches.ts';
import type { Chart } from './Chart.ts';
import type ChartViews from './ChartViews.ts';
import defaultProperties from './defaultProperties.ts';
import moveAxisStyles from './moveAxisStyles.ts';
import ChartEvent from './views/ChartEvent.ts';
import type { ChartOptions } from './views/parts/createEngineChart.ts';
import failure from './views/parts/failure.ts';
import type { View } from './views/View.ts';

/** What a host gives a chart to start with, or to go on with. */
export interface VizOptions {
  type?: string;
  /** Null asks for placeholders. */
  data?: ChartData | null;
  properties?: PropertyTree | null;
  css?: string | null;
  feeds?: FeedItem[] | { value: FeedItem[] } | null;
}

/** What a chart is drawn from besides its definition: data, properties and styles. Has the view draw it. */
export class ChartContent {
  /** As the host has given it. What does not fit the feeds gives way to placeholders when it is drawn. */
  data: ChartData | null | undefined;
  /** The chart shows placeholders. */
  isFake = false;
  css: string | null | undefined;
  properties: PropertyTree = {};
  readonly axes = new AxisCaches();
  /** The host has said what to draw. */
  isCreated = false;

  private readonly _chart: Chart;
  private readonly _views: ChartViews;
  /** The type whose axes the styles name. */
  private _styledType: string | null = null;
  /** The type of which the engine has drawn a chart. */
  private _engineType: string | null = null;

  constructor(chart: Chart, views: ChartViews) {
    this._chart = chart;
    this._views = views;
  }

  /** Forgets the chart that there was. */
  begin(options: VizOptions): void {
    const model = this._chart._vizModel();
    this._engineType = null;
    this.data = undefined;
    this.css = null;
    this.properties = {};
    this.axes.clear();
    model.type(null);
    if (options.type) {
      this.showView(options.type);
    }
    this._views.load();
    const type = this.take(options);
    this.isCreated = true;
    model.vizModelChanged({ type, feedingItems: feedsOf(options) });
  }

  change(options: VizOptions): void {
    const model = this._chart._vizModel();
    const present = model.type();
    if (options.type) {
      this.showView(options.type);
    }
    const type = this.take(options) ?? present;
    const isCleared = options.data === null && !!type && !ChartTypeUtil.isGeo(type);
    if (isCleared) {
      this.data = IncompleteGhost.getDataset(type);
    }
    const feedingItems = feedsOf(options);

    if (type !== present) {
      model.vizModelChanged({ type, ...(feedingItems && { feedingItems }) });
      return;
    }
    if (feedingItems) {
      model.vizModelChanged({ feedingItems });
    }
    this.refresh(isCleared || !this._views.present?.supportUpdate(type ?? ''));
  }

  changeProperties(properties: PropertyTree): void {
    const present = this._chart.vizType();
    const type = this.take({ properties });

    if (type && type !== present) {
      this._chart._inUpdate(() => this._chart._vizModel().type(type));
    }
    const view = this.requireCreated('VIZ_CHART_UPDATE_PROPERTIES_FAILED');
    if (type !== present && this.mustRecreate()) {
      this.recreate();
    } else if (type === present && view.hasChartInstance()) {
      view.properties(this._propertiesFor(present ?? '', this.properties));
    }
  }

  /** Sees to the view that draws the type. Another one takes other data. */
  showView(type: string | null): void {
    if (this._views.show(type)) {
      this.data =
        type && ChartTypeUtil.isTable(type) ? IncompleteGhost.getDataset(type) : undefined;
      const { VIZ_VIEW_CHANGED } = ChartEvent;
      this._chart._dispatchEvent(new ChartEvent(VIZ_VIEW_CHANGED, this._chart, { type }));
    }
  }

  /** Keeps what the options have, and answers the type that they lead to. */
  take(options: VizOptions): string | null {
    let type = options.type ?? this._chart.vizType();
    if ('css' in options) {
      this.css = options.css;
      this._styledType = type;
    }
    if (options.properties) {
      const properties = Utils.clone(options.properties);
      type = type && ChartTypeUtil.updateType(type, properties);
      this.axes.update(type, properties);
      if (typeof properties.title?.text === 'string' && properties.title.text !== ' ') {
        properties.title.text = properties.title.text.trim();
      }
      this.properties = Utils.updateJSON(this.properties, properties);
    }
    if (options.data) {
      this.showView(type);
      this.data = this._views.present!.copyData(type, options.data);
    }
    return type;
  }

  /** Each axis takes its look along to the place that it has in the type. */
  moveAxes(type: string | null): void {
    const from = this._styledType;
    const move = (css: string) => moveAxisStyles(css, from, type);

    this.axes.applyTo(this.properties, type);
    if (type && type !== from) {
      this._styledType = type;
      this.css = this.css && move(this.css);
      this._views.present?.changeStyles(move);
    }
  }

  /** The same chart with other data. */
  changeData(data: ChartData): void {
    const view = this.requireCreated('VIZ_CHART_UPDATE_DATA_FAILED');
    this.data = view.copyData(this._chart.vizType(), data);
    // placeholders have a template of their own
    if (this.mustRecreate() || VizUtils.hasFakeData(data) !== this.isFake) {
      this.recreate();
    } else {
      view.data(this.data);
    }
  }

  mustRecreate(): boolean {
    const type = this._chart.vizType();
    return (
      ChartTypeUtil.isTable(type) ||
      type !== this._engineType ||
      !this._views.present?.hasChartInstance()
    );
  }

  /** Draws the present state, in a new chart of the engine where the old one cannot show it. */
  refresh(isForced?: boolean): void {
    if (isForced || this.mustRecreate()) {
      this.recreate();
      return;
    }
    const wasFake = this.isFake;
    const { type: _, ...changes } = this._optionsFor(this.properties);
    if (this.isFake === wasFake) {
      this._views.present!.update(changes);
    } else {
      this.recreate();
    }
  }

  recreate(): void {
    const [type, view] = [this._chart.vizType(), this._views.present];
    if (!this.isCreated || !type || !view) {
      return;
    }
    try {
      const defaults = defaultProperties(this._chart._uiConfig, type);
      const options = this._optionsFor(Utils.updateJSON(defaults, this.properties));
      this._engineType = type;
      if (!ChartTypeUtil.isGeo(type)) {
        view.hideLoadingIcon();
      }
      view.create(options);
    } catch (error) {
      this._report(error);
    }
  }

  /** Has the view draw a saved chart, which is complete but for the feeding. */
  load(saved: Saved): void {
    const { type } = saved;
    const view = this._views.present!;
    const properties = Utils.updateJSON(
      defaultProperties(this._chart._uiConfig, type),
      saved.properties,
    );

    saved.properties = view.getValidProperties(properties, type);
    this._engineType = type;
    this.isCreated = true;
    this._completeData(saved as ChartOptions);
    view.loadViz(saved as ChartOptions);
  }

  requireCreated(key: string): View {
    if (!this.isCreated || !this._views.present) {
      throw failure(key);
    }
    return this._views.present;
  }

  private _optionsFor(properties: PropertyTree): ChartOptions {
    const type = this._chart.vizType()!;
    const options: ChartOptions = {
      type,
      data: this.data,
      css: this.css,
      properties: this._propertiesFor(type, properties),
    };
    this._completeData(options);
    return options;
  }

  /** What the type knows, and which dimensions of a trellis run along the columns: the engine cannot tell. */
  private _propertiesFor(type: string, properties: PropertyTree): PropertyTree {
    const valid = this._views.present!.getValidProperties(properties, type);
    if (!ChartTypeUtil.isMultipleChart(type)) {
      return valid;
    }
    const feeds = this._chart._vizModel().feedingItems();
    const numberOfDimensionsInColumn = FeedUtils.getNumberOfDimensionsInColumn(feeds);
    return { ...valid, multiLayout: { ...valid.multiLayout, numberOfDimensionsInColumn } };
  }

  /** Adds the feeding, and placeholders where there is too little to show. */
  private _completeData(options: ChartOptions): void {
    const { type } = options;
    const view = this._views.present!;
    const feeds = this._chart.feeds({ withMND: true });
    const isFed =
      ChartTypeUtil.isTable(type) || ChartTypeUtil.isGeo(type) || !FeedUtils.isEmptyFeeds(feeds);
    const feed = (): boolean => {
      options.feeding = isFed ? view.buildFeedings(type, options.data, feeds) : undefined;
      return view.acceptsData(options);
    };

    if (!canShow(options, isFed) || !feed()) {
      options.data = IncompleteGhost.getDataset(type);
      feed();
    }
    this.isFake = VizUtils.hasFakeData(options.data);
  }

  /** The controls around a chart go on without it. */
  private _report(error: unknown): void {
    const { _uid, __className } = this._chart;
    if (RuntimeManager.getRuntime()._modelRefs[_uid] === 1) {
      throw error;
    }
    const text = error instanceof Error ? error.message : String(error);
    Log.error('The chart could not be drawn', text, __className);
    this._views.present?._updateDescription(text);
  }
}
export default ChartContent;

function feedsOf({ feeds }: VizOptions): FeedItem[] | undefined {
  if (feeds === null) {
    return [];
  }
  return Array.isArray(feeds) ? feeds : feeds?.value;
}

/** A cross table can be shown before it is fed, if there is something in it. Only tables take plain data. */
function canShow({ type, data }: ChartOptions, isFed: boolean): boolean {
  const isReal = !!data && !VizUtils.hasFakeData(data);
  if (ChartTypeUtil.isTable(type)) {
    return isReal;
  }
  if (ChartTypeUtil.isGeo(type)) {
    return true;
  }
  const kind = VizUtils.getDatasetType(data);
  return isFed
    ? kind !== DatasetType.RawDataset
    : isReal && kind === DatasetType.CrosstableDataset && !ChartTypeUtil.isEmptyData(type, data);
}
