import palettes from '../../resources/classicPalettes.ts';
import propertyTypes from '../propertyTypes.ts';

const ON = { type: 'boolean', defaultValue: true };
/** None, as long as the least is not below the greatest. */
const BOUND = { type: 'float', defaultValue: 0, deprecated: true };
const { KAWColorSingleAxis, KAWColorDualAxis1, KAWColorDualAxis2 } = palettes;

/** What several property types have alike. */
const sharedMembers = {
  visibility: { properties: { visible: ON } },
  animation: { properties: { dataLoading: ON, dataUpdating: ON, resizing: ON } },
  tooltip: { properties: { enabled: ON } },
  axisTooltip: {
    properties: { visible: ON, formatString: { type: 'string[]', defaultValue: null } },
  },

  /** Plots whose colours stand for ranges of a measure. */
  ranges: {
    properties: {
      startColor: { type: 'string', defaultValue: '#C2E3A9' },
      endColor: { type: 'string', defaultValue: '#73C03C' },
      colorPalette: { type: 'string[]' },
      legendValues: { type: 'int[]' },
      formatRules: { type: 'object[]' },
    },
    parts: { border: {}, animation: {}, toolTip: { deprecated: true } },
  },

  /** The first properties of plots with a colour for each series. */
  series: {
    orientation: { type: 'enum', defaultValue: 'vertical', deprecated: true },
    colorPalette: { type: 'string[]', defaultValue: KAWColorSingleAxis },
    primaryValuesColorPalette: { type: 'string[]', defaultValue: KAWColorDualAxis1 },
    secondaryValuesColorPalette: { type: 'string[]', defaultValue: KAWColorDualAxis2 },
    drawingEffect: { type: 'enum', defaultValue: 'normal' },
  },

  /** The first properties of plots whose markers lie by two measures. */
  markers: {
    colorPalette: { type: 'string[]', defaultValue: KAWColorSingleAxis },
    shapePalette: { type: 'string[]', defaultValue: propertyTypes.Line_marker_shape },
    maxPriValue: BOUND,
    minPriValue: BOUND,
    maxSecValue: BOUND,
    minSecValue: BOUND,
  },
  markerParts: {
    animation: {},
    axisTooltip: { deprecated: true },
    hoverline: { deprecated: true },
  },
};

export default sharedMembers;
