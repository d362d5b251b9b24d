/*
 * Shows one data layer as a section with buttons for its type, shelves for its feeds and check
 * boxes for its properties. These widgets are made when the section is first opened, and until
 * then calls meant for them are skipped. Their events go on to the owner with the section's
 * position added, except feed requests, which pass unchanged. A change of type carries the old
 * feeds over to new shelves before the owner hears of it. A layer is stored with save(), and
 * restore() applies the parts of that state that are not configuration.
 */
import type Event from '../../common/events/Event.ts';
import FeedEvent from '../../common/events/FeedEvent.ts';
import type AnalysisObject from '../../common/feeds/AnalysisObject.ts';
import type FeedItem from '../../common/feeds/FeedItem.ts';
import type { FeedItemJSON } from '../../common/feeds/FeedItem.ts';
import LangManager from '../../common/managers/LangManager.ts';
import className from '../../common/utils/className.ts';
import FeedingShelfEvent from '../../common/views/feed/FeedingShelfEvent.ts';
import GeoEvent from '../events/GeoEvent.ts';
import layerTypes from '../utils/layerTypes.ts';
import UIHelper from '../utils/UIHelper.ts';
import type { Wrapped } from '../widgets/WidgetBase.ts';
import WidgetDataPoint from '../widgets/WidgetDataPoint.ts';
import WidgetFeeding from '../widgets/WidgetFeeding.ts';
import WidgetProperties from '../widgets/WidgetProperties.ts';
import WidgetTitle from '../widgets/WidgetTitle.ts';
import SectionBase, { type SectionConfig } from './SectionBase.ts';

export interface LayerConfig extends SectionConfig {
  feedMap?: object;
  feeding?: FeedItem[];
  feedingPanel?: { useBuildInFeedList?: boolean };
  showLegend?: boolean;
}

/** A saved layer. */
export interface LayerState extends SectionConfig {
  feedMap?: object;
  feeding?: { feeding?: FeedItemJSON[] };
  checked?: boolean;
  expand?: boolean;
  titleText?: string;
  clusterChecked?: boolean | null;
  showLegend?: boolean;
  showIconDom?: boolean;
}

/** One layer of the data on a map. */
export class GeoVizLayerSection extends SectionBase<LayerConfig> {
  static {
    className(this, 'kaw.viz.controls.geo.sections.GeoVizLayerSection');
  }

  /**
   * Field values are set after the base constructor has returned, so that constructor must not
   * build the panel: type and caption would not exist yet.
   */
  private _vizType = this._config.vizType ?? layerTypes.VIZ_TYPE_CHOROPLETH;
  private _caption = LangManager.get(layerTypes.captionKeyOf(this._vizType));
  private readonly _caption$ = this._part('chartType-icon-title-text');
  private _isClustered = false;
  /**
   * Kept here as well as in the feeding widget, because the objects can arrive before the panel is
   * built.
   */
  private _pickerObjects: readonly AnalysisObject[] | undefined;
  private _dataPoint: WidgetDataPoint | undefined;
  private _feeding: WidgetFeeding | undefined;
  private _properties: WidgetProperties | undefined;

  vizType(): string {
    return this._vizType;
  }

  /**
   * Takes any subset of the values. The type comes before the feeds because changeFeeding() throws
   * the old shelves away; in the other order the new feeds would be lost with them.
   */
  update(values: {
    vizType?: string;
    feeding?: FeedItem[];
    title?: string;
    properties?: Record<string, boolean>;
  }): void {
    if (values.vizType) {
      this._feeding?.changeFeeding(values.vizType);
    }
    if (values.feeding) {
      this._feeding?.update({ feeding: values.feeding });
    }
    if (values.title) {
      this.title(values.title, true);
    }
    if (values.properties) {
      this._properties?.update(values.properties);
    }
  }

  /**
   * Empty as long as the section has not been opened, since the shelves hold the feeds.
   */
  getFeeds(): FeedItem[] {
    return this._feeding?.getFeeds() ?? [];
  }

  destroy(): void {
    this._feeding?.destroy();
    this.removeAllEventListeners();
    this._section$.remove();
  }

  _analysisObjectsForPicker(): readonly AnalysisObject[] | undefined;
  _analysisObjectsForPicker(objects: readonly AnalysisObject[] | undefined): void;
  _analysisObjectsForPicker(...given: [] | [readonly AnalysisObject[] | undefined]) {
    // The number of arguments decides, not the value: passing undefined clears the objects, while
    // passing nothing reads them.
    if (given.length === 0) {
      return this._pickerObjects;
    }
    [this._pickerObjects] = given;
    this._feeding?._analysisObjectsForPicker(this._pickerObjects);
    return undefined;
  }

  /**
   * Type, caption, ticks and feeds come from the current state, the rest from the configuration. A
   * choropleth has no cluster box, so clusterChecked is null there instead of false.
   */
  save(): LayerState {
    const { feedMap, checkable, configable, sortable, showLegend } = this._config;
    const isChoropleth = this._vizType === layerTypes.VIZ_TYPE_CHOROPLETH;
    return {
      vizType: this._vizType,
      feedMap,
      feeding: this._feeding?.save(),
      title: this.title(),
      checked: this._isTicked,
      checkable,
      configable,
      expand: this._isExpanded,
      sortable,
      titleText: this._caption,
      clusterChecked: isChoropleth ? null : this._isClustered,
      showLegend,
      showIconDom: this.showIcon(),
    };
  }

