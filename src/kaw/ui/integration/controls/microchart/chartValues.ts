/** Checks the colours and sizes of micro charts. Bindings pass. */
import Log from '../../../../base/Log.ts';
import DataType from '../../../base/DataType.ts';
import type { Bindable } from '../../manifest.ts';
import type { ChartSection } from './sections.ts';

/**
 * Wrong strings are logged and replaced, so that a chart can still be made: a colour becomes null,
 * a size becomes "Responsive".
 */
const COMPONENT = 'kaw.ui.integration.controls.Microchart';

const chartValues = {
  color(color: Bindable<string> | undefined): Bindable<string> | null | undefined {
    if (
      !color ||
      typeof color !== 'string' ||
      DataType.getType('kaw.m.ValueColor')?.isValid(color)
    ) {
      // Reached by a missing or empty colour, by anything that isn't a string, such as a binding
      // object, and by a valid value colour.
      return color;
    }
    const text = `The value for stacked bar color must be a valid 'kaw.m.ValueColor'. Given '${color}'.`;
    Log.error(text, null, COMPONENT);
    return null;
  },

  size(size: ChartSection['size']): ChartSection['size'] {
    if (size && typeof size === 'string' && size !== 'S' && size !== 'Responsive') {
      const text = `The value for size is not correct. Only size 'S' and 'Responsive' are supported. Given '${size}'.`;
      Log.error(text, null, COMPONENT);
      return 'Responsive';
    }
    // A missing size gets the default without a log entry.
    return size || 'Responsive';
  },

  // Logged as information rather than as an error, since the callers go on to create the chart.
  reportMissing(text: string): void {
    Log.info(text, null, COMPONENT);
  },
};

export default chartValues;
