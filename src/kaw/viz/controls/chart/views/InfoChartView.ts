/*
 * Draws charts with the info engine and keeps what must survive when one chart replaces another.
 * Creating a chart drops the old one, hooks up the selection events and, once the engine reports
 * it initialised, announces the chart area as the first property zone. Requests that name property
 * zones go to the property adapter, the others to the base view. The same adapter holds the custom
 * renderers, which save returns and load replaces.
 */
import type FlatTableDataset from '../../../api/data/FlatTableDataset.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import AnalysisObject from '../../common/feeds/AnalysisObject.ts';
import AnalyticalType from '../../common/feeds/AnalyticalType.ts';
import AutoFeedingUtils from '../../common/feeds/AutoFeedingUtils.ts';
import type FeedItem from '../../common/feeds/FeedItem.ts';
import FeedUtils from '../../common/feeds/FeedUtils.ts';
import type { Saved } from '../../common/records.ts';
import className from '../../common/utils/className.ts';
import InfoChartUtil, { type InfoFeeding } from '../../common/utils/InfoChartUtil.ts';
import VizUtils from '../../common/utils/VizUtils.ts';
import PropertyAdapter from '../adapters/PropertyAdapter.ts';
import type { SavedRendererInfo } from '../adapters/renderer/RendererInfoBase.ts';
import ChartPart from '../zones/ChartPart.ts';
import PropertyZoneAdapter from '../zones/PropertyZoneAdapter.ts';
import ChartEvent from './ChartEvent.ts';
import type { ChartOptions } from './parts/createEngineChart.ts';
import fitsFields from './parts/fitsFields.ts';
import type { PropertyChange, PropertyRequest } from './types.ts';
import View from './View.ts';

type RendererInfos = Record<string, SavedRendererInfo>;

/**
 * Searched in this order, so the entry of the x axis wins if both are there.
 */
const OLD_KEYS = ['xAxis', 'yAxis'].map(
  (axis) => `${axis}.labelRenderer.categoryAxisLabelRenderer`,
);
const NEW_KEY = 'categoryAxis.labelRenderer.categoryAxisLabelRenderer';

/** The view of charts that the info engine draws. */
export class InfoChartView extends View {
  static {
    className(this, 'kaw.viz.controls.chart.views.InfoChartView');
  }

  /** Both adapters outlive the charts of the view. */
  _zoneAdapter: PropertyZoneAdapter | undefined;
  /**
   * Stays undefined until a load or the first request for property zones. Until then properties
   * reach the engine unchanged and save returns undefined.
   */
  _propertyAdapter: PropertyAdapter | undefined;
  /**
   * Read once at construction, so a later change of the option has no effect on this view.
   */
  private readonly _isDesignTime = this._options.useBuiltInPropertyZoneInteraction === true;

  /** Label renderers that were saved under the axes of the classic engine. */
  static _migrateRenderInfo(infos: PropertyTree | null | undefined): void {
    // An entry under the new key wins and leaves the old ones untouched. Otherwise the first old
    // entry found, say xAxis.labelRenderer.categoryAxisLabelRenderer, moves to the new key with
    // its id and path rewritten. The object passed in is changed in place.
    const old = infos && !infos[NEW_KEY] ? OLD_KEYS.find((key) => infos[key]) : undefined;
    if (infos && old) {
      infos[NEW_KEY] = { ...infos[old], id: NEW_KEY, vizPath: 'categoryAxis.labelRenderer' };
      delete infos[old];
    }
  }

  /** Names that the author has not fed himself lead their feed. */
  static feedingOf(type: string, feeds: FeedItem[]): InfoFeeding {
    // Feeds that already hold the names, or that have no measures, are converted as they are.
    if (FeedUtils.hasMND(feeds) || !FeedUtils.countAnalyses(feeds, AnalyticalType.MEASURE)) {
      return InfoChartUtil.buildInfoFeeding(feeds);
    }
    const vizType = InfoChartUtil.getVizType(type) ?? type;
    const withNames = AutoFeedingUtils.directFeeding(feeds, vizType, [AnalysisObject.genMND()]);
    return InfoChartUtil.buildInfoFeeding(withNames, true);
  }

