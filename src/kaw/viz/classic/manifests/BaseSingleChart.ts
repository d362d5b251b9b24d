import Common from '../impls/Common.ts';
import Interaction from '../modules/manifests/controller/Interaction.ts';
import Pan from '../modules/manifests/controller/Pan.ts';
import Pinch from '../modules/manifests/controller/Pinch.ts';
import Tooltip from '../modules/manifests/Tooltip.ts';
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
              pinch: { id: 'kaw.viz.modules.controller.pinch', configure: { clientID: 'main' } },
              pan: { id: 'kaw.viz.modules.controller.pan', configure: { clientID: 'main' } },
              interaction: {
                id: 'kaw.viz.modules.controller.interaction',
                configure: { propertyCategory: 'interaction' },
              },
              tooltip: {
                id: 'kaw.viz.chart.elements.Tooltip',
                configure: { propertyCategory: 'tooltip' },
              },
            },
          },
        },
      },
    ],
  },
  BaseChart,
  XYContainer,
  Pinch,
  Pan,
  Interaction,
  Tooltip,
);
