/*
 * Declares the dock layout, which leaves type and renderto to the abstract layout it names as its
 * base.
 */
import Common from '../../../impls/Common.ts';
import Dock from '../../layout/Dock.ts';
import Base from './Base.ts';

export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.layout.dock',
        base: 'kaw.viz.modules.layout.base',
        name: 'dock',
        description: 'The dock layout algorithm',
        fn: Dock,
      },
    ],
  },
  Base,
);
