import HeatMapFeeds from '../../feeds/HeatMap.ts';
import Common from '../../impls/Common.ts';
import GlobalConstants from '../GlobalConstants.ts';
import HeatMap from '../heatmap.ts';
import rangeSettings from './rangeSettings.ts';
import plotSettings from './xy/plotSettings.ts';

/** Declares the plot of heat maps. */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.heatmap',
        type: GlobalConstants.Type.Chart,
        name: 'heatmap',
        properties: rangeSettings,
        events: plotSettings.events,
        feeds: { id: 'heatMap' },
        configure: null,
        fn: HeatMap,
      },
    ],
  },
  HeatMapFeeds,
);
