/*
 * Declares the markers on the lines of a combination chart.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Combination_line_marker extends BaseStructuredType {
  static {
    // Here shape is a list of names, ['circle'] by default, where Area_marker takes a single one;
    // code shared by the two has to handle both forms.
    declareType(this, 'Combination_line_marker', {
      properties: {
        visible: { type: 'boolean', defaultValue: true },
        shape: { type: 'string[]', defaultValue: ['circle'] },
        size: { type: 'int', defaultValue: 6 },
        number: { type: 'int', deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Combination_line_marker>) {
    super(...args);
  }
}
export default Combination_line_marker;
