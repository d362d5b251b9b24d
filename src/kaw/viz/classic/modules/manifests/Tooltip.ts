/*
 * Describes the tooltip module and passes it to Common with no further manifest. Three helpers
 * build nearly all of its properties: flag for switches, callback for functions an application may
 * supply, and colors for groups of colour settings, one group for each part of the tooltip. The
 * module is of a presentation type and its renderto is NONE.
 */
import Tooltip from '../../chart/elements/Tooltip.ts';
import Common from '../../impls/Common.ts';
import type { PropertyDefinition } from '../../manifests/types.ts';
import GlobalConstants from '../GlobalConstants.ts';

/**
 * Type.Presentation is a nested group of constants, hence the extra step to reach Tooltip below.
 */
const { Type, RenderTo } = GlobalConstants;

/**
 * The default is fixed at true, so a switch that should start off cannot be built with this
 * helper.
 */
const flag = (description: string): PropertyDefinition => ({
  supportedValueType: 'Boolean',
  defaultValue: true,
  description,
});

/**
 * A null default means that no function is set, so whatever calls one has to check for it first.
 */
const callback = (description: string): PropertyDefinition => ({
  supportedValueType: 'Function',
  defaultValue: null,
  description,
});

/** Colours by what they are for; without one the style sheets decide. */
const colors = (part: string, defaults: Record<string, string | null>): PropertyDefinition => ({
  supportedValueType: 'Object',
  supportedValues: Object.fromEntries(
    Object.entries(defaults).map(([name, defaultValue]) => [
      name,
      { supportedValueType: 'String', defaultValue, description: `Set the color of ${part}.` },
    ]),
  ),
  description: `Settings for ${part}.`,
});

/**
 * In the colour groups the keys of the second argument become the setting names and its values the
 * defaults. The description is made from the part alone, so background yields color '#ffffff' and
 * borderColor '#cccccc', both described as "Set the color of the box." The part also ends up in
 * "Settings for the box.", so write it as a noun phrase that reads well in both sentences.
 */
export default Common({
  module: [
    {
      id: 'kaw.viz.chart.elements.Tooltip',
      type: Type.Presentation.Tooltip,
      renderto: RenderTo.NONE,
      name: 'tooltip',
      description: 'Settings for the tooltip',
      properties: {
        visible: flag('Set whether the tooltip is shown.'),
        layinChart: flag('Set whether the tooltip stays within the chart.'),
        formatString: {
          supportedValueType: 'Array',
          defaultValue: null,
          description: 'Set the patterns for values.',
        },
        preRender: callback('Set what is called with the area below the rows.'),
        postRender: callback('Set what is called with the drawn tooltip.'),
        chartType: { supportedValueType: 'String', defaultValue: null, isExported: false },
        background: colors('the box', { color: '#ffffff', borderColor: '#cccccc' }),
        bodyDimensionLabel: colors('the names of dimensions', { color: '#666666' }),
        bodyDimensionValue: colors('members', { color: '#666666' }),
        bodyMeasureLabel: colors('the names of measures', { color: '#666666' }),
        bodyMeasureValue: colors('values', { color: '#000000' }),
        bodyLabel: colors('all names', { color: null }),
        bodyValue: colors('all members and values', { color: null }),
        separationLine: colors('the line above the number', { borderBottomColor: '#a7a9ac' }),
        footerLabel: colors('the number of selected values', { color: '#000000' }),
        closeButton: colors('the close button', {
          backgroundColor: '#ffffff',
          borderColor: '#cccccc',
        }),
      },
      configure: null,
      fn: Tooltip,
    },
  ],
});
