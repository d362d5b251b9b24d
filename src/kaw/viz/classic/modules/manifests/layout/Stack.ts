/*
 * Declares the stack layout on the same abstract base as the dock layout, adding its own function.
 */
import Common from '../../../impls/Common.ts';
import Stack from '../../layout/Stack.ts';
import Base from './Base.ts';

export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.layout.stack',
        base: 'kaw.viz.modules.layout.base',
        name: 'stack',
        description: 'The stack layout algorithm',
        fn: Stack,
      },
    ],
  },
  Base,
);
