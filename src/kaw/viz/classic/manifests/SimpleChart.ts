import Common from '../impls/Common.ts';
import Interaction from '../modules/manifests/controller/Interaction.ts';
import Dock from '../modules/manifests/layout/Dock.ts';
import RootContainer from '../modules/manifests/RootContainer.ts';
import Title from '../modules/manifests/Title.ts';
import Tooltip from '../modules/manifests/Tooltip.ts';
import XYContainer from '../modules/manifests/XYContainer.ts';

/** The frame of charts that need no legend. */
export default Common(
  {
    viz: [
      {
        id: 'zol/simple',
        name: 'IDS_SIMPLECHART',
        isBuiltIn: true,
        abstract: true,
        modules: {
          root: {
            id: 'kaw.viz.modules.rootContainer',
            configure: { propertyCategory: 'general' },
            modules: {
              title: {
                id: 'kaw.viz.modules.title',
                configure: {
                  propertyCategory: 'title',
                  properties: { layout: { position: 'top', priority: 0 } },
                },
              },
              main: {
                id: 'kaw.viz.modules.xycontainer',
                configure: {
                  propertyCategory: 'xyContainer',
                  properties: { layout: { position: 'center', priority: 10 } },
                },
              },
              layout: { id: 'kaw.viz.modules.layout.dock' },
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
        dependencies: {
          attributes: [],
          events: [
            {
              sourceModule: 'root.main.plot',
              type: 'initialized.interaction',
              targetModule: 'root.interaction',
              listener: 'initialize',
            },
          ],
        },
      },
    ],
  },
  RootContainer,
  Title,
  XYContainer,
  Dock,
  Interaction,
  Tooltip,
);
