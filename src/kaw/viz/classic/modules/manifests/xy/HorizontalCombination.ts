/*
 * Declares the horizontal combination under its own id and name, with the same plot function as
 * the combination it builds on.
 */
import Common from '../../../impls/Common.ts';
import Combination from '../../combination.ts';
import CombinationManifest from './Combination.ts';

export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.horizontalcombination',
        name: 'horizontalcombination',
        base: 'kaw.viz.modules.combination',
        fn: Combination,
      },
    ],
  },
  CombinationManifest,
);
