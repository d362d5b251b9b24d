import Common from '../../../impls/Common.ts';
import Base from './Base.ts';

/** What all plots of bars and columns have in common. */

const enabled = (description: string) => ({
  supportedValueType: 'Boolean',
  defaultValue: true,
  description,
});

export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.xy.bar.base',
        name: 'bar',
        base: 'kaw.viz.modules.xy.base',
        abstract: true,
        properties: {
          tooltip: {
            supportedValueType: 'Object',
            supportedValues: { enabled: enabled('Set whether the tooltip is enabled.') },
            isExported: false,
            description: 'Settings for the tooltip of the plot area.',
          },
          isRoundCorner: {
            supportedValueType: 'Boolean',
            defaultValue: false,
            isExported: false,
            description: 'Set whether bars have round corners.',
          },
          animation: {
            supportedValueType: 'Object',
            supportedValues: {
              dataLoading: enabled('Set whether the first drawing is animated.'),
              dataUpdating: enabled('Set whether new data is animated.'),
              resizing: enabled('Set whether a new size is animated.'),
            },
            description: 'Settings for animations of the plot area.',
          },
        },
        css: {},
      },
    ],
  },
  Base,
);
