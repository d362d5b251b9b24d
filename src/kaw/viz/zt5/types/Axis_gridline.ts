/*
 * Declares the grid lines of an axis, which by default are visible, of type 'line', light grey and
 * of size 1.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Axis_gridline extends BaseStructuredType {
  static {
    // Both visible and the deprecated disable are declared, with opposite senses: the defaults
    // true and false agree that the lines are shown.
    declareType(this, 'Axis_gridline', {
      properties: {
        visible: { type: 'boolean', defaultValue: true },
        disable: { type: 'boolean', defaultValue: false, deprecated: true },
        showFirstLine: { type: 'boolean', defaultValue: false, deprecated: true },
        showLastLine: { type: 'boolean', defaultValue: false, deprecated: true },
        type: { type: 'enum', defaultValue: 'line' },
        color: { type: 'string', defaultValue: '#d8d8d8' },
        size: { type: 'int', defaultValue: 1 },
      },
    });
  }

  constructor(...args: Arguments<Axis_gridline>) {
    super(...args);
  }
}
export default Axis_gridline;
