/*
 * Declares the bubble plot, which places points by two measures and can size them by two more. It
 * does not build on the xy base but on the scatter feeds, so it states its own type, palettes,
 * axis limits and events. The scatter manifest in turn builds on this one and sets the size limits
 * to null, so a new size property here may need the same there.
 */
import Scatter from '../../../feeds/Scatter.ts';
import Common from '../../../impls/Common.ts';
import ShapeSeriesGenerator from '../../../util/ShapeSeriesGenerator.ts';
import Bubble from '../../bubble.ts';
import GlobalConstants from '../../GlobalConstants.ts';
import plotSettings from './plotSettings.ts';

/**
 * Type is needed here because the manifest names no base that could supply it.
 */
const { COLOR, Type } = GlobalConstants;
/**
 * The limits come in pairs of a least and a greatest value, for the x-axis (Pri), the y-axis
 * (Sec), and the width and height of bubbles. Both ends of a pair default to 0, which leaves the
 * range to the data.
 */
const { animation, bound, drawingEffect, events, formatRules } = plotSettings;

/** What lies by two measures. */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.bubble',
        type: Type.Chart,
        name: 'bubble',
        properties: {
          colorPalette: {
            supportedValueType: 'StringArray',
            supportedValues: '',
            defaultValue: COLOR.KAWColorSingleAxis,
            description: 'Set the color palette.',
          },
          shapePalette: {
            supportedValueType: 'StringArray',
            supportedValues: '',
            defaultValue: ShapeSeriesGenerator.kawShapes().range(),
            description: 'Set the shapes of the markers.',
          },
          drawingEffect,
          maxPriValue: bound('Set the greatest value of the x-axis.'),
          minPriValue: bound('Set the least value of the x-axis.'),
          maxSecValue: bound('Set the greatest value of the y-axis.'),
          minSecValue: bound('Set the least value of the y-axis.'),
          maxBubbleWidth: bound('Set the value of the widest bubbles.'),
          minBubbleWidth: bound('Set the value of the narrowest bubbles.'),
          maxBubbleHeight: bound('Set the value of the highest bubbles.'),
          minBubbleHeight: bound('Set the value of the lowest bubbles.'),
          minMarkerSize: bound('Set the size of the smallest bubbles in pixels.'),
          timeBased: {
            supportedValueType: 'Boolean',
            defaultValue: false,
            isExported: false,
            description: 'Set whether the values of the x-axis are times.',
          },
          showNegativeValues: {
            supportedValueType: 'Boolean',
            defaultValue: true,
            isExported: false,
            description: 'Set whether bubbles with a negative size are shown.',
          },
          animation,
          formatRules,
        },
        events,
        feeds: { id: 'scatter' },
        fn: Bubble,
      },
    ],
  },
  Scatter,
);
