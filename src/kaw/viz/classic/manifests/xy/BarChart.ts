import Common from '../../impls/Common.ts';
import Bar from '../../modules/manifests/xy/Bar.ts';
import BaseSingleChart from '../BaseSingleChart.ts';

export default Common(
  {
    viz: [
      {
        id: 'viz/bar',
        base: 'zol/base/single',
        name: 'IDS_BARCHART',
        isBuiltIn: true,
        legacyDataAdapter: true,
        dataModel: 'kaw.viz.api.data.CrosstableDataset',
        modules: {
          root: {
            modules: {
              main: {
                modules: {
                  plot: {
                    id: 'kaw.viz.modules.bar',
                    configure: { propertyCategory: 'plotArea' },
                  },
                },
              },
            },
          },
        },
      },
    ],
  },
  BaseSingleChart,
  Bar,
);
