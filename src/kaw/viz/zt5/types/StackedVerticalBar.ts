/*
 * Declares the settings of stacked columns: those that VerticalBar has, and a mode that is
 * 'comparison' by default.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

/** Columns of values that lie on each other. */
export class StackedVerticalBar extends BaseStructuredType {
  static {
    // Apart from mode, the properties and parts written here repeat those of VerticalBar, so a
    // change meant for both bar types has to be made twice.
    declareType(this, 'StackedVerticalBar', {
      properties: {
        ...sharedMembers.series,
        isRoundCorner: { type: 'boolean', defaultValue: false, deprecated: true },
        formatRules: { type: 'object[]' },
        mode: { type: 'enum', defaultValue: 'comparison' },
      },
      parts: {
        toolTip: { deprecated: true },
        animation: {},
      },
    });
  }

  constructor(...args: Arguments<StackedVerticalBar>) {
    super(...args);
  }
}
export default StackedVerticalBar;
