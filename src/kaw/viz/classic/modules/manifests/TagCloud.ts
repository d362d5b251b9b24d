/*
 * Describes the plot module for tag clouds and hands it to Common with the TagCloud feeds. Its
 * properties begin with the shared range settings, less the border, and add the layout of the
 * words and a limit on how many may be cut. Events are the full shared set from plotSettings.
 */
import TagCloud from '../../feeds/TagCloud.ts';
import Common from '../../impls/Common.ts';
import GlobalConstants from '../GlobalConstants.ts';
import TagCloudModule from '../tagcloud.ts';
import rangeSettings from './rangeSettings.ts';
import plotSettings from './xy/plotSettings.ts';

/**
 * Rest destructuring drops border: the name _ merely takes it out, and settings gets the remaining
 * keys. This makes a new outer object, so rangeSettings keeps its border for other modules such as
 * the treemap.
 */
const { border: _, ...settings } = rangeSettings;

/**
 * The spread of settings comes first, so layout and numOfTruncation would win over shared keys of
 * the same name. The defaults fit together: textDirection applies to 'Wordle', which is the
 * default mode.
 */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.tagcloud',
        type: GlobalConstants.Type.Chart,
        name: 'tag cloud',
        properties: {
          ...settings,
          layout: {
            supportedValueType: 'Object',
            supportedValues: {
              mode: {
                supportedValueType: 'String',
                supportedValues: ['Row', 'Column', 'Wordle'],
                defaultValue: 'Wordle',
                description: 'Set how the words are placed.',
              },
              textDirection: {
                supportedValueType: 'String',
                supportedValues: ['Mixed', 'Vertical', 'Horizontal'],
                defaultValue: 'Mixed',
                description: 'Set whether words lie or stand upright. It applies to "Wordle".',
              },
            },
            description: 'Settings for the layout of the words.',
          },
          numOfTruncation: {
            supportedValueType: 'PositiveInt',
            defaultValue: 10,
            description: 'Set how many of the heaviest words may be cut to fit.',
          },
        },
        events: plotSettings.events,
        feeds: { id: 'tagCloud' },
        css: {
          '.v-hoverline': {
            description: 'Define style for the ground of words under the pointer.',
            value: { fill: '#E5EEF6' },
          },
        },
        fn: TagCloudModule,
      },
    ],
  },
  TagCloud,
);
