/*
 * Shows a map with several layers and keeps it in step with the map services, saved maps and the
 * map builder's values in the model. A new map and a saved one are both set up inside _build, and
 * may have to wait for a sign-in before they are filled. Updates that arrive before the map is
 * initialised are held back; _afterMapInitialized then restores the builder's state and runs the
 * held one. In the other direction, changed extension values alter layers or services, and news of
 * the map is written back to the model.
 */
import FlatTableDataset from '../../../api/data/FlatTableDataset.ts';
import Resource from '../../../api/env/Resource.ts';
import Analyzer from '../../../classic/base/utils/log/Analyzer.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import type { ChartDataset } from '../../common/chartContents.ts';
import ChartConst from '../../common/constants/ChartConst.ts';
import FeedItem, { type FeedItemJSON } from '../../common/feeds/FeedItem.ts';
import LangManager from '../../common/managers/LangManager.ts';
import type { Saved } from '../../common/records.ts';
import className from '../../common/utils/className.ts';
import Utils from '../../common/utils/Utils.ts';
import type { ChangeFlags } from '../../runtime/types.ts';
import type VizModel from '../../runtime/VizModel.ts';
import ChartEvent from './ChartEvent.ts';
import EsriServices from './map/EsriServices.ts';
import geoLibrary, { type BaseMap, type LayerBinding, type SavedMap } from './map/geoLibrary.ts';
import MapChart from './map/MapChart.ts';
import savedLayers, { type LayerChange } from './map/savedLayers.ts';
import type { ChartChanges, ChartOptions } from './parts/createEngineChart.ts';
import createEngineChart from './parts/createEngineChart.ts';
import failure from './parts/failure.ts';
import type { EngineEvent } from './types.ts';
import View from './View.ts';

/**
 * The outer index is the layer, the inner list holds its feeds.
 */
type Layers = FeedItem[][];

const DATA_FOLDER = 'kaw.viz.geo.geographicInfo.localStorage.resourcePath';
const FIRST_STYLE = 'topo';

/** The view of maps, which have a dataset, a feeding and a look for each of their layers. */
export class MapView extends View {
  static readonly ESRI = 'ESRI';
  static readonly NAVTEQ = 'NAVTEQ';

  static {
    className(this, 'kaw.viz.controls.chart.view.MapView');
  }

  /**
   * Only narrows the type. With standard class fields a plain declaration would be reset to
   * undefined after the base constructor, losing what that had set.
   */
  declare _chart: MapChart | null;
  /**
   * False from the start of _build until the map reports itself initialised; update depends on it
   * to choose between holding changes and applying them.
   */
  _mapInitialized = false;
  /** The map that is being loaded, until its builder knows the layers. */
  _loadedViz: SavedMap | null = null;
  /** What has come before the map was there to take it. */
  _updateCache: ChartChanges | null = null;

  private readonly _services = new EsriServices({
    host$: this._div,
    // A function and not the map itself, since maps come and go while the services stay.
    map: () => this._chart?.map,
    describe: (text) => this._updateDescription(text),
    tell: (record) => this._tell(record),
  });

  constructor(...given: ConstructorParameters<typeof View>) {
    super(...given);
    this._templates.destroy(); // maps look the same in all of them
  }

  override destroy(): void {
    this._services.destroy();
    super.destroy();
  }

  // the map

  /** A new map is the service's, so the user signs in first. */
  override _createChartInstance(): void {
    this._destroyChartInstance();
    this._build(() => {
      this._raise(ChartEvent.CHART_CHANGING, ChartConst.TYPE_GEO_MAP);
      this._createMap(ChartConst.TYPE_GEO_MAP, this._options.properties?.tooltip);
      // The base map is made only after the sign-in, so until then the map has no background.
      this._logOn((chart) => {
        this._describeLoading();
        const baseMap = this.createBaseMap(MapView.ESRI, {});
        // This callback and the initialized listener from _postVizProcess both lead to
        // _afterMapInitialized, which therefore has to bear a second call.
        chart.map.baseMap(baseMap, (event) => this._afterMapInitialized(event));
        this._postVizProcess();
      });
    });
  }

