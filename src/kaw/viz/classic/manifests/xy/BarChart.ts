/*
 * Describes the chart type whose bars lie: the value axis runs along the bottom and the category
 * axis down the left, both from the same axis module with different properties. The type stands on
 * a base for single charts and puts the axes, the plot and its data labels side by side in one
 * inner module. The labels listen for the plot's "initialized" event, so they are shown once the
 * bars are there.
 */
import Common from '../../impls/Common.ts';
import Axis from '../../modules/manifests/Axis.ts';
import DataLabel from '../../modules/manifests/DataLabel.ts';
import Bar from '../../modules/manifests/xy/Bar.ts';
import BaseSingleChart from '../BaseSingleChart.ts';

/**
 * The paths under dependencies follow the nesting of the aliases: root.main.plot is the plot
 * inside main inside root, so a renamed alias has to be renamed there too.
 */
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
                  xAxis: {
                    id: 'kaw.viz.modules.axis',
                    configure: {
                      propertyCategory: 'xAxis',
                      properties: { type: 'value', position: 'bottom' },
                    },
                  },
                  yAxis: {
                    id: 'kaw.viz.modules.axis',
                    configure: {
                      propertyCategory: 'yAxis',
                      properties: { type: 'category', position: 'left' },
                    },
                    data: { aa: [1] },
                  },
                  plot: {
                    id: 'kaw.viz.modules.bar',
                    configure: { propertyCategory: 'plotArea' },
                  },
                  dataLabel: {
                    id: 'kaw.viz.modules.datalabel',
                    configure: {
                      propertyCategory: 'dataLabel',
                      properties: { orientation: 'horizontal' },
                    },
                  },
                },
              },
            },
          },
        },
        dependencies: {
          events: [
            {
              sourceModule: 'root.main.plot',
              type: 'initialized',
              targetModule: 'root.main.dataLabel',
              listener: 'showLabel',
            },
          ],
        },
      },
    ],
  },
  BaseSingleChart,
  Axis,
  Bar,
  DataLabel,
);
