/*
 * Declares the stacked waterfall on the xy base, adding its direction, totals, subtotals and the
 * gap between columns to the usual animation, tooltip and formatting rules.
 */
import Common from '../../../impls/Common.ts';
import StackedWaterfall from '../../stackedwaterfall.ts';
import Base from './Base.ts';
import plotSettings from './plotSettings.ts';

const { animation, formatRules, tooltip } = plotSettings;

/**
 * The default barGap of 0 lies below 5, so the gap is left to the chart; 4 has the same effect,
 * while 5 is the least value that can count. Total and subtotals are both off by default and are
 * set apart from each other: the total follows the last category, a subtotal each outermost
 * member.
 */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.stackedwaterfall',
        name: 'stacked waterfall',
        base: 'kaw.viz.modules.xy.base',
        properties: {
          isHorizontal: {
            supportedValueType: 'Boolean',
            defaultValue: false,
            isExported: false,
            description: 'Set whether the columns are bars, which run to the right.',
          },
          isShowTotal: {
            supportedValueType: 'Boolean',
            defaultValue: false,
            description: 'Set whether a total follows the last category.',
          },
          subtotal: {
            supportedValueType: 'Object',
            supportedValues: {
              visible: {
                supportedValueType: 'Boolean',
                defaultValue: false,
                description:
                  'Set whether a subtotal follows each member of the outermost dimension.',
              },
            },
            description: 'Settings for subtotals.',
          },
          barGap: {
            supportedValueType: 'PositiveInt',
            defaultValue: 0,
            description:
              'Set the gap between columns in pixels. One below 5, or too large, is left to the chart.',
          },
          animation,
          tooltip,
          formatRules,
        },
        fn: StackedWaterfall,
      },
    ],
  },
  Base,
);
