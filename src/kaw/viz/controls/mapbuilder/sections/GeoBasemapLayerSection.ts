/*
 * Builds the panel that chooses the base map: a list of providers and, beneath it, a picker of
 * styles. Picking a provider raises an event with its name, then shows the styles if it is ESRI
 * and hides them otherwise. A click on a style comes from the style widget and is passed on as it
 * is, so an owner has only this section to listen to.
 */
import LangManager from '../../common/managers/LangManager.ts';
import className from '../../common/utils/className.ts';
import GeoEvent from '../events/GeoEvent.ts';
import type { Wrapped } from '../widgets/WidgetBase.ts';
import WidgetESRIMapStyle from '../widgets/WidgetESRIMapStyle.ts';
import WidgetTitle from '../widgets/WidgetTitle.ts';
import SectionBase, { type SectionConfig } from './SectionBase.ts';

interface Config extends SectionConfig {
  providers: readonly string[];
  defaultProvider: string;
}

const WITH_STYLES = 'ESRI';

/** The map beneath the data: who provides it, and in which style. */
export class GeoBasemapLayerSection extends SectionBase<Config> {
  static {
    className(this, 'kaw.viz.controls.geo.sections.GeoBasemapLayerSection');
  }

  override _createChildControlPanel(panel$: Wrapped): void {
    const { providers, defaultProvider } = this._config;
    const text = `${LangManager.get('VIZ_MAPBUILDER_PROVIDERS')}:`;
    const styles$ = this._part('map-style-holder').toggle(defaultProvider === WITH_STYLES);
    // The default is selected before the change handler is bound, and val() fires no change event,
    // so building the panel raises nothing.
    const list$ = this._part('providers', 'select')
      .attr('id', 'combobox')
      .append(...providers.map((provider) => new Option(provider, provider)))
      .val(defaultProvider)
      .on('change', () => {
        const basemapProvider = String(list$.val());
        this._raise(GeoEvent.CHANGE_BASEMAP_PROVIDER, { basemapProvider });
        styles$.toggle(basemapProvider === WITH_STYLES);
      });

    new WidgetTitle(panel$, { title: LangManager.get('VIZ_MAPBUILDER_MAP') });
    this._part('map-provider')
      .append(this._part('section-sub-title-text').text(text), list$)
      .appendTo(panel$);
    // The picker is built even while hidden, so a later switch to ESRI only has to show it.
    new WidgetESRIMapStyle(styles$.appendTo(panel$)).addEventListener(
      GeoEvent.CHANGE_BASEMAP_TYPE,
      (event) => this._dispatchEvent(event),
    );
  }
}
export default GeoBasemapLayerSection;
