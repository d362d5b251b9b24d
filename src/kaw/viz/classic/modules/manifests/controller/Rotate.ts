/*
 * Declares the rotate controller through gestureManifest; Base goes to Common too, because the
 * built manifest names it as its base.
 */
import Common from '../../../impls/Common.ts';
import Rotate from '../../controller/Rotate.ts';
import Base from './Base.ts';
import gestureManifest from './gestureManifest.ts';

export default Common(
  {
    module: [
      gestureManifest({
        name: 'rotate',
        enable: 'Set whether a drag turns the chart.',
        orientation: 'Set the orientation of the turning.',
        fn: Rotate,
      }),
    ],
  },
  Base,
);
