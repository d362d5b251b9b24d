/*
 * Shows the four ESRI styles as icons with titles. A click marks the icon and raises the style's
 * name for the owner to apply. No style is marked until one is clicked.
 */
import CSSConst from '../../common/constants/CSSConst.ts';
import LangManager from '../../common/managers/LangManager.ts';
import className from '../../common/utils/className.ts';
import GeoEvent from '../events/GeoEvent.ts';
import WidgetBase, { type Wrapped } from './WidgetBase.ts';
import WidgetTitle from './WidgetTitle.ts';

const SELECTED = `${CSSConst.MAPBUILDER_PREFIX}map-style-esri-icon-selected`;
/**
 * Each entry pairs the key of the title with the name that is sent in the event. The name is also
 * part of the icon's class, so 'topo' needs a matching map-style-esri-topo rule.
 */
const STYLES = [
  ['VIZ_MAPBUILDER_ESRI_MAP_STYLE_MAP', 'topo'],
  ['VIZ_MAPBUILDER_ESRI_MAP_STYLE_SATELLITE', 'satellite'],
  ['VIZ_MAPBUILDER_ESRI_MAP_STYLE_TERRAIN', 'national-geographic'],
  ['VIZ_MAPBUILDER_ESRI_MAP_STYLE_STREETS', 'streets'],
] as const;

/** The styles of the base map. */
export class WidgetESRIMapStyle extends WidgetBase {
  static {
    className(this, 'kaw.viz.controls.geo.widgets.WidgetESRIMapStyle');
  }

  constructor(container$: Wrapped) {
    super(container$);
    container$.addClass(`${CSSConst.MAPBUILDER_PREFIX}map-styles`);
    new WidgetTitle(container$, { title: 'STYLES' });
    this._part('map-styles-container')
      .append(...STYLES.map(([key, basemapType]) => this._createStyle(key, basemapType)))
      .appendTo(container$);
  }

  private _createStyle(key: string, basemapType: string): Wrapped {
    const icon$ = this._part(`map-style-esri-${basemapType} map-style-esri-icon`).on(
      'click',
      () => {
        // Searches the whole container, not just this entry, because the old mark sits on another
        // style's icon.
        this._container$.find(`.${SELECTED}`).removeClass(SELECTED);
        icon$.addClass(SELECTED);
        this._raise(GeoEvent.CHANGE_BASEMAP_TYPE, { basemapType });
      },
    );
    const title$ = this._part('map-style-title').text(`${LangManager.get(key)}: `);
    return this._part('map-style').append(title$, icon$);
  }
}
export default WidgetESRIMapStyle;
