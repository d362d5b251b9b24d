/*
 * Declares the pan controller through gestureManifest, which turns the name into the id
 * 'kaw.viz.modules.controller.pan', and passes the base manifest along.
 */
import Common from '../../../impls/Common.ts';
import Pan from '../../controller/Pan.ts';
import Base from './Base.ts';
import gestureManifest from './gestureManifest.ts';

export default Common(
  {
    module: [
      gestureManifest({
        name: 'pan',
        enable: 'Set whether panning is enabled.',
        orientation: 'Set the orientation of the panning.',
        fn: Pan,
      }),
    ],
  },
  Base,
);
