import type { ModuleManifest } from '../../../manifests/types.ts';
import type { ModuleFactory } from '../../contract.ts';

export interface Gesture {
  /** The last part of the module's id. */
  name: string;
  enable: string;
  orientation: string;
  fn: ModuleFactory;
}

/** Declares the controller of a gesture, with what its two settings are about. */
function gestureManifest({ name, enable, orientation, fn }: Gesture): ModuleManifest {
  return {
    id: `kaw.viz.modules.controller.${name}`,
    base: 'kaw.viz.modules.controller.base',
    name: 'selection',
    description: 'Settings for the drag of the chart.',
    properties: {
      enable: {
        supportedValueType: 'Boolean',
        defaultValue: true,
        isExported: false,
        description: enable,
      },
      orientation: {
        supportedValueType: 'String',
        supportedValues: ['horizontal', 'vertical', 'both'],
        defaultValue: 'both',
        isExported: false,
        description: orientation,
      },
    },
    configure: null,
    fn,
  };
}

export default gestureManifest;
