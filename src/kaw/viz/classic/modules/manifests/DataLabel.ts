/*
 * Describes the settings, event and style of the label module and ties them to the class that
 * draws the labels. Two helpers cover the switches and the choices among words, and both treat a
 * setting as not exported unless told otherwise. Many of the switches describe the chart around
 * the labels, such as stacked, donut or map, rather than the labels themselves.
 */
import Common from '../../impls/Common.ts';
import DataLabel from '../datalabel.ts';
import GlobalConstants from '../GlobalConstants.ts';

/** Declares the labels of data points. */

const flag = (defaultValue: boolean, description: string, isExported = false) => ({
  supportedValueType: 'Boolean',
  defaultValue,
  description,
  isExported,
});
/**
 * The first word is the default, so the order of the list matters: 'inside' before 'outside' makes
 * labels start on the marks, and swapping them would change charts that set nothing. New words
 * belong at the end.
 */
const choice = (supportedValues: string[], description: string) => ({
  supportedValueType: 'String',
  supportedValues,
  defaultValue: supportedValues[0],
  description,
  isExported: false,
});

/**
 * Only visible, hideWhenOverlap and formatString are exported. Labels are off by default; once on,
 * they start inside, and automaticInOutside together with outsideVisible lets one that does not
 * fit go beyond its mark. The style is taken from the class itself, so declaration and drawing
 * share one source.
 */
export default Common({
  module: [
    {
      id: 'kaw.viz.modules.datalabel',
      type: GlobalConstants.Type.Supplementary,
      name: 'datalabel',
      properties: {
        visible: flag(false, 'Set whether data labels are visible.', true),
        hideWhenOverlap: flag(
          true,
          'Set whether labels are left out that overlap or do not fit.',
          true,
        ),
        formatString: {
          supportedValueType: 'Array',
          defaultValue: null,
          description:
            'Set the patterns for the values: a list for each group of measures, with a pattern for each measure.',
          isExported: true,
        },
        type: choice(['value'], 'Set what the labels show.'),
        position: choice(
          ['inside', 'outside'],
          'Set whether labels are on the marks or beyond them.',
        ),
        automaticInOutside: flag(
          true,
          'Set whether a label that does not fit goes to the other position.',
        ),
        positionPreference: flag(false, 'Set whether a label stays on a mark that is smaller.'),
        outsideVisible: flag(true, 'Set whether labels beyond the marks are visible.'),
        outsidePosition: choice(
          ['up', 'down', 'left', 'right'],
          'Set the side of the labels beyond the marks.',
        ),
        orientation: choice(['vertical', 'horizontal'], 'Set the direction of the marks.'),
        paintingMode: choice(
          ['rectCoordinate', 'polarCoordinate'],
          'Set the coordinates of the plot.',
        ),
        respectShapeWidth: flag(
          false,
          'Set whether labels that are longer than their mark are left out.',
        ),
        showZero: flag(true, 'Set whether zeros have labels.'),
        isStackMode: flag(false, 'Set whether the marks are stacked.'),
        isPercentMode: flag(false, 'Set whether the marks show shares.'),
        isDonut: flag(false, 'Set whether the marks are those of a donut.'),
        isGeoChart: flag(false, 'Set whether the marks are on a map.'),
        isBubbleChart: flag(false, 'Set whether the marks are bubbles.'),
        isMekko: flag(false, 'Set whether the marks have a second measure for their width.'),
        isTreeMap: flag(false, 'Set whether the marks fill the plot.'),
      },
      events: { initialized: GlobalConstants.Event.Initialized.desc },
      css: { '.v-datalabel': { description: 'The labels', value: DataLabel.DEFAULT_STYLE } },
      configure: null,
      fn: DataLabel,
    },
  ],
});
