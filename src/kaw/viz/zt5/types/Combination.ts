/*
 * Declares the settings of the combination chart: the shared series properties and format rules,
 * with separate parts for the bars, the lines and the choice of shape.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

/** Bars and lines in one plot. */
export class Combination extends BaseStructuredType {
  static {
    // Of the five parts only toolTip is deprecated.
    declareType(this, 'Combination', {
      properties: {
        ...sharedMembers.series,
        formatRules: { type: 'object[]' },
      },
      parts: {
        toolTip: { deprecated: true },
        animation: {},
        dataShape: {},
        bar: {},
        line: {},
      },
    });
  }

  constructor(...args: Arguments<Combination>) {
    super(...args);
  }
}
export default Combination;
