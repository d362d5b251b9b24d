/*
 * Declares the axis module: its settings with their types and defaults, the styles of its texts,
 * its event and the class that implements it. Small helpers build the entries, so that a setting
 * is one call and nested groups read like the settings they describe. The finished tree is handed
 * to Common together with the Axis class. By default it describes a value axis on the left whose
 * line, ticks, labels and gridlines are visible and whose title is not.
 */
import Common from '../../impls/Common.ts';
import type { PropertyDefinition, PropertyDefinitions } from '../../manifests/types.ts';
import Axis from '../axis.ts';
import GlobalConstants from '../GlobalConstants.ts';

const { Event, Type } = GlobalConstants;
const FONT = "'Open Sans', Arial, Helvetica, sans-serif";
/**
 * One object serves both the title and the title without room, so the two look the same and a
 * change here reaches both.
 */
const TITLE = { fill: '#333333', 'font-family': FONT, 'font-size': '14px', 'font-weight': 'bold' };
/**
 * Labels share colour and font with the title but are smaller and not bold. Size and weight are
 * thus the only differences between the two styles.
 */
const LABEL = {
  fill: '#333333',
  'font-family': FONT,
  'font-size': '12px',
  'font-weight': 'normal',
};

/**
 * The rest is spread last, so it adds keys such as supportedValues and would also win over the
 * first three. An undefined default is still written as a key, as for hideTitleFirst and
 * fixedTicks, which declares the setting without choosing a value for it.
 */
const property = (
  supportedValueType: string,
  defaultValue: unknown,
  description: string,
  rest: Partial<PropertyDefinition> = {},
): PropertyDefinition => ({ supportedValueType, defaultValue, description, ...rest });

/**
 * A group carries no default of its own: defaults sit on the settings inside it. To change what an
 * untouched axis title does, for instance, edit the entries under title and not the group.
 */
const group = (description: string, supportedValues: PropertyDefinitions): PropertyDefinition => ({
  supportedValueType: 'Object',
  supportedValues,
  description,
});

/**
 * The name is put into the sentence, so it must read well after "the": 'axis title' with false
 * gives "Set the visibility of the axis title." and a default of false. There is no way to pass
 * further keys, so these settings never carry isExported.
 */
const visible = (what: string, defaultValue = true) =>
  property('Boolean', defaultValue, `Set the visibility of the ${what}.`);

/**
 * Marks a setting as not exported. It is passed as the whole rest, or spread into one that also
 * lists supported values. Settings without it leave the key out instead of saying true.
 */
const hidden = { isExported: false };

/**
 * Some settings only make sense together. The bounds minValue and maxValue are both 0 by default,
 * so whoever turns fixedRange on should set them as well. A maxSizeRatio of 0.25 means that an
 * axis may take at most 100 of 400 pixels.
 */
export default Common({
  module: [
    {
      id: 'kaw.viz.modules.axis',
      type: Type.Supplementary,
      name: 'axis',
      description: 'Settings for the axis',
      properties: {
        type: property('String', 'value', 'Set what the axis shows.', {
          supportedValues: ['category', 'value', 'timeValue'],
          ...hidden,
        }),
        position: property('String', 'left', 'Set at which side of the plot the axis stands.', {
          supportedValues: ['top', 'bottom', 'left', 'right'],
          ...hidden,
        }),
        visible: visible('axis'),
        color: property('String', '#8c8c8c', 'Set the color of the axis line.'),
        isIndependentMode: property(
          'Boolean',
          false,
          'Set whether the axis shows the last of several lists of dimensions.',
          hidden,
        ),
        hideTitleFirst: property(
          'Boolean',
          undefined,
          'Set whether the title is hidden before the labels.',
          hidden,
        ),
        maxSizeRatio: property(
          'Number',
          0.25,
          'Set the largest share of the chart that the axis may take.',
        ),
        title: group('Settings for the axis title', {
          visible: visible('axis title', false),
          text: property('String', null, 'Set the text of the axis title.'),
          applyAxislineColor: property(
            'Boolean',
            false,
            'Set whether the title has the color of the axis line.',
            hidden,
          ),
        }),
        gridline: group('Settings for the gridlines', {
          visible: visible('gridlines'),
          type: property('String', 'line', 'Set the type of the gridlines.', {
            supportedValues: ['line', 'dotted', 'incised'],
          }),
          color: property('String', '#d8d8d8', 'Set the color of the gridlines.'),
          size: property('Int', 1, 'Set the width of the gridlines in pixels.'),
          showFirstLine: property('Boolean', false, 'Set whether the first line is shown.', hidden),
          showLastLine: property('Boolean', false, 'Set whether the last line is shown.', hidden),
          disable: property('Boolean', false, 'Set whether there are no gridlines.', hidden),
        }),
        indicator: group('Settings for the indicator', {
          enable: property('Boolean', false, 'Set whether the axis has an indicator.'),
        }),
        axisline: group('Settings for the axis line', { visible: visible('axis line') }),
        axisTick: group('Settings for the ticks', { visible: visible('ticks') }),
        label: group('Settings for the labels', {
          visible: visible('labels'),
          numberFormat: property('String', '', 'Set the number format of the labels.', hidden),
          formatString: property('StringArray', null, 'Set the format string of the labels.'),
          unitFormatType: property('String', 'FinancialUnits', 'Set the units of the labels.', {
            supportedValues: ['FinancialUnits', 'MetricUnits'],
          }),
          hideSubLevels: property('Boolean', false, 'Set whether only outer labels are shown.'),
        }),
        scale: group('Settings for the scale', {
          fixedRange: property('Boolean', false, 'Set whether the range of values is fixed.'),
          minValue: property('Number', 0, 'Set the least value of a fixed range.'),
          maxValue: property('Number', 0, 'Set the greatest value of a fixed range.'),
          fixedTicks: property('Array', undefined, 'Set the ticks of a time axis.', hidden),
        }),
        lineSize: property('Int', 1, 'Set the width of the axis line in pixels.', hidden),
        shapeRendering: property('Boolean', true, 'Set whether lines are crisp.', hidden),
        isTruncateAvailable: property('Boolean', true, 'Set whether labels can be cut.', hidden),
      },
      css: {
        '.v-title': { description: 'Define the style for the axis title', value: TITLE },
        '.v-hidden-title': {
          description: 'Define the style for an axis title without room',
          value: TITLE,
        },
        '.v-label': { description: 'Define the style for the axis labels', value: LABEL },
      },
      events: { initialized: Event.Initialized.desc },
      configure: null,
      fn: Axis,
    },
  ],
});