  override _createChartInstance(): void {
    const options = this._options;
    // Returns before the old chart is destroyed, so without data that one stays in place.
    if (!options.data) {
      return;
    }
    if (this._isDesignTime) {
      // A new object is made, so the properties that were handed in keep their own interaction
      // settings. The interaction is replaced as a whole, not merged.
      options.properties = {
        ...options.properties,
        interaction: { behaviorType: 'DesignTimeBehavior' },
      };
    }
    this._destroyChartInstance();
    this._updateDescription();
    this._updateChartSize(false);
    this._chart = this._createEngineChart(options);
    this._postVizProcess(options);
    for (const type of ['selectData', 'deselectData']) {
      // the chart has its new selection when all listeners have been told
      const follow = () => setTimeout(() => this._raise(ChartEvent.CHANGED_SELECTED_DATA));
      this._chart.on(`${type}.chartview`, follow);
    }
    this._raise(ChartEvent.CHART_CHANGED, this._chart);
    // Waits for the engine's event, and has to come after the chart is assigned because the
    // listener is attached to it.
    this._onceInitialized(() => {
      this._createAdapters();
      const propertyZones = [new ChartPart(ChartPart.CHART_AREA)];
      this._raise(ChartEvent.PROPERTY_ZONES_CHANGED, { propertyZones });
    });
  }

  /** Placeholders have no fields of what is fed, and are shown in their own order. */
  override buildFeedings(type: string, data: unknown, feeds: FeedItem[]): InfoFeeding {
    return VizUtils.hasFakeData(data) ? {} : InfoChartView.feedingOf(type, feeds);
  }

  override acceptsData({ type, data, feeding }: ChartOptions): boolean {
    // Without data or a feeding, or with placeholders, there are no real fields to compare, so the
    // answer is yes.
    return !data || !feeding || VizUtils.hasFakeData(data)
      ? true
      : fitsFields(type, data as FlatTableDataset, feeding as InfoFeeding);
  }

  override _propertiesForEngine(properties: PropertyTree = {}): PropertyTree {
    return this._propertyAdapter?.withRenderers(properties, this._options.type) ?? properties;
  }

  /** The engine has no style sheets to save. */
  override exportViz(options?: object): Saved {
    return this._drive('VIZ_CHART_SERIALIZE_FAILED', (chart) => {
      const { css: _, ...saved } = chart.toJSON(options);
      // The properties as the view holds them take the place of those that the engine reports.
      return { ...saved, properties: this._options.properties };
    });
  }

  override getValidProperties(properties: PropertyTree): PropertyTree {
    return properties; // the engine drops what it does not know
  }

  override queryProperties(query: PropertyRequest = {}): PropertyTree | null | undefined {
    // The type of the present chart is a default: the query is spread after it and can name
    // another.
    return query.propertyZones
      ? this._editor().query({ chartType: this._options.type, ...query })
      : super.queryProperties(query);
  }

  override updateProperties(change?: PropertyChange | null): void {
    if (change?.propertyZones) {
      const chartType = this._options.type;
      // Both leading values are defaults, so a change that brings its own type or properties
      // replaces them.
      this._editor().update({ chartType, properties: {}, ...change });
    } else {
      super.updateProperties(change);
    }
  }

  /** What the custom renderers of the chart are made from. */
  override save(): RendererInfos | undefined {
    return this._propertyAdapter?.saveRendererInfo();
  }

  /** A chart that was saved without custom renderers also ends those of the chart before it. */
  override load(saved?: RendererInfos): void {
    // The migration renames keys, so it works on a copy and the caller's record keeps its own.
    // Without a record the copy is empty, and so the new adapter starts without renderers.
    const infos = { ...saved };
    InfoChartView._migrateRenderInfo(infos);
    this._propertyAdapter = new PropertyAdapter(this._helper, infos);
  }

  override destroy(): void {
    this._zoneAdapter?.destroy();
    super.destroy();
  }

  _createAdapters(): void {
    if (!this._zoneAdapter) {
      // Made once and kept for later charts. It asks for zones through a function that reads the
      // present chart, and gets an empty list while there is none.
      this._zoneAdapter = new PropertyZoneAdapter(
        this._helper,
        this._layers.chart$[0],
        () => this._chart?.propertyZone() ?? [],
      );
      this._zoneAdapter.addEventListener(ChartEvent.PROPERTY_ZONES_CHANGED, ({ data }) =>
        this._raise(ChartEvent.PROPERTY_ZONES_CHANGED, data),
      );
    }
  }

  private _editor(): PropertyAdapter {
    // Made on demand, so editing zones also works when nothing has been loaded.
    this._propertyAdapter ??= new PropertyAdapter(this._helper);
    return this._propertyAdapter;
  }

  private _onceInitialized(work: () => void): void {
    const name = 'initialized.create';
    // The namespace lets off remove this listener alone, after its first run. If the view has no
    // chart by the time the event comes, the work is skipped.
    this._chart!.on(name, () => {
      if (this._chart) {
        this._chart.off(name);
        work();
      }
    });
  }
}
export default InfoChartView;
