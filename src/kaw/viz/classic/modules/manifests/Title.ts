/*
 * Describes the module for the main title of a chart and passes it to Common with no further
 * manifest. The settings cover whether the title is shown, its text and its alignment, plus a
 * layout group that is not exported. Fonts and fill are not properties here; they are given as css
 * for the label.
 */
import Common from '../../impls/Common.ts';
import GlobalConstants from '../GlobalConstants.ts';
import Title from '../Title.ts';

/**
 * The title starts out hidden and without text, so an application has to set both visible and text
 * to get one. A null text means none was given, which stays distinct from a text that was set on
 * purpose. The alignment is limited to its three listed values, while position in the layout group
 * is a free String with no list. The css key needs both classes on the same element to match.
 */
export default Common({
  module: [
    {
      id: 'kaw.viz.modules.title',
      type: GlobalConstants.Type.Supplementary,
      name: 'title',
      description: 'Settings for the main title',
      properties: {
        visible: {
          supportedValueType: 'Boolean',
          defaultValue: false,
          description: 'Set the visibility of the main title',
        },
        text: {
          supportedValueType: 'String',
          defaultValue: null,
          description: 'Set the text of the main title',
        },
        alignment: {
          supportedValueType: 'String',
          supportedValues: ['left', 'center', 'right'],
          defaultValue: 'center',
          description: 'Set the alignment of the main title',
        },
        layout: {
          supportedValueType: 'Object',
          supportedValues: {
            position: {
              supportedValueType: 'String',
              defaultValue: 'right',
              description: 'Set the position of the title',
            },
            priority: {
              supportedValueType: 'Int',
              defaultValue: 0,
              isExported: false,
              description: 'Set the priority of the position for the title',
            },
          },
          isExported: false,
          description: 'Settings for layout of title',
        },
      },
      css: {
        '.viz-title-label.v-title': {
          description: 'Define the style for the title label',
          value: {
            'font-family': "'Open Sans', Arial, Helvetica, sans-serif",
            'font-size': '16px',
            'font-weight': 'bold',
            fill: '#333333',
            'font-style': 'normal',
          },
        },
      },
      configure: null,
      fn: Title,
    },
  ],
});
