/*
 * Declares the layout settings that containers inherit: padding, gaps between modules and the
 * order in which axes give up their texts. The entry is abstract and names no implementing class;
 * a concrete container refers to it by its id as base and adds its own. Dock and Background are
 * handed to Common along with it.
 */
import Common from '../../impls/Common.ts';
import type { PropertyDefinition } from '../../manifests/types.ts';
import GlobalConstants from '../GlobalConstants.ts';
import Background from './Background.ts';
import Dock from './layout/Dock.ts';

/**
 * Without a second argument the default is undefined. The four single sides use this, so they
 * declare no value that would compete with the common padding of 24, while a default of 0 would
 * look like a deliberate choice of no padding.
 */
const pixels = (description: string, defaultValue?: number): PropertyDefinition => ({
  supportedValueType: 'Int',
  defaultValue,
  description,
});

/** What the tops of all charts have in common. */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.basecontainer',
        abstract: true,
        type: GlobalConstants.Type.Container,
        name: 'BaseContainer',
        description: 'Settings for the modular unit of the base container.',
        properties: {
          layout: {
            supportedValueType: 'Object',
            supportedValues: {
              adjustPolicy: {
                supportedValueType: 'String',
                isExported: false,
                description: 'Set what happens when modules ask for other sizes than they got.',
              },
              padding: pixels('Set the padding of the chart in pixels.', 24),
              paddingTop: pixels('Set the top padding in pixels.'),
              paddingLeft: pixels('Set the left padding in pixels.'),
              paddingRight: pixels('Set the right padding in pixels.'),
              paddingBottom: pixels('Set the bottom padding in pixels.'),
              vgap: pixels('Set the gap after modules on the left and right in pixels.', 8),
              hgap: pixels('Set the gap after modules at the top and bottom in pixels.', 8),
              hideAxisTitleFirst: {
                supportedValueType: 'Boolean',
                defaultValue: true,
                description: 'Set whether axes hide their titles before their labels.',
              },
            },
            description: 'Settings for the layout of the chart.',
          },
        },
        configure: null,
      },
    ],
  },
  Dock,
  Background,
);
