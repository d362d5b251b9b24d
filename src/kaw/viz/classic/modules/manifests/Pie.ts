/*
 * Describes the plot module for pies and donuts and passes it to Common with PieFeeds. It reuses
 * settings and events shared with other plots through plotSettings, and adds a sector palette and
 * an isDonut switch that starts as false and is not exported. Its feeds entry refers to the id
 * 'pie' and brings a configure object along.
 */
import PieFeeds from '../../feeds/Pie.ts';
import Common from '../../impls/Common.ts';
import type { PropertyDefinitions } from '../../manifests/types.ts';
import GlobalConstants from '../GlobalConstants.ts';
import Pie from '../pie.ts';
import plotSettings from './xy/plotSettings.ts';

/**
 * These are the very objects plotSettings holds, not copies, so changing one in place here would
 * change it for the other modules that use it.
 */
const { animation, drawingEffect, events, formatRules, tooltip } = plotSettings;
/**
 * The tooltip keeps just this one nested setting: the spread below copies the shared definition
 * and then replaces supportedValues, which leaves the shared object as it was. The cast picks the
 * map form, because supportedValues can also be a list or a string.
 */
const { enabled: visible } = tooltip.supportedValues as PropertyDefinitions;

/** Declares the plot of pies and donuts. */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.pie',
        type: GlobalConstants.Type.Chart,
        name: 'pie',
        properties: {
          colorPalette: {
            supportedValueType: 'StringArray',
            supportedValues: '',
            defaultValue: GlobalConstants.COLOR.KAWColorSingleAxis,
            description: 'Set the color palette for sectors.',
          },
          isDonut: {
            supportedValueType: 'Boolean',
            defaultValue: false,
            isExported: false,
            description: 'Set whether there is a hole in the middle.',
          },
          drawingEffect,
          formatRules,
          animation,
          tooltip: { ...tooltip, supportedValues: { visible } },
        },
        events,
        feeds: { id: 'pie', configure: { pieDepthSize: null } },
        css: {
          '.v-sector': {
            description: 'Define the style for the sectors',
            value: { stroke: 'none' },
          },
        },
        configure: null,
        fn: Pie,
      },
    ],
  },
  PieFeeds,
);
