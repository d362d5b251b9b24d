/*
 * Supplies the map builder's default settings, newly built on each request: base map providers, an
 * empty feed map and panel options.
 */
import type { ConfigProvider } from '../common/config/GlobalConfig.ts';

const MapBuilderConfig: ConfigProvider = {
  instance: () => ({
    basemap: { providers: ['ESRI', 'ZARN', 'NAVTEQ'], selected: 'ESRI', changeable: true },
    feedMap: { actionGroups: [] },
    feedingPanel: {},
  }),
};

export default MapBuilderConfig;
