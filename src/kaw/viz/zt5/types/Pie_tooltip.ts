/*
 * Declares the pie's tooltip settings with a description of its own, not the shared tooltip one,
 * so changes to the shared one don't arrive here. The format for percentages is a setting apart
 * from that for values.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Pie_tooltip extends BaseStructuredType {
  static {
    declareType(this, 'Pie_tooltip', {
      properties: {
        visible: { type: 'boolean', defaultValue: true },
        valueFormat: { type: 'string', defaultValue: 'n', deprecated: true },
        percentageFormat: { type: 'string', defaultValue: '.0%', deprecated: true },
        formatString: { type: 'string[]', defaultValue: null },
      },
    });
  }

  constructor(...args: Arguments<Pie_tooltip>) {
    super(...args);
  }
}
export default Pie_tooltip;
