/*
 * Declares stacked bars as the bar manifest plus a mode that chooses between values as they are
 * and shares of the stack.
 */
import Common from '../../../impls/Common.ts';
import StackedBar from '../../stackedbar.ts';
import Bar from './Bar.ts';
import plotSettings from './plotSettings.ts';

export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.stackedbar',
        name: 'stacked bar',
        base: 'kaw.viz.modules.bar',
        properties: { mode: plotSettings.mode('stacked bar charts') },
        fn: StackedBar,
      },
    ],
  },
  Bar,
);
