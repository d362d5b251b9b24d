/*
 * Declares the root container module, which names 'kaw.viz.modules.basecontainer' as its base and
 * is handed to Common along with the BaseContainer manifest.
 */
import Common from '../../impls/Common.ts';
import RootContainer from '../RootContainer.ts';
import BaseContainer from './BaseContainer.ts';

export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.rootContainer',
        base: 'kaw.viz.modules.basecontainer',
        name: 'rootContainer',
        description: 'Settings for the root container',
        fn: RootContainer,
      },
    ],
  },
  BaseContainer,
);
