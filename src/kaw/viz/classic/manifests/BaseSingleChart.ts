import Common from '../impls/Common.ts';
import XYContainer from '../modules/manifests/XYContainer.ts';
import BaseChart from './BaseChart.ts';

/** The frame of charts with one plot. */
export default Common(
  {
    viz: [
      {
        id: 'zol/base/single',
        base: 'zol/base',
        name: 'IDS_BASESINGLECHART',
        isBuiltIn: true,
        abstract: true,
        modules: {
          root: {
            configure: { propertyCategory: 'general' },
            modules: {
              main: {
                id: 'kaw.viz.modules.xycontainer',
                configure: {
                  propertyCategory: 'xyContainer',
                  properties: { layout: { position: 'center', priority: 10 } },
                },
              },
            },
          },
        },
      },
    ],
  },
  BaseChart,
  XYContainer,
);
