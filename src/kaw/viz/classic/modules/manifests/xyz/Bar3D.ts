/*
 * Declares the 3D bar plot on the container for 3D plots and the xy feeds, not on the xy base, so
 * it brings its own type and palette.
 */
import XY from '../../../feeds/XY.ts';
import Common from '../../../impls/Common.ts';
import Bar3D from '../../bar3d.ts';
import GlobalConstants from '../../GlobalConstants.ts';
import plotSettings from '../xy/plotSettings.ts';
import XYZContainer from './XYZContainer.ts';

const { COLOR, Type } = GlobalConstants;

/**
 * The drawing effect is spread into a new object, and the description after the spread replaces
 * the shared one without touching other plots. Setting secondaryValues to null in the feeds leaves
 * the plot with one group of values.
 */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.bar3d',
        type: Type.Chart,
        name: '3d bar',
        properties: {
          colorPalette: {
            supportedValueType: 'StringArray',
            supportedValues: '',
            defaultValue: COLOR.KAWColorSingleAxis,
            description: 'Set the color palette.',
          },
          direction: {
            supportedValueType: 'String',
            supportedValues: ['vertical', 'horizontal'],
            defaultValue: 'vertical',
            isExported: false,
            description: 'Set the direction of the boxes.',
          },
          drawingEffect: {
            ...plotSettings.drawingEffect,
            description: 'Set the drawing effect for the 3D elements.',
          },
        },
        feeds: { id: 'xy', configure: { secondaryValues: null } },
        fn: Bar3D,
      },
    ],
  },
  XYZContainer,
  XY,
);
