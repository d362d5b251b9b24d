/*
 * Names the events that layer sections, the base map section, the settings menu and the map
 * builder exchange. Two lists group them: those the builder passes on from a section with the
 * layer's index, and all those of the map for the host. The lists read the constants while the
 * class is being set up, so each constant must stand above them.
 */
import Event from '../../common/events/Event.ts';
import className from '../../common/utils/className.ts';

/** What the map builder and its parts tell. */
export class GeoEvent<Data = unknown> extends Event<Data> {
  static readonly ADD_LAYER = 'addLayer';
  static readonly SHOW_LAYER = 'showLayer';
  static readonly HIDE_LAYER = 'hideLayer';
  static readonly EXPAND_SECTION = 'expandSection';
  /**
   * Closes the section's panel; HIDE_LAYER is a separate event.
   */
  static readonly HIDE_SECTION = 'hideSection';
  static readonly DELETE_LAYER = 'deleteLayer';
  /**
   * From a section the positions count from the top of the list, but from the map builder they are
   * layer indices, counted from the bottom.
   */
  static readonly REORDER_LAYER = 'reorderLayer';
  static readonly CHANGE_LAYER_VIZTYPE = 'changeLayerVizType';
  static readonly CHANGE_BASEMAP_PROVIDER = 'changeBasemapProvider';
  static readonly UPDATE_LAYER_DATA = 'updateLayerData';
  static readonly RENAME_LAYER = 'renameLayer';
  /**
   * Handled within the map builder and, like the section events, in neither list.
   */
  static readonly DISPLAY_SETTINGMENU = 'displaySettingMenu';
  static readonly SHOW_LEGEND = 'showLegend';
  static readonly HIDE_LEGEND = 'hideLegend';
  static readonly CHANGE_VIZ_PROPERITIES = 'changeVizProperties';
  static readonly CHANGE_BASEMAP_TYPE = 'changeBaseMapType';
  static readonly ACTION_CHANGED = 'actionChanged';

  /** What a layer's section tells, and the map builder with the layer's index. */
  static readonly OF_LAYER: readonly string[] = [
    GeoEvent.SHOW_LAYER,
    GeoEvent.HIDE_LAYER,
    GeoEvent.SHOW_LEGEND,
    GeoEvent.HIDE_LEGEND,
    GeoEvent.CHANGE_VIZ_PROPERITIES,
    GeoEvent.CHANGE_LAYER_VIZTYPE,
    GeoEvent.ACTION_CHANGED,
  ];

  /** All that the map builder tells. */
  static readonly OF_MAP: readonly string[] = [
    ...GeoEvent.OF_LAYER,
    GeoEvent.ADD_LAYER,
    GeoEvent.DELETE_LAYER,
    GeoEvent.REORDER_LAYER,
    GeoEvent.UPDATE_LAYER_DATA,
    GeoEvent.CHANGE_BASEMAP_PROVIDER,
    GeoEvent.CHANGE_BASEMAP_TYPE,
  ];

  static {
    className(this, 'kaw.viz.controls.geo.events.GeoEvent');
  }
}
export default GeoEvent;
