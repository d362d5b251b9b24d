/*
 * Declares the plot that draws some measures as bars and others as lines, with a list of shapes
 * for each value axis and separate settings for bars and lines.
 */
import Common from '../../../impls/Common.ts';
import type { PropertyDefinition } from '../../../manifests/types.ts';
import Combination from '../../combination.ts';
import Bar from './Bar.ts';
import Base from './Base.ts';
import HorizontalLine from './HorizontalLine.ts';
import plotSettings from './plotSettings.ts';
import VerticalBar from './VerticalBar.ts';

/**
 * Called with the list ['circle'], marker gives a StringArray shape with one entry for each
 * series, unlike the line manifest, which passes no shape.
 */
const { animation, formatRules, lineWidth, marker, tooltip } = plotSettings;

/**
 * Builds the shape list of one axis. With ['bar', 'line', 'line'] and 'first', the first measure
 * is a bar and the next two are lines; a fourth is a line too, being beyond the list.
 */
const shapes = (defaultValue: string[], axis: string): PropertyDefinition => ({
  supportedValueType: 'StringArray',
  supportedValues: ['bar', 'line'],
  defaultValue,
  description: `Set the shapes of the measures on the ${axis} value axis. Those beyond the list are lines.`,
});

/**
 * Only Base is named as the base; the bar, column and line manifests are handed to Common as well.
 */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.combination',
        name: 'combination',
        base: 'kaw.viz.modules.xy.base',
        properties: {
          dataShape: {
            supportedValueType: 'Object',
            supportedValues: {
              primaryAxis: shapes(['bar', 'line', 'line'], 'first'),
              secondaryAxis: shapes(['line', 'line', 'line'], 'second'),
            },
            description: 'Set which measures are bars and which are lines.',
          },
          bar: {
            supportedValueType: 'Object',
            supportedValues: { isRoundCorner: plotSettings.isRoundCorner },
            description: 'Settings for the bars.',
          },
          line: {
            supportedValueType: 'Object',
            supportedValues: { width: lineWidth, marker: marker(6, ['circle']) },
            description: 'Settings for the lines.',
          },
          animation,
          tooltip,
          formatRules,
        },
        fn: Combination,
      },
    ],
  },
  Base,
  Bar,
  VerticalBar,
  HorizontalLine,
);
