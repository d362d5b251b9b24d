/*
 * Declares the concrete container that renders to a div; its base must match the id in
 * BaseContainer, which is passed along and holds the layout settings.
 */
import Common from '../../impls/Common.ts';
import DivContainer from '../DivContainer.ts';
import GlobalConstants from '../GlobalConstants.ts';
import BaseContainer from './BaseContainer.ts';

export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.divcontainer',
        base: 'kaw.viz.modules.basecontainer',
        renderto: GlobalConstants.RenderTo.DIV,
        name: 'DivContainer',
        description: 'Settings for the modular unit of the div container.',
        fn: DivContainer,
      },
    ],
  },
  BaseContainer,
);
