import Common from '../../impls/Common.ts';
import GlobalConstants from '../GlobalConstants.ts';
import LegendGroup from '../legend.ts';
import Stack from './layout/Stack.ts';
import CommonLegend from './legend/Common.ts';

/** The place for the legends of a chart. */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.legend',
        type: GlobalConstants.Type.Container,
        name: 'legend',
        description: 'Settings for the legend area',
        properties: {
          layout: {
            supportedValueType: 'Object',
            supportedValues: {
              position: {
                supportedValueType: 'String',
                supportedValues: ['top', 'bottom', 'right', 'left'],
                defaultValue: 'right',
                description: 'Set the position of the legend area',
              },
              priority: {
                supportedValueType: 'Int',
                defaultValue: 1,
                isExported: false,
                description: 'Set the priority of the position for the legend area',
              },
            },
            description: 'Settings for the layout of the legend area',
          },
        },
        css: {},
        configure: null,
        fn: LegendGroup,
      },
    ],
  },
  Stack,
  CommonLegend,
);
