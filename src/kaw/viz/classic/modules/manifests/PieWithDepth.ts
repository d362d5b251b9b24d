/*
 * Describes the plot module for pies seen from the side and hands it to Common with the same
 * PieFeeds, and the same feed id 'pie', that the flat pie uses. Its properties are a palette, a
 * donut switch and a drawing effect.
 */
import PieFeeds from '../../feeds/Pie.ts';
import Common from '../../impls/Common.ts';
import GlobalConstants from '../GlobalConstants.ts';
import PieWithDepth from '../piewithdepth.ts';
import plotSettings from './xy/plotSettings.ts';

/**
 * COLOR supplies the default sector palette, Type the chart kind.
 */
const { COLOR, Type } = GlobalConstants;
/**
 * The events are picked by name, so an event added to plotSettings later does not reach this
 * module by itself. The drawing effect is likewise a copy with its own description; the spread
 * must come first, or the shared text would win.
 */
const { initialized, selectData, deselectData } = plotSettings.events;

/** Declares the plot of pies and donuts that are seen from the side. */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.piewithdepth',
        type: Type.Chart,
        name: 'piewithdepth',
        properties: {
          colorPalette: {
            supportedValueType: 'StringArray',
            supportedValues: '',
            defaultValue: COLOR.KAWColorSingleAxis,
            description: 'Set the color palette for sectors.',
          },
          isDonut: {
            supportedValueType: 'Boolean',
            defaultValue: false,
            description: 'Set whether there is a hole in the middle.',
          },
          drawingEffect: {
            ...plotSettings.drawingEffect,
            description: 'Set the drawing effect for the 3D elements.',
          },
        },
        events: { initialized, selectData, deselectData },
        feeds: { id: 'pie' },
        configure: null,
        fn: PieWithDepth,
      },
    ],
  },
  PieFeeds,
);
