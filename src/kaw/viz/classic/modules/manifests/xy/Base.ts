/*
 * Declares the abstract manifest under the xy plots: orientation, palettes, drawing effect, limits
 * of the value axes, events and the xy feeds. Concrete manifests name its id as their base and
 * pass this export to Common, so they state only what differs. Renaming the id means changing each
 * manifest that names it.
 */
import XY from '../../../feeds/XY.ts';
import Common from '../../../impls/Common.ts';
import GlobalConstants from '../../GlobalConstants.ts';
import plotSettings from './plotSettings.ts';

/** What plots between a category axis and value axes have in common. */

const { COLOR, Type } = GlobalConstants;
/**
 * Each call of bound makes a new Number property with default 0. A first value axis with
 * minPriValue 0 and maxPriValue 0 thus takes its reach from the data.
 */
const { bound, drawingEffect, events } = plotSettings;

/**
 * There are three palettes because charts with two value axes colour each axis apart: colorPalette
 * serves the single axis, the other two the first and second axis. The manifest is abstract and
 * has no fn, so a plot function must come from the manifest built on it.
 */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.xy.base',
        type: Type.Chart,
        name: 'xy base module',
        abstract: true,
        datastructure: 'DATA STRUCTURE DOC',
        properties: {
          orientation: {
            supportedValueType: 'String',
            supportedValues: ['horizontal', 'vertical'],
            defaultValue: 'vertical',
            isExported: false,
            description: 'Set the orientation of the chart.',
          },
          colorPalette: {
            supportedValueType: 'StringArray',
            supportedValues: '',
            defaultValue: COLOR.KAWColorSingleAxis,
            description:
              'Set the color palette. It does not apply to charts with two value axes whose legend has the measure names.',
          },
          primaryValuesColorPalette: {
            supportedValueType: 'StringArray',
            supportedValues: '',
            defaultValue: COLOR.KAWColorDualAxis1,
            isExported: true,
            description: 'Set the color palette of the first value axis, if there are two.',
          },
          secondaryValuesColorPalette: {
            supportedValueType: 'StringArray',
            supportedValues: '',
            defaultValue: COLOR.KAWColorDualAxis2,
            isExported: true,
            description: 'Set the color palette of the second value axis, if there are two.',
          },
          drawingEffect,
          maxPriValue: bound('Set a value that the first value axis reaches at least.'),
          minPriValue: bound('Set a value from which the first value axis begins at the latest.'),
          maxSecValue: bound('Set a value that the second value axis reaches at least.'),
          minSecValue: bound('Set a value from which the second value axis begins at the latest.'),
        },
        events,
        feeds: { id: 'xy' },
        css: null,
        configure: null,
      },
    ],
  },
  XY,
);
