import Common from '../impls/Common.ts';
import Legend from '../modules/manifests/Legend.ts';
import Dock from '../modules/manifests/layout/Dock.ts';
import RootContainer from '../modules/manifests/RootContainer.ts';
import Title from '../modules/manifests/Title.ts';

/** The frame of all charts. */
export default Common(
  {
    viz: [
      {
        id: 'zol/base',
        name: 'IDS_BASECHART',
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
              layout: { id: 'kaw.viz.modules.layout.dock' },
              legends: {
                id: 'kaw.viz.modules.legend',
                configure: {
                  propertyCategory: 'legendGroup',
                  properties: { layout: { position: 'right', priority: 1, alignment: 'right' } },
                },
                modules: {
                  layout: { id: 'kaw.viz.modules.layout.stack' },
                  legend: {
                    id: 'kaw.viz.modules.legend.common',
                    configure: { propertyCategory: 'legend', properties: { layout: { order: 0 } } },
                  },
                },
              },
            },
          },
        },
        dependencies: { attributes: [], events: [] },
      },
    ],
  },
  RootContainer,
  Title,
  Dock,
  Legend,
);
