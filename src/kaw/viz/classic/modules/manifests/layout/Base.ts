import Common from '../../../impls/Common.ts';
import GlobalConstants from '../../GlobalConstants.ts';

/** What all layouts have in common. They draw nothing. */
export default Common({
  module: [
    {
      id: 'kaw.viz.modules.layout.base',
      abstract: true,
      type: GlobalConstants.Type.Scientific.Layout,
      renderto: GlobalConstants.RenderTo.NONE,
      name: 'Abstract Layout',
      description: 'Abstract layout algorithm',
      configure: null,
      fn: null,
    },
  ],
});
