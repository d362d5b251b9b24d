/*
 * Declares the pinch controller through gestureManifest, which supplies everything but the name,
 * the two descriptions and the function.
 */
import Common from '../../../impls/Common.ts';
import Pinch from '../../controller/Pinch.ts';
import Base from './Base.ts';
import gestureManifest from './gestureManifest.ts';

export default Common(
  {
    module: [
      gestureManifest({
        name: 'pinch',
        enable: 'Enable/disable pinch.',
        orientation: 'Set orientation of pinch.',
        fn: Pinch,
      }),
    ],
  },
  Base,
);
