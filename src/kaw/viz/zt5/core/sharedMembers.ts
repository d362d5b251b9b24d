import palettes from '../../resources/classicPalettes.ts';
import propertyTypes from '../propertyTypes.ts';

const ON = { type: 'boolean', defaultValue: true };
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

  /** Of markers that are told apart by their shapes, in the order in which these are given out. */
  shapes: propertyTypes.Line_marker_shape,
};

export default sharedMembers;
