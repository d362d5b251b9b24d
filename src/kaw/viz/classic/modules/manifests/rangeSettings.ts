/*
 * Declares the settings for plots that colour by range as one plain object, which a manifest can
 * take as its properties. The two end colours have defaults, while the palette and the boundaries
 * have none. Animation, tooltip and formatting rules come from the settings shared with the xy
 * plots.
 */
import type { PropertyDefinitions } from '../../manifests/types.ts';
import plotSettings from './xy/plotSettings.ts';

/**
 * These are the same objects the xy manifests use, not copies, so writing to one here would change
 * it there too.
 */
const { animation, formatRules, tooltip } = plotSettings;

/** The properties of plots whose colours stand for ranges of a measure. */
const rangeSettings: PropertyDefinitions = {
  startColor: {
    supportedValueType: 'String',
    defaultValue: '#C2E3A9',
    description: 'Set the color of the lowest range.',
  },
  endColor: {
    supportedValueType: 'String',
    defaultValue: '#73C03C',
    description: 'Set the color of the highest range.',
  },
  colorPalette: {
    supportedValueType: 'StringArray',
    supportedValues: '',
    description: 'Set the colors of the ranges, the lowest first.',
  },
  legendValues: {
    supportedValueType: 'IntArray',
    description: 'Set the boundaries of the ranges, the lowest first.',
  },
  border: {
    supportedValueType: 'Object',
    supportedValues: {
      visible: {
        supportedValueType: 'Boolean',
        defaultValue: true,
        description: 'Set whether there are gaps between the rectangles.',
      },
    },
    description: 'Settings for the borders of the rectangles.',
  },
  animation,
  tooltip,
  formatRules,
};

export default rangeSettings;
