/*
 * Describes the legend module and passes it to Common with no further manifest. Most properties
 * are leaves built by flag and text, and the title and layout groups are written out around them.
 * One module covers several kinds of legend: the type setting tells them apart and starts as
 * 'ColorLegend'. The css entries for texts start from LegendArea.DEFAULT_STYLE, so a change there
 * reaches both the title and the labels.
 */
import Common from '../../../impls/Common.ts';
import type { PropertyDefinition } from '../../../manifests/types.ts';
import GlobalConstants from '../../GlobalConstants.ts';
import CommonLegend from '../../legend/common.ts';
import LegendArea from '../../legend/LegendArea.ts';

/**
 * Takes the default first, since the switches here differ: the legend itself is shown by default,
 * but its title, the hierarchy and scrolling are off.
 */
const flag = (defaultValue: boolean, description: string): PropertyDefinition => ({
  supportedValueType: 'Boolean',
  defaultValue,
  description,
});
/**
 * The optional third argument is spread last, so its keys are added to the definition and would
 * replace the type, default or description if it named them. For drawingEffect it adds the list of
 * allowed values, for position it adds isExported false. Leaving it out is fine, because spreading
 * undefined adds nothing.
 */
const text = (
  defaultValue: string | null,
  description: string,
  more?: PropertyDefinition,
): PropertyDefinition => ({ supportedValueType: 'String', defaultValue, description, ...more });
/**
 * Passed as the third argument of text to mark a setting as not exported. The spread copies its
 * key into each definition, so sharing this one object ties none of them together.
 */
const hidden = { isExported: false };

/** Declares the legend for colours, shapes, sizes and ranges of values. */
export default Common({
  module: [
    {
      id: 'kaw.viz.modules.legend.common',
      type: GlobalConstants.Type.Supplementary,
      name: 'legend',
      description: 'Settings for the legend',
      properties: {
        visible: flag(true, 'Set the visibility of the legend.'),
        title: {
          supportedValueType: 'Object',
          supportedValues: {
            visible: flag(false, 'Set the visibility of the title of the legend.'),
            text: text(null, 'Set the title of the legend.'),
          },
          description: 'Settings for the title of the legend.',
        },
        isHierarchical: flag(false, 'Set whether outer members stand above the items.'),
        isScrollable: flag(false, 'Set whether items that do not fit can be scrolled to.'),
        position: text('right', 'Set the position of the legend.', hidden),
        formatString: text(null, 'Set the pattern for values.', hidden),
        type: text('ColorLegend', 'Set what the legend explains.', hidden),
        alignment: text('start', 'Set the alignment of the legend.', hidden),
        drawingEffect: text('normal', 'Set the drawing effect.', {
          supportedValues: ['normal', 'glossy'],
        }),
        layout: {
          supportedValueType: 'Object',
          supportedValues: {
            order: {
              supportedValueType: 'Int',
              defaultValue: 0,
              description: 'Set the place of the legend among those of the chart.',
            },
          },
          isExported: false,
          description: 'Settings for the layout of the legend.',
        },
      },
      css: {
        '.viz-legend-title.v-title': {
          description: 'Define the style for the title of the legend',
          value: { ...LegendArea.DEFAULT_STYLE, 'font-size': '14px', 'font-weight': 'bold' },
        },
        '.viz-legend-valueLabel.v-label': {
          description: 'Define the style for the texts of the legend',
          value: LegendArea.DEFAULT_STYLE,
        },
        '.v-scrollbarThumb': {
          description: 'Define the style for the scroll bar of the legend',
          value: { fill: '#a6a6a6', opacity: '1' },
        },
        '.v-hovershadow': {
          description: 'Define the style for the item under the pointer',
          value: { fill: '#cccccc' },
        },
      },
      configure: null,
      fn: CommonLegend,
    },
  ],
});
