/*
 * Declares the horizontal line under its own id, with the plot function of the line manifest.
 */
import Common from '../../../impls/Common.ts';
import Line from '../../line.ts';
import LineManifest from './Line.ts';

export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.horizontalline',
        name: 'horizontalline',
        base: 'kaw.viz.modules.line',
        fn: Line,
      },
    ],
  },
  LineManifest,
);
