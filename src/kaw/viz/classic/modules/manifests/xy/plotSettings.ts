/*
 * Holds the property definitions that the plot manifests share, so that a setting has the same
 * type, default and description in each. Fixed settings are plain objects, handed out by
 * reference; those that vary by plot are functions that build a new definition from a size, a
 * shape or a text. The shapes and event descriptions are read once, when the module loads, or at
 * each call of marker.
 */
import type { PropertyDefinition } from '../../../manifests/types.ts';
import ShapeSeriesGenerator from '../../../util/ShapeSeriesGenerator.ts';
import GlobalConstants from '../../GlobalConstants.ts';

const { Event } = GlobalConstants;

/**
 * Builds a switch that is on by default. Each call gives a new object, so the switches of tooltip,
 * animation and markers differ in their description and can change apart.
 */
const enabled = (description: string): PropertyDefinition => ({
  supportedValueType: 'Boolean',
  defaultValue: true,
  description,
});

/**
 * The flag isExported is set on the whole group, not on the switch inside it.
 */
const tooltip: PropertyDefinition = {
  supportedValueType: 'Object',
  supportedValues: { enabled: enabled('Set whether the tooltip is enabled.') },
  isExported: false,
  description: 'Settings for the tooltip of the plot area.',
};

/**
 * First drawing, new data and new size have a switch each, so one can be turned off while the
 * others stay on.
 */
const animation: PropertyDefinition = {
  supportedValueType: 'Object',
  supportedValues: {
    dataLoading: enabled('Set whether the first drawing is animated.'),
    dataUpdating: enabled('Set whether new data is animated.'),
    resizing: enabled('Set whether a new size is animated.'),
  },
  description: 'Settings for animations of the plot area.',
};

/**
 * Manifests that need another wording spread this object and replace the description, as the 3D
 * bar does, instead of changing it in place.
 */
const drawingEffect: PropertyDefinition = {
  supportedValueType: 'String',
  supportedValues: ['normal', 'glossy'],
  defaultValue: 'normal',
  isExported: true,
  description: 'Set the drawing effect.',
};

/**
 * Maps the event names to their descriptions only, not to the whole event objects.
 */
const events = {
  initialized: Event.Initialized.desc,
  selectData: Event.SelectData.desc,
  deselectData: Event.DeSelectData.desc,
  showTooltip: Event.TooltipShow.desc,
  hideTooltip: Event.TooltipHide.desc,
};

/**
 * Bars and columns take this at the top level, whereas the combination nests it under its bar
 * settings.
 */
const isRoundCorner: PropertyDefinition = {
  supportedValueType: 'Boolean',
  defaultValue: false,
  description: 'Set whether bars have round corners.',
};

/**
 * The range from 1 to 7 stands only in the description; the type says no more than a positive
 * integer.
 */
const lineWidth: PropertyDefinition = {
  supportedValueType: 'PositiveInt',
  defaultValue: 2,
  description: "Set the width of the lines. The available range is from '1' to '7'.",
};

/** The markers of lines and areas. A list of shapes has one for each series. */
const marker = (size: number, shape: string | string[] = 'circle'): PropertyDefinition => ({
  supportedValueType: 'Object',
  supportedValues: {
    visible: enabled('Set whether the markers are visible.'),
    shape: {
      supportedValueType: Array.isArray(shape) ? 'StringArray' : 'String',
      supportedValues: [...ShapeSeriesGenerator.kawShapes().range(), 'square'],
      defaultValue: shape,
      description: 'Set the shape of the markers.',
    },
    size: {
      supportedValueType: 'PositiveInt',
      defaultValue: size,
      description: "Set the size of the markers. The available range is from '4' to '32'.",
    },
  },
  description: 'Settings for the markers of data points.',
});

/** Whether stacked values are shown as they are, or as shares of their stack. */
const mode = (charts: string): PropertyDefinition => ({
  supportedValueType: 'String',
  supportedValues: ['comparison', 'percentage'],
  defaultValue: 'comparison',
  isExported: true,
  updatable: false,
  description: `Set the display mode for ${charts}`,
});

/**
 * The order of the rules matters: if the first colours a point red and the third, which it also
 * meets, blue, the point is blue.
 */
const formatRules: PropertyDefinition = {
  supportedValueType: 'Array',
  isExported: true,
  description:
    'Set the rules for conditional formatting. Each has a "condition", a list of records, and a "color". ' +
    'A record holds the wanted member, or a list of members, by dimension, and the wanted number, a list ' +
    'of numbers, or a range with "min" and "max", by measure. A rule applies to a data point that meets ' +
    'one of its conditions; of several that do, the last one counts.',
};

/** Both ends of a range are 0 where the data says how far the values reach. */
const bound = (description: string): PropertyDefinition => ({
  supportedValueType: 'Number',
  defaultValue: 0,
  description,
});

/** Properties that the plots of several families declare. */
export default {
  animation,
  bound,
  drawingEffect,
  events,
  formatRules,
  isRoundCorner,
  lineWidth,
  marker,
  mode,
  tooltip,
};
