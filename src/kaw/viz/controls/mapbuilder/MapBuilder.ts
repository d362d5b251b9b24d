/*
 * Lets users stack, reorder and remove the layers of a map, each edited in its own section. Events
 * from a section or the settings menu change the lists here, then go to the map as extension
 * values and to the host as events that carry the layer's index. In the other direction, changed
 * extension values show or hide the builder, load saved layers or fill in feedings. Sections and
 * layer models lie in two lists that share their indices, so both must change together.
 */
import type { PropertyTree } from '../../framework/core/options.ts';
import GlobalConfig from '../common/config/GlobalConfig.ts';
import CSSConst from '../common/constants/CSSConst.ts';
import type Event from '../common/events/Event.ts';
import FeedEvent from '../common/events/FeedEvent.ts';
import type AnalysisObject from '../common/feeds/AnalysisObject.ts';
import FeedItem from '../common/feeds/FeedItem.ts';
import FeedItemType from '../common/feeds/FeedItemType.ts';
import LangManager from '../common/managers/LangManager.ts';
import type { UIConfig } from '../common/records.ts';
import className from '../common/utils/className.ts';
import createPart from '../common/utils/createPart.ts';
import VizControlBase from '../common/VizControlBase.ts';
import FeedingShelfEvent from '../common/views/feed/FeedingShelfEvent.ts';
import type { ChangeFlags } from '../runtime/types.ts';
import GeoEvent from './events/GeoEvent.ts';
import MapServiceFooter from './MapServiceFooter.ts';
import VizLayer from './models/VizLayer.ts';
import GeoBasemapLayerSection from './sections/GeoBasemapLayerSection.ts';
import GeoVizLayerSection, {
  type LayerConfig,
  type LayerState,
} from './sections/GeoVizLayerSection.ts';
import WidgetContextMenu from './widgets/WidgetContextMenu.ts';

type Wrapped = JQuery<HTMLElement>;

const { PREFIX, MAPBUILDER_PREFIX: MAP } = CSSConst;
/**
 * Checked when the user clicks to add a layer, and for the look of the header.
 */
const MOST_LAYERS = 5;

/** Whose name tells best what a layer shows, besides its places. */
const TITLE_FEEDS: Readonly<Record<string, string>> = { choropleth: 'color', bubble: 'size' };

/** Where a layer goes. */
interface Move {
  from: number;
  to: number;
}

/**
 * The layers of a map, the first at the bottom of the list. The map itself hears of them through the
 * extension values of the chart's definition, and answers through them.
 */
export class MapBuilder extends VizControlBase {
  static {
    className(this, 'kaw.viz.controls.geo.MapBuilder');
  }

  private readonly _root$ = createPart(`${PREFIX}mapbuilder`);
  private readonly _plus$ = createPart(`${MAP}header-plus`);
  private readonly _addText$ = createPart(`${MAP}header-text`);
  private readonly _list$ = createPart('');
  /**
   * The callback runs only on user actions in the footer, so the model isn't needed while the
   * builder is constructed.
   */
  private readonly _footer = new MapServiceFooter((action) =>
    this._notifyModelChange({ mapBuilder: { mapservice: { action } } }),
  );
  private readonly _menu = new WidgetContextMenu(createPart(`${MAP}layer-menu`));
  /**
   * Same length and order as _layers: index 0 is the bottom layer.
   */
  private _sections: GeoVizLayerSection[] = [];
  private _layers: VizLayer[] = [];
  /**
   * Index of the layer whose settings menu was opened last, or -1 if there was none since the last
   * reset.
   */
  private _settingLayer = -1;
  private _pickerObjects: AnalysisObject[] | undefined;

