/*
 * Declares how the labels of an axis are shown and formatted.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Axis_label extends BaseStructuredType {
  static {
    // The default of formatString is null, while the deprecated numberFormat has a string, so code
    // that reads formatString has to expect null when nothing was set.
    declareType(this, 'Axis_label', {
      properties: {
        visible: { type: 'boolean', defaultValue: true },
        numberFormat: { type: 'string', defaultValue: '', deprecated: true },
        formatString: { type: 'any', defaultValue: null },
        unitFormatType: { type: 'enum', defaultValue: 'FinancialUnits' },
        hideSubLevels: { type: 'boolean', defaultValue: false },
      },
    });
  }

  constructor(...args: Arguments<Axis_label>) {
    super(...args);
  }
}
export default Axis_label;
