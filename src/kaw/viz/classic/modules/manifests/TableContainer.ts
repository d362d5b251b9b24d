/*
 * Describes the container that repeats a chart in a table of cells, and passes it to Common with
 * no further manifest. Unlike modules that refer to feeds by id, it defines its feed in place
 * through define.dimension. Its settings cover how dimensions are split into columns and how much
 * room the padding between cells gets.
 */
import define from '../../feeds/define.ts';
import Common from '../../impls/Common.ts';
import GlobalConstants from '../GlobalConstants.ts';
import TableContainer from '../tablecontainer.ts';

/**
 * Type gives the module's kind; from Event just the desc of the two tooltip events is used.
 */
const { Event, Type } = GlobalConstants;

/**
 * Two settings bear on padding: cellPadding is a length in pixels, 15 by default, and
 * paddingThreshold is a share, so 0.2 stands for a fifth of the area. Keep the units apart when
 * changing either.
 */
export default Common({
  module: [
    {
      id: 'kaw.viz.modules.tablecontainer',
      type: Type.Container,
      name: 'table container',
      description: 'Settings for the subcharts layout of multiple charts.',
      properties: {
        mergeDataRange: {
          supportedValueType: 'String',
          supportedValues: ['ANY DATA RANGE NAME'],
          isExported: false,
          description: 'Set the names of the data ranges that all charts share.',
        },
        numberOfDimensionsInColumn: {
          supportedValueType: 'PositiveInt',
          defaultValue: 1,
          isExported: true,
          description: 'Set how many of the last dimensions make the columns.',
        },
        cellPadding: {
          supportedValueType: 'PositiveInt',
          defaultValue: 15,
          isExported: true,
          description: 'Set the padding between the charts in pixels. Small charts have 2.',
        },
        paddingThreshold: {
          supportedValueType: 'Number',
          defaultValue: 0.2,
          isExported: false,
          description: 'Set the largest share of the area that the padding may take.',
        },
      },
      events: { showTooltip: Event.TooltipShow.desc, hideTooltip: Event.TooltipHide.desc },
      css: null,
      feeds: [
        define.dimension('multiplier', 'Chart Multiplier', {
          min: 1,
          max: 1,
          aaIndex: 1,
          acceptMND: 0,
        }),
      ],
      fn: TableContainer,
    },
  ],
});