  override loadViz(saved: SavedMap): void {
    this._destroyChartInstance();
    // Without a base map there is nothing to restore, so a new map is made and the rest of the
    // record is not used.
    if (!saved.baseMap) {
      this._createChartInstance();
      return;
    }
    const id = String(saved.baseMap.id);
    const read = (chart: MapChart) => {
      chart.map.fromJSON(saved);
      this._postVizProcess();
    };

    // A copy, so that later changes to the caller's object don't reach what exportViz may return
    // and the builder is restored from.
    this._loadedViz = Utils.clone(saved);
    this._options.properties = saved.properties;
    // The services get the saved record before the sign-in below, which goes through them.
    this._services.load(saved);
    this._build(() => {
      this._raise(ChartEvent.CHART_CHANGING, saved.type);
      this._updateDescription();
      this.showLoadingIcon();
      this._createMap(saved.type, saved.properties?.tooltip);
      // The id of the base map decides the way: one with "esri" waits for the sign-in, one with
      // "zarn" needs the place files first, and any other is read at once.
      if (id.includes('esri')) {
        this._logOn((chart) => {
          this._useOwnPlaces();
          this._describeLoading();
          read(chart);
        });
        return;
      }
      if (id.includes('zarn')) {
        this._useOwnPlaces();
      }
      read(this._chart!);
    });
  }

  /** What the map of a provider is drawn from. */
  createBaseMap(provider: string, options: { type?: string; [more: string]: unknown }): BaseMap {
    // This provider starts from a fixed view, ignores the options and returns before the place
    // files are set up.
    if (provider === MapView.NAVTEQ) {
      const Provider = geoLibrary.get('basemap.navteq.Provider');
      return new Provider({ center: [40.72, -84], zoomLevel: 5 });
    }
    this._useOwnPlaces();
    // For ESRI an empty or missing type falls back to the first style, so createBaseMap('ESRI',
    // {}) gives "topo". Any other provider name ends up with the zarn provider, which gets the
    // options unchanged.
    return provider === MapView.ESRI
      ? new (geoLibrary.get('basemap.esri.Provider'))({ basemap: options.type || FIRST_STYLE })
      : new (geoLibrary.get('basemap.zarn.Provider'))(options);
  }

  /** The new map is there, though it may not be ready for data. */
  override _postVizProcess(): void {
    const map = this._chart!.map;
    const forward = (type: string) => (event: EngineEvent) => this._forward(type, event);
    // A selection is told twice: as the view's general event, and as the engine's own event with
    // its data.
    const forwardSelection = (type: string) => (event: EngineEvent) => {
      this._raise(ChartEvent.CHANGED_SELECTED_DATA);
      this._forward(type, event);
    };

    map.on('initialized.chartview', (event) => this._afterMapInitialized(event));
    map.on('mapChanged.chartview', () => this._tell({}));
    map.on('selectData.chartview', forwardSelection('selectData'));
    map.on('deselectData.chartview', forwardSelection('deselectData'));
    map.on('showTooltip.chartview', forward('showTooltip'));
    map.on('hideTooltip.chartview', forward('hideTooltip'));
    this._hasChartInstance = true;
    this._raise(ChartEvent.CHART_CHANGED, map);
  }

  /** A new map may tell of it twice. */
  _afterMapInitialized(event?: EngineEvent): void {
    // Remembered before the flag is set. For a new map the first call tells the model that it was
    // created, and the second finds the flag set and tells nothing.
    const isFirst = !this._mapInitialized;
    // Has to be set before the update at the end, which would otherwise put the held changes back
    // into the cache.
    this._mapInitialized = true;
    this._updateDescription();
    this._forward('initialized', event);
    // The restoring clears _loadedViz, so a second call doesn't restore again.
    if (this._loadedViz) {
      this._restoreMapBuilder(this._loadedViz);
    } else if (isFirst) {
      this._tell({ map: { created: true } });
    }
    // Without held changes the cache is null and update returns at once.
    this.update(this._updateCache);
  }

  // what the layers show

  override update(changes?: ChartChanges | null): this | undefined {
    if (!changes) {
      return undefined;
    }
    if (!this._mapInitialized) {
      // Holds one set of changes: a later one replaces an earlier one and is not merged with it.
      this._updateCache = changes;
      return this;
    }
    this._updateCache = null;
    return Analyzer.profile('VizControls:chart_control_mapView-update', () => {
      // What the changes leave out keeps its present value; only undefined counts as left out, so
      // null is taken over.
      const { data = this._options.data, properties = this._options.properties } = changes;
      Object.assign(this._options, { data, properties });
      try {
        return this._drive('VIZ_CHART_UPDATE_CHART_FAILED', (chart) => {
          this._updateDescription();
          this._layers.chart$.css('opacity', '');
          chart.update(changes);
          return this;
        });
      } catch (text) {
        // The message is shown in place of the description and then thrown on, so the caller
        // learns of the failure too.
        this._updateDescription(text as string);
        throw text;
      }
    });
  }

