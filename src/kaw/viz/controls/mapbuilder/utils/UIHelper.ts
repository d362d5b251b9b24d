/*
 * Holds the table of check boxes that each layer type offers and hands out copies of its records.
 * The property widget turns them into rows, and their event names decide what a click raises.
 */
import LangManager from '../../common/managers/LangManager.ts';
import className from '../../common/utils/className.ts';
import GeoEvent from '../events/GeoEvent.ts';

/** A check box for a layer, and what ticking it raises. */
export interface LayerSetting {
  id: string;
  name: string;
  type: string;
  value: boolean;
  /**
   * The legend record uses this pair, one event per state; the cluster records use the single
   * event below, which is sent with id and value.
   */
  checkedEvent?: string;
  uncheckedEvent?: string;
  event?: string;
}

const legend: LayerSetting = {
  id: 'legendVisible',
  name: 'VIZ_MAPBUILDER_SHOW_LEGEND',
  type: 'check',
  value: true,
  checkedEvent: GeoEvent.SHOW_LEGEND,
  uncheckedEvent: GeoEvent.HIDE_LEGEND,
};
const cluster = (id: string, name: string): LayerSetting => ({
  id,
  name,
  type: 'check',
  value: false,
  event: GeoEvent.CHANGE_VIZ_PROPERITIES,
});

/**
 * The legend has to stay first in each list, because the property widget hides the first row when
 * no legend is wanted. Cluster ids are the type followed by 'Cluster', the form in which a
 * restored layer looks them up.
 */
const SETTINGS = new Map<string, readonly LayerSetting[]>([
  ['choropleth', [legend]],
  ['marker', [legend, cluster('markerCluster', 'VIZ_MAPBUILDER_MARKER_CLUSTER')]],
  ['bubble', [legend, cluster('bubbleCluster', 'VIZ_MAPBUILDER_BUBBLE_CLUSTER')]],
]);

export class UIHelper {
  static {
    className(this, 'kaw.viz.controls.geo.utils.UIHelper');
  }

  /** New records for each caller. */
  static getAvailableSettings(layerType: string): LayerSetting[] {
    const settings = SETTINGS.get(layerType);
    if (!settings) {
      // What is thrown is the looked-up message itself, not an Error object.
      throw LangManager.get('VIZ_MAPBUILDER_NOT_SUPPORT_ERROR');
    }
    // A shallow copy is enough, as the fields are strings and booleans.
    return settings.map((setting) => ({ ...setting }));
  }
}
export default UIHelper;
