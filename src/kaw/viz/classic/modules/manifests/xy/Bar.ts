import Common from '../../../impls/Common.ts';
import Bar from '../../bar.ts';
import BarBase from './BarBase.ts';
import formatRules from './formatRules.ts';

export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.bar',
        name: 'bar',
        base: 'kaw.viz.modules.xy.bar.base',
        properties: { formatRules },
        fn: Bar,
      },
    ],
  },
  BarBase,
);