  override data(): ChartDataset[];
  override data(data: ChartDataset[]): this;
  override data(...given: [] | [ChartDataset[]]) {
    if (given.length === 0) {
      // Asking works without a chart and gives an empty list; setting goes through _drive.
      return this._chart?.data() ?? [];
    }
    return this._drive('VIZ_CHART_UPDATE_DATA_FAILED', (chart) => {
      chart.data(given[0]);
      return this;
    });
  }

  override feeding(): LayerBinding[];
  override feeding(feeding: LayerBinding[]): this;
  override feeding(feeding?: LayerBinding[]) {
    return this._drive('VIZ_CHART_UPDATE_FEEDING_FAILED', (chart) => {
      // An empty list counts as a question too: it returns the present bindings and doesn't clear
      // them.
      if (!feeding?.length) {
        return chart.feeding();
      }
      chart.feeding(feeding);
      return this;
    });
  }

  override properties(): PropertyTree | undefined;
  override properties(tree: PropertyTree): this;
  override properties(tree?: PropertyTree) {
    if (!tree) {
      return this._options.properties;
    }
    // Stored before the chart is driven, so the view keeps the new properties even if the engine
    // fails to take them.
    this._options.properties = tree;
    return this._drive('VIZ_CHART_UPDATE_PROPERTIES_FAILED', (chart) => {
      chart.properties(tree);
      return this;
    });
  }

  override getValidProperties(properties: PropertyTree): PropertyTree {
    return properties;
  }

  /** A layer shows the first field of each feed, and of a hierarchy its selected level. */
  override buildFeedings(_type: string, _data: unknown, layers: Layers): LayerBinding[] {
    // Gives undefined for a feed without values, and the filter below then leaves that feed out of
    // the binding.
    const fieldOf = (feed: FeedItem) => {
      const [value] = feed.values() ?? [];
      return value?.hierarchyLevels() ? value.selectedHierarchyLevelID() : value?.id();
    };
    // A missing layer becomes an empty binding, so the indexes still match the layers: a first
    // layer whose feed f holds field c, followed by null, gives [{ f: c }, {}].
    return layers.map((feeds) =>
      Object.fromEntries(
        (feeds ?? [])
          .map((feed) => [feed.id(), fieldOf(feed)] as [string, string])
          .filter(([, field]) => field !== undefined),
      ),
    );
  }

  override copyData(_type: string | null, data: readonly ChartDataset[]): ChartDataset[] {
    // Datasets in their saved form are rebuilt; the others are passed on as the same objects, so a
    // change to one shows in both lists. Missing data gives undefined.
    return data?.map((dataset) =>
      isSaved(dataset) ? FlatTableDataset.fromJSON(dataset) : dataset,
    );
  }

  // saved maps

  /** A map that is still being loaded stays as it was saved. */
  override exportViz(options?: object): Saved {
    if (!this._mapInitialized && this._loadedViz) {
      return this._loadedViz;
    }
    // The state of the services is added as a list with one entry beside the map's own record.
    return this._drive('VIZ_CHART_SERIALIZE_FAILED', (chart) => ({
      ...chart.toJSON(options),
      esriServices: [this._services.save()],
    }));
  }

  override FeedsToJSON(layers: Layers): unknown {
    return layers.map((feeds) => FeedItem.toJSON(feeds));
  }

  override FeedsFromJSON(json?: FeedItemJSON[][] | null): Layers | undefined {
    return json?.map((feeds) => FeedItem.fromJSON(feeds));
  }

  // the map builder

  override modelChanged(model: VizModel, flags: ChangeFlags): void {
    const { layer, mapservice } = model.extensionValues().mapBuilder ?? {};

    // Other changes of the model, and changes that come while there is no chart, are ignored here.
    if (!flags.extensionValuesChanged || !this._chart) {
      return;
    }
    if (layer) {
      this._changeLayers(model, layer);
    }
    // Any action other than "select" switches the services: "enable" turns them on, the rest off.
    if (mapservice?.action === 'select') {
      this._services.choose();
    } else if (mapservice?.action) {
      this._services.enable(mapservice.action === 'enable');
    }
  }

