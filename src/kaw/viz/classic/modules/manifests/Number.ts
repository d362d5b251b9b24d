/*
 * Describes the plot module for a single value as one data object and hands it to Common together
 * with NumberFeeds. The properties nest two Object groups deep, valuePoint and then label, with
 * the text settings as leaves inside label. Leaves are built by setting and groups by group, which
 * fix both the shape of a definition and the wording of its description. Of the shared plot events
 * it takes initialized alone.
 */
import NumberFeeds from '../../feeds/Number.ts';
import Common from '../../impls/Common.ts';
import type { PropertyDefinition } from '../../manifests/types.ts';
import GlobalConstants from '../GlobalConstants.ts';
import NumberPlot from '../number.ts';
import plotSettings from './xy/plotSettings.ts';

/**
 * The third argument lands in the middle of a sentence, so pass a bare noun phrase: 'font size'
 * gives "Set the font size of the value."
 */
const setting = (
  supportedValueType: string,
  defaultValue: string | number,
  what: string,
): PropertyDefinition => ({
  supportedValueType,
  defaultValue,
  isExported: true,
  description: `Set the ${what} of the value.`,
});

/**
 * The group carries no defaultValue of its own; defaults sit on the leaves, such as 72 for
 * fontSize.
 */
const group = (name: string, supportedValues: PropertyDefinition['supportedValues']) => ({
  supportedValueType: 'Object',
  supportedValues,
  isExported: true,
  description: `Settings for the ${name}.`,
});

/** Declares the plot of charts that show a single value. */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.number',
        type: GlobalConstants.Type.Chart,
        name: 'number',
        properties: {
          valuePoint: group('value', {
            label: group('text of the value', {
              fontColor: setting('String', 'black', 'font color'),
              fontFamily: setting('String', 'Arial', 'font family'),
              fontSize: setting('Number', 72, 'font size'),
              fontWeight: setting('String', 'normal', 'font weight'),
              fontStyle: setting('String', 'normal', 'font style'),
              formatString: setting('String', '', 'format string'),
            }),
          }),
        },
        events: { initialized: plotSettings.events.initialized },
        feeds: { id: 'number' },
        fn: NumberPlot,
      },
    ],
  },
  NumberFeeds,
);
