/*
 * Declares stacked columns as the column manifest plus a mode of their own, whose description
 * names the chart: 'Set the display mode for stacked vertical bar charts'.
 */
import Common from '../../../impls/Common.ts';
import StackedVerticalBar from '../../stackedverticalbar.ts';
import plotSettings from './plotSettings.ts';
import VerticalBar from './VerticalBar.ts';

export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.stackedverticalbar',
        name: 'stacked vertical bar',
        base: 'kaw.viz.modules.verticalbar',
        properties: { mode: plotSettings.mode('stacked vertical bar charts') },
        fn: StackedVerticalBar,
      },
    ],
  },
  VerticalBar,
);