  /** Without an argument there is nothing to say: the builder tells what a layer lacks. */
  override _updateDescription(text?: string | null): void {
    super._updateDescription(text ?? null);
  }

  private _changeLayers(model: VizModel, change: LayerChange): void {
    const { map } = this._chart!;
    // The layers are changed by way of the saved form: the map is written out, the record altered
    // and read back in.
    const saved = map.toJSON();
    // Brought to the number of layers, with an empty list where the model has no feeds: three
    // layers and feeds for the first one give [feeds, [], []].
    const feeds = Array.from(saved.layers ?? [], (_, index) => model.feedingItems()[index] ?? []);
    const added = 'feeds' in change ? (change.feeds ?? []) : [];

    // The same change is applied to the layers and to the feeds. Both steps are needed, as feeds
    // belong to layers by index alone.
    map.fromJSON(savedLayers.change(saved, change));
    model.feedingItems(savedLayers.rearrange(feeds, change, added));
  }

  private _restoreMapBuilder(saved: SavedMap): void {
    // The status is worked out from the saved layers together with the feeds that the model holds
    // now, and is told only if it has entries.
    const status = savedLayers.toStatus(saved, this._chartModelProvider().feedingItems());
    if (status.length > 0) {
      this._tell({ mapBuilder: { status } });
    }
    this._services.restore();
    this._loadedViz = null;
  }

  private _createMap(type: string, tooltip: unknown): void {
    // A missing tooltip is left out, so the engine gets no key with an undefined value.
    const options = { type, options: tooltip === undefined ? {} : { tooltip } };
    this._chart = new MapChart(createEngineChart(options as ChartOptions, this._layers.chart$[0]));
    this._bindExternalEventListener();
    this._hasChartInstance = true;
  }

  /** Goes on unless another map has taken the place of this one meanwhile. */
  private _logOn(onDone: (chart: MapChart) => void): void {
    // Remembers the chart that asks. The user may load another map during the sign-in, and the
    // late answer must not touch that one.
    const chart = this._chart!;
    const ifPresent = (work: () => void) => () => {
      if (chart === this._chart) {
        work();
      }
    };
    this._services.logOn(
      ifPresent(() => onDone(chart)),
      ifPresent(() => {
        this._hasChartInstance = false;
        this._tell({ map: { logOnFail: true } });
        chart.map._fireEvent('initialized');
      }),
    );
  }

  private _build(work: () => void): void {
    // Set before the work starts, so updates that come while the map is being set up are held.
    this._mapInitialized = false;
    // Catches what fails before the work returns; a sign-in callback that runs later is outside
    // this block.
    try {
      work();
    } catch (error) {
      // without the library only the engine's own words would tell that it doesn't know the type
      const text = geoLibrary.isLoaded()
        ? failure('VIZ_CHART_CREATE_CHART_FAILED', error)
        : Utils.substitute(LangManager.get('VIZ_CHART_INVALID_VIZ_TYPE'), ChartConst.TYPE_GEO_MAP);
      this._updateDescription(text);
      this._layers.chart$.empty();
      this._chart = null;
      this._hasChartInstance = false;
      // Throws the message text and not an Error, after the half-built chart has been cleared
      // away.
      throw text;
    }
  }

  private _describeLoading(): void {
    this._updateDescription(LangManager.get('VIZ_CHART_ESRI_MAP_LOADING'));
  }

  /** Places are looked up in files beside the controls. */
  private _useOwnPlaces(): void {
    const folder = `${this._libFolderPath}/kaw.viz.geo/geocharts/resources/data/geo/`;
    // A configured path wins; if it is missing or empty, the folder beside the library is used.
    const resourcePath = String(Resource.path(DATA_FOLDER) || folder);
    geoLibrary.get('LocationRepository').useLocal({ resourcePath });
  }

  private _forward(type: string, event?: EngineEvent): void {
    this._raise(ChartEvent.TRIGGER_ZARN_EVENT, { type, data: event?.data });
  }

  private _tell(record: PropertyTree): void {
    this._chartModelProvider().extensionValues(record);
  }
}
export default MapView;

/**
 * Knows the saved form by its id. Null, undefined and objects without that id are left as they are
 * by copyData.
 */
function isSaved(dataset: object | null | undefined): boolean {
  return !!dataset && 'id' in dataset && dataset.id === 'kaw.viz.data.FlatTableDataset';
}
