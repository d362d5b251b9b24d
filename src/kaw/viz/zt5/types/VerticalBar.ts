/*
 * Declares the settings of columns side by side, from the shared series properties and two of its
 * own.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

/** Columns side by side. */
export class VerticalBar extends BaseStructuredType {
  static {
    // Entries after the spread replace shared ones of the same name, so moving the spread to the
    // end would reverse that.
    declareType(this, 'VerticalBar', {
      properties: {
        ...sharedMembers.series,
        isRoundCorner: { type: 'boolean', defaultValue: false, deprecated: true },
        formatRules: { type: 'object[]' },
      },
      parts: {
        toolTip: { deprecated: true },
        animation: {},
      },
    });
  }

  constructor(...args: Arguments<VerticalBar>) {
    super(...args);
  }
}
export default VerticalBar;
