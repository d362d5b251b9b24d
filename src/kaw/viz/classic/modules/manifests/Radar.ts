/*
 * Describes the plot module for radar charts and hands it to Common with RadarFeeds and the
 * manifest of the axis. The property tree covers the series palettes, markers, the filled surface,
 * the web and the two axes, and is put together by three small helpers, where title itself builds
 * on group. Shared settings come from plotSettings, and the text styles start from TextPen.STYLE
 * with a few keys laid over it. All of this is evaluated once, when the module loads, including
 * the call that yields the default marker shapes.
 */
import RadarFeeds from '../../feeds/Radar.ts';
import Common from '../../impls/Common.ts';
import type { PropertyDefinition, PropertyDefinitions } from '../../manifests/types.ts';
import ShapeSeriesGenerator from '../../util/ShapeSeriesGenerator.ts';
import GlobalConstants from '../GlobalConstants.ts';
import TextPen from '../plot/TextPen.ts';
import Radar from '../radar.ts';
import Axis from './Axis.ts';
import plotSettings from './xy/plotSettings.ts';

/**
 * The events object is taken over whole, so this module follows any change to the shared list. The
 * definitions are shared by reference and must not be changed in place.
 */
const { animation, drawingEffect, events, formatRules } = plotSettings;

/**
 * The description comes first here and is used word for word. No defaultValue is set, so a group's
 * defaults are those of its members; minValue, maxValue and formatString below have none either,
 * which leaves them undefined until an application sets them.
 */
const group = (description: string, supportedValues: PropertyDefinitions): PropertyDefinition => ({
  supportedValueType: 'Object',
  supportedValues,
  description,
});
/**
 * Accepts a readonly list, so constants such as KAWColorSingleAxis can be passed directly; the
 * definition then holds that same array, not a copy.
 */
const palette = (defaultValue: readonly string[], description: string): PropertyDefinition => ({
  supportedValueType: 'StringArray',
  supportedValues: '',
  defaultValue,
  description,
});
/**
 * Builds the title settings for one axis, hidden by default. The first argument is the name used
 * inside the descriptions and the second is the default text: title('value axis', 'Value') gives
 * "Set the title of the value axis." with the default 'Value'. Since visible starts as false, that
 * default text alone does not make a title appear.
 */
const title = (axis: string, text: string) =>
  group(`Settings for the title of the ${axis}`, {
    visible: {
      supportedValueType: 'Boolean',
      defaultValue: false,
      description: `Set the visibility of the title of the ${axis}.`,
    },
    text: {
      supportedValueType: 'String',
      defaultValue: text,
      description: `Set the title of the ${axis}.`,
    },
  });

/** Declares the plot of radar charts. */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.radar',
        type: GlobalConstants.Type.Chart,
        name: 'radar',
        properties: {
          colorPalette: palette(
            GlobalConstants.COLOR.KAWColorSingleAxis,
            'Set the color palette of the series.',
          ),
          shapePalette: palette(
            ShapeSeriesGenerator.kawShapes().range(),
            'Set the shapes of the markers.',
          ),
          drawingEffect,
          marker: group('Settings for the markers of data points.', {
            size: {
              supportedValueType: 'PositiveInt',
              defaultValue: 6,
              description: "Set the size of the markers. The available range is from '4' to '32'.",
            },
          }),
          surface: group('Settings for what the lines enclose', {
            fill: group('Settings for the fill', {
              visible: {
                supportedValueType: 'Boolean',
                defaultValue: false,
                description: 'Set whether the lines are filled.',
              },
            }),
          }),
          polarGrid: group('Settings for the web', {
            color: {
              supportedValueType: 'String',
              defaultValue: '#d8d8d8',
              description: 'Set the color of the web.',
            },
          }),
          polarAxis: group('Settings for the axis of the categories', {
            title: title('axis of the categories', 'Categories'),
          }),
          valueAxis: group('Settings for the value axis', {
            title: title('value axis', 'Value'),
            label: group('Settings for the labels', {
              formatString: {
                supportedValueType: 'Array',
                description: 'Set the pattern of the labels, or a list for each group of measures.',
              },
            }),
            scale: group('Settings for the scale', {
              fixedRange: {
                supportedValueType: 'Boolean',
                defaultValue: false,
                description: 'Set whether the range of values is fixed.',
              },
              minValue: {
                supportedValueType: 'Number',
                description: 'Set the least value of a fixed range.',
              },
              maxValue: {
                supportedValueType: 'Number',
                description: 'Set the greatest value of a fixed range.',
              },
            }),
          }),
          animation,
          formatRules,
        },
        events,
        feeds: { id: 'radar' },
        css: {
          '.v-polar-axis-label': {
            description: 'Define the style for the names of the categories',
            value: { ...TextPen.STYLE, fill: '#333333' },
          },
          '.v-polar-axis-title': {
            description: 'Define the style for the title of the categories',
            value: {
              ...TextPen.STYLE,
              fill: '#333333',
              'font-size': '14px',
              'font-weight': 'bold',
            },
          },
        },
        configure: null,
        fn: Radar,
      },
    ],
  },
  RadarFeeds,
  Axis,
);
