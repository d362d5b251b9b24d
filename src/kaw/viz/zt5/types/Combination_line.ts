/*
 * Declares the lines of a combination chart: their width, 2 by default, and a marker part that has
 * its own type and settings.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Combination_line extends BaseStructuredType {
  static {
    declareType(this, 'Combination_line', {
      properties: {
        width: { type: 'int', defaultValue: 2 },
      },
      parts: {
        marker: {},
      },
    });
  }

  constructor(...args: Arguments<Combination_line>) {
    super(...args);
  }
}
export default Combination_line;