  constructor(element: HTMLElement | Wrapped, uiConfig?: UIConfig) {
    super(
      element,
      uiConfig ?? GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_MAPBUILDER),
    );
    const { showBaseMap, layers = [], showLegend } = this._uiConfig;
    const baseMap$ = createPart('');
    const header$ = createPart(`${MAP}header`).append(
      this._plus$,
      this._addText$.text(LangManager.get('VIZ_MAPBUILDER_ADD_NEW_LAYER')),
    );
    this._plus$.add(this._addText$).on('click', () => this._clickAddLayer());
    this._root$
      .append(
        createPart(`${MAP}area`).append(
          header$,
          this._footer.root$,
          createPart(`${MAP}section-container`).append(this._list$, baseMap$),
        ),
      )
      .appendTo(this._dom$);
    // Needs exactly true; other truthy values leave the base map out.
    if (showBaseMap === true) {
      this._createBaseMap(baseMap$);
    }
    // The menu's event isn't asked for an index here; the one noted when the menu opened counts.
    this._menu.addEventListener(GeoEvent.DELETE_LAYER, () => this._removeLayer(this._settingLayer));
    // Positions from the menu are taken as layer indices as they are, unlike those that a section
    // sends.
    this._menu.addEventListener(GeoEvent.REORDER_LAYER, ({ data }: Event<Move>) =>
      this._reorderLayer(data.from, data.to),
    );
    // The builder stays hidden until the extension values call for it; the configured layers are
    // still created meanwhile.
    this._hide();
    for (const { vizType, feeding, title } of layers) {
      // Layers from the settings are neither told to the map nor raised as events, in contrast to
      // those the user adds.
      this._createVizLayerSection({ vizType, feeding, title, showLegend });
    }
  }

  /** What the shelves of the layers offer. */
  analysisObjectsForPicker(): AnalysisObject[] | undefined;
  analysisObjectsForPicker(objects: AnalysisObject[]): void;
  /**
   * The count of arguments decides between reading and writing, so an explicit undefined still
   * counts as writing.
   */
  analysisObjectsForPicker(...given: [] | [AnalysisObject[]]) {
    if (given.length === 0) {
      return this._pickerObjects;
    }
    [this._pickerObjects] = given;
    for (const section of this._sections) {
      // Sections created later get the same objects on creation.
      section._analysisObjectsForPicker(this._pickerObjects);
    }
    return undefined;
  }

  save(): LayerState[] {
    return this._sections.map((section) => section.save());
  }

  /**
   * Without states the present layers stay, whereas an empty list removes them all.
   */
  load(states?: readonly LayerState[] | null): void {
    if (!states) {
      return;
    }
    this.reset();
    for (const state of states) {
      const { feedMap, vizType, title, checkable, configable, sortable, showLegend } = state;
      // Saved feeds are plain data and become FeedItem objects again before a section gets them.
      const feeding = (state.feeding?.feeding ?? []).map((feed) => FeedItem.fromJSON(feed));
      const config = {
        feedMap,
        vizType,
        feeding,
        title,
        checkable,
        configable,
        sortable,
        showLegend,
      };
      const section = this._createVizLayerSection(config);

      // Creating the section has already expanded it, so a saved section that was closed or
      // unchecked must be closed again afterwards.
      section.restore(state);
      if (!state.expand || !state.checked) {
        section._hideSectionHandler();
      }
    }
    // Needed because creating sections doesn't touch the header: with five layers loaded, the plus
    // now looks disabled.
    this._updateHeader();
  }

  /** Takes all layers off the list. */
  reset(): void {
    this._menu.close();
    for (const section of this._sections) {
      section.destroy();
    }
    this._sections = [];
    this._layers = [];
    this._settingLayer = -1;
    this._updateHeader();
  }

  override destroy(): void {
    this.reset();
    super.destroy();
  }

  // the map

  override _onVizModelChanged({ data }: Event<ChangeFlags>): void {
    if (!data.extensionValuesChanged) {
      return;
    }
    const { mapBuilder, map } = this._vizModel().extensionValues();
    if (mapBuilder?.status) {
      this._show();
      this.load(mapBuilder.status);
    } else if (mapBuilder?.mapservice?.showRadio) {
      this._show();
      this._footer.showService(mapBuilder.mapservice.checked === true);
    }
    if (map?.created) {
      this._show();
      // A newly created map starts over with one empty layer, even if a status was loaded just
      // above.
      this.reset();
      this._addVizSection();
    } else if (map?.logOnFail) {
      this._hide();
    }
    // Feedings are matched to layers by index. Empty places are skipped, and so are indices
    // without a section.
    for (const [index, feeding] of (map?.feeding ?? []).entries()) {
      if (feeding) {
        this._sections[index]?.update({ feeding });
      }
    }
  }

  _notifyModelChange(record: PropertyTree): void {
    this._vizModel().extensionValues(record);
  }

  _show(): void {
    this._root$.show();
  }

  _hide(): void {
    this._root$.hide();
  }

  // layers

  private _clickAddLayer(): void {
    if (this._sections.length < MOST_LAYERS) {
      this._addVizSection();
    }
    this._updateHeader();
  }

  /**
   * Adds an empty layer on top and announces it. The new section is last in the list, hence the
   * index of length minus one.
   */
  _addVizSection(): void {
    const section = this._createVizLayerSection({ showLegend: this._uiConfig.showLegend });
    this._tellMap({ action: 'add', feeds: section.getFeeds() });
    this._raise(GeoEvent.ADD_LAYER, { layerIdx: this._sections.length - 1 });
  }

  /**
   * Sets up a section and enters it in both lists, without telling anyone, so that loading can use
   * it too.
   */
  _createVizLayerSection(config: LayerConfig): GeoVizLayerSection {
    const { feedMap = {}, feedingPanel } = this._uiConfig;
    // These defaults also replace an explicit undefined, as load passes it for states that lack
    // the values.
    const { checkable = true, configable = true, sortable = true } = config;
    const section = new GeoVizLayerSection(this._list$, {
      ...config,
      feedMap: config.feedMap ?? feedMap,
      feedingPanel,
      checkable,
      configable,
      sortable,
    });
    // Comes before expanding, so the objects are already there when the section opens.
    section._analysisObjectsForPicker(this._pickerObjects);
    try {
      section._expandSectionHandler();
    } catch (error) {
      // layers of unknown kinds are refused, and leave nothing behind
      section.destroy();
      throw error;
    }
    // Only reached when expanding succeeded, so a refused layer never gets an index or listeners.
    this._sections.push(section);
    this._layers.push(new VizLayer());
    this._listenTo(section);
    return section;
  }

  /**
   * Carries the feeds of one section over to its layer model, its title and the chart's model, and
   * then tells the host.
   */
  _layerFeedChange(layerIdx: number): void {
    const feeds = this._sections[layerIdx].getFeeds();
    this._layers[layerIdx].feedItems(feeds);
    this._updateTitle(this._sections[layerIdx], feeds);

    // A copy of the outer list, so the list the model returned isn't changed in place.
    const ofLayers = [...(this._vizModel().feedingItems() ?? [])];
    // Fills gaps with empty feeds: with one entry and layerIdx 2, one empty list is added at index
    // 1 before the feeds go to index 2.
    while (ofLayers.length < layerIdx) {
      ofLayers.push([]);
    }
    ofLayers[layerIdx] = feeds;
    this._vizModel().feedingItems(ofLayers);
    this._raise(GeoEvent.UPDATE_LAYER_DATA, { feedItems: feeds, layerIdx });
  }

  /**
   * The lists shrink before anyone is told, so listeners already find the layers above moved down
   * by one. The index passed on is the one the layer had before.
   */
  _removeLayer(layerIdx: number): void {
    const [section] = this._sections.splice(layerIdx, 1);
    this._layers.splice(layerIdx, 1);
    section?.destroy();
    this._tellMap({ action: 'delete', idx: layerIdx });
    this._raise(GeoEvent.DELETE_LAYER, { layerIdx });
    this._updateHeader();
  }

  /**
   * Both lists move alike to keep their indices in step.
   */
  _reorderLayer(from: number, to: number): void {
    move(this._sections, from, to);
    move(this._layers, from, to);
    this._tellMap({ action: 'reorder', from, to });
    this._raise(GeoEvent.REORDER_LAYER, { from, to });
  }

  _displaySettingMenu(layerIdx: number): void {
    const section$ = this._sections[layerIdx].getSectionDom();
    const { top = 0, left = 0 } = section$.offset() ?? {};
    this._settingLayer = layerIdx;
    this._menu.setLayerIdx(layerIdx);
    this._menu.setLayerCount(this._sections.length);
    this._menu.setInstanceDom(section$);
    // The list shows the highest index at the top, so the neighbour before this section is the
    // next index. Of three layers, layer 1 has layer 2 above and layer 0 below; at either end the
    // neighbour is undefined.
    this._menu.setBeforeInstanceDom(this._sections[layerIdx + 1]?.getSectionDom());
    this._menu.setAfterInstanceDom(this._sections[layerIdx - 1]?.getSectionDom());
    this._menu.show({ top, left });
  }

  private _listenTo(section: GeoVizLayerSection): void {
    // Looks the index up when the event arrives, not when listening starts, because removing and
    // reordering shift it: layer 2 becomes layer 1 once layer 0 is gone.
    const on = <Data extends object>(type: string, react: (layerIdx: number, data: Data) => void) =>
      section.addEventListener(type, ({ data }: Event<Data>) =>
        react(this._sections.indexOf(section), data),
      );
    const last = () => this._sections.length - 1;

    on(FeedingShelfEvent.FEEDING_CHANGED, (layerIdx) => this._layerFeedChange(layerIdx));
    on(GeoEvent.DISPLAY_SETTINGMENU, (layerIdx) => this._displaySettingMenu(layerIdx));
    on(GeoEvent.EXPAND_SECTION, () => section._expandSectionHandler());
    on(GeoEvent.HIDE_SECTION, () => section._hideSectionHandler());
    // positions in the list count from the top
    on(GeoEvent.REORDER_LAYER, (_, { from, to }: Move) =>
      this._reorderLayer(last() - from, last() - to),
    );
    // This type is in OF_LAYER as well, so the loop below also raises it for the host, after the
    // map is told.
    on(GeoEvent.CHANGE_LAYER_VIZTYPE, (idx, { vizType }: { vizType: string }) =>
      this._tellMap({ action: 'changeVizType', idx, vizType }),
    );
    // Raises the section's events again under the same type, with its sectionIdx dropped and the
    // current layer index put in.
    for (const type of GeoEvent.OF_LAYER) {
      on(type, (layerIdx, { sectionIdx: _, ...data }: { sectionIdx?: number }) =>
        this._raise(type, { ...data, layerIdx }),
      );
    }
    // Passed on as the same event object, without a layer index.
    section.addEventListener(FeedEvent.REQUEST_FEED, (event) => this._dispatchEvent(event));
  }

  /** A layer without places has no name. */
  private _updateTitle(section: GeoVizLayerSection, feeds: readonly FeedItem[]): void {
    const lastOf = (id: string) =>
      feeds
        .find((feed) => feed.id() === id)
        ?.values()
        ?.at(-1);
    const location = lastOf('location');
    // Kinds missing from TITLE_FEEDS find no feed here, and the place names the layer.
    const shownFeed = feeds.find((feed) => feed.id() === TITLE_FEEDS[section.vizType()]);
    const shown =
      shownFeed?.type() === FeedItemType.MEASURE ? shownFeed.values()?.at(-1) : undefined;

    // For a choropleth with the places Country and City and the measure Sales as color, the title
    // is Sales; with a dimension as color it is City, the last place.
    section.title(location ? (shown ?? location).name() : '');
    section.showIcon(!!location);
    if (location) {
      section.setIcon(section.vizType());
    }
  }

  private _updateHeader(): void {
    const isFull = this._sections.length >= MOST_LAYERS;
    // Replaces the whole class attribute, so a class added elsewhere to the plus is lost with each
    // update.
    this._plus$.attr('class', `${MAP}${isFull ? 'disable-' : ''}header-plus`);
    this._addText$.css('color', isFull ? '#a6a6a6' : '#008fd3');
  }

  /**
   * The base map is no layer: it stays out of _sections, and its events go to the host unchanged.
   */
  private _createBaseMap(container$: Wrapped): void {
    const { providers, selected } = this._uiConfig.basemap;
    const section = new GeoBasemapLayerSection(container$, {
      title: LangManager.get('VIZ_MAPBUILDER_BASE_MAP_NAME'),
      providers,
      defaultProvider: selected,
    });
    section.addEventListener(GeoEvent.EXPAND_SECTION, () => section._expandSectionHandler());
    section.addEventListener(GeoEvent.HIDE_SECTION, () => section._hideSectionHandler());
    for (const type of [GeoEvent.CHANGE_BASEMAP_PROVIDER, GeoEvent.CHANGE_BASEMAP_TYPE]) {
      section.addEventListener(type, (event) => this._dispatchEvent(event));
    }
  }

  /**
   * Wraps a layer's action in the shape written to the extension values; the callers raise their
   * own events separately.
   */
  private _tellMap(layer: Record<string, unknown>): void {
    this._notifyModelChange({ mapBuilder: { layer } });
  }

  private _raise(type: string, data: object): void {
    this._dispatchEvent(new GeoEvent(type, this, data));
  }
}
export default MapBuilder;

/**
 * The inner splice runs first, so the target counts in the list without the moved item: moving
 * from 0 to 2 turns a, b, c into b, c, a.
 */
function move<T>(list: T[], from: number, to: number): void {
  list.splice(to, 0, ...list.splice(from, 1));
}
