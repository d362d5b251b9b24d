/*
 * Declares a legend's title, by default not visible and with null as its text, like the chart's
 * Title but without a setting for the alignment.
 */
import type { Arguments } from '../../../../ui/base/declared.ts';
import { BaseStructuredType } from '../../core/BaseStructuredType.ts';
import declareType from '../../core/declareType.ts';

export class Common_title extends BaseStructuredType {
  static {
    declareType(this, 'legend.Common_title', {
      properties: {
        visible: { type: 'boolean', defaultValue: false },
        text: { type: 'string', defaultValue: null },
      },
    });
  }

  constructor(...args: Arguments<Common_title>) {
    super(...args);
  }
}
export default Common_title;
