/*
 * Declares the column plot, which adds only formatting rules to the shared bar manifest and is
 * itself the base of the stacked columns.
 */
import Common from '../../../impls/Common.ts';
import VerticalBar from '../../verticalbar.ts';
import BarBase from './BarBase.ts';
import plotSettings from './plotSettings.ts';

const { formatRules } = plotSettings;

export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.verticalbar',
        name: 'vertical bar',
        base: 'kaw.viz.modules.xy.bar.base',
        properties: { formatRules },
        fn: VerticalBar,
      },
    ],
  },
  BarBase,
);
