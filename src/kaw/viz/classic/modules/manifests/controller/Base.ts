/*
 * Declares the abstract controller that the gesture controllers name as their base. It has no fn,
 * so it supplies just the common type and renderto.
 */
import Common from '../../../impls/Common.ts';
import GlobalConstants from '../../GlobalConstants.ts';

export default Common({
  module: [
    {
      id: 'kaw.viz.modules.controller.base',
      type: GlobalConstants.Type.Controller,
      renderto: GlobalConstants.RenderTo.NONE,
      name: 'controller base module',
      abstract: true,
      properties: null,
      events: null,
      feeds: null,
      configure: null,
    },
  ],
});
