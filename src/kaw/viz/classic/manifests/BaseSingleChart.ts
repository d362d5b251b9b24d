import Common from '../impls/Common.ts';
import Pan from '../modules/manifests/controller/Pan.ts';
import Pinch from '../modules/manifests/controller/Pinch.ts';
import XYContainer from '../modules/manifests/XYContainer.ts';
import BaseChart from './BaseChart.ts';
import interactive from './interactive.ts';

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
              ...interactive.modules,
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
  interactive.bundle,
);
