import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { ColumnDefinition } from './ColumnDefinition.ts';

/** A column whose values tell the rows apart: the categories, the series or the times of a chart. */
export class DimensionDefinition extends ColumnDefinition {
  static {
    declareClass(this, 'kaw.viz.zt5.data.DimensionDefinition', {
      metadata: {
        library: 'kaw.viz',
        properties: {
          /** The text that is shown for the value. */
          displayValue: { type: 'any', defaultValue: null },
          /** A time axis needs "date". */
          dataType: { type: 'string', defaultValue: null },
          /** Its analysis axis in a cross table; the chart control takes it from the feeds. */
          axis: { type: 'int', defaultValue: null },
        },
      },
    });
  }

  constructor(...args: Arguments<DimensionDefinition>) {
    super(...args);
  }
}

export default DimensionDefinition;
