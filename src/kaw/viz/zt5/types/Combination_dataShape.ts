/*
 * Declares which shapes a combination chart draws, as one list for each value axis.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Combination_dataShape extends BaseStructuredType {
  static {
    // By default the first entry of primaryAxis is 'bar' and the rest are 'line'. The deprecated
    // secondAxis has the same default as secondaryAxis, but in an array of its own.
    declareType(this, 'Combination_dataShape', {
      properties: {
        primaryAxis: { type: 'string[]', defaultValue: ['bar', 'line', 'line'] },
        secondaryAxis: { type: 'string[]', defaultValue: ['line', 'line', 'line'] },
        secondAxis: { type: 'string[]', defaultValue: ['line', 'line', 'line'], deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Combination_dataShape>) {
    super(...args);
  }
}
export default Combination_dataShape;