  /** Takes over what a saved layer has besides its configuration. */
  restore({ showIconDom, titleText, checked, clusterChecked }: LayerState): void {
    if (showIconDom) {
      this.setIcon(this._vizType);
      this.showIcon(true);
    }
    if (titleText !== undefined) {
      this._setCaption(titleText);
    }
    // A state without checked counts as unticked. _tick() raises nothing, so the owner is not told
    // of a hidden layer here.
    if (!checked) {
      this._tick(false);
    }
    if (clusterChecked) {
      this._isClustered = true;
      // The key has to equal a setting's id: 'marker' gives 'markerCluster'. Updating the box
      // raises no event, which is why the flag is set by hand.
      this._properties?.update({ [`${this._vizType}Cluster`]: true });
    }
  }

  override _createChildControlPanel(panel$: Wrapped): void {
    const { feedMap, feeding = [], feedingPanel, showLegend } = this._config;
    const vizType = this._vizType;
    // Attaches the new element at once, so the order of the calls below is the order on the
    // screen.
    const holder = (name: string) => this._part(name).appendTo(panel$);

    new WidgetTitle(panel$, { title: `${LangManager.get('VIZ_MAPBUILDER_DATA_POINTS')}: ` });
    holder('chartType-icon-title').append(this._caption$.text(this._caption));
    this._dataPoint = new WidgetDataPoint(holder('datapointchooser'), { selected: vizType });
    this._feeding = new WidgetFeeding(holder('feeding'), {
      feedMap,
      vizType,
      feeding,
      feedingPanel,
    });
    // Hands over objects that were set before this widget existed.
    this._feeding._analysisObjectsForPicker(this._pickerObjects);
    this._properties = new WidgetProperties(holder('properites'), {
      settings: UIHelper.getAvailableSettings(vizType),
      showLegend,
    });
    this._listenToWidgets(this._dataPoint, this._feeding, this._properties);
  }

  private _listenToWidgets(
    dataPoint: WidgetDataPoint,
    feeding: WidgetFeeding,
    properties: WidgetProperties,
  ): void {
    feeding.addEventListener(FeedingShelfEvent.FEEDING_CHANGED, () =>
      this._raiseWithIdx(FeedingShelfEvent.FEEDING_CHANGED),
    );
    feeding.addEventListener(GeoEvent.ACTION_CHANGED, ({ data }: Event<object>) =>
      this._raiseWithIdx(GeoEvent.ACTION_CHANGED, data),
    );
    // The request already names the feed and the place to open at; it is sent on without a section
    // index.
    feeding.addEventListener(FeedEvent.REQUEST_FEED, (event) => this._dispatchEvent(event));
    dataPoint.addEventListener(
      GeoEvent.CHANGE_LAYER_VIZTYPE,
      ({ data }: Event<{ vizType: string }>) => this._changeVizType(data.vizType),
    );
    if (this._config.showLegend) {
      for (const type of [GeoEvent.SHOW_LEGEND, GeoEvent.HIDE_LEGEND]) {
        properties.addEventListener(type, () => this._raiseWithIdx(type));
      }
    }
    properties.addEventListener(
      GeoEvent.CHANGE_VIZ_PROPERITIES,
      ({ data }: Event<{ value: boolean }>) => {
        // Remembered for save(), since the widget is not asked for the state of its boxes.
        this._isClustered = data.value;
        this._raiseWithIdx(GeoEvent.CHANGE_VIZ_PROPERITIES, data);
      },
    );
  }

  /** What the new type takes of the old feeds stays. */
  private _changeVizType(vizType: string): void {
    // The button of the current type raises the event too; without this test a click on it would
    // rebuild everything.
    if (vizType === this._vizType) {
      return;
    }
    // Has to be read before update(), which destroys the shelves. Feeds whose id has no shelf in
    // the new type are dropped when the new shelves are filled.
    const feeding = this.getFeeds();
    this._vizType = vizType;
    // The boxes are made anew below with clustering off, and the flag has to agree with them.
    this._isClustered = false;
    this._setCaption(LangManager.get(layerTypes.captionKeyOf(vizType)));
    this.setIcon(vizType);
    this.update({ vizType, feeding });
    this._properties?.changeSetting(UIHelper.getAvailableSettings(vizType));
    this._raiseWithIdx(GeoEvent.CHANGE_LAYER_VIZTYPE, { vizType });
    // Filling the shelves is silent, so the change of feeds is announced here, after the new type
    // is known to the owner.
    this._raiseWithIdx(FeedingShelfEvent.FEEDING_CHANGED);
  }

  private _setCaption(caption: string): void {
    this._caption = caption;
    this._caption$.text(caption);
  }
}
export default GeoVizLayerSection;
