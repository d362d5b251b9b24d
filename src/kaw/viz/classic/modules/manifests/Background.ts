/*
 * Declares the background module: a fill with an optional drawing effect, and a border whose four
 * sides can be shown one by one. Helpers build the repeated entries, and the result goes to Common
 * with the class that draws it. By default the fill is transparent and all four sides of the
 * border are visible.
 */
import Common from '../../impls/Common.ts';
import type { PropertyDefinition, PropertyDefinitions } from '../../manifests/types.ts';
import Background from '../Background.ts';
import GlobalConstants from '../GlobalConstants.ts';

/**
 * Holds nested settings and has no default itself, since each setting inside brings its own.
 */
const group = (description: string, supportedValues: PropertyDefinitions): PropertyDefinition => ({
  supportedValueType: 'Object',
  supportedValues,
  description,
});

/**
 * The default is fixed at true, so a part that should start hidden cannot be declared with this
 * helper.
 */
const visible = (what: string): PropertyDefinition => ({
  supportedValueType: 'Boolean',
  defaultValue: true,
  description: `Set the visibility of the ${what}.`,
});

/**
 * A side has nothing but its visibility. Colour and width are declared once on the border and hold
 * for all sides. For 'left' this gives a group described as "Settings for the left border".
 */
const line = (side: string) =>
  group(`Settings for the ${side} border`, { visible: visible(`${side} border`) });

export default Common({
  module: [
    {
      id: 'kaw.viz.modules.background',
      type: GlobalConstants.Type.Supplementary,
      name: 'background',
      description: 'Settings for the background',
      properties: {
        visible: visible('background'),
        drawingEffect: {
          supportedValueType: 'String',
          supportedValues: ['normal', 'glossy'],
          defaultValue: 'normal',
          description: 'Set the drawing effect of the background.',
        },
        direction: {
          supportedValueType: 'String',
          supportedValues: ['horizontal', 'vertical'],
          defaultValue: 'vertical',
          description: 'Set the direction of the drawing effect.',
        },
        color: {
          supportedValueType: 'String',
          defaultValue: 'transparent',
          description: 'Set the color of the background.',
        },
        border: group('Settings for the border', {
          stroke: {
            supportedValueType: 'String',
            defaultValue: '#d8d8d8',
            description: 'Set the color of the border.',
          },
          strokeWidth: {
            supportedValueType: 'Int',
            defaultValue: 1,
            description: 'Set the width of the border in pixels.',
          },
          left: line('left'),
          right: line('right'),
          top: line('top'),
          bottom: line('bottom'),
        }),
      },
      css: {
        '.v-background-body': { description: 'Define the style for the background', value: {} },
      },
      configure: null,
      fn: Background,
    },
  ],
});
