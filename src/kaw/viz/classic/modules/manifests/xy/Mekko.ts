/*
 * Declares the mekko plot on top of the shared bar manifest, adding a stacking mode and formatting
 * rules.
 */
import Common from '../../../impls/Common.ts';
import Mekko from '../../mekko.ts';
import BarBase from './BarBase.ts';
import plotSettings from './plotSettings.ts';

const { formatRules, mode } = plotSettings;

/**
 * The orientation entry holds only a new default, 'horizontal'; its type and allowed values stand
 * in Base.
 */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.mekko',
        name: 'mekko',
        base: 'kaw.viz.modules.xy.bar.base',
        properties: {
          mode: mode('mekko charts'),
          orientation: { defaultValue: 'horizontal' },
          formatRules,
        },
        fn: Mekko,
      },
    ],
  },
  BarBase,
);
