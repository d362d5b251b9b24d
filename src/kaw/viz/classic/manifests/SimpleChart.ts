import Common from '../impls/Common.ts';
import Dock from '../modules/manifests/layout/Dock.ts';
import RootContainer from '../modules/manifests/RootContainer.ts';
import Title from '../modules/manifests/Title.ts';
import XYContainer from '../modules/manifests/XYContainer.ts';
import interactive from './interactive.ts';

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
              ...interactive.modules,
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
  interactive.bundle,
);
