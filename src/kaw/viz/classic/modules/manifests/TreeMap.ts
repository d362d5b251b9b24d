import TreeMapFeeds from '../../feeds/TreeMap.ts';
import Common from '../../impls/Common.ts';
import GlobalConstants from '../GlobalConstants.ts';
import TextPen from '../plot/TextPen.ts';
import TreeMap from '../treemap.ts';
import rangeSettings from './rangeSettings.ts';
import plotSettings from './xy/plotSettings.ts';

/** Declares the plot of treemaps. */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.treemap',
        type: GlobalConstants.Type.Chart,
        name: 'treemap',
        properties: rangeSettings,
        events: plotSettings.events,
        feeds: { id: 'treeMap' },
        css: {
          '.v-treemapdatalabel': {
            description: 'Define the font of the names in the rectangles',
            value: TextPen.STYLE,
          },
        },
        configure: null,
        fn: TreeMap,
      },
    ],
  },
  TreeMapFeeds,
);
